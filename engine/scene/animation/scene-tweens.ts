/*
 * Carries tween values over to the anatomy objects and the camera of a chapter. Object ids are
 * resolved once, in the constructors, by way of the timeline's id, the chapter's copies and its
 * flags of offered objects; an update without a target does nothing. Transforms, paint and camera
 * are written at once. Visibility is only noted in the update's context, so after the switches
 * have run, the caller must pass the same context to resolveShownChanges.
 */
import { vec3 } from "gl-matrix";
import { KESTROVANE_SCENE_SCALE } from "../../core/constants";
import type { SceneNode } from "../scene-node";
import type { KestrovaneAnatomyObject } from "../story/anatomy-object";
import type { PaintKey } from "../story/object-states";
import { Switch, Tween, keepOriginal, type ComponentValues, type UpdateContext } from "./animation";
import type { TweenDefinition } from "./tween-library";
import type { KestrovaneChapter } from "../story/chapter";

const DEGREE = Math.PI / 180;

/** Ids with a "." or "-" name an object as they are; others belong to the timeline's own story. */
function prefixObjectId(timelineId: string, id: string): string {
  // On the timeline "demo", "jaw" becomes "demo-jaw", while "body-jaw" stays as it is.
  return /[.-]/.test(id) ? id : `${timelineId}-${id}`;
}

/**
 * Tries the id, or the chapter's copy of it, then the same object in a copied state. If both fail
 * it still returns an object that exists but isn't offered, so a result doesn't prove that the
 * chapter offers it.
 */
function findObject(chapter: KestrovaneChapter, timelineId: string, id: string): KestrovaneAnatomyObject | undefined {
  const objects = chapter.story.anatomySceneGraph.anatomyObjects;
  const { availableObjects, customData } = chapter.definition;
  const namedId = prefixObjectId(timelineId, id);
  const objectId = customData?.objectCopies?.[namedId] ?? namedId;
  const object = objects.get(objectId);
  if (object && isOffered(object, availableObjects)) return object;
  return findInCopiedState(objects, availableObjects, objectId) ?? object;
}

/** An object without a flag of its own has that of the group above it. */
function isOffered({ objectId, parent }: KestrovaneAnatomyObject, flags: Record<string, boolean> = {}): boolean {
  // The nearest flag on the way up decides, even if it is false; with none up to the root, the
  // object counts as offered. For { body: false, jaw: true }, a jaw inside the body is offered and
  // its other parts are not.
  return flags[objectId] ?? (!parent || isOffered(parent, flags));
}

/**
 * A story saved with copied content states has its objects under the copies' names, while tween libraries keep the old
 * ones: "body-jaw" then means "copy-jaw". A chapter that still offers objects of the old state just lacks this one.
 */
function findInCopiedState(
  objects: ReadonlyMap<string, KestrovaneAnatomyObject>,
  availableObjects: Record<string, boolean> | undefined,
  objectId: string,
): KestrovaneAnatomyObject | undefined {
  const state = stateOf(objectId);
  // Keeps the hyphen: "body-jaw" gives "body" and "-jaw", ready to be put behind another state.
  const name = objectId.slice(state.length);
  let copy: KestrovaneAnatomyObject | undefined;
  // Runs for each tween of an object that isn't offered, so it ends at the first offered one of the same state.
  for (const other of objects.values()) {
    if (!isOffered(other, availableObjects)) continue;
    const otherState = stateOf(other.objectId);
    // The search can't stop at the first copy it finds, because an offered object of the old state
    // may still follow and rules the copy out.
    if (otherState === state) return undefined;
    // The first offered state that has such an object wins; later ones don't replace it.
    copy ??= objects.get(otherState + name);
  }
  return copy;
}

function stateOf(objectId: string): string {
  // An id without a hyphen is its own state.
  return objectId.split("-", 1)[0];
}

/**
 * Maps a tween's property to the node's vector and the factor for its numbers: a "rotate" of 90 is
 * stored as about 1.5708 radians.
 */
const NODE_VECTORS = new Map<string, { vector: "position" | "scale" | "origin" | "rotation"; factor: number }>([
  ["translate", { vector: "position", factor: 1 }],
  ["scale", { vector: "scale", factor: 1 }],
  ["pivot", { vector: "origin", factor: 1 }],
  ["rotate", { vector: "rotation", factor: DEGREE }],
]);
const AXES = ["x", "y", "z"] as const;

/** Moves, turns and scales an anatomy object. */
export class TransformTween extends Tween {
  private readonly object: KestrovaneAnatomyObject | undefined;

  constructor(definition: TweenDefinition, chapter: KestrovaneChapter, name: string, timelineId: string) {
    super(definition, name);
    this.object = findObject(chapter, timelineId, definition.objectId ?? "");
  }

  override rest(): void {
    // Works from the object, not from tween values, so it needs no update before it.
    this.object?.resetTransform();
  }

  override update(time: number): void {
    const node = this.object?.sceneNode;
    if (!node) return;
    super.update(time);
    let moved = false;
    for (const property in this.value) {
      const target = NODE_VECTORS.get(property);
      // Properties that aren't part of a transform are ignored.
      if (!target) continue;
      const vector = node[target.vector];
      const components = this.value[property] as ComponentValues;
      for (let axis = 0; axis < 3; axis++) {
        const component = components[AXES[axis]];
        // An axis that the tween leaves out keeps its present value.
        if (component === undefined) continue;
        // Read back from the vector: 0.1 is stored as about 0.100000001, so a comparison with the
        // unrounded number would report a move at each update.
        const previous = vector[axis];
        vector[axis] = component * target.factor;
        // Compared after the write, which rounds to single precision.
        if (vector[axis] !== previous) moved = true;
      }
    }
    // Once for all axes, and not at all for a tween that holds still.
    if (moved) node.dirtyMatrix();
  }
}

const PAINT_PROPERTIES = new Map<string, PaintKey>([
  ["tnt", "tintColor"],
  ["brt", "brightness"],
  ["sat", "saturation"],
  ["o", "opacity"],
  ["cst", "contrast"],
]);

/** Paints anatomy objects within a range around a point. */
export class ObjectAttributeTween extends Tween {
  private readonly objects: KestrovaneAnatomyObject[] = [];
  private readonly parent: SceneNode;

  constructor(
    definition: TweenDefinition,
    chapter: KestrovaneChapter,
    private readonly name: string,
    timelineId: string,
  ) {
    super(definition, name);
    this.parent = chapter.contentNode;
    // A list takes precedence over the single id. Missing objects are reported and left out, and
    // the rest are still painted.
    for (const id of definition.objectIds ?? [definition.objectId ?? ""]) {
      const object = findObject(chapter, timelineId, id);
      if (object) this.objects.push(object);
      else console.warn(`missing tween target object: ${id}`);
    }
  }

  override update(time: number): void {
    if (this.objects.length === 0) return;
    super.update(time);
    for (const property in this.value) {
      const applyTo = PAINT_PROPERTIES.get(property);
      // The tween's name is part of the key, so tweens of different names can paint the same
      // property of an object side by side: "o-fade" and "o-glow" are two modifiers.
      if (applyTo) this.paint(`${property}-${this.name}`, applyTo, this.value[property] as ComponentValues);
    }
  }

  override rest(): void {
    for (const property in this.value) {
      // Builds the same keys as update does, from the properties of the current value.
      for (const object of this.objects) object.modifiers.delete(`${property}-${this.name}`);
    }
  }

  private paint(key: string, applyTo: PaintKey, { x, y, z, r, g, b, val, rmin, rmax }: ComponentValues): void {
    const isTint = applyTo === "tintColor";
    // Without a center or a value there is nothing to paint, and the modifier of an earlier update
    // must not linger. Only x and r or val are tested; the other components have to come with
    // them.
    if (x === undefined || typeof (isTint ? r : val) !== "number") {
      for (const object of this.objects) object.modifiers.delete(key);
      return;
    }
    // One modifier object serves all the targets, so a change to it would show on each of them.
    const modifier = {
      applyTo,
      value: isTint ? [r!, g!, b!] : val!,
      range: { center: [x, y!, z!], minRadius: rmin!, maxRadius: rmax! },
      parent: this.parent,
      priority: 0,
    };
    for (const object of this.objects) object.modifiers.set(key, modifier);
  }
}

function isPoint(values: ComponentValues | undefined): values is { x: number; y: number; z: number } {
  // One test covers all three: a missing component makes the sum NaN, as in 1 + 2 + undefined.
  return values !== undefined && Number.isFinite(values.x + values.y + values.z);
}

/** Moves the story's camera. */
export class CameraTween extends Tween {
  constructor(
    definition: TweenDefinition,
    private readonly chapter: KestrovaneChapter,
    name: string,
  ) {
    super(definition, name);
  }

  override update(time: number): void {
    const controller = this.chapter.story.cameraController;
    if (!controller) return;
    super.update(time);
    // Each of the three may be absent, and the camera then keeps that part as it was.
    const { eye, look, up } = this.value as Record<string, ComponentValues>;
    const scale = KESTROVANE_SCENE_SCALE;
    if (isPoint(eye)) controller.setPosition(eye.x * scale, eye.y * scale, eye.z * scale);
    if (isPoint(look)) {
      controller.setTarget(look.x * scale, look.y * scale, look.z * scale);
      // Comes after setTarget because it reads the target from the controller.
      vec3.copy(controller.center, controller.target);
    }
    // A direction, so it isn't scaled as the two points are.
    if (isPoint(up)) controller.setUp(up.x, up.y, up.z);
  }
}

function visitSubtree(object: KestrovaneAnatomyObject, visit: (object: KestrovaneAnatomyObject) => void): void {
  // Parents come before their children.
  visit(object);
  for (const child of object.children) visitSubtree(child, visit);
}

/** Shows and hides an anatomy object with all that it contains. */
export class ObjectAttributeSwitch extends Switch {
  private readonly object: KestrovaneAnatomyObject | undefined;

  constructor(
    definition: TweenDefinition,
    private readonly chapter: KestrovaneChapter,
    name: string,
    timelineId: string,
  ) {
    super(definition, name);
    this.object = findObject(chapter, timelineId, definition.objectId ?? "");
  }

  override update(time: number, context: UpdateContext = {}): void {
    if (!this.object) return;
    super.update(time);
    const attributes = this.value["attr"] as unknown as { shown?: boolean; pickable?: boolean } | undefined;
    if (!attributes) return;
    const { shown, pickable } = attributes;
    // The switches of one update share this list through the context, and its order is the order
    // in which they ran.
    const changes = (context.shownChanges ??= []);
    const { showObjects } = this.chapter.definition;
    if (shown !== undefined) {
      visitSubtree(this.object, (object) => {
        // An object the chapter marks false gets no change, but the walk still goes on to its
        // children.
        if (showObjects?.[object.objectId] !== false) changes.push([object, shown]);
      });
    }
    // Undefined means that the switch leaves this alone, whereas false turns it off.
    if (pickable === undefined) return;
    visitSubtree(this.object, (object) => {
      keepOriginal(context, object, "pickable");
      object.pickable = pickable;
    });
  }
}

/**
 * Empty between calls; it lives here only to be used again by the next one.
 */
const resolved = new Map<KestrovaneAnatomyObject, boolean>();

/** Applies what the switches of an update noted: an object that one of them hides stays hidden. */
export function resolveShownChanges(context: UpdateContext): void {
  const changes = context.shownChanges;
  if (!changes?.length) return;
  // For one object, true, false, true ends as false: the last true meets the stored false. The
  // order of the switches therefore doesn't matter.
  for (const [object, shown] of changes) resolved.set(object, shown && resolved.get(object) !== false);
  // Empties the context's own array, so a context that is used again doesn't repeat old changes.
  changes.length = 0;
  // Copied and cleared before the first write, so a call made during those writes would start with
  // an empty map.
  const shownObjects = [...resolved];
  resolved.clear();
  for (const [object, shown] of shownObjects) {
    keepOriginal(context, object, "shown");
    object.shown = shown;
  }
}
