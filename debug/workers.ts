/*
 * Registers how to start the geometry and texture workers, each as a module worker.
 */
import { registerWorker } from "@engine";

registerWorker(
  "geometry",
  () => new Worker(new URL("../engine/workers/geometry.worker.ts", import.meta.url), { type: "module" }),
);
registerWorker(
  "texture",
  () => new Worker(new URL("../engine/workers/texture.worker.ts", import.meta.url), { type: "module" }),
);
