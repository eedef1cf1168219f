/*
 * Keeps one particle system for each id that the chapter has chosen and the story defines. Later
 * changes to either collection end in `rebuild`, which drops the system of that id and makes a new
 * one if both still hold it. Two flags remember whether loading was asked for and whether systems
 * run, so that a system made late joins the others in the same state. A system enters the scene
 * only once it has loaded.
 */
import { logLoadFailure } from "../assets/asset-server";
import type { EmitterMap } from "../../core/emitter-map";
import type { ObservableSet } from "../../core/observable-set";
import type { ParticleSystem, ParticleSystemDefinition } from "../particles/particle-system";
import type { SceneNode } from "../scene-node";
import type { StoryAssetLoader } from "./story-asset-loader";

interface ChapterParticlesOptions {
  /** The story's systems. */
  definitions: EmitterMap<string, ParticleSystemDefinition>;
  /** Those that the chapter shows. */
  ids: ObservableSet<string>;
  loader: StoryAssetLoader;
  /** Where loaded systems are drawn. */
  parent: SceneNode;
  /** Draw number of the first system; the others follow. */
  firstOrder: number;
  onProgress: () => void;
}

/** One particle system for each id that a chapter names and its story defines, kept in step with both. */
export class ChapterParticles {
  readonly systems = new Map<string, ParticleSystem>();
  /** A system that is made anew keeps its place. */
  private readonly orders = new Map<string, number>();
  private loading = false;
  private running = false;

  constructor(private readonly options: ChapterParticlesOptions) {
    const { definitions, ids } = options;
    definitions.on("change", this.rebuild);
    ids.on("add", this.onAdd);
    ids.on("delete", this.rebuild);
    // Goes by the story's order, not the chapter's: with definitions a, b, c, chosen ids c and a,
    // and `firstOrder` 40, a gets 40 and c gets 41.
    for (const id of definitions.keys()) if (ids.has(id)) this.make(id);
    for (const id of ids) if (!definitions.has(id)) console.warn(`Unknown particle system '${id}'`);
  }

  get loadedCount(): number {
    let count = 0;
    for (const system of this.systems.values()) if (system.loaded) count++;
    return count;
  }

  /** Loads the systems there are; later ones load as they come. */
  async load(): Promise<void> {
    this.loading = true;
    await Promise.all([...this.systems.values()].map((system) => this.loadSystem(system)));
  }

  cancelLoading(): void {
    // Affects only systems made from now on; loads under way go on and still join the scene.
    this.loading = false;
  }

  start(): void {
    this.running = true;
    for (const system of this.systems.values()) system.start();
  }

  pause(): void {
    this.running = false;
    for (const system of this.systems.values()) system.pause();
  }

  /** Seconds on the frame clock. */
  update(time: number): void {
    for (const system of this.systems.values()) system.update(time);
  }

  reset(): void {
    for (const system of this.systems.values()) system.reset();
  }

  destroy(): void {
    const { definitions, ids } = this.options;
    definitions.off("change", this.rebuild);
    ids.destroy();
    for (const id of [...this.systems.keys()]) this.end(id);
  }

  private make(id: string): void {
    const { definitions, loader, firstOrder } = this.options;
    const system = loader.createParticleSystem(definitions.get(id)!);
    const order = this.orders.get(id) ?? firstOrder + this.orders.size;
    this.orders.set(id, order);
    system.renderOrder = order;
    this.systems.set(id, system);
    // Nobody awaits this load, so its failure is logged; a failure within `load` reaches the
    // caller instead.
    if (this.loading) this.loadSystem(system).catch((error: unknown) => reportFailure(id, error));
    if (this.running) system.start();
  }

  private async loadSystem(system: ParticleSystem): Promise<void> {
    await system.load();
    // The system may have been replaced or ended while it loaded; adding it then would show one
    // that `systems` no longer holds.
    if (this.systems.get(system.id) !== system) return;
    this.options.parent.add(system);
    this.options.onProgress();
  }

  private end(id: string): void {
    const system = this.systems.get(id);
    this.systems.delete(id);
    Promise.resolve(system?.destroy()).catch((error: unknown) => reportFailure(id, error));
  }

  private readonly onAdd = (id: string): void => {
    if (!this.options.definitions.has(id)) throw new Error(`Unknown particle system '${id}'`);
    this.rebuild(id);
  };

  private readonly rebuild = (id: string): void => {
    const { definitions, ids, onProgress } = this.options;
    this.end(id);
    // The id leaves the chapter's set too, so defining it again later doesn't bring its system
    // back by itself.
    if (!definitions.has(id)) ids.delete(id);
    else if (ids.has(id)) this.make(id);
    onProgress();
    this.reset();
  };
}

function reportFailure(id: string, error: unknown): void {
  logLoadFailure(`Particle system '${id}' could not be loaded`, error);
}
