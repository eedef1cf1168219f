/*
 * Answers the annotation calls by reading and changing the labels of the selected chapter. A
 * call's fields go through the readers, which drop values of the wrong kind, and the resulting
 * label reaches the store as an action. Labels are looked up afresh in the store on each call, so
 * no copy is held here. Creating answers with the new annotation or null, whereas updating and
 * removing answer true even when no label was found.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { SceneService } from "@app/engine/scene/scene.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { type Label, LabelTheme } from "@app/story/labels/label";
import { AddLabel, RemoveLabel, SetAllLabelsShown, SetLabel, SetLabelsShown } from "@app/story/labels/labels.actions";
import { LabelsService } from "@app/story/labels/labels.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { copyRecord } from "@app/core/undo/state-patch";
import type { ApiAnnotation } from "../api.records";
import { LabelFormsService } from "../label-forms.service";
import { readLabelFields, withDescription } from "../label-input";
import { type Fields, readFields, readFlag, readNumbers, readText, readTriple } from "../params";
import { HIDDEN, type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/** The older view of the current chapter's labels. */
@Injectable({ providedIn: "root" })
export class AnnotationProcedures extends ProcedureFamily {
  private readonly forms = inject(LabelFormsService);
  private readonly labelsService = inject(LabelsService);
  private readonly sceneService = inject(SceneService);

  getProcedures(): ProcedureDefinition[] {
    // One handler serves the update, title and description calls, since fields that are left out
    // change nothing.
    const update = (fields: Fields) => this.update(fields);
    const show = () => this.act(new SetAllLabelsShown(true));
    return [
      procedure(Command.AnnotationsInfo, () =>
        Object.fromEntries(this.getLabels().map((label) => [label.id, this.forms.toApiAnnotation(label)])),
      ),
      recordProcedure(Command.AnnotationsCreate, (fields) => this.create(fields)),
      recordProcedure(Command.AnnotationsUpdate, update),
      recordProcedure(Command.AnnotationsSetTitle, update, HIDDEN),
      recordProcedure(Command.AnnotationsSetDescription, update, HIDDEN),
      procedure(Command.AnnotationsDestroy, (id) => {
        const label = this.findLabel(id);
        // An unknown id also answers true, so removing a label twice does no harm.
        return !label || this.act(new RemoveLabel(label));
      }),
      procedure(Command.ShowAnnotations, show),
      procedure(Command.SetAnnotationsShown, show, HIDDEN),
      procedure(Command.HideAnnotations, () => this.act(new SetAllLabelsShown(false))),
      recordProcedure(Command.AnnotationsSetLabelsShown, (fields) => this.setLabelsShown(fields), HIDDEN),
    ];
  }

  private getLabels(): Label[] {
    return this.read(LabelsState.getChapterLabels);
  }

  /**
   * Ids are compared strictly, so a number never finds a label whose id is a text.
   */
  private findLabel(labelId: unknown): Label | undefined {
    return this.getLabels().find(({ id }) => id === labelId);
  }

  /**
   * Gives null, and adds nothing, without a selected chapter, for an object the scene doesn't know
   * or for an id already taken in this chapter.
   */
  private create(fields: Fields): ApiAnnotation | null {
    const chapter = this.read(StoryChaptersSelectors.getSelectedChapter);
    // The id is taken from the object that was found, not from the call. A missing one is looked
    // up as an empty text.
    const objectId = this.sceneService.getObjectById(readText(fields["objectId"]) ?? "")?.objectId;
    // Two labels of one id would share their marker.
    if (!chapter || !objectId || this.findLabel(fields["annotationId"])) return null;
    // The call's "position" becomes "pos" here; values of the wrong kind turn into undefined.
    const annotation = {
      annotationId: readText(fields["annotationId"]),
      title: readText(fields["title"]),
      description: readText(fields["description"]),
      pos: readTriple(fields["position"]),
      occludable: readFlag(fields["occludable"]),
      labelOffset: readNumbers(fields["labelOffset"], 2),
      shown: readFlag(fields["shown"]),
    };
    const read = this.labelsService.deserializeAnnotation(null, annotation, chapter, LabelTheme.Annotation);
    // Without a position the pin stands in the object's middle.
    const label = copyRecord(read, { objectId });
    // The label that is stored is also the one described in the answer, so the caller sees the
    // values after reading, not those sent.
    this.store.dispatch(new AddLabel(label, true));
    return this.forms.toApiAnnotation(label);
  }

  private update(fields: Fields): true {
    const label = this.findLabel(fields["annotationId"]);
    const changes = readLabelFields(fields);
    // A new object must exist in the scene, or the whole update is dropped, its other fields
    // included. An update that names no object skips the lookup.
    const isLost = changes.objectId && !this.sceneService.getObjectById(changes.objectId);
    if (!label || isLost) return true;
    // The description goes in first and the other changes are laid over it, so "contentBlocks" in
    // the same call replace the blocks made from the description.
    return this.act(new SetLabel(copyRecord(withDescription(label, fields["description"]), changes)));
  }

  /** An object's entry goes before the label's own; with `replace` every label without either is hidden. */
  private setLabelsShown({ annotations, objects, replace }: Fields): void {
    const [byLabel, byObject] = [readFields(annotations), readFields(objects)];
    // With objects {a: false} and annotations {x: true}, label x on object a is hidden. An entry
    // that is no boolean counts as missing, and undefined means that the label stays as it is.
    const isWanted = ({ id, objectId }: Label) =>
      readFlag(byObject[objectId]) ?? readFlag(byLabel[id]) ?? (replace ? false : undefined);
    const labels = this.getLabels();
    for (const shown of [true, false]) {
      // The strict comparison keeps undefined out of both passes; a mere test for falsy would hide
      // every label that the call doesn't mention.
      const changed = labels.filter((label) => isWanted(label) === shown);
      this.store.dispatch(new SetLabelsShown(changed, shown));
    }
  }
}
