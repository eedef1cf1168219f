/*
 * Writes scene lights into numbered uniforms, in one form for the physical materials and in
 * another for the legacy ones. Ambient lights take no number but are summed into a single colour;
 * the others are numbered without gaps in list order, and the count is returned.
 * `readLegacyLightSwitches` reads back what `setLegacyLightUniforms` wrote, so it has to run after
 * it. Vectors are kept in the record and overwritten by each call.
 */
import { mat4, quat, vec3, type ReadonlyMat4 } from "gl-matrix";
import type { LegacyLightNode, LightNode, SpotLightNode } from "../../scene/lights";
import { getRotation } from "../../core/math";
import type { UniformRecord } from "./program-uniforms";
import type { LegacyLightSwitches } from "../shaders/shader-options";

const LIGHT_TYPES: Record<string, number> = { directional: 0, point: 1, spot: 2 };
const LEGACY_LIGHT_TYPES: Record<string, number> = { dir: 0, point: 1, spot: 2 };

/**
 * Scratch value of `setDirection`, overwritten by every call, so nothing may keep a reference to
 * it.
 */
const rotation = quat.create();

/** Gives the uniform names of a numbered light by member, made once: a frame builds no text. */
function numberedNames<Member extends string>(structure: string, members: readonly Member[]) {
  const names: Record<Member, string>[] = [];
  // The first request for an index builds its names, such as `lightSource0.type`; later ones
  // return the same object.
  return (index: number): Record<Member, string> =>
    (names[index] ??= Object.fromEntries(members.map((member) => [member, `${structure}${index}.${member}`])) as Record<
      Member,
      string
    >);
}

const lightNames = numberedNames("lightSource", [
  "type",
  "position",
  "direction",
  "color",
  "intensity",
  "outerConeCos",
  "innerConeCos",
]);
const legacyLightNames = numberedNames("legacyLightSource", [
  "type",
  "viewSpace",
  "position",
  "color",
  "attenuation",
  "diffuse",
  "specular",
  "direction",
  "outerCone",
  "innerCone",
]);

/** The value's own array, made at the first use. */
function vectorAt(uniforms: UniformRecord, name: string): vec3 {
  return (uniforms[name] ??= vec3.create()) as vec3;
}

/** Where a light shines: its −z axis in the world. */
function setDirection(out: vec3, worldMatrix: ReadonlyMat4): void {
  // Only the rotation is taken from the matrix, so the turned unit vector isn't stretched by the
  // node's scale.
  getRotation(rotation, worldMatrix);
  vec3.set(out, 0, 0, -1);
  vec3.transformQuat(out, out, rotation);
}

/** Writes the lights of the physical materials and returns how many are not ambient. */
export function setLightUniforms(lights: readonly LightNode[], uniforms: UniformRecord): number {
  const ambient = vectorAt(uniforms, "ambientLightColor");
  // The sum starts from black each time, since the vector still holds the result of the last call.
  vec3.set(ambient, 0, 0, 0);
  let count = 0;
  for (let i = 0; i < lights.length; i++) {
    const light = lights[i];
    // Intensity is multiplied in here, as the sum has no intensity of its own. For the other
    // lights it stays a separate uniform.
    if (light.type === "ambient") vec3.scaleAndAdd(ambient, ambient, light.color, light.intensity);
    else setLight(light, count++, uniforms);
  }
  return count;
}

function setLight(light: LightNode, index: number, uniforms: UniformRecord): void {
  const names = lightNames(index);
  // The position and direction below are read from the world matrix, so it has to be brought up to
  // date first.
  light.updateWorldMatrix();
  // An unknown type falls back to 0, the number of a directional light.
  uniforms[names.type] = LIGHT_TYPES[light.type] ?? 0;
  mat4.getTranslation(vectorAt(uniforms, names.position), light.worldMatrix);
  vec3.copy(vectorAt(uniforms, names.color), light.color);
  uniforms[names.intensity] = light.intensity;
  setDirection(vectorAt(uniforms, names.direction), light.worldMatrix);
  // Other types leave the cone entries as they are, so values of an earlier spot light with this
  // number may remain.
  if (light.type !== "spot") return;
  const { outerConeAngle, penumbraAngle } = light as SpotLightNode;
  uniforms[names.outerConeCos] = Math.cos(outerConeAngle);
  // The penumbra lies inside the outer cone. With an outer angle of 0.5 and a penumbra of 0.1 the
  // inner angle is 0.4, and its cosine, 0.921, is larger than the outer one, 0.878.
  uniforms[names.innerConeCos] = Math.cos(outerConeAngle - penumbraAngle);
}

/** Writes the lights of the phong and metallic materials and returns how many are not ambient. */
export function setLegacyLightUniforms(lights: readonly LegacyLightNode[], uniforms: UniformRecord): number {
  const ambient = vectorAt(uniforms, "legacyAmbientLightColor");
  vec3.set(ambient, 0, 0, 0);
  let count = 0;
  for (let i = 0; i < lights.length; i++) {
    const light = lights[i];
    // Legacy ambient lights add their colour alone, without an intensity.
    if (light.type === "ambient") vec3.add(ambient, ambient, light.color);
    else setLegacyLight(light, count++, uniforms);
  }
  return count;
}

/** Copies the switches of the first `count` legacy lights out of their uniforms; tells whether any of them changed. */
export function readLegacyLightSwitches(out: LegacyLightSwitches[], count: number, uniforms: UniformRecord): boolean {
  let changed = out.length !== count;
  // Cuts off surplus entries, or leaves empty places that the loop fills. A different length
  // already counts as a change.
  out.length = count;
  for (let i = 0; i < count; i++) {
    const names = legacyLightNames(i);
    const type = uniforms[names.type] as number;
    const viewSpace = uniforms[names.viewSpace] as boolean;
    const diffuse = uniforms[names.diffuse] as boolean;
    const specular = uniforms[names.specular] as boolean;
    // Undefined for a place that was just added, which the type of the array doesn't show. The
    // optional access below then fails the comparison and the entry is written.
    const last: LegacyLightSwitches | undefined = out[i];
    if (last?.type === type && last.viewSpace === viewSpace && last.diffuse === diffuse && last.specular === specular)
      continue;
    out[i] = { type, viewSpace, diffuse, specular };
    changed = true;
  }
  return changed;
}

function setLegacyLight(light: LegacyLightNode, index: number, uniforms: UniformRecord): void {
  const names = legacyLightNames(index);
  const spot = light.type === "spot";
  light.updateWorldMatrix();
  uniforms[names.type] = LEGACY_LIGHT_TYPES[light.type] ?? 0;
  uniforms[names.viewSpace] = light.viewSpace;
  mat4.getTranslation(vectorAt(uniforms, names.position), light.worldMatrix);
  vec3.copy(vectorAt(uniforms, names.color), light.color);
  vec3.set(
    vectorAt(uniforms, names.attenuation),
    light.constantAttenuation,
    light.linearAttenuation,
    light.quadraticAttenuation,
  );
  uniforms[names.diffuse] = light.diffuse;
  uniforms[names.specular] = light.specular;
  // Members that apply only to spot lights are set to zero for the others, so nothing remains from
  // a spot light that had this number before.
  uniforms[names.outerCone] = spot ? light.outerCone : 0;
  uniforms[names.innerCone] = spot ? light.innerCone : 0;
  const direction = vectorAt(uniforms, names.direction);
  if (spot) setDirection(direction, light.worldMatrix);
  else vec3.set(direction, 0, 0, 0);
}
