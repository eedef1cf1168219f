import type { KestrovaneGeometry } from "../geometry";
import { KestrovaneMeshNode } from "../kestrovane-mesh-node";
import type { Material } from "../materials";
import { MultiKeyMap } from "../../core/multi-key-map";
import type { SimulationParameter } from "./simulation-commands";

/** A creator, updater or constraint of a particle system: its kind, and what that kind asks for. */
export interface ParticleComponentDefinition {
  type: string;
  /** Makes the component addressable while the system runs. */
  id?: string;
  name?: string;
  [parameter: string]: unknown;
}

/** A cloud of camera-facing points, as a story holds it. */
export interface ParticleSystemDefinition {
  id: string;
  name?: string;
  numParticles: number;
  /** Particles per second. */
  emissionAverage?: number;
  emissionVariance?: number;
  maxSpeed?: number;
  pointSize?: number;
  spriteRows?: number;
  spriteCols?: number;
  spriteStartFrame?: number;
  spriteEndFrame?: number;
  properties?: { layer?: number; depthMask?: boolean | null; perspectivePoints?: boolean; roundPoints?: boolean };
  creators?: ParticleComponentDefinition[];
  updaters?: ParticleComponentDefinition[];
  constraints?: ParticleComponentDefinition[];
  materialId?: string;
  material?: Record<string, unknown>;
  textures?: { src: string; applyTo?: string }[];
}

type ParameterValue = number | [number | undefined, number | undefined, number | undefined];

/** What the scene and the renderer know of every particle system. The node owns its geometry and material. */
export abstract class ParticleSystem extends KestrovaneMeshNode {
  readonly id: string;
  /** Ids of the components that `set` and `get` can address. */
  readonly subSystemIds: ReadonlySet<string>;
  pointSize: number;
  /** Points shrink with their distance. */
  perspectivePoints: boolean;
  roundPoints: boolean;
  /** The size of one sprite in texture coordinates. */
  readonly pointUVScale: [number, number];
  private rate = 1;
  private average: number;
  private variance: number;
  private readonly parameters = new MultiKeyMap<ParameterValue, [string, string]>();

  constructor(definition: ParticleSystemDefinition, geometry?: KestrovaneGeometry, material?: Material) {
    const { properties = {} } = definition;
    super(geometry, material, {
      name: definition.name ?? "",
      layer: properties.layer ?? 0,
      depthMask: properties.depthMask !== false,
    });
    this.id = definition.id;
    const components = [definition.creators, definition.updaters, definition.constraints].flatMap((list) => list ?? []);
    this.subSystemIds = new Set(components.flatMap(({ id }) => (typeof id === "string" ? [id] : [])));
    this.average = definition.emissionAverage ?? 1;
    this.variance = definition.emissionVariance ?? 0;
    this.pointSize = definition.pointSize ?? 1;
    this.perspectivePoints = properties.perspectivePoints ?? false;
    this.roundPoints = properties.roundPoints ?? false;
    this.pointUVScale = [1 / (definition.spriteCols || 1), 1 / (definition.spriteRows || 1)];
  }

  get loaded(): boolean {
    return this.material !== undefined;
  }

  get playBackRate(): number {
    return this.rate;
  }

  set playBackRate(rate: number) {
    if (!(rate > 0)) throw new Error("Negative or zero playback rate not supported");
    this.rate = rate;
    this.parameterChanged("playBackRate", rate);
  }

  /** Births in a second. */
  get emissionAverage(): number {
    return this.average;
  }

  set emissionAverage(average: number) {
    this.average = average;
    this.parameterChanged("emissionAverage", average);
  }

  get emissionVariance(): number {
    return this.variance;
  }

  set emissionVariance(variance: number) {
    this.variance = variance;
    this.parameterChanged("emissionVariance", variance);
  }

  /** Completes when the system can be drawn. */
  abstract load(): Promise<void>;
  abstract start(): void;
  abstract pause(): void;
  /** Seconds on a monotonic clock. */
  abstract update(time: number): void;
  /** Removes every particle. */
  abstract reset(): void;

  /** Changes a parameter of a running component. */
  set(componentId: string, key: string, x: number, y?: number, z?: number): void {
    this.parameters.set(componentId, key, y === undefined && z === undefined ? x : [x, y, z]);
  }

  /** What `set` recorded last; nothing comes from the definition. */
  get(componentId: string, key: string): ParameterValue | undefined {
    return this.parameters.get(componentId, key);
  }

  /** Takes back all that `set` changed. */
  restoreParameters(): void {
    this.parameters.clear();
  }

  /** Visits everything that `set` recorded. */
  protected forEachParameter(
    visit: (componentId: string, key: string, x: number, y?: number, z?: number) => void,
  ): void {
    this.parameters.forEach((value, componentId, key) => {
      if (typeof value === "number") visit(componentId, key, value);
      else visit(componentId, key, value[0] ?? 0, value[1], value[2]);
    });
  }

  /** For systems that are simulated elsewhere. */
  protected parameterChanged(_name: SimulationParameter, _value: number): void {}

  protected releaseGeometry(): void {
    const { geometry } = this;
    this.geometry = undefined;
    geometry?.destroy();
  }

  /** A library material stays: others may draw with it. */
  protected releaseMaterial({ materialId }: ParticleSystemDefinition): void {
    const { material } = this;
    this.material = undefined;
    if (!materialId) material?.destroy();
  }
}
