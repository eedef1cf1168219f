import { Injectable, inject } from "@angular/core";
import { merge } from "rxjs";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { LabelsService } from "../labels.service";

export type Pin = readonly [x: number, y: number];
type SizeListener = (width: number, height: number) => void;

export interface PlacedLabel {
  /** Moves the label to its anchor; the size is that of the layer over the canvas, in CSS pixels. */
  setCanvasPos(width: number, height: number): void;
  /** Where the label's pin shows, in the same pixels. */
  getPin(): Pin | undefined;
}

/** Moves all screen labels to their anchors, in the same frame as the model. */
@Injectable({ providedIn: "root" })
export class LabelPlacementService {
  private readonly labelsService = inject(LabelsService);
  private readonly labels = new Set<PlacedLabel>();
  private pins?: readonly Pin[];
  private readonly sizeListeners = new WeakMap<Element, SizeListener>();
  /** One for all labels: by the time it calls, the browser has measured them. */
  private readonly sizes = new ResizeObserver((entries) => {
    for (const { target, borderBoxSize } of entries) {
      const [{ inlineSize, blockSize }] = borderBoxSize;
      this.sizeListeners.get(target)?.(inlineSize, blockSize);
    }
    // A tag that has to stay inside the canvas can't wait for the next frame of the model.
    this.placeLabels();
  });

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

  /** All pins that show. Few frames need them: only where a tag has to give way to the canvas's edge. */
  getPins(): readonly Pin[] {
    return (this.pins ??= [...this.labels].map((label) => label.getPin()).filter((pin) => !!pin));
  }

  /** Reports the element's size before scaling, at the start and after every change. */
  watchSize(element: Element, listener: SizeListener): void {
    this.sizeListeners.set(element, listener);
    this.sizes.observe(element);
  }

  unwatchSize(element: Element): void {
    this.sizes.unobserve(element);
  }

  placeLabels(): void {
    const container = this.labelsService.getLabelContainer();
    if (!container || this.labels.size === 0) return;
    // The one thing that is measured, and before anything is written: the browser need not lay the page out twice.
    const { clientWidth, clientHeight } = container;
    this.pins = undefined;
    for (const label of this.labels) label.setCanvasPos(clientWidth, clientHeight);
  }
}
