/*
 * Writes the values of a mesh's modifiers into uniforms whose names end in the modifier's place in
 * the sorted order. That order comes from `sortModifiers`, so the numbers must match those in the
 * shader built for the same modifiers. Range, fresnel and value are independent parts, and an
 * absent one writes nothing.
 */
import { vec3, type ReadonlyVec3 } from "gl-matrix";
import type { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import type { SceneNode } from "../../scene/scene-node";
import type { UniformRecord } from "./program-uniforms";
import { meanScale } from "../shaders/mesh-alpha-mode";
import { sortModifiers } from "../shaders/chunks/modifier-chunks";

/** A change of a mesh's final colour: by a value or by the angle of view, everywhere or within a sphere. */
interface Modifier {
  applyTo: string;
  value?: number | ArrayLike<number>;
  priority?: number;
  /**
   * Centre and radii are measured in the space of `parent`, or in the world if there is none.
   */
  range?: { center: ReadonlyVec3; minRadius: number; maxRadius: number };
  fresnel?: {
    center: number | ArrayLike<number>;
    edge: number | ArrayLike<number>;
    centerBias?: number;
    edgeBias?: number;
    power?: number;
  };
  parent?: SceneNode;
}

/**
 * Reused by each call and emptied at its end, so that it keeps no modifiers alive between calls.
 */
const sorted: Modifier[] = [];

/** Writes the values of a mesh's modifiers, numbered in the order in which its program applies them. */
export function setModifierUniforms(uniforms: UniformRecord, mesh: KestrovaneMeshNode): void {
  sortModifiers(mesh.modifiers.values() as Iterable<Modifier>, sorted).forEach((modifier, i) => {
    if (modifier.range) setRange(uniforms, i, modifier.range, modifier.parent);
    if (modifier.fresnel) setFresnel(uniforms, i, modifier.fresnel);
    const { value, applyTo } = modifier;
    // Range and fresnel are already written here, and the skipped modifier still keeps its number.
    if (value === undefined || value === null) return;
    // Contrast is given as a difference from 1: a value of 0.2 is sent as 1.2, and 0 as 1.
    if (typeof value === "number") uniforms[`modifierValue${i}`] = value + (applyTo === "contrast" ? 1 : 0);
    else uniforms[`modifierColorValue${i}`] = value;
  });
  sorted.length = 0;
}

function setRange(uniforms: UniformRecord, i: number, range: NonNullable<Modifier["range"]>, parent?: SceneNode): void {
  const { center, minRadius, maxRadius } = range;
  // A copy, because the transform below writes in place and would otherwise move the modifier's
  // own centre.
  const place = vec3.clone(center);
  let scale = 1;
  if (parent) {
    parent.updateWorldMatrix();
    vec3.transformMat4(place, place, parent.worldMatrix);
    scale = meanScale(parent);
  }
  uniforms[`modifierCenter${i}`] = place;
  // Sent as the inner radius and the width of the transition: radii 2 and 5 at scale 2 become 4
  // and 6.
  uniforms[`modifierRadius${i}`] = [minRadius * scale, (maxRadius - minRadius) * scale];
}

function setFresnel(uniforms: UniformRecord, i: number, fresnel: NonNullable<Modifier["fresnel"]>): void {
  uniforms[`modifierFresnelCenter${i}`] = asList(fresnel.center);
  uniforms[`modifierFresnelEdge${i}`] = asList(fresnel.edge);
  uniforms[`modifierFresnelBiasCenter${i}`] = fresnel.centerBias ?? 1;
  uniforms[`modifierFresnelBiasEdge${i}`] = fresnel.edgeBias ?? 0;
  uniforms[`modifierFresnelPower${i}`] = fresnel.power ?? 1;
}

/**
 * A single number fills the first component only: 0.5 becomes 0.5, 0, 0.
 */
const asList = (value: number | ArrayLike<number>): number[] =>
  typeof value === "number" ? [value, 0, 0] : Array.from(value);
