import { inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { Store, type TypedSelector, createSelector } from "@ngxs/store";
import { type Observable, delay, filter, isObservable, of, switchMap, take } from "rxjs";
import type { ProcedureDefinition } from "../procedure";

const areChaptersReady = createSelector(
  [StoryChaptersSelectors.getChapterCount, EngineSelectors.getChapter],
  (count, shownChapter) => count > 0 && !!shownChapter,
);

const areNodesReady = createSelector([StoryState.getStory, EngineNodesState.getNodes], (story, nodes) => {
  for (const _ in nodes) return !!story;
  return false;
});

function run(wait: Observable<unknown>, work: () => unknown): Observable<unknown> {
  return wait.pipe(
    switchMap(() => {
      const result = work();
      return isObservable(result) ? result : of(result);
    }),
  );
}

/** Procedures that belong together. Each wait does its work once, when its condition first holds, however late. */
export abstract class ProcedureFamily {
  protected readonly store = inject(Store);

  abstract getProcedures(): ProcedureDefinition[];

  protected read<Value>(selector: TypedSelector<Value>): Value {
    return this.store.selectSnapshot(selector);
  }

  /** Dispatches the actions and gives the answer of a procedure that has nothing more to tell. */
  protected act(...actions: object[]): true {
    for (const action of actions) this.store.dispatch(action);
    return true;
  }

  protected when(condition: TypedSelector<boolean>, work: () => unknown): Observable<unknown> {
    return run(this.store.select(condition).pipe(filter(Boolean), take(1)), work);
  }

  /** One task after the engine shows a chapter, so that the viewer has placed its camera. */
  protected afterChapters(work: () => unknown): Observable<unknown> {
    return run(this.store.select(areChaptersReady).pipe(filter(Boolean), take(1), delay(0)), work);
  }

  protected afterModels(work: () => unknown): Observable<unknown> {
    return this.when(StoryChaptersSelectors.getAllChaptersModelsReady, work);
  }

  protected afterNodes(work: () => unknown): Observable<unknown> {
    return this.when(areNodesReady, work);
  }

  /** One task after the engine shows this chapter: by then the viewer has set the chapter's camera and playback. */
  protected afterChapterShown(chapterId: string, work: () => unknown): Observable<unknown> {
    const shown = this.store.select(EngineSelectors.getChapter).pipe(filter((id) => id === chapterId));
    return run(shown.pipe(take(1), delay(0)), work);
  }
}
