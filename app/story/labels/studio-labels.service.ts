/*
 * Turns what an editor does with labels into store actions and reads back what its controls show.
 * Labels handed in are not written to: an edit goes onto a copy, which is dispatched, and the new
 * label comes back through the store. A label's flight is held in two forms, the fields flyTo and
 * flyToTarget and the errands of its open state, and part of the code translates between them. The
 * one thing kept here is the subscription that ties selection to the label tool, so initialize and
 * destroy belong together.
 */
import { Injectable, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { type Subscription, filter } from "rxjs";
import { ErrandType, FlyToCameraErrand } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { SetActiveTool } from "@app/engine/engine.actions";
import { Tool } from "@app/core/records/tool";
import { deepCopy } from "@app/core/util/deep-copy";
import {
  FlyToObjectErrand,
  LABEL_ANCHORS,
  type Label,
  type LabelAnchor,
  type LabelAnchorKey,
  type LabelErrand,
  LabelFlyToTarget,
  type LabelState,
  ensureLabelStates,
  getLabelErrand,
} from "./label";
import { Convert, RemoveAllChapterLabels, RemoveLabel, SelectLabel, SetLabel, SetLabels } from "./labels.actions";
import { LabelsState } from "./labels.state";
import { getWireLength } from "./view/label-geometry";
import { copyRecord } from "@app/core/undo/state-patch";
import { StoryChaptersState } from "../chapters/story-chapters.state";

/** What an editor offers of a label's flight. */
export type LabelFlight = Pick<Label, "flyTo" | "flyToTarget">;

/** A copy of the states in which the open one has these errands. */
function withOpenErrands(states: readonly LabelState[] | undefined, errands: LabelErrand[]): LabelState[] {
  // The open state is the one at index 1; the others pass through as they are. The errands replace
  // the whole list, so an empty array takes the flight away.
  return ensureLabelStates(states).map((state, index) => (index === 1 ? copyRecord(state, { errands }) : state));
}

/** What the studio does with labels; each edit is one step for undo. */
@Injectable({ providedIn: "root" })
export class StudioLabelsService {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private subscription?: Subscription;

  /** From now on choosing a label also chooses the label tool. */
  initialize(): void {
    // Drops an earlier subscription, so that calling this twice doesn't dispatch the tool twice
    // for each choice.
    this.destroy();
    // A selection that is already there counts at once, because select emits the current value on
    // subscribing. An empty id is filtered out, so deselecting leaves the active tool alone.
    this.subscription = this.store
      .select(LabelsState.getSelectedLabelId)
      .pipe(filter(Boolean))
      .subscribe(() => this.store.dispatch(new SetActiveTool(Tool.Label)));
  }

  /**
   * Harmless before initialize and when repeated: there is either no subscription or a closed one.
   */
  destroy(): void {
    this.subscription?.unsubscribe();
  }

  /** What a sequential pin shows now. */
  getLabelSequence(label: Label): string | number | undefined {
    // A snapshot, not a signal: whoever shows it has to ask again after a change.
    return this.store.selectSnapshot(LabelsState.getLabelSequence(label));
  }

  selectLabel(label?: Label | null): void {
    this.store.dispatch(new SelectLabel(label));
  }

  /**
   * The changes are laid over a deep copy, so the label passed in, which may be the store's own
   * record, stays untouched. The position and camera edits below go through here too.
   */
  updateLabel(label: Label, changes: Partial<Label>): void {
    this.store.dispatch(new SetLabel(copyRecord(deepCopy(label), changes), true));
  }

  /**
   * Turns the wire to another side and keeps its length: with length 50, a direction of [1, 0]
   * gives the offset [50, 0].
   */
  setLabelPosition(label: Label, anchor: LabelAnchorKey): void {
    const length = getWireLength(label);
    this.updateLabel(label, { offset: LABEL_ANCHORS[anchor].direction.map((side) => side * length) });
  }

  /**
   * The reverse of setLabelPosition. It compares exactly, so an offset dragged to somewhere
   * between the anchors gives undefined, as does a label without an offset.
   */
  findLabelPosition(label: Label): [LabelAnchorKey, LabelAnchor] | undefined {
    const length = getWireLength(label);
    const entries = Object.entries(LABEL_ANCHORS) as [LabelAnchorKey, LabelAnchor][];
    return entries.find(([, { direction }]) => direction.every((side, axis) => side * length === label.offset?.[axis]));
  }

  removeChapterLabels(): void {
    const id = this.store.selectSnapshot(StoryChaptersState.getSelectedChapterId);
    if (id) this.store.dispatch(new RemoveAllChapterLabels({ id }, true));
  }

  removeLabel(label: Label): void {
    this.store.dispatch(new RemoveLabel(label));
  }

  convertLabels(labels: Label[], fields: Partial<Label>): void {
    this.store.dispatch(new Convert(labels, fields));
  }

  /** Moves one of the chapter's labels to another place among them. */
  updateChapterLabelIndex(from: number, to: number): void {
    // Labels outside the chapter have to be sent along, since SetLabels gets the whole list.
    const all = this.store.selectSnapshot(LabelsState.getLabels);
    const moved = [...this.store.selectSnapshot(LabelsState.getChapterLabels)];
    // The inner splice runs first, so `to` counts places in the list without the moved label: [a,
    // b, c] from 0 to 2 becomes [b, c, a].
    moved.splice(to, 0, ...moved.splice(from, 1));
    // Compared by identity: this relies on both selectors handing out the same label records.
    const own = new Set(moved);
    // The chapter's labels go behind all others: with x from elsewhere, [a, x, b, c] ends as [x,
    // b, c, a].
    this.store.dispatch(new SetLabels([...all.filter((label) => !own.has(label)), ...moved]));
  }

  /** The open label flies to where the camera is now. */
  setLabelStateCameraPosition(label: Label): void {
    // The position is written both to the label and into its errand, so that the two agree.
    const cameraPosition = this.cameraService.getCamera();
    const states = withOpenErrands(label.states, [new FlyToCameraErrand(cameraPosition)]);
    this.updateLabel(label, { cameraPosition, states });
  }

  clearLabelStateCameraPosition(label: Label): void {
    this.updateLabel(label, { cameraPosition: null, states: withOpenErrands(label.states, []) });
  }

  /**
   * The errand wins over the fields: a camera errand gives flyTo true and Position, even where
   * label.flyTo is false. The fields count when there is no errand.
   */
  labelStatesToFlyTo(label: Label): LabelFlight {
    const errand = getLabelErrand(label);
    if (!errand) return { flyTo: !!label.flyTo, flyToTarget: this.getLabelFlyToTarget(label) };
    const isCamera = errand.type === ErrandType.flyToCamera;
    return { flyTo: true, flyToTarget: isCamera ? LabelFlyToTarget.Position : LabelFlyToTarget.Object };
  }

  /**
   * The other direction: builds the states that match flyTo and flyToTarget, and leaves storing
   * them to the caller.
   */
  labelFlyToToStates(label: Label): Required<Pick<Label, "states">> {
    const errand = getLabelErrand(label);
    // Without a flight, missing states are not filled in: a label that has none gets an empty
    // list.
    if (!label.flyTo) {
      const states = deepCopy(label.states ?? []);
      return { states: states.map((state, index) => (index === 1 ? copyRecord(state, { errands: [] }) : state)) };
    }
    if (this.getLabelFlyToTarget(label) === LabelFlyToTarget.Object) {
      return { states: withOpenErrands(label.states, [new FlyToObjectErrand(label.objectId)]) };
    }
    // A camera errand is kept but not made up, as no camera position is read here. Without one the
    // list stays empty until setLabelStateCameraPosition fills it.
    return { states: withOpenErrands(label.states, errand?.type === ErrandType.flyToCamera ? [errand] : []) };
  }

  /**
   * The target may be written as an errand type or as a fly-to target; both spellings of the
   * camera give Position. Anything else, undefined included, counts as Object.
   */
  getLabelFlyToTarget({ flyToTarget }: LabelFlight): LabelFlyToTarget {
    const isPosition = flyToTarget === ErrandType.flyToCamera || flyToTarget === LabelFlyToTarget.Position;
    return isPosition ? LabelFlyToTarget.Position : LabelFlyToTarget.Object;
  }
}
