import { Component, ElementRef, booleanAttribute, effect, inject, input } from "@angular/core";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { canScrollWithBehavior } from "@app/core/environment/device";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store } from "@ngxs/store";
import { ChapterListItemComponent } from "./chapter-list-item.component";
import { ChapterSortListComponent } from "./chapter-sort-list.component";

/** The story's chapters as a column of thumbnails. In the studio they can be sorted and edited. */
@Component({
  selector: "app-chapter-list",
  imports: [ChapterListItemComponent, ChapterSortListComponent],
  template: `
    @if (viewMode() === "edit") {
      @defer (on immediate) {
        <app-chapter-sort-list [showLine]="showLine()" />
      }
    } @else {
      @for (chapter of chapters(); track chapter.id) {
        <app-chapter-list-item
          [attr.data-id]="chapter.id"
          [chapter]="chapter"
          [index]="$index"
          [showLine]="showLine()"
          (itemClicked)="select(chapter)"
        />
      }
    }
  `,
  host: { class: "block h-full" },
})
export class ChapterListComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly viewMode = input<"view" | "edit">("view");
  readonly showLine = input(true, { transform: booleanAttribute });

  protected readonly chapters = this.store.selectSignal(StoryChaptersState.getStoryChapters);
  private readonly selectedId = this.store.selectSignal(StoryChaptersState.getSelectedChapterId);

  constructor() {
    effect((onCleanup) => {
      const id = this.selectedId();
      if (!id || !canScrollWithBehavior()) return;
      // Deferred until the entry of a new chapter is rendered.
      const timer = setTimeout(() => this.scrollIntoView(id));
      onCleanup(() => clearTimeout(timer));
    });
  }

  protected select(chapter: Chapter): void {
    void this.viewService.selectChapter(chapter);
  }

  private scrollIntoView(id: string): void {
    const isStill = this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
    this.element
      .querySelector(`[data-id="${CSS.escape(id)}"]`)
      ?.scrollIntoView({ block: "nearest", behavior: isStill ? "instant" : "smooth" });
  }
}
