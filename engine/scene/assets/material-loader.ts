/*
 * Picks the way to build a material by its workflow. Phong and metallic ones go to the legacy
 * loader, while physical and unlit ones share `loadMaps`. That function fetches the maps first and
 * only then calls `build`, which reads the remaining values and makes the material. From then on
 * the material holds the textures; if anything fails before, they are released here.
 */
import {
  PhysicalMaterial,
  UnlitMaterial,
  type BaseColorMaterialOptions,
  type MapLayerOptions,
  type Material,
  type PhysicalMaterialOptions,
} from "../materials";
import { colorFresnel, valueFresnel } from "./fresnel-definition";
import { loadLegacyMaterial } from "./legacy-material-loader";
import {
  colorArray,
  MAP_KINDS,
  type MapDefinition,
  type MapName,
  type MaterialDefinition,
} from "./material-definition";
import { MaterialTextures, materialFolder, type MaterialContext } from "./material-textures";

/** Builds the material that a definition describes; undefined for a workflow that the engine doesn't know. */
export async function loadMaterial(
  definition: MaterialDefinition,
  id: string,
  context: MaterialContext,
): Promise<Material | undefined> {
  switch (definition.workflow) {
    case undefined:
    case "metallic":
      return loadLegacyMaterial(definition, id, context);
    case "physical":
      return loadMaps(definition, id, context, Object.keys(MAP_KINDS) as MapName[], (maps) => {
        return new PhysicalMaterial({ ...readShared(definition, id), ...readPhysical(definition), ...maps });
      });
    case "unlit":
      // Unlit materials take just these two lists; other maps in the definition are not fetched.
      return loadMaps(definition, id, context, ["baseColorMaps", "opacityMaps"], (maps) => {
        return new UnlitMaterial({ ...readShared(definition, id), ...maps });
      });
    default:
      return undefined;
  }
}

/**
 * The fresnels get no default edge here, unlike those of legacy materials, so members that are
 * missing stay without a value.
 */
function readShared(definition: MaterialDefinition, id: string): BaseColorMaterialOptions {
  return {
    name: definition.id ?? id,
    baseColor: colorArray(definition.baseColor),
    opacity: definition.opacity,
    blendMode: definition.blendMode,
    opacityFresnel: valueFresnel("opacityFresnel", definition.opacityFresnel),
    baseColorFresnel: colorFresnel("baseColorFresnel", definition.baseColorFresnel),
  };
}

function readPhysical(definition: MaterialDefinition): PhysicalMaterialOptions {
  const { ior, metallic, roughness, specularFactor } = definition;
  return {
    ior,
    metallic,
    roughness,
    specularFactor,
    emissive: colorArray(definition.emissive),
    specularColor: colorArray(definition.specularColor),
    emissiveFresnel: colorFresnel("emissiveFresnel", definition.emissiveFresnel),
  };
}

type LoadedMaps = Partial<Record<MapName, MapLayerOptions[]>>;

async function loadMaps<M extends Material>(
  definition: MaterialDefinition,
  id: string,
  context: MaterialContext,
  names: MapName[],
  build: (maps: LoadedMaps) => M,
): Promise<M> {
  const folder = materialFolder(id);
  const textures = new MaterialTextures(context);
  // Everything but the `uri` passes through to the layer. A map without a texture becomes an empty
  // list, which `flat` removes.
  const loadEntry = async ({ uri, ...layer }: MapDefinition, name: MapName): Promise<MapLayerOptions[]> => {
    const texture = await textures.load(folder + uri, MAP_KINDS[name]);
    return texture ? [{ ...layer, texture }] : [];
  };
  try {
    // All lists load at once, and Promise.all keeps the entries of each in their given order.
    const lists = names.map(async (name): Promise<[MapName, MapLayerOptions[]]> => {
      const entries = await Promise.all((definition[name] ?? []).map((entry) => loadEntry(entry, name)));
      return [name, entries.flat()];
    });
    // `build` runs inside the try because it can throw as well: an invalid fresnel mode shows up
    // only here, after the textures have loaded.
    return textures.attachTo(build(Object.fromEntries(await Promise.all(lists))));
  } catch (error) {
    // No material exists to release the textures when it is destroyed, so this must happen before
    // the error goes on.
    textures.release();
    throw error;
  }
}
