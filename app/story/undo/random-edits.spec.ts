/*
 * Puts opened stories through long random series of edits and checks two promises: undo leads back
 * to the opened document and redo to the edited one, and a saved story looks the same once it is
 * opened again. The first test compares what a save would write, through getSavedChapters, and the
 * second compares what the store shows, through getScreen. Both views are reduced to plain data in
 * which differences without meaning are gone, so toEqual fails on real ones. The helpers read the
 * bench of the running test, so they work only after beforeEach.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { TestBed } from "@angular/core/testing";
import { pickRecipeParameters } from "@app/core/color/paint-recipe";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { removeAbsent } from "@app/core/util/records";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Chapter } from "../chapters/chapter";
import { StoryChaptersState } from "../chapters/story-chapters.state";
import { type Label, LabelTheme, PinType, getLabelErrand } from "../labels/label";
import { LabelsState } from "../labels/labels.state";
import { StoryState } from "../open/story.state";
import { orderQuestionsByChapters } from "../quiz/quiz-order";
import { QuizState } from "../quiz/quiz.state";
import { LEAVES, RandomAuthor } from "../testing/random-author";
import { createOldestStory, createStory } from "../testing/sample-stories";
import { createStoryBench } from "../testing/story-bench";
import { UndoService } from "./undo.service";
import { UndoState } from "./undo.state";

/**
 * Seeds 4 and 8 leave no remainder and so open the oldest kind of document; the other six open the
 * versioned one. The seed stands in the test's name, so a failing run can be picked out and
 * repeated.
 */
const runs = [1, 2, 3, 4, 5, 6, 7, 8].map((seed) => ({ seed, create: seed % 4 ? createStory : createOldestStory }));

let bench: Awaited<ReturnType<typeof createStoryBench>>;
beforeEach(async () => {
  bench = await createStoryBench();
  // Each announcement of an undo takes 100 ms.
  vi.spyOn(TestBed.inject(LiveAnnouncer), "announce").mockResolvedValue();
});
// Holds the end of a test until the models of the open chapters are ready, so that loading doesn't
// run on into the next test. If one never gets ready, the wait times out and the test fails.
afterEach(() => vi.waitUntil(() => getChapters().every(({ readyState }) => readyState.model)));

const getChapters = () => bench.store.selectSnapshot(StoryChaptersState.getStoryChapters);

/** Without the settings that have no effect on this label, such as the colours of a theme that it doesn't wear. */
function showLabel(label: Label) {
  const { id, title, objectId, offset, dir, pinType, theme, hideWire, hideTag, pinGlow, expandTag } = label;
  // A setting counts here only while it applies. A label with primitiveIndex 129 is placed by that
  // triangle and its weights, and its pos is ignored; showDescription matters only if the
  // description can collapse; and themeStyles matter only for the custom theme. Without this, a
  // leftover value that a save drops would look like a loss.
  return {
    ...{ id, title, objectId, offset, dir, pinType, theme, hideWire, hideTag, pinGlow, expandTag },
    place: label.primitiveIndex ? [label.primitiveIndex, label.barycentric] : label.pos,
    occludable: label.occludable,
    blocks: label.contentBlocks ?? [],
    description: label.collapseDescription ? { opens: label.showDescription } : "open",
    sequence: pinType === PinType.Sequential && label.sequentialType,
    colors: theme === LabelTheme.Custom && label.themeStyles,
    flight: getLabelErrand(label),
  };
}

function showChapter(chapter: Chapter) {
  const { id, displayName, altText, contentBlocks, camera, background, clippingPlanes } = chapter;
  const { transitions, transparencyMode, properties, ui } = chapter;
  const nodes = bench.store.selectSnapshot(EngineNodesState.getAllNodeState)![id];
  const labels = bench.store.selectSnapshot(LabelsState.getLabels).filter(({ chapterId }) => chapterId === id);
  return {
    ...{ id, displayName, altText, contentBlocks, camera, background, clippingPlanes },
    ...{ transitions, transparencyMode, properties, ui, effects: chapter.customData?.postprocess },
    labels: labels.map(showLabel),
    objects: LEAVES.map((objectId) => {
      const { shown, pickable, available, paint } = nodes[objectId];
      // Absent parameters are removed before the spread, so that they fall back to the original
      // recipe instead of overwriting it with undefined.
      const recipe = { ...ORIGINAL_RECIPE, ...removeAbsent(pickRecipeParameters(paint)) };
      return { objectId, shown, pickable, available, recipe };
    }),
  };
}

/** What the author sees of the open story. */
function getScreen() {
  const { displayName, tags } = bench.store.selectSnapshot(StoryState.getStory)!;
  const ids = getChapters().map(({ id }) => id);
  const questions = orderQuestionsByChapters(bench.store.selectSnapshot(QuizState.getAllQuestions), ids);
  return JSON.parse(
    JSON.stringify({ displayName, tags, questions, chapters: getChapters().map(showChapter) }),
  ) as unknown;
}

/** Each save gives the labels' errands new random names. */
function numberErrands(chapter: object): unknown {
  const text = JSON.stringify(chapter);
  // Names are numbered by first appearance: errand_x, errand_y, errand_x become errand_0,
  // errand_1, errand_0. Keys and the actions that mention them change together, so their link
  // survives and a wrong link still shows. With no match the set is empty and the text stays as it
  // is.
  const names = [...new Set(text.match(/errand_\w+/g))];
  return JSON.parse(text.replace(/errand_\w+/g, (name) => `errand_${names.indexOf(name)}`));
}

/** The chapters as a save would store them, by id: moving a chapter is no step for undo. */
function getSavedChapters() {
  // toEqual ignores the order of keys, so a record by id hides moved chapters but still reveals
  // missing or added ones.
  return Object.fromEntries(bench.save().chapters.map((chapter) => [chapter.id, numberErrands(chapter)]));
}

describe("a long random run of edits", () => {
  it.each(runs)("is undone to the opened document, and redone: seed $seed", async ({ seed, create }) => {
    await bench.open(create());
    const opened = getSavedChapters();
    const author = new RandomAuthor(seed);
    await author.play(author.recordedEdits, 200);
    const edited = getSavedChapters();
    // Guards the checks below, which would prove nothing if the edits had cancelled out.
    expect(edited).not.toEqual(opened);

    const undo = TestBed.inject(UndoService);
    const steps = new Map<string, number>();
    // Undo works on the selected chapter, so each is chosen in turn. The number of steps is noted
    // before they are undone, as the redo below needs it. Chapters at odd places start with
    // undoAll and the others go step by step, which tests both ways against one result.
    for (const [index, { id }] of getChapters().entries()) {
      await author.choose(id);
      steps.set(id, bench.store.selectSnapshot(UndoState.getUndoCount));
      if (index % 2) await undo.undoAll();
      while (bench.store.selectSnapshot(UndoState.canUndo)) await undo.undo();
    }
    expect(getSavedChapters()).toEqual(opened);

    for (const [id, count] of steps) {
      await author.choose(id);
      // Redo goes singly even where undoAll was used, so a chapter with 3 counted steps must come
      // back in 3 redos.
      for (let step = 0; step < count; step++) await undo.redo();
    }
    expect(getSavedChapters()).toEqual(edited);
  });

  it.each(runs)("is saved and opened as it was on the screen: seed $seed", async ({ seed, create }) => {
    await bench.open(create());
    const author = new RandomAuthor(seed);
    // Each round goes on from the document reopened in the last one, so small losses that add up
    // over several saves come to light within the 300 edits.
    for (let round = 0; round < 6; round++) {
      const edits = await author.play({ ...author.recordedEdits, ...author.lastingEdits }, 50);
      // The screen has to be read before the reopening, which replaces the state it is read from.
      const screen = getScreen();
      await bench.open(bench.save());
      expect(getScreen(), `Round ${round}: ${edits.join(", ")}`).toEqual(screen);
    }
  });
});
