import { Injectable, inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { type LoadCurrentStory, LoadFail, SetIncomingStoryId } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { Store } from "@ngxs/store";
import type { Bookmark } from "@app/story/open/bookmark";
import { type Observable, filter, forkJoin, of, take, takeUntil } from "rxjs";
import { SelectBookmark, SelectBookmarkSuccess } from "./bookmarks.actions";
import { BookmarksSelectors } from "./bookmarks.selectors";

/** The way to open a model. Its record and its document belong to one opening, and leaving it ends the wait for both. */
@Injectable({ providedIn: "root" })
export class ModelOpener {
  private readonly store = inject(Store);

  /**
   * Asks for the record at once, and for the document as soon as the engine can take it. With `mayOpen` the document
   * waits for the record too, and stays closed unless that one allows it. Without a record nobody knows who may read it.
   */
  open(request: LoadCurrentStory, mayOpen?: (record: Bookmark) => boolean): void {
    const recordRead = this.begin(request);
    const opening = this.store.selectSnapshot(StoryState.getOpening);
    const left = this.store.select(StoryState.getOpening).pipe(filter((current) => current !== opening));
    const engineReady = this.store.select(EngineSelectors.getReady).pipe(filter(Boolean), take(1));
    forkJoin([engineReady, mayOpen ? recordRead : of(undefined)])
      .pipe(takeUntil(left))
      .subscribe(() => {
        const record = this.store.selectSnapshot(BookmarksSelectors.getSelectedBookmark);
        // A title that was typed meanwhile makes no record.
        if (mayOpen && !record?.id) this.store.dispatch(new LoadFail(request.id, request.type));
        else if (!mayOpen || mayOpen(record!)) this.store.dispatch(request);
      });
  }

  /** For a document that takes the place of the open one only once it is there: call this then. */
  begin({ id, type, preview, lang }: LoadCurrentStory): Observable<unknown> {
    this.store.dispatch(new SetIncomingStoryId(id, type, true));
    // Until the record is there, the former model's would stand for this one.
    this.store.dispatch(new SelectBookmarkSuccess());
    return this.store.dispatch(new SelectBookmark(id, type, preview, lang));
  }
}
