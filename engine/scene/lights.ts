/*
 * Defines two families of light nodes that get their place in the scene from `SceneNode`. A legacy
 * light is one class whose kind is a field that can be changed at any time. In the physical family
 * the kind belongs to the class, and a getter reports it. The constructors fill in defaults and
 * copy the colour, and the map at the end finds the physical class for a type name.
 */
import { vec3 } from "gl-matrix";
import { SceneNode, type SceneNodeOptions } from "./scene-node";

/**
 * These names differ from those of the physical lights: "dir" is not a key of `LIGHT_CLASSES`,
 * while "directional" is.
 */
export type LegacyLightType = "ambient" | "dir" | "point" | "spot";

export interface LegacyLightOptions extends SceneNodeOptions {
  castShadow?: boolean;
  type?: LegacyLightType;
  color?: ArrayLike<number>;
  diffuse?: boolean;
  specular?: boolean;
  innerCone?: number;
  outerCone?: number;
  constantAttenuation?: number;
  linearAttenuation?: number;
  quadraticAttenuation?: number;
  /** Placed in view space: the light moves with the camera. */
  viewSpace?: boolean;
}

/**
 * Without a colour the light is white, but a channel missing from a given colour counts as 0: [1,
 * 0.5] becomes (1, 0.5, 0). The result is a new vector, so lights made from the same options don't
 * share one.
 */
function copyColor(color: ArrayLike<number> | undefined): vec3 {
  return color ? vec3.fromValues(color[0] ?? 0, color[1] ?? 0, color[2] ?? 0) : vec3.fromValues(1, 1, 1);
}

/** A light of the phong and metallic materials. */
export class LegacyLightNode extends SceneNode {
  castShadow: boolean;
  type: LegacyLightType;
  color: vec3;
  diffuse: boolean;
  specular: boolean;
  innerCone: number;
  outerCone: number;
  constantAttenuation: number;
  linearAttenuation: number;
  quadraticAttenuation: number;
  viewSpace: boolean;

  constructor(options: LegacyLightOptions = {}) {
    super(options);
    // The defaults here replace only null and undefined, so an explicit false or 0 is kept.
    this.castShadow = options.castShadow ?? true;
    this.type = options.type ?? "dir";
    this.color = copyColor(options.color);
    this.diffuse = options.diffuse ?? true;
    this.specular = options.specular ?? true;
    this.innerCone = options.innerCone ?? 0.25;
    this.outerCone = options.outerCone ?? 0;
    this.constantAttenuation = options.constantAttenuation ?? 0;
    this.linearAttenuation = options.linearAttenuation ?? 0;
    this.quadraticAttenuation = options.quadraticAttenuation ?? 0;
    this.viewSpace = options.viewSpace ?? false;
  }
}

export type LightType = "" | "ambient" | "directional" | "point" | "spot";

export interface LightOptions extends SceneNodeOptions {
  castShadow?: boolean;
  intensity?: number;
  color?: ArrayLike<number>;
}

/** A light of the physical materials. */
export class LightNode extends SceneNode {
  castShadow: boolean;
  intensity: number;
  color: vec3;

  constructor(options: LightOptions = {}) {
    super(options);
    this.castShadow = options.castShadow ?? true;
    // An intensity of 0 is kept and does not turn into 1.
    this.intensity = options.intensity ?? 1;
    this.color = copyColor(options.color);
  }

  /**
   * A getter without a setter: the kind follows from the class and can't be assigned. Subclasses
   * override it with their own name.
   */
  get type(): LightType {
    return "";
  }
}

export class AmbientLightNode extends LightNode {
  override get type(): LightType {
    return "ambient";
  }
}

export class DirectionalLightNode extends LightNode {
  override get type(): LightType {
    return "directional";
  }
}

export class PointLightNode extends LightNode {
  override get type(): LightType {
    return "point";
  }
}

export interface SpotLightOptions extends LightOptions {
  outerConeAngle?: number;
  penumbraAngle?: number;
}

export class SpotLightNode extends LightNode {
  /** Radians from the axis to the edge of the cone. */
  outerConeAngle: number;
  penumbraAngle: number;

  constructor(options: SpotLightOptions = {}) {
    super(options);
    // The angle counts from the axis, so the default of 45 degrees makes a cone 90 degrees wide in
    // all.
    this.outerConeAngle = options.outerConeAngle ?? Math.PI / 4;
    this.penumbraAngle = options.penumbraAngle ?? 0;
  }

  override get type(): LightType {
    return "spot";
  }
}

/** Light class for each `type` of a physical light-library entry. */
export const LIGHT_CLASSES: ReadonlyMap<string, new (options?: SpotLightOptions) => LightNode> = new Map([
  ["ambient", AmbientLightNode],
  ["directional", DirectionalLightNode],
  ["point", PointLightNode],
  ["spot", SpotLightNode],
]);
