/*
 * Keeps the timeline editor's zoom, time format, selection, overlapping clips and clipboard in one
 * NGXS state. Handlers answer actions by patching in new values, and static selectors hand these
 * out. The id sets are replaced and never changed in place, because a selector's readers notice a
 * change by its new reference. The format alone is also written to local storage, from where it is
 * restored at the start.
 */
import { Injectable, inject } from "@angular/core";
import { Action, type NgxsOnInit, Selector, State, type StateContext } from "@ngxs/store";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import * as actions from "./studio-timeline.actions";
import type { TimelineFormat, TimelineMap } from "./timeline-map";

export interface StudioTimelineStateModel {
  /** Zoom factor of the editor. */
  scale: number;
  /**
   * Restored from local storage, whereas the other fields begin with their defaults.
   */
  format: TimelineFormat;
  /** In the order in which the clips were selected. */
  selectedTimelineMapIds: ReadonlySet<string>;
  /**
   * Set as a whole by an action; nothing in this state works it out from the clips.
   */
  overlappingTimelineMapIds: ReadonlySet<string>;
  /** The clip clipboard; it survives changes of chapter. */
  copiedTimelineMaps: TimelineMap[];
}

type Context = StateContext<StudioTimelineStateModel>;

/** View settings and working sets of the timeline editor. The clips themselves live in the chapters. */
@State<StudioTimelineStateModel>({
  name: "studioTimeline",
  defaults: {
    scale: 1,
    format: "frames",
    selectedTimelineMapIds: new Set(),
    overlappingTimelineMapIds: new Set(),
    copiedTimelineMaps: [],
  },
})
@Injectable()
export class StudioTimelineState implements NgxsOnInit {
  private readonly storageService = inject(StorageService);

  @Selector()
  static getScale({ scale }: StudioTimelineStateModel): number {
    return scale;
  }

  @Selector()
  static getFormat({ format }: StudioTimelineStateModel): TimelineFormat {
    return format;
  }

  @Selector()
  static getSelectedTimelineMapIds(state: StudioTimelineStateModel): ReadonlySet<string> {
    return state.selectedTimelineMapIds;
  }

  @Selector()
  static getOverlappingTimelineMapIds(state: StudioTimelineStateModel): ReadonlySet<string> {
    return state.overlappingTimelineMapIds;
  }

  @Selector()
  static getCopiedTimelineMaps(state: StudioTimelineStateModel): TimelineMap[] {
    return state.copiedTimelineMaps;
  }

  ngxsOnInit({ patchState }: Context): void {
    const format = this.storageService.getLocalItem(LocalStorageKey.TimelineFormat);
    // The stored value may be missing or unknown, so only the two valid formats are taken over and
    // the default "frames" stays otherwise. Patching directly avoids writing the same value back
    // to the storage.
    if (format === "frames" || format === "seconds") patchState({ format });
  }

  @Action(actions.SetScale)
  setScale({ patchState }: Context, { scale }: actions.SetScale): void {
    patchState({ scale });
  }

  @Action(actions.SetFormat)
  setTimelineFormat({ patchState }: Context, { format }: actions.SetFormat): void {
    patchState({ format });
    // Lets ngxsOnInit find the choice at the next start.
    this.storageService.setLocalItem(LocalStorageKey.TimelineFormat, format);
  }

  @Action(actions.SetSelectedTimelineMapIds)
  setSelectedTimelineMapIds({ patchState }: Context, action: actions.SetSelectedTimelineMapIds): void {
    // Building a set drops repeated ids and detaches the state from the action's array.
    patchState({ selectedTimelineMapIds: new Set(action.selectedTimelineMapIds) });
  }

  @Action(actions.AddToSelectedTimelineMapIds)
  addSelectedTimelineMapId({ getState, patchState }: Context, action: actions.AddToSelectedTimelineMapIds): void {
    // The present ids come first, and a set keeps the first place of a repeated id: "a", "b" plus
    // "b", "c" gives "a", "b", "c". Adding a selected clip again therefore does not move it to the
    // end.
    const ids = [...getState().selectedTimelineMapIds, ...action.selectedTimelineMapIds];
    patchState({ selectedTimelineMapIds: new Set(ids) });
  }

  @Action(actions.RemoveFromSelectedTimelineMapIds)
  removeSelectedTimelineMapId(
    { getState, patchState }: Context,
    action: actions.RemoveFromSelectedTimelineMapIds,
  ): void {
    // The remaining ids keep their order: "a", "b", "c" without "b" gives "a", "c". Ids that are
    // not selected are ignored.
    const ids = [...getState().selectedTimelineMapIds].filter((id) => !action.selectedTimelineMapIds.includes(id));
    patchState({ selectedTimelineMapIds: new Set(ids) });
  }

  @Action(actions.SetOverlappingTimelineMapIds)
  setOverlappingTimelineMapIds({ patchState }: Context, action: actions.SetOverlappingTimelineMapIds): void {
    patchState({ overlappingTimelineMapIds: new Set(action.overlappingTimelineMapIds) });
  }

  @Action(actions.SetCopiedTimelineMaps)
  setCopiedTimelineMaps({ patchState }: Context, { copiedTimelineMaps }: actions.SetCopiedTimelineMaps): void {
    // Replaces the former clipboard instead of adding to it. Unlike the ids above, the list is not
    // copied here, so the clips stay shared with the sender.
    patchState({ copiedTimelineMaps });
  }
}
