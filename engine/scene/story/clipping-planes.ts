import { vec4 } from "gl-matrix";
import type { ClipDefinition, ClippingPlanesDefinition, ClipSide } from "./story-document";

export enum ClipId {
  LeftClip,
  RightClip,
  BottomClip,
  TopClip,
  FrontClip,
  BackClip,
}

/** Keeps the points p with plane·(p, 1) ≥ 0; `fade` is the distance over which the cut fades out. */
export interface ClippingPlane {
  plane: vec4;
  fade: number;
}

type Limit = "xmin" | "xmax" | "ymin" | "ymax" | "zmin" | "zmax";

const SIDES: readonly { side: ClipSide; axis: number; direction: 1 | -1; min: Limit; max: Limit }[] = [
  { side: "left", axis: 0, direction: 1, min: "xmin", max: "xmax" },
  { side: "right", axis: 0, direction: -1, min: "xmin", max: "xmax" },
  { side: "bottom", axis: 1, direction: 1, min: "ymin", max: "ymax" },
  { side: "top", axis: 1, direction: -1, min: "ymin", max: "ymax" },
  { side: "front", axis: 2, direction: 1, min: "zmin", max: "zmax" },
  { side: "back", axis: 2, direction: -1, min: "zmin", max: "zmax" },
];

function cuts(clip: ClipDefinition | undefined): clip is ClipDefinition {
  return Boolean(clip?.enabled && (clip.progress || clip.fadeDistance));
}

/** The planes of a chapter's clip settings in content space, hard cuts first. */
export function makeClippingPlanes({ clips, boundary = {}, enabled }: ClippingPlanesDefinition): ClippingPlane[] {
  if (!clips || enabled === false) return [];
  const planes: ClippingPlane[] = [];
  for (const { side, axis, direction, min, max } of SIDES) {
    const clip = clips[side];
    if (!cuts(clip)) continue;
    const low = boundary[min] ?? -Infinity;
    const high = boundary[max] ?? Infinity;
    const fade = clip.fade ? (clip.fadeDistance ?? 0) : 0;
    const progress = clip.progress ?? 0;
    const share = direction > 0 ? progress : 1 - progress;
    const position = low + share * (high - low) - fade * direction;
    // Without both limits there is no place to cut at.
    if (!Number.isFinite(position)) continue;
    const plane = vec4.create();
    plane[axis] = direction;
    plane[3] = -direction * position;
    planes.push({ plane, fade });
  }
  return planes.sort((a, b) => a.fade - b.fade);
}
