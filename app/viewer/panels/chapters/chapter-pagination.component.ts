import { Component, computed, inject, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { NextChapter, PreviousChapter } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { ControlSize } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store } from "@ngxs/store";
import { ChapterPlaythroughComponent } from "../playback/chapter-playthrough.component";

/** Buttons for the previous and the next chapter. During a playthrough, the next one shows the countdown. */
@Component({
  selector: "app-chapter-pagination",
  imports: [ButtonComponent, ChapterPlaythroughComponent, IconComponent, LogicalDirDirective, MatTooltip],
  template: `
    <nav class="flex" aria-label="Chapter pagination" i18n-aria-label>
      <button
        app-button
        buttonType="ghost"
        square
        [rounded]="false"
        [buttonSize]="buttonSize()"
        [disabled]="index() === 0"
        matTooltip="Previous Chapter"
        i18n-matTooltip
        matTooltipPosition="above"
        aria-label="Previous Chapter"
        i18n-aria-label
        (click)="previous()"
      >
        <app-icon appLogicalDir icon="arrow-left" [size]="iconSize()" />
      </button>
      <button
        app-button
        class="relative"
        buttonType="ghost"
        square
        [rounded]="false"
        [buttonSize]="buttonSize()"
        [disabled]="isLast()"
        matTooltip="Next Chapter"
        i18n-matTooltip
        matTooltipPosition="above"
        aria-label="Next Chapter"
        i18n-aria-label
        (click)="next()"
      >
        <app-icon appLogicalDir icon="arrow-right" [size]="iconSize()" />
        @if (isPlaythrough()) {
          <app-chapter-playthrough class="pointer-events-none absolute inset-0 m-auto" />
        }
      </button>
    </nav>
  `,
  host: { class: "block" },
})
export class ChapterPaginationComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  readonly buttonSize = input<ControlSize>("md");
  readonly iconSize = input<string>("md");
  readonly viewMode = input<"view" | "edit">("view");

  protected readonly isPlaythrough = this.store.selectSignal(EngineSelectors.getPlaythroughEnabled);
  protected readonly index = this.viewService.chapterIndex;
  private readonly count = this.store.selectSignal(StoryChaptersState.getChapterCount);
  protected readonly isLast = computed(() => this.index() === this.count() - 1);

  protected previous(): void {
    if (this.viewMode() === "edit") this.store.dispatch(new PreviousChapter());
    else this.viewService.previousChapter("chapterPagination");
  }

  protected next(): void {
    if (this.viewMode() === "edit") this.store.dispatch(new NextChapter());
    else this.viewService.nextChapter("chapterPagination");
  }
}
