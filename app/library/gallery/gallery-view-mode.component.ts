/*
 * Offers the gallery's display choices in a menu and turns each pick into an action. It holds no
 * mode of its own: the entries are drawn from the gallery state, so the menu shows the opposite of
 * the current view as soon as the state has changed.
 */
import { Component, inject } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { GalleryViewMode } from "@app/bookmarks/search/search.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";

/** The menu that starts selecting models and switches between grid and list. */
@Component({
  selector: "app-gallery-view-mode",
  imports: [ButtonComponent, EventFenceDirective, IconComponent, MatMenu, MatMenuItem, MatMenuTrigger],
  template: `
    <button
      type="button"
      app-button
      buttonType="ghost"
      buttonSize="lg"
      square
      appEventFence
      aria-label="View options"
      i18n-aria-label
      data-test="galleryViewModeButton"
      [matMenuTriggerFor]="menu"
    >
      <app-icon icon="ellipsis-v" />
    </button>
    <mat-menu #menu xPosition="before">
      @if (bulkActionsAvailable()) {
        <button type="button" mat-menu-item (click)="handleSelectionModeClick()" i18n>Select</button>
      }
      @if (viewMode() === modes.Card) {
        <button type="button" mat-menu-item (click)="handleViewModeClick(modes.Row)" i18n>View as List</button>
      } @else {
        <button type="button" mat-menu-item (click)="handleViewModeClick(modes.Card)" i18n>View as Grid</button>
      }
    </mat-menu>
  `,
  host: { class: "flex" },
})
export class GalleryViewModeComponent {
  private readonly store = inject(Store);

  /**
   * Templates can't reach imported names, so the enum is exposed as a field.
   */
  protected readonly modes = GalleryViewMode;
  protected readonly viewMode = select(GalleryState.getViewMode);
  /**
   * Without this the Select entry is left out, and the menu holds just the view switch.
   */
  protected readonly bulkActionsAvailable = select(GalleryState.getBulkActionsAvailable);

  /**
   * Once selecting is active and available, the wide gallery header replaces this menu with the
   * bulk actions.
   */
  handleSelectionModeClick(): void {
    this.store.dispatch(new GalleryActions.SetBulkActions({ active: true }));
  }

  /**
   * Receives the mode to switch to, not the current one: in Card mode the entry passes Row, in any
   * other mode Card.
   */
  handleViewModeClick(viewMode: GalleryViewMode): void {
    this.store.dispatch(new GalleryActions.SetViewMode(viewMode));
  }
}
