import { MeshTopology, type KestrovaneGeometry } from "../geometry";
import { KestrovaneMeshNode } from "../kestrovane-mesh-node";
import { LegacyMaterial, type Material } from "../materials";
import type { ModifierRecord } from "./modifiers";
import type { RenderableDefinition, TransformRecord } from "./story-document";
import type { MaterialContext } from "../assets/material-textures";

export type AnatomyMesh = KestrovaneMeshNode<ModifierRecord>;

/** How anatomy objects load what they are made of; given by their story. */
export interface AnatomyObjectOptions {
  loadTransform(transformId: string): Promise<TransformRecord | undefined>;
  loadObjectGeometry(geometryId: string, morphId: string): Promise<KestrovaneGeometry | undefined>;
  loadMaterial(materialId: string, context: MaterialContext): Promise<Material | undefined>;
  /** The timelines that the story's chapters play; morphs of others stay unloaded. */
  timelineIds: ReadonlySet<string>;
  loadAllMorphs?: boolean;
  materialOptions: MaterialContext;
}

/** The part of a library asset's id that names its timeline. */
export function timelineIdOf(assetId: string): string {
  return assetId.split("/", 1)[0];
}

/** A mesh for the definition; undefined when its geometry or material is missing or the load was abandoned. */
export async function loadRenderable(
  { materialId, geometryId, morphId = "", layer }: RenderableDefinition,
  options: AnatomyObjectOptions,
  isAbandoned: () => boolean,
): Promise<AnatomyMesh | undefined> {
  const morph = options.loadAllMorphs || options.timelineIds.has(timelineIdOf(morphId)) ? morphId : "";
  const [material, geometry] = await Promise.all([
    options.loadMaterial(materialId, options.materialOptions),
    options.loadObjectGeometry(geometryId, morph),
  ]);
  if (isAbandoned()) return undefined;
  if (!geometry) {
    console.warn(`Geometry asset not found: ${geometryId}`);
    return undefined;
  }
  if (!material) {
    console.warn(`Material asset not found: ${materialId}`);
    return undefined;
  }
  const mesh: AnatomyMesh = new KestrovaneMeshNode<ModifierRecord>(geometry, material);
  if (layer) mesh.layer = layer;
  const textured = material instanceof LegacyMaterial && material.textures.length > 0;
  if (textured && geometry.topology !== MeshTopology.points && !geometry.attributes["texcoord"]) {
    console.warn("Material has textures that cannot be displayed without UV coordinates.", mesh);
  }
  return mesh;
}
