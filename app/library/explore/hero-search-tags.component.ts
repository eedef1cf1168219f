/*
 * Lists ready-made searches as links to the module results, each carrying its search in the query
 * parameters. The fixed list is built and its labels translated once, when the module loads. The
 * component puts one more entry in front when the store's account flag is set.
 */
import { Component, computed } from "@angular/core";
import { type Params, RouterLink } from "@angular/router";
import { SearchType } from "@app/bookmarks/search/search.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";
import { ScrollableListComponent, ScrollableListItemDirective } from "./scrollable-list.component";

export interface HeroSearchTag {
  icon: string;
  /**
   * Both the link's text and the template's track key, so it must be unique within the list.
   */
  tag: string;
  /**
   * Passed to the router unchanged: "Back Pain" searches for that text in the category "all".
   */
  params: Params;
}

/** The label is translated and the query is not, so that a tag finds the same models in every language. */
export const heroSearchTags: HeroSearchTag[] = [
  ["Heart Disease", $localize`Heart Disease`],
  ["Eye Health", $localize`Eye Health`],
  ["Cancer Treatment", $localize`Cancer Treatment`],
  ["Pregnancy", $localize`Pregnancy`],
  ["Back Pain", $localize`Back Pain`],
  ["Allergies", $localize`Allergies`],
  ["Heart Blood Flow", $localize`Heart Blood Flow`],
  ["Nursing Procedures", $localize`Nursing Procedures`],
  ["Muscles", $localize`Muscles`],
  ["Physical Therapy", $localize`Physical Therapy`],
].map(([query, tag]) => ({ icon: "search", tag, params: { categoryId: "all", query, type: SearchType.Category } }));

/**
 * Has no `query`, so the category alone makes the selection.
 */
export const tovrelHeroTag: HeroSearchTag = {
  icon: "search",
  tag: "Tovrel",
  params: { categoryId: "tovrel", type: SearchType.Category },
};

/** Ready-made searches under the hero's search field. */
@Component({
  selector: "app-hero-search-tags",
  imports: [IconComponent, RouterLink, ScrollableListComponent, ScrollableListItemDirective],
  template: `
    <app-scrollable-list class="min-[960px]:[--list-justify:safe_center]" ghost fade theme="dark">
      @for (entry of tags(); track entry.tag) {
        <a
          class="flex h-9 shrink-0 items-center gap-2 rounded-full border border-white/20 bg-gray-950/50 px-4 backdrop-blur-sm transition-colors duration-100 hover:bg-white/20"
          app-scrollable-list-item
          routerLink="/results/modules"
          [queryParams]="entry.params"
          [class.min-[960px]:hidden]="$index >= 5"
        >
          <span class="text-xs text-blue-200 max-[960px]:hidden"><app-icon [icon]="entry.icon" /></span>
          {{ entry.tag }}
        </a>
      }
    </app-scrollable-list>
  `,
  host: { class: "block" },
})
export class HeroSearchTagsComponent {
  private readonly isTovrelAccount = select(OrganizationsState.isTovrelAccount);
  /**
   * Wide screens hide entries from index 5 on. With the flag set, the extra entry and the first
   * four fixed ones remain there; without it, the first five fixed ones do.
   */
  protected readonly tags = computed(() => [...(this.isTovrelAccount() ? [tovrelHeroTag] : []), ...heroSearchTags]);
}
