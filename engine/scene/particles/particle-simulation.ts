/*
 * Simulates one particle system in flat arrays where a particle is just a slot index. Building the
 * creators, updaters and constraints decides which arrays exist; they are allocated once at full
 * capacity and shared with whoever draws them. A tick then runs births, motion, removal and
 * measuring in that order, handing components an index range from `first` up to, but not
 * including, `end`. Code that reorders particles must treat all arrays alike, which is why they
 * are also listed in `slots`.
 */
import { emptyBox, type Box } from "../picking/aabb";
import { MAX_SIMULATION_TICK } from "../../core/constants";
import { DYNAMIC_DRAW } from "../geometry";
import { clamp } from "../../core/math";
import {
  particleComponentLayout,
  type ParticleArray,
  type ParticleArrays,
  type ParticleComponentName,
} from "./particle-arrays";
import {
  lengthOf,
  spread,
  type ComponentContext,
  type ParticleComponent,
  type ParticleKinds,
} from "./particle-component";
import { particleConstraints } from "./particle-constraints";
import { particleCreators } from "./particle-creators";
import type { ParticleComponentDefinition, ParticleSystemDefinition } from "./particle-system";
import { particleUpdaters } from "./particle-updaters";

/** One drawn quantity of all particles, as geometries take it. */
export interface ParticleAttribute {
  data: ParticleArray;
  numComponents: number;
  drawType: number;
}

/**
 * One quantity with `width` numbers per particle. Without `newborn`, particles start at zero.
 */
interface Slots {
  data: ParticleArray;
  width: number;
  newborn: readonly number[] | undefined;
}

/** Memory for all particles is allocated at once, so their number needs a limit. */
const MAX_PARTICLES = 1_000_000;

/**
 * Moves the particles of one system. The live ones fill the first slots of every array without gaps:
 * first those that have stopped, then the moving ones.
 */
export class ParticleSimulation {
  /** The drawn quantities. Geometries use the same memory. */
  readonly arrays: Record<string, ParticleAttribute> = {};
  readonly bounds: Box = emptyBox();
  readonly subSystemIds: ReadonlySet<string>;
  playBackRate = 1;
  emissionAverage: number;
  emissionVariance: number;
  private readonly capacity: number;
  private readonly maxSpeed: number;
  private readonly components = {} as ParticleArrays;
  private readonly slots: Slots[] = [];
  private readonly registry = new Map<string, ParticleComponent>();
  /** Each puts one component back to how the definition has it. */
  private readonly restorers: (() => void)[] = [];
  private readonly creators: ParticleComponent[];
  private readonly updaters: ParticleComponent[];
  private readonly constraints: ParticleComponent[];
  private count = 0;
  private stopped = 0;
  /**
   * Makes the first tick zero long: any time minus Infinity is clamped to 0 in `update`.
   */
  private lastTime = Infinity;

  constructor(private readonly definition: ParticleSystemDefinition) {
    // A missing count becomes NaN and then 0, which leaves no room for births; 10.7 becomes 10.
    this.capacity = clamp(Math.floor(definition.numParticles) || 0, 0, MAX_PARTICLES);
    this.addArray("position");
    this.addArray("velocity");
    // The three builds share this context, so what one component writes to it reaches those built
    // later. Their order therefore matters.
    const componentContext: ComponentContext = { path: [], trapId: 0 };
    this.creators = this.build("creator", particleCreators, definition.creators, componentContext);
    this.updaters = this.build("updater", particleUpdaters, definition.updaters, componentContext);
    this.constraints = this.build("constraint", particleConstraints, definition.constraints, componentContext);
    this.subSystemIds = new Set(this.registry.keys());
    this.emissionAverage = definition.emissionAverage ?? 1;
    this.emissionVariance = definition.emissionVariance ?? 0;
    this.maxSpeed = definition.maxSpeed ?? 0;
  }

  /** Live particles. */
  get particles(): number {
    return this.count;
  }

  /** Moving particles. */
  get active(): number {
    return this.count - this.stopped;
  }

  /** Advances to a time in seconds; true when anything changed. */
  update(time: number): boolean {
    // The limit applies before the rate, so at a rate of 2 a tick can cover twice the limit. A
    // clock that runs backwards gives 0.
    const dt = clamp(time - this.lastTime, 0, MAX_SIMULATION_TICK / 1000) * this.playBackRate;
    this.lastTime = time;
    // Births come first, so newborns already move in the tick of their birth.
    const born = this.emit(dt);
    const moved = this.active > 0;
    if (moved) this.move(dt);
    const sorted = this.compact();
    this.measure();
    return born || moved || sorted;
  }

  /** Removes every particle. */
  reset(): void {
    // The arrays keep their old numbers, as `emit` overwrites slots before they are used again.
    // `lastTime` stays too, so the next tick has its usual length.
    this.count = 0;
    this.stopped = 0;
  }

  set(componentId: string, key: string, x: number, y?: number, z?: number): void {
    this.registry.get(componentId)?.set?.(key, x, y, z);
  }

  /** Takes back all that `set` changed. */
  restoreParameters(): void {
    for (const restore of this.restorers) restore();
  }

  private build(
    family: string,
    kinds: ParticleKinds,
    records: readonly ParticleComponentDefinition[] = [],
    componentContext: ComponentContext,
  ): ParticleComponent[] {
    const built: ParticleComponent[] = [];
    for (const record of records) {
      // Own keys only: a type such as "constructor" would otherwise find an inherited function.
      if (!Object.hasOwn(kinds, record.type)) {
        console.error(`Undefined particle system ${family}: '${record.type}'`, record);
        continue;
      }
      try {
        const make = kinds[record.type];
        // Making a component may write to the shared context, so its earlier fields are kept for
        // making the component again.
        const contextBefore = { ...componentContext };
        const component = make(record, componentContext, this.definition);
        for (const name of component.components) this.addArray(name);
        if (record.id) {
          this.registry.set(record.id, component);
          // The fresh fields go into the old object because the component lists and the registry
          // both hold that object.
          this.restorers.push(() => Object.assign(component, make(record, { ...contextBefore }, this.definition)));
        }
        built.push(component);
      } catch (error) {
        console.error(`The particle system ${family} '${record.type}' is left out`, error);
      }
    }
    return built;
  }

  private addArray(name: ParticleComponentName): void {
    // Components that name the same quantity must work on one array, so a repeated request does
    // nothing.
    if (this.components[name]) return;
    const { width, make, newborn, drawn } = particleComponentLayout(name);
    const data = make(width * this.capacity);
    Object.assign(this.components, { [name]: data });
    this.slots.push({ data, width, newborn: newborn?.(this.definition) });
    if (drawn) this.arrays[name] = { data, numComponents: width, drawType: DYNAMIC_DRAW };
  }

  private emit(dt: number): boolean {
    if (this.count >= this.capacity) return false;
    // Over a tick of 0.04 s, 105 births a second make 4.2, hence 4 births. A negative draw counts
    // as none.
    const drawn = Math.max(spread(this.emissionAverage * dt, this.emissionVariance * dt), 0);
    // Slow emission is a matter of chance at each tick; no fraction is carried over.
    const births = drawn >= 1 ? Math.floor(drawn) : Number(Math.random() < drawn);
    if (births === 0) return false;
    const first = this.count;
    const end = Math.min(first + births, this.capacity);
    // The slots may still hold numbers of removed particles, so they are reset before the creators
    // run. The index starts at a multiple of `width`, so the remainder picks the right place in
    // `newborn`.
    for (const { data, width, newborn } of this.slots) {
      if (!newborn) data.fill(0, first * width, end * width);
      else for (let i = first * width; i < end * width; i++) data[i] = newborn[i % width];
    }
    for (const creator of this.creators) creator.update(this.components, first, end, dt);
    this.count = end;
    return true;
  }

  private move(dt: number): void {
    const { components, stopped: first, count: end } = this;
    // Updaters may change velocities, so the speed limit comes after them and before positions are
    // advanced. Constraints run last and see the new positions and ages.
    for (const updater of this.updaters) updater.update(components, first, end, dt);
    if (this.maxSpeed > 0) this.limitSpeed();
    const { position, velocity, uvRotate, rotationSpeed, age, lifetime } = components;
    for (let i = 3 * first; i < 3 * end; i++) position[i] += velocity[i] * dt;
    if (rotationSpeed) for (let i = first; i < end; i++) uvRotate[i] += rotationSpeed[i] * dt;
    // Age stops at the lifetime: 0.08 plus 0.04 with a lifetime of 0.1 gives 0.1.
    if (age && lifetime) for (let i = first; i < end; i++) age[i] = Math.min(age[i] + dt, lifetime[i]);
    for (const constraint of this.constraints) constraint.update(components, first, end, dt);
  }

  private limitSpeed(): void {
    const { velocity } = this.components;
    for (let i = 3 * this.stopped; i < 3 * this.count; i += 3) {
      const speed = lengthOf(velocity, i);
      // A speed of 0 also leaves here, before the division below.
      if (speed <= this.maxSpeed) continue;
      for (let axis = 0; axis < 3; axis++) velocity[i + axis] *= this.maxSpeed / speed;
    }
  }

  /** Fills the slots of dead particles from the end, and moves stopped ones to the start. */
  private compact(): boolean {
    const { dead, stopped } = this.components;
    if (!dead && !stopped) return false;
    let changed = false;
    // The walk ends at the stopped particles, so these are not examined again and stay until
    // `reset`.
    for (let i = this.count - 1; i >= this.stopped; i--) {
      if (dead?.[i]) {
        this.count--;
        // The last live particle fills the gap: with 5 live and slot 2 dead, slot 4 is copied to
        // slot 2 and 4 remain. If the dead one was last, the lower count is enough.
        if (i < this.count) this.copySlot(this.count, i);
        changed = true;
      } else if (stopped?.[i]) {
        // Both particles are live, so they trade places, and the boundary moves up to take in the
        // stopped one.
        this.swapSlots(i, this.stopped++);
        changed = true;
      }
    }
    return changed;
  }

  private copySlot(from: number, to: number): void {
    for (const { data, width } of this.slots) data.copyWithin(to * width, from * width, (from + 1) * width);
  }

  private swapSlots(a: number, b: number): void {
    for (const { data, width } of this.slots) {
      for (let i = 0; i < width; i++) {
        const value = data[a * width + i];
        data[a * width + i] = data[b * width + i];
        data[b * width + i] = value;
      }
    }
  }

  private measure(): void {
    const { min, max } = this.bounds;
    const { position } = this.components;
    for (let axis = 0; axis < 3; axis++) {
      // Without particles the box stays inverted, with Infinity as its minimum and -Infinity as
      // its maximum.
      let low = Infinity;
      let high = -Infinity;
      for (let i = axis; i < 3 * this.count; i += 3) {
        const value = position[i];
        if (value < low) low = value;
        if (value > high) high = value;
      }
      min[axis] = low;
      max[axis] = high;
    }
  }
}
