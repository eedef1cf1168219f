/*
 * Supplies the floating title and the chapter menu with the chapters, the selection, the viewed
 * marks and the thumbnails. Nearly all of it comes from store signals, so a choice made elsewhere
 * shows up here as well. Selecting a chapter goes the other way, through the view service, and the
 * new title then returns by way of the store.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { PillboxComponent, PillboxDividerComponent } from "@app/ui/buttons/pillbox.component";
import { ChapterPaginationComponent } from "@app/viewer/panels/chapters/chapter-pagination.component";
import { Store } from "@ngxs/store";
import { ElementIDPipe, elementID } from "../element-id.pipe";
import { PreventFadeoutDirective } from "./prevent-fadeout.directive";
import { ViewService } from "../state/view.service";

/** The floating title with the way to the other chapters. */
@Component({
  selector: "app-view-title-only",
  imports: [
    ButtonComponent,
    ChapterPaginationComponent,
    ElementIDPipe,
    IconComponent,
    MarkdownDirective,
    MatMenuModule,
    PillboxComponent,
    PillboxDividerComponent,
    PreventFadeoutDirective,
  ],
  templateUrl: "./view-title-only.component.html",
  styleUrl: "./view-title-only.component.css",
})
export class ViewTitleOnlyComponent {
  /**
   * Thanks to booleanAttribute a bare attribute counts as true and the text "false" as false.
   */
  readonly showPagination = input(true, { transform: booleanAttribute });
  readonly showTitle = input(true, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  protected readonly chapters = this.store.selectSignal(StoryChaptersSelectors.getStoryChapters);
  protected readonly selectedId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);
  private readonly title = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterTitle);
  private readonly index = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterIndex);
  private readonly viewed = this.store.selectSignal(StoryChaptersSelectors.getChaptersViewed);
  private readonly thumbnails = this.store.selectSignal(StoryThumbnailsState.getRegisteredThumbnails);

  protected readonly selectedTitle = computed(() => this.getFormattedChapterTitle(this.title(), this.index()));
  protected readonly position = this.store.selectSignal(StoryChaptersSelectors.getChapterPagination);

  /**
   * An empty title is replaced as well as a missing one. The index counts from 0, so an untitled
   * chapter at index 2 becomes "Chapter 3".
   */
  getFormattedChapterTitle(title: string | null | undefined, index: number): string {
    return title || `${$localize`Chapter`} ${index + 1}`;
  }

  protected isViewed(id: string): boolean {
    return this.viewed().includes(id);
  }

  protected getPicture(id: string): string | undefined {
    // A chapter without a registered thumbnail has no entry, and taking undefined apart would
    // throw; the empty object leaves both values undefined.
    const { snapshot, urls } = this.thumbnails()[id] ?? {};
    // The snapshot takes precedence over the small thumbnail. With neither, the result is
    // undefined.
    return snapshot || urls?.small;
  }

  protected select(chapter: Chapter): void {
    void this.viewService.selectChapter(chapter);
  }

  /** Scrolls the chapter menu to the selected chapter. */
  protected scrollToSelected(): void {
    // Waits for the current task to end, so that entries of a menu that is just opening can be in
    // the document before the search.
    setTimeout(() => {
      // The attribute has to be written with the same elementID conversion, or nothing is found
      // and the menu stays where it is.
      const entry = document.querySelector(`[data-chapter-id="${elementID(this.selectedId())}"]`);
      entry?.scrollIntoView({ block: "center" });
    });
  }
}
