/*
 * Picks the page first by the shape of the id and, only for an id that passes both checks, by the
 * story in the store at the time of the call. A story that loads later doesn't change a target
 * already returned.
 */
import { Injectable, inject } from "@angular/core";
import { ExploreService } from "@app/bookmarks/search/explore.service";
import { SearchType } from "@app/bookmarks/search/search.records";
import { StoryState } from "@app/story/open/story.state";
import { Store } from "@ngxs/store";

/** Finds the URL of the viewer's Back button when the user didn't come from the library. */
@Injectable({ providedIn: "root" })
export class BackTargetService {
  private readonly store = inject(Store);
  private readonly exploreService = inject(ExploreService);

  getTarget(id: string | null): string {
    if (!id) return "/explore";
    // "3D7" has no slash and "client/acme/heart" begins with client, so both end here;
    // "production/maleAdult/heart" goes on.
    if (!id.includes("/") || id.startsWith("client")) return "/results/bookmarks";
    const story = this.store.selectSnapshot(StoryState.getStory);
    const categoryId = story && this.exploreService.getStoryCategory(story);
    if (!categoryId) return "/results/modules";
    return `/results/modules?categoryId=${encodeURIComponent(categoryId)}&type=${SearchType.Category}`;
  }
}
