/*
 * Reads, creates, changes and removes labels on behalf of the embedding page. Commands that look
 * labels up by id search the current chapter alone, and most of them first wait until the engine
 * shows a chapter. Changes are built as whole label records, dispatched to the store, and answered
 * in the page's own label form. Creating a label or moving it to a canvas point answers a task
 * later, since the answer includes what drawing produces. A request that names no usable label or
 * object is answered with null instead of an error.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { idWithPrefix } from "@app/core/util/ids";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { ToggleLabels } from "@app/engine/engine.actions";
import { SceneService } from "@app/engine/scene/scene.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import type { Label } from "@app/story/labels/label";
import * as actions from "@app/story/labels/labels.actions";
import { getWireLength } from "@app/story/labels/view/label-geometry";
import { LabelsService } from "@app/story/labels/labels.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { copyRecord } from "@app/core/undo/state-patch";
import { type Observable, map, timer } from "rxjs";
import type { ApiLabel } from "../api.records";
import { LabelFormsService } from "../label-forms.service";
import { applyLabelUpdate } from "../label-input";
import { type Fields, readFlag, readList, readNumber, readNumbers, readText, readTriple } from "../params";
import { HIDDEN, type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/** The current chapter's labels. */
@Injectable({ providedIn: "root" })
export class LabelProcedures extends ProcedureFamily {
  private readonly cameraService = inject(CameraService);
  private readonly forms = inject(LabelFormsService);
  private readonly labelsService = inject(LabelsService);
  private readonly rendererService = inject(EngineRendererService);
  private readonly sceneService = inject(SceneService);

  getProcedures(): ProcedureDefinition[] {
    return [
      procedure(Command.LabelsInfo, (ids) =>
        this.afterChapters(() => this.forms.toApiLabels(this.choose(ids) ?? this.read(LabelsState.getChapterLabels))),
      ),
      recordProcedure(Command.LabelsCreate, (fields) => this.afterChapters(() => this.create(fields))),
      recordProcedure(Command.LabelsUpdate, (fields) =>
        this.afterChapters(() => {
          // Looked up after the wait, so the update starts from the label as it is then, not as it
          // was when the page called.
          const label = this.findLabel(fields["labelId"]);
          return label ? this.save(applyLabelUpdate(label, fields)) : null;
        }),
      ),
      recordProcedure(Command.LabelsCanvasUpdate, (fields) => this.afterChapters(() => this.moveToCanvasPoint(fields))),
      procedure(Command.LabelsDestroy, (labelId) =>
        this.afterChapters(() => {
          const label = this.findLabel(labelId);
          // The answer repeats the id as a receipt; null tells the page that the chapter had no
          // such label.
          if (label) this.store.dispatch(new actions.RemoveLabel(label));
          return label ? { labelId } : null;
        }),
      ),
      procedure(Command.LabelsShow, (ids) => this.afterChapters(() => this.setShown(ids, true))),
      procedure(Command.LabelsHide, (ids) =>
        // An empty list is what a page has found nothing to hide with.
        this.afterChapters(() => (Array.isArray(ids) && ids.length === 0) || this.setShown(ids, false)),
      ),
      recordProcedure(Command.LabelsSetEnabled, ({ enable }) => void this.act(new ToggleLabels(readFlag(enable))), {
        ...HIDDEN,
        aliases: [Command.AnnotationsSetEnabled],
      }),
      recordProcedure(Command.LabelsSetScale, (fields) => {
        // An unreadable scale becomes 0 and then fails the test below, so zero, negative and
        // missing values all leave the present scale alone.
        const scale = readNumber(fields["scale"]) ?? 0;
        if (scale > 0) this.store.dispatch(new actions.SetLabelScale(scale));
      }),
      procedure(Command.LabelsSelect, (labelId) => void this.act(new actions.SelectLabel(this.findLabel(labelId)))),
    ];
  }

  private findLabel(labelId: unknown): Label | undefined {
    // The comparison is strict: the number 5 doesn't find the label "5". LabelsSelect passes a
    // failed search on as undefined rather than skipping the action.
    return this.read(LabelsState.getChapterLabels).find(({ id }) => id === labelId);
  }

  /** The labels that a list names; nothing when there is no list, or an empty one. */
  private choose(labelIds: unknown): Label[] | undefined {
    const ids = new Set(readList(labelIds));
    // The result follows the chapter's order, not the list's, and a repeated id counts once.
    // Callers rely on the difference between undefined and an empty array: [] gives undefined,
    // which they take as all labels, while ["unknown"] gives an empty array, which touches none.
    return ids.size ? this.read(LabelsState.getChapterLabels).filter(({ id }) => ids.has(id)) : undefined;
  }

  private setShown(labelIds: unknown, shown: boolean): true {
    const labels = this.choose(labelIds);
    // Without a choice the action covers all labels. Showing with an empty list therefore shows
    // everything; hiding with one is stopped before it gets here.
    return this.act(labels ? new actions.SetLabelsShown(labels, shown) : new actions.SetAllLabelsShown(shown));
  }

  private save(label: Label): ApiLabel {
    // The store gets the whole label, and the answer is made from that same record without waiting
    // for a redraw.
    this.store.dispatch(new actions.SetLabel(label));
    return this.forms.toApiLabel(label);
  }

  private create(fields: Fields): Observable<ApiLabel> | null {
    // An id already in use in this chapter is refused, so that creating can't replace an existing
    // label.
    if (this.findLabel(fields["labelId"])) return null;
    const objectId = readText(fields["objectId"]);
    if (!objectId) console.warn("attempt to create a label with no objectId.");
    const chapterId = this.read(StoryChaptersSelectors.getSelectedChapterId);
    // A label needs an object that is in the scene and a chapter to belong to. The missing
    // objectId was only logged above; the refusal happens here.
    if (!objectId || !chapterId || !this.sceneService.getObjectById(objectId)) return null;
    const pos = readTriple(fields["position"]);
    // These values are the starting point, and the page's fields are applied over them afterwards.
    // An absent or empty labelId gets a generated id. Only a label that was given a position
    // starts out occludable.
    const blank = copyRecord(this.labelsService.makeDefaultStudioLabel(), {
      id: readText(fields["labelId"]) || idWithPrefix("label"),
      chapterId,
      objectId,
      pos,
      renderableIndex: 0,
      occludable: !!pos,
    });
    const label = applyLabelUpdate(blank, fields);
    this.store.dispatch(new actions.AddLabel(label, true));
    return this.describeDrawn(label);
  }

  /** Its marker is made when it is drawn. */
  private describeDrawn(label: Label): Observable<ApiLabel> {
    // timer(0) lets the current task finish before the label is converted. Converting it right
    // after the dispatch would describe it without its marker.
    return timer(0).pipe(map(() => this.forms.toApiLabel(label)));
  }

  private moveToCanvasPoint({ labelId, canvasPosition }: Fields): Observable<ApiLabel> | null {
    const label = this.findLabel(labelId);
    const point = readNumbers(canvasPosition, 2);
    // The scene is picked only when both the label and a pair of numbers were found. A miss, or a
    // hit that names no object, ends in null and leaves the label where it was.
    const hit = label && point && this.rendererService.pick(point[0], point[1]);
    if (!label || !hit?.objectId) return null;
    // The anchor fields are replaced together because they all describe one hit; keeping an old
    // one would mix two surface points. The wire keeps its length but is laid along the first axis
    // of the offset: a wire of length 80 becomes [80, 0].
    const moved = copyRecord(label, {
      objectId: hit.objectId,
      pos: hit.worldPos,
      offset: [getWireLength(label), 0],
      barycentric: hit.barycentric,
      primitiveIndex: hit.triIndex,
      renderableIndex: hit.renderableIndex ?? 0,
      dir: this.cameraService.getDirection(hit),
    });
    this.store.dispatch(new actions.SetLabel(moved));
    return this.describeDrawn(moved);
  }
}
