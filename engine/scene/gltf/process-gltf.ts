/*
 * Turns a parsed glTF document into a tree of scene nodes. Textures are made first, then the
 * materials that use them, then meshes and lights. Last, the hierarchy is walked from the scene's
 * roots, and each node takes its mesh by id and its light by index. The option callbacks decide
 * what materials, lights and, if given, mesh nodes are made of. A converted mesh or light is one
 * node that can hang in one place, so reaching it a second time ends the conversion with an error.
 */
import { type mat4 } from "gl-matrix";
import type { Geometry } from "../geometry";
import type { Material } from "../materials";
import { MeshNode, type MeshNodeOptions } from "../mesh-node";
import { SceneNode } from "../scene-node";
import type { Texture } from "../textures";
import type { GLTFDocument, GLTFLight, GLTFMaterial, GLTFMesh, GLTFNode } from "./gltf-document";
import { gltfGeometry, type MakeGeometry } from "./gltf-geometry";
import { makeTexture } from "./gltf-textures";

export interface GLTFOptions {
  /** Decides which material model the document's materials become. */
  makeMaterial: (material: GLTFMaterial, textures: readonly (Texture | undefined)[]) => Material;
  makeGeometry?: MakeGeometry;
  makeMeshNode?: (geometry: Geometry, material: Material, options?: MeshNodeOptions) => SceneNode;
  /** Without it lights are left out. */
  makeLight?: (light: GLTFLight, index: number) => SceneNode;
  textureFormats?: Iterable<string>;
}

/** Builds scene nodes of a parsed document's default scene; the caller owns them with all that they use. */
export function processGLTF(document: GLTFDocument, options: GLTFOptions): SceneNode {
  const scene = document.scene ?? document.scenes?.[0];
  if (!scene) throw new Error("The glTF document has no scene.");
  const parts = convertParts(document, options);
  const root = new SceneNode({ name: scene.name ?? scene.id ?? "GLTF Scene" });
  // One set serves all roots, so a node listed under two different roots is caught as well.
  const visited = new Set<GLTFNode>();
  for (const node of scene.nodes ?? []) root.add(convertNode(node, parts, visited));
  return root;
}

interface ConvertedParts {
  meshes: Map<string, SceneNode>;
  lights: SceneNode[];
}

function convertParts(document: GLTFDocument, options: GLTFOptions): ConvertedParts {
  const textures = (document.textures ?? []).map((texture) => makeTexture(texture, options.textureFormats));
  // Made even when it goes unused. It serves primitives that name no material and those whose
  // material id is not in the document.
  const fallback = options.makeMaterial({ id: "-no-material-", name: "<missing material>" }, textures);
  const materials = new Map(
    (document.materials ?? []).map((material) => [material.id, options.makeMaterial(material, textures)]),
  );
  const findMaterial = (material?: GLTFMaterial): Material => (material && materials.get(material.id)) ?? fallback;
  return {
    meshes: new Map((document.meshes ?? []).map((mesh) => [mesh.id, convertMesh(mesh, findMaterial, options)])),
    lights: options.makeLight ? (document.lights ?? []).map(options.makeLight) : [],
  };
}

function convertMesh(
  { id, name = id, primitives }: GLTFMesh,
  findMaterial: (material?: GLTFMaterial) => Material,
  { makeGeometry, makeMeshNode = (geometry, material) => new MeshNode(geometry, material) }: GLTFOptions,
): SceneNode {
  const parent = new SceneNode({ name });
  for (const primitive of primitives) {
    const geometry = gltfGeometry(primitive, makeGeometry);
    geometry.name = name;
    const node = makeMeshNode(geometry, findMaterial(primitive.material), { name });
    // The default factory ignores the options it is handed, and a custom one may too, so the name
    // is set once more here.
    node.name = name;
    parent.add(node);
  }
  return parent;
}

function convertNode(node: GLTFNode, parts: ConvertedParts, visited: Set<GLTFNode>): SceneNode {
  // This also stops a cycle: with A holding B and B holding A, the walk would otherwise never end.
  if (visited.has(node)) throw new Error(`glTF node "${node.name ?? ""}" has more than one parent.`);
  visited.add(node);
  const { name, matrix, translation, rotation, scale, mesh, light } = node;
  const converted = matrix
    ? new SceneNode({ name })
    : new SceneNode({ name, position: translation, quaternion: rotation, scale });
  // A node with a matrix takes its whole placement from it; translation, rotation and scale are
  // then not read.
  if (matrix) converted.setMatrix(matrix as unknown as mat4);
  if (mesh) adopt(converted, parts.meshes.get(mesh.id));
  if (light !== undefined) adopt(converted, parts.lights[light]);
  for (const child of node.children ?? []) converted.add(convertNode(child, parts, visited));
  return converted;
}

function adopt(parent: SceneNode, child: SceneNode | undefined): void {
  // Two glTF nodes with the same mesh id get the same scene node from the map. Adding it again
  // would give it two places in the tree, so the second use throws.
  if (child?.parent) throw new Error("Duplicate mesh parent");
  parent.add(child);
}
