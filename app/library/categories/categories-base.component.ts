/*
 * Gives category lists their data and their selection. Groups and selection are derived from the
 * store, and a click only emits the id. The highlight therefore moves when the search config in
 * the store changes, not at the click itself.
 */
import { Directive, computed, inject, linkedSignal, output } from "@angular/core";
import { OrganizationsState } from "@app/teams/organizations.state";
import { AuthState } from "@app/auth/auth.state";
import { Store } from "@ngxs/store";
import { getGroupedCategories } from "@app/bookmarks/search/category-tree";
import { GalleryState } from "../state/gallery.state";
import { SearchType } from "@app/bookmarks/search/search.records";

/** Base of the category lists: the groups in the user's language, and the selected category. */
@Directive()
export abstract class CategoriesBaseComponent {
  readonly categorySelected = output<string>();

  protected readonly store = inject(Store);
  private readonly language = this.store.selectSignal(AuthState.getUserLanguage);
  private readonly isPartnerAccount = this.store.selectSignal(OrganizationsState.isTovrelAccount);
  private readonly searchConfig = this.store.selectSignal(GalleryState.getSearchConfig);

  /**
   * Computed anew when the language or the account type changes, and `allCategories` follows.
   */
  readonly groupedCategories = computed(() =>
    getGroupedCategories(this.language(), this.isPartnerAccount() ? ["tovrel"] : []),
  );
  readonly allCategories = computed(() => Object.values(this.groupedCategories()).flat());
  /** Stays while something else than a category is searched. */
  readonly categoryId = linkedSignal<string | undefined, string | undefined>({
    // Community searches carry a `categoryId` as well, so they select an entry in the same way.
    source: () => {
      const config = this.searchConfig();
      const isCategory = config?.type === SearchType.Category || config?.type === SearchType.Community;
      return isCategory ? config.categoryId : undefined;
    },
    // After "cardiology", a private search makes the source undefined and the previous value
    // "cardiology" is kept. Before the first category there is no previous value, so nothing is
    // selected.
    computation: (categoryId, previous) => categoryId ?? previous?.value,
  });

  isSelected(id: string): boolean {
    return id === this.categoryId();
  }

  handleSelectCategory(id: string): void {
    this.categorySelected.emit(id);
  }
}
