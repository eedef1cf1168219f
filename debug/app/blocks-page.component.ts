/*
 * Renders one list of sample blocks twice, side by side, in the light and the dark theme. The
 * samples are plain constants, built once when the module loads. Before the first render the
 * constructor fills the store with a chapter that holds the same blocks, selects it, adds three
 * labels and enables XR, so blocks that depend on the store have data to show.
 */
import { Component, inject, signal } from "@angular/core";
import { Store } from "@ngxs/store";
import { CameraAction } from "@app/engine/camera/camera.records";
import { XRActions } from "@app/engine/xr/xr.actions";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { Label, PinType } from "@app/story/labels/label";
import { SetLabels } from "@app/story/labels/labels.actions";
import { SelectChapter, SetChapters } from "@app/story/chapters/story-chapters.actions";

/**
 * An inline picture needs no request. The encoding is required: a bare "#" in the colours would
 * start a URL fragment and cut the image off.
 */
const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180" width="640" height="360"><rect width="320" height="180" fill="#dae8fd"/><circle cx="160" cy="90" r="56" fill="#e54a4a"/></svg>',
)}`;
const strip = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 80" width="600" height="80"><path d="M0 50h60l8-8 8 8h20l6 10 8-50 8 56 6-16h30l14-10 14 10h118l8-8 8 8h20l6 10 8-50 8 56 6-16h30l14-10 14 10h60" fill="none" stroke="#0c1726" stroke-width="1.5"/></svg>',
)}`;
/**
 * The same picture serves each size. Samples that need another one spread this object first and
 * then set "default", since the later key wins.
 */
const urls = { default: picture, small: picture, large: picture };
const at = (x: number, y: number, z: number) => ({ x, y, z });
/**
 * The eye stands 90 units from the target along z at the same height of 130, so the view is level.
 */
const location = { eye: at(0, 130, 90), look: at(0, 130, 0), up: at(0, 1, 0) };

/**
 * Ids must differ from one another. Some entries are sparse on purpose of display: a text without
 * content, a legend item without a description, pictures without a caption. The cast at the end
 * lets the samples leave out fields of the full type.
 */
const blocks: ContentBlock[] = [
  {
    id: "text",
    type: "richText",
    markdown:
      "## The heartbeat\n\nThe heart beats about **100 000 times a day**: first the atria draw together, then the ventricles. More on [blood flow](https://example.org).\n\n- Four chambers\n- Four valves\n\n> Listen to the two sounds of each beat.",
  },
  {
    id: "ticker",
    type: "ticker",
    loopImage: true,
    enable: true,
    images: [{ urls: { ...urls, default: strip }, alt: "", caption: "Lead II" }],
  },
  { id: "image", type: "images", images: [{ urls, alt: "A red circle", caption: "The heart, *simplified*" }] },
  {
    id: "gif",
    type: "animatedImages",
    images: [{ urls: { ...urls, default: "/umedia/none.webp" }, alt: "", caption: "" }],
  },
  { id: "video", type: "videos", videos: [{ url: "/umedia/video/sample/listing", caption: "An ultrasound film" }] },
  {
    id: "positions",
    type: "positions",
    positions: ["From the front", "From the left"].map((title) => ({
      title,
      thumbnail: { urls },
      camera: { location, action: CameraAction.FlyTo },
    })),
  },
  { id: "cta", type: "cta", action: "link", label: "Read the study", url: "https://example.org" },
  { id: "ar", type: "cta", action: "ar-link", label: "Heart", url: "/umedia/heart.usdz" },
  {
    id: "legend",
    type: "legend",
    items: [
      { label: "Full of oxygen", color: "#cc1a1a", description: "Left half, aorta, lung veins" },
      { label: "Poor in oxygen", color: "#4d61ad" },
    ],
  },
  {
    id: "audio",
    type: "audio",
    audio: [{ url: "/media/audio/heart/heartbeat.mp3", srcFilename: "", caption: "", lang: "en" }],
  },
  { id: "labels", type: "labels", mode: "all", labelIds: [] },
  { id: "empty", type: "richText", markdown: "" },
] as ContentBlock[];

/**
 * Pairs pin types with texts by index, so both lists need the same length. Assigning onto a real
 * Label keeps its class and defaults. Index 0 is falsy, so "Aorta" alone gets a content block and
 * the other two get empty lists.
 */
const labels = [PinType.PlusMinus, PinType.Sequential, PinType.None].map((pinType, index) =>
  Object.assign(new Label(["Aorta", "Left *ventricle*", "Apex"][index]), {
    id: `label-${index}`,
    chapterId: "chapter-1",
    objectId: "heart",
    pinType,
    contentBlocks: index ? [] : [{ id: "in", type: "richText", markdown: "Carries blood to the **whole body**." }],
  }),
);

/** Every kind of content block, in light and dark. */
@Component({
  selector: "app-blocks-page",
  imports: [ContentBlocksComponent],
  template: `
    @for (theme of ["light", "dark"]; track theme) {
      <section class="bg-surface p-6" [class]="'theme-' + theme">
        <div class="mx-auto w-80"><app-content-blocks [contentBlocks]="blocks()" /></div>
      </section>
    }
  `,
  host: { class: "grid min-h-screen grid-cols-2" },
})
export class BlocksPageComponent {
  protected readonly blocks = signal(blocks);

  constructor() {
    const store = inject(Store);
    // The id must equal the chapterId of the labels above. The cast to never lets this partial
    // object pass where a full chapter is expected.
    const chapter = { id: "chapter-1", displayName: "Heart", contentBlocks: blocks } as never;
    // The chapters come before the selection, so that the selected one is already in the store.
    store.dispatch([new SetChapters([chapter]), new SelectChapter(chapter), new SetLabels(labels as never)]);
    store.dispatch(new XRActions.SetEnabled(true));
  }
}
