/*
 * Lays out one page of results as a responsive grid, or as a single column when the gallery state
 * asks for rows. The parent hands in the page, the checked ids and the action mode, while the view
 * mode comes straight from the store. A card's selection and checkbox changes go back up as
 * outputs, so the parent decides what to store.
 */
import { Component, computed, input, output } from "@angular/core";
import { GalleryViewMode } from "@app/bookmarks/search/search.records";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import type { Bookmark } from "@app/story/open/bookmark";
import { select } from "@ngxs/store";
import type { GalleryResults } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { GalleryCardComponent } from "./gallery-card.component";

/**
 * The card's own event carries only the new boolean, so the template adds the item's id before it
 * passes the change on.
 */
export interface CheckChange {
  id: string;
  checked: boolean;
}

/** The grid, or the list, of one page of results. */
@Component({
  selector: "app-gallery-cards",
  imports: [GalleryCardComponent],
  template: `
    <ul class="gallery-cards" [class.gallery-cards--list]="viewMode() === rows">
      @for (item of results().items; track item.id) {
        <li [attr.data-id]="item.id">
          <app-gallery-card
            [bookmark]="item"
            [viewMode]="viewMode()"
            [actionMode]="actionMode()"
            [actionsEnabled]="actionsEnabled()"
            [checked]="checkedIds().has(item.id)"
            (selectBookmark)="selectBookmark.emit($event)"
            (checkChange)="checkChanged.emit({ id: item.id, checked: $event })"
          />
        </li>
      }
    </ul>
  `,
  styles: `
    .gallery-cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(220px, 1fr));
      gap: 20px;
    }

    @media (width <= 498px) {
      .gallery-cards {
        gap: 24px;
      }
    }

    .gallery-cards--list {
      grid-template-columns: minmax(0, 1fr);
      gap: 0;
      margin-inline: -10px;
    }
  `,
  host: { class: "block" },
})
export class GalleryCardsComponent {
  readonly results = input.required<GalleryResults>();
  readonly checkedResults = input<readonly string[]>([]);
  readonly actionMode = input(GalleryActionMode.Explore);
  readonly actionsEnabled = input(true);
  readonly selectBookmark = output<Bookmark>();
  readonly checkChanged = output<CheckChange>();

  /**
   * The template can reach only members of the class, not the imported enum.
   */
  protected readonly rows = GalleryViewMode.Row;
  protected readonly viewMode = select(GalleryState.getViewMode);
  /**
   * A set spares each card a scan of the array. With ["a", "c"] checked, the card "a" gets true
   * and "b" false.
   */
  protected readonly checkedIds = computed(() => new Set(this.checkedResults()));
}
