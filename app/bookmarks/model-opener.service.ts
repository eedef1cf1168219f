import { Injectable, inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { type LoadCurrentStory, SetIncomingStoryId } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { Store } from "@ngxs/store";
import { filter, take, takeUntil } from "rxjs";
import { SelectBookmark } from "./bookmarks.actions";

/** The way to open a model. Its record and its document belong to one opening, and leaving it ends the wait for both. */
@Injectable({ providedIn: "root" })
export class ModelOpener {
  private readonly store = inject(Store);

  /** Asks for the record at once, and for the document as soon as the engine can take it. */
  open(request: LoadCurrentStory): void {
    this.begin(request);
    const opening = this.store.selectSnapshot(StoryState.getOpening);
    const left = this.store.select(StoryState.getOpening).pipe(filter((current) => current !== opening));
    this.store
      .select(EngineSelectors.getReady)
      .pipe(filter(Boolean), take(1), takeUntil(left))
      .subscribe(() => this.store.dispatch(request));
  }

  /** For a document that takes the place of the open one only once it is there: call this then. */
  begin({ id, type, preview }: LoadCurrentStory): void {
    this.store.dispatch(new SetIncomingStoryId(id, type, true));
    this.store.dispatch(new SelectBookmark(id, type, preview));
  }
}
