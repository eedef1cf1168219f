/*
 * Presents one bookmark and decides what a click on it does. The action mode, the kind of model
 * and the device settle whether the link gets a route; if it has none, handleSelect takes over and
 * either opens the viewer's address in a new window or reports the choice to the host. Hover,
 * keyboard focus and an open menu are kept in three signals that together make the card active.
 * The quick view can return a bookmark, which takes the same way out as a click.
 */
import { Component, type ElementRef, computed, inject, input, output, signal, viewChild } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { MatTooltip } from "@angular/material/tooltip";
import { RouterLink } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { GalleryViewMode, SearchType } from "@app/bookmarks/search/search.records";
import { Application } from "@app/core/environment/application";
import { isHoverSupported } from "@app/core/environment/device";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { getOfflineModelIDs } from "@app/core/environment/offline-models";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { isQuizModule } from "@app/core/records/content-item";
import { TovrelRestriction } from "@app/core/records/team.records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { PublishService } from "@app/publish/embed/publish.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";
import { CategoryImageComponent } from "../categories/category-image.component";
import { isPicker } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { getCreatedByLabel, getUpdateDateLabel, getUpdatedByLabel } from "./card-labels";
import { GalleryCardActionsComponent } from "./gallery-card-actions.component";
import { GalleryCardTagsComponent } from "./gallery-card-tags.component";
import { LazyImageComponent } from "@app/ui/images/lazy-image.component";
import type { QuickViewData, QuickViewResult } from "./quick-view.component";

/**
 * Modes without an entry get no route, so their clicks are left to handleSelect.
 */
const routes: Partial<Record<GalleryActionMode, string>> = {
  [GalleryActionMode.Explore]: "/view",
  [GalleryActionMode.Edit]: "/studio/edit",
};

/**
 * One model as a tile or a list row. The link covers the whole card; buttons, checkbox and category links are its
 * siblings and lie over it, because controls must not be nested.
 */
@Component({
  selector: "app-gallery-card",
  imports: [
    ButtonComponent,
    CategoryImageComponent,
    GalleryCardActionsComponent,
    GalleryCardTagsComponent,
    IconComponent,
    LazyImageComponent,
    MatTooltip,

    RouterLink,
  ],
  templateUrl: "./gallery-card.component.html",
  styleUrl: "./gallery-card.component.css",
  host: {
    class: "block",
    "(mouseenter)": "hovered.set(true)",
    "(mouseleave)": "hovered.set(false)",
    "(focusin)": "handleFocusIn($event)",
    "(focusout)": "handleFocusOut($event)",
  },
})
export class GalleryCardComponent {
  readonly bookmark = input<Bookmark>();
  readonly viewMode = input(GalleryViewMode.Card);
  readonly actionMode = input(GalleryActionMode.Explore);
  readonly checked = input(false);
  readonly actionsEnabled = input(true);
  /** The card is a placeholder. */
  readonly loading = input(false);

  /**
   * Emitted in modes other than Check, where checkChange is used instead.
   */
  readonly selectBookmark = output<Bookmark>();
  /** The state that the user asks for; the host stores it and feeds it back through `checked`. */
  readonly checkChange = output<boolean>();
  readonly menuOpened = output<boolean>();

  private readonly bookmarks = inject(BookmarksService);
  private readonly publishService = inject(PublishService);
  private readonly dialogLoader = inject(DialogLoader);
  /**
   * Needed to click the link from the keyboard and to give it the focus back after the quick view.
   */
  private readonly link = viewChild<ElementRef<HTMLElement>>("link");
  private readonly language = select(AuthState.getUserLanguage);
  private readonly searchConfig = select(GalleryState.getSearchConfig);
  private readonly breakpoint = select(BreakpointState.getHorizontalBreakpoint);
  /**
   * requireSync spares the undefined start value, but throws if the observable doesn't emit at
   * once on subscription.
   */
  private readonly offlineIds = toSignal(getOfflineModelIDs(), { requireSync: true });
  private readonly canHover = isHoverSupported();

  protected readonly hovered = signal(false);
  private readonly focused = signal(false);
  private readonly menuOpen = signal(false);

  protected readonly isTile = computed(() => this.viewMode() === GalleryViewMode.Card);
  protected readonly isRow = computed(() => this.viewMode() === GalleryViewMode.Row);
  /** Wide layouts reveal their controls on hover; everywhere else the menu is always in reach. */
  protected readonly isWide = computed(() => this.canHover && (this.breakpoint() ?? 0) > HorizontalBreakpoint.Medium);
  protected readonly checkable = computed(() => this.actionMode() === GalleryActionMode.Check);
  /**
   * The open menu counts because it lies outside the card: moving the pointer into it ends the
   * hover, and the controls would vanish under the open menu. Devices without hover, selection
   * mode and placeholders are never active.
   */
  protected readonly active = computed(
    () =>
      this.canHover && !this.checkable() && !this.loading() && (this.menuOpen() || this.hovered() || this.focused()),
  );

  private readonly isTovrelModel = computed(() => this.bookmarks.isTovrelModel(this.bookmark() ?? {}));
  /**
   * Such a model gets no route here; its address is opened in a window of its own.
   */
  private readonly opensOnDevice = computed(() => this.isTovrelModel() && this.bookmarks.isTovrelDevice());
  protected readonly disabled = computed(
    () => this.isTovrelModel() && this.bookmarks.getTovrelRestriction() !== TovrelRestriction.None,
  );
  protected readonly tooltipText = computed(() =>
    this.disabled() ? $localize`This content is only available on a Tovrel device` : "",
  );
  /**
   * In Explore mode this is "/view" for an ordinary model, but undefined for a placeholder or a
   * Tovrel model on its device. Check mode has no route at all.
   */
  protected readonly routerLink = computed(() =>
    this.loading() || this.opensOnDevice() ? undefined : routes[this.actionMode()],
  );
  /**
   * Spreading false adds nothing, so the quiz key exists only for quiz modules in Explore mode.
   */
  protected readonly queryParams = computed(() => ({
    id: this.bookmark()?.id ?? "",
    lang: this.language(),
    ...(this.actionMode() === GalleryActionMode.Explore && isQuizModule(this.bookmark() ?? {}) && { quiz: "true" }),
  }));
  protected readonly target = computed(() => (this.opensOnDevice() ? "_blank" : "_self"));
  /**
   * Carries the same parameters as the route, so both ways of opening pass the same id, language
   * and quiz flag.
   */
  private readonly widgetUrl = computed(() => {
    const query = Object.entries(this.queryParams());
    return this.publishService.buildWidgetURL("tovrel-viewer", new Map(query));
  });

  protected readonly title = computed(() => this.bookmark()?.title || $localize`Untitled`);
  protected readonly isModule = computed(() => this.bookmark()?.type === ExportType.Module);
  protected readonly availableOffline = computed(
    () => environment.native && this.offlineIds().includes(this.bookmark()?.id ?? ""),
  );
  protected readonly galleryTags = computed(() => this.bookmarks.getTags(this.bookmark()));
  /** By title, with the category that is being searched first. */
  protected readonly categories = computed(() => {
    const item = this.bookmark();
    if (!item || environment.application !== Application.Studio) return [];
    const config = this.searchConfig();
    // The searched category ranks 0 and any other 1. If "Zoo" is searched, it comes before "Ant"
    // because 0 - 1 is negative; equal ranks give 0 and leave the decision to the title.
    const rank = (id: string) => (config?.type === SearchType.Category && config.categoryId === id ? 0 : 1);
    // The Set drops a category that is returned twice as the same object; equal copies would both
    // stay.
    return [...new Set(this.bookmarks.getCategories(item, this.language(), ["categories", "specialties"]))].sort(
      (a, b) => rank(a.id) - rank(b.id) || a.title.localeCompare(b.title),
    );
  });
  /**
   * Selection mode and pickers hide the category links, so that a click there can't lead away from
   * choosing.
   */
  protected readonly showCategories = computed(
    () => !this.checkable() && !isPicker(this.actionMode()) && this.categories().length > 0,
  );
  /**
   * Computed signals run only when read, so the assertion here and in the next two labels holds as
   * long as they are read with a bookmark present.
   */
  protected readonly createdByLabel = computed(() => getCreatedByLabel(this.bookmark()!, this.language()));
  protected readonly updateDateLabel = computed(() => getUpdateDateLabel(this.bookmark()!, this.language()));
  protected readonly updatedByLabel = computed(() => getUpdatedByLabel(this.bookmark()!, this.language()));

  /**
   * Acts only on clicks that no route serves. Placeholders and Edit mode are left alone too.
   */
  handleSelect(bookmark: Bookmark, event: Event): void {
    const mode = this.actionMode();
    if (this.routerLink() || this.loading() || mode === GalleryActionMode.Edit) return;
    // The event is stopped before the check for disabled, so that a disabled model's click has no
    // other effect either.
    event.preventDefault();
    event.stopPropagation();
    if (this.disabled()) return;
    // Explore mode gets this far only for a Tovrel model on its device, since any other would have
    // a route. In the native application no window is opened.
    if (mode !== GalleryActionMode.Explore) this.handleBookmarkSelected(bookmark);
    else if (!environment.native) window.open(this.widgetUrl(), "_blank", "noopener");
  }

  /**
   * Shared by the click and the quick view's result. In Check mode it asks for the opposite of the
   * present state and changes nothing itself: with checked false it emits true, and the tick
   * appears once the host has fed it back.
   */
  handleBookmarkSelected(bookmark: Bookmark): void {
    if (this.checkable()) this.checkChange.emit(!this.checked());
    else this.selectBookmark.emit(bookmark);
  }

  /**
   * The checkbox has already changed by itself, so its new state is passed on rather than the
   * opposite of checked.
   */
  handleCheckedChange({ target }: Event): void {
    this.checkChange.emit((target as HTMLInputElement).checked);
  }

  /**
   * Kept here to hold the card active while the menu is open, and passed on for the host.
   */
  handleMenuOpened(open: boolean): void {
    this.menuOpen.set(open);
    this.menuOpened.emit(open);
  }

  async handleQuickView(bookmark: Bookmark): Promise<void> {
    // The dialog's code is fetched on first use. If the loader yields nothing, no dialog is
    // opened.
    const loaded = await this.dialogLoader.load(import("./quick-view.component"));
    loaded?.dialogs
      .openCustom<QuickViewResult, QuickViewData>(loaded.result.QuickViewComponent, {
        id: DialogId.QuickViewDialog,
        width: "1024px",
        height: "600px",
        maxWidth: "90vw",
        maxHeight: "90vh",
        ariaModal: true,
        ariaLabel: this.title(),
        autoFocus: "dialog",
        // The button that opened the dialog is gone once the pointer has left the card.
        restoreFocus: this.link()?.nativeElement ?? true,
        data: { bookmark, actionMode: this.actionMode() },
      })
      .closed.subscribe((result) => result?.selected && this.handleBookmarkSelected(result.selected));
  }

  /** Enter on a link without an address, and Space on any link, are no click by themselves. */
  protected handleKey(event: Event): void {
    // Cancelling the default keeps Space from scrolling the page and Enter from clicking a real
    // link a second time. The click made here then runs through the same handlers as one by
    // pointer.
    event.preventDefault();
    this.link()?.nativeElement.click();
  }

  /** The keyboard's focus reveals the controls as the pointer does. */
  protected handleFocusIn({ target }: FocusEvent): void {
    // Focus gained by the pointer doesn't match :focus-visible and sets the signal to false, so a
    // mere click doesn't keep the controls shown.
    this.focused.set((target as Element).matches(":focus-visible"));
  }

  protected handleFocusOut({ currentTarget, relatedTarget }: FocusEvent): void {
    // relatedTarget is the element that receives the focus. Moving from the link to a button
    // within the card changes nothing; with null, when nothing receives it, contains() is false
    // and the signal is cleared.
    if (!(currentTarget as Node).contains(relatedTarget as Node | null)) this.focused.set(false);
  }
}
