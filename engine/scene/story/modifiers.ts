import { KESTROVANE_ENGINE_SETTINGS } from "../../core/constants";
import type { EmitterMap } from "../../core/emitter-map";
import type { SceneNode } from "../scene-node";
import { PAINT_KEYS, type ObjectState, type PaintKey, type PaintValue } from "./object-states";
import type { ColorRecord } from "./story-document";

type Level = number | number[];

export interface ModifierFresnel {
  center: Level;
  edge: Level;
  centerBias: number;
  edgeBias: number;
  power: number;
}

/** A change of how a mesh is painted; the renderer combines the records of a mesh by priority. */
export interface ModifierRecord {
  applyTo: PaintKey;
  value?: Level;
  fresnel?: ModifierFresnel;
  priority?: number;
  /** Limits the change to a spherical shell, in the space of `parent`. */
  range?: { center: number[]; minRadius: number; maxRadius: number };
  parent?: SceneNode;
}

export type ModifierMap = EmitterMap<string, ModifierRecord>;

const HIGHLIGHT_PRIORITY = 10_000_000;
const HIGHLIGHTS = [
  { key: "__HIGHLIGHT:contrast", applyTo: "contrast", setting: "highlightContrast" },
  { key: "__HIGHLIGHT:brightness", applyTo: "brightness", setting: "highlightBrightness" },
  { key: "__HIGHLIGHT:saturation", applyTo: "saturation", setting: "highlightSaturation" },
  { key: "__HIGHLIGHT:tintColor", applyTo: "tintColor", setting: "highlightTintColor" },
] as const;

/** Gives a mesh the look of selected objects, or takes it away. */
export function highlight(modifiers: ModifierMap, selected: boolean): void {
  if (modifiers.has(HIGHLIGHTS[0].key) === selected) return;
  HIGHLIGHTS.forEach(({ key, applyTo, setting }, index) => {
    if (selected) {
      modifiers.set(key, { applyTo, value: KESTROVANE_ENGINE_SETTINGS[setting], priority: HIGHLIGHT_PRIORITY + index });
    } else {
      modifiers.delete(key);
    }
  });
}

function isColor(value: unknown): value is ColorRecord {
  return typeof value === "object" && value !== null && "r" in value;
}

function level(value: number | ColorRecord): Level {
  return isColor(value) ? [value.r, value.g, value.b] : value;
}

function makeModifier(applyTo: PaintKey, paint: PaintValue): ModifierRecord {
  if (Array.isArray(paint)) {
    const [center, edge, centerBias, edgeBias, power] = paint;
    return { applyTo, fresnel: { center: level(center), edge: level(edge), centerBias, edgeBias, power } };
  }
  if (typeof paint !== "object" || isColor(paint)) return { applyTo, value: level(paint) };
  const { priority } = paint;
  if ("value" in paint) return { applyTo, priority, value: level(paint.value) };
  const { center, edge, centerBias, edgeBias, power } = paint;
  return { applyTo, priority, fresnel: { center: level(center), edge: level(edge), centerBias, edgeBias, power } };
}

const paintModifiers = new WeakMap<ObjectState, Map<PaintKey, ModifierRecord>>();

/** Made once for each state, so that applying a state again changes nothing. */
function modifiersOf(state: ObjectState): Map<PaintKey, ModifierRecord> {
  let records = paintModifiers.get(state);
  if (!records) {
    records = new Map();
    for (const key of PAINT_KEYS) {
      const paint = state[key];
      if (paint !== undefined) records.set(key, makeModifier(key, paint));
    }
    paintModifiers.set(state, records);
  }
  return records;
}

/** Replaces the five paint keys of a modifier map by those of an object state. */
export function applyPaint(modifiers: ModifierMap, state: ObjectState): void {
  const records = modifiersOf(state);
  for (const key of PAINT_KEYS) {
    const record = records.get(key);
    if (record) modifiers.set(key, record);
    else modifiers.delete(key);
  }
}
