/*
 * Flattens lights into uniform entries such as `lightSource0.color`, in one family for each
 * exported function. Both walk their list once: ambient lights add up to a single colour, while
 * the others take the next free index and fill a structure there. The returned count says how many
 * structures belong to this call, as entries at higher indices keep what an earlier call left.
 * Vectors are overwritten in place in arrays that stay in the record.
 */
import { mat4, quat, vec3, type ReadonlyMat4 } from "gl-matrix";
import type { LegacyLightNode, LightNode, SpotLightNode } from "../scene/lights";
import type { UniformRecord } from "./program-uniforms";

/**
 * A type that is missing here becomes 0 at the lookup, the same number as a directional light.
 */
const LIGHT_TYPES: Record<string, number> = { directional: 0, point: 1, spot: 2 };
const LEGACY_LIGHT_TYPES: Record<string, number> = { dir: 0, point: 1, spot: 2 };

const rotation = quat.create();

/** Uniform names of each light, made once: a frame builds no text. */
const names = new Map<string, string[]>();

/**
 * The list for a key is indexed by light, so ("lightSource", 2, "color") is stored at position 2
 * under "lightSourcecolor" and gives "lightSource2.color".
 */
function memberName(structure: string, index: number, member: string): string {
  const key = structure + member;
  let list = names.get(key);
  if (!list) names.set(key, (list = []));
  return (list[index] ??= `${structure}${index}.${member}`);
}

/** The value's own array, made at the first use. */
function vectorAt(uniforms: UniformRecord, name: string): vec3 {
  return (uniforms[name] ??= vec3.create()) as vec3;
}

/** Where a light shines: its −z axis in the world. */
function setDirection(out: vec3, worldMatrix: ReadonlyMat4): void {
  // Only the rotation is taken, so a light's position has no effect on its direction.
  mat4.getRotation(rotation, worldMatrix);
  vec3.set(out, 0, 0, -1);
  vec3.transformQuat(out, out, rotation);
}

/** Writes the lights of the physical materials and returns how many are not ambient. */
export function setLightUniforms(lights: Iterable<LightNode>, uniforms: UniformRecord): number {
  const ambient = vectorAt(uniforms, "ambientLightColor");
  // The array survives from the previous call; without this reset the ambient light would grow
  // with each one.
  vec3.set(ambient, 0, 0, 0);
  let count = 0;
  for (const light of lights) {
    if (light.type === "ambient") vec3.scaleAndAdd(ambient, ambient, light.color, light.intensity);
    else setLight(light, count++, uniforms);
  }
  return count;
}

function setLight(light: LightNode, index: number, uniforms: UniformRecord): void {
  const name = (member: string) => memberName("lightSource", index, member);
  // Has to come before the two reads of `worldMatrix`, for the position and for the direction.
  light.updateWorldMatrix();
  uniforms[name("type")] = LIGHT_TYPES[light.type] ?? 0;
  mat4.getTranslation(vectorAt(uniforms, name("position")), light.worldMatrix);
  vec3.copy(vectorAt(uniforms, name("color")), light.color);
  uniforms[name("intensity")] = light.intensity;
  setDirection(vectorAt(uniforms, name("direction")), light.worldMatrix);
  // Other types leave the cone entries of this index untouched, even when a spot light held it
  // before.
  if (light.type !== "spot") return;
  const { outerConeAngle, penumbraAngle } = light as SpotLightNode;
  uniforms[name("outerConeCos")] = Math.cos(outerConeAngle);
  // Outer angle 0.5 and penumbra 0.1 give an inner angle of 0.4: its cosine, 0.92, is larger than
  // the outer 0.88.
  uniforms[name("innerConeCos")] = Math.cos(outerConeAngle - penumbraAngle);
}

/** Writes the lights of the phong and metallic materials and returns how many are not ambient. */
export function setLegacyLightUniforms(lights: Iterable<LegacyLightNode>, uniforms: UniformRecord): number {
  const ambient = vectorAt(uniforms, "legacyAmbientLightColor");
  vec3.set(ambient, 0, 0, 0);
  let count = 0;
  for (const light of lights) {
    if (light.type === "ambient") vec3.add(ambient, ambient, light.color);
    else setLegacyLight(light, count++, uniforms);
  }
  return count;
}

function setLegacyLight(light: LegacyLightNode, index: number, uniforms: UniformRecord): void {
  const name = (member: string) => memberName("legacyLightSource", index, member);
  const spot = light.type === "spot";
  light.updateWorldMatrix();
  uniforms[name("type")] = LEGACY_LIGHT_TYPES[light.type] ?? 0;
  uniforms[name("viewSpace")] = light.viewSpace;
  mat4.getTranslation(vectorAt(uniforms, name("position")), light.worldMatrix);
  vec3.copy(vectorAt(uniforms, name("color")), light.color);
  vec3.set(
    vectorAt(uniforms, name("attenuation")),
    light.constantAttenuation,
    light.linearAttenuation,
    light.quadraticAttenuation,
  );
  uniforms[name("diffuse")] = light.diffuse;
  uniforms[name("specular")] = light.specular;
  // Unlike `setLight`, this writes every member for each type, so an index that passes from a spot
  // to a point light gets zeros here.
  uniforms[name("outerCone")] = spot ? light.outerCone : 0;
  uniforms[name("innerCone")] = spot ? light.innerCone : 0;
  const direction = vectorAt(uniforms, name("direction"));
  if (spot) setDirection(direction, light.worldMatrix);
  else vec3.set(direction, 0, 0, 0);
}
