import type { MaterialContext } from "../assets/material-textures";
import type { Material } from "../materials";
import { ParticleSystem, type ParticleSystemDefinition } from "./particle-system";

export interface ParticleContext extends MaterialContext {
  loadMaterial: (materialId: string) => Promise<Material | undefined>;
}

/** Simulated on the main thread, from the frame clock. */
export class LocalParticleSystem extends ParticleSystem {
  private pending: Promise<void> | undefined;

  constructor(
    private readonly definition: ParticleSystemDefinition,
    private readonly context: ParticleContext,
  ) {
    super(definition);
  }

  load(): Promise<void> {
    return (this.pending ??= this.loadMaterial());
  }

  start(): void {}

  pause(): void {}

  update(_time: number): void {}

  reset(): void {}

  private async loadMaterial(): Promise<void> {
    const { materialId } = this.definition;
    if (materialId) this.material = await this.context.loadMaterial(materialId);
  }
}
