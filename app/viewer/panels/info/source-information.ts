import { type Signal, computed, inject } from "@angular/core";
import { ExportType } from "@app/core/environment/environment.types";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import type { Bookmark } from "@app/story/open/bookmark";
import type { SourceInfo } from "@app/story/open/story.records";
import { StoryState } from "@app/story/open/story.state";
import { toSafeUrl } from "@app/core/util/links";
import { Store } from "@ngxs/store";

/** A model's source information, as the viewer shows it. */
export interface SourceInformation {
  info: SourceInfo;
  heading: string;
  /** Set only when the model is audited and its date is known. */
  updated?: { machineDate: string; text: string };
  hasSources: boolean;
  /** Empty unless it is a safe URL. */
  reviewUrl: string;
}

/** A date that can't be read counts as none. */
function readUpdateDate(bookmark?: Pick<Bookmark, "update_date_time" | "create_date_time">): Date | undefined {
  const text = bookmark?.update_date_time ?? bookmark?.create_date_time;
  const date = text ? new Date(text) : undefined;
  return date && !Number.isNaN(date.getTime()) ? date : undefined;
}

export function describeSource(
  info: SourceInfo,
  type?: ExportType,
  bookmark?: Pick<Bookmark, "update_date_time" | "create_date_time">,
): SourceInformation {
  const date = info.audit?.enabled ? readUpdateDate(bookmark) : undefined;
  const updated = date && { machineDate: date.toISOString(), text: date.toLocaleDateString() };
  const isReviewed = !!info.reviewed?.enabled;
  return {
    info,
    heading:
      isReviewed && updated ? $localize`Medically reviewed on ${updated.text}:date:` : $localize`Source Information`,
    updated,
    reviewUrl: toSafeUrl(info.reviewed?.url),
    hasSources: (type === ExportType.Module && isReviewed) || !!info.collaborated?.enabled,
  };
}

/** The open story's source information; undefined when it has none. */
export function injectSourceInformation(): Signal<SourceInformation | undefined> {
  const store = inject(Store);
  const info = store.selectSignal(StoryState.getStorySourceInfo);
  const type = store.selectSignal(StoryState.getStoryType);
  const bookmark = store.selectSignal(BookmarksState.getSelectedBookmark);
  return computed(() => {
    const source = info();
    return source && describeSource(source, type(), bookmark());
  });
}
