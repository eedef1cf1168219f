/*
 * Checks after which sequences of edits, builds and saves the tracker reports unsaved work. The
 * store has no states, since the tracker only listens to dispatched actions. Each case starts from
 * a tracker that has seen one story built, and answers its saves by hand, so that edits can be
 * placed between a save's start and its outcome.
 */
import { TestBed } from "@angular/core/testing";
import { BookmarkSaveFailed, BookmarkSaved, SaveBookmark } from "@app/bookmarks/bookmarks.actions";
import { answer } from "@app/core/events/outcome";
import { InitNodes } from "@app/engine/nodes/engine-nodes.actions";
import { SetStoryText } from "@app/story/open/story.actions";
import { TakePictureSuccess } from "@app/story/chapters/story-chapters.actions";
import { BuildStorySuccess } from "@app/story/open/story.actions";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, expect, it } from "vitest";
import { ChangeTracker } from "./change-tracker";

let tracker: ChangeTracker;
const dispatch = (action: object) => void TestBed.inject(Store).dispatch(action);
/**
 * Both ends of a build are needed: story changes between them aren't counted, and a second build
 * counts as an edit.
 */
const build = () => [InitNodes, BuildStorySuccess].forEach(({ type }) => dispatch({ type }));
const edit = () => dispatch(new SetStoryText("Edited"));
/**
 * Returns a function that ends this very save: the tracker finds a running save by its request
 * object, which `answer` ties to the outcome.
 */
const startSave = (serializeScene = true) => {
  const save = new SaveBookmark({ title: "Heart" }, serializeScene);
  dispatch(save);
  return ({ type }: { type: string }) => dispatch(answer(save, { type }));
};

// The tracker has to listen before the build, or it would miss `BuildStorySuccess` and ignore the
// edits that follow.
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideStore([])] });
  tracker = TestBed.inject(ChangeTracker);
  tracker.start();
  build();
});

it.each<[string, boolean, () => void]>([
  ["nothing", false, () => undefined],
  ["an edit", true, edit],
  ["what a save stored", false, () => (edit(), startSave()(BookmarkSaved))],
  ["what a failed save held", true, () => (edit(), startSave()(BookmarkSaveFailed))],
  ["what was written while a save ran", true, () => writeDuringSave(edit)],
  [
    "a thumbnail that was being taken when a save began",
    true,
    () => writeDuringSave(() => dispatch({ type: TakePictureSuccess.type })),
  ],
  ["chapters that were imported while a save ran", true, () => writeDuringSave(build)],
  [
    "what the later of two saves held, which failed",
    true,
    () => {
      // The first save holds 1 edit, the second 2. Only the first succeeds, so 2 edits are made
      // and 1 is stored.
      edit();
      const first = startSave();
      edit();
      startSave()(BookmarkSaveFailed);
      first(BookmarkSaved);
    },
  ],
  ["an edit, although a model of the library was renamed", true, () => (edit(), startSave(false)(BookmarkSaved))],
  [
    "an edit, although the model that was left is saved by now",
    true,
    () => {
      // Restarting clears the running saves, so the late success matches none of them and the new
      // edit stays unsaved.
      const former = startSave();
      tracker.start();
      build();
      edit();
      former(BookmarkSaved);
    },
  ],
])("counts as unsaved: %s: %s", (_, isDirty, play) => {
  play();
  expect(tracker.isDirty()).toBe(isDirty);
});

/**
 * The save holds 1 edit and `write` makes a second one, so its success leaves 2 made against 1
 * stored.
 */
function writeDuringSave(write: () => void): void {
  edit();
  const end = startSave();
  write();
  end(BookmarkSaved);
}
