/*
 * Renders the gallery's categories as headed groups of buttons. The grouped categories, the
 * selection test and the click handler are inherited; this class adds the order and headings of
 * the groups and drops the empty ones. A click hands the category's id to the inherited handler,
 * and the same id decides through isSelected which button is marked.
 */
import { Component, computed } from "@angular/core";
import type { GroupedCategories } from "@app/bookmarks/search/category-tree";
import { NavigationListItemComponent } from "@app/ui/containers/navigation-list.component";
import { NavigationPanelComponent } from "@app/ui/containers/navigation-panel.component";
import { CategoriesBaseComponent } from "./categories-base.component";
import { CategoryImageComponent } from "./category-image.component";

/**
 * The order here is the order on screen. A key that GroupedCategories lacks doesn't compile, but a
 * group that is added there and not here stays off the panel without any error.
 */
const headings: [keyof GroupedCategories, string][] = [
  ["all", ""],
  ["anatomy", $localize`Anatomy`],
  ["specialties", $localize`Specialties`],
  ["community", $localize`Community`],
  ["expert collections", $localize`Expert Collections`],
];

/** The category list of the gallery's side panel. */
@Component({
  selector: "app-gallery-categories",
  imports: [CategoryImageComponent, NavigationListItemComponent, NavigationPanelComponent],
  template: `
    <app-navigation-panel label="Category" i18n-label collapsible>
      @for (group of groups(); track group.key) {
        @if (group.heading) {
          <h2 class="mt-4 mb-1 px-5 text-2xs font-semibold tracking-wider text-ink-muted uppercase">
            {{ group.heading }}
          </h2>
        }
        @for (category of group.categories; track category.id) {
          @let selected = isSelected(category.id);
          <button
            type="button"
            app-navigation-list-item
            dense
            [selected]="selected"
            [attr.aria-disabled]="selected"
            [attr.aria-current]="selected"
            [attr.data-id]="category.id"
            (click)="handleSelectCategory(category.id)"
          >
            @if (category.icon) {
              <span class="size-5 shrink-0">
                <app-category-image [category]="category.id" [color]="selected ? 'color' : 'mono'" />
              </span>
            }
            <span class="min-w-0 leading-snug">
              {{ category.title }}
              @if (category.subtitle) {
                <span class="block text-xs font-normal text-ink-muted">{{ category.subtitle }}</span>
              }
            </span>
          </button>
        }
      }
    </app-navigation-panel>
  `,
})
export class GalleryCategoriesComponent extends CategoriesBaseComponent {
  /**
   * A group with no categories has length 0, which the filter takes as false, so its heading goes
   * too. Each listed key must hold an array, since a missing one would throw at length. The key
   * stays in the result because the template tracks groups by it.
   */
  protected readonly groups = computed(() =>
    headings
      .map(([key, heading]) => ({ key, heading, categories: this.groupedCategories()[key] }))
      .filter(({ categories }) => categories.length),
  );
}
