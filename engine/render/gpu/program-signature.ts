import type { KestrovaneGeometry } from "../../scene/geometry";
import type { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import type { Material } from "../../scene/materials";
import { ParticleSystem } from "../../scene/particles/particle-system";
import type { MeshAlphaModeEnum } from "../shaders/mesh-alpha-mode";
import { sortModifiers } from "../shaders/chunks/modifier-chunks";
import { materialProgramOf } from "../shaders/material-programs";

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

/** Whether the material has neither textures nor anything else that its shader may leave out. */
export function isPlain(material: Material): boolean {
  const program = materialProgramOf(material);
  const values = material as unknown as Record<string, readonly unknown[] | undefined>;
  return (
    !!program?.textureKeys.every((key) => !values[key]?.length) && !program.optionalKeys.some((key) => values[key])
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
