import { Component, inject } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { injectChapterDuplication, quoteChapterName } from "./chapter-duplication";

/** Adds chapters to the studio's list. */
@Component({
  selector: "app-chapter-list-actions",
  imports: [IconComponent, MatMenu, MatMenuItem, MatMenuTrigger, MatTooltip],
  template: `
    <button
      type="button"
      class="group flex h-20 w-full cursor-pointer items-center justify-center outline-0"
      matTooltip="Add Chapter"
      i18n-matTooltip
      matTooltipPosition="after"
      aria-label="Add Chapter"
      i18n-aria-label
      [matMenuTriggerFor]="menu"
    >
      <span
        class="flex size-14 items-center justify-center rounded border border-dashed border-gray-400 bg-surface text-ink-muted group-hover:border-gray-600 group-hover:text-ink group-focus-visible:outline-2 group-focus-visible:outline-offset-2 group-focus-visible:outline-blue-600"
      >
        <app-icon icon="plus" />
      </span>
    </button>
    <mat-menu #menu="matMenu">
      @if (chapter(); as selected) {
        <button mat-menu-item (click)="duplicate(selected)">
          <ng-container i18n>Duplicate</ng-container> <strong>{{ quoteChapterName(selected) }}</strong>
        </button>
      }
    </mat-menu>
  `,
  host: { class: "block" },
})
export class ChapterListActionsComponent {
  protected readonly chapter = inject(Store).selectSignal(StoryChaptersState.getSelectedChapter);
  protected readonly quoteChapterName = quoteChapterName;
  protected readonly duplicate = injectChapterDuplication();
}
