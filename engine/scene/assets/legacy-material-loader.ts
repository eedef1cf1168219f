/*
 * Builds phong and metallic materials in three stages. Values, fresnels and a plan of the texture
 * layers are read first, and these steps throw on input that makes no sense. The layer textures
 * and the reflection then load side by side, and whatever can't be had is left out. Finally the
 * textures are tied to the finished material, so that they go when it goes.
 */
import {
  LegacyMaterial,
  type LayerBlendMode,
  type LegacyChannel,
  type LegacyMaterialOptions,
  type ReflectionMap,
  type TextureLayer,
} from "../materials";
import { colorFresnel, valueFresnel } from "./fresnel-definition";
import { colorArray, type LayerDefinition, type MaterialDefinition } from "./material-definition";
import { MaterialTextures, materialFolder, type MaterialContext } from "./material-textures";
import { loadReflection } from "./reflection-loader";
import type { TextureKind } from "./texture-variants";

type LegacyKind = "phong" | "metallic";

/**
 * Doubles as the list of known channels: `planLayer` drops a layer whose channel isn't a key here.
 */
const CHANNEL_KINDS: Record<LegacyChannel, TextureKind> = {
  baseColor: "color",
  alpha: "gradient",
  transparency: "gradient",
  specular: "gradient",
  emit: "color",
  normals: "normal",
  metallic: "gradient",
  shine: "gradient",
  roughness: "gradient",
  occlusion: "gradient",
};

/**
 * Layers on these channels are skipped with a warning, and the rest of the material still loads.
 */
const REFUSED_CHANNELS: Record<LegacyKind, LegacyChannel[]> = {
  phong: ["metallic", "roughness"],
  metallic: ["specular", "shine"],
};

/**
 * In definitions "add" means the same as "over", and only "forceAdd" adds. A mode that isn't
 * listed, such as "burn", makes `planLayer` throw.
 */
const BLEND_MODES: Partial<Record<string, LayerBlendMode>> = {
  over: "over",
  add: "over",
  multiply: "multiply",
  forceAdd: "add",
};

/**
 * The path and kind serve the download only; they are split off before the layer reaches the
 * material.
 */
interface PlannedLayer extends TextureLayer {
  path: string;
  kind: TextureKind;
}

export async function loadLegacyMaterial(
  definition: MaterialDefinition,
  id: string,
  context: MaterialContext,
): Promise<LegacyMaterial> {
  // An absent workflow means phong.
  const kind = definition.workflow === "metallic" ? "metallic" : "phong";
  // All that can fail comes before the first texture is asked for.
  const options: LegacyMaterialOptions = {
    ...readCommon(definition, id),
    ...(kind === "phong" ? readPhong(definition) : readMetallic(definition)),
    ...readFresnels(definition),
  };
  const planned = planLayers(definition, id, kind);
  const textures = new MaterialTextures(context);
  // The reflection holds the first place even when it is undefined, and Promise.all keeps the
  // order of the plan, so layers stay in their given order whichever texture arrives first.
  const [reflectionMap, ...layers] = await Promise.all([
    kind === "phong" && definition.reflectionId ? loadReflectionMap(definition.reflectionId, id, context) : undefined,
    ...planned.map(async ({ path, kind: textureKind, ...layer }) => ({
      ...layer,
      texture: await textures.load(path, textureKind),
    })),
  ]);
  // A layer without its texture is dropped, not the whole material.
  const loaded = layers.filter(({ texture }) => texture);
  const material = new LegacyMaterial({ ...options, reflectionMap, textures: loaded });
  // Without a shared loader this material is the only owner of its reflection. A shared one may
  // serve other materials and must outlive this one.
  if (!context.loadReflection) material.on("destroy", () => reflectionMap?.texture.destroy());
  return textures.attachTo(material);
}

function readCommon(definition: MaterialDefinition, id: string): LegacyMaterialOptions {
  // There may be several nodes of flags; it is enough that one of them sets a flag to true.
  const flags = (definition.nodes ?? []).filter(({ type }) => type === "flags").map((node) => node.flags ?? {});
  // White by default, so that a strength alone has an effect: emit 0.5 gives [1, 1, 1, 0.5]. The
  // fourth place holds the strength, and an alpha in the colour is ignored.
  const [r, g, b] = colorArray(definition.emitColor) ?? [1, 1, 1];
  return {
    name: definition.id ?? id,
    transparent: flags.some(({ transparent }) => transparent === true),
    blendMode: flags.some(({ addBlend }) => addBlend === true) ? "add" : "normal",
    opacity: definition.alpha ?? 1,
    baseColor: colorArray(definition.baseColor),
    emitColor: [r, g, b, definition.emit ?? 0],
  };
}

function readPhong({ shine, glassFactor, murkiness, specularColor }: MaterialDefinition): LegacyMaterialOptions {
  return { type: "phong", shine, glassFactor: glassFactor ?? 1, murkiness, specularColor: colorArray(specularColor) };
}

function readMetallic({ metallic, roughness, specularf0, reflectionId }: MaterialDefinition): LegacyMaterialOptions {
  if (reflectionId) console.warn("Material reflection maps are not supported on metallic/PBR materials.");
  return { type: "metallic", metallic, roughness, specularf0 };
}

/**
 * The last argument is the default edge, and the centre is its complement: 0 fades in towards the
 * centre, 1 towards the edge.
 */
function readFresnels(definition: MaterialDefinition): LegacyMaterialOptions {
  return {
    alphaFresnel: valueFresnel("alphaFresnel", definition.alphaFresnel, 0),
    reflectionFresnel: valueFresnel("reflectionFresnel", definition.reflectionFresnel, 1),
    transparencyFresnel: valueFresnel("transparencyFresnel", definition.transparencyFresnel, 0),
    baseFresnel: colorFresnel("baseFresnel", definition.baseFresnel, 1),
    specularFresnel: colorFresnel("specularFresnel", definition.specularFresnel, 0),
    emitFresnel: colorFresnel("emitFresnel", definition.emitFresnel, 0),
  };
}

function planLayers({ nodes }: MaterialDefinition, id: string, kind: LegacyKind): PlannedLayer[] {
  // Only the first texture node that has layers counts; empty ones before it are passed over.
  const layers = nodes?.find(({ type, layers }) => type === "texture" && layers?.length)?.layers ?? [];
  if (layers.length === 0) return [];
  const folder = materialFolder(id);
  return layers.flatMap((layer) => planLayer(layer, folder, kind) ?? []);
}

function planLayer(layer: LayerDefinition, folder: string, kind: LegacyKind): PlannedLayer | undefined {
  const { src, uri } = layer;
  const mode = layer.blendMode ?? "over";
  const blendFactor = layer.blendFactor ?? 1;
  const blendMode = BLEND_MODES[mode];
  // This comes before the channel check, so a bad mode fails the material even on a channel that
  // would be dropped.
  if (!blendMode) throw new Error(`Texture has invalid blend mode: ${mode}`);
  const applyTo = layer.applyTo === "color" ? "baseColor" : layer.applyTo;
  // `hasOwn` keeps out names that every object inherits, such as "toString", which a plain lookup
  // would find.
  if (REFUSED_CHANNELS[kind].includes(applyTo) || !Object.hasOwn(CHANNEL_KINDS, applyTo)) {
    console.warn(`"${applyTo}" texture channels are not supported on ${kind} materials.`);
    return undefined;
  }
  const textureKind = CHANNEL_KINDS[applyTo];
  // A `src` wins over a `uri` and isn't placed in the material's folder. Colour textures of phong
  // materials have a kind of their own.
  return {
    applyTo,
    blendMode,
    blendFactor,
    path: src ?? `${folder}${uri ?? ""}`,
    kind: kind === "phong" && textureKind === "color" ? "color-phong" : textureKind,
  };
}

async function loadReflectionMap(
  key: string,
  id: string,
  context: MaterialContext,
): Promise<ReflectionMap | undefined> {
  const { server, getAssetLibrary, baseUrl } = context;
  if (!server) throw new Error("Unable to load reflection asset without getAssetLibrary or server option");
  // Bound because it is called later as a plain function and would lose its `this`.
  const readLibrary = getAssetLibrary ?? server.getAssetLibrary.bind(server, baseUrl);
  // The id "demo/materials.muscle" with the key "day" gives "demo/reflections.day".
  const reflectionId = id.replace(/\/materials\..*$/, `/reflections.${key}`);
  try {
    const reflection = await (context.loadReflection?.(reflectionId) ??
      loadReflection(readLibrary, baseUrl, reflectionId, server));
    if (!reflection) return undefined;
    const { texture, intensity, mipLevels } = reflection;
    return { texture, intensity, mipLevels };
  } catch (error) {
    // A failed reflection costs the material only its reflection.
    console.warn(`Unable to load reflection asset ${reflectionId} for material ${id}`, error);
    return undefined;
  }
}
