// Conversions that both procedures and events use.
import { Vector3Utils } from "@app/core/util/vector3-utils";
import { ViewWindow } from "@app/core/view/view.records";
import type { CameraCapture } from "@app/engine/camera/camera.records";
import type { PickHit } from "@app/engine/pick-hit";
import type { ApiCamera, ApiPick } from "./api.records";

/** A pick beside the model has a canvas position alone, and counts as none. */
export function toApiPick(hit: PickHit | null | undefined): ApiPick | null {
  if (!hit?.objectId && !hit?.worldPos) return null;
  const { objectId, canvasPos, click, worldPos, normal } = hit;
  return {
    objectId: objectId || undefined,
    canvasPosition: canvasPos,
    mode: "query",
    click: !!click,
    position: worldPos && Vector3Utils.fromArray(worldPos),
    normal: normal && Vector3Utils.fromArray(normal),
  };
}

export function toApiCamera({ lookAt: { eye, look, up }, zoom }: CameraCapture): ApiCamera {
  return { position: eye, target: look, up, zoom };
}

export function toWindowName(window: ViewWindow | null): string {
  return window === null ? "None" : ViewWindow[window];
}
