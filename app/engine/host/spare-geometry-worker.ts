/** How long a worker that was started ahead waits for a model, in milliseconds. */
const SPARE_LIFE = 30_000;

let spare: Worker | undefined;

const start = () =>
  new Worker(new URL("./geometry.worker", import.meta.url), { type: "module", name: "GeometryWorker" });

/** A page's first worker takes longer to start than a small model takes to come, so it starts before it is asked for. */
export function prepareGeometryWorker(): void {
  if (spare) return;
  const worker = (spare = start());
  const drop = (): void => {
    if (spare !== worker) return;
    spare = undefined;
    worker.terminate();
  };
  // A worker whose error event nobody handled would never reply.
  worker.addEventListener("error", drop);
  setTimeout(drop, SPARE_LIFE);
}

/** The worker that was started ahead, else a new one. Whoever takes it ends it. */
export function takeGeometryWorker(): Worker {
  const worker = spare ?? start();
  spare = undefined;
  return worker;
}
