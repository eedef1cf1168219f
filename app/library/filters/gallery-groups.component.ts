/*
 * Draws a row of toggle buttons for the tags of the bound category, led by an empty tag that shows
 * as "All". The selected tag is not held here: it is read from the gallery state under the
 * category's title, and a click dispatches a new map, so the highlight moves once the state has
 * changed. Without a category nothing is drawn.
 */
import { Component, computed, inject, input } from "@angular/core";
import type { TagCategory } from "@app/bookmarks/search/search.records";
import { Store, select } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { HumanizePipe } from "./humanize.pipe";
import { tagLabels } from "./tag-labels";

/** Tabs that narrow a category to one tag of its group. */
@Component({
  selector: "app-gallery-groups",
  imports: [HumanizePipe],
  template: `
    @if (tagCategory(); as group) {
      <div class="flex max-h-12 overflow-x-auto shadow-[inset_0_-1px_var(--line)] [scrollbar-width:none]">
        @for (tag of ["", ...group.tags]; track tag) {
          <button
            type="button"
            class="h-11 shrink-0 border-b-2 px-4 font-medium -outline-offset-2"
            [class]="
              tag === activeTag() ? 'border-blue-600 text-ink' : 'border-transparent text-ink-muted hover:text-ink'
            "
            [attr.aria-pressed]="tag === activeTag()"
            (click)="selectFilter(tag)"
          >
            @if (tag) {
              {{ labels[tag] ?? (tag | humanize) }}
            } @else {
              <ng-container i18n>All</ng-container>
            }
          </button>
        }
      </div>
    }
  `,
  host: { class: "block empty:hidden", "data-test": "galleryGroups" },
})
export class GalleryGroupsComponent {
  readonly tagCategory = input<TagCategory>();

  private readonly store = inject(Store);
  private readonly activeTags = select(GalleryState.getActiveTags);

  protected readonly labels = tagLabels;
  /**
   * A missing category or a title without an entry gives "", so "All" shows as pressed.
   */
  protected readonly activeTag = computed(() => this.activeTags()[this.tagCategory()?.title ?? ""] ?? "");

  /** The empty tag stands for "All". */
  selectFilter(tag: string): void {
    // The spread keeps the tags chosen for other titles. The assertion holds for clicks, as the
    // buttons exist only while a category is bound.
    this.store.dispatch(new GalleryActions.SetActiveTags({ ...this.activeTags(), [this.tagCategory()!.title]: tag }));
  }
}
