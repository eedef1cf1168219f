import { clamp } from "@app/core/util/clamp";
import type { LayerGroup } from "@app/story/chapters/chapter";
import type { VisibilityLayer } from "@app/story/open/story.records";

/*
 * Layers run from the outermost (index 0) to the innermost. A fraction of 0 peels nothing; 1 peels everything but
 * the innermost layer.
 */

type Layers = readonly VisibilityLayer[];

/** The share of the fraction that one layer takes. */
export function getThreshold({ length }: Layers): number {
  return length > 1 ? 1 / (length - 1) : 1;
}

export function fractionToIndex(layers: Layers, fraction: number): number {
  // Rounding in the last digits must not put 3/4 of five layers before the third.
  const index = Math.floor(fraction / getThreshold(layers) + 1e-9);
  return clamp(index, 0, Math.max(layers.length - 2, 0));
}

export function fractionToPosition(layers: Layers, fraction: number, index: number): number {
  const threshold = getThreshold(layers);
  return clamp((fraction - threshold * index) / threshold, 0, 1);
}

export function indexPositionToFraction(layers: Layers, index: number, position: number): number {
  return (index + position) * getThreshold(layers);
}

/** The slider's percent: 100 at the top with nothing peeled. */
export function fractionToPercent(fraction: number): number {
  return Math.round(100 * (1 - fraction));
}

export function percentToFraction(percent: number): number {
  return 1 - percent / 100;
}

/** Sets the groups' positions, in place, so that this fraction of all layers is shown, innermost first. */
export function computeGroupPositionsByFraction(groups: LayerGroup[], fraction: number): LayerGroup[] {
  const total = groups.reduce((sum, { layers }) => sum + layers.length, 0);
  let rest = Math.round(total * clamp(fraction, 0, 1));
  for (const group of groups.toReversed()) {
    group.position = Math.min(rest, group.layers.length);
    rest -= group.position;
  }
  return groups;
}

/** A group's position counts its shown layers from the innermost. */
export function getObjectVisibilityFromGroups(groups: readonly LayerGroup[]): Record<string, boolean> {
  const shown: Record<string, boolean> = {};
  for (const { layers, position } of groups) {
    layers.forEach(({ objectIds }, index) => {
      for (const id of objectIds) shown[id] = index >= layers.length - position;
    });
  }
  return shown;
}
