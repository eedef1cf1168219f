/*
 * Arranges the category groups of the base class into columns, adds the expert collections, and
 * reports where a click landed. `categoryGroupings` decides only which groups share a column; the
 * entries come from `groupedCategories`. The menu doesn't close itself: it emits `menuClicked` and
 * leaves the decision to its parent.
 */
import { Component, booleanAttribute, computed, inject, input, output } from "@angular/core";
import { RouterLink } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { CategoriesBaseComponent } from "@app/library/categories/categories-base.component";
import { CategoryImageComponent } from "@app/library/categories/category-image.component";
import { getCategoryGroup } from "@app/bookmarks/search/category-tree";
import { FeaturedCardComponent } from "@app/library/explore/featured-card.component";
import { Store } from "@ngxs/store";

type GroupKey = "anatomy" | "specialties" | "community";

/** The headings as marked texts: the keys alone couldn't be translated. */
const headings: Record<GroupKey, string> = {
  anatomy: $localize`Anatomy`,
  specialties: $localize`Specialties`,
  community: $localize`Community`,
};

const MOST_IN_ONE_COLUMN = 10;

/** The explore menu: the library's categories and the experts' collections. */
@Component({
  selector: "app-gallery-categories-dropdown",
  imports: [CategoryImageComponent, FeaturedCardComponent, RouterLink],
  templateUrl: "./gallery-categories-dropdown.component.html",
  host: {
    class: "flex bg-white p-5 text-gray-900",
    "[class]": "responsive() ? 'min-h-full flex-col gap-6' : 'gap-8 rounded-lg'",
    "data-test": "exploreDropDownMenu",
    "(click)": "reportClick($event)",
  },
})
export class GalleryCategoriesDropdownComponent extends CategoriesBaseComponent {
  /** One column that scrolls. */
  readonly responsive = input(false, { transform: booleanAttribute });
  /** Emits on every click: true if it hit the menu's background, false for its entries. */
  readonly menuClicked = output<boolean>();

  protected readonly headings = headings;
  /**
   * The language is read once, so this list stays as it is if the language changes while the menu
   * exists.
   */
  protected readonly siteFeaturedCategories = getCategoryGroup(
    "expert collections",
    inject(Store).selectSnapshot(AuthState.getUserLanguage),
  );
  /**
   * The outer array holds columns, the inner ones the groups stacked in each. The wide menu puts
   * community under anatomy and gives specialties a column of its own.
   */
  readonly categoryGroupings = computed<GroupKey[][]>(() =>
    this.responsive() ? [["anatomy", "specialties", "community"]] : [["anatomy", "community"], ["specialties"]],
  );

  /**
   * Ten entries still give false, eleven give true.
   */
  protected isLong(key: GroupKey): boolean {
    return this.groupedCategories()[key].length > MOST_IN_ONE_COLUMN;
  }

  protected reportClick({ target, currentTarget }: Event): void {
    // `currentTarget` is the host, where the listener sits. A click on its padding has the host as
    // `target` too and emits true; one on a heading bubbles up with the heading as `target` and
    // emits false.
    if (target instanceof Element) this.menuClicked.emit(target === currentTarget);
  }
}
