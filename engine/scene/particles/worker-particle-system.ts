/*
 * Shows a particle system whose simulation runs in the worker, leaving only the material and
 * geometry to this side. Loading registers the simulation with the manager, replays the settings
 * made so far, and waits for both the material and the first state. From then on each "update" of
 * the proxy refreshes the geometry, so the per-frame update has nothing to do. Calls made before
 * loading are remembered rather than sent.
 */
import { loadParticleMaterial, type ParticleMaterialContext } from "../assets/particle-material-loader";
import { makeParticleGeometry, updateParticleGeometry } from "./particle-geometry";
import { ParticleSystem, type ParticleSystemDefinition } from "./particle-system";
import type { SimulationParameter } from "./simulation-commands";
import type { SimulationWorkerManager } from "./simulation-worker-manager";

/**
 * Never reset, so two systems made from the definition "smoke" get ids such as "smoke#0" and
 * "smoke#1".
 */
let systemCount = 0;

/** Simulated in the worker, which keeps its own time. */
export class WorkerParticleSystem extends ParticleSystem {
  /** Several chapters may show the same system: each needs a simulation of its own. */
  private readonly simulationId: string;
  private running = false;
  private destroyed = false;
  private pending: Promise<void> | undefined;
  /** Whether the manager knows the simulation. */
  private added = false;

  constructor(
    private readonly definition: ParticleSystemDefinition,
    private readonly manager: SimulationWorkerManager,
    private readonly context: ParticleMaterialContext,
  ) {
    super(definition);
    this.simulationId = `${definition.id}#${systemCount++}`;
  }

  load(): Promise<void> {
    // Repeated calls share one promise, so the simulation is added only once. destroy() waits for
    // the same promise.
    return (this.pending ??= this.loadParts());
  }

  start(): void {
    // Kept even when nothing can be sent yet: catchUp() reads it once the simulation exists.
    this.running = true;
    if (this.added) this.manager.start(this.simulationId);
  }

  pause(): void {
    this.running = false;
    if (this.added) this.manager.pause(this.simulationId);
  }

  update(): void {}

  reset(): void {
    if (this.added) this.manager.reset(this.simulationId);
    // Takes effect at once, without waiting for the worker's next reply.
    if (this.geometry) this.geometry.count = 0;
  }

  override set(componentId: string, key: string, x: number, y?: number, z?: number): void {
    if (this.added) this.manager.set(this.simulationId, componentId, key, x, y, z);
    super.set(componentId, key, x, y, z);
  }

  override restoreParameters(): void {
    if (this.added) this.manager.restoreParameters(this.simulationId);
    super.restoreParameters();
  }

  // eslint-disable-next-line @typescript-eslint/no-misused-promises -- callers may wait for either kind of system to end
  override async destroy(): Promise<void> {
    this.destroyed = true;
    this.running = false;
    if (this.added) {
      this.manager.pause(this.simulationId);
      // Removal also settles a creation still pending, without which the wait below could last
      // until the worker answers.
      this.manager.remove(this.simulationId);
      this.added = false;
    }
    super.destroy();
    // Loading may still be under way and assign the material, so the release comes after it. A
    // failed load must not keep the rest from being released.
    await this.pending?.catch(() => undefined);
    this.releaseGeometry();
    this.releaseMaterial(this.definition);
  }

  protected override parameterChanged(name: SimulationParameter, value: number): void {
    if (!this.added) return;
    if (name === "playBackRate") this.manager.setPlayBackRate(this.simulationId, value);
    else if (name === "emissionAverage") this.manager.setEmissionAverage(this.simulationId, value);
    else this.manager.setEmissionVariance(this.simulationId, value);
  }

  private async loadParts(): Promise<void> {
    const simulation = this.manager.add({ ...this.definition, id: this.simulationId });
    // add() can fail without registering anything, so the manager is asked instead of assuming
    // success. This runs before the first await, hence before load() returns.
    this.added = this.manager.has(this.simulationId);
    if (this.added) this.catchUp();
    const [material, proxy] = await Promise.all([loadParticleMaterial(this.definition, this.context), simulation]);
    this.material = material;
    // Checked after the wait, as destroy() may have run meanwhile. The proxy of a simulation
    // removed early can have no arrays to build a geometry from.
    if (this.destroyed) return;
    const geometry = makeParticleGeometry(this.id, proxy);
    this.geometry = geometry;
    proxy.on("update", () => updateParticleGeometry(geometry, proxy));
  }

  /** Tells the new simulation what was asked of this node before. */
  private catchUp(): void {
    this.parameterChanged("playBackRate", this.playBackRate);
    this.parameterChanged("emissionAverage", this.emissionAverage);
    this.parameterChanged("emissionVariance", this.emissionVariance);
    this.forEachParameter((componentId, key, x, y, z) =>
      this.manager.set(this.simulationId, componentId, key, x, y, z),
    );
    // Comes last, so the simulation starts with its settings in place.
    if (this.running) this.manager.start(this.simulationId);
  }
}
