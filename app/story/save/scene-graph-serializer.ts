/*
 * Turns the live objects of the engine into the scene graph records of a document.
 * `serializeObjects` and `serializeObject` call each other down the tree and leave out trimmed
 * objects with everything below them. Placement comes from the held document's definitions where
 * there are any, so callers first index these by id.
 */
import { removeAbsent } from "@app/core/util/records";
import type { RenderableRecord, SceneObjectRecord } from "../open/story.records";

type Vector = ArrayLike<number>;

/** The fields of an anatomy object in the engine that a save reads. */
export interface LiveObject {
  objectId: string;
  displayName?: string;
  layer?: number;
  transformId?: string;
  sceneNode?: { position: Vector; rotation: Vector; scale: Vector; origin: Vector };
  renderables?: readonly RenderableRecord[];
  variants?: readonly (readonly RenderableRecord[])[];
  children?: readonly LiveObject[];
}

/**
 * Just true removes an object; false and a missing entry both keep it.
 */
export type TrimMap = Readonly<Record<string, boolean>>;

const DEGREES = 180 / Math.PI;
const EPSILON = 1e-4;
const placing = ["translate", "rotate", "scale", "pivot", "constraints"] as const;

/**
 * Writes the axes that differ from the fallback, after applying the factor. A scale of (1, 2, 1)
 * with fallback 1 becomes `{ y: 2 }`, and (1, 1, 1) becomes undefined.
 */
function writeVector(vector: Vector, fallback: number, factor = 1): SceneObjectRecord["translate"] {
  const axes = (["x", "y", "z"] as const)
    .map((axis, index) => [axis, vector[index] * factor] as const)
    .filter(([, value]) => Math.abs(value - fallback) >= EPSILON);
  return axes.length ? Object.fromEntries(axes) : undefined;
}

/**
 * How the document places the object. Tweens and AR placement move the live node, so it is read only for objects that
 * the document doesn't define.
 */
function writeTransform({ transformId, sceneNode }: LiveObject, definition?: SceneObjectRecord): SceneObjectRecord {
  if (definition) return Object.fromEntries(placing.map((field) => [field, definition[field]]));
  // An object with a `transformId` gets no placement of its own from the live node.
  if (transformId || !sceneNode) return {};
  return {
    translate: writeVector(sceneNode.position, 0),
    rotate: writeVector(sceneNode.rotation, 0, DEGREES),
    scale: writeVector(sceneNode.scale, 1),
    pivot: writeVector(sceneNode.origin, 0),
  };
}

/**
 * Empty ids count as absent, but a layer of 0 is kept.
 */
function writeRenderable({ geometryId, morphId, materialId, layer }: RenderableRecord): RenderableRecord {
  return removeAbsent({
    geometryId: geometryId || undefined,
    morphId: morphId || undefined,
    materialId: materialId || undefined,
    layer,
  });
}

/** The saved record of an object and its descendants; undefined for a trimmed object. */
function serializeObject(
  object: LiveObject,
  trimmed: TrimMap,
  definitions: ReadonlyMap<string, SceneObjectRecord>,
): SceneObjectRecord | undefined {
  if (trimmed[object.objectId] === true) return undefined;
  const { objectId, displayName, layer, transformId, renderables = [], variants = [], children = [] } = object;
  // A single renderable is merged into the record itself. It is spread after the object's fields,
  // so a layer of its own replaces the object's. Several renderables go into a list instead, and a
  // lone variant isn't written.
  return removeAbsent<SceneObjectRecord>({
    objectId,
    displayName,
    layer,
    transformId: transformId || undefined,
    ...writeTransform(object, definitions.get(objectId)),
    ...(renderables.length === 1 && writeRenderable(renderables[0])),
    ...(renderables.length > 1 && { renderables: renderables.map(writeRenderable) }),
    ...(children.length && { objects: serializeObjects(children, trimmed, definitions) }),
    ...(variants.length > 1 && { variants: variants.map((variant) => variant.map(writeRenderable)) }),
  });
}

export function serializeObjects(
  objects: readonly LiveObject[],
  trimmed: TrimMap,
  definitions: ReadonlyMap<string, SceneObjectRecord>,
): SceneObjectRecord[] {
  return objects
    .map((object) => serializeObject(object, trimmed, definitions))
    .filter((record) => record !== undefined);
}

/** Every object record of a scene graph by its id. */
export function indexDefinitions(
  records: readonly SceneObjectRecord[] = [],
  index = new Map<string, SceneObjectRecord>(),
): Map<string, SceneObjectRecord> {
  // Records without an id aren't indexed, but their children are. If an id occurs twice, the later
  // record wins.
  for (const record of records) {
    if (record.objectId) index.set(record.objectId, record);
    indexDefinitions(record.objects, index);
  }
  return index;
}
