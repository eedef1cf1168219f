/*
 * Turns a size record or a pair of numbers into the canvas size kept in the `edit` state. Records
 * pass through untouched, which preserves the identity of `VIEWPORT_SIZE`.
 */
import { Injectable, inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { Store } from "@ngxs/store";
import { VIEWPORT_SIZE } from "./canvas-size";
import { SetCanvasSize } from "./edit.actions";
import type { CanvasSize } from "./edit.records";

/** Sets the size of the studio's canvas. Callers validate the numbers. */
@Injectable({ providedIn: "root" })
export class StudioCanvasService {
  private readonly store = inject(Store);

  setCanvasSize(size: CanvasSize): void;
  setCanvasSize(width: number, height: number): void;
  setCanvasSize(size: CanvasSize | number, height = 0): void {
    this.store.dispatch(new SetCanvasSize(typeof size === "number" ? this.findSize(size, height) : size));
  }

  private findSize(width: number, height: number): CanvasSize {
    const { viewportWidth, viewportHeight } = this.store.selectSnapshot(EngineSelectors.getEnginePosition);
    // Both numbers must match. In a viewport of 1000 x 600, those numbers select the filling
    // canvas, while 1000 x 500 becomes a custom size.
    const fills = width === viewportWidth && height === viewportHeight;
    return fills ? VIEWPORT_SIZE : { label: $localize`Custom`, width, height };
  }
}
