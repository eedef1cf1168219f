import { registerWorker } from "@engine";
import { prepareGeometryWorker, takeGeometryWorker } from "./spare-geometry-worker";

let registered = false;

/** Tells the engine how to start its workers; it does so when it first needs them. */
export function registerEngineWorkers(): void {
  if (registered) return;
  registered = true;
  prepareGeometryWorker();
  registerWorker("geometry", takeGeometryWorker);
  registerWorker(
    "texture",
    () => new Worker(new URL("./texture.worker", import.meta.url), { type: "module", name: "TextureWorker" }),
  );
  registerWorker("simulation", () => new Worker(new URL("./simulation.worker", import.meta.url), { type: "module" }));
}
