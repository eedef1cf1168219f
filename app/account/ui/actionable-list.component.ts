/*
 * Turns the host's sections into a searched, sorted and selectable list through a chain of
 * signals. The active index picks a section, whose items are sorted and then filtered by the
 * delayed search text into `currentItems`. The selection holds track ids instead of objects, so it
 * survives a reload of the items but not a change of section. Clicks and keys change it through
 * the same methods, and the active section's slug is written to the URL, which also decides the
 * first section.
 */
import { ScrollingModule } from "@angular/cdk/scrolling";
import { Location, NgTemplateOutlet } from "@angular/common";
import {
  Component,
  type TemplateRef,
  computed,
  contentChild,
  contentChildren,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
} from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { type MatMenu, MatMenuTrigger } from "@angular/material/menu";
import type { SortOption } from "@app/bookmarks/search/search.records";
import { sortResults } from "@app/bookmarks/search/sort-options";
import { SortComponent } from "@app/library/search/sort.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { debounceTime } from "rxjs";
import { DividerComponent } from "./divider.component";
import { InputGroupComponent } from "./input-group.component";

/** One tab of the list. */
export interface ActionableListSection<Item> {
  title: string;
  /** The section's name in the URL's `section` parameter. */
  slug?: string;
  items: Item[];
  /** The items were loaded at least once. */
  itemsLoaded: boolean;
  /**
   * Its value must be unique within the section and stay the same across reloads, because the
   * selection is compared by it.
   */
  trackProperty: keyof Item;
  /**
   * Values are searched as text by way of `String`, and null or undefined count as no text.
   */
  searchProperties: (keyof Item)[];
  sort: { label: string; options: SortOption<Item>[]; initial: SortOption<Item> };
  selectable: boolean;
  shown: boolean;
}

/**
 * A snapshot of one item. `selectItem` and `deselectItem` use only its `trackId`, so an older
 * snapshot still works there.
 */
export interface ActionableItemState {
  trackId: unknown;
  selected: boolean;
  hovered: boolean;
}

/**
 * Milliseconds without typing before the list is filtered.
 */
const SEARCH_DELAY = 125;

/**
 * A long list in tabs with search, sort and selection. The host supplies the `#itemTemplate` and, for each section in
 * order, an `#actionsMenu` (for the selection) and a `#listActionsMenu` (for one item).
 */
@Component({
  selector: "app-actionable-list",
  imports: [
    ButtonComponent,
    DividerComponent,
    IconComponent,
    InputDirective,
    InputGroupComponent,
    MatMenuTrigger,
    NgTemplateOutlet,
    ReactiveFormsModule,
    ScrollingModule,
    SortComponent,
  ],
  templateUrl: "./actionable-list.component.html",
  host: { class: "block" },
})
export class ActionableListComponent<Item extends object> {
  /**
   * Needs at least one section, since `activeSection` reads index 0 as the last resort.
   */
  readonly sections = input.required<ActionableListSection<Item>[]>();
  /** CSS height of the scrolling area. */
  readonly heightRule = input.required<string>();

  private readonly location = inject(Location);
  protected readonly itemTemplate = contentChild.required<TemplateRef<{ $implicit: Item }>>("itemTemplate");
  protected readonly actionsMenus = contentChildren<MatMenu>("actionsMenu");
  protected readonly listActionsMenus = contentChildren<MatMenu>("listActionsMenu");
  protected readonly search = new FormControl("", { nonNullable: true });
  private readonly searchText = toSignal(this.search.valueChanges.pipe(debounceTime(SEARCH_DELAY)), {
    initialValue: "",
  });
  private readonly hoveredItem = signal<Item | undefined>(undefined);

  /** Falls back to the first section when the wanted one is hidden, or has loaded and is empty. */
  readonly activeSectionIndex = linkedSignal<ActionableListSection<Item>[], number>({
    source: this.sections,
    // Only the first computation reads the URL; later ones start from the current index. If the
    // URL names section 1, that index holds while its items load, and turns to 0 if none arrive.
    // An unknown name gives -1, which finds no section and also ends at 0.
    computation: (sections, previous) => {
      const index = previous?.value ?? this.initializeSection(sections);
      const section = sections[index];
      return section?.shown && (section.items.length || !section.itemsLoaded) ? index : 0;
    },
  });
  readonly activeSection = computed(() => this.sections()[this.activeSectionIndex()]);
  readonly activeItems = computed(() => this.activeSection().items);
  /**
   * A choice made by the user lasts until the active section's object changes, through another tab
   * or new `sections`; then `initial` applies again.
   */
  readonly sort = linkedSignal(() => this.activeSection().sort.initial);
  /** An item that is gone after a reload no longer counts as selected. */
  readonly selectedItemIds = linkedSignal<{ index: number; items: Item[] }, ReadonlySet<unknown>>({
    source: () => ({ index: this.activeSectionIndex(), items: this.activeItems() }),
    // With 1, 2 and 3 selected, a reload that brings 2, 3 and 4 leaves 2 and 3. Another section
    // index starts with an empty selection.
    computation: ({ index, items }, previous) => {
      if (previous?.source.index !== index || !previous.value.size) return new Set();
      return new Set(items.map((item) => this.trackItems(0, item)).filter((id) => previous.value.has(id)));
    },
  });

  /** Sorted before it is filtered, so that typing never sorts again. */
  private readonly sortedItems = computed(() => this.sortItems(this.activeItems(), this.sort()));
  readonly currentItems = computed(() => this.filterItems(this.sortedItems(), this.searchText()));
  /** In the section's order, including items that the search hides. */
  readonly selectedItems = computed(() => this.activeItems().filter((item) => this.itemSelected(item)));
  /**
   * The sizes are compared first, so a selected item that the search hides makes this false: three
   * selected and two listed are not "all". An empty list with nothing selected gives true.
   */
  readonly allItemsSelected = computed(
    () =>
      this.currentItems().length === this.selectedItemIds().size &&
      this.currentItems().every((item) => this.itemSelected(item)),
  );
  readonly itemStates = computed(() => new Map(this.activeItems().map((item) => [item, this.getItemState(item)])));

  constructor() {
    // Runs for tab clicks and also after a fallback to the first section, so the URL names the
    // section really shown. A section without a slug leaves the URL alone.
    effect(() => {
      const { slug } = this.activeSection();
      if (slug) this.updateSlug(slug);
    });
  }

  /**
   * An arrow function, so that it keeps `this` when it is handed over as a track function.
   */
  readonly trackItems = (_index: number, item: Item): unknown => item[this.activeSection().trackProperty];

  itemSelected(item: Item): boolean {
    return this.selectedItemIds().has(this.trackItems(0, item));
  }

  /** One item's state. Rows call this: `itemStates` visits every item whenever the selection or the hover changes. */
  getItemState(item: Item): ActionableItemState {
    return {
      trackId: this.trackItems(0, item),
      selected: this.itemSelected(item),
      hovered: this.hoveredItem() === item,
    };
  }

  clearSearch(): void {
    // Goes through the same delay as typing, so the full list returns 125 ms later.
    this.search.setValue("");
  }

  selectAllItems(): void {
    // Takes just the items that the search leaves, and replaces the earlier selection, hidden
    // items included.
    this.selectedItemIds.set(new Set(this.currentItems().map((item, index) => this.trackItems(index, item))));
  }

  deselectAllItems(): void {
    this.selectedItemIds.set(new Set());
  }

  selectItem({ trackId }: ActionableItemState, exclusive: boolean): void {
    // Builds a new set, because a signal doesn't notice changes inside the old one. With 1 and 2
    // selected, adding 3 gives only 3 when exclusive, otherwise 1, 2 and 3.
    this.selectedItemIds.update((ids) => new Set(exclusive ? [] : ids).add(trackId));
  }

  deselectItem({ trackId }: ActionableItemState): void {
    this.selectedItemIds.update((ids) => new Set([...ids].filter((id) => id !== trackId)));
  }

  protected handleSectionClick(index: number): void {
    this.activeSectionIndex.set(index);
  }

  protected handleSort(option: SortOption<Item>): void {
    this.sort.set(option);
  }

  /**
   * With 1 and 2 selected, a plain click on 2 leaves only 2, a Shift-click on 2 leaves 1, and a
   * Shift-click on 3 adds it.
   */
  protected handleItemClick({ shiftKey }: Pick<MouseEvent, "shiftKey">, item: Item): void {
    if (!this.activeSection().selectable) return;
    const state = this.getItemState(item);
    if (shiftKey && state.selected) this.deselectItem(state);
    else this.selectItem(state, !shiftKey);
  }

  protected handleItemActionsClick(event: Event, item: Item): void {
    // Keeps the click from bubbling to a surrounding row, where it could count as a click on the
    // item.
    event.stopPropagation();
    this.selectItem(this.getItemState(item), true);
  }

  /** Enter acts as a click, Space as a Shift-click; the arrow keys move between rows. */
  protected handleItemKeydown(event: KeyboardEvent, row: HTMLElement, item: Item): void {
    // Keys pressed in a control inside the row bubble up to here; that control must keep its own
    // Enter and Space.
    if (event.target !== row) return;
    if (event.key === "ArrowDown") (row.nextElementSibling as HTMLElement | null)?.focus();
    else if (event.key === "ArrowUp") (row.previousElementSibling as HTMLElement | null)?.focus();
    else if (event.key === "Enter" || event.key === " ")
      this.handleItemClick({ shiftKey: event.shiftKey || event.key === " " }, item);
    else return;
    // Reached only for the four handled keys, and stops them from scrolling the page, even at the
    // first or last row. Other keys, such as Tab, have returned above.
    event.preventDefault();
  }

  protected handleItemMouseEnter(item: Item): void {
    // Compared by object identity in `getItemState`, so an item replaced by a reload isn't hovered
    // until the pointer enters again.
    this.hoveredItem.set(item);
  }

  protected handleItemMouseLeave(): void {
    this.hoveredItem.set(undefined);
  }

  private filterItems(items: Item[], searchText: string): Item[] {
    const wanted = searchText.toLocaleLowerCase();
    // Returning the same array means that `currentItems` doesn't change as long as there is no
    // search.
    if (!wanted) return items;
    const { searchProperties } = this.activeSection();
    // One matching property is enough, but the whole text must occur in it: "ann lee" doesn't
    // match "ann" in one property and "lee" in another.
    return items.filter((item) =>
      searchProperties.some((name) =>
        String(item[name] ?? "")
          .toLocaleLowerCase()
          .includes(wanted),
      ),
    );
  }

  private sortItems(items: Item[], { fields, ascending, compareFn }: SortOption<Item>): Item[] {
    return sortResults(items, fields, ascending, compareFn);
  }

  /** The index of the section that the URL names, or -1. */
  private initializeSection(sections: ActionableListSection<Item>[]): number {
    // A missing parameter gives null, which equals no slug, not even an undefined one.
    const wanted = this.readUrl().query.get("section");
    return sections.findIndex(({ slug }) => slug === wanted);
  }

  private updateSlug(slug: string): void {
    const { path, query } = this.readUrl();
    // Avoids a needless write when the URL already names the section, as after opening such a
    // link.
    if (query.get("section") === slug) return;
    query.set("section", slug);
    // Replaces the history entry, so the Back button doesn't step through tabs. Other query
    // parameters and the entry's state are kept.
    this.location.replaceState(path, query.toString(), this.location.getState());
  }

  private readUrl(): { path: string; query: URLSearchParams } {
    // Splits at the first question mark only: "/list?section=a?b" gives "/list" and "section=a?b".
    // Without one, `query` is undefined and the parameters are empty.
    const [path, query] = this.location.path().split(/\?(.*)/s);
    return { path, query: new URLSearchParams(query) };
  }
}
