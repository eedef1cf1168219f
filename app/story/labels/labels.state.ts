/*
 * Holds the labels of the open story with the settings for drawing them, and changes them in
 * answer to dispatched actions. Undoable edits of the list run through one helper, which writes
 * the new list and, on request, sends the difference to the undo history; PatchLabels applies such
 * differences without recording them again. Ids may repeat across chapters, so a handler for a
 * single label first settles on one record by id and chapter, then compares by reference. Markers
 * are keyed by id alone and go after the state has changed, which is why removing handlers return
 * promises.
 */
import { Injectable, inject } from "@angular/core";
import { idWithPrefix } from "@app/core/util/ids";
import { injectLazy } from "@app/core/util/lazy-service";
import { Action, Selector, State, type StateContext, Store, createSelector } from "@ngxs/store";
import {
  CONTEXT_LABEL_ID,
  type ContextLabelSwitches,
  type Label,
  LabelCollapsedMode,
  type LabelsDraggable,
  type LabelsStateModel,
  PinType,
  SequentialType,
} from "./label";
import * as actions from "./labels.actions";
import { applyListPatches, copyRecord, recordListChange } from "@app/core/undo/state-patch";
import { LABELS } from "../state-tokens";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import { UndoActions } from "@app/core/undo/undo.actions";

type Context = StateContext<LabelsStateModel>;

const ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";

/**
 * The old list has to be read before the patch, since the undo record is the difference between
 * the two. Without the record flag the change cannot be undone on its own.
 */
function setLabels(context: Context, labels: Label[], record: boolean): void {
  const before = context.getState().labels;
  context.patchState({ labels });
  if (!record) return;
  const change = recordListChange("labels", before, labels);
  context.dispatch(new UndoActions.SavePatches([{ patchAction: actions.PatchLabels, ...change }]));
}

/**
 * Labels that do not match keep their place and their reference; matching ones are replaced by
 * changed copies, not written to.
 */
function changeLabels(
  context: Context,
  isChanged: (label: Label) => boolean,
  change: Partial<Label>,
  record: boolean,
): void {
  const { labels } = context.getState();
  setLabels(
    context,
    labels.map((label) => (isChanged(label) ? copyRecord(label, change) : label)),
    record,
  );
}

/** An embedding page may give labels of several chapters the same id; the one in the given chapter goes first. */
export function findLabel(labels: readonly Label[], id?: string, inChapter?: string | null): Label | undefined {
  const found = labels.filter((label) => label.id === id);
  // If the given chapter has no such label, the first namesake is taken. With "a" in chapters 1
  // and 2, asking in chapter 2 gives the second, and asking in chapter 3 gives the first.
  return found.find(({ chapterId }) => chapterId === inChapter) ?? found[0];
}

/**
 * Compares by chapter and id instead of by reference, so older copies of a record still match.
 * Writing the pair as JSON keeps its parts apart: "1" with "23" and "12" with "3" would both join
 * to "123".
 */
function isOneOf(labels: readonly Label[]): (label: Label) => boolean {
  const getKey = ({ chapterId, id }: Label) => JSON.stringify([chapterId, id]);
  const keys = new Set(labels.map(getKey));
  return (label) => keys.has(getKey(label));
}

/** The labels of all chapters of the open story, and how labels are drawn. */
@State<LabelsStateModel>({
  name: LABELS,
  defaults: {
    labels: [],
    labelsCollapsed: false,
    labelsCollapsedMode: LabelCollapsedMode.None,
    labelScale: 1,
    draggable: { pin: true, tag: true },
    enableContextLabel: { enable: true, enableInfo: true, enableActions: true, enableAudio: true },
  },
})
@Injectable()
export class LabelsState {
  private readonly store = inject(Store);
  /**
   * The dynamic import keeps the marker service out of this module's static imports, so its users
   * have to await it.
   */
  private readonly markers = injectLazy(async () => (await import("@app/engine/scene/marker.service")).MarkerService);

  @Selector()
  static getLabels({ labels }: LabelsStateModel): Label[] {
    return labels;
  }

  @Selector()
  static getLabelsCollapsed({ labelsCollapsed }: LabelsStateModel): boolean {
    return labelsCollapsed;
  }

  @Selector()
  static getLabelsCollapsedMode({ labelsCollapsedMode }: LabelsStateModel): LabelCollapsedMode {
    return labelsCollapsedMode;
  }

  @Selector()
  static getSelectedLabelId({ selectedLabel }: LabelsStateModel): string | undefined {
    return selectedLabel;
  }

  /**
   * The state stores just the id. The record is looked up here, with the selected chapter going
   * first, so the result follows later edits of the label.
   */
  @Selector([LabelsState.getLabels, LabelsState.getSelectedLabelId, StoryChaptersSelectors.getSelectedChapterId])
  static getSelectedLabel(labels: Label[], selectedId?: string, chapterId?: string | null): Label | undefined {
    return findLabel(labels, selectedId, chapterId);
  }

  @Selector()
  static getContextLabel({ contextLabel }: LabelsStateModel): Label | undefined {
    return contextLabel;
  }

  /**
   * Keeps the order of the full list, on which the letters and numbers of sequential pins depend.
   */
  @Selector([LabelsState.getLabels, StoryChaptersSelectors.getSelectedChapterId])
  static getChapterLabels(labels: Label[] | undefined, selectedChapterId: string | null): Label[] {
    return (labels ?? []).filter(({ chapterId }) => chapterId === selectedChapterId);
  }

  /**
   * Each call creates a new selector with its own memory, so a caller profits from that only by
   * keeping the selector it got.
   */
  static getChapterSequentialLabels(type: SequentialType) {
    return createSelector([LabelsState.getChapterLabels], (labels: Label[]) =>
      labels.filter(({ pinType, sequentialType }) => pinType === PinType.Sequential && sequentialType === type),
    );
  }

  /** What a sequential pin shows: a letter, a number, or nothing beyond "Z". */
  static getLabelSequence(label: Label) {
    // The kind of pin is taken from the record passed in and only the position from the state, so
    // a label whose kind has changed needs a new selector.
    return createSelector(
      [LabelsState.getChapterSequentialLabels(label.sequentialType)],
      (labels: Label[]): string | number | undefined => {
        if (label.pinType !== PinType.Sequential) return undefined;
        const index = labels.findIndex(({ id }) => id === label.id);
        // The third label has index 2 and shows "C" or 3. Index 26 is past the alphabet and gives
        // the empty text.
        return label.sequentialType === SequentialType.Alphabetical ? (ALPHABET[index] ?? "") : index + 1;
      },
    );
  }

  @Selector()
  static getEnableContextLabel({ enableContextLabel }: LabelsStateModel): boolean {
    return enableContextLabel.enable;
  }

  @Selector()
  static getEnableContextLabelInfo({ enableContextLabel }: LabelsStateModel): boolean {
    return enableContextLabel.enableInfo;
  }

  @Selector()
  static getEnableContextLabelActions({ enableContextLabel }: LabelsStateModel): boolean {
    return enableContextLabel.enableActions;
  }

  @Selector()
  static getEnableContextLabelAudio({ enableContextLabel }: LabelsStateModel): boolean {
    return enableContextLabel.enableAudio;
  }

  @Selector()
  static getLabelsDraggable({ draggable }: LabelsStateModel): LabelsDraggable {
    return draggable;
  }

  @Selector()
  static getLabelScale({ labelScale }: LabelsStateModel): number {
    return labelScale;
  }

  /**
   * Must not record anything, or undoing a step would itself add a step to the history.
   */
  @Action(actions.PatchLabels)
  patchLabels({ getState, patchState }: Context, { patches }: actions.PatchLabels): void {
    patchState({ labels: applyListPatches(getState().labels, patches) });
  }

  @Action(actions.SetLabelOffset)
  setLabelOffset(context: Context, { labelId, offset }: actions.SetLabelOffset): void {
    changeLabels(context, this.isCurrent(context, labelId), { offset }, true);
  }

  /**
   * Replaces the whole list without an undo record and leaves the markers alone.
   */
  @Action(actions.SetLabels)
  setLabels({ patchState }: Context, { labels }: actions.SetLabels): void {
    patchState({ labels });
  }

  @Action(actions.SetLabel)
  setLabel(context: Context, { label, record }: actions.SetLabel): void {
    const { labels } = context.getState();
    // Goes by the chapter in the new record, not by the shown one. A record that has just been
    // given another chapter still finds its old self through the fallback, unless that chapter has
    // a namesake. If nothing matches, the list keeps its content.
    const changed = findLabel(labels, label.id, label.chapterId);
    setLabels(
      context,
      labels.map((held) => (held === changed ? label : held)),
      record,
    );
  }

  @Action(actions.SetLabelStates)
  setLabelStates(context: Context, { id, states }: actions.SetLabelStates): void {
    changeLabels(context, this.isCurrent(context, id), { states }, true);
  }

  @Action(actions.SetLabelScale)
  setLabelScale({ patchState }: Context, { scale }: actions.SetLabelScale): void {
    patchState({ labelScale: scale });
  }

  /**
   * Only a label without an id gets a new one; a given id is not checked for duplicates. Added at
   * the end, the label becomes the last of its chapter.
   */
  @Action(actions.AddLabel)
  addLabel(context: Context, { label, record }: actions.AddLabel): void {
    const added = copyRecord(label, { id: label.id || idWithPrefix("label") });
    setLabels(context, [...context.getState().labels, added], record);
  }

  /**
   * The fixed id means there is one context label at a time, and its marker can be deleted without
   * knowing the label. It stays outside the list and the undo history.
   */
  @Action(actions.SetContextLabel)
  setContextLabel({ patchState }: Context, { label }: actions.SetContextLabel): void {
    patchState({ contextLabel: copyRecord(label, { id: CONTEXT_LABEL_ID }) });
  }

  @Action(actions.RemoveLabel)
  removeLabel(context: Context, { label }: actions.RemoveLabel): Promise<void> {
    const removed = findLabel(context.getState().labels, label.id, label.chapterId);
    return this.removeLabels(context, (held) => held === removed, true);
  }

  @Action(actions.RemoveContextLabel)
  removeContextLabel({ patchState }: Context): Promise<void> {
    patchState({ contextLabel: undefined });
    return this.deleteMarkers([CONTEXT_LABEL_ID]);
  }

  @Action(actions.RemoveAllChapterLabels)
  removeAllChapterLabels(context: Context, { chapter, record }: actions.RemoveAllChapterLabels): Promise<void> {
    return this.removeLabels(context, ({ chapterId }) => chapterId === chapter.id, record);
  }

  @Action(actions.SelectLabel)
  selectLabel({ patchState }: Context, { label }: actions.SelectLabel): void {
    patchState({ selectedLabel: label?.id });
  }

  @Action(actions.StoryLabelsReset)
  reset({ getState, patchState }: Context): Promise<void> {
    // The ids have to be read before the list is emptied, or no marker would be found to delete.
    const ids = getState().labels.map(({ id }) => id);
    patchState({ labels: [], contextLabel: undefined, selectedLabel: undefined });
    return this.deleteMarkers([CONTEXT_LABEL_ID, ...ids]);
  }

  /**
   * One call changes all the given labels and makes a single undo step.
   */
  @Action(actions.Convert)
  convert(context: Context, { labels, fields }: actions.Convert): void {
    changeLabels(context, isOneOf(labels), fields, true);
  }

  @Action(actions.EnableContextLabel)
  enableContextLabel({ patchState }: Context, action: actions.EnableContextLabel): void {
    const { enable, enableInfo, enableActions, enableAudio } = action;
    const switches: ContextLabelSwitches = { enable, enableInfo, enableActions, enableAudio };
    patchState({ enableContextLabel: switches });
  }

  /**
   * Visibility is not recorded, so undo does not bring it back.
   */
  @Action(actions.SetLabelsShown)
  setLabelsShown(context: Context, { labels, shown }: actions.SetLabelsShown): void {
    changeLabels(context, isOneOf(labels), { shown }, false);
  }

  @Action(actions.SetAllLabelsShown)
  setAllLabelsShown({ getState, dispatch }: Context, { show }: actions.SetAllLabelsShown) {
    return dispatch(new actions.SetLabelsShown(getState().labels, show));
  }

  @Action(actions.SetLabelsCollapsed)
  setLabelsCollapsed({ patchState }: Context, { collapsed, collapsedMode }: actions.SetLabelsCollapsed): void {
    patchState({ labelsCollapsed: collapsed, labelsCollapsedMode: collapsedMode });
  }

  @Action(actions.SetDraggable)
  setDraggable({ patchState }: Context, { draggable }: actions.SetDraggable): void {
    patchState({ draggable: { ...draggable } });
  }

  /**
   * The record is picked from the current list and then compared by reference. That works because
   * changeLabels reads the same list right afterwards, with no change in between.
   */
  private isCurrent({ getState }: Context, id: string): (label: Label) => boolean {
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    const current = findLabel(getState().labels, id, chapterId);
    return (label) => label === current;
  }

  private removeLabels(context: Context, isRemoved: (label: Label) => boolean, record: boolean): Promise<void> {
    const { labels } = context.getState();
    const kept = labels.filter((label) => !isRemoved(label));
    setLabels(context, kept, record);
    // A label of the shown chapter may have the same id.
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    // Suppose label-1 exists in the shown chapter and in another one. Removing the other must
    // leave the marker, because both share its id and the shown label still uses it.
    const shown = new Set(kept.filter((label) => label.chapterId === chapterId).map(({ id }) => id));
    return this.deleteMarkers(labels.filter((label) => isRemoved(label) && !shown.has(label.id)).map(({ id }) => id));
  }

  private async deleteMarkers(ids: readonly string[]): Promise<void> {
    // With nothing to delete, the marker service is not even requested.
    if (!ids.length) return;
    const markers = await this.markers();
    for (const id of ids) markers.deleteMarker(id);
  }
}
