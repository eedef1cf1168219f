import { AABB } from "./scene/picking/aabb";
import { DynamicBVH } from "./scene/picking/dynamic-bvh";
import { KestrovaneMeshNode } from "./scene/kestrovane-mesh-node";
import { ParticleSystem } from "./scene/particles/particle-system";
import type { MeshHit, MeshQuery } from "./scene/picking/picking";
import type { SceneNode } from "./scene/scene-node";
import type { PickedMesh } from "./scene/picking/triangle-ray";

interface MeshChange {
  node: KestrovaneMeshNode;
  property: string;
}

export type MeshFilter = (mesh: KestrovaneMeshNode) => boolean;

/**
 * The visible meshes of the scene, kept up to date one mesh at a time from the meshes' own events. Changes wait until
 * somebody asks: showing hundreds of structures costs next to nothing, and back and forth costs nothing at all.
 */
export class MeshIndex {
  /** Box of everything visible, as of the last `updateBounds`. */
  readonly bounds = new AABB();
  private readonly pickable = new DynamicBVH<PickedMesh>((box, mesh) => void box.copy(mesh.worldBounds));
  /** Visible, but never picked. */
  private readonly excluded = new Set<KestrovaneMeshNode>();
  private readonly excludedBounds = new AABB();
  private excludedChanged = true;
  private readonly changed = new Set<KestrovaneMeshNode>();

  constructor(private readonly queryFilter?: MeshFilter) {}

  query(query: MeshQuery): MeshHit | undefined {
    this.applyChanges();
    return this.pickable.query<MeshHit>(query) ?? undefined;
  }

  updateBounds(): void {
    this.applyChanges();
    if (this.excludedChanged) {
      this.excludedBounds.clear();
      for (const mesh of this.excluded) this.excludedBounds.expand(mesh.worldBounds);
      this.excludedChanged = false;
    }
    this.bounds.copy(this.pickable.bounds).expand(this.excludedBounds);
  }

  readonly onAdd = (node: SceneNode): void => {
    if (!(node instanceof KestrovaneMeshNode)) return;
    node.on("updateWorldBounds", this.onBounds);
    node.on("change", this.onChange);
    // A mesh that can be picked enters with its first world bounds.
    if (node.visible && !this.isPickable(node)) this.excluded.add(node);
  };

  readonly onRemove = (node: SceneNode): void => {
    if (!(node instanceof KestrovaneMeshNode)) return;
    node.off("updateWorldBounds", this.onBounds);
    node.off("change", this.onChange);
    this.changed.delete(node);
    this.pickable.delete(node);
    if (this.excluded.delete(node)) this.excludedChanged = true;
  };

  private isPickable(mesh: KestrovaneMeshNode): boolean {
    return !(mesh instanceof ParticleSystem) && (this.queryFilter?.(mesh) ?? true);
  }

  private readonly onBounds = ({ node }: { node: KestrovaneMeshNode }): void => void this.changed.add(node);

  private readonly onChange = ({ node, property }: MeshChange): void => {
    if (property === "visible" || property === "geometry") this.changed.add(node);
  };

  private applyChanges(): void {
    for (const mesh of this.changed) this.classify(mesh);
    this.changed.clear();
  }

  private classify(mesh: KestrovaneMeshNode): void {
    const pickable = this.isPickable(mesh);
    if (mesh.visible && pickable) this.pickable.add(mesh);
    else this.pickable.delete(mesh);
    const wasExcluded = this.excluded.has(mesh);
    const isExcluded = mesh.visible && !pickable;
    if (isExcluded) this.excluded.add(mesh);
    else this.excluded.delete(mesh);
    if (wasExcluded || isExcluded) this.excludedChanged = true;
  }
}
