import { type Signal, computed, inject } from "@angular/core";
import { toObservable, toSignal } from "@angular/core/rxjs-interop";
import { select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { switchMap } from "rxjs";
import { AssetService } from "@app/story/chapters/asset.service";
import { type LightLibrary, getLightLibraryIds } from "@app/story/chapters/light-libraries";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";

/**
 * The light libraries that the open story refers to. The list is empty until all have been asked for, and leaves out
 * one that can't be loaded. Needs an injection context.
 */
export function injectStoryLightLibraries(isNeeded: boolean): {
  ids: Signal<string[]>;
  libraries: Signal<LightLibrary[]>;
} {
  const assetService = inject(AssetService);
  const story = select(StoryState.getStory);
  const chapters = select(StoryChaptersSelectors.getStoryChapters);
  const ids = computed(() => (isNeeded ? getLightLibraryIds(story() ?? {}, chapters()) : []), { equal: deepEqual });
  const load = async (libIds: string[]) => {
    const results = await Promise.allSettled(libIds.map((id) => assetService.loadLightLib(id)));
    return results.flatMap((result) => (result.status === "fulfilled" ? [result.value] : []));
  };
  return { ids, libraries: toSignal(toObservable(ids).pipe(switchMap(load)), { initialValue: [] }) };
}
