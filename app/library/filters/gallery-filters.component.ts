/*
 * Offers tags in groups, with at most one active tag per group. The groups are settled at creation
 * from the platform and the route, while the active and available tags are read from the store. A
 * click dispatches a whole new tag map, and the store's answer redraws the pills. The summary uses
 * the same groups, cut down to those with an active tag.
 */
import { Component, computed, inject, input } from "@angular/core";
import { Router } from "@angular/router";
import type { TagCategory } from "@app/bookmarks/search/search.records";
import {
  downloadedTagCategory,
  levelOfDetailTagCategory,
  permissionsTagCategory,
  tagsTagCategory,
} from "@app/bookmarks/search/tag-categories";
import { environment } from "@app/core/environment/environment";
import { TextUtils } from "@app/core/util/text-utils";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { PillButtonComponent } from "./pill-button.component";
import { tagLabels } from "./tag-labels";

/**
 * Compared exactly, case included, and applied to the general tag group alone.
 */
const UNOFFERED_TAGS = ["Quiz", "tovrel", "read only"];

/** The tag filters: all of them by group, or only the active ones as a summary. */
@Component({
  selector: "app-gallery-filters",
  imports: [IconComponent, PillButtonComponent],
  template: `
    @if (viewMode() === "expanded") {
      <div class="flex gap-x-10 gap-y-4 max-[541px]:flex-col" [class.gallery-filters--multiple]="groups.length > 1">
        @for (group of groups; track group.title) {
          <section>
            <h2 class="mb-2 text-xs font-semibold text-ink-muted">{{ labels[group.title] }}</h2>
            <div class="flex flex-wrap gap-2">
              @for (tag of group.tags; track tag) {
                @let selected = activeTags()[group.title] === tag;
                <button
                  type="button"
                  app-pill-button
                  [selected]="selected"
                  [attr.aria-pressed]="selected"
                  [disabled]="!selected && !availableTags().includes(tag)"
                  (click)="setTag(group.title, selected ? '' : tag)"
                >
                  {{ getLabel(tag) }}
                </button>
              }
            </div>
          </section>
        }
      </div>
    } @else {
      <div class="flex flex-wrap gap-2">
        @for (group of activeGroups(); track group.title) {
          <button type="button" app-pill-button (click)="setTag(group.title, '')">
            {{ getLabel(activeTags()[group.title]) }} <app-icon icon="times" />
          </button>
        }
      </div>
    }
  `,
  host: { class: "block", "data-test": "galleryFilters" },
})
export class GalleryFiltersComponent {
  readonly viewMode = input<"expanded" | "summary">("expanded");

  private readonly store = inject(Store);
  private readonly router = inject(Router);

  protected readonly labels = tagLabels;
  /**
   * Must stay below `router`, which `initFilters` reads through `isMyLibrary`. It runs once, so
   * navigation within the life of this instance doesn't change the groups.
   */
  protected readonly groups = this.initFilters();
  protected readonly activeTags = select(GalleryState.getActiveTags);
  protected readonly availableTags = select(GalleryState.getAvailableTags);
  /**
   * A tag counts only if its group offers it: an active "Quiz" in the general group gives no pill
   * in the summary.
   */
  protected readonly activeGroups = computed(() =>
    this.groups.filter(({ title, tags }) => tags.includes(this.activeTags()[title])),
  );

  /** The empty tag clears the group. */
  setTag(group: string, tag: string): void {
    // Replaces one entry in a copy, so the other groups keep their tags: clearing b in { a: "x",
    // b: "y" } gives { a: "x", b: "" }.
    this.store.dispatch(new GalleryActions.SetActiveTags({ ...this.activeTags(), [group]: tag }));
  }

  isMyLibrary(): boolean {
    // Looks anywhere in the URL, so deeper paths and added query parameters match too.
    return this.router.url.includes("/results/bookmarks");
  }

  protected getLabel(tag: string): string {
    return tagLabels[tag] ?? TextUtils.toTitleCase(tag);
  }

  private initFilters(): TagCategory[] {
    // Filters into a new object, so the shared category keeps its full list of tags.
    const offered = { ...tagsTagCategory, tags: tagsTagCategory.tags.filter((tag) => !UNOFFERED_TAGS.includes(tag)) };
    // The order here is the order on screen. A native app in the user's library shows downloaded
    // and permissions; a build that isn't native shows level of detail and general tags elsewhere.
    return [
      ...(environment.native ? [downloadedTagCategory] : []),
      ...(this.isMyLibrary() ? [permissionsTagCategory] : [levelOfDetailTagCategory, offered]),
    ];
  }
}
