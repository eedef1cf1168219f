/*
 * Renders the story's chapters as a vertical drag list and turns clicks and drops into store
 * actions. The component keeps no order of its own: a drop only dispatches the two indexes, and
 * the rows settle in their new places once the store's chapter list changes and the signal hands
 * it to the template. Rows are tracked by chapter id, so a moved chapter keeps its element and
 * components instead of getting new ones. The open menu is one id shared by the rows, so at most
 * one row counts as open.
 */
import { CdkDrag, type CdkDragDrop, CdkDragHandle, CdkDropList } from "@angular/cdk/drag-drop";
import { Component, booleanAttribute, inject, input, signal } from "@angular/core";
import type { Chapter } from "@app/story/chapters/chapter";
import { ReorderChapters, SelectChapter } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ReorderLoadChunks } from "@app/story/open/story.actions";
import { DropListScrollDirective } from "@app/ui/drop-list-scroll.directive";
import { Store } from "@ngxs/store";
import { injectChapterCapture } from "./chapter-capture";
import { ChapterListItemActionsComponent } from "./chapter-list-item-actions.component";
import { ChapterListItemComponent } from "./chapter-list-item.component";

/** The chapter list as the studio shows it: each entry has a grip to drag it by, which also opens its menu. */
@Component({
  selector: "app-chapter-sort-list",
  imports: [
    CdkDrag,
    CdkDragHandle,
    CdkDropList,
    ChapterListItemActionsComponent,
    ChapterListItemComponent,
    DropListScrollDirective,
  ],
  template: `
    <div cdkDropList (cdkDropListDropped)="drop($event)">
      @for (chapter of chapters(); track chapter.id) {
        <div cdkDrag cdkDragLockAxis="y" class="group relative ps-5" [attr.data-id]="chapter.id">
          <app-chapter-list-item
            showCapture
            [chapter]="chapter"
            [index]="$index"
            [showLine]="showLine()"
            (itemClicked)="select(chapter)"
            (captureClicked)="capture(chapter, 'both')"
          />
          <div
            cdkDragHandle
            class="absolute inset-y-0 start-0 flex items-center opacity-0 group-hover:opacity-100 focus-within:opacity-100 pointer-coarse:opacity-100"
            [class.opacity-100]="openMenu() === chapter.id"
          >
            <app-chapter-list-item-actions
              [chapter]="chapter"
              [menuOpen]="openMenu() === chapter.id"
              (menuOpenChange)="openMenu.set($event ? chapter.id : undefined)"
            />
          </div>
        </div>
      }
    </div>
  `,
  styles: `
    .cdk-drag-preview {
      background: var(--surface);
      box-shadow: var(--shadow-popup);
    }

    .cdk-drag-placeholder {
      opacity: 0.3;
    }

    .cdk-drop-list-dragging .cdk-drag:not(.cdk-drag-placeholder),
    .cdk-drag-animating {
      transition: transform 0.2s var(--ease-out);
    }
  `,
})
export class ChapterSortListComponent {
  private readonly store = inject(Store);

  readonly showLine = input(true, { transform: booleanAttribute });

  protected readonly capture = injectChapterCapture();
  protected readonly chapters = this.store.selectSignal(StoryChaptersState.getStoryChapters);
  /** Id of the chapter whose menu is open. */
  protected readonly openMenu = signal<string | undefined>(undefined);

  protected select(chapter: Chapter): void {
    // NGXS starts the actions of an array in order, without waiting for an asynchronous one to
    // finish, so the change of load order is requested before the selection begins.
    this.store.dispatch([new ReorderLoadChunks(chapter.id), new SelectChapter(chapter)]);
  }

  protected drop({ previousIndex, currentIndex }: CdkDragDrop<unknown>): void {
    // Both indexes count rows of the rendered list, which has the store's order, so they serve as
    // chapter positions. Dragging the first row below the second gives 0 and 1. A row dropped
    // where it started still dispatches, with two equal indexes.
    this.store.dispatch(new ReorderChapters(previousIndex, currentIndex));
  }
}
