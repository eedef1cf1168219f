import type { KestrovaneGeometry } from "../../scene/geometry";
import type { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import { LegacyMaterial, PhysicalMaterial, UnlitMaterial, type Material } from "../../scene/materials";
import { ParticleSystem } from "../../scene/particles/particle-system";
import type { MeshAlphaModeEnum } from "../shaders/mesh-alpha-mode";
import { sortModifiers } from "../shaders/chunks/modifier-chunks";

interface ModifierKind {
  applyTo: string;
  range?: unknown;
  fresnel?: unknown;
}

const modifiers: ModifierKind[] = [];

/**
 * A cache key that is cheaper than the program options themselves. Meshes with equal signatures share a program if they
 * share their material, or if both materials are plain, until the renderer's options change. Empty for particle
 * systems, which have further options.
 */
export function programSignature(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): string {
  const { geometry, material } = mesh;
  if (!geometry || !material || mesh instanceof ParticleSystem) return "";
  const morphing = geometry.morphKeys.length > 1 && mesh.morphKeyIndex >= 0;
  const form = `${geometryBits(geometry, morphing)} ${geometry.topology}`;
  return `${material.type} ${form} ${alphaMode} ${mesh.clippable}${modifierSignature(mesh)}`;
}

/** Names what a program knows of the mesh's modifiers: their kinds and forms in order, not their values. */
export function modifierSignature(mesh: KestrovaneMeshNode): string {
  let signature = "";
  if (mesh.modifiers.size === 0) return signature;
  for (const { applyTo, range, fresnel } of sortModifiers(
    mesh.modifiers.values() as Iterable<ModifierKind>,
    modifiers,
  )) {
    signature += ` ${applyTo}${range ? "r" : ""}${fresnel ? "f" : ""}`;
  }
  return signature;
}

/** Whether the material has neither textures nor fresnels. */
export function isPlain(material: Material): boolean {
  if (material instanceof LegacyMaterial) {
    return (
      material.textures.length === 0 &&
      !material.reflectionMap &&
      !material.baseFresnel &&
      !material.emitFresnel &&
      !material.specularFresnel &&
      !material.alphaFresnel &&
      !material.reflectionFresnel &&
      !material.transparencyFresnel
    );
  }
  if (!(material instanceof UnlitMaterial) && !(material instanceof PhysicalMaterial)) return false;
  if (
    material.baseColorMaps.length ||
    material.opacityMaps.length ||
    material.baseColorFresnel ||
    material.opacityFresnel
  ) {
    return false;
  }
  return (
    material instanceof UnlitMaterial ||
    !(
      material.emissiveFresnel ||
      material.normalMaps.length ||
      material.emissiveMaps.length ||
      material.specularColorMaps.length ||
      material.metallicMaps.length ||
      material.roughnessMaps.length ||
      material.occlusionMaps.length ||
      material.specularFactorMaps.length
    )
  );
}

function geometryBits({ attributes, morphKeys }: KestrovaneGeometry, morphing: boolean): number {
  const { normal, tangent, color, position, texcoord, uvRotate, uvTranslate, scale } = attributes;
  return (
    (normal ? 1 : 0) |
    (normal?.data && normal.numComponents === 2 ? 2 : 0) |
    (tangent ? 4 : 0) |
    (color ? 8 : 0) |
    (position?.data && position.decodeMat ? 16 : 0) |
    (texcoord ? 32 : 0) |
    (texcoord?.data && texcoord.decodeMat ? 64 : 0) |
    (uvRotate ? 128 : 0) |
    (uvTranslate ? 256 : 0) |
    (scale ? 512 : 0) |
    (morphing ? 1024 : 0) |
    (morphing && morphKeys[0].attributes.tangent ? 2048 : 0)
  );
}
