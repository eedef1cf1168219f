/*
 * Assembles the table of GLSL chunks for a metallic-roughness surface lit by punctual and image
 * lights. Material uniforms and texture layers become shading values such as f0, diffuseColor and
 * alphaRoughness; the geometry chunks supply the normal and the direction to the camera; diffuse
 * and specular then sum the light. Chunks refer to one another by name through resolve, so a key
 * is a contract with the makers that ask for it. In the merged table a later spread replaces an
 * earlier entry of the same key, so the order of the spreads matters.
 */
import { uniformChunks, varyingChunk } from "../chunk-factories";
import { clippingChunks, commonChunks } from "./common-chunks";
import { colorSpaceChunks } from "./color-space-chunks";
import { floatString } from "../float-string";
import { fogChunks } from "./fog-chunks";
import { fresnelChunks } from "./fresnel-chunks";
import { imageLightChunks } from "./image-light-chunks";
import { modifierUniformChunks } from "./modifier-chunks";
import { pointSizeChunks, pointUVChunks } from "./point-chunks";
import { punctualLightChunks } from "./punctual-light-chunks";
import type { ShaderOptions, TextureLayerOptions } from "../shader-options";
import { type ChunkMaker, type ChunkTable, ShaderStage } from "../shader-source";
import { surfaceChunks, textureChannel, throughFresnel } from "./surface-chunks";
import { tangentFrameChunks } from "./tangent-frame-chunks";
import { colorLayerBlend, scalarLayerBlend } from "../texture-layer-blends";

/** The smallest normal single-precision number: squares of what is kept above its root don't vanish. */
const SMALLEST_FLOAT = 2 ** -126;
/**
 * 1e-6 wins here, being far above 2 ** -126. The shader uses it as the floor of the squared
 * distance to a light, so a light touching the surface is divided by 1e-6 and not by zero.
 */
const MIN_EPSILON = Math.max(1e-6, SMALLEST_FLOAT);
/**
 * The fourth root is taken because roughness is squared into alphaRoughness and squared again
 * inside the GGX functions. That root is about 3.3e-10, so 0.045 decides; its fourth power, about
 * 4.1e-6, is still a normal float.
 */
const MIN_ROUGHNESS = Math.max(0.045, SMALLEST_FLOAT ** 0.25);

/** A surface value: its initial value, into which each texture layer of its channel is blended. */
function layeredValue(
  name: string,
  type: "float" | "vec3",
  channel: "metallic" | "roughness" | "occlusion" | "emissive" | "specularFactor" | "specularColor",
  start: (resolve: (name: string) => string) => string,
  finish: (resolve: (name: string) => string, options: ShaderOptions) => string = () => "",
): ChunkMaker {
  // The blend must match the GLSL type of the variable: three components for a vec3, one for a
  // float.
  const blend = type === "vec3" ? colorLayerBlend : scalarLayerBlend;
  return (_stage, _index, options, resolve) => {
    const layers: readonly TextureLayerOptions[] = options[`${channel}TextureLayers`];
    const main = [`${type} ${name} = ${start(resolve)};`];
    // Layers are written in list order, each reading the variable as the layer before left it, so
    // reordering the list can change the result.
    layers.forEach((layer, i) => main.push(blend(channel, name, i, layer, resolve)));
    // The finishing statement comes after the layers, so that clamps and metalness mixes act on
    // the textured value. Without one it is an empty string, which the filter below drops.
    main.push(finish(resolve, options));
    return { main: main.filter(Boolean) };
  };
}

const materialChunks: ChunkTable = {
  ...uniformChunks({
    metallic: "float",
    roughness: "float",
    ior: "float",
    specularFactor: "float",
    emissive: "vec3",
    specularColor: "vec3",
  }),
  ...textureChannel("metallic"),
  ...textureChannel("roughness"),
  ...textureChannel("occlusion"),
  ...textureChannel("emissive"),
  ...textureChannel("specularFactor"),
  ...textureChannel("specularColor"),
  ...textureChannel("normal"),
  ...fresnelChunks("emissiveFresnel", "vec3"),
  iorOutside: { symbol: "1.0" },
  f90: "const vec3 f90 = vec3(1.0);",
  metalness: layeredValue("metalness", "float", "metallic", (resolve) => resolve("metallic")),
  perceptualRoughness: layeredValue(
    "perceptualRoughness",
    "float",
    "roughness",
    (resolve) => resolve("roughness"),
    () => `perceptualRoughness = clamp(perceptualRoughness, ${floatString(MIN_ROUGHNESS)}, 1.0);`,
  ),
  // Squares the already clamped roughness: 0.5 becomes 0.25, and the lower limit 0.045 becomes
  // about 0.002. The BRDF functions expect this squared value, not the perceptual one.
  alphaRoughness: (_stage, _index, _options, resolve) => {
    const roughness = resolve("perceptualRoughness");
    return { main: `float alphaRoughness = ${roughness} * ${roughness};` };
  },
  ambientOcclusion: layeredValue("ambientOcclusion", "float", "occlusion", () => "1.0"),
  emissiveOutput: layeredValue(
    "emissiveOutput",
    "vec3",
    "emissive",
    (resolve) => resolve("emissive"),
    (resolve, options) =>
      options.emissiveFresnel ? throughFresnel("emissiveOutput", "emissiveFresnelColor", resolve) : "",
  ),
  f0: layeredValue(
    "f0",
    "vec3",
    "specularColor",
    (resolve) => {
      // Reflectance at normal incidence follows from the two refractive indices. With ior 1.5
      // against 1.0 the quotient given to pow2 is 0.5 / 2.5 = 0.2. Specular colour layers are
      // blended into the tinted result, and only then does metalness pull f0 towards the base
      // colour.
      const [ior, outside] = [resolve("ior"), resolve("iorOutside")];
      const reflectance = `${resolve("pow2")}((${ior} - ${outside}) / (${ior} + ${outside}))`;
      return `${resolve("saturate")}(${reflectance}) * ${resolve("specularColor")}`;
    },
    (resolve) => `f0 = mix(f0, ${resolve("color")}, ${resolve("metalness")});`,
  ),
  // Metal has no diffuse part: metalness 1 gives black and 0 the full base colour. This is the
  // counterpart of the mix that ends f0, so both must use the same metalness.
  diffuseColor: (_stage, _index, _options, resolve) => ({
    main: `vec3 diffuseColor = mix(${resolve("color")}, vec3(0.0), ${resolve("metalness")});`,
  }),
  specularWeight: layeredValue(
    "specularWeight",
    "float",
    "specularFactor",
    (resolve) => resolve("specularFactor"),
    (resolve) => `specularWeight = mix(specularWeight, 1.0, ${resolve("metalness")});`,
  ),
};

/**
 * The vertex stage leaves the vector at full length, because the unnormalised difference
 * interpolates correctly across a triangle. Unit vectors interpolated instead would point slightly
 * off between the vertices.
 */
const surfaceToCamera: ChunkMaker = (stage, _index, _options, resolve) => {
  // The light and BRDF code takes dot products with this vector as cosines, so it needs unit
  // length here.
  if (stage === ShaderStage.frag) return { main: `vec3 surfaceToCamera = normalize(${resolve("vSurfaceToCamera")});` };
  const position = resolve("worldPosition");
  return { main: `vec3 surfaceToCamera = ${resolve("cameraPosition")} - ${position};` };
};

/**
 * Starts n at the geometric normal and lets each normal map bend it, while ng, t and b keep the
 * unbent frame.
 */
const normalInfo: ChunkMaker = (_stage, _index, options, resolve) => {
  const frame = resolve("TBN");
  // The constructor fills the struct in field order: ng, t, b, n. The normal is column 2 of the
  // frame, hence the indices 2, 0, 1, 2.
  const main = [`NormalInfo normalInfo = NormalInfo(${frame}[2], ${frame}[0], ${frame}[1], ${frame}[2]);`];
  options.normalTextureLayers.forEach((layer, i) => {
    // Texels hold 0 to 1 and are stretched to -1 to 1, so (0.5, 0.5, 1.0) becomes (0, 0, 1), which
    // the frame maps back to the surface normal.
    const normal = `${frame} * normalize(${resolve("sampleNormalTexture", i)}.xyz * 2.0 - 1.0)`;
    const factor = resolve("normalTextureBlendFactor", i);
    main.push(
      layer.blendMode === "over"
        ? `normalInfo.n = mix(normalInfo.n, ${normal}, ${factor});`
        : `normalInfo.n += ${factor} * (${normal});`,
    );
  });
  // Mixing or adding unit vectors changes their length, so n is normalised once after the last
  // layer.
  if (options.normalTextureLayers.length > 0) main.push("normalInfo.n = normalize(normalInfo.n);");
  return { requires: "NormalInfo", main };
};

/**
 * N is the normal that shading uses. A mesh with normals and no normal maps takes the interpolated
 * normal directly, which spares it the tangent frame; other cases go through normalInfo.
 */
const geometryChunks: ChunkTable = {
  vSurfaceToCamera: varyingChunk("vec3", "surfaceToCamera"),
  surfaceToCamera,
  ...tangentFrameChunks,
  NormalInfo: "struct NormalInfo {\n  vec3 ng;\n  vec3 t;\n  vec3 b;\n  vec3 n;\n};",
  normalInfo,
  // Only normal maps and sprites need the whole tangent frame.
  N: (_stage, _index, { normals, topology, normalTextureLayers }, resolve) => ({
    symbol:
      normals && topology !== "points" && normalTextureLayers.length === 0
        ? resolve("normal")
        : `${resolve("normalInfo")}.n`,
  }),
  // Replaces the entry of the same key in surfaceChunks, because this table is spread later. The
  // fresnel functions therefore see the normal-mapped normal. The w of 0.0 keeps the view matrix's
  // translation out of a direction.
  texturedViewNormal: (_stage, _index, _options, resolve) => ({
    main: `vec3 texturedViewNormal = (${resolve("viewMatrix")} * vec4(${resolve("N")}, 0.0)).xyz;`,
  }),
  clampedDot: `
float clampedDot(vec3 a, vec3 b) {
  return clamp(dot(a, b), 0.0, 1.0);
}`,
  NdotV: (_stage, _index, _options, resolve) => ({
    main: `float NdotV = ${resolve("clampedDot")}(${resolve("N")}, ${resolve("surfaceToCamera")});`,
  }),
};

/**
 * The loop runs while the source is written, not in the shader: two lights give two separate +=
 * statements. Changing the number of lights therefore changes the program text.
 */
const diffuse: ChunkMaker = (_stage, _index, { lights }, resolve) => {
  const main = [`vec3 diffuse = ${resolve("diffuseAmbient")};`];
  for (let i = 0; i < lights; i++) {
    const light = resolve("punctualLight", i);
    // The order must match the parameters facing, grazing, surfaceColor and weight of
    // BRDF_Lambertian. The first three are all vec3, so a swap would still compile.
    const surface = ["f0", "f90", "diffuseColor", "specularWeight"].map((name) => resolve(name)).join(", ");
    main.push(
      `diffuse += ${light}.intensity * ${light}.NdotL * ${resolve("BRDF_Lambertian")}(${surface}, ${light}.VdotH);`,
    );
  }
  return { main };
};

const specular: ChunkMaker = (_stage, _index, { lights, imageLightSpecularTexture }, resolve) => {
  // Ambient occlusion dims only the image light; the punctual lights added below are not affected.
  // Without a specular image the sum starts at zero.
  const image = imageLightSpecularTexture
    ? `${resolve("iblRadianceGGX")} * ${resolve("ambientOcclusion")}`
    : "vec3(0.0)";
  const main = [`vec3 specular = ${image};`];
  for (let i = 0; i < lights; i++) {
    const light = resolve("punctualLight", i);
    const surface = ["f0", "f90", "alphaRoughness", "specularWeight", "NdotV"].map((name) => resolve(name)).join(", ");
    main.push(
      `specular += ${light}.intensity * ${light}.NdotL * ${resolve("BRDF_specularGGX")}(${surface}, ${light});`,
    );
  }
  return { main };
};

/** Every chunk of the physical program. It shades in world space. */
export const physicalLightingChunks: ChunkTable = {
  ...commonChunks,
  ...clippingChunks,
  ...colorSpaceChunks,
  ...surfaceChunks,
  ...pointSizeChunks,
  ...fogChunks,
  ...pointUVChunks,
  ...modifierUniformChunks,
  EPSILON: `#define EPSILON ${floatString(MIN_EPSILON)}`,
  ...materialChunks,
  ...geometryChunks,
  ...punctualLightChunks,
  ...imageLightChunks,
  diffuse,
  specular,
};
