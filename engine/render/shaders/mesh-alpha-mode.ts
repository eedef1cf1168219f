import { vec3, type ReadonlyVec3, type ReadonlyVec4 } from "gl-matrix";
import { boundsSphereDistance } from "../../scene/picking/aabb";
import type { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import { LegacyMaterial, type BaseColorMaterial, type Material } from "../../scene/materials";
import { clamp, planeDistanceToPoint } from "../../core/math";
import { vec3Pool } from "../../core/pool";
import type { SceneNode } from "../../scene/scene-node";
import type { FresnelRecord } from "./chunks/fresnel-chunks";

export enum MeshAlphaModeEnum {
  /** Drawn in the opaque pass. */
  opaque = "opaque",
  /** Drawn in the blended pass. */
  blend = "blend",
  /** Drawn in both passes, each of which keeps its own fragments. */
  test = "test",
  hidden = "hidden",
}

export interface AlphaModeOptions {
  noDepthMask?: boolean;
  orderDependent?: boolean;
  /** Whether partly transparent meshes are drawn in both passes. */
  twoPass?: boolean;
  /** How many clipping planes the hardware cuts by itself. */
  maxClipDistances?: number;
}

/** Keeps the side of positive distance; the surface fades in over `fade`. */
export interface ClippingPlane {
  plane: ReadonlyVec4;
  fade: number;
}

interface AlphaModifier {
  applyTo: string;
  value?: number;
  range?: { center: ReadonlyVec3; minRadius: number; maxRadius: number };
  fresnel?: { center: number; edge: number };
  parent?: SceneNode;
}

/** The range of alpha that a mesh's fragments can take. */
interface AlphaBounds {
  low: number;
  high: number;
}

/** Scratch, so that nothing is allocated for each mesh and frame. */
const alpha: AlphaBounds = { low: 1, high: 1 };
const range: AlphaBounds = { low: 1, high: 1 };

/** Decides in which pass a mesh is drawn. Brings its world matrix and bounds up to date. */
export function meshAlphaMode(
  mesh: KestrovaneMeshNode,
  clippingPlanes: readonly ClippingPlane[] = [],
  { twoPass = false, maxClipDistances = 0 }: AlphaModeOptions = {},
): MeshAlphaModeEnum {
  const { hidden, opaque, blend, test } = MeshAlphaModeEnum;
  const { geometry, material } = mesh;
  if (!mesh.visible || !geometry || !material || geometry.count === 0) return hidden;
  mesh.updateWorldMatrix();
  if (!mesh.renderable) return hidden;

  const translucent = twoPass ? test : blend;
  mesh.updateWorldBounds();
  let mode = mesh.clippable ? clippedMode(mesh, clippingPlanes, translucent, maxClipDistances) : opaque;
  if (mode === hidden) return hidden;

  alpha.low = alpha.high = material.opacity;
  if (geometry.attributes["normal"]) widenByGlass(material);
  if (mode !== translucent && hasAlphaTextures(material)) {
    mode = translucent;
    alpha.low = 0;
    alpha.high = 1;
  }
  if (!applyFresnels(material)) return hidden;
  if (geometry.attributes["color"]) mode = blend;
  applyOpacityModifiers(mesh);

  if (alpha.high <= 0) return hidden;
  if (alpha.low < 1) return !twoPass || alpha.high < 1 ? blend : test;
  return mode;
}

/** Hidden behind any plane; translucent where a plane fades or must be cut by the fragment stage. */
function clippedMode(
  { worldBounds: { min, max } }: KestrovaneMeshNode,
  planes: readonly ClippingPlane[],
  translucent: MeshAlphaModeEnum,
  maxClipDistances: number,
): MeshAlphaModeEnum {
  let mode = MeshAlphaModeEnum.opaque;
  const corner = vec3Pool.get();
  for (let i = 0; i < planes.length; i++) {
    const { plane, fade } = planes[i];
    for (let axis = 0; axis < 3; axis++) corner[axis] = plane[axis] > 0 ? max[axis] : min[axis];
    if (planeDistanceToPoint(plane, corner) <= 0) {
      mode = MeshAlphaModeEnum.hidden;
      break;
    }
    if (mode !== MeshAlphaModeEnum.opaque || (fade <= 0 && i < maxClipDistances)) continue;
    for (let axis = 0; axis < 3; axis++) corner[axis] = plane[axis] < 0 ? max[axis] : min[axis];
    if (planeDistanceToPoint(plane, corner) < fade) mode = translucent;
  }
  vec3Pool.release(corner);
  return mode;
}

/** Glass raises alpha where the surface is seen edge-on. */
function widenByGlass(material: Material): void {
  if (!(material instanceof LegacyMaterial) || material.opacity >= 1) return;
  const edge = material.glassFactor * material.murkiness;
  const center = material.glassFactor * (material.murkiness - 1);
  alpha.low = Math.max(Math.min(edge, center), alpha.low);
  alpha.high = Math.max(Math.max(edge, center), alpha.high);
}

function hasAlphaTextures(material: Material): boolean {
  if (!(material instanceof LegacyMaterial)) return ((material as BaseColorMaterial).opacityMaps?.length ?? 0) > 0;
  return material.textures.some(({ applyTo }) => applyTo === "alpha" || applyTo === "transparency");
}

type AlphaFresnels = Partial<Record<"transparencyFresnel" | "alphaFresnel" | "opacityFresnel", FresnelRecord>>;

/** False when a fresnel leaves nothing to see. */
function applyFresnels(material: Material): boolean {
  const { transparencyFresnel, alphaFresnel, opacityFresnel } = material as AlphaFresnels;
  if (transparencyFresnel) {
    const { low, high } = alpha;
    alpha.low = 1 - high;
    alpha.high = 1 - low;
    combine(transparencyFresnel);
    const transparencyLow = alpha.low;
    alpha.low = clamp(1 - alpha.high);
    alpha.high = clamp(1 - transparencyLow);
    if (alpha.high === 0) return false;
  }
  return applyAlphaFresnel(alphaFresnel) && applyAlphaFresnel(opacityFresnel);
}

function applyAlphaFresnel(fresnel: FresnelRecord | undefined): boolean {
  if (!fresnel) return true;
  combine(fresnel);
  alpha.low = clamp(alpha.low);
  alpha.high = clamp(alpha.high);
  return alpha.high !== 0;
}

function combine({ blendMode, gradientStops, center, edge }: FresnelRecord): void {
  if (gradientStops) {
    range.low = Infinity;
    range.high = -Infinity;
    for (const { value } of gradientStops) extendRange(value ?? 1);
  } else {
    setRange((center as number) ?? 1, (edge as number) ?? 1);
  }
  if (blendMode === "add") {
    alpha.low += range.low;
    alpha.high += range.high;
  } else {
    alpha.low *= range.low;
    alpha.high *= range.high;
  }
}

function applyOpacityModifiers(mesh: KestrovaneMeshNode): void {
  if (mesh.modifiers.size === 0) return;
  for (const modifier of mesh.modifiers.values() as Iterable<AlphaModifier>) {
    if (modifier.applyTo !== "opacity") continue;
    const { value = 1, fresnel } = modifier;
    // Outside its range a modifier changes nothing.
    if (modifier.range && fresnel)
      setRange(Math.min(fresnel.center, fresnel.edge, 1), Math.max(fresnel.center, fresnel.edge, 1));
    else if (modifier.range) setRangedFactor(mesh, modifier);
    else if (fresnel) setRange(fresnel.center, fresnel.edge);
    else setRange(value, value);
    alpha.low *= range.low;
    alpha.high *= range.high;
  }
}

/** The factors that a modifier limited to a sphere can take within the mesh's bounds. */
function setRangedFactor({ worldBounds: { min, max } }: KestrovaneMeshNode, modifier: AlphaModifier): void {
  const { value = 1, parent } = modifier;
  const { center: localCenter, minRadius, maxRadius } = modifier.range!;
  const center = vec3.copy(vec3Pool.get(), localCenter);
  let scale = 1;
  if (parent) {
    parent.updateWorldMatrix();
    scale = meanScale(parent);
    vec3.transformMat4(center, center, parent.worldMatrix);
  }
  // Radii given the wrong way round turn the sphere inside out.
  const swapped = minRadius > maxRadius;
  const innerRadius = (swapped ? maxRadius : minRadius) * scale;
  const outerRadius = (swapped ? minRadius : maxRadius) * scale;
  const innerValue = swapped ? 1 : value;
  const outerValue = swapped ? value : 1;

  if (boundsSphereDistance(min, max, center, Infinity) >= outerRadius) {
    setRange(outerValue, outerValue);
  } else if (vec3.distance(min, center) <= innerRadius && vec3.distance(max, center) <= innerRadius) {
    setRange(innerValue, innerValue);
  } else {
    setRange(value, 1);
  }
  vec3Pool.release(center);
}

/** The mean of a node's three world scale factors. */
export function meanScale({ worldMatrix: m }: SceneNode): number {
  return (Math.hypot(m[0], m[1], m[2]) + Math.hypot(m[4], m[5], m[6]) + Math.hypot(m[8], m[9], m[10])) / 3;
}

function setRange(a: number, b: number): void {
  range.low = Math.min(a, b);
  range.high = Math.max(a, b);
}

function extendRange(value: number): void {
  range.low = Math.min(range.low, value);
  range.high = Math.max(range.high, value);
}
