export enum ParticleCreatorType {
  DirectionalVelocity = "DirectionalVelocity",
  Lifetime = "Lifetime",
  PointPosition = "PointPosition",
  RandomVelocity = "RandomVelocity",
  SpherePosition = "SpherePosition",
  CylinderPosition = "CylinderPosition",
  CubePosition = "CubePosition",
  RandomRotation = "RandomRotation",
  RandomRotationSpeed = "RandomRotationSpeed",
  RandomScale = "RandomScale",
  SpriteAnimationDuration = "SpriteAnimationDuration",
}

export enum ParticleUpdaterType {
  AgeColorBlend = "AgeColorBlend",
  BrownianMotion = "BrownianMotion",
  UniformForce = "UniformForce",
  RadialForce = "RadialForce",
  Friction = "Friction",
  Gravity = "Gravity",
  Path = "Path",
  AxisForce = "AxisForce",
  SpriteAnimation = "SpriteAnimation",
}

export enum ParticleConstraintType {
  LifetimeKill = "LifetimeKill",
  LifetimeStop = "LifetimeStop",
  PathKill = "PathKill",
  PathStop = "PathStop",
  PathRadius = "PathRadius",
  ShapeBounce = "ShapeBounce",
  ShapeKill = "ShapeKill",
  ShapeStop = "ShapeStop",
}

export enum ParticleShape {
  Sphere = "Sphere",
  Plane = "Plane",
  Cube = "Cube",
  Cylinder = "Cylinder",
}

export enum ParticleDirection {
  In = "in",
  Out = "out",
}

/** A creator, updater or constraint: its type and that type's parameters. */
export interface ParticleComponent<Type extends string = string> {
  id?: string;
  name?: string;
  type: Type;
  [parameter: string]: unknown;
}

export interface ParticleProperties {
  layer?: number;
  depthMask?: boolean;
  roundPoints?: boolean;
  perspectivePoints?: boolean;
  addAlpha?: boolean;
}

/** A cloud of point sprites, as the story document holds it. */
export interface ParticleSystemDefinition {
  id: string;
  name?: string;
  /** most particles alive at once */
  numParticles: number;
  pointSize?: number;
  /** particles per second */
  emissionAverage?: number;
  emissionVariance?: number;
  maxSpeed?: number;
  spriteRows?: number;
  spriteCols?: number;
  spriteStartFrame?: number;
  spriteEndFrame?: number;
  properties?: ParticleProperties;
  creators?: ParticleComponent[];
  updaters?: ParticleComponent[];
  constraints?: ParticleComponent[];
  materialId?: string;
  material?: Record<string, unknown>;
  textures?: { src: string; applyTo?: string }[];
}

/** chapter id → system id root → id of the system that animations drive in that chapter */
export type TweenParticleLookup = Record<string, Record<string, string>>;

export interface ParticleSelection {
  selectedParticle?: string;
  /** indexes into the selected system's components; -1 or absent for none */
  selectedConstraint?: number;
  selectedCreator?: number;
  selectedUpdater?: number;
}

/** State `engineParticles`. */
export interface EngineParticlesStateModel {
  particleSystems: Record<string, ParticleSystemDefinition>;
  /** chapter id → system ids in order */
  assignedParticles: Record<string, string[]>;
  /** chapter id → system id → visible; only an explicit false hides */
  visibleParticleSystems: Record<string, Record<string, boolean>>;
  tweenParticleLookup: TweenParticleLookup;
  particleSelection: ParticleSelection;
}

/** Old systems carry a material without a workflow, and with it texture sources of their own. */
export function isLegacyParticleSystem(definition: ParticleSystemDefinition): boolean {
  return !!definition.material && !("workflow" in definition.material);
}
