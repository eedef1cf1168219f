/*
 * Runs a particle system in step with the caller's clock: each update hands the current rates to
 * the simulation, and refreshes the geometry when the simulation's own update returns true. The
 * geometry is made in the constructor from the simulation, while the material comes later through
 * `load`. Parameter changes go to both the simulation and the base class, so a new way of setting
 * them must reach both.
 */
import { loadParticleMaterial, type ParticleMaterialContext } from "../assets/particle-material-loader";
import { makeParticleGeometry, updateParticleGeometry } from "./particle-geometry";
import { ParticleSimulation } from "./particle-simulation";
import { ParticleSystem, type ParticleSystemDefinition } from "./particle-system";

/** Simulated on the main thread, from the frame clock. */
export class LocalParticleSystem extends ParticleSystem {
  private readonly simulation: ParticleSimulation;
  private running = true;
  private pending: Promise<void> | undefined;

  constructor(
    private readonly definition: ParticleSystemDefinition,
    private readonly context: ParticleMaterialContext,
  ) {
    super(definition);
    this.simulation = new ParticleSimulation(definition);
    this.geometry = makeParticleGeometry(definition.id, this.simulation);
  }

  load(): Promise<void> {
    // Calls made during or after a successful load share one promise, so the material is loaded
    // once.
    return (this.pending ??= this.loadMaterial());
  }

  start(): void {
    this.running = true;
  }

  pause(): void {
    this.running = false;
  }

  update(time: number): void {
    const { simulation, geometry } = this;
    if (!this.running || !geometry) return;
    simulation.playBackRate = this.playBackRate;
    simulation.emissionAverage = this.emissionAverage;
    simulation.emissionVariance = this.emissionVariance;
    if (simulation.update(time)) updateParticleGeometry(geometry, simulation);
  }

  reset(): void {
    this.simulation.reset();
    if (this.geometry) this.geometry.count = 0;
  }

  override set(componentId: string, key: string, x: number, y?: number, z?: number): void {
    this.simulation.set(componentId, key, x, y, z);
    super.set(componentId, key, x, y, z);
  }

  override restoreParameters(): void {
    this.simulation.restoreParameters();
    super.restoreParameters();
  }

  // eslint-disable-next-line @typescript-eslint/no-misused-promises -- callers may wait for either kind of system to end
  override async destroy(): Promise<void> {
    this.releaseGeometry();
    super.destroy();
    // A load still under way would set `material` after the release, so it is waited for. Its
    // failure is swallowed here because the callers of `load` receive it.
    await this.pending?.catch(() => undefined);
    this.releaseMaterial(this.definition);
  }

  private async loadMaterial(): Promise<void> {
    try {
      this.material = await loadParticleMaterial(this.definition, this.context);
    } catch (error) {
      // Forgotten, so that the chapter's next load tries again.
      this.pending = undefined;
      throw error;
    }
  }
}
