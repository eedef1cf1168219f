import { Injectable, inject } from "@angular/core";
import { merge } from "rxjs";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { LabelsService } from "../labels.service";

export interface PlacedLabel {
  /** Moves the label to its anchor; the size is that of the layer over the canvas, in CSS pixels. */
  setCanvasPos(width: number, height: number): void;
}

/** Moves all screen labels to their anchors, in the same frame as the model. */
@Injectable({ providedIn: "root" })
export class LabelPlacementService {
  private readonly labelsService = inject(LabelsService);
  private readonly labels = new Set<PlacedLabel>();

  constructor() {
    const engine = inject(EngineService);
    // A scene at rest has no ticks, but updates its markers when labels are added or removed.
    merge(engine.getEvent(EngineEvent.Tick), engine.getEvent(EngineEvent.SceneMarkersUpdated)).subscribe(() =>
      this.placeLabels(),
    );
  }

  add(label: PlacedLabel): void {
    this.labels.add(label);
  }

  remove(label: PlacedLabel): void {
    this.labels.delete(label);
  }

  placeLabels(): void {
    const container = this.labelsService.getLabelContainer();
    if (!container || this.labels.size === 0) return;
    // The one thing that is measured, and before anything is written: the browser need not lay the page out twice.
    const { clientWidth, clientHeight } = container;
    for (const label of this.labels) label.setCanvasPos(clientWidth, clientHeight);
  }
}
