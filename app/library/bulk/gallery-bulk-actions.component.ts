/*
 * Shows the number of checked models on a menu button and lists the bulk actions that the gallery
 * state offers. The selection lives in the store: the component dispatches actions to check,
 * uncheck or leave the mode, and reads the outcome back through selectors. A chosen bulk action
 * isn't carried out here but emitted with the checked ids for the parent to handle. Opening the
 * menu with nothing checked also selects everything.
 */
import { Component, ElementRef, afterNextRender, computed, inject, output } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { AuthState } from "@app/auth/auth.state";
import { canBulkAddToLibrary, canBulkDelete, canBulkExportCsv, canEditItem } from "@app/auth/permissions";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { BulkAction, type BulkActionEvent, bulkActionEntries } from "./bulk-action";

/** The bar of selection mode: how many models are checked, and what can be done with them. */
@Component({
  selector: "app-gallery-bulk-actions",
  imports: [ButtonComponent, IconComponent, MatMenu, MatMenuItem, MatMenuTrigger, MultipartMenuItemComponent],
  template: `
    <button
      type="button"
      app-button
      buttonType="secondary"
      buttonSize="lg"
      data-test="galleryBulkMenuButton"
      [active]="count() > 0"
      [matMenuTriggerFor]="menu"
      (menuOpened)="count() || handleSelectAllClick()"
    >
      @if (count()) {
        <ng-container i18n>{{ count() }} Selected</ng-container> <app-icon icon="caret-down" size="sm" />
      } @else {
        <ng-container i18n>Select All</ng-container>
      }
    </button>
    <mat-menu #menu xPosition="before">
      <button type="button" mat-menu-item [disabled]="!count()" (click)="handleClearSelectionClick()" i18n>
        Clear Selected
      </button>
      <button type="button" mat-menu-item [disabled]="count() === total()" (click)="handleSelectAllClick()" i18n>
        Select All
      </button>
      @for (name of actions(); track name) {
        @let isDelete = name === deletion;
        @if ($first || isDelete) {
          <hr class="my-1 border-line" />
        }
        <button
          type="button"
          mat-menu-item
          [title]="entries[name].label"
          [attr.data-test]="entries[name].dataTest"
          [disabled]="!enabled()[name]"
          (click)="handleActionClick(name)"
        >
          <app-multipart-menu-item [icon]="entries[name].icon" [class.text-red-600]="isDelete">
            {{ entries[name].label }}
          </app-multipart-menu-item>
        </button>
      }
    </mat-menu>
    <button
      type="button"
      app-button
      buttonType="ghost"
      buttonSize="lg"
      square
      title="Cancel Select"
      i18n-title
      (click)="handleCancelClick()"
    >
      <app-icon icon="times" />
    </button>
  `,
  host: { class: "flex gap-1" },
})
export class GalleryBulkActionsComponent {
  readonly bulkAction = output<BulkActionEvent>();

  private readonly store = inject(Store);
  private readonly role = select(AuthState.getUserRole);
  private readonly offered = select(GalleryState.getBulkActions);
  private readonly results = select(GalleryState.getAllResults);
  private readonly checked = select(GalleryState.getCheckedItems);

  protected readonly entries = bulkActionEntries;
  protected readonly deletion = BulkAction.Delete;
  protected readonly count = computed(() => this.checked().length);
  /**
   * The total that the results report; "Select All" is disabled once the number of checked models
   * equals it.
   */
  protected readonly total = computed(() => this.results().total);
  /** In the offered order, with "Delete" last. */
  protected readonly actions = computed(() =>
    [...this.offered().items].sort((a, b) => Number(a === BulkAction.Delete) - Number(b === BulkAction.Delete)),
  );
  /**
   * An action missing from the record is disabled, because the template tests for a falsy entry.
   * Export and adding depend on the role alone, deletion on the checked items, and managing on
   * both: a single item that the role can't edit disables it.
   */
  protected readonly enabled = computed((): Partial<Record<BulkAction, boolean>> => {
    const items = this.checked();
    // Without this return, every() would be true for the empty list and Manage would be enabled
    // with nothing checked.
    if (!items.length) return {};
    return {
      [BulkAction.ExportCSV]: canBulkExportCsv(this.role()),
      [BulkAction.AddToLibrary]: canBulkAddToLibrary(this.role()),
      [BulkAction.Delete]: canBulkDelete(items),
      [BulkAction.Manage]: items.every((item) => canEditItem(this.role(), item)),
    };
  });

  constructor() {
    // The bar replaces the button whose menu had the focus.
    const bar = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The buttons exist only after rendering, so the focus has to wait for it. The first one is
    // the button that opens the menu.
    afterNextRender(() => bar.querySelector("button")?.focus());
  }

  /**
   * Besides its menu item, the opening of the menu calls this when nothing is checked, so that the
   * actions have something to apply to.
   */
  handleSelectAllClick(): void {
    this.store.dispatch(new GalleryActions.CheckAll());
  }

  handleClearSelectionClick(): void {
    this.store.dispatch(new GalleryActions.UncheckAll());
  }

  /**
   * Takes the ids from the store at the moment of the click, so the event carries a snapshot that
   * belongs to this action.
   */
  handleActionClick(name: BulkAction): void {
    this.bulkAction.emit({ name, ids: this.store.selectSnapshot(GalleryState.getCheckedResults) });
  }

  /**
   * Leaves selection mode and drops the selection along with it, so that no models stay checked
   * once the bar is inactive.
   */
  handleCancelClick(): void {
    this.store.dispatch([new GalleryActions.UncheckAll(), new GalleryActions.SetBulkActions({ active: false })]);
  }
}
