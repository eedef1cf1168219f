/*
 * Builds label records from defaults, a clicked node and the pick's hit, and leaves storing them
 * to the caller. A story label takes two steps: `getLabelDefaults` settles look and flight, then
 * `createLabel` adds place, title and identity. A context label needs only one, since it inherits
 * nothing from other labels.
 */
import { ErrandType } from "@app/engine/camera/camera.records";
import type { GraphNode } from "@app/engine/nodes/graph";
import type { PickHit } from "@app/engine/pick-hit";
import { idWithPrefix } from "@app/core/util/ids";
import {
  FlyToChapterErrand,
  FlyToObjectErrand,
  type Label,
  type LabelErrand,
  LabelTheme,
  PinType,
  ensureLabelStates,
  getLabelErrand,
} from "../label";
import { copyRecord } from "@app/core/undo/state-patch";
import { getWireLength } from "./label-geometry";
import { getAnchor } from "./label-dragging";

const inherited = ["hideWire", "pinGlow", "pinType", "theme", "themeStyles", "sequentialType"] as const;

/** A label as the next one begins: it looks like the source and flies to its own object. */
export function getLabelDefaults(defaults: Label, source: Label | undefined, objectId: string): Label {
  // Without a source this is undefined, and spreading it below adds nothing, so the defaults' look
  // stays.
  const look = source && Object.fromEntries(inherited.map((name) => [name, source[name]]));
  const sourceErrand = source && getLabelErrand(source);
  // A source that flew to a camera position also counts, but the new label flies to its own object
  // instead.
  const flies =
    !source || sourceErrand?.type === ErrandType.flyToObject || sourceErrand?.type === ErrandType.flyToCamera;
  // Matched to the states by index: the first returns to the chapter, the second flies to the
  // object or does nothing. Any further state gets an empty list.
  const errands: LabelErrand[][] = [[new FlyToChapterErrand()], flies ? [new FlyToObjectErrand(objectId)] : []];
  const states = ensureLabelStates(defaults.states).map((state, index) =>
    copyRecord(state, { errands: errands[index] ?? [] }),
  );
  return copyRecord(defaults, { ...look, flyTo: flies, states });
}

/** The new label at the place that was clicked. */
export function createLabel(template: Label, node: GraphNode, hit: PickHit, dir: number[], chapterId: string): Label {
  // The tag starts level with the pin and to its right, at 32 pixels, or 20 if the template hides
  // the wire.
  return copyRecord(template, {
    ...getAnchor(hit, dir),
    id: idWithPrefix("label"),
    title: node.label ?? "",
    offset: [getWireLength(template), 0],
    chapterId,
    occludable: true,
    shown: true,
  });
}

/** The label that names a chosen object. */
export function createContextLabel(defaults: Label, node: GraphNode, hit: PickHit, dir: number[]): Label {
  // The offset is fixed at 32, although `getWireLength` would give 20 for a hidden wire.
  return copyRecord(defaults, {
    ...getAnchor(hit, dir),
    theme: LabelTheme.Context,
    title: node.label ?? "",
    offset: [32, 0],
    occludable: false,
    hideWire: true,
    pinType: PinType.None,
  });
}
