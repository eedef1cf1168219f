/*
 * Writes tween values for a given time to particle systems: one class sets numeric members of the
 * system itself, the other the parameters of one of its sub-systems. Both settle the system's id
 * once, when they are made, but look the system up in the chapter at each update and do nothing
 * while it is absent. Before they write, both hand the update's context what is needed to undo the
 * change.
 */
import { keepOriginal, keepRestorer, Tween, type ComponentValues, type UpdateContext } from "./animation";
import type { TweenDefinition } from "./tween-library";
import type { ParticleSystem } from "../particles/particle-system";
import type { KestrovaneChapter } from "../story/chapter";

/** Base of the tweens whose target is a particle system of the chapter; systems come and go. */
class ParticleTargetTween extends Tween {
  protected readonly systemId: string;

  constructor(
    definition: TweenDefinition,
    private readonly chapter: KestrovaneChapter,
    name: string,
  ) {
    super(definition, name);
    const id = definition.particleSystemId ?? "";
    // A chapter may rename ids: with a lookup of { intro: { smoke: "smoke-2" } }, "smoke" becomes
    // "smoke-2" in the chapter "intro" and stays "smoke" in others.
    this.systemId = chapter.story.module.tweenParticleLookup?.[chapter.id]?.[id] ?? id;
  }

  protected get system(): ParticleSystem | undefined {
    return this.chapter.particleSystems.get(this.systemId);
  }
}

/** A tween may slow particles down to a stop, but a playback rate must stay above 0. */
const SLOWEST = 1e-6;

export class ParticleSystemTween extends ParticleTargetTween {
  override update(time: number, context: UpdateContext = {}): void {
    const { system } = this;
    if (!system) return;
    super.update(time);
    const attributes = this.value["attr"] as ComponentValues | undefined;
    const members = system as unknown as Record<string, unknown>;
    for (const name in attributes) {
      // Names that the system lacks, or whose member is no number, are passed over.
      if (typeof members[name] !== "number") continue;
      // Must precede the write, after which the old number is gone.
      keepOriginal(context, system, name);
      // A rate of 0 or less becomes 1e-6, while 0.5 stays 0.5.
      members[name] = name === "playBackRate" ? Math.max(attributes[name], SLOWEST) : attributes[name];
    }
  }
}

/** Changes one creator or updater of a particle system. */
export class ParticleComponentTween extends ParticleTargetTween {
  constructor(definition: TweenDefinition, chapter: KestrovaneChapter, name: string) {
    super(definition, chapter, name);
    const { system } = this;
    // A system that appears only after this moment isn't checked.
    if (system && !system.subSystemIds.has(this.componentId)) {
      console.warn("Unknown particle sub-system", this.systemId, this.componentId);
    }
  }

  override update(time: number, context: UpdateContext = {}): void {
    const { system, componentId } = this;
    if (!system) return;
    keepRestorer(context, system, "parameters", this.restore);
    super.update(time);
    for (const property in this.value) {
      const components = this.value[property] as ComponentValues;
      // Single numbers lie together under "attr", vectors under their own names: { attr: { rate: 5
      // }, offset: { x: 1, y: 0, z: 0 } } sets "rate" to 5 and "offset" to 1, 0, 0.
      if (property === "attr") {
        for (const name in components) system.set(componentId, name, components[name]);
      } else if (components["x"] !== undefined) {
        system.set(componentId, property, components["x"], components["y"], components["z"]);
      }
    }
  }

  private get componentId(): string {
    return this.targetData.componentId ?? "";
  }

  /**
   * An arrow function, so that it keeps its `this` when the context calls it alone; a system gone
   * by then is skipped.
   */
  private readonly restore = (): void => this.system?.restoreParameters();
}
