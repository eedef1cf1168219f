/*
 * Draws the two arrow buttons that step to the previous and the next chapter. The store's
 * pagination decides which of them is disabled, and a click goes to the view service with
 * 'chapterPagination' as the source, where the keyboard shortcuts pass "Keyboard".
 */
import { Component, inject, input } from "@angular/core";
import { StoryChaptersSelectors } from "@app/story/story-chapters.selectors";
import { ButtonComponent } from "@app/ui/button.component";
import type { ControlSize } from "@app/ui/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { ViewService } from "./view.service";

@Component({
  selector: "app-chapter-pagination",
  imports: [ButtonComponent, IconComponent],
  template: `
    <button
      app-button
      type="button"
      buttonType="ghost"
      square
      [buttonSize]="buttonSize()"
      [rounded]="false"
      [disabled]="position().index <= 0"
      aria-label="Previous Chapter"
      (click)="viewService.previousChapter('chapterPagination')"
    >
      <app-icon icon="arrow-left" />
    </button>
    <button
      app-button
      type="button"
      buttonType="ghost"
      square
      [buttonSize]="buttonSize()"
      [rounded]="false"
      [disabled]="position().index === position().count - 1"
      aria-label="Next Chapter"
      (click)="viewService.nextChapter('chapterPagination')"
    >
      <app-icon icon="arrow-right" />
    </button>
  `,
  host: { class: "flex" },
})
export class ChapterPaginationComponent {
  readonly buttonSize = input<ControlSize>("md");
  readonly iconSize = input("md");
  protected readonly viewService = inject(ViewService);
  /**
   * The index counts from 0. With a count of 3, index 0 disables the previous button and index 2
   * the next one; a single chapter, index 0 of 1, disables both.
   */
  protected readonly position = inject(Store).selectSignal(StoryChaptersSelectors.getChapterPagination);
}
