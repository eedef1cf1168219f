import { mat4, vec4 } from "gl-matrix";
import { AABB } from "../scene/picking/aabb";
import type { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import { boxInsidePlaneBounds, boxIntersectsPlaneBounds } from "./frustum";
import { projectItem, RenderItem, type RenderItemResources } from "./render-item";
import type { RenderItemDirtyFlag } from "./render-item-flags";
import { RenderList } from "./render-list";
import { dependsOnDepth, sortRenderItems, sortTransparentRenderItems } from "./render-order";
import type { RendererStats } from "./renderer-types";
import { setFrustumPlanesFromMatrix } from "./shaders/frustum-planes";
import { MeshAlphaModeEnum } from "./shaders/mesh-alpha-mode";

type ItemMap = ReadonlyMap<KestrovaneMeshNode, RenderItem>;

/** Whether any of the item's mesh can be in view. */
export function isRenderItemVisible(frustumPlanes: readonly vec4[], { mesh }: RenderItem): boolean {
  return mesh.renderable && boxIntersectsPlaneBounds(frustumPlanes, mesh.worldBounds);
}

/** Brings a mesh's item up to date and puts it into the lists of the passes that draw it. */
export function placeRenderItem(
  items: ItemMap,
  opaque: RenderList<RenderItem>,
  transparent: RenderList<RenderItem>,
  mesh: KestrovaneMeshNode,
): void {
  const item = items.get(mesh);
  if (!item) return;
  const { programInfo, bufferInfo, vertexArrayInfo } = item;
  if (!item.update()) return;
  if (item.programInfo !== programInfo || item.bufferInfo !== bufferInfo || item.vertexArrayInfo !== vertexArrayInfo) {
    if (opaque.has(item)) opaque.dirtySort();
    if (transparent.has(item)) transparent.dirtySort();
  }
  const { opaque: solid, blend, test } = MeshAlphaModeEnum;
  const mode = item.alphaMode;
  if (mode === item.placedMode) return;
  item.placedMode = mode;
  if (mode === solid || mode === test) opaque.add(item);
  else opaque.delete(item);
  if (mode === blend || mode === test) transparent.add(item);
  else transparent.delete(item);
}

/** The meshes under the renderer's root with their items and draw lists. A change updates only the items it affects. */
export class RenderScene {
  readonly meshes = new Set<KestrovaneMeshNode>();
  readonly items = new Map<KestrovaneMeshNode, RenderItem>();
  readonly opaque: RenderList<RenderItem>;
  readonly transparent: RenderList<RenderItem>;
  readonly viewProjection = mat4.create();
  private changed = true;
  private readonly frustumPlanes = Array.from({ length: 6 }, () => vec4.create());
  /** Meshes whose world bounds are out of date. */
  private readonly moved = new Set<KestrovaneMeshNode>();
  /** Union of all world bounds so far. While it lies inside the frustum, a camera move needs no culling. */
  private readonly reach = new AABB();
  private allInView = false;
  /** The lists whose order another view may change. */
  private readonly orderedByDepth = new Set<RenderList<RenderItem>>();

  constructor(
    private readonly resources: RenderItemResources,
    private readonly stats: RendererStats,
  ) {
    this.opaque = this.makeList(sortRenderItems);
    this.transparent = this.makeList((items) =>
      resources.alphaModeOptions.orderDependent ? sortTransparentRenderItems(items) : sortRenderItems(items),
    );
  }

  /** Whether the scene must be drawn again. */
  get dirty(): boolean {
    return this.changed || this.resources.dirtyItems.length > 0;
  }

  set dirty(dirty: boolean) {
    this.changed = dirty;
  }

  addRenderItem(mesh: KestrovaneMeshNode): void {
    mesh.updateWorldBounds();
    this.extendReach(mesh);
    const item = new RenderItem(mesh, this.resources);
    this.items.set(mesh, item);
    mesh.on("updateWorldBounds", this.onWorldBounds);
    mesh.on("dirty", this.onMoved);
    mesh.on("change", this.onChange);
    this.stats.meshes++;
    this.dirty = true;
  }

  /** A mesh that was added while the context was lost has no item to remove. */
  removeRenderItem(mesh: KestrovaneMeshNode): void {
    const item = this.items.get(mesh);
    if (!item) return;
    this.items.delete(mesh);
    this.opaque.delete(item);
    this.transparent.delete(item);
    item.destroy();
    mesh.off("updateWorldBounds", this.onWorldBounds);
    mesh.off("dirty", this.onMoved);
    mesh.off("change", this.onChange);
    this.moved.delete(mesh);
    if (this.items.size === 0) this.reach.clear();
    this.stats.meshes--;
    this.dirty = true;
  }

  /** Marks every item, or only those whose meshes are cut by clipping planes. */
  markItems(flag: RenderItemDirtyFlag, clippableOnly = false): void {
    for (const [mesh, item] of this.items) if (!clippableOnly || mesh.clippable) item.setDirty(flag);
    this.dirty = true;
  }

  /** Brings the world bounds of all moved meshes up to date. */
  updateBounds(): void {
    if (this.moved.size === 0) return;
    for (const mesh of this.moved) {
      this.moved.delete(mesh);
      mesh.updateWorldBounds();
    }
  }

  /** Culls and orders for another view, given projection × view. */
  setView(viewProjection: mat4): void {
    if (viewProjection !== this.viewProjection) mat4.copy(this.viewProjection, viewProjection);
    setFrustumPlanesFromMatrix(this.frustumPlanes, this.viewProjection);
    const { opaque, transparent, orderedByDepth } = this;
    const wasInView = this.allInView;
    this.allInView = boxInsidePlaneBounds(this.frustumPlanes, this.reach);
    if (!wasInView || !this.allInView) {
      opaque.dirtyFilter();
      transparent.dirtyFilter();
    }
    if (orderedByDepth.has(opaque)) opaque.dirtySort();
    if (orderedByDepth.has(transparent)) transparent.dirtySort();
  }

  /** Updates the changed items and uploads their uniform values. */
  placeItems(): void {
    const { dirtyItems, itemUniforms } = this.resources;
    if (dirtyItems.length > 0) this.placeDirtyItems(dirtyItems);
    itemUniforms?.upload();
  }

  clear(): void {
    this.items.clear();
    this.meshes.clear();
    this.moved.clear();
    this.opaque.clear();
    this.transparent.clear();
  }

  private makeList(sort: (items: RenderItem[]) => void): RenderList<RenderItem> {
    const list: RenderList<RenderItem> = new RenderList<RenderItem>({
      filter: (item) => isRenderItemVisible(this.frustumPlanes, item),
      sort: (items) => {
        for (let i = 0; i < items.length; i++) projectItem(items[i], this.viewProjection);
        sort(items);
        if (dependsOnDepth(items)) this.orderedByDepth.add(list);
        else this.orderedByDepth.delete(list);
      },
    });
    return list;
  }

  private placeDirtyItems(dirtyItems: RenderItem[]): void {
    this.resources.shaderResourceCache.together(() => {
      for (const item of dirtyItems) item.requestProgram();
    });
    // An update can mark its item again, which puts it at the end.
    for (let i = 0; i < dirtyItems.length; i++) {
      placeRenderItem(this.items, this.opaque, this.transparent, dirtyItems[i].mesh);
    }
    dirtyItems.length = 0;
  }

  private extendReach(mesh: KestrovaneMeshNode): void {
    this.reach.expand(mesh.worldBounds);
    this.allInView = false;
  }

  private markMoved(list: RenderList<RenderItem>, item: RenderItem): void {
    if (!list.has(item)) return;
    list.dirtyFilter();
    if (this.orderedByDepth.has(list)) list.dirtySort();
  }

  private readonly onMoved = ({ node }: { node: KestrovaneMeshNode }): void => {
    this.moved.add(node);
    this.dirty = true;
  };

  private readonly onWorldBounds = ({ node: mesh }: { node: KestrovaneMeshNode }): void => {
    const item = this.items.get(mesh)!;
    item.updateMatrices();
    this.extendReach(mesh);
    this.markMoved(this.opaque, item);
    this.markMoved(this.transparent, item);
    if (mesh.clippable && this.resources.clippingPlanes.length > 0) item.setDirty("transparency");
    this.dirty = true;
  };

  private readonly onChange = ({ property }: { property?: string }): void => {
    if (property === "layer" || property === "renderOrder") this.transparent.dirtySort();
    this.dirty = true;
  };
}
