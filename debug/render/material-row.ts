/*
 * Builds a scene node that shows the visible meshes of the engine's content side by side, one
 * group for each entry of KINDS. The meshes are gathered once; each group then gets new mesh nodes
 * that share the source geometry but carry a freshly made material. Two lights are added to the
 * row itself, and the caller receives the row unattached.
 */
import {
  KestrovaneMeshNode,
  SceneNode,
  UnlitMaterial,
  traverseSceneNodes,
  type KestrovaneEngine,
  type Material,
} from "@engine";
import { AmbientLightNode, DirectionalLightNode, LegacyMaterial, PhysicalMaterial } from "@engine/extras";

type Maker = (color: Float32Array, opacity: number) => Material;

/**
 * The makers call linear, which is declared further down; that works because they run only after
 * the module has loaded.
 */
const KINDS: Maker[] = [
  (baseColor, opacity) => new LegacyMaterial({ baseColor, opacity, shine: 40, specularColor: [0.35, 0.35, 0.35] }),
  (baseColor, opacity) =>
    new LegacyMaterial({ type: "metallic", baseColor, opacity, metallic: 0, roughness: 0.45, specularf0: 0.5 }),
  (baseColor, opacity) => new PhysicalMaterial({ baseColor: linear(baseColor), opacity, roughness: 0.45 }),
  (baseColor, opacity) => new UnlitMaterial({ baseColor: linear(baseColor), opacity }),
];

/**
 * Mapping makes a new array, so the source material keeps its own color: 0.5 becomes about 0.218
 * in the copy.
 */
const linear = (color: Float32Array): Float32Array => color.map((value) => value ** 2.2);

export function shownMeshes(root: SceneNode): KestrovaneMeshNode[] {
  const meshes: KestrovaneMeshNode[] = [];
  traverseSceneNodes(root, (node) => {
    if (node instanceof KestrovaneMeshNode && node.visible && node.geometry) meshes.push(node as KestrovaneMeshNode);
  });
  return meshes;
}

/** The shown meshes of the story once more in each material kind, from left to right. */
export function makeMaterialRow(engine: KestrovaneEngine): SceneNode {
  const row = new SceneNode({ name: "material row" });
  const { min, max } = engine.bounds;
  const width = (max[0] - min[0]) * 1.1;
  const meshes = shownMeshes(engine.contentNode);
  KINDS.forEach((make, kind) => {
    // Centres the row on x = 0: four kinds stand at -1.5, -0.5, 0.5 and 1.5 widths.
    const place = new SceneNode({ position: [(kind - (KINDS.length - 1) / 2) * width, 0, 0] });
    for (const { geometry, material, worldMatrix, layer } of meshes) {
      const color = (material as LegacyMaterial).baseColor;
      const copy = new KestrovaneMeshNode(geometry, make(color, material!.opacity), { layer });
      copy.rotationSource = "quaternion";
      copy.setMatrix(worldMatrix);
      place.add(copy);
    }
    row.add(place);
  });
  row.add(new AmbientLightNode({ intensity: 0.2 }));
  row.add(new DirectionalLightNode({ intensity: 1.4, rotation: [-0.6, 0.5, 0] }));
  return row;
}
