/** How long a worker that was started ahead waits for a model, in milliseconds. */
const SPARE_LIFE = 30_000;

/** A page's first workers take longer to start than a small model takes to come, so they start before they are needed. */
class SpareWorker {
  private worker: Worker | undefined;

  constructor(private readonly start: () => Worker) {}

  prepare(): void {
    if (this.worker) return;
    const worker = (this.worker = this.start());
    const drop = (): void => {
      if (this.worker !== worker) return;
      this.worker = undefined;
      worker.terminate();
    };
    // A worker whose error event nobody handled would never reply.
    worker.addEventListener("error", drop);
    setTimeout(drop, SPARE_LIFE);
  }

  /** The worker that was started ahead, else a new one. Whoever takes it ends it. */
  take(): Worker {
    const worker = this.worker ?? this.start();
    this.worker = undefined;
    return worker;
  }
}

export const geometryWorker = new SpareWorker(
  () => new Worker(new URL("./geometry.worker", import.meta.url), { type: "module", name: "GeometryWorker" }),
);

export const textureWorker = new SpareWorker(
  () => new Worker(new URL("./texture.worker", import.meta.url), { type: "module", name: "TextureWorker" }),
);
