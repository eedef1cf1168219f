/*
 * Runs a LoadWatcher against the engine and story states and plays a fixed series of actions into
 * one store. After each action it notes the percentage if the Loader window is open, or null if it
 * isn't. Every step builds on the state left by those before it, so their order matters.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { ViewWindow } from "@app/core/view/view.records";
import { engineStates } from "@app/engine/engine-states";
import { SetProgress } from "@app/engine/loading/engine-progress.actions";
import { SelectChapter, SetChapters, SetReadystate } from "@app/story/chapters/story-chapters.actions";
import { storyStates } from "@app/story/story-states";
import { Store, provideStore } from "@ngxs/store";
import { expect, it } from "vitest";
import { ViewState } from "../state/view.state";
import { LoadWatcher } from "./load-watcher";

it("shows that a chosen chapter loads, also while it waits for another one", () => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideRouter([]),
      provideStore([...engineStates, ...storyStates, ViewState], { developmentMode: false }),
      LoadWatcher,
    ],
  });
  const store = TestBed.inject(Store);
  const watcher = TestBed.inject(LoadWatcher);
  watcher.initLoadProgressObserver();
  // An empty readyState makes a chapter count as not loaded until its SetReadystate arrives.
  const [first, second, third] = ["first", "second", "third"].map(
    (id) => ({ id, readyState: {}, clippingPlanes: {} }) as never,
  );
  const ready = (id: string) => new SetReadystate(id, { model: true });
  // Each action is paired with what should show after it. The chapter's own share counts, so 0.5
  // for the first gives 50, not 10. Progress of the second shows nothing while the loaded first is
  // selected, and leaves the waiting third at 0.
  const steps: [action: object, percent: number | null][] = [
    [new SelectChapter(first), 0],
    [new SetProgress(0.1, "first", 0.5), 50],
    [ready("first"), null],
    [new SetProgress(0.4, "second", 0.25), null],
    [new SelectChapter(third), 0],
    [new SetProgress(0.6, "second", 0.75), 0],
    [ready("second"), 0],
    [new SelectChapter(second), null],
    [new SelectChapter(third), 0],
    [ready("third"), null],
  ];
  store.dispatch(new SetChapters([first, second, third]));
  const shown = steps.map(([action]) => {
    store.dispatch(action);
    // The signal stands at 100 once a chapter has loaded, so the window has to tell whether
    // loading is shown.
    const isLoading = store.selectSnapshot(ViewState.getOpenWindow) === ViewWindow.Loader;
    return isLoading ? watcher.chapterLoadProgress() : null;
  });
  expect(shown).toEqual(steps.map(([, percent]) => percent));
});
