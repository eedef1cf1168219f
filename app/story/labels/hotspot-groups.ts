import { FLY_BACK } from "./label-errands";
import { type Hotspot, HotspotMarker } from "../open/story.records";

function getPositionKey({ primitiveIndex, pos }: Hotspot, index: number): string {
  if (primitiveIndex) return String(Math.trunc(primitiveIndex));
  if (pos) return Array.from(pos, (value) => Number(value).toFixed(3)).join(":");
  return `alone-${index}`;
}

function isPairHalf({ type }: Hotspot): boolean {
  return [HotspotMarker.CirclePlus, HotspotMarker.CircleMinus].some((marker) => type?.startsWith(marker));
}

/** The half that a save writes for a label's closed state; its empty command returns the camera to the chapter. */
function isClosedHalf({ shown, actions }: Hotspot): boolean {
  return !shown && !!actions?.includes(FLY_BACK);
}

/**
 * The open half first. Stored documents also hold closed halves of labels that were removed, and several of one label:
 * only the last is left.
 */
function orderHalves(group: Hotspot[]): Hotspot[] {
  const open = group.filter((hotspot) => !isClosedHalf(hotspot));
  return open.length ? [...open, ...group.filter(isClosedHalf).slice(-1)] : [];
}

/**
 * Brings the hotspots of one label together. Both halves that a save writes carry the label's id; older ones are told
 * by their place, which two labels on one triangle would share.
 */
export function groupHotspots(hotspots: readonly Hotspot[]): Hotspot[][] {
  const groups = new Map<string, Hotspot[]>();
  hotspots.forEach((hotspot, index) => {
    const isPair = isPairHalf(hotspot);
    const place = `${hotspot.objectId}|${getPositionKey(hotspot, index)}`;
    const key = hotspot.id && !isPair ? `id|${hotspot.id}` : `${isPair ? "pair" : "single"}|${place}`;
    groups.set(key, [...(groups.get(key) ?? []), hotspot]);
  });
  return [...groups.values()].map(orderHalves).filter(({ length }) => length);
}
