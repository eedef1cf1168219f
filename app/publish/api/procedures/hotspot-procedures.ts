/*
 * Answers the hotspot calls, which address labels of any chapter by number. HotspotIdMap
 * translates between numbers and labels and also holds the data a caller attaches, which stays
 * outside the label. Each change is read from the call, checked against the scene and dispatched
 * to the store as a label action. A number that finds no label yields null or an empty selection,
 * while an id that isn't a number selects all labels when listing, showing or hiding.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { SceneService } from "@app/engine/scene/scene.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { type Label, LabelTheme, PinType } from "@app/story/labels/label";
import { AddLabel, RemoveLabel, SetLabel, SetLabelsShown } from "@app/story/labels/labels.actions";
import { LabelsService } from "@app/story/labels/labels.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { HotspotMarker, type Story } from "@app/story/open/story.records";
import { copyRecord } from "@app/core/undo/state-patch";
import { HotspotIdMap } from "../hotspot-id-map";
import { LabelFormsService } from "../label-forms.service";
import { type Fields, present, readFlag, readNumber, readText, readTriple } from "../params";
import { type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/**
 * A missing or unknown type gives the default pin, so callers that must tell "not given" apart
 * have to check before they call this.
 */
function toPinType(type: unknown): PinType {
  if (type === HotspotMarker.CirclePlus) return PinType.Plus;
  return type === HotspotMarker.CircleMinus ? PinType.Minus : PinType.Default;
}

/** The labels of all chapters, known by small numbers. */
@Injectable({ providedIn: "root" })
export class HotspotProcedures extends ProcedureFamily {
  private readonly forms = inject(LabelFormsService);
  private readonly hotspots = inject(HotspotIdMap);
  private readonly labelsService = inject(LabelsService);
  private readonly sceneService = inject(SceneService);

  getProcedures(): ProcedureDefinition[] {
    return [
      procedure(Command.HotspotsInfo, (id) => {
        const found = this.choose(id).map((label) => this.forms.toApiHotspot(label));
        // The answer's shape follows the question: one hotspot or null for a number, a list for
        // anything else.
        return typeof id === "number" ? (found[0] ?? null) : found;
      }),
      procedure(Command.HotspotsTypes, () => Object.values(HotspotMarker)),
      recordProcedure(Command.HotspotsCreate, (fields) => this.create(fields)),
      recordProcedure(Command.HotspotsUpdate, (fields) => this.update(fields)),
      procedure(Command.HotspotsDestroy, (id) => {
        // The label is found before its removal, since it is also the answer.
        const label = this.findLabel(id);
        if (label) this.store.dispatch(new RemoveLabel(label));
        return label ?? null;
      }),
      procedure(Command.HotspotsShow, (id) => this.act(new SetLabelsShown(this.choose(id), true))),
      procedure(Command.HotspotsHide, (id) => this.act(new SetLabelsShown(this.choose(id), false))),
    ];
  }

  private findLabel(hotspotId: unknown): Label | undefined {
    return this.hotspots.getLabelByHotspotId(this.store, hotspotId);
  }

  /** For a number the label that has it, for anything else all labels. */
  private choose(hotspotId: unknown): Label[] {
    if (typeof hotspotId !== "number") return this.read(LabelsState.getLabels);
    const label = this.findLabel(hotspotId);
    // An unknown number gives an empty list rather than all labels, so hiding a hotspot that is
    // gone hides nothing else.
    return label ? [label] : [];
  }

  /**
   * Answers with the new hotspot's number, or null if there is no chapter or the object isn't in
   * the scene.
   */
  private create(fields: Fields): number | null {
    // Chapters count from zero, and an explicit 0 is kept; only a missing or unreadable scope
    // means the selected chapter.
    const scope = readNumber(fields["chapterScope"]) ?? this.read(StoryChaptersSelectors.getSelectedChapterIndex);
    // In a story of three chapters a scope of 7 finds nothing, and the selected chapter takes the
    // label.
    const chapter =
      this.read(StoryChaptersSelectors.getStoryChapters)[scope] ?? this.read(StoryChaptersSelectors.getSelectedChapter);
    const objectId = readText(fields["objectId"]);
    if (!chapter || !objectId || !this.sceneService.getObjectById(objectId)) return null;
    // A hotspot is shown unless the call says false outright; a missing flag or a null shows it.
    const hotspot = {
      title: readText(fields["title"]),
      type: readText(fields["type"]) ?? HotspotMarker.CircleLabel,
      objectId,
      pos: readTriple(fields["position"]),
      dir: readTriple(fields["direction"]),
      shown: fields["shown"] !== false,
      className: "",
    };
    // These values are laid over whatever the deserialised label holds, so every new hotspot has
    // the same theme, no wire and no flight, and only its pin depends on the call.
    const label = copyRecord(this.labelsService.deserializeHotspots(null, {} as Story, chapter, scope, hotspot), {
      flyTo: false,
      flyToTarget: undefined,
      occludable: true,
      pinGlow: false,
      hideWire: true,
      theme: LabelTheme.StudioNext,
      pinType: toPinType(fields["type"]),
    });
    // The data is stored before the label is added, so anything that reacts to the new label can
    // already find it.
    this.keepData(label, fields);
    this.store.dispatch(new AddLabel(label, true));
    return this.hotspots.getHotspotIdByLabel(this.store, label, true);
  }

  private update(fields: Fields): Label | null {
    const label = this.findLabel(fields["id"]);
    const objectId = readText(fields["objectId"]);
    // An unknown object refuses the whole update, including its data.
    if (!label || (objectId && !this.sceneService.getObjectById(objectId))) return null;
    // Fields left out keep the label's values, and a "shown" of false survives. The type is
    // converted only when given: toPinType turns undefined into the default pin, which would reset
    // a plus or minus pin on every other update.
    const changes = present({
      title: readText(fields["title"]),
      objectId,
      shown: readFlag(fields["shown"]),
      pos: readTriple(fields["position"]),
      dir: readTriple(fields["direction"]),
      pinType: fields["type"] === undefined ? undefined : toPinType(fields["type"]),
    });
    const updated = copyRecord(label, changes);
    // The number is asked for with the label as it was found, not with the changed copy.
    this.keepData(label, fields);
    this.store.dispatch(new SetLabel(updated));
    return updated;
  }

  private keepData(label: Label, fields: Fields): void {
    // Presence decides, not the value: a null under "data" replaces what was kept, while a call
    // without the field leaves it alone.
    if (!("data" in fields)) return;
    this.hotspots.data.set(this.hotspots.getHotspotIdByLabel(this.store, label, true), fields["data"]);
  }
}
