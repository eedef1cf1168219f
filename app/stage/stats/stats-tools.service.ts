/*
 * Offers two measurements on the engine's canvas: a timed run of picks over a grid, and a capture
 * of its drawing commands with Spector. The pick run is one synchronous loop, then a pause before
 * memory is read again. The inspector is loaded on first use and kept for later captures.
 */
import { inject, Injectable } from "@angular/core";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { readMemory } from "./engine-stats.records";

export interface RayPickResult {
  /** MB */
  startMemoryUsage: number;
  endMemoryUsage: number;
  /** milliseconds */
  meanRayPickTime: number;
}

/**
 * The part of Spector's interface that is used here, as the module's declaration says nothing
 * about its instances.
 */
interface FrameInspector {
  onCapture: { add(handler: (capture: unknown) => void): void };
  onError: { add(handler: (error: unknown) => void): void };
  getResultUI(): { display(): void; addCapture(capture: unknown): void };
  captureCanvas(canvas: HTMLCanvasElement): void;
}

/**
 * Distance between picks in CSS pixels: a canvas of 1000 by 500 gets 200 × 100 = 20,000 picks.
 */
const STEP = 5;

/** Measurements that block the page while they run. */
@Injectable()
export class StatsToolsService {
  private readonly rendererService = inject(EngineRendererService);
  private inspector?: FrameInspector;

  /** Picks on a grid over the whole canvas. */
  async runRayPickSuite(): Promise<RayPickResult> {
    const { clientWidth, clientHeight } = this.rendererService.getCanvas();
    const startMemoryUsage = readMemory();
    let picks = 0;
    let time = 0;
    for (let y = 0; y < clientHeight; y += STEP) {
      for (let x = 0; x < clientWidth; x += STEP) {
        // Times the pick alone, so the loop's own work stays out of the mean.
        const start = performance.now();
        this.rendererService.pick(x, y);
        time += performance.now() - start;
        picks++;
      }
    }
    await new Promise((resolve) => setTimeout(resolve, 1000));
    // A canvas without a size gets no picks and a mean of 0 instead of NaN.
    return { startMemoryUsage, endMemoryUsage: readMemory(), meanRayPickTime: time / (picks || 1) };
  }

  /** Shows every drawing command of the next frame. */
  async runFrameInspector(): Promise<void> {
    this.inspector ??= await createInspector();
    this.inspector.captureCanvas(this.rendererService.getCanvas());
  }
}

/** The bundler puts this CommonJS package's exports under "default". */
type SpectorModule = typeof import("spectorjs");

async function createInspector(): Promise<FrameInspector> {
  const loaded: SpectorModule & { default?: SpectorModule } = await import("spectorjs");
  const { Spector } = loaded.default ?? loaded;
  const inspector: FrameInspector = new Spector();
  // The handlers are added before the inspector is returned, so they are in place when a capture
  // starts.
  inspector.onCapture.add((capture) => {
    const view = inspector.getResultUI();
    view.display();
    view.addCapture(capture);
  });
  inspector.onError.add((error) => console.warn("The frame could not be captured", error));
  return inspector;
}
