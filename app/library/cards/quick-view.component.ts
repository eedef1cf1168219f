/*
 * Runs the quick view dialog of one bookmark: it loads the story, tracks the active chapter, and
 * switches between chapter images and an embedded viewer. The bookmark and the action mode come in
 * as dialog data. In Explore mode the dialog carries out actions on the bookmark itself; in the
 * other modes it closes with the bookmark as its result and leaves the rest to the opener. Role
 * and language are read once, so a change while the dialog is open has no effect on it.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, DestroyRef, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { DomSanitizer, type SafeResourceUrl } from "@angular/platform-browser";
import { AuthState } from "@app/auth/auth.state";
import { canReadChapters, hiddenChaptersText } from "@app/auth/permissions";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { canScrollWithBehavior } from "@app/core/environment/device";
import { environment } from "@app/core/environment/environment";
import type { ExportType } from "@app/core/environment/environment.types";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { ThumbnailUrls } from "@app/core/http/thumbnail-urls";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import { VIEWER_BASE_URL } from "@app/publish/embed/base-urls";
import type { Bookmark } from "@app/story/open/bookmark";
import type { ChapterDefinition, Story } from "@app/story/open/story.records";
import { StoryService } from "@app/story/open/story.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogCloseComponent } from "@app/ui/dialog/dialog-close.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { HtmlComponent } from "@app/ui/html.component";
import { IconComponent } from "@app/ui/icon.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { Store } from "@ngxs/store";
import { first } from "rxjs";
import { BookmarkAction, getBookmarkActionLabels } from "../bulk/bookmark-action";
import { LazyImageComponent } from "@app/ui/images/lazy-image.component";

export interface QuickViewData {
  bookmark: Bookmark;
  /**
   * Explore if left out.
   */
  actionMode?: GalleryActionMode;
}

/**
 * `selected` is set only by the primary action outside Explore mode. Closing in another way from
 * this class gives no result at all, so the opener has to handle undefined.
 */
export interface QuickViewResult {
  selected?: Bookmark;
}

const PREVIEW_SWITCHES = "ui-all=false&ui-tour=true&ui-info=true&ui-loader=circle&ui-layout=drawer";

/** A model's chapters and a live preview, without leaving the gallery. */
@Component({
  selector: "app-quick-view",
  imports: [
    ButtonComponent,
    DialogCloseComponent,
    HtmlComponent,
    IconComponent,
    LazyImageComponent,
    MarkdownDirective,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatTooltip,
    SpinnerComponent,
  ],
  templateUrl: "./quick-view.component.html",
  host: { class: "relative block h-full", "data-test": "quick-view" },
})
export class QuickViewComponent {
  private readonly store = inject(Store);
  private readonly dialogRef = inject<DialogRef<QuickViewResult>>(DialogRef);
  private readonly storyService = inject(StoryService);
  private readonly bookmarkActionsService = inject(BookmarkActionService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly viewerBaseUrl = inject(VIEWER_BASE_URL);
  private readonly destroyRef = inject(DestroyRef);
  private readonly data = inject<QuickViewData>(DIALOG_DATA);
  private readonly actionMode = this.data.actionMode ?? GalleryActionMode.Explore;
  private readonly language = this.store.selectSnapshot(AuthState.getUserLanguage);

  protected readonly bookmark = this.data.bookmark;
  /**
   * Has to be a field: initializers run before the constructor's body, where `loadStory` already
   * relies on it.
   */
  protected readonly showsChapters = canReadChapters(this.store.selectSnapshot(AuthState.getUserRole), this.bookmark);
  protected readonly hiddenChaptersText = hiddenChaptersText;
  /**
   * Undefined until the story has arrived, which tells loading from a story without chapters.
   */
  protected readonly story = signal<Pick<Story, "displayName" | "chapters"> | undefined>(undefined);
  protected readonly failed = signal(false);
  protected readonly activeChapter = signal<ChapterDefinition | undefined>(undefined);
  /**
   * Falls back to the bookmark's thumbnail as long as no chapter is active: before the story
   * arrives, when the chapters may not be read, and when the story has none.
   */
  protected readonly activeImage = computed(() => {
    const chapter = this.activeChapter();
    return chapter ? this.getImage(chapter) : this.bookmark.thumbnail_url;
  });
  protected readonly previewActive = signal(false);
  /** Set by the first preview and kept, so that the viewer loads once. */
  protected readonly previewUrl = signal<SafeResourceUrl | undefined>(undefined);

  protected readonly labels = getBookmarkActionLabels(environment.application);
  protected readonly bookmarkTags = inject(BookmarksService).getTags(this.bookmark);
  protected readonly primaryActionLabel = this.bookmarkActionsService.getBookmarkPrimaryActionLabel(
    this.bookmark,
    this.actionMode,
  );
  protected mainActions: BookmarkAction[] = [];
  protected moreActions: BookmarkAction[] = [];

  constructor() {
    this.loadStory();
    this.setBookmarkActions();
  }

  /**
   * Leaves the preview, since a chapter is shown by its image, but keeps `previewUrl` for the next
   * time.
   */
  selectChapter(chapter: ChapterDefinition): void {
    this.previewActive.set(false);
    this.activeChapter.set(chapter);
    // Waits for a later task, so that Angular can render the change before the scroll positions
    // are measured.
    setTimeout(() => this.scrollChapterIntoView(chapter));
  }

  showPreview(): void {
    this.previewActive.set(true);
    // A second URL object would be a new value for the binding and load the viewer again.
    if (this.previewUrl()) return;
    // Encodes the id but keeps its slashes: "x/a b" first becomes "x%2Fa%20b" and then "x/a%20b".
    // An "&" or "#" in the id stays encoded and can't end the parameter.
    const id = encodeURIComponent(this.bookmark.id).replaceAll("%2F", "/");
    const url = `${this.viewerBaseUrl}/?id=${id}&lang=${encodeURIComponent(this.language)}&${PREVIEW_SWITCHES}`;
    // Angular rejects a plain string as a resource URL, and after this call it no longer checks
    // the value. The parts that vary with the bookmark and the user must therefore stay encoded
    // above.
    this.previewUrl.set(this.sanitizer.bypassSecurityTrustResourceUrl(url));
  }

  handlePrimaryAction(): void {
    if (this.actionMode === GalleryActionMode.Explore) this.handleBookmarkAction(BookmarkAction.View);
    else this.dialogRef.close({ selected: this.bookmark });
  }

  /**
   * Closes as soon as the action has been started, without waiting for its outcome.
   */
  handleBookmarkAction(action: BookmarkAction): void {
    void this.bookmarkActionsService.handleBookmarkAction(action, this.bookmark);
    this.handleClose();
  }

  handleClose(): void {
    this.dialogRef.close();
  }

  /**
   * Clears an earlier failure first, so it can be called again to retry.
   */
  protected loadStory(): void {
    this.failed.set(false);
    // Without access to the chapters no request is made. The title and an empty list stand in for
    // the story, and `activeChapter` stays undefined.
    if (!this.showsChapters) return this.story.set({ displayName: this.bookmark.title, chapters: [] });
    // `first` keeps a later emission from throwing the user back to the first chapter, and turns a
    // stream that ends without a story into an error. `takeUntilDestroyed` has to come after it:
    // placed before, closing the dialog early would end the stream ahead of `first` and raise that
    // error. It gets the `DestroyRef` explicitly, because a retry runs outside the injection
    // context.
    this.storyService
      .getStory(this.bookmark.id, this.bookmark.type as ExportType, this.language)
      .pipe(first(), takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (story) => {
          this.story.set(story);
          // Undefined if the story has no chapters, which brings the bookmark's thumbnail back.
          this.activeChapter.set(story.chapters[0]);
          this.preloadImages(story.chapters);
        },
        error: () => this.failed.set(true),
      });
  }

  protected getImage(chapter: ChapterDefinition, size: "small" | "large" = "large"): string | undefined {
    return ThumbnailUrls.getChapterThumbnail(chapter, this.bookmark.id).urls?.[size];
  }

  /**
   * The index counts from 0 and the label from 1: index 0 of 12 with the name "Heart" reads "1 of
   * 12: Heart". The names between colons label the placeholders for translators and aren't part of
   * the text.
   */
  protected getThumbnailLabel({ displayName = "" }: ChapterDefinition, index: number, count: number): string {
    return $localize`${index + 1}:position: of ${count}:count:: ${displayName}:title:`;
  }

  /**
   * Outside Explore mode both lists stay empty, as the only thing to do there is to select the
   * bookmark. View is left out because the primary action already covers it.
   */
  private setBookmarkActions(): void {
    if (this.actionMode !== GalleryActionMode.Explore) return;
    const actions = this.bookmarkActionsService.getBookmarkActions(
      this.store.selectSnapshot(AuthState.getUserRole),
      this.bookmark,
      this.store.selectSnapshot(OrganizationsState.hasOrganization),
      { excludeActions: [BookmarkAction.View] },
    );
    // The outer parentheses are needed: a statement that starts with a brace would be parsed as a
    // block.
    ({ mainActions: this.mainActions, moreActions: this.moreActions } =
      this.bookmarkActionsService.getBookmarkActionsGrouping(actions));
  }

  private preloadImages(chapters: readonly ChapterDefinition[]): void {
    // The arrow function matters: passed to `map` directly, `getImage` would lose `this` and take
    // the index for the size.
    for (const url of chapters.map((chapter) => this.getImage(chapter))) {
      // Setting `src` is enough to start the download, so the large image can come from the
      // browser's cache when its chapter is selected.
      if (url) new Image().src = url;
    }
  }

  private scrollChapterIntoView({ id }: ChapterDefinition): void {
    if (!canScrollWithBehavior()) return;
    // Each list scrolls by itself: `scrollIntoView` would move the dialog and the page too, and one call ends the other.
    const entry = document.getElementById(`quick-view__chapter-${id}`);
    // `offsetTop` counts from the nearest positioned ancestor, so the list itself has to be
    // positioned for the target to be right.
    entry?.parentElement?.scrollTo({ top: entry.offsetTop, behavior: "smooth" });
    const thumbnail = document.getElementById(`quick-view__thumbnail-${id}`);
    // Stops one thumbnail early to keep the previous one in sight: at an offset of 300 and a width
    // of 100 it scrolls to 200. For the first one the result may be negative, which the browser
    // treats as 0.
    thumbnail?.parentElement?.scrollTo({ left: thumbnail.offsetLeft - thumbnail.offsetWidth, behavior: "smooth" });
  }
}
