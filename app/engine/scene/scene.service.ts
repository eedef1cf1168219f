import { inject, Injectable } from "@angular/core";
import type { ReadonlyMat4, ReadonlyVec3 } from "gl-matrix";
import { BehaviorSubject } from "rxjs";
import type {
  AABB,
  KestrovaneAnatomyObject,
  KestrovaneAnatomySceneGraph,
  KestrovaneChapter,
  SceneNode,
  TransformRecord,
} from "@engine";
import { type BoundaryBox, boundaryToBox, type Vector3, vectorMidpoint } from "../camera/boundary";
import type { BoundaryModel } from "../camera/camera.records";
import { SynchronizeRule } from "../nodes/election";
import { type ClippingPlane, engineLibrary } from "../engine-library";
import { EngineService } from "../engine.service";
import {
  applyLatinLabels,
  buildGraph,
  defaultGraphAccessors,
  filterObjectTree,
  getAvailableSubgraph,
  getNode,
  type Graph,
  type GraphNode,
  type ObjectTree,
  resolveInheritedFlag,
} from "../nodes/graph";
import type { GraphMetadata } from "../nodes/graph-metadata";
import { GraphService } from "../nodes/graph.service";
import { MODEL_SCALE } from "../units";

type Flags = Readonly<Record<string, boolean>>;
type ObjectMap = ReadonlyMap<string, KestrovaneAnatomyObject>;

/** From a mesh into the model's units. Written out, since the first screen would load the whole matrix library for it. */
function toModelPoint([x, y, z]: ReadonlyVec3, m: ReadonlyMat4): Vector3 {
  return [
    (m[0] * x + m[4] * y + m[8] * z + m[12]) * MODEL_SCALE,
    (m[1] * x + m[5] * y + m[9] * z + m[13]) * MODEL_SCALE,
    (m[2] * x + m[6] * y + m[10] * z + m[14]) * MODEL_SCALE,
  ];
}

/** A prebuilt index of the fuzzy search over the names of a graph's nodes, in node order. */
export type TreeSearchIndex = import("fuse.js").FuseIndex<GraphNode>;

export interface ViewGraphOptions {
  availableObjects?: Flags | null;
  showObjects?: Flags | null;
  /** keep the "-root" objects that wrap a model */
  includeRoot?: boolean;
  viewGraphMetadata?: GraphMetadata | null;
}

/** How deep an object lies within the scene. */
export interface LayerValue {
  nodeId: string;
  value: number;
}

const sceneGraphRules = {
  shown: SynchronizeRule.TrueWins,
  renderable: SynchronizeRule.FalseWins,
  pickable: SynchronizeRule.TrueWins,
};

const noObjects: ObjectMap = new Map();

/** The application's window onto the anatomy that the engine shows; lengths in model units. */
@Injectable({ providedIn: "root" })
export class SceneService {
  private readonly engineService = inject(EngineService);
  private readonly graphService = inject(GraphService);

  readonly sceneGraphSearchIndex = new BehaviorSubject<TreeSearchIndex | undefined>(undefined);
  readonly chapterGraphSearchIndex = new BehaviorSubject<TreeSearchIndex | undefined>(undefined);

  private scratchBox?: AABB;
  private latestIndex = 0;

  getAnatomySceneGraph(): KestrovaneAnatomySceneGraph | undefined {
    return this.engineService.engine?.story?.anatomySceneGraph;
  }

  getObjects(): ObjectMap {
    return this.getAnatomySceneGraph()?.anatomyObjects ?? noObjects;
  }

  getObjectById(id: string): KestrovaneAnatomyObject | undefined {
    return this.getObjects().get(id);
  }

  getObjectsById(ids: Iterable<string>): Map<string, KestrovaneAnatomyObject> {
    const objects = new Map<string, KestrovaneAnatomyObject>();
    for (const id of ids) {
      const object = this.getObjectById(id);
      if (object) objects.set(id, object);
    }
    return objects;
  }

  isObjectLoaded(id: string): boolean {
    return this.getObjectById(id)?.loaded === true;
  }

  getRootObjects(): readonly KestrovaneAnatomyObject[] {
    return this.getAnatomySceneGraph()?.anatomyRoots ?? [];
  }

  isLeaf(object: KestrovaneAnatomyObject): boolean {
    return object.children.length === 0;
  }

  getLeavesByObject(object: KestrovaneAnatomyObject): KestrovaneAnatomyObject[] {
    return this.isLeaf(object) ? [object] : object.children.flatMap((child) => this.getLeavesByObject(child));
  }

  /** The leaves below an object, or all of the story's. */
  getLeaves(id?: string): KestrovaneAnatomyObject[] {
    if (id === undefined) return this.getRootObjects().flatMap((root) => this.getLeavesByObject(root));
    const object = this.getObjectById(id);
    return object ? this.getLeavesByObject(object) : [];
  }

  getLeafIds(id?: string): string[] {
    return this.getLeaves(id).map((object) => object.objectId);
  }

  /** A test whether any leaf below an object passes; it looks at each object once, however often it is asked. */
  makeLeafTest(passes: (leafId: string) => boolean | undefined): (id: string) => boolean {
    const groups = new Map<KestrovaneAnatomyObject, boolean>();
    const test = (object: KestrovaneAnatomyObject): boolean => {
      if (this.isLeaf(object)) return passes(object.objectId) === true;
      let result = groups.get(object);
      if (result === undefined) groups.set(object, (result = object.children.some(test)));
      return result;
    };
    return (id) => {
      const object = this.getObjectById(id);
      return !!object && test(object);
    };
  }

  getEnabledLeafIds(): string[] {
    return this.getLeaves()
      .filter((object) => object.shown)
      .map((object) => object.objectId);
  }

  /** True as soon as the object has its meshes, false when it ends without them. */
  getObjectLoaded(object: KestrovaneAnatomyObject): Promise<boolean> {
    if (object.loaded) return Promise.resolve(true);
    return new Promise((resolve) => {
      const end = (loaded: boolean): void => {
        object.off("load", check);
        object.off("loadtransform", check);
        object.off("destroy", fail);
        resolve(loaded);
      };
      // A group has no meshes of its own: it is ready with its transform.
      const check = (): void => void (object.loaded && end(true));
      const fail = (): void => end(false);
      object.on("load", check);
      object.on("loadtransform", check);
      object.on("destroy", fail);
    });
  }

  getObjectsLoaded(objects: readonly KestrovaneAnatomyObject[]): Promise<boolean[]> {
    return Promise.all(objects.map((object) => this.getObjectLoaded(object)));
  }

  getChapterIndex(id: string): number | undefined {
    return this.engineService.engine?.story?.chapters.findIndex((chapter) => chapter.id === id);
  }

  getChapter(index?: number): KestrovaneChapter | undefined {
    const story = this.engineService.engine?.story;
    return index === undefined ? story?.activeChapter : story?.chapters[index];
  }

  setShownObjects({ replace = false, showObjects }: { replace?: boolean; showObjects: Flags }): void {
    this.setObjectsShown(this.getRootObjects(), (id) => showObjects[id] ?? (replace ? false : undefined));
  }

  setNodesVisible(map: Flags, replace = false): void {
    this.setShownObjects({ replace, showObjects: map });
  }

  /** Sets `shown` on the objects and their descendants; where `isShown` returns undefined it stays. */
  setObjectsShown(
    objects: Iterable<KestrovaneAnatomyObject>,
    isShown: (objectId: string) => boolean | undefined,
  ): void {
    for (const object of objects) {
      const shown = isShown(object.objectId);
      if (typeof shown === "boolean" && object.shown !== shown) object.shown = shown;
      this.setObjectsShown(object.children, isShown);
    }
  }

  /** Writes to leaves; with parents before their children in the map, a leaf's own entry wins. */
  setNodesProperty<Name extends "shown" | "selected" | "pickable" | "layer" | "variant">(
    map: Readonly<Record<string, KestrovaneAnatomyObject[Name]>>,
    property: Name,
  ): void {
    for (const id in map) {
      const object = this.getObjectById(id);
      if (!object) continue;
      if (this.isLeaf(object)) object[property] = map[id];
      else for (const leaf of this.getLeavesByObject(object)) leaf[property] = map[id];
    }
  }

  setObjectLayer(objects: ObjectMap, id: string, layer: number): void {
    const object = objects.get(id);
    if (object) object.layer = layer;
  }

  setObjectVariant(objects: ObjectMap, id: string, variant: number): void {
    const object = objects.get(id);
    if (object) object.variant = variant;
  }

  transformObject(id: string, transform: TransformRecord): void {
    const node = this.getObjectById(id)?.sceneNode;
    if (node) engineLibrary().applyTransform(node, transform);
    else console.error(`Scene node not found: '${id}'`);
  }

  getSceneNodeBounds(nodes: Iterable<SceneNode>, box: AABB): AABB {
    const { MeshNode, traverseSceneNodes } = engineLibrary();
    box.clear();
    for (const node of nodes) {
      traverseSceneNodes(node, (found) => {
        if (found instanceof MeshNode) box.expand(found.worldBounds);
      });
    }
    return box;
  }

  getSceneNodeBoundaryModel(nodes: Iterable<SceneNode>, box: AABB): BoundaryModel {
    const { min, max } = this.getSceneNodeBounds(nodes, box);
    const [xmin, ymin, zmin] = [min[0] * MODEL_SCALE, min[1] * MODEL_SCALE, min[2] * MODEL_SCALE];
    const [xmax, ymax, zmax] = [max[0] * MODEL_SCALE, max[1] * MODEL_SCALE, max[2] * MODEL_SCALE];
    return { xmin, ymin, zmin, xmax, ymax, zmax };
  }

  getSceneBoundary(): BoundaryModel {
    const root = this.engineService.engine?.rootNode;
    return this.getSceneNodeBoundaryModel(root ? [root] : [], this.box);
  }

  getObjectBoundary(objects: Iterable<KestrovaneAnatomyObject>): BoundaryModel {
    return this.getSceneNodeBoundaryModel(
      Array.from(objects, (object) => object.sceneNode),
      this.box,
    );
  }

  getObjectBoundaryByIds(ids: Iterable<string>): BoundaryModel {
    return this.getObjectBoundary(this.getObjectsById(ids).values());
  }

  getObjectBoundaryCenter(id: string): Vector3 {
    const { min, max }: BoundaryBox = boundaryToBox(this.getObjectBoundaryByIds([id]));
    return vectorMidpoint(min, max);
  }

  /** The objects by their present layer, each with its distance from the scene's nearest side. */
  getObjectLayerValues(ids: Iterable<string>): Map<number, LayerValue[]> {
    const scene = this.getSceneBoundary();
    const layers = new Map<number, LayerValue[]>();
    for (const [nodeId, object] of this.getObjectsById(ids)) {
      const entry = { nodeId, value: getInset(this.getObjectBoundary([object]), scene) };
      const layer = layers.get(object.layer);
      if (layer) layer.push(entry);
      else layers.set(object.layer, [entry]);
    }
    return layers;
  }

  /** A point on one triangle; `primitiveIndex` is the position of the triangle's first index. */
  getWorldPosition(
    id: string,
    primitiveIndex: number,
    barycentric: readonly number[],
    renderableIndex = 0,
  ): Vector3 | undefined {
    const mesh = this.getObjectById(id)?.renderables[renderableIndex]?.meshNode;
    if (!mesh) return undefined;
    const { cartesianCoord, getTrianglePositions, vec3Pool } = engineLibrary();
    const [a, b, c] = [vec3Pool.get(), vec3Pool.get(), vec3Pool.get()];
    getTrianglePositions(mesh, primitiveIndex, a, b, c);
    mesh.updateWorldMatrix();
    const position = toModelPoint(cartesianCoord(a, barycentric as Vector3, a, b, c), mesh.worldMatrix);
    for (const vector of [a, b, c]) vec3Pool.release(vector);
    return position;
  }

  /**
   * Whether nothing of the object is left beyond the clipping planes. The planes are those of the renderer, in
   * world space. An object without loaded meshes has nothing to judge by and counts as kept.
   */
  isObjectCulledByClip(
    object: KestrovaneAnatomyObject,
    clippingPlanes: readonly Pick<ClippingPlane, "plane">[],
  ): boolean {
    const meshes = object.renderables.flatMap(({ meshNode }) => (meshNode ? [meshNode] : []));
    if (clippingPlanes.length === 0 || meshes.length === 0) return false;
    const planes = clippingPlanes.map(({ plane }) => plane);
    const { boxIntersectsPlaneBounds } = engineLibrary();
    return meshes.every((mesh) => !boxIntersectsPlaneBounds(planes, mesh.worldBounds));
  }

  /** The graph of object trees, in which groups take their flags from what they hold. */
  getSceneGraph(objects: Iterable<ObjectTree>): Graph {
    const all = this.getObjects();
    const graph = buildGraph(objects, {
      ...defaultGraphAccessors(),
      shown: (id) => all.get(id)?.shown === true,
      pickable: (id) => all.get(id)?.pickable === true,
      label: (id) => all.get(id)?.displayName ?? "",
      layer: (id) => all.get(id)?.layer ?? 0,
    });
    this.graphService.synchronize(graph, sceneGraphRules);
    return graph;
  }

  /** What the anatomy tree shows of a chapter. */
  createViewGraph({ availableObjects, showObjects, includeRoot, viewGraphMetadata }: ViewGraphOptions): Graph {
    let objects: readonly ObjectTree[] = this.getRootObjects();
    if (showObjects) objects = filterObjectTree(objects, showObjects);
    if (!includeRoot) objects = filterObjectTree(objects, unwrapRoots(objects));
    const graph = this.getSceneGraph(objects);
    this.graphService.resetDepth(graph);
    if (availableObjects && Object.keys(availableObjects).length > 0) {
      this.computeObjectAvailable(graph, availableObjects);
    }
    if (viewGraphMetadata?.titlesToLatin.size) this.computeNodesMetadata(graph, viewGraphMetadata);
    return graph;
  }

  /** Follows the scene's own links, so that a wrapper left out of the graph still passes its value down. */
  computeObjectAvailable(graph: Graph, availableObjects: Flags): void {
    const parentOf = (id: string) => this.getObjectById(id)?.parent?.objectId;
    // Of objects with one id only the last counts: with the others, the walk would double at each level.
    const isInUse = (object: KestrovaneAnatomyObject) => this.getObjectById(object.objectId) === object;
    const childrenOf = (id: string) =>
      (this.getObjectById(id)?.children ?? []).filter(isInUse).map((child) => child.objectId);
    for (const node of graph.nodes.values()) {
      node.boolState["available"] = resolveInheritedFlag(node.id, availableObjects, parentOf, childrenOf);
    }
  }

  computeNodesMetadata(graph: Graph, metadata: GraphMetadata): Graph {
    return applyLatinLabels(graph, metadata);
  }

  getViewNode(graph: Graph, id: string): GraphNode | null {
    return getNode(graph, id);
  }

  async setViewGraphSearchIndex(graph: Graph, chapterGraph = getAvailableSubgraph(graph)): Promise<void> {
    const call = ++this.latestIndex;
    const { default: Fuse } = await import("fuse.js");
    if (call !== this.latestIndex) return;
    const createIndex = ({ nodes }: Graph) => Fuse.createIndex<GraphNode>(["label", "latinLabel"], [...nodes.values()]);
    this.sceneGraphSearchIndex.next(createIndex(graph));
    this.chapterGraphSearchIndex.next(createIndex(chapterGraph));
  }

  private get box(): AABB {
    return (this.scratchBox ??= new (engineLibrary().AABB)());
  }
}

/** Distance to the nearest side of the scene; vertical ones count double. */
function getInset(object: BoundaryModel, scene: BoundaryModel): number {
  const dx = Math.min(object.xmin - scene.xmin, scene.xmax - object.xmax);
  const dy = Math.min(object.ymin - scene.ymin, scene.ymax - object.ymax);
  const dz = Math.min(object.zmin - scene.zmin, scene.zmax - object.zmax);
  return Math.min(dx, 2 * dy, dz);
}

/** Flags that put the children of "-root" wrappers in their place. A wrapper without children stays. */
function unwrapRoots(objects: readonly ObjectTree[]): Record<string, boolean> {
  const flags: Record<string, boolean> = {};
  for (const object of objects) {
    const children = [...(object.children ?? [])];
    const isWrapper = object.objectId.includes("-root") && children.length > 0;
    flags[object.objectId] = !isWrapper;
    if (isWrapper) for (const child of children) flags[child.objectId] = true;
  }
  return flags;
}
