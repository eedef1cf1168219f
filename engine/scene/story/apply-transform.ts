import { quat, vec3 } from "gl-matrix";
import type { SceneNode } from "../scene-node";
import type { PointRecord, TransformRecord } from "./story-document";

const DEGREE = Math.PI / 180;

function copyPoint(out: vec3, point: PointRecord, missing: number): void {
  vec3.set(out, point.x ?? missing, point.y ?? missing, point.z ?? missing);
}

/** Places a node whose `rotationSource` is "euler"; turns of 0 degrees leave the node's own turn. */
export function applyTransform(node: SceneNode, transform: TransformRecord): void {
  if (writeTransform(node, transform)) node.dirtyMatrix();
}

function writeTransform(node: SceneNode, { rotate, scale, translate, pivot, constraints }: TransformRecord): boolean {
  if (rotate) {
    if (rotate.x) node.rotation[0] = rotate.x * DEGREE;
    if (rotate.y) node.rotation[1] = rotate.y * DEGREE;
    if (rotate.z) node.rotation[2] = rotate.z * DEGREE;
  }
  if (scale) copyPoint(node.scale, scale, 1);
  if (translate) copyPoint(node.position, translate, 0);
  if (pivot) copyPoint(node.origin, pivot, 0);
  if (constraints?.copyRotation) addConstraint(node, "copyRotation");
  if (constraints?.copyPosition) addConstraint(node, "copyPosition");
  return Boolean(rotate ?? scale ?? translate ?? pivot);
}

/** A transform is applied again whenever its object is reset, a constraint only once. */
function addConstraint(node: SceneNode, type: string): void {
  if (!node.constraints.some((constraint) => constraint.type === type)) node.constraints.push({ type });
}

const before = { position: vec3.create(), origin: vec3.create(), scale: vec3.create(), rotation: vec3.create() };
const noTurn = quat.create();

/**
 * Puts a node back to where the transforms place it. A node that stands there already stays clean: changing
 * chapters resets every object of a story, and most of them never moved.
 */
export function resetTransform(node: SceneNode, ...transforms: (TransformRecord | undefined)[]): void {
  const { position, origin, scale, rotation } = node;
  vec3.copy(before.position, position);
  vec3.copy(before.origin, origin);
  vec3.copy(before.scale, scale);
  vec3.copy(before.rotation, rotation);
  let moved = false;
  vec3.zero(position);
  // An animation may have moved the pivot, about which other chapters turn the node.
  vec3.zero(origin);
  vec3.set(scale, 1, 1, 1);
  if (node.rotationSource === "euler") {
    vec3.zero(rotation);
  } else if (!quat.exactEquals(node.quaternion, noTurn)) {
    quat.identity(node.quaternion);
    moved = true;
  }
  for (const transform of transforms) if (transform) writeTransform(node, transform);
  moved ||=
    !vec3.exactEquals(before.position, position) ||
    !vec3.exactEquals(before.origin, origin) ||
    !vec3.exactEquals(before.scale, scale) ||
    !vec3.exactEquals(before.rotation, rotation);
  if (moved) node.dirtyMatrix();
}
