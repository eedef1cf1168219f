/*
 * Turns the light entries of an asset library into scene lights. makeLightNode splits on whether
 * an entry has `params`: with them it becomes a LegacyLightNode, placed and turned by plain x, y,
 * z records; without them, an instance of the class that LIGHT_CLASSES holds for its type.
 * DEFAULT_LIGHT_LIBRARY is a ready set of the first kind, one ambient light and three directional
 * ones in view space.
 */
import { quat, vec3 } from "gl-matrix";
import { EPSILON } from "../../core/constants";
import {
  LIGHT_CLASSES,
  LegacyLightNode,
  type LegacyLightOptions,
  type LegacyLightType,
  type LightNode,
  type LightOptions,
} from "../lights";
import type { ColorRecord, PointRecord } from "./story-document";
import { colorArray } from "../assets/material-definition";

const DEGREE = Math.PI / 180;

interface LightEntryNames {
  lightId: string;
  displayName?: string;
}

/**
 * Options as the document writes them: `mode` stands for the node's type, `space` for its
 * viewSpace flag, and colour and vectors are records that makeLegacyLight converts.
 */
type LegacyLightParams = Omit<LegacyLightOptions, "type" | "color" | "viewSpace"> & {
  mode: LegacyLightType;
  color?: ColorRecord;
  dir?: PointRecord;
  pos?: PointRecord;
  space?: string;
};

export interface LegacyLightEntry extends LightEntryNames {
  params: LegacyLightParams;
}

export interface PhysicalLightEntry extends LightEntryNames, Omit<LightOptions, "color" | "rotation"> {
  params?: undefined;
  type: string;
  color?: ColorRecord | number;
  /** Degrees. */
  rotation?: PointRecord;
}

/** A set of lights, as an asset library of kind "lights" holds it. */
export interface LightLibrary {
  lights?: (LegacyLightEntry | PhysicalLightEntry)[];
  physicalImageLight?: { imageLightId: string; intensity?: number; rotation?: PointRecord };
  toneMapping?: string;
}

/** The library id "default": light that moves with the camera. */
export const DEFAULT_LIGHT_LIBRARY: LightLibrary = {
  lights: [
    { lightId: "light0", params: { mode: "ambient", color: { r: 0.2, g: 0.2, b: 0.2 } } },
    {
      lightId: "light1",
      params: {
        mode: "dir",
        dir: { x: 1, y: 0, z: -0.5 },
        color: { r: 0.1, g: 0.1, b: 0.2 },
        diffuse: true,
        specular: true,
        space: "view",
      },
    },
    {
      lightId: "light2",
      params: {
        mode: "dir",
        dir: { x: -1, y: 0, z: 1 },
        color: { r: 0.55, g: 0.5, b: 0.5 },
        diffuse: true,
        specular: true,
        space: "view",
      },
    },
    {
      lightId: "light3",
      params: {
        mode: "dir",
        dir: { x: 0.25, y: 0, z: -1 },
        color: { r: 0.9, g: 0.9, b: 0.9 },
        diffuse: true,
        specular: false,
        space: "view",
      },
    },
  ],
};

/** A library entry as a light node; fails for a physical entry of an unknown type. */
export function makeLightNode(entry: LegacyLightEntry | PhysicalLightEntry): LegacyLightNode | LightNode {
  const name = entry.displayName ?? entry.lightId;
  return entry.params ? makeLegacyLight(name, entry.params) : makePhysicalLight(name, entry as PhysicalLightEntry);
}

function vectorOf({ x = 0, y = 0, z = 0 }: PointRecord): vec3 {
  return vec3.fromValues(x, y, z);
}

function makeLegacyLight(name: string, params: LegacyLightParams): LegacyLightNode {
  // What is taken out here is renamed or converted below; the rest, such as `diffuse` and
  // `specular`, goes to the node as it is.
  const { mode, color, dir, pos, space, ...options } = params;
  const light = new LegacyLightNode({
    ...options,
    name,
    type: mode,
    color: color && [color.r, color.g, color.b],
    viewSpace: space === "view",
  });
  // A `pos` has no effect in this mode. With dir (1, 0, −0.5) the light's position becomes (−1, 0,
  // 0.5).
  if (mode === "dir") {
    // A directional light stands where its light comes from.
    if (dir) vec3.negate(light.position, vectorOf(dir));
  } else {
    if (pos) vec3.copy(light.position, vectorOf(pos));
    if (mode === "spot" && dir) pointAlong(light.quaternion, vectorOf(dir));
  }
  return light;
}

/** The shortest turn that takes −z to the direction. */
function pointAlong(out: quat, direction: vec3): void {
  // Overwrites the caller's vector, so callers must pass one they own, as vectorOf gives.
  vec3.normalize(direction, direction);
  const axis = vec3.cross(vec3.create(), [0, 0, -1], direction);
  // The cross product vanishes when the direction lies along z, either way; the y axis then serves
  // for a turn by 0 or 180 degrees.
  if (vec3.squaredLength(axis) < EPSILON) vec3.set(axis, 0, 1, 0);
  // Rounding can push the cosine just past 1, where acos would give NaN. For (1, 0, 0) the turn is
  // 90 degrees about −y.
  const angle = Math.acos(Math.max(-1, Math.min(1, -direction[2])));
  quat.setAxisAngle(out, vec3.normalize(axis, axis), angle);
}

function makePhysicalLight(name: string, entry: PhysicalLightEntry): LightNode {
  const Light = LIGHT_CLASSES.get(entry.type);
  if (!Light) throw new Error(`Light '${entry.lightId}' has the unknown type '${entry.type}'.`);
  const { rotation } = entry;
  // The spread comes first so that the converted colour and rotation replace the entry's own. A
  // rotation of y = 90 arrives as π/2.
  return new Light({
    ...entry,
    name,
    color: colorArray(entry.color),
    rotation: rotation && vec3.scale(vec3.create(), vectorOf(rotation), DEGREE),
  });
}
