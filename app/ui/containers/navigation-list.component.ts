import { Component, booleanAttribute, input } from "@angular/core";

/** The column that holds the entries of a navigation list. */
@Component({
  selector: "app-navigation-list-container",
  template: `<ng-content />`,
  host: { class: "flex flex-col py-2" },
})
export class NavigationListContainerComponent {}

/** One entry: an attribute of a link or a button. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "[app-navigation-list-item]",
  template: `
    <span
      class="mx-2 flex items-center gap-3 rounded-md px-3 py-2 text-sm transition-colors duration-100 group-focus-visible:outline-2 group-focus-visible:-outline-offset-2 group-focus-visible:outline-(--focus)"
      [class.min-h-12]="!dense()"
      [class.min-h-9]="dense()"
      [class]="selected() ? 'bg-surface-sunken font-semibold' : 'group-hover:bg-surface-sunken'"
    >
      <ng-content />
    </span>
  `,
  host: { class: "group block w-full cursor-pointer border-0 bg-transparent p-0 text-start outline-0" },
})
export class NavigationListItemComponent {
  readonly selected = input(false, { transform: booleanAttribute });
  /** Lower entries, for long lists. */
  readonly dense = input(false, { transform: booleanAttribute });
}
