/*
 * Supplies the starting parameters of each constraint, creator and updater type, and a default
 * system put together from them. The preset tables are shared constants whose entries partly share
 * nested objects, so the functions that hand out a component return a deep clone. The tables also
 * serve as lists of permitted parameters: the copy functions keep only what the preset for the
 * type names. Ids aren't part of the presets; `withNewId` adds them when a component goes into a
 * system.
 */
import { idWithPrefix } from "@app/core/util/ids";
import {
  type ParticleComponent,
  ParticleConstraintType,
  type ParticleCreatorType,
  ParticleDirection,
  ParticleShape,
  type ParticleSystemDefinition,
  ParticleUpdaterType,
} from "./particle.records";

type Parameters = Readonly<Record<string, unknown>>;
type Presets<Type extends string> = Readonly<Record<Type, ParticleComponent<Type>>>;

const { LifetimeKill, LifetimeStop, PathKill, PathStop, PathRadius, ShapeBounce, ShapeKill, ShapeStop } =
  ParticleConstraintType;

export const DEFAULT_PARTICLE_SHAPE = {
  type: ParticleShape.Cube,
  direction: ParticleDirection.In,
  translate: [0, 0, 0],
  rotate: [0, 0, 0],
  scale: [1, 1, 1],
};

/** Constraints that keep particles inside or outside a shape. */
export const SHAPE_CONSTRAINT_TYPES: readonly ParticleConstraintType[] = [ShapeBounce, ShapeKill, ShapeStop];

/**
 * Adds each key to its entry as `type`, so Lifetime becomes { type: "Lifetime", average: 2.5,
 * variance: 1 }. The parameter type makes the compiler demand an entry for every member of `Type`.
 */
function withTypes<Type extends string>(parameters: Record<Type, Parameters>): Presets<Type> {
  const entries = Object.entries<Parameters>(parameters).map(([type, values]) => [type, { type, ...values }]);
  return Object.fromEntries(entries) as Presets<Type>;
}

/**
 * The three shape presets share the nested shape, which is `DEFAULT_PARTICLE_SHAPE` itself. A
 * change made in place to one would show in all of them.
 */
const inShape = { trap: false, shape: DEFAULT_PARTICLE_SHAPE };

/**
 * An empty entry still matters: it gets its type, and `copyConstraint` then keeps nothing but id,
 * name and type.
 */
export const PARTICLE_CONSTRAINT_PRESETS = withTypes<ParticleConstraintType>({
  [LifetimeKill]: {},
  [LifetimeStop]: {},
  [PathKill]: {},
  [PathStop]: {},
  [PathRadius]: {},
  [ShapeBounce]: inShape,
  [ShapeKill]: inShape,
  [ShapeStop]: inShape,
});

/**
 * The arrays are shared by the three volume presets, so they must not be changed in place either.
 */
const inVolume = { scale: [1, 1, 1], rotate: [0, 0, 0], translate: [0, 0, 0] };

export const PARTICLE_CREATOR_PRESETS = withTypes<ParticleCreatorType>({
  DirectionalVelocity: { directionAverage: [0, 1, 0], forceAverage: 5, directionVariance: 0.5, forceVariance: 1 },
  Lifetime: { average: 2.5, variance: 1 },
  PointPosition: { position: [0, 0, 0] },
  RandomVelocity: { forceAverage: 5, forceVariance: 0 },
  SpherePosition: inVolume,
  CylinderPosition: inVolume,
  CubePosition: inVolume,
  RandomRotation: { average: 0, variance: 0 },
  RandomRotationSpeed: { average: 0, variance: 180 },
  RandomScale: { average: 1, variance: 0 },
  SpriteAnimationDuration: { average: 1, variance: 0 },
});

const RED = [255, 0, 0, 255];
const GREEN = [0, 255, 0, 255];
const BLACK = [0, 0, 0, 255];

export const PARTICLE_UPDATER_PRESETS = withTypes<ParticleUpdaterType>({
  AgeColorBlend: { colors: [RED, GREEN, BLACK] },
  BrownianMotion: { frequency: 10, forceAverage: 5, forceVariance: 0 },
  UniformForce: { directionAverage: [0, 1, 0], forceAverage: 5, directionVariance: 0, forceVariance: 0 },
  RadialForce: { position: [0, 0, 0], forceAverage: 5, forceVariance: 0 },
  Friction: { friction: 0.1 },
  Gravity: { position: [0, 0, 0], radius: 1, forceAverage: 5, forceVariance: 0 },
  Path: { nodes: [{ position: [0, 0, 0], forceAverage: 1, radius: 1, forceVariance: 0 }] },
  AxisForce: { position: [0, 0, 0], direction: [1, 0, 0], forceAverage: 5, forceVariance: 0 },
  SpriteAnimation: {},
});

/**
 * Refers to the preset objects themselves and has no component ids. Use
 * `createDefaultParticleSystem` to get a system that may be edited.
 */
export const DEFAULT_PARTICLE_SYSTEM: ParticleSystemDefinition = {
  id: "",
  name: "",
  numParticles: 10000,
  pointSize: 10,
  emissionAverage: 500,
  emissionVariance: 0,
  textures: [],
  properties: { layer: 1, depthMask: false, roundPoints: true, perspectivePoints: true, addAlpha: false },
  constraints: [PARTICLE_CONSTRAINT_PRESETS.LifetimeKill],
  creators: [
    PARTICLE_CREATOR_PRESETS.PointPosition,
    PARTICLE_CREATOR_PRESETS.RandomVelocity,
    PARTICLE_CREATOR_PRESETS.Lifetime,
  ],
  updaters: [PARTICLE_UPDATER_PRESETS.AgeColorBlend, PARTICLE_UPDATER_PRESETS.Friction],
};

export type ComponentPrefix = "constraint" | "creator" | "updater";

/**
 * The new id comes last and replaces one the component already has. The copy is shallow, so
 * callers pass a component that is already cloned.
 */
export function withNewId<Component extends ParticleComponent>(prefix: ComponentPrefix, component: Component) {
  return { ...component, id: idWithPrefix(prefix) };
}

/** A copy of the default system with new component ids. The caller sets the system's own id. */
export function createDefaultParticleSystem(): ParticleSystemDefinition {
  // Without the deep clone, new systems would share arrays such as `textures` and the presets'
  // vectors with the default.
  const system = structuredClone(DEFAULT_PARTICLE_SYSTEM);
  return {
    ...system,
    constraints: system.constraints?.map((component) => withNewId("constraint", component)),
    creators: system.creators?.map((component) => withNewId("creator", component)),
    updaters: system.updaters?.map((component) => withNewId("updater", component)),
  };
}

/**
 * Cloned so that edits to the result don't reach the table; the two getters below do the same.
 */
export function getConstraintPreset(type: ParticleConstraintType): ParticleComponent {
  return structuredClone(PARTICLE_CONSTRAINT_PRESETS[type]);
}

export function getCreatorPreset(type: ParticleCreatorType): ParticleComponent {
  return structuredClone(PARTICLE_CREATOR_PRESETS[type]);
}

export function getUpdaterPreset(type: ParticleUpdaterType): ParticleComponent {
  return structuredClone(PARTICLE_UPDATER_PRESETS[type]);
}

/** Copies a component with only those parameters that its type's preset has. */
function copyComponent(preset: ParticleComponent, component: ParticleComponent, extra: string[]): ParticleComponent {
  // `type` gets in through the preset, which has it as a key. A Lifetime component with average 3
  // and a stray radius keeps the average and loses the radius. Parameters that the component lacks
  // are not filled in from the preset.
  const names = new Set(["id", "name", ...Object.keys(preset), ...extra]);
  const fields = Object.entries(component).filter(([name, value]) => names.has(name) && value !== undefined);
  return structuredClone(Object.fromEntries(fields)) as ParticleComponent;
}

/**
 * For a type without a preset, id, name and type are still copied, whereas creators and updaters
 * give an empty object.
 */
export function copyConstraint(type: ParticleConstraintType, component: ParticleComponent): ParticleComponent {
  return copyComponent(PARTICLE_CONSTRAINT_PRESETS[type] ?? { type }, component, []);
}

/** A type that doesn't exist has nothing to copy. */
export function copyCreator(type: ParticleCreatorType, component: ParticleComponent): Partial<ParticleComponent> {
  const preset = PARTICLE_CREATOR_PRESETS[type];
  return preset ? copyComponent(preset, component, []) : {};
}

/** Most updaters may be limited to a shape. */
export function copyUpdater(type: ParticleUpdaterType, component: ParticleComponent): Partial<ParticleComponent> {
  const preset = PARTICLE_UPDATER_PRESETS[type];
  if (!preset) return {};
  // `shape` is optional and therefore in no updater preset, so it has to be let through by name.
  return copyComponent(preset, component, type === ParticleUpdaterType.SpriteAnimation ? [] : ["shape"]);
}
