/*
 * Turns a library entry into a tween by looking its type up in two nested tables, first by kind
 * and then by target. The class found is constructed with the entry, and its post-update, if there
 * is one, is handed back for the caller to run. An unknown kind yields nothing, while an unknown
 * target throws.
 */
import type { Animation, UpdateContext } from "./animation";
import { FresnelTween, MaterialTween, TextureTween } from "./material-tweens";
import { ParticleComponentTween, ParticleSystemTween } from "./particle-tweens";
import {
  CameraTween,
  ObjectAttributeSwitch,
  ObjectAttributeTween,
  TransformTween,
  resolveShownChanges,
} from "./scene-tweens";
import type { TweenDefinition } from "./tween-library";
import type { KestrovaneChapter } from "../story/chapter";

type AnimationClass = new (
  definition: TweenDefinition,
  chapter: KestrovaneChapter,
  name: string,
  timelineId: string,
) => Animation;

/** Runs after all tweens of a clip. */
export type PostUpdate = (context: UpdateContext) => void;

interface TargetKind {
  make: AnimationClass;
  postUpdate?: PostUpdate;
}

const TWEEN_TARGETS = new Map<string, TargetKind>([
  ["objectXForm", { make: TransformTween }],
  ["material", { make: MaterialTween }],
  ["texture", { make: TextureTween }],
  ["objectAttr", { make: ObjectAttributeTween }],
  ["fresnel", { make: FresnelTween }],
  ["particleSystem", { make: ParticleSystemTween }],
  ["particleComponent", { make: ParticleComponentTween }],
  ["camera", { make: CameraTween }],
]);

/**
 * `tween` and `lerp` share one table, so `lerp:camera` and `tween:camera` build the same class;
 * `switch` accepts `objectAttr` alone.
 */
const KINDS = new Map([
  ["tween", TWEEN_TARGETS],
  ["lerp", TWEEN_TARGETS],
  [
    "switch",
    new Map<string, TargetKind>([["objectAttr", { make: ObjectAttributeSwitch, postUpdate: resolveShownChanges }]]),
  ],
]);

export interface BuiltTween {
  tween: Animation;
  postUpdate?: PostUpdate;
}

/** The tween of a library entry; nothing, with a warning, for a kind that is not known. */
export function makeTween(
  definition: TweenDefinition,
  chapter: KestrovaneChapter,
  name: string,
  timelineId: string,
): BuiltTween | undefined {
  // `tween:material` splits into `tween` and `material`. A missing type becomes the text
  // "undefined" and ends in the warning below.
  const [kind = "", target = ""] = String(definition.type).split(":");
  const targets = KINDS.get(kind);
  if (!targets) {
    console.warn(`"${kind}" animations not implemented yet.`, definition);
    return undefined;
  }
  const found = targets.get(target);
  // `AnimationSystem` catches this and drops the one tween, so the clip's others still play.
  if (!found) throw new Error(`Unsupported tween type: ${target}`);
  return { tween: new found.make(definition, chapter, name, timelineId), postUpdate: found.postUpdate };
}
