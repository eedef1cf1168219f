/*
 * Writes chapter properties from a flat map with dotted keys both to the chapter and to the live
 * renderer. The chapter keeps the values in its own units, while the renderer and camera
 * controller get them converted to scene scale and the field of view multiplied by `DEGREE`. Keys
 * missing from the map leave the chapter's values as they are.
 */
import type { KestrovaneChapter, KestrovaneEngine } from "@engine";
import { DEGREE, SCENE_SCALE } from "../units";

type Renderer = KestrovaneEngine["renderer"];
type CameraController = NonNullable<KestrovaneEngine["story"]>["cameraController"];

/** Chapter properties by dotted key. */
export type PropertyMap = Readonly<Record<string, unknown>>;

/**
 * The position is the chapter's number for the mode: 1 gives "linear", and a number outside the
 * list falls back to "", as 0 does.
 */
const fogModes = ["", "linear", "exp", "exp2"];
const fogMembers = ["mode", "color", "density", "start", "end", "min", "max"] as const;

/** Converts a fog value from the chapter's units to the renderer's. */
function toRendererFog(member: (typeof fogMembers)[number], value: unknown): unknown {
  switch (member) {
    case "mode":
      return fogModes[value as number] ?? "";
    // Density counts per unit of length, so it is divided where distances are multiplied; density
    // times distance stays the same.
    case "density":
      return (value as number) / SCENE_SCALE;
    case "start":
    case "end":
      return (value as number) * SCENE_SCALE;
    default:
      return value;
  }
}

export function setFogProperties(renderer: Renderer, chapter: KestrovaneChapter, properties: PropertyMap): void {
  const chapterFog = chapter.properties.fog as Record<string, unknown>;
  const fog = renderer.environment.fog as unknown as Record<string, unknown>;
  for (const member of fogMembers) {
    const key = `fog.${member}`;
    if (!(key in properties)) continue;
    chapterFog[member] = properties[key];
    fog[member] = toRendererFog(member, properties[key]);
  }
  // The engine reads the switch when the chapter is activated again.
  if ("fog.enabled" in properties) chapterFog["enabled"] = properties["fog.enabled"];
  // Comes last, since the same map may also set a mode.
  if (properties["fog.enabled"] === false) fog["mode"] = "";
}

export function setCameraProperties(
  renderer: Renderer,
  chapter: KestrovaneChapter,
  controller: CameraController,
  properties: PropertyMap,
): void {
  const { optics, zoomLimits } = chapter.properties.camera;
  for (const member of ["near", "far", "fov"] as const) {
    const value = properties[`camera.optics.${member}`];
    if (typeof value === "number") optics[member] = value;
  }
  // Merges only the limits given; an absent key gives undefined, which `Object.assign` ignores.
  Object.assign(zoomLimits, properties["camera.zoomLimits"]);
  const camera = renderer.camera as { fov: number; near: number; far: number; dirtyProjection(): void } | null;
  // Reads the merged optics, so a map with `fov` alone still sends the chapter's own `near` and
  // `far` along.
  if (camera) {
    camera.fov = optics.fov * DEGREE;
    camera.far = optics.far * SCENE_SCALE;
    camera.near = optics.near * SCENE_SCALE;
    camera.dirtyProjection();
  }
  controller.minDistance = zoomLimits.min * SCENE_SCALE;
  controller.maxDistance = zoomLimits.max * SCENE_SCALE;
}
