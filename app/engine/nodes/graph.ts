import type { GraphMetadata } from "./graph-metadata";
import type { NodeDescription } from "./node-info";

/** Flags of one node by name, such as `shown` or `available`. */
export type StateValues = Record<string, boolean>;

export interface GraphNode {
  id: string;
  /** 0 for roots */
  depth: number;
  boolState: Record<string, boolean>;
  numState: Record<string, number>;
  label?: string;
  latinLabel?: string;
  description?: string;
  info?: NodeDescription;
  [field: string]: unknown;
}

/** A forest of anatomy objects; every table keeps its insertion order. */
export interface Graph {
  nodes: Map<string, GraphNode>;
  roots: Map<string, GraphNode>;
  /** node id → parent id */
  predecessors: Map<string, string>;
  /** node id → child ids; leaves have no entry */
  successors: Map<string, string[]>;
}

/** The few states that a saved chapter must name for all others to follow by inheritance. */
export type GraphSynchronization = Record<string, Record<string, unknown>>;

/** A tree of scene objects from which a graph is built. */
export interface ObjectTree {
  objectId: string;
  children?: Iterable<ObjectTree> | null;
}

export type GraphAccessors = Record<string, (objectId: string) => unknown>;

export function createGraph(): Graph {
  return { nodes: new Map(), roots: new Map(), predecessors: new Map(), successors: new Map() };
}

export function createGraphNode(id: string): GraphNode {
  return { id, depth: 0, boolState: {}, numState: {} };
}

export function defaultGraphAccessors(extra: readonly string[] = []): GraphAccessors {
  const yes = () => true;
  const no = () => false;
  const accessors: GraphAccessors = {
    available: yes,
    shown: no,
    selected: no,
    pickable: yes,
    renderable: no,
    expanded: no,
  };
  for (const name of extra) accessors[name] = no;
  return accessors;
}

export function addNode(graph: Graph, node: GraphNode): void {
  if (!graph.nodes.has(node.id)) graph.nodes.set(node.id, node);
}

export function addRoot(graph: Graph, node: GraphNode): void {
  addNode(graph, node);
  graph.roots.set(node.id, graph.nodes.get(node.id) ?? node);
}

export function getNode(graph: Graph, id: string): GraphNode | null {
  return graph.nodes.get(id) ?? null;
}

export function getParentId(graph: Graph, id: string): string | null {
  return graph.predecessors.get(id) ?? null;
}

export function getParentIds(graph: Graph, ids: Iterable<string>): string[] {
  const parents = new Set<string>();
  for (const id of ids) {
    const parent = graph.predecessors.get(id);
    if (parent !== undefined) parents.add(parent);
  }
  return [...parents];
}

export type AncestorOrder = "ascending" | "descending";

/** Nearest ancestor first, or root first with "descending". */
export function getAncestorIds(
  graph: Graph,
  id: string,
  includeSelf = false,
  order: AncestorOrder = "ascending",
): string[] {
  const ids = includeSelf ? [id] : [];
  for (let parent = graph.predecessors.get(id); parent !== undefined; parent = graph.predecessors.get(parent)) {
    ids.push(parent);
  }
  return order === "descending" ? ids.reverse() : ids;
}

export function getAncestorNodes(
  graph: Graph,
  id: string,
  includeSelf = false,
  order: AncestorOrder = "ascending",
): GraphNode[] {
  return existingNodes(graph, getAncestorIds(graph, id, includeSelf, order));
}

export function getChildIds(graph: Graph, id: string): string[] {
  return [...(graph.successors.get(id) ?? [])];
}

export function getChildNodes(graph: Graph, id: string): GraphNode[] {
  return existingNodes(graph, graph.successors.get(id) ?? []);
}

export function existingNodes(graph: Graph, ids: Iterable<string>): GraphNode[] {
  const nodes: GraphNode[] = [];
  for (const id of ids) {
    const node = graph.nodes.get(id);
    if (node) nodes.push(node);
  }
  return nodes;
}

export function countChildren(graph: Graph, id: string, deep = false, leavesOnly = false): number {
  let count = 0;
  for (const child of graph.successors.get(id) ?? []) {
    if (!leavesOnly || isLeaf(graph, child)) count++;
    if (deep) count += countChildren(graph, child, true, leavesOnly);
  }
  return count;
}

export function hasChildren(graph: Graph, id: string): boolean {
  return (graph.successors.get(id)?.length ?? 0) > 0;
}

/** A node with an empty successor list is no leaf, although it has no children. */
export function isLeaf(graph: Graph, id: string): boolean {
  return graph.nodes.has(id) && !graph.successors.has(id);
}

export function isRoot(graph: Graph, id: string): boolean {
  return graph.roots.has(id);
}

export function getRootIds(graph: Graph): string[] {
  return [...graph.roots.keys()];
}

/** Depth first, parents before their children, every node once. */
export function walkGraph(graph: Graph, visitor: (id: string) => void, startId?: string): void {
  const seen = new Set<string>();
  const visit = (id: string): void => {
    if (seen.has(id)) return;
    seen.add(id);
    visitor(id);
    graph.successors.get(id)?.forEach(visit);
  };
  if (startId === undefined) graph.roots.forEach((_, id) => visit(id));
  else visit(startId);
}

export function getDepthFirstRank(graph: Graph): Map<string, number> {
  const rank = new Map<string, number>();
  walkGraph(graph, (id) => rank.set(id, rank.size));
  return rank;
}

export function getNodeStateValues(
  graph: Graph,
  id: string,
  names: readonly string[],
): Record<string, boolean | number> {
  const node = graph.nodes.get(id);
  const values: Record<string, boolean | number> = {};
  if (!node) return values;
  for (const name of names) if (name in node.boolState) values[name] = node.boolState[name];
  for (const name of names) if (name in node.numState) values[name] = node.numState[name];
  return values;
}

export function buildGraph(objects: Iterable<ObjectTree>, accessors: GraphAccessors): Graph {
  const graph = createGraph();
  const readers = Object.entries(accessors);
  const add = (object: ObjectTree, parentId: string | null, depth: number): void => {
    const id = object.objectId;
    const node = createGraphNode(id);
    node.depth = depth;
    for (const [name, read] of readers) {
      const value = read(id);
      if (typeof value === "boolean") node.boolState[name] = value;
      else if (typeof value === "number") node.numState[name] = value;
      else node[name] = value;
    }
    graph.nodes.set(id, node);
    // A repeated object stands where it was listed last: with two places, walks would double at each level.
    const formerParentId = graph.predecessors.get(id);
    if (formerParentId !== undefined) {
      const formerSiblings = graph.successors.get(formerParentId)!;
      formerSiblings.splice(formerSiblings.indexOf(id), 1);
      graph.predecessors.delete(id);
    }
    graph.roots.delete(id);
    if (parentId === null) graph.roots.set(id, node);
    else {
      const siblings = graph.successors.get(parentId);
      if (siblings) siblings.push(id);
      else graph.successors.set(parentId, [id]);
      graph.predecessors.set(id, parentId);
    }
    for (const child of object.children ?? []) add(child, id, depth + 1);
  };
  for (const object of objects) add(object, null, 0);
  return graph;
}

/**
 * Keeps the objects whose flag, their own or inherited, is true. The kept descendants of a dropped object take
 * its place.
 */
export function filterObjectTree(
  objects: Iterable<ObjectTree>,
  flags: Readonly<Record<string, boolean>>,
  inherited?: boolean,
): ObjectTree[] {
  const kept: ObjectTree[] = [];
  for (const object of objects) {
    const value = Object.hasOwn(flags, object.objectId) ? flags[object.objectId] : inherited;
    const children = filterObjectTree(object.children ?? [], flags, value);
    if (value) kept.push({ objectId: object.objectId, children });
    else kept.push(...children);
  }
  return kept;
}

/**
 * A node's flag from a map that names only some nodes: the nearest value upwards counts, but a group stays true
 * as long as anything below it is. Without any value the flag is true.
 */
export function resolveInheritedFlag(
  id: string,
  flags: Readonly<Record<string, boolean>>,
  parentOf: (id: string) => string | null | undefined,
  childrenOf: (id: string) => Iterable<string>,
): boolean {
  const own = (of: string | null | undefined): boolean | undefined => {
    if (of === null || of === undefined) return undefined;
    return typeof flags[of] === "boolean" ? flags[of] : own(parentOf(of));
  };
  const anyBelow = (of: string): boolean => {
    for (const child of childrenOf(of)) if (flags[child] === true || anyBelow(child)) return true;
    return false;
  };
  return own(id) !== false || anyBelow(id);
}

export function fillMissingFlags(
  ids: Iterable<string>,
  first: Readonly<Record<string, boolean>> | null | undefined,
  second: Readonly<Record<string, boolean>> | null | undefined,
): Record<string, boolean> {
  const flags = { ...first, ...second };
  for (const id of ids) flags[id] ??= false;
  return flags;
}

/** The nodes whose `available` flag is as wanted; successor lists may still name nodes that were left out. */
export function getAvailableSubgraph(graph: Graph, wanted = true): Graph {
  const subgraph = createGraph();
  for (const [id, node] of graph.nodes) {
    if (node.boolState["available"] !== wanted) continue;
    subgraph.nodes.set(id, node);
    const parent = graph.predecessors.get(id);
    if (parent !== undefined) subgraph.predecessors.set(id, parent);
    const children = graph.successors.get(id);
    if (children) subgraph.successors.set(id, children);
  }
  for (const [id, node] of graph.roots) if (subgraph.nodes.has(id)) subgraph.roots.set(id, node);
  return subgraph;
}

export function filterAvailable<Node extends { available: boolean }>(
  nodes: Readonly<Record<string, Node>>,
): Record<string, Node> {
  const available: Record<string, Node> = {};
  for (const id in nodes) if (nodes[id].available) available[id] = nodes[id];
  return available;
}

/** Changes the nodes in place. The metadata's names are English: elsewhere an object is found by its id, whole or short. */
export function applyLatinLabels(graph: Graph, metadata: GraphMetadata | null | undefined): Graph {
  const titles = metadata?.titlesToLatin;
  if (!titles) return graph;
  for (const node of graph.nodes.values()) {
    const latin = titles.get(node.label ?? "") ?? titles.get(node.id) ?? titles.get(getShortId(node.id));
    if (latin) node.latinLabel = latin;
  }
  return graph;
}

/** "lib-heart_ID" → "heart_ID"; ids with no or more than one "-" give their first part. */
export function getShortId(id: string): string {
  const parts = id.split("-");
  return parts.length === 2 ? parts[1] : parts[0];
}

/** Makes an id fit for the attribute "data-id" of the anatomy tree's rows. */
export function sanitizeNodeId(id: string): string {
  return id.replaceAll("|:", "_");
}
