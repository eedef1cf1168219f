/*
 * Lays out projected entries in one of five styles, chosen by a data attribute on the host that
 * the stylesheet matches. The entries are projected from the parent's template, so scoped styles
 * would not reach them; encapsulation is therefore off and the class names apply to the whole
 * page.
 */
import { Component, ViewEncapsulation, booleanAttribute, input } from "@angular/core";

/**
 * "default" and "flat" stack their entries, the first with disc markers; the others wrap in rows.
 * "commafied" and "bulleted" put a separator after every entry but the last, so three entries get
 * two.
 */
export type ListType = "default" | "commafied" | "flat" | "inline" | "bulleted";

/** One entry of a list. */
@Component({
  selector: "app-list-item",
  template: `<ng-content />`,
  host: { class: "app-list-item", role: "listitem" },
})
export class ListItemComponent {}

/** A list of `app-list-item` elements; anything else inside doesn't show. */
@Component({
  selector: "app-list",
  template: `<ng-content select="app-list-item" />`,
  host: { class: "app-list", role: "list", "[attr.data-list-type]": "listType()", "[class.dense]": "dense()" },
  encapsulation: ViewEncapsulation.None,
  styles: `
    .app-list {
      display: flex;
      flex-flow: row wrap;
      align-items: center;
      margin: 0 4px 4px 0;
    }

    .app-list.dense {
      margin: 0;
    }

    .app-list:is([data-list-type="default"], [data-list-type="flat"]) {
      flex-flow: column;
      align-items: stretch;
    }

    .app-list[data-list-type="default"] > .app-list-item {
      display: list-item;
      margin-inline-start: 16px;
      list-style: disc;
    }

    .app-list[data-list-type="commafied"] > .app-list-item:not(:last-child)::after {
      content: ", ";
      margin-inline-end: 4px;
    }

    .app-list[data-list-type="bulleted"] > .app-list-item:not(:last-child)::after {
      content: " \\2022  " / "";
      margin-inline: 4px;
    }

    .app-list[data-list-type="flat"] > .app-list-item:not(:last-child) {
      margin-bottom: 4px;
    }

    .app-list[data-list-type="inline"] > .app-list-item {
      margin: 0 8px 4px 0;
    }
  `,
})
export class ListComponent {
  readonly listType = input<ListType>("default");
  /** Without the list's own outer space. */
  readonly dense = input(false, { transform: booleanAttribute });
}
