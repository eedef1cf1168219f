import { deepCopy } from "../../core/deep-copy";
import { isTypedArray } from "../../core/functions";
import { clamp } from "../../core/math";
import { MultiKeyMap } from "../../core/multi-key-map";
import type { Material } from "../materials";
import type { KestrovaneAnatomyObject } from "../story/anatomy-object";
import { findKeyFrameIndex, makeKeyFrameInterpolator, plainValue, type KeyValue } from "./key-frames";
import type { TargetRecord, TweenDefinition } from "./tween-library";

/** Shared by all updates of a chapter's animation; switches note here what they show and hide. */
export interface UpdateContext {
  shownChanges?: [object: KestrovaneAnatomyObject, shown: boolean][];
  /** Undo what tweens did; keyed by the changed object and its member. */
  restorers?: MultiKeyMap<() => void, [owner: object, member: string]>;
}

/** Notes a member of an object as it is before the first change by the chapter's animation. */
export function keepOriginal(
  context: UpdateContext,
  owner: object,
  member: string,
  material?: Material,
  change = member,
): void {
  if (context.restorers?.has(owner, member)) return;
  const members = owner as Record<string, unknown>;
  const original = deepCopy(members[member]);
  keepRestorer(context, owner, member, () => {
    if (isTypedArray(original)) (members[member] as Float32Array).set(original);
    else members[member] = original;
    material?.changed(change);
  });
}

/** Notes how to take back changes that no member of the object holds; the first note counts. */
export function keepRestorer(context: UpdateContext, owner: object, what: string, restore: () => void): void {
  const restorers = (context.restorers ??= new MultiKeyMap());
  if (!restorers.has(owner, what)) restorers.set(owner, what, restore);
}

type Operation = (time: number) => unknown;
type Operations = Record<string, Operation>;
/** A field of a list element: a number, or a record of numbers such as a colour. */
type ElementOperations = Record<string, Operation | Operations>;

/** The stretch between two keys. */
export interface KeyFrame {
  time: number;
  endTime: number;
  operations: Record<string, Operations | ElementOperations[]>;
}

export type ComponentValues = Record<string, number>;
export type ElementValues = Record<string, number | ComponentValues>;

/** A keyframed track of named properties. */
export class Animation {
  readonly keyFrames: KeyFrame[] = [];
  /** Current values of each property: a record of components, or a list of element records. */
  readonly value: Record<string, ComponentValues | ElementValues[]> = {};
  keyFrameIndex = 0;

  constructor(readonly targetData: TweenDefinition) {}

  update(time: number, _context?: UpdateContext): void {
    const { keyFrames } = this;
    if (keyFrames.length === 0) return;
    this.keyFrameIndex = clamp(findKeyFrameIndex(keyFrames, time, this.keyFrameIndex), 0, keyFrames.length - 1);
    const { operations } = keyFrames[this.keyFrameIndex];
    for (const property in operations) {
      const operation = operations[property];
      if (Array.isArray(operation)) evaluateElements(operation, this.value[property] as ElementValues[], time);
      else evaluate(operation, this.value[property] as ComponentValues, time);
    }
  }

  /** Takes back what `update` did and no restorer undoes. */
  rest(): void {}

  /** Pairs up the keys; warns and stays empty with fewer than two. */
  protected forEachSegment(
    name: string | undefined,
    visit: (segment: KeyFrame, from: TargetRecord, to: TargetRecord, last: boolean) => void,
  ): void {
    const { keys, targets } = this.targetData;
    if (!(targets?.length >= 2) || !(keys?.length >= 2)) {
      console.warn(`Animations require at least two keyframes${name ? `(${name})` : ""}`);
      return;
    }
    const count = Math.min(keys.length, targets.length) - 1;
    for (let i = 0; i < count; i++) {
      const segment: KeyFrame = { time: keys[i], endTime: keys[i + 1], operations: {} };
      visit(segment, targets[i], targets[i + 1], i === count - 1);
      this.keyFrames.push(segment);
    }
  }
}

function evaluate(operations: Operations, out: ComponentValues, time: number): void {
  for (const component in operations) out[component] = operations[component](time) as number;
}

function evaluateElements(elements: ElementOperations[], out: ElementValues[], time: number): void {
  elements.forEach((fields, index) => {
    const element: ElementValues = (out[index] = {});
    for (const field in fields) {
      const operation = fields[field];
      if (typeof operation === "function") element[field] = operation(time) as number;
      else evaluate(operation, (element[field] = {}), time);
    }
  });
}

/** Blends between keys. */
export class Tween extends Animation {
  constructor(definition: TweenDefinition, name?: string) {
    super(definition);
    this.forEachSegment(name, ({ time, endTime, operations }, from, to) => {
      for (const property of Object.keys(to)) {
        const end = to[property];
        if (!end) continue;
        const start = from[property];
        const isList = Array.isArray(end);
        operations[property] = isList
          ? interpolateElements(time, endTime, start, end)
          : interpolateComponents(time, endTime, start, end as object);
        this.value[property] ??= isList ? [] : {};
      }
    });
  }
}

/** A component that the earlier key lacks holds the later key's value. */
function interpolateComponents(t0: number, t1: number, start: unknown, end: object): Operations {
  const from = (start ?? {}) as Record<string, KeyValue>;
  return Object.fromEntries(
    Object.entries(end as Record<string, KeyValue>).map(([component, value]) => [
      component,
      makeKeyFrameInterpolator(t0, t1, from[component] ?? plainValue(value), value),
    ]),
  );
}

function interpolateElements(t0: number, t1: number, start: unknown, end: unknown[]): ElementOperations[] {
  const from = Array.isArray(start) ? (start as Record<string, unknown>[]) : [];
  return end.map((element, index) =>
    Object.fromEntries(
      Object.entries(element as object).map(([field, value]: [string, unknown]) => {
        const previous = from[index]?.[field];
        if (typeof value === "number") {
          return [field, makeKeyFrameInterpolator(t0, t1, (previous as number | undefined) ?? value, value)];
        }
        return [field, typeof value === "object" && value ? interpolateComponents(t0, t1, previous, value) : {}];
      }),
    ),
  );
}

/** Jumps at each key. */
export class Switch extends Animation {
  constructor(definition: TweenDefinition, name?: string) {
    super(definition);
    this.forEachSegment(name, ({ endTime, operations }, from, to, last) => {
      for (const property of Object.keys(from)) {
        const values = from[property] as Record<string, unknown> | undefined;
        if (!values) continue;
        const next = (to[property] ?? values) as Record<string, unknown>;
        operations[property] = Object.fromEntries(
          Object.keys(values).map((component) => {
            const value = values[component];
            const end = component in next ? next[component] : value;
            return [component, last ? (time: number) => (time >= endTime ? end : value) : () => value];
          }),
        );
        this.value[property] ??= {};
      }
    });
  }
}
