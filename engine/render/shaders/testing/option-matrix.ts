/*
 * Builds the option sets with which the three material kinds are compiled in tests. A dimension
 * lists partial options that exclude each other; a row takes one choice from each dimension, and
 * merging the row gives one program's options. The pairwise list makes every two choices meet
 * without a full product, while the main list takes the full product of fewer dimensions. Both are
 * turned into programs by the same function, which also adapts options to WebGL 1.
 */
import { legacyMaterialProgram } from "../legacy-program";
import type { MaterialProgram } from "../material-program";
import { physicalMaterialProgram } from "../physical-program";
import type { LegacyTextureLayerOptions, ShaderOptions, TextureLayerOptions } from "../shader-options";
import { unlitMaterialProgram } from "../unlit-program";
import { allCombinations, allPairs, type Dimension } from "./all-pairs";

type Options = Partial<ShaderOptions>;

export interface MatrixProgram {
  name: string;
  options: Options;
  program: MaterialProgram;
}

const flag = (name: keyof ShaderOptions): Options[] => [{ [name]: false }, { [name]: true }];

/**
 * Multiview is paired with WebGL 2 and the explicit-level extension with WebGL 1, so these stay
 * one dimension. Separate flags would also produce combinations that belong to neither version.
 */
const GL: Options[] = [
  { webGlVersion: 2 },
  { webGlVersion: 2, multiView: true },
  { webGlVersion: 1, textureLODext: true },
  { webGlVersion: 1, textureLODext: false },
];

/**
 * The point switches stand beside "points" so that no row spends them on lines or triangles.
 * uvRotate comes with and without uvTranslate because pointSpriteTransform picks a different
 * centre of rotation for each.
 */
const TOPOLOGY: Options[] = [
  { topology: "triangles" },
  { topology: "points" },
  { topology: "points", uvRotate: true, scaleAttr: true, roundPoints: true },
  { topology: "points", uvRotate: true, uvTranslate: true, perspectivePoints: true },
  { topology: "lines" },
];

const MODIFIER_KINDS = ["opacity", "tintColor", "saturation", "brightness", "contrast"];
/**
 * Puts one modifier of every kind into the same program, all with the same two switches, so five
 * kinds cost one choice instead of five.
 */
const modifiers = (range: boolean, fresnel: boolean): Options => ({
  modifiers: MODIFIER_KINDS.map((applyTo) => ({ applyTo, range, fresnel })),
});
const MODIFIERS: Options[] = [
  {},
  modifiers(false, false),
  modifiers(true, false),
  modifiers(false, true),
  modifiers(true, true),
];

/**
 * Covers clip counts below and above the number of clip distances: 1 of 8, 6 of 8, 6 of 2, and 2
 * with none available.
 */
const CLIPS: Options[] = [
  { alphaMode: "opaque" },
  { alphaMode: "opaque", clips: 1, maxClipDistances: 8 },
  { alphaMode: "blend", clips: 2, maxClipDistances: 0 },
  { alphaMode: "test", clips: 6, maxClipDistances: 8 },
  { alphaMode: "test", clips: 6, maxClipDistances: 2 },
  { alphaMode: "blend" },
];

const GEOMETRY: Dimension<Options>[] = [
  flag("normals"),
  flag("tangents"),
  flag("vertexColors"),
  flag("octNormals"),
  flag("quantizedPositions"),
  flag("quantizedUVs"),
  flag("morphTarget"),
];

function fresnels(...names: string[]): Options[] {
  // Gives all the named fresnels the same settings, so a material's fresnels are switched together
  // and take four choices, however many names there are.
  const all = (blendMode: string, stops: number): Options =>
    Object.fromEntries(
      names.flatMap((name) => [
        [name, true],
        [`${name}BlendMode`, blendMode],
        [`${name}GradientStopsLength`, stops],
      ]),
    );
  return [{}, all("multiply", 0), all("add", 1), all("multiply", 4)];
}

const layer = (samplerIndex: number, more: Partial<TextureLayerOptions> = {}): TextureLayerOptions => ({
  samplerIndex,
  colorSpace: "srgb",
  blendMode: "over",
  ...more,
});
/**
 * Single-value layers hold data rather than colour, hence "linear".
 */
const channelLayer = (samplerIndex: number, channel: string, invert = false): TextureLayerOptions =>
  layer(samplerIndex, { colorSpace: "linear", blendMode: "multiply", channel, invert });

/**
 * Layers 0 and 2 of the base colour share sampler 0, and the opacity layer shares sampler 1, so
 * one texture serves several layers. The two samplers differ in row order, and the three base
 * colour layers reach each branch of blendStatement.
 */
const SURFACE_TEXTURES: Options[] = [
  {},
  {
    samplers: [{ rowOrder: "bottom-up" }, { rowOrder: "top-down" }],
    baseColorTextureLayers: [layer(0), layer(1, { blendMode: "multiply" }), layer(0, { blendMode: "add" })],
    opacityTextureLayers: [channelLayer(1, "a", true)],
  },
];

/**
 * Metallic, roughness and occlusion read different components of the same sampler.
 */
const PHYSICAL_TEXTURES: Options[] = [
  ...SURFACE_TEXTURES,
  {
    samplers: [{ rowOrder: "bottom-up" }, { rowOrder: "top-down" }],
    metallicTextureLayers: [channelLayer(0, "b")],
    roughnessTextureLayers: [channelLayer(0, "g")],
    occlusionTextureLayers: [channelLayer(0, "r")],
    emissiveTextureLayers: [layer(1)],
    specularFactorTextureLayers: [channelLayer(1, "a")],
    specularColorTextureLayers: [layer(1, { colorSpace: "linear" })],
    normalTextureLayers: [layer(1, { colorSpace: "linear" }), layer(0, { blendMode: "add" })],
  },
];

const FOG: Options[] = [{}, { fog: "linear" }, { fog: "exp" }, { fog: "exp2" }];
const LIGHTS: Options[] = [{ lights: 0 }, { lights: 1 }, { lights: 4 }];

/**
 * Three entries against at most four lights: with four, the last light has no entry and takes its
 * values from the uniform. The reversed order makes a single light directional in one choice and a
 * spot in the other.
 */
const LIGHT_SWITCHES: Options[] = [
  {},
  { lightSwitches: [0, 1, 2].map((type) => ({ type, viewSpace: true, diffuse: true, specular: false })) },
  { lightSwitches: [2, 1, 0].map((type) => ({ type, viewSpace: false, diffuse: false, specular: true })) },
];

const IMAGE_LIGHT: Options[] = [
  {},
  { imageLightIrradianceMode: "parametric", imageLightSpecularTexture: true },
  { imageLightIrradianceMode: "image", imageLightSpecularTexture: true, computeBRDF: true },
  { imageLightIrradianceMode: "image" },
];

const TONE_MAP: Options[] = ["linear", "acesNarkowicz", "granTurismo", "pbrNeutral"].map((toneMap) => ({ toneMap }));

const legacyLayer = (applyTo: string, blendMode: string, colorSpace: "srgb" | "linear" = "linear") =>
  ({ applyTo, blendMode, colorSpace, rowOrder: "bottom-up" }) satisfies LegacyTextureLayerOptions;
/**
 * Base colour, alpha and normals appear twice because legacyLayerBlend ignores the blend mode of a
 * kind's first layer; the second one is what reaches "multiply" or "add".
 */
const SHARED_LAYERS = [
  legacyLayer("baseColor", "over", "srgb"),
  legacyLayer("baseColor", "multiply"),
  legacyLayer("emit", "add", "srgb"),
  legacyLayer("alpha", "over"),
  legacyLayer("transparency", "multiply"),
  legacyLayer("alpha", "add"),
  legacyLayer("occlusion", "over"),
  legacyLayer("normals", "over"),
  legacyLayer("normals", "add"),
];
/**
 * Specular and shine layers go with the non-metallic material, metallic and roughness layers with
 * the metallic one. Keeping both in one dimension prevents rows that mix them.
 */
const LEGACY_KIND: Options[] = [
  { metallicMaterial: false },
  { metallicMaterial: true },
  {
    metallicMaterial: false,
    textureLayers: [...SHARED_LAYERS, legacyLayer("specular", "over"), legacyLayer("shine", "add")],
  },
  {
    metallicMaterial: true,
    textureLayers: [...SHARED_LAYERS, legacyLayer("metallic", "over"), legacyLayer("roughness", "add")],
  },
];

interface ProgramMatrix {
  program: MaterialProgram<never>;
  /** Every switch: tested in pairs. */
  dimensions: Dimension<Options>[];
  /** Those that shape the program most: tested in every combination. */
  main: Dimension<Options>[];
}

/**
 * The key becomes the name shown in problem reports. The slices under main keep two fog modes and
 * two light counts, which multiplies the product by 4 instead of 12.
 */
const MATRICES: Record<string, ProgramMatrix> = {
  physical: {
    program: physicalMaterialProgram,
    dimensions: [
      GL,
      TOPOLOGY,
      MODIFIERS,
      CLIPS,
      ...GEOMETRY,
      PHYSICAL_TEXTURES,
      fresnels("baseColorFresnel", "opacityFresnel", "emissiveFresnel"),
      FOG,
      LIGHTS,
      IMAGE_LIGHT,
      TONE_MAP,
    ],
    main: [FOG.slice(0, 2), LIGHTS.slice(0, 2), PHYSICAL_TEXTURES],
  },
  unlit: {
    program: unlitMaterialProgram,
    dimensions: [
      GL,
      TOPOLOGY,
      MODIFIERS,
      CLIPS,
      ...GEOMETRY,
      SURFACE_TEXTURES,
      fresnels("baseColorFresnel", "opacityFresnel"),
    ],
    main: [SURFACE_TEXTURES],
  },
  legacy: {
    program: legacyMaterialProgram,
    dimensions: [
      GL,
      TOPOLOGY,
      MODIFIERS,
      CLIPS,
      ...GEOMETRY,
      LEGACY_KIND,
      fresnels(
        "baseFresnel",
        "emitFresnel",
        "alphaFresnel",
        "reflectionFresnel",
        "specularFresnel",
        "transparencyFresnel",
      ),
      flag("reflectionMap"),
      flag("environmentReflectionMap"),
      [{ lightMapSpace: "" }, { lightMapSpace: "world" }, { lightMapSpace: "view" }],
      FOG,
      LIGHTS,
      LIGHT_SWITCHES,
    ],
    main: [FOG.slice(0, 2), LIGHTS.slice(0, 2), LEGACY_KIND],
  },
};

/** Programs in which every two options of each material kind meet. */
export function pairwisePrograms(): MatrixProgram[] {
  // A row holds one pair of any two dimensions, so the 6 clip choices and 5 topologies alone force
  // at least 30 rows for each kind.
  return programs(({ dimensions }) => allPairs(dimensions));
}

/** Every combination of the switches that shape a program most. */
export function mainPrograms(): MatrixProgram[] {
  // These give 4 * 2 * 2 * 2 * 3 = 96 rows. The kinds' own main dimensions multiply that by 12, 2
  // and 16, for 2880 programs in all.
  const shared = [GL, TOPOLOGY.slice(0, 2), flag("morphTarget"), flag("quantizedPositions"), CLIPS.slice(1, 4)];
  return programs(({ main }) => allCombinations([...shared, ...main]));
}

function programs(rows: (matrix: ProgramMatrix) => Options[][]): MatrixProgram[] {
  return Object.entries(MATRICES).flatMap(([name, matrix]) =>
    rows(matrix).map((row) => ({
      name,
      options: possible(Object.assign({}, ...row)),
      program: matrix.program as MaterialProgram,
    })),
  );
}

/** WebGL 1 cuts no planes by itself. */
function possible(options: Options): Options {
  // Has to follow the merge, since version and clip distances come from different dimensions.
  // WebGL 1 with 6 clips and 8 distances becomes 6 clips and 0 distances.
  return options.webGlVersion === 1 ? { ...options, maxClipDistances: 0 } : options;
}
