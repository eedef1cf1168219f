import { registerWorker } from "@engine";

let registered = false;

/** Tells the engine how to start its workers; it does so when it first needs them. */
export function registerEngineWorkers(): void {
  if (registered) return;
  registered = true;
  // The browser's first worker takes long to start: this one waits idle, so that the engine's first one doesn't.
  new Worker(new URL("./warm-up.worker", import.meta.url), { type: "module" });
  registerWorker("geometry", () => new Worker(new URL("./geometry.worker", import.meta.url), { type: "module" }));
  registerWorker("texture", () => new Worker(new URL("./texture.worker", import.meta.url), { type: "module" }));
  registerWorker("simulation", () => new Worker(new URL("./simulation.worker", import.meta.url), { type: "module" }));
}
