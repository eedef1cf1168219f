/*
 * Works out which actions to offer on a model and passes the chosen one on. The service builds the
 * list from the user's role, the model, whether there is an organization, and the exclusions, then
 * groups it for display. The result is a computed value, so it follows changes in those signals.
 * Carrying out an action is the service's work as well.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { OrganizationsState } from "@app/teams/organizations.state";
import { AuthState } from "@app/auth/auth.state";
import { BookmarkAction, bookmarkActionsIcons, getBookmarkActionLabels } from "@app/library/bulk/bookmark-action";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { environment } from "@app/core/environment/environment";

/**
 * Partial, so a parent names just the markers it wants to change.
 */
export type ActionMarkers = Partial<Record<BookmarkAction, string>>;

/**
 * Covers the whole enum: an action added there without a marker here fails to compile.
 */
const defaultMarkers: Record<BookmarkAction, string> = {
  [BookmarkAction.View]: "bookmarkActionsPrimary",
  [BookmarkAction.AddToMyLibrary]: "bookmarkActionsAddButton",
  [BookmarkAction.SaveFromView]: "bookmarkActionsSaveFromViewButton",
  [BookmarkAction.SaveFromEdit]: "bookmarkActionsSaveFromEditButton",
  [BookmarkAction.Edit]: "bookmarkActionsEditButton",
  [BookmarkAction.Publish]: "bookmarkActionsPublishButton",
  [BookmarkAction.CopyURL]: "bookmarkActionsCopyURLButton",
  [BookmarkAction.Share]: "bookmarkActionsShareButton",
  [BookmarkAction.Duplicate]: "bookmarkActionsDuplicateButton",
  [BookmarkAction.Manage]: "bookmarkActionsManageButton",
  [BookmarkAction.Delete]: "bookmarkActionsDeleteButton",
};

/** Actions on the open model: two as buttons, the rest in a menu. */
@Component({
  selector: "app-bookmark-actions",
  imports: [ButtonComponent, IconComponent, MatMenuModule, MatTooltip],
  templateUrl: "./bookmark-actions.component.html",
})
export class BookmarkActionsComponent {
  /**
   * Undefined while the parent binds no model; `actions` then asks the service without one.
   */
  readonly bookmark = input<Bookmark>();
  readonly excludeActions = input<readonly BookmarkAction[]>([]);
  readonly bookmarkActionsDataIds = input<ActionMarkers>({});
  readonly moreActionsDataId = input("bookmarkActionsMoreButton");
  readonly disabled = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly bookmarkActionService = inject(BookmarkActionService);
  private readonly role = this.store.selectSignal(AuthState.getUserRole);
  private readonly hasOrganization = this.store.selectSignal(OrganizationsState.hasOrganization);
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);

  protected readonly labels = getBookmarkActionLabels(environment.application);
  protected readonly icons = bookmarkActionsIcons;
  protected readonly SaveFromView = BookmarkAction.SaveFromView;
  /**
   * The parent's markers win key by key. Passing only one for `Edit` changes that one and leaves
   * the others at their defaults, but a key set to undefined overwrites its default.
   */
  protected readonly markers = computed(() => ({ ...defaultMarkers, ...this.bookmarkActionsDataIds() }));

  protected readonly actions = computed(() => {
    // The service reads the window's width, so recompute when the breakpoint changes.
    this.breakpoint();
    // `View` is left out in every case. The parent's exclusions add to it and can't bring it back.
    const options = { excludeActions: [BookmarkAction.View, ...this.excludeActions()] };
    return this.bookmarkActionService.getBookmarkActionsGrouping(
      this.bookmarkActionService.getBookmarkActions(this.role(), this.bookmark(), this.hasOrganization(), options),
    );
  });

  /**
   * Takes the model as an argument because the input may be undefined, so the caller must have one
   * at hand.
   */
  handleBookmarkAction(action: BookmarkAction, bookmark: Bookmark): void {
    this.bookmarkActionService.handleBookmarkAction(action, bookmark);
  }
}
