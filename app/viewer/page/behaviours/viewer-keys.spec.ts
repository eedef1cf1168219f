/*
 * Presses real DOM keys against ViewerKeys with a real store and a mocked ViewService. It runs the
 * same five keys with the whiteboard open and then closed, and afterwards checks who gets the page
 * keys, the viewer or the surrounding page. The steps build on each other: the store and the call
 * counts carry over from one to the next.
 */
import { TestBed } from "@angular/core/testing";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { KeyboardShortcutsState } from "@app/engine/keyboard-shortcuts.state";
import { NodeService } from "@app/engine/nodes/node.service";
import { AnimationService } from "@app/story/chapters/animation.service";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { QuizState } from "@app/story/quiz/quiz.state";
import { Store, provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { ViewUIService } from "../state/view-ui.service";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { ViewerKeys } from "./viewer-keys";

it("hides the selected structures, opens the search and turns the page, but not while somebody draws", () => {
  // Each of the five keys pressed below leads to one of these mocks, so looping over them covers
  // the whole set.
  const view = {
    hideSelectedStructures: vi.fn(),
    toggleSearch: vi.fn(),
    nextChapter: vi.fn(),
    previousChapter: vi.fn(),
    toggleAnimation: vi.fn(),
  };
  TestBed.configureTestingModule({
    providers: [
      provideStore([KeyboardShortcutsState, QuizState, StoryChaptersState, ViewState], { developmentMode: false }),
      ViewerKeys,
      { provide: ViewService, useValue: view },
      { provide: ViewUIService, useValue: { isUIEnabled: () => true } },
      ...[AnimationService, NodeService].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const store = TestBed.inject(Store);
  TestBed.inject(ViewerKeys);
  // The keys are bound inside an effect, which has to run before the first press.
  TestBed.tick();
  // Returns the keys whose default action was prevented: dispatchEvent gives false for a cancelled
  // event, which needs cancelable to be true.
  const press = (keys = ["Backspace", "/", "PageDown", "PageUp", "k"]) =>
    keys.filter((key) => {
      const event = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
      return !document.body.dispatchEvent(event);
    });
  // Replaces the whole storyChapters slice and leaves the other slices as they are.
  const setChapters = (chapters: unknown[]) => store.reset({ ...store.snapshot(), storyChapters: { chapters } });
  setChapters([1, 2]);
  store.dispatch(new ViewActions.SetWindows([ViewWindow.Whiteboard]));
  press();
  for (const act of Object.values(view)) expect(act).not.toHaveBeenCalled();
  store.dispatch(new ViewActions.SetWindows([]));
  press();
  // Has to come before turnPage, which calls the chapter mocks again.
  for (const act of Object.values(view)) expect(act).toHaveBeenCalledOnce();
  const turnPage = () => press(["PageDown", "PageUp"]);
  expect(turnPage()).toHaveLength(2);
  // The embedding page scrolls.
  setChapters([1]);
  // With one chapter neither page key is cancelled, so the list of prevented keys is empty.
  expect(turnPage()).toEqual([]);
});
