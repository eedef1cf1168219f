/*
 * Keeps a set of the nodes under one root by listening to the tree events of the nodes in it. Both
 * walks update the set before they recurse and emit after, which gives the children-first order
 * and stops a second visit to the same node.
 */
import { EventEmitter } from "../core/event-emitter";
import type { SceneNode } from "./scene-node";

/**
 * Reports the nodes that enter ("add") and leave ("remove") the tree under its root, children before parents.
 * A move within the tree reports nothing.
 */
export class SceneGraphMonitor extends EventEmitter {
  private readonly watched = new Set<SceneNode>();
  private watchedRoot: SceneNode | null = null;

  /**
   * Nodes already under the root are announced in here, before the caller can listen; read them
   * through `has` and `size`.
   */
  constructor(root: SceneNode | null = null) {
    super();
    this.root = root;
  }

  get root(): SceneNode | null {
    return this.watchedRoot;
  }
  set root(root: SceneNode | null) {
    if (root === this.watchedRoot) return;
    const previous = this.watchedRoot;
    this.watchedRoot = root;
    if (previous) this.unwatch(previous);
    if (root) this.watch(root);
  }

  get size(): number {
    return this.watched.size;
  }

  has(node: SceneNode): boolean {
    return this.watched.has(node);
  }

  override destroy(): void {
    this.root = null;
    super.destroy();
  }

  private watch(node: SceneNode): void {
    if (this.watched.has(node)) return;
    node.on("parent", this.onParent);
    node.on("add", this.onAdd);
    this.watched.add(node);
    for (const child of node.children) this.watch(child);
    this.emit("add", node);
  }

  private unwatch(node: SceneNode): void {
    // A node under a watched parent stays. The walk down still works, because the parent has left
    // the set before its children are tried.
    if (!this.watched.has(node) || (node.parent && this.watched.has(node.parent))) return;
    node.off("parent", this.onParent);
    node.off("add", this.onAdd);
    this.watched.delete(node);
    for (const child of node.children) this.unwatch(child);
    this.emit("remove", node);
  }

  private readonly onAdd = ({ child }: { child: SceneNode }): void => this.watch(child);

  /**
   * On a move within the tree the new parent is already watched, so nothing happens.
   */
  private readonly onParent = ({ node, parent }: { node: SceneNode; parent?: SceneNode }): void => {
    if (!parent || !this.watched.has(parent)) this.unwatch(node);
  };
}
