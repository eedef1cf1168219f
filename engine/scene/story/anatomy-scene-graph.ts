/*
 * Turns a story's nested definitions into live objects, depth first, and hangs their nodes into
 * one tree under `sceneNode`. While building, each object is indexed by id for lookups and by
 * scene node, so that a mesh can be traced back to its owner. Where two objects share an id, only
 * the node index still holds both, so draw numbers and teardown go by it.
 */
import { KestrovaneMeshNode } from "../kestrovane-mesh-node";
import { SceneNode } from "../scene-node";
import { KestrovaneAnatomyObject } from "./anatomy-object";
import type { AnatomyObjectOptions } from "./renderable";
import type { AnatomyObjectDefinition, StoryDocument } from "./story-document";

export interface AnatomySceneGraphOptions extends AnatomyObjectOptions {
  name?: string;
}

/** The anatomy objects of a story. */
export class KestrovaneAnatomySceneGraph {
  readonly name: string;
  readonly sceneNode: SceneNode;
  readonly anatomyRoots: KestrovaneAnatomyObject[] = [];
  readonly anatomyObjects = new Map<string, KestrovaneAnatomyObject>();
  private readonly objectsByNode = new Map<SceneNode, KestrovaneAnatomyObject>();

  constructor({ sceneGraph = [] }: StoryDocument, options: AnatomySceneGraphOptions) {
    this.name = options.name ?? "";
    this.sceneNode = new SceneNode({ name: this.name || "Anatomy Scene Graph" });
    const open = new Set<AnatomyObjectDefinition>();
    for (const root of sceneGraph) this.build(root, undefined, options, open);
  }

  /** The object that a mesh or an object's own node belongs to. */
  findAnatomyObject(node: SceneNode): KestrovaneAnatomyObject | undefined {
    // A mesh has no entry of its own, so the lookup goes one step up; a mesh without a parent
    // gives undefined.
    const owner = node instanceof KestrovaneMeshNode ? node.parent : node;
    return owner && this.objectsByNode.get(owner);
  }

  destroy(): void {
    this.sceneNode.destroy();
    for (const object of this.objectsByNode.values()) object.destroy();
    this.anatomyObjects.clear();
    this.objectsByNode.clear();
    this.anatomyRoots.length = 0;
  }

  private build(
    definition: AnatomyObjectDefinition,
    parent: KestrovaneAnatomyObject | undefined,
    options: AnatomyObjectOptions,
    open: Set<AnatomyObjectDefinition>,
  ): void {
    if (open.has(definition)) {
      console.error(
        `Anatomy object '${definition.objectId}' contains itself; its copy below '${parent?.objectId}' is left out.`,
      );
      return;
    }
    if (this.anatomyObjects.has(definition.objectId)) {
      console.error(`Two anatomy objects have the id '${definition.objectId}'; the later one is used.`);
    }
    const object = new KestrovaneAnatomyObject(definition, options);
    // Numbers follow the order of building, parents before their children: the third object built
    // gets 2, even if it takes over an earlier id.
    object.renderOrder = this.objectsByNode.size;
    object.parent = parent;
    this.anatomyObjects.set(object.objectId, object);
    this.objectsByNode.set(object.sceneNode, object);
    (parent?.sceneNode ?? this.sceneNode).add(object.sceneNode);
    (parent?.children ?? this.anatomyRoots).push(object);
    if (definition.layer === undefined && parent) object.layer = parent.layer;

    open.add(definition);
    for (const child of definition.objects ?? []) this.build(child, object, options, open);
    // `open` holds just the path from the root to here, so a definition may stand in two branches.
    open.delete(definition);
  }
}
