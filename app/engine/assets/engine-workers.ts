import { registerWorker } from "@engine";
import { geometryWorker, textureWorker } from "./spare-workers";

let registered = false;

/** Tells the engine how to start its workers; it does so when it first needs them. */
export function registerEngineWorkers(): void {
  if (registered) return;
  registered = true;
  geometryWorker.prepare();
  textureWorker.prepare();
  registerWorker("geometry", () => geometryWorker.take());
  registerWorker("texture", () => textureWorker.take());
  registerWorker("simulation", () => new Worker(new URL("./simulation.worker", import.meta.url), { type: "module" }));
}
