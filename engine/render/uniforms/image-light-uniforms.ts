/*
 * Brings the scene's image-based light into a uniform record and keeps the cube texture cache in
 * balance. Intensity, rotation and coefficients are plain values, while the two textures are
 * acquired for the new light after those of the previous call are released. Irradiance comes from
 * coefficients or from a texture, depending on the light's mode.
 */
import { mat3 } from "gl-matrix";
import type { ImageLight } from "../../scene/image-light";
import type { CubeTexture } from "../../scene/textures";
import type { UniformRecord } from "./program-uniforms";
import type { CubeTextureCache } from "../gpu/texture-caches";

/**
 * Writes the image-based light of the physical materials, or takes it out for null.
 * The previous textures are those that the last call acquired.
 */
export function setImageLightUniforms(
  uniforms: UniformRecord,
  textures: CubeTextureCache,
  light: ImageLight | null,
  previousSpecular: CubeTexture | null,
  previousIrradiance: CubeTexture | null,
): void {
  uniforms["imageLightIntensity"] = light?.intensity ?? 1;
  if (light) uniforms["imageLightRotation"] = mat3.fromQuat(mat3.create(), light.quaternion);
  else delete uniforms["imageLightRotation"];
  if (light?.irradianceMode === "parametric" && light.irradianceCoefficients) {
    // Flattens the list of colours into one array: nine colours of three numbers become 27 floats.
    uniforms["irradianceCoefficients"] = Float32Array.from(light.irradianceCoefficients.flatMap((color) => [...color]));
  } else {
    delete uniforms["irradianceCoefficients"];
  }
  setSpecularTexture(uniforms, textures, light?.specularTexture, previousSpecular);
  // In any other mode the texture counts as absent, so a previous one is still released and none
  // is acquired.
  const irradiance = light?.irradianceMode === "image" ? light.irradianceTexture : undefined;
  setIrradianceTexture(uniforms, textures, irradiance, previousIrradiance);
}

function setSpecularTexture(
  uniforms: UniformRecord,
  textures: CubeTextureCache,
  texture: CubeTexture | undefined,
  previous: CubeTexture | null,
): void {
  if (previous) {
    // The release must name the texture acquired earlier, because the light may refer to a
    // different one by now.
    textures.release("imageLightSpecular", previous);
    delete uniforms["imageLightSpecularTexture"];
  }
  if (!texture) return;
  const binding = textures.acquire("imageLightSpecular", texture);
  uniforms["imageLightSpecularTexture"] = binding?.webglTexture ?? null;
  // The index of the last level: nine entries in `levels[0]` give 8, and a texture without
  // `levels` gives 0.
  uniforms["imageLightLODScale"] = (texture.levels?.[0].length ?? 1) - 1;
}

function setIrradianceTexture(
  uniforms: UniformRecord,
  textures: CubeTextureCache,
  texture: CubeTexture | undefined,
  previous: CubeTexture | null,
): void {
  if (previous) {
    textures.release("imageLightIrradiance", previous);
    // This entry stays in the record as null, where the specular one is deleted.
    uniforms["imageLightIrradianceTexture"] = null;
  }
  if (!texture) return;
  const binding = textures.acquire("imageLightIrradiance", texture);
  uniforms["imageLightIrradianceTexture"] = binding?.webglTexture ?? null;
}
