/*
 * Shows a button with a menu of the actions that BookmarkActionService offers for one bookmark,
 * and hands the chosen action back to that service. The list follows the role, the bookmark, the
 * organization and the breakpoint. With an empty list or with actionsEnabled off, neither button
 * nor menu is rendered and the empty host is hidden. The menu's items are created only when it
 * opens.
 */
import { Component, computed, inject, input, output } from "@angular/core";
import { MatMenu, MatMenuContent, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { AuthState } from "@app/auth/auth.state";
import { environment } from "@app/core/environment/environment";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";
import {
  BookmarkAction,
  bookmarkActionsDataIds,
  bookmarkActionsIcons,
  getBookmarkActionLabels,
} from "../bulk/bookmark-action";

/** The menu of what the user may do with one model. */
@Component({
  selector: "app-gallery-card-actions",
  imports: [
    ButtonComponent,
    IconComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatMenuTrigger,
    MultipartMenuItemComponent,
  ],
  template: `
    @if (actionsEnabled() && bookmarkActions().length) {
      <button
        type="button"
        app-button
        buttonType="glass"
        square
        aria-label="More actions"
        i18n-aria-label
        data-test="galleryCardActionMore"
        [buttonTheme]="theme()"
        [matMenuTriggerFor]="menu"
        (menuOpened)="menuOpen.emit(true)"
        (menuClosed)="menuOpen.emit(false)"
      >
        <app-icon icon="ellipsis-vertical" />
      </button>
      <mat-menu #menu>
        <ng-template matMenuContent>
          @for (action of bookmarkActions(); track action) {
            <button
              type="button"
              mat-menu-item
              [attr.data-test]="dataIds[action]"
              (click)="handleBookmarkActionClick(action, bookmark()!)"
            >
              <app-multipart-menu-item [icon]="icons[action]" [class.ps-6.5]="!icons[action]">
                {{ labels[action] }}
              </app-multipart-menu-item>
            </button>
          }
        </ng-template>
      </mat-menu>
    }
  `,
  host: { class: "flex empty:hidden" },
})
export class GalleryCardActionsComponent {
  readonly bookmark = input<Bookmark>();
  readonly actionsEnabled = input(true);
  readonly theme = input<Theme>("light");
  /**
   * True on opening and false on closing, so that a parent can keep its controls visible while the
   * pointer is in the menu, which lies outside the parent's element.
   */
  readonly menuOpen = output<boolean>();

  private readonly bookmarkActionsService = inject(BookmarkActionService);
  private readonly role = select(AuthState.getUserRole);
  private readonly hasOrganization = select(OrganizationsState.hasOrganization);
  /**
   * Its value is never used; the read inside bookmarkActions makes the list a dependent of it, so
   * a change of breakpoint asks the service again.
   */
  private readonly breakpoint = select(BreakpointState.getHorizontalBreakpoint);

  /**
   * An action may have no icon; the template then indents its label to line up with the others.
   */
  protected readonly icons = bookmarkActionsIcons;
  protected readonly dataIds = bookmarkActionsDataIds;
  /**
   * The wording depends on the application and is built once per component.
   */
  protected readonly labels = getBookmarkActionLabels(environment.application);
  protected readonly bookmarkActions = computed(() => {
    // The service offers fewer actions in a narrow window.
    this.breakpoint();
    const role = this.role();
    // Without a role the service isn't asked, and the empty list keeps the button away.
    if (!role) return [];
    // The bookmark may still be undefined at this point and is passed on as it is.
    return this.bookmarkActionsService.getBookmarkActions(role, this.bookmark(), this.hasOrganization(), {
      excludeActions: [BookmarkAction.View],
    });
  });

  /**
   * Starts the action without waiting for it; its outcome isn't used here.
   */
  handleBookmarkActionClick(action: BookmarkAction, bookmark: Bookmark): void {
    void this.bookmarkActionsService.handleBookmarkAction(action, bookmark);
  }
}
