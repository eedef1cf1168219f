/*
 * Gathers the content of the landing page into signals for the template: fixed lists, a showcase
 * of recent models, two checks for existing content, and help articles. The showcase is requested
 * again after a bookmark was saved, deleted or copied, and the check of the organization's content
 * when another organization becomes current. The private check has a second use, as it decides
 * which kind of bookmark the model dialog starts with. The language is read when a request is
 * built, so a change of language alone starts no new request.
 */
import { Component, type Signal, afterNextRender, computed, inject, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { DomSanitizer } from "@angular/platform-browser";
import { type HelpArticle, ZendeskService } from "@app/account/support/zendesk.service";
import { AuthState } from "@app/auth/auth.state";
import { BookmarkDeleteSuccess, BookmarkSaved, CopyBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";
import { BookmarksService, hasAny } from "@app/bookmarks/bookmarks.service";
import { ExploreService, type Showcase } from "@app/bookmarks/search/explore.service";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { FeatureRowComponent } from "@app/library/explore/feature-row.component";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { LARGE_DIALOG } from "@app/ui/dialog/dialog.service";
import { IconComponent } from "@app/ui/icon.component";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { catchError, defaultIfEmpty, distinctUntilChanged, filter, map, of, startWith, switchMap } from "rxjs";
import type { OpenModelDialogData } from "../pickers/open-model-dialog.component";
import { StudioFeatureCardComponent } from "./studio-feature-card.component";
import { gettingStartedPlaylist, linkedStudioFeatures, studioFeatures } from "./studio-features";

const TOP_ARTICLE_COUNT = 10;
/**
 * Number of mock bookmarks that fill the showcase until its first answer arrives.
 */
const PLACEHOLDER_COUNT = 5;

/** The studio's landing page. Each of its requests fills its own section; one that fails leaves it out. */
@Component({
  selector: "app-studio",
  imports: [ButtonComponent, FeatureRowComponent, IconComponent, StudioFeatureCardComponent],
  templateUrl: "./studio.component.html",
  host: { class: "block" },
})
export class StudioComponent {
  private readonly store = inject(Store);
  private readonly bookmarksService = inject(BookmarksService);
  private readonly dialogLoader = inject(DialogLoader);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly zendeskService = inject(ZendeskService);
  /**
   * Must stand above `showcase` and `hasPrivateContent`: fields are initialized in order, and both
   * read the language during construction.
   */
  private readonly lang = this.store.selectSignal(AuthState.getUserLanguage);

  protected readonly actionMode = GalleryActionMode.Edit;
  protected readonly linkedStudioFeatures = linkedStudioFeatures;
  protected readonly studioFeatures = studioFeatures;
  protected readonly playlist = gettingStartedPlaylist;
  protected readonly servicesUrl = outsideAddresses.visualizationServicesPage;

  /**
   * `startWith` triggers the first request without an action, and `switchMap` drops an answer that
   * a newer request has overtaken. The error is caught inside `switchMap`, because an error in the
   * outer stream would end it and later bookmark actions would no longer refresh the list.
   * `defaultIfEmpty` replaces the placeholders with null when a request completes without a value.
   */
  protected readonly showcase: Signal<Showcase | null> = toSignal(
    inject(Actions).pipe(
      ofActionDispatched(BookmarkSaved, BookmarkDeleteSuccess, CopyBookmarkSuccess),
      startWith(null),
      switchMap(() =>
        this.bookmarksService.getUserShowcase(this.lang(), $localize`Recent Models`).pipe(
          catchError(() => of(null)),
          defaultIfEmpty(null),
        ),
      ),
    ),
    {
      initialValue: inject(ExploreService).createMockShowcase(
        this.bookmarksService.createMockBookmarks(PLACEHOLDER_COUNT),
      ),
    },
  );
  /**
   * Undefined until the check has answered, which `openModelDialog` treats like false.
   */
  protected readonly hasPrivateContent = toSignal(hasAny(this.bookmarksService.getPrivateContent("", this.lang())));
  /**
   * Waits for an organization with an id. `distinctUntilChanged` compares ids, so another change
   * to the same organization doesn't repeat the request.
   */
  protected readonly hasOrganizationContent = toSignal(
    this.store.select(OrganizationsState.getOrganization).pipe(
      map((organization) => organization?.id),
      filter(Boolean),
      distinctUntilChanged(),
      switchMap((id) => hasAny(this.bookmarksService.getOrganizationContent(id, "", this.lang()))),
    ),
  );

  /**
   * The single source of the article lists below; it stays empty while loading and after a
   * failure.
   */
  private readonly articles = signal<HelpArticle[]>([]);
  protected readonly topStudioArticles = computed(() => this.articles().slice(0, TOP_ARTICLE_COUNT));
  protected readonly otherStudioArticles = computed(() => this.articles().slice(TOP_ARTICLE_COUNT));
  protected readonly showOtherStudioArticles = signal(false);
  /**
   * With 14 articles this is one list of 10, or lists of 10 and 4 once the others are shown.
   */
  protected readonly articleLists = computed(() =>
    this.showOtherStudioArticles()
      ? [this.topStudioArticles(), this.otherStudioArticles()]
      : [this.topStudioArticles()],
  );

  /**
   * Counts within `playlist`, which lacks the videos without an address. `curPlaylistSrc` takes
   * `src` from the entry at this index, so it may be read only when that entry exists.
   */
  protected readonly curPlaylistIndex = signal(0);
  /** Trusted: the address is a setting of the installation. */
  protected readonly curPlaylistSrc = computed(() =>
    this.sanitizer.bypassSecurityTrustResourceUrl(this.playlist[this.curPlaylistIndex()].src),
  );

  constructor() {
    void this.loadArticles();
    // Runs once and only in the browser, so `window` isn't touched during rendering on a server.
    afterNextRender(() => window.scrollTo(0, 0));
  }

  protected async openModelDialog(contentType: OpenModelDialogData["contentType"]): Promise<void> {
    const data: OpenModelDialogData = {
      contentType,
      bookmarkType: this.hasPrivateContent() ? "private" : "organization",
    };
    // The dynamic import keeps the dialog's code out of the page's own bundle until someone opens
    // it.
    const loaded = await this.dialogLoader.load(import("../pickers/open-model-dialog.component"));
    // Without a load result nothing opens. `data` follows the spread, so the shared dialog
    // settings can't replace it.
    loaded?.dialogs.openCustom(loaded.result.OpenModelDialogComponent, { ...LARGE_DIALOG, data });
  }

  protected toggleShowOtherStudioArticles(): void {
    this.showOtherStudioArticles.update((shows) => !shows);
  }

  /**
   * The index isn't checked, so callers must take it from `playlist`.
   */
  protected setCurPlaylistIndex(index: number): void {
    this.curPlaylistIndex.set(index);
  }

  private async loadArticles(): Promise<void> {
    const { studioHelpSection, quizHelpSection } = outsideAddresses;
    // A section whose setting is empty is left out here; otherwise the suffix alone would be sent
    // as a section.
    const sections = [
      studioHelpSection && `${studioHelpSection}-Customize-in-Studio`,
      quizHelpSection && `${quizHelpSection}-Build-3D-quizzes`,
    ].filter(Boolean);
    // With no section configured there is no request. A failed one yields an empty list, which
    // also keeps the unawaited call in the constructor from rejecting.
    if (sections.length) this.articles.set(await this.zendeskService.searchArticles(sections).catch(() => []));
  }
}
