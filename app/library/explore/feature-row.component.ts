/*
 * Lays out one titled, horizontally scrolling row of model cards and opens the card that is
 * chosen. The scrollable list's own navigation is switched off; the arrows in the heading drive it
 * instead and read from it which end is in view. They disappear on Android and iOS, while loading,
 * and when the cards all fit. While loading, the title becomes a shimmer and the cards get the
 * same flag.
 */
import { Platform } from "@angular/cdk/platform";
import { Component, computed, inject, input } from "@angular/core";
import { Router } from "@angular/router";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { GalleryCardComponent } from "../cards/gallery-card.component";
import { ScrollableListComponent, ScrollableListItemDirective } from "./scrollable-list.component";

/**
 * Cards beyond this number are cut off without notice; the title's link is the way to the rest.
 */
const MAX_CARDS = 10;

/** A titled row of model cards. Projected content stands between the title and the cards. */
@Component({
  selector: "app-feature-row",
  imports: [ButtonComponent, GalleryCardComponent, IconComponent, ScrollableListComponent, ScrollableListItemDirective],
  template: `
    <div class="flex min-h-8 items-center justify-between gap-4" [class.mb-2]="titleSize() !== '2xl'">
      @if (loading()) {
        <div class="shimmer h-6 w-105 max-w-3/4 rounded-full"></div>
      } @else {
        <a class="group min-w-0 rounded-sm" [attr.href]="href()">
          <h2
            class="font-semibold wrap-anywhere"
            [class]="titleSize() === '2xl' ? 'text-xl min-[600px]:text-2xl' : 'text-3xl'"
          >
            <span class="group-[[href]]:group-hover:underline">{{ title() }}</span>
          </h2>
        </a>
      }
      @if (!isMobile && !loading() && !(list.isFirstInView() && list.isLastInView())) {
        <div class="flex gap-2 max-[600px]:pointer-coarse:hidden">
          <button
            type="button"
            app-button
            buttonType="secondary"
            square
            aria-label="Previous"
            i18n-aria-label
            [disabled]="list.isFirstInView()"
            (click)="list.prev()"
          >
            <app-icon class="rtl:rotate-180" icon="arrow-left" />
          </button>
          <button
            type="button"
            app-button
            buttonType="secondary"
            square
            aria-label="Next"
            i18n-aria-label
            [disabled]="list.isLastInView()"
            (click)="list.next()"
          >
            <app-icon class="rtl:rotate-180" icon="arrow-right" />
          </button>
        </div>
      }
    </div>
    <div class="mt-3 empty:hidden"><ng-content /></div>
    <app-scrollable-list #list="appScrollableList" size="large" theme="dark" [enableNavigation]="false">
      @for (bookmark of displayBookmarks(); track bookmark.id || $index) {
        <app-gallery-card
          class="w-55 shrink-0"
          app-scrollable-list-item
          [bookmark]="bookmark"
          [actionMode]="actionMode()"
          [loading]="loading()"
          (selectBookmark)="handleSelect($event)"
        />
      }
    </app-scrollable-list>
  `,
  styles: `
    app-scrollable-list {
      --list-gap: 16px;
      --list-inset: 16px 16px 24px;
      margin: 0 -16px -24px;
    }
  `,
  host: {
    class: "block",
    "[class.feature-row--loading]": "loading()",
    "[attr.data-loading]": "loading()",
    "[attr.title]": "null",
  },
})
export class FeatureRowComponent {
  /**
   * The host removes its own title attribute, because a title written as a plain attribute would
   * otherwise also show up as the browser's tooltip over the whole row.
   */
  readonly title = input("");
  /** Where the title leads. */
  readonly categoryURL = input("");
  /**
   * Cards are tracked by id, or by position where the id is empty, so placeholders without ids
   * don't clash.
   */
  readonly bookmarks = input<readonly Bookmark[]>([]);
  readonly loading = input(false);
  readonly actionMode = input(GalleryActionMode.Explore);
  /** Any value but "2xl" gives a larger heading. */
  readonly titleSize = input("2xl");

  private readonly bookmarkActionsService = inject(BookmarkActionService);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);

  /**
   * Null removes the attribute, so a row without an address has a plain title that neither
   * underlines nor takes a click. Otherwise parsing and serializing give the address in the
   * router's own normalized form.
   */
  protected readonly href = computed(() => {
    const url = this.categoryURL();
    return url ? this.router.serializeUrl(this.router.parseUrl(url)) : null;
  });
  /**
   * Read once, as the platform doesn't change while the row exists. These devices scroll the row
   * by swiping.
   */
  protected readonly isMobile = this.platform.ANDROID || this.platform.IOS;
  /**
   * Keeps the given order and leaves the input untouched: of 12 bookmarks the first 10 are shown,
   * and a shorter list is shown whole.
   */
  protected readonly displayBookmarks = computed(() => this.bookmarks().slice(0, MAX_CARDS));

  /**
   * Opening is left to the action service, and its result isn't awaited, so the row shows no
   * progress or failure of its own.
   */
  handleSelect(bookmark: Bookmark): void {
    void this.bookmarkActionsService.view(bookmark);
  }
}
