/*
 * Checks the content block views through the list component that hosts them, and the ticker's
 * arithmetic on its own. Before each view test a bench opens a sample story, so the views read a
 * real store. `create` builds a block and `show` renders blocks and waits until they are stable.
 * Service answers that a view needs while it is made have to be mocked before `show`.
 */
import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { AnimationService } from "../chapters/animation.service";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { MediaService } from "@app/media/media.service";
import { Actions, ofActionDispatched } from "@ngxs/store";
import { of } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { createContentBlock } from "./content-blocks";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { RemoveAllChapterLabels, SetLabel } from "../labels/labels.actions";
import { LabelsState } from "../labels/labels.state";
import { createStory } from "../testing/sample-stories";
import { createStoryBench } from "../testing/story-bench";
import { ContentBlocksComponent } from "./content-blocks.component";
import { getTickerPercent, getTickerTime } from "./ticker-block-item.component";

describe("content blocks", () => {
  let bench: Awaited<ReturnType<typeof createStoryBench>>;
  const { RichText, Images, AnimatedImages, Videos, Ticker, CTA, Legend, Audio, Labels, Positions } = ContentBlockType;
  // Takes loosely typed fields, so a test can leave out what a complete block would have.
  const create = (type: ContentBlockType, fields: object) => createContentBlock(type, fields as never)!;
  // The default image is a data address, so showing it needs no request.
  const urls = { default: "data:image/gif;base64,R0lGODlhAQABAAAAACw=", small: "", large: "" };

  async function show(blocks: unknown[], inputs: Record<string, unknown> = {}) {
    const fixture = TestBed.createComponent(ContentBlocksComponent);
    // Further inputs such as `include` are set by name beside the blocks.
    for (const [name, value] of Object.entries({ contentBlocks: blocks, ...inputs })) {
      fixture.componentRef.setInput(name, value);
    }
    await fixture.whenStable();
    const element = fixture.nativeElement as HTMLElement;
    // `text` is a function that reads the page anew, so that tests can poll for later changes.
    // Runs of white space become one space.
    return { fixture, element, text: () => element.textContent?.replace(/\s+/g, " ").trim() };
  }

  beforeEach(async () => {
    bench = await createStoryBench();
    await bench.open(createStory());
  });
  afterEach(() => vi.restoreAllMocks());

  it("draws nothing for a disabled ticker or words whose image or link is missing", async () => {
    const strip = create(Ticker, { images: [{ urls, alt: "", caption: "" }], enable: false });
    expect((await show([strip])).element.childElementCount).toBe(0);
    // This image has a caption but no `urls`, and the button below a label but no link; neither is
    // enough to show a block.
    const captioned = create(Images, { images: [{ alt: "", caption: "A caption" }] });
    const button = create(CTA, { label: "Book a visit" });
    expect((await show([create(RichText, {}), captioned, button, strip])).element.childElementCount).toBe(0);
    const list = create(Labels, { mode: "all" });
    const { text } = await show([list]);
    expect(text()).toContain("Apex");
    bench.store.dispatch(new RemoveAllChapterLabels({ id: "chapter-1" }));
    // With its labels gone, the list gives way to the placeholder, which shows the name of the
    // block's kind.
    await vi.waitFor(() => expect(text()).toBe("Label List"));
    // The rich text has words this time, so only `include` can keep it out.
    const blocks = [create(RichText, { markdown: "Words" }), { ...strip, enable: true }];
    expect((await show(blocks, { include: [Ticker] })).element.querySelector("app-rich-text-block-view")).toBeNull();
  });

  it("shows a placeholder for images and videos that are still processing", async () => {
    const media = TestBed.inject(MediaService);
    // Both checks answer `false`, meaning not ready: the image's as a promise, the video's as an
    // observable.
    vi.spyOn(media, "checkAnimatedImageStatus").mockResolvedValue(false);
    vi.spyOn(media, "checkVideoStatus").mockReturnValue(of(false as const));
    const images = [{ urls, alt: "", caption: "A caption" }];
    const blocks = [
      create(Images, { images }),
      create(AnimatedImages, { images }),
      create(Videos, { videos: [{ url: "/umedia/video/1/listing", caption: "" }] }),
    ];
    const { element, text } = await show(blocks);
    // Polled, since the answer for the image arrives through a promise. The three blocks give two
    // placeholders, one for an image and one for a video.
    await vi.waitFor(() => expect(element.querySelectorAll("app-upload-processing")).toHaveLength(2));
    expect(text()).toContain("Processing Image");
    expect(text()).toContain("Processing Video");
  });

  it("ignores unsafe stored URLs and colours", async () => {
    // Only the first link may reach the page. The legend's colour carries a second declaration
    // after its semicolon, and both that and the last image point to an address that must not be
    // requested.
    const blocks = [
      create(CTA, { url: "https://example.org/a" }),
      create(CTA, { url: "javascript:alert(1)", label: "Bad" }),
      create(Legend, { items: [{ label: "Blood", color: "red; background: url(/ws/user/sign/out)" }] }),
      create(Images, { images: [{ urls: { default: "/ws/user/sign/out" }, alt: "", caption: "" }] }),
    ];
    const { element } = await show(blocks);
    // The link has no label, so its address is its text as well.
    expect(Array.from(element.querySelectorAll("a"), ({ href, text }) => [href, text.trim()])).toEqual([
      ["https://example.org/a", "https://example.org/a"],
    ]);
    expect(element.innerHTML).not.toContain("/ws/");
  });

  it("plays the recording in the page's language", async () => {
    const recordings = ["en", "es"].map((lang) => ({ url: `/media/audio/1/${lang}.mp3`, lang }));
    // The rejection keeps a real player from being made; the id asked for is all the test needs.
    const add = vi.spyOn(TestBed.inject(MediaService), "addAudioPlayer").mockRejectedValue(new Error("silent"));
    // The query contains "edit", which must not count as editing, or both recordings would show.
    vi.spyOn(TestBed.inject(Router), "url", "get").mockReturnValue("/view?id=editor&lang=es");
    const { element } = await show([create(Audio, { audio: recordings })]);
    expect(element.querySelectorAll("app-audio-player")).toHaveLength(1);
    // The id joins locale, text and source with dashes; the missing text leaves two dashes in a
    // row.
    expect(add.mock.lastCall?.[0]).toBe("en-US--/media/audio/1/es.mp3");
  });

  it("lists a label whose own content lists the labels", async () => {
    const [label] = bench.store.selectSnapshot(LabelsState.getChapterLabels);
    // The label's content holds a list of that same label, which would nest without end. Two items
    // are expected: the label, and once more inside its own content.
    const list = create(Labels, { mode: "selected", labelIds: [label.id] });
    bench.store.dispatch(new SetLabel({ ...label, contentBlocks: [list] }));
    expect((await show([list])).element.querySelectorAll("app-label-item")).toHaveLength(2);
  });

  it("stops showing a video that was replaced by one that is still processing", async () => {
    // A list of sources, even an empty one, means that the video is ready, while `false` means
    // that it is still processing.
    vi.spyOn(TestBed.inject(MediaService), "checkVideoStatus").mockImplementation((url) =>
      of(url === "/old" ? [] : (false as const)),
    );
    const block = create(Videos, { videos: [{ url: "/old", caption: "" }] });
    const { fixture, text } = await show([block]);
    expect(text()).not.toContain("Processing Video");
    // Changes the input of the same fixture, so the view has to drop the old answer and follow the
    // new address.
    fixture.componentRef.setInput("contentBlocks", [{ ...block, videos: [{ url: "/new", caption: "" }] }]);
    await vi.waitFor(() => expect(text()).toContain("Processing Video"));
  });

  it("scrubs a ticker by the animation's current length", async () => {
    const scrub = vi.fn();
    const { element } = await show([create(Ticker, { images: [{ urls, alt: "", caption: "" }] })]);
    const getChapterTimeFrame = () => ({ firstTime: 0, lastTime: 4 });
    // Replaced after rendering, so the test passes only if the time frame is read at the click.
    Object.assign(TestBed.inject(AnimationService), { scrub, getChapterTimeFrame });
    const item = element.querySelector("app-ticker-block-item")!;
    // The click at 150 is 50 pixels right of the middle of the 200 wide item. That is half of the
    // 100 wide image, and half of the 4 s is 2 s.
    vi.spyOn(item.querySelector("img")!, "offsetWidth", "get").mockReturnValue(100);
    vi.spyOn(item, "getBoundingClientRect").mockReturnValue(new DOMRect(0, 0, 200, 50));
    item.dispatchEvent(new MouseEvent("click", { clientX: 150 }));
    expect(scrub).toHaveBeenCalledWith(2);
  });

  it("takes the camera to a position", async () => {
    const cameras: unknown[] = [];
    // Subscribed before the click, as the stream of actions doesn't repeat earlier ones.
    const seen = TestBed.inject(Actions).pipe(ofActionDispatched(SetCamera));
    seen.subscribe(({ camera, animate }: SetCamera) => cameras.push([camera, animate]));
    const location = { eye: { x: 1, y: 2, z: 3 } };
    const { element } = await show([
      create(Positions, { positions: [{ title: "Left", camera: { location, action: "jumpTo" } }] }),
    ]);
    element.querySelector("button")!.click();
    // "jumpTo" is expected to move the camera without animation, hence the `false`.
    expect(cameras).toEqual([[location, false]]);
  });
});

describe("ticker arithmetic", () => {
  // Rows are start time, distance in strips, looping and result, for a length of 4 s. From 1 s,
  // one strip leads to 5 s: past the end without looping, but wrapped to 1 s with it. Half a strip
  // back leads to -1 s, which wraps to 3 s. The end itself, 4 s, is still valid.
  it.each([
    [0, 0.5, false, 2],
    [0, 1, false, 4],
    [1, 1, false, undefined],
    [1, 1, true, 1],
    [1, -0.5, true, 3],
    [1, 0, false, 1],
  ])("from %s s, %s strips away, looping %s: %s s", (time, distance, loops, expected) => {
    expect(getTickerTime(time, 4, distance, loops)).toBe(expected);
  });

  it("stands at its start while the length is unknown", () => {
    // A length of 0 gives 0 instead of a division by zero, and a time past the end, 9 s of 4 s,
    // stops at 100.
    expect([getTickerPercent(3, 0), getTickerPercent(3, 4), getTickerPercent(9, 4)]).toEqual([0, 75, 100]);
  });
});
