import { Component, booleanAttribute, computed, inject, input, output } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { ChapterImageComponent } from "./chapter-image.component";

/** An entry of the chapter list: the thumbnail with its number. */
@Component({
  selector: "app-chapter-list-item",
  imports: [ChapterImageComponent, IconComponent, MatTooltip],
  template: `
    @if (showLine()) {
      <span class="line upper" [class.invisible]="index() === 0"></span>
      <span class="line lower" [class.invisible]="index() === count() - 1"></span>
    }
    <button
      type="button"
      class="entry"
      [class.selected]="isSelected()"
      [class.dimmed]="index() > selectedIndex()"
      [matTooltip]="chapter().displayName || ''"
      [matTooltipShowDelay]="300"
      matTooltipPosition="after"
      [attr.aria-current]="isSelected()"
      [attr.data-id]="chapter().id"
      (click)="itemClicked.emit()"
    >
      <span class="frame">
        <app-chapter-image class="picture" [chapterId]="chapter().id" />
      </span>
      <span class="number" aria-hidden="true">{{ index() + 1 }}</span>
      <span class="sr-only">{{ index() + 1 }}. {{ chapter().displayName }}</span>
    </button>
    @if (isSelected() && showCapture()) {
      <button
        type="button"
        class="capture"
        matTooltip="Capture starting position and thumbnail"
        i18n-matTooltip
        [matTooltipShowDelay]="300"
        aria-label="Capture starting position and thumbnail"
        i18n-aria-label
        (click)="captureClicked.emit()"
      >
        <app-icon icon="camera" size="xs" />
      </button>
    }
  `,
  styleUrl: "./chapter-list-item.component.css",
})
export class ChapterListItemComponent {
  private readonly store = inject(Store);

  readonly chapter = input.required<Chapter>();
  readonly index = input.required<number>();
  readonly showLine = input(true, { transform: booleanAttribute });
  readonly showCapture = input(false, { transform: booleanAttribute });

  readonly itemClicked = output();
  readonly captureClicked = output();

  protected readonly count = this.store.selectSignal(StoryChaptersState.getChapterCount);
  protected readonly selectedIndex = this.store.selectSignal(StoryChaptersState.getSelectedChapterIndex);
  private readonly selectedId = this.store.selectSignal(StoryChaptersState.getSelectedChapterId);
  protected readonly isSelected = computed(() => this.chapter().id === this.selectedId());
}
