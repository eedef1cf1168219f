/*
 * Renders the current order as a button and the available ones as a menu, and reports a choice to
 * the parent. It holds no order of its own: a click goes out through sortChange, and the display
 * changes when the parent passes a new value to `sort`. Options are compared by label throughout,
 * not by identity.
 */
import { Component, input, output } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import type { SortOption } from "@app/bookmarks/search/search.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import type { ControlSize } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";

/** Shows the current sort order and offers the others in a menu. */
@Component({
  selector: "app-sort",
  imports: [ButtonComponent, IconComponent, MatMenu, MatMenuItem, MatMenuTrigger, MultipartMenuItemComponent],
  template: `
    @if (sort(); as current) {
      <button
        type="button"
        app-button
        buttonType="ghost"
        data-test="sortButton"
        [buttonSize]="buttonSize()"
        [attr.aria-label]="getButtonLabel(current)"
        [matMenuTriggerFor]="menu"
      >
        <span class="font-normal text-gray-600 max-[599px]:hidden" i18n>Sort:</span>
        {{ current.label }}
        <app-icon icon="caret-down" size="sm" />
      </button>
      <mat-menu #menu xPosition="before">
        @for (option of sortOptions(); track option.label) {
          <button
            type="button"
            mat-menu-item
            [attr.aria-label]="getOptionLabel(option)"
            [attr.data-test]="option.dataTest"
            (click)="handleSort(option)"
          >
            <app-multipart-menu-item [selected]="option.label === current.label">
              {{ option.label }}
            </app-multipart-menu-item>
          </button>
        }
      </mat-menu>
    }
  `,
  host: { class: "inline-flex" },
})
export class SortComponent<Option extends SortOption<never> = SortOption> {
  /**
   * Without a value nothing is rendered, not even the button, so the component can be placed
   * before the order is known.
   */
  readonly sort = input<Option | null>();
  /**
   * Labels must be unique within the list: they are the key of the loop and decide which entry is
   * marked. A copy of an option with the same label is still marked as current.
   */
  readonly sortOptions = input<readonly Option[]>([]);
  /** The button's accessible label. */
  readonly sortLabel = input<string>();
  readonly buttonSize = input.required<ControlSize>();
  /** Also emits when the current option is chosen again. */
  readonly sortChange = output<Option>();

  /**
   * Passes the whole option on, not just its label, so the parent gets fields and direction too.
   */
  handleSort(option: Option): void {
    this.sortChange.emit(option);
  }

  /** Includes the visible text, by which users of voice control name the button. */
  protected getButtonLabel({ label }: Option): string | null {
    // With the label "Models" and the order "Title (A-Z)", this gives "Models, Sort: Title (A-Z)".
    // Without a label, null removes the attribute and the button is named by its own text.
    return this.sortLabel() ? `${this.sortLabel()}, ${$localize`Sort:`} ${label}` : null;
  }

  protected getOptionLabel({ label }: Option): string {
    // The part between the colons names the placeholder for translators and isn't shown: the
    // result reads "Sort by Title (A-Z)".
    return $localize`Sort by ${label}:order:`;
  }
}
