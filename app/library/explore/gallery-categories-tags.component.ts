import { Component } from "@angular/core";
import { RouterLink } from "@angular/router";
import { CategoriesBaseComponent } from "../categories/categories-base.component";
import { CategoryImageComponent } from "../categories/category-image.component";
import { ScrollableListComponent, ScrollableListItemDirective } from "./scrollable-list.component";

/** The categories as a strip of links, for screens without the header's explore menu. */
@Component({
  selector: "app-gallery-categories-tags",
  imports: [CategoryImageComponent, RouterLink, ScrollableListComponent, ScrollableListItemDirective],
  template: `
    <app-scrollable-list class="[--list-inset:12px_16px]" size="large" theme="dark">
      @for (category of allCategories(); track category.id) {
        @if (category.id !== "all") {
          <a
            class="flex h-11 shrink-0 items-center gap-2 rounded-lg border border-line bg-white px-3.5 font-medium hover:bg-gray-100"
            app-scrollable-list-item
            routerLink="/results/modules"
            [queryParams]="{ categoryId: category.id, type: category.type }"
          >
            @if (category.icon) {
              <span class="size-5">
                <app-category-image [category]="category.id" [color]="isSelected(category.id) ? 'color' : 'mono'" />
              </span>
            }
            {{ category.title }}
          </a>
        }
      }
    </app-scrollable-list>
  `,
  host: { class: "block border-b border-line bg-gray-50" },
})
export class GalleryCategoriesTagsComponent extends CategoriesBaseComponent {}
