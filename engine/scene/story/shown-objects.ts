import type { KestrovaneAnatomyObject } from "./anatomy-object";

/** The objects that a chapter shows, and which of them still wait for their meshes. */
export class ShownObjects {
  private readonly shown = new Set<KestrovaneAnatomyObject>();
  private readonly waiting = new Set<KestrovaneAnatomyObject>();

  /** `onProgress` runs when an object has loaded. */
  constructor(private readonly onProgress: () => void) {}

  get count(): number {
    return this.shown.size;
  }

  get loadedCount(): number {
    return this.shown.size - this.waiting.size;
  }

  add(object: KestrovaneAnatomyObject): void {
    this.shown.add(object);
    if (object.loaded || this.waiting.has(object)) return;
    this.waiting.add(object);
    object.on("load", this.onLoad);
  }

  delete(object: KestrovaneAnatomyObject): void {
    this.shown.delete(object);
    if (this.waiting.delete(object)) object.off("load", this.onLoad);
  }

  /** Loads the waiting objects, and again those with missing meshes. */
  async load(): Promise<void> {
    const missing = [...this.shown].filter((object) => object.incomplete);
    await Promise.all([...this.waiting, ...missing].map((object) => object.load()));
  }

  clear(): void {
    for (const object of [...this.shown]) this.delete(object);
  }

  private readonly onLoad = ({ object }: { object: KestrovaneAnatomyObject }): void => {
    if (!object.loaded) return;
    object.off("load", this.onLoad);
    this.waiting.delete(object);
    this.onProgress();
  };
}
