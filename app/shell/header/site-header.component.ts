/*
 * Runs the bar over the main screens: the menu of Explore, the way back, the sidenav button and
 * the link to sign up. Inputs say which kind of header and footer the screen has, and store
 * signals supply the role, the story, the selected bookmark and the window's width. The pointer
 * handlers of the menu depend on each other, because a single tap or click can fire several of
 * them in a row. They share one signal and one test of whether hovering counts.
 */
import {
  Component,
  type ElementRef,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from "@angular/core";
import { NgTemplateOutlet } from "@angular/common";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute, NavigationStart, Router, RouterLink, RouterLinkActive } from "@angular/router";
import { GroupUserProfilePinComponent } from "@app/account/ui/group-user-profile-pin.component";
import { TeamPermission } from "@app/core/records/team.records";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { StoryState } from "@app/story/open/story.state";
import { Application } from "@app/core/environment/application";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";
import { Store } from "@ngxs/store";
import { debounceTime, filter, merge } from "rxjs";
import { BookmarkActionsComponent } from "./bookmark-actions.component";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { isHoverSupported } from "@app/core/environment/device";
import { environment } from "@app/core/environment/environment";
import { FeedbackMenuComponent } from "./feedback-menu.component";
import { GalleryCategoriesDropdownComponent } from "./gallery-categories-dropdown.component";
import { GalleryHeaderTitleComponent } from "./gallery-header-title.component";
import { HelpMenuComponent } from "@app/account/support/help-menu.component";
import { injectLazy } from "@app/core/util/lazy-service";
import { PreviousRouteService } from "../start/previous-route.service";
import { SiteFooterType, SiteHeaderType } from "@app/core/view/site-frame.records";
import { UserProfileNotificationsComponent } from "./user-profile-notifications.component";
import { UserProfilePinComponent } from "./user-profile-pin.component";

/** Model actions that the viewer's header doesn't offer. */
const excludeActions = [
  BookmarkAction.View,
  BookmarkAction.AddToMyLibrary,
  BookmarkAction.Duplicate,
  BookmarkAction.Manage,
  BookmarkAction.Delete,
];

/**
 * The Record type demands an id for each action, even for those that this header excludes, so a
 * new action doesn't compile until it is added here.
 */
const bookmarkActionsDataIds: Record<BookmarkAction, string> = {
  [BookmarkAction.View]: "viewPrimaryButton",
  [BookmarkAction.AddToMyLibrary]: "viewAddButton",
  [BookmarkAction.SaveFromView]: "viewSaveFromViewButton",
  [BookmarkAction.SaveFromEdit]: "viewSaveFromEditButton",
  [BookmarkAction.Edit]: "viewCustomizeButton",
  [BookmarkAction.Publish]: "viewPublishButton",
  [BookmarkAction.CopyURL]: "viewCopyURLButton",
  [BookmarkAction.Share]: "viewShareButton",
  [BookmarkAction.Duplicate]: "viewDuplicateButton",
  [BookmarkAction.Manage]: "viewManageButton",
  [BookmarkAction.Delete]: "viewDeleteButton",
};

/** The bar over the main screens, in the kind that the open screen asks for. */
@Component({
  selector: "app-site-header",
  imports: [
    BookmarkActionsComponent,
    ButtonComponent,
    FeedbackMenuComponent,
    GalleryCategoriesDropdownComponent,
    GalleryHeaderTitleComponent,
    GroupUserProfilePinComponent,
    HelpMenuComponent,
    IconComponent,
    NgTemplateOutlet,
    RouterLink,
    RouterLinkActive,
    UserProfileNotificationsComponent,
    UserProfilePinComponent,
  ],
  templateUrl: "./site-header.component.html",
  styleUrl: "./site-header.component.css",
  host: { "(keydown.escape)": "exploreShown.set(false)" },
})
export class SiteHeaderComponent {
  readonly headerType = input(SiteHeaderType.Application);
  readonly footerType = input(SiteFooterType.None);
  readonly transparent = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly previousRoute = inject(PreviousRouteService);
  /**
   * Loaded on demand, since it is needed only when the previous page wasn't a library page.
   */
  private readonly getBackTarget = injectLazy(() =>
    import("../start/back-target.service").then((file) => file.BackTargetService),
  );
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);
  private readonly role = this.store.selectSignal(AuthState.getUserRole);
  /**
   * Has no value while the menu isn't rendered. The leave handler then takes any target to be
   * outside the menu.
   */
  private readonly exploreMenu = viewChild<ElementRef<HTMLElement>>("exploreMenu");

  /**
   * Templates can reach only members of their component, so this enum and the constants below are
   * repeated as fields.
   */
  protected readonly SiteHeaderType = SiteHeaderType;
  protected readonly hasMainLinks = environment.application !== Application.Vond;
  protected readonly excludeActions = excludeActions;
  protected readonly bookmarkActionsDataIds = bookmarkActionsDataIds;

  /**
   * The one state of the menu. Entering, leaving, clicking, Escape and navigation all write to it.
   */
  readonly exploreShown = signal(false);
  /**
   * Until the breakpoint is known, the window counts as Large and therefore as wide. The
   * comparison relies on the order of the enum's values.
   */
  protected readonly isWide = computed(
    () => (this.breakpoint() ?? HorizontalBreakpoint.Large) > HorizontalBreakpoint.Medium,
  );
  protected readonly hasMenuButton = computed(() => this.footerType() !== SiteFooterType.Mobile);
  protected readonly canEditBookmarks = computed(() => hasPermission(this.role(), TeamPermission.EditBookmarks));
  protected readonly story = this.store.selectSignal(StoryState.getStory);
  protected readonly selectedBookmark = this.store.selectSignal(BookmarksState.getSelectedBookmark);

  constructor() {
    // A started navigation closes the menu, and so does a change of this route's own address. The
    // debounce of 0 moves the closing to a later task, after the handlers of the current click,
    // and folds several events of one turn into a single update.
    const starts = this.router.events.pipe(filter((event) => event instanceof NavigationStart));
    merge(starts, this.route.url)
      .pipe(debounceTime(0), takeUntilDestroyed())
      .subscribe(() => this.exploreShown.set(false));
  }

  /**
   * Goes straight back to a library page, for example from a model to "/results/modules". After
   * any other page, such as "/login", the lazily loaded service picks a target from the id in the
   * query, which may be null. The address is read before that wait, so that it can be compared
   * afterwards.
   */
  async viewBack(): Promise<void> {
    const previous = this.previousRoute.getPreviousUrl();
    const isFromLibrary = previous.startsWith("/results") || previous.startsWith("/explore");
    const id = this.route.snapshot.queryParamMap.get("id");
    const { url } = this.router;
    const target = isFromLibrary ? previous : (await this.getBackTarget()).getTarget(id);
    // Somebody may have chosen another page while the code was loading.
    if (this.router.url === url) await this.router.navigateByUrl(target);
  }

  toggleSidenav(open: boolean): void {
    this.store.dispatch(new LayoutActions.ToggleSidenav(open));
  }

  /**
   * Stops the click's default action and its way up the tree, so that this navigation is the only
   * one it causes. The current address goes along as returnUrl.
   */
  handleSignUpClick(event: Event): void {
    event.stopPropagation();
    event.preventDefault();
    void this.router.navigate(["/login/create"], {
      queryParams: {
        returnUrl: this.router.url,
        ref: this.route.snapshot.queryParamMap.get("ref") || "share",
        utm_source: environment.native ? "xandu_mobile" : "xandu_web",
        utm_campaign: "share",
        utm_medium: "PLG",
      },
    });
  }

  /**
   * A finger fires pointerenter, too, just before its click. If that opened the menu, the click
   * would find it open and toggle it shut at once, so only a mouse may open it here.
   */
  handleExploreMenuEnter({ pointerType }: PointerEvent): void {
    if (pointerType === "mouse" && this.isMenuHoverSupported()) this.exploreShown.set(true);
  }

  /** The menu stays while the pointer moves on into it. */
  handleExploreMenuLeave({ relatedTarget }: MouseEvent): void {
    // Without hovering, the menu is opened by clicks, and a pointer that leaves must not undo
    // that.
    if (!this.isMenuHoverSupported()) return;
    const menu = this.exploreMenu()?.nativeElement;
    // The related target is null when the pointer leaves the window, which fails the Node test and
    // closes the menu.
    if (!(relatedTarget instanceof Node && menu?.contains(relatedTarget))) this.exploreShown.set(false);
  }

  /** Fingers and keys toggle the menu. A mouse has just opened it by hovering. */
  handleExploreMenuClick(event: PointerEvent): void {
    // Keeps handlers further up the tree from seeing this click as one of theirs.
    event.stopPropagation();
    // Not every browser names the pointer of a click.
    const hovers = event.detail > 0 && event.pointerType !== "touch" && this.isMenuHoverSupported();
    // With a hovering mouse the result is true whatever the state was, so the click doesn't close
    // what entering has just opened. Otherwise the state flips: a key press has detail 0, so a
    // closed menu opens and the next press closes it.
    this.exploreShown.update((shown) => hovers || !shown);
  }

  /**
   * Without hovering, choosing an entry has to close the menu, as no pointer will leave it. A
   * click beside the entries leaves it open.
   */
  handleMenuClicked(isBesideEntries: boolean): void {
    if (!this.isMenuHoverSupported() && !isBesideEntries) this.exploreShown.set(false);
  }

  /**
   * A narrow window counts as one without hovering even when a mouse is attached, so there the
   * menu reacts to clicks alone.
   */
  private isMenuHoverSupported(): boolean {
    return isHoverSupported() && this.isWide();
  }
}
