/*
 * Presents the text field as a form control, so that a parent can bind it with formControlName.
 * The value runs through the control inherited from the base class, for which the component
 * registers itself as the accessor; forwardRef is needed there because the decorator names the
 * class before it is defined. The two buttons change nothing themselves: they emit, and the parent
 * empties the query or toggles the filters. The clear button hides by CSS while the placeholder
 * shows, that is, while the field is empty.
 */
import { Component, forwardRef, input, output } from "@angular/core";
import { NG_VALUE_ACCESSOR, ReactiveFormsModule } from "@angular/forms";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { BaseAccessorControlComponent } from "@app/ui/forms/base-accessor-control.component";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";
import { GalleryState } from "../state/gallery.state";

/** The gallery's search bar, with its clear button and the filters toggle. */
@Component({
  selector: "app-gallery-search-field",
  imports: [ButtonComponent, IconComponent, ReactiveFormsModule],
  template: `
    <div
      class="flex min-w-0 flex-1 items-center gap-2.5 rounded-lg ps-3.5 pe-1 -outline-offset-1 outline-blue-600 has-[input:focus]:outline-2"
    >
      <app-icon class="text-gray-500" [icon]="aiSearch() ? 'search-sparkle' : 'search'" [custom]="aiSearch()" />
      <label class="sr-only" [for]="'gallery-search-' + mode()">{{ placeholder() }}</label>
      <input
        #field
        class="peer h-full min-w-0 flex-1 text-ellipsis outline-0 placeholder:text-gray-500 max-[959px]:text-base"
        type="text"
        autocomplete="off"
        enterkeyhint="search"
        [id]="'gallery-search-' + mode()"
        [placeholder]="placeholder()"
        [formControl]="control"
      />
      <button
        type="button"
        class="peer-placeholder-shown:hidden"
        app-button
        buttonType="ghost"
        square
        aria-label="Clear Search Results"
        i18n-aria-label
        (click)="clearClicked.emit(); field.focus()"
      >
        <app-icon class="text-gray-500" icon="times-circle" />
      </button>
    </div>
    @if (hasFilters()) {
      <button
        type="button"
        class="flex items-center gap-2 rounded-e-lg border-s border-gray-300 px-4 font-medium -outline-offset-2 hover:bg-gray-50"
        title="Toggle Filters"
        i18n-title
        [attr.aria-expanded]="showFilters()"
        (click)="filtersClicked.emit()"
      >
        <ng-container i18n>Filter</ng-container>
        <app-icon size="sm" [icon]="showFilters() ? 'caret-up' : 'caret-down'" />
      </button>
    }
  `,
  host: { class: "flex h-11 rounded-lg border border-gray-300 bg-white" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => GallerySearchFieldComponent), multi: true }],
})
export class GallerySearchFieldComponent extends BaseAccessorControlComponent {
  /**
   * Becomes part of the input's id, such as "gallery-search-mobile", which ties the hidden label
   * to the field. Two fields on one page need different modes.
   */
  readonly mode = input<"desktop" | "mobile">("desktop");
  readonly placeholder = input("");
  readonly hasFilters = input(true);
  /**
   * Switches the icon only.
   */
  readonly aiSearch = input(true);
  /**
   * After emitting, the template puts the focus back into the field, as the clicked button is
   * about to disappear.
   */
  readonly clearClicked = output();
  readonly filtersClicked = output();

  /**
   * Read from the state, so the caret and aria-expanded also follow a change made elsewhere.
   */
  protected readonly showFilters = select(GalleryState.getShowFilters);
}
