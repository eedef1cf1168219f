/*
 * Plays random but repeatable edits on a story in tests, through the real store and services. The
 * edits stand under readable names in two tables, split by whether undo knows them; `play` draws
 * names from one table, runs them one by one and returns them, so a run can be read back. Every
 * random choice goes through `count`, which advances a single number, so the order of the draws is
 * part of the run: one draw more or less shifts all later ones. A story with a selected chapter
 * must be open first.
 */
import { TestBed } from "@angular/core/testing";
import { defaultBackground } from "@app/core/color/background-gradient";
import { RecipePriority } from "@app/core/color/paint-recipe";
import { BLUE_RECIPE, GLASS_RECIPE, GRAYSCALE_RECIPE, ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { CameraAction } from "@app/engine/camera/camera.records";
import * as nodes from "@app/engine/nodes/engine-nodes.actions";
import type { GraphNode } from "@app/engine/nodes/graph";
import { Store } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { vi } from "vitest";
import type { ContentBlock } from "../blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock } from "../blocks/content-blocks";
import { CLIP_NAMES } from "../chapters/chapter";
import { ChapterEditingService } from "../chapters/chapter-editing.service";
import * as chapters from "../chapters/story-chapters.actions";
import { StoryChaptersState } from "../chapters/story-chapters.state";
import { type Label, LabelFlyToTarget, LabelTheme, PinType, SequentialType } from "../labels/label";
import { AddLabel, SetLabelOffset } from "../labels/labels.actions";
import { LabelsService } from "../labels/labels.service";
import { LabelsState } from "../labels/labels.state";
import { StudioLabelsService } from "../labels/studio-labels.service";
import { createLabel, getLabelDefaults } from "../labels/view/label-template";
import { SetStoryTags, SetStoryText } from "../open/story.actions";
import { createQuestion } from "../quiz/create-question";
import { QuizQuestionType } from "../quiz/quiz-question";
import { QuizActions } from "../quiz/quiz.actions";
import { QuizState } from "../quiz/quiz.state";
import { copyRecord } from "@app/core/undo/state-patch";
import { UndoService } from "../undo/undo.service";

/** The objects of the sample stories. */
export const LEAVES = ["demo-left", "demo-right", "demo-lung", "demo-skin", "demo-marker"];
/**
 * Showing, picking and painting draw from all of these, while labels are placed only on the
 * leaves.
 */
const OBJECTS = [...LEAVES, "demo-heart", "demo-thorax", "demo-root"];
/**
 * Samples that are easily mangled on the way: Markdown, HTML characters, a formula, right-to-left
 * script, a line break and quotes.
 */
const TEXTS = ["Apex", "**Left** side", "a < b & c", "$x^2$", "לב", "1. one\n2. two", 'the "plus" label'];

/**
 * The results are awaited, so an edit may be synchronous or return a promise. What it resolves to
 * is ignored.
 */
type Edits = Record<string, () => unknown>;

/** Edits the open sample story through the actions and services that the editors use. A seed gives one fixed run. */
export class RandomAuthor {
  /**
   * Injected when the author is created, so the TestBed must be configured before that.
   */
  private readonly store = TestBed.inject(Store);
  private readonly labelEditing = TestBed.inject(StudioLabelsService);
  private readonly chapterEditing = TestBed.inject(ChapterEditingService);
  private readonly undo = TestBed.inject(UndoService);
  /**
   * The last number of the random sequence, between 1 and 2147483646 after a draw from a valid
   * seed.
   */
  private state: number;

  constructor(seed: number) {
    // The seed must be a whole number other than 0: from 0 the state never moves, and each draw
    // gives 0.
    this.state = seed * 7919;
  }

  /** Edits that undo takes back, and steps that change no chapter. */
  readonly recordedEdits: Edits = {
    "choose a chapter": () => this.choose(this.pick(this.chapters).id),
    "move a chapter": () => this.run(new chapters.ReorderChapters(this.count(4), this.count(4))),
    undo: () => this.undo.undo(),
    redo: () => this.undo.redo(),
    reset: () => this.undo.resetObjects(),
    "show or hide": () => this.run(new nodes.UpdateNodesShown(this.flip(), this.objects())),
    "allow picking": () => this.run(new nodes.UpdateNodesPickable(this.flip(), this.objects())),
    "make available": () => this.run(new nodes.UpdateNodesAvailable(this.count(3) > 0, this.objects())),
    paint: () => {
      // A recipe with nothing but an opacity, from 0 to 0.9, next to the complete presets.
      const opacity = { opacity: { priority: RecipePriority.Opacity, value: this.count(10) / 10 } };
      const recipe = this.pick([BLUE_RECIPE, GLASS_RECIPE, GRAYSCALE_RECIPE, ORIGINAL_RECIPE, opacity]);
      return this.run(new nodes.UpdateNodesPaint(recipe, this.objects()));
    },
    "copy paint": () => this.run(new nodes.CopyNodesPaint(this.objects(), this.pick(this.chapters).id)),
    "write blocks": async () => {
      const { id, contentBlocks } = this.chapter;
      // Each block stays with a chance of three in four, so one edit can remove several blocks and
      // add one.
      const kept = contentBlocks.filter(() => this.count(4) > 0);
      // Typing is unrecorded until the block is closed.
      for (const record of [false, false, true]) {
        // Each round starts again from `kept`, so the rounds replace one another and only the last
        // inserted block remains. The position runs from 0 to the length, which includes the place
        // after the last block.
        const blocks = kept.toSpliced(this.count(kept.length + 1), 0, this.block());
        await this.run(new chapters.SetTheContentBlocks(id, blocks, record, false));
      }
    },
    "drag a clipping plane": async () => {
      const { id, clippingPlanes } = this.chapter;
      const side = this.pick(CLIP_NAMES);
      // Two positions of the same plane, of which only the second is recorded, like a drag and its
      // release. Progress runs from 0.1 to 0.9 and so never reaches either end.
      for (const record of [false, true]) {
        const clip = { ...clippingPlanes.clips[side], enabled: true, progress: (1 + this.count(9)) / 10 };
        const clips = { ...clippingPlanes.clips, [side]: clip };
        await this.run(new chapters.SetChapterClippingPlanes(id, clips, true, record));
      }
    },
    "remove questions": () => {
      // Each question of the chapter goes with an even chance, so the list of ids may also be
      // empty.
      const questions = this.store.selectSnapshot(QuizState.getQuizQuestionsByChapter(this.chapter.id));
      return this.run(
        new QuizActions.RemoveQuestions(
          questions.filter(() => this.flip()).map(({ id }) => id),
          true,
        ),
      );
    },
    "place a label": () => this.run(new AddLabel(this.label(), true)),
    "place another label": () => this.run(new AddLabel(this.label(), true)),
    "drag a tag": () => this.onLabel(({ id }) => this.run(new SetLabelOffset(id, [this.count(5) * 20 - 40, 15]))),
    "write a label": () =>
      this.onLabel((label) => {
        // Half of the time the description is emptied, so that both directions of the change
        // occur.
        const contentBlocks = this.flip() ? [this.text()] : [];
        // The empty title is added to the choices here, since a label may lose its title.
        this.labelEditing.updateLabel(label, { title: this.pick(["", ...TEXTS]), contentBlocks });
      }),
    "style a label": () => this.onLabel((label) => this.labelEditing.updateLabel(label, this.style())),
    "set a label's interaction": () =>
      this.onLabel((label) => {
        const flags = {
          hideTag: this.flip(),
          collapseDescription: this.flip(),
          expandTag: this.flip(),
          showDescription: this.flip(),
        };
        const flight = { flyTo: this.flip(), flyToTarget: LabelFlyToTarget.Object };
        // The states are worked out from the label with the new flight settings, not from the
        // label as it stands. All three sets then go into one update.
        const states = this.labelEditing.labelFlyToToStates(copyRecord(label, flight));
        this.labelEditing.updateLabel(label, { ...flags, ...flight, ...states });
      }),
    "convert the labels": () => this.labelEditing.convertLabels(this.labels, this.style()),
    "remove a label": () => this.onLabel((label) => this.labelEditing.removeLabel(label)),
    "remove the labels": () => this.count(3) || this.labelEditing.removeChapterLabels(),
  };

  /** Edits that undo doesn't know. */
  readonly lastingEdits: Edits = {
    "duplicate the chapter": async () => {
      // Keeps the chapter as it is now: `this.chapter` reads the store anew and will give the
      // duplicate later.
      const { chapter } = this;
      this.chapterEditing.duplicateChapter(chapter);
      // The duplication isn't awaited, so its end is recognized by the selection moving to another
      // chapter. If that never happens, the wait times out and the test fails.
      await vi.waitUntil(() => this.chapter.id !== chapter.id, { interval: 1 });
    },
    "remove a chapter": () =>
      this.chapters.length > 3 && this.run(new chapters.RemoveChapter(this.pick(this.chapters))),
    "move a label": () => this.onLabel(() => this.labelEditing.updateChapterLabelIndex(0, this.count(4))),
    "name the story": () => this.run(new SetStoryText(this.pick(TEXTS)), new SetStoryTags([this.pick(TEXTS)])),
    "name the chapter": () => this.run(new chapters.SetChapterInfo(this.chapter.id, this.pick(["", ...TEXTS]))),
    "describe the chapter": () => this.run(new chapters.SetChapterAltText(this.chapter.id, this.pick(TEXTS))),
    "set the camera": () =>
      this.run(
        new chapters.RecordCamera(this.chapter.id, this.camera(), this.flip() ? this.point() : undefined),
        new chapters.SetChapterCameraAction(this.chapter.id, this.pick([CameraAction.FlyTo, CameraAction.JumpTo])),
      ),
    "set the background": () => {
      // Called once for each end of the gradient, so the two colors are drawn separately. Both are
      // opaque.
      const color = () => [this.pick([2, 128, 255]), this.pick([0, 1, 255]), this.pick([0, 1, 40]), 1];
      const background = { ...defaultBackground, colors: [...color(), ...color()] } as typeof defaultBackground;
      const { id } = this.chapter;
      // Three times in four only the selected chapter changes, otherwise all of them.
      return this.run(
        this.count(4)
          ? new chapters.SetChapterBackground(id, background)
          : new chapters.SetAllChaptersBackground(background),
      );
    },
    "set a transition": () => {
      // Without a transition the action gets undefined, so both forms are played.
      const transition = this.flip() ? { duration: this.count(5), camera: this.camera() } : undefined;
      return this.run(new chapters.SetChapterTransitions(this.chapter.id, transition, this.pick(["pre", "post"])));
    },
    "set the chapter's look": () => {
      // The other fields of `ui` are carried over; only its config is replaced.
      const { id, ui } = this.chapter;
      return this.run(
        new chapters.SetChapterTransparencyMode(id, this.pick(["improvedAlpha", "addAlpha"])),
        new chapters.SetChapterProperties([id], { "camera.optics.fov": 30 + this.count(30) }),
        new chapters.SetChapterPostProcessing(id, this.flip() ? [{ effect: "blur", blur: 0.1 }] : []),
        new chapters.SetChapterUI(id, { ...ui, config: { trimVisibilityLayers: this.flip() } }),
      );
    },
    "add a question": () => {
      // All question types have the same chance. The assertion relies on `createQuestion` knowing
      // each of them.
      const question = createQuestion(this.pick(Object.values(QuizQuestionType)))!;
      const texts = { questionPrompt: [this.text()], explanation: [this.text()] };
      return this.run(new QuizActions.AddQuestion({ ...question, ...texts, chapterId: this.chapter.id }));
    },
    "reorder or remove questions": () => {
      const questions = this.store.selectSnapshot(QuizState.getQuizQuestionsByChapter(this.chapter.id));
      // Half of the time the first question is dropped, then the rest is turned round: a, b, c
      // becomes c, b, a or c, b. `slice` makes a copy, so `reverse` doesn't touch the list in the
      // store.
      return this.run(new QuizActions.SetChapterQuestions(this.chapter.id, questions.slice(this.count(2)).reverse()));
    },
  };

  /** Makes so many of the edits, and yields their names. */
  async play(edits: Edits, length: number): Promise<string[]> {
    // All names are drawn before the first edit runs, so what the edits draw can't influence this
    // choice. Each name has the same chance; placing a label stands in the table under two names
    // and so comes up twice as often.
    const names = Array.from({ length }, () => this.pick(Object.keys(edits)));
    for (const name of names) {
      await edits[name]();
      // An edit may have changed, removed or replaced the selected chapter. Choosing it again
      // brings the objects' state in line before the next edit.
      await this.choose(this.chapter.id);
    }
    return names;
  }

  /** As in the studio, the objects' state follows the selected chapter. */
  choose(id: string): Promise<unknown> {
    // The chapter is looked up at this moment, because an edit replaces the records in the store.
    const chapter = this.chapters.find((held) => held.id === id);
    return this.run(new chapters.SelectChapter(chapter), new nodes.SetActiveChapter(id));
  }

  /**
   * The getters read the store on each access, so an edit sees what the ones before it left.
   */
  private get chapters() {
    return this.store.selectSnapshot(StoryChaptersState.getStoryChapters);
  }

  private get chapter() {
    // The assertion holds only while a chapter is selected; most edits would fail without one.
    return this.store.selectSnapshot(StoryChaptersState.getSelectedChapter)!;
  }

  private get labels(): Label[] {
    return this.store.selectSnapshot(LabelsState.getChapterLabels);
  }

  private run(...actions: object[]): Promise<unknown> {
    // The default value keeps the promise from rejecting when the dispatch completes without
    // emitting anything.
    return firstValueFrom(this.store.dispatch(actions), { defaultValue: undefined });
  }

  /** A whole number from 0 to below the limit. */
  private count(limit: number): number {
    // A multiplicative generator: the same state gives the same successor. The product stays far
    // below 2^53 and is therefore exact. With seed 1 the state goes from 7919 to 382258049, about
    // 0.178 of the modulus, so `count(10)` gives 1.
    this.state = (this.state * 48271) % 2147483647;
    // The state is smaller than the modulus, so the quotient stays below 1 and the limit itself is
    // never returned.
    return Math.floor((this.state / 2147483647) * limit);
  }

  private flip(): boolean {
    return this.count(2) === 1;
  }

  private pick<T>(choices: readonly T[]): T {
    // An empty list would give undefined in spite of the type, so callers must make sure there is
    // something to choose.
    return choices[this.count(choices.length)];
  }

  private objects(): string[] {
    // The same object may be drawn twice; the set then leaves a single id. An edit thus concerns
    // one or two objects.
    return [...new Set([this.pick(OBJECTS), this.pick(OBJECTS)])];
  }

  private point() {
    return { x: this.count(9), y: this.count(9), z: this.count(9) };
  }

  private camera() {
    // The eye is fixed at z 40 while the point looked at has at most z 8. The two can't coincide,
    // and the view is never parallel to the up vector.
    return { eye: { ...this.point(), z: 40 }, look: this.point(), up: { x: 0, y: 1, z: 0 } };
  }

  private text(): ContentBlock {
    return createContentBlock(ContentBlockType.RichText, { markdown: this.pick(TEXTS) });
  }

  private block(): ContentBlock {
    // One caption and one address serve all the candidates below.
    const [caption, url] = [this.pick(TEXTS), `/umedia/${this.count(9)}`];
    const images = [{ urls: { default: url }, alt: caption, caption }];
    const camera = { location: this.camera(), action: CameraAction.FlyTo };
    // All ten candidates are built before one is picked, so the draws used are the same whichever
    // block comes out.
    return this.pick([
      this.text(),
      createContentBlock(ContentBlockType.Images, { images }),
      createContentBlock(ContentBlockType.AnimatedImages, { images }),
      createContentBlock(ContentBlockType.Ticker, { images, enable: this.flip() }),
      createContentBlock(ContentBlockType.Videos, { videos: [{ url, caption }] }),
      createContentBlock(ContentBlockType.Audio, { audio: [{ url, srcFilename: "a.mp3", caption, lang: "es" }] }),
      createContentBlock(ContentBlockType.Positions, { positions: [{ title: caption, camera }] }),
      createContentBlock(ContentBlockType.Legend, { items: [{ label: caption, color: "#aa0000" }] }),
      createContentBlock(ContentBlockType.CTA, { label: caption, url: "https://example.org" }),
      createContentBlock(ContentBlockType.Labels),
    ]);
  }

  /**
   * Sets each of these fields anew, so styling a label twice replaces the whole earlier style. The
   * drawn digit, 0 to 8, keeps the pin's color at eight hex digits.
   */
  private style(): Partial<Label> {
    return {
      hideWire: this.flip(),
      pinGlow: this.flip(),
      theme: this.pick([LabelTheme.Annotation, LabelTheme.StudioNext, LabelTheme.Custom]),
      themeStyles: { pinForegroundColor: "#FFFFFFFF", pinBackgroundColor: `#00${this.count(9)}000FF` },
      pinType: this.pick([PinType.Default, PinType.PlusMinus, PinType.Sequential, PinType.None]),
      sequentialType: this.pick(Object.values(SequentialType)),
    };
  }

  /** Few triangles, the first one among them, so that labels come to share one. */
  private label(): Label {
    const objectId = this.pick(LEAVES);
    const defaults = TestBed.inject(LabelsService).makeDefaultStudioLabel();
    // The chapter's last label goes into the defaults; for the first label there is none and
    // undefined is passed.
    const template = getLabelDefaults(defaults, this.labels.at(-1), objectId);
    const node = { id: objectId, label: this.pick(TEXTS) } as GraphNode;
    // The index is 0, 3 or 6, and the barycentric weights are fixed and add up to 1. Two labels
    // with the same object and index therefore sit on exactly the same spot.
    const hit = { objectId, triIndex: 3 * this.count(3), barycentric: [0.2, 0.3, 0.5], worldPos: [1, 2, 3] };
    return createLabel(template, node, hit as Parameters<typeof createLabel>[2], [0, 0, 1], this.chapter.id);
  }

  private onLabel(edit: (label: Label) => unknown): unknown {
    // Without labels the edit is skipped and nothing is drawn, which also keeps `pick` from an
    // empty list.
    return this.labels.length && edit(this.pick(this.labels));
  }
}
