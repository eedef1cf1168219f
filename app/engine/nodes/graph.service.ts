/*
 * Reads, edits and serializes graphs that the caller passes in; the service holds no graph itself.
 * Nodes are found by id, and `predecessors`, `successors` and `roots` have to be kept in step with
 * them whenever nodes are removed. Flags flow upwards: leaf values act as votes, parents are
 * elected level by level from the deepest to the roots, and `synchronize` writes the outcome into
 * the graph. Calculating without writing is possible through `calculateGraphStateMap`.
 */
import { Injectable } from "@angular/core";
import type { ParentResults, RuleMap, VoterMap } from "./election";
import { electInPlace, getMaxParentDepth, getParentsAtDepth, pickStateKeys, pickStateKeysForAll } from "./election";
import type { Graph, GraphNode, StateValues } from "./graph";
import {
  existingNodes,
  getAncestorIds,
  getChildNodes,
  getNode,
  getParentId,
  getRootIds,
  isLeaf,
  walkGraph,
} from "./graph";

/**
 * `children` is present for a node with an entry in `successors`, and may be empty if the filter
 * drops them all. The open index takes the flags and numbers that were asked for.
 */
export interface SerializedNode {
  id: string;
  children?: SerializedNode[];
  [state: string]: unknown;
}

/** Operations that change a graph in place, unless they only read it. */
@Injectable({ providedIn: "root" })
export class GraphService {
  nodeExists(graph: Graph, id: string): boolean {
    return graph.nodes.has(id);
  }

  getNodes(graph: Graph, ids: Iterable<string>): GraphNode[] {
    return existingNodes(graph, ids);
  }

  getLeaves(graph: Graph): string[] {
    // Having an entry in `successors` makes a node a parent here, even if its list is empty.
    return [...graph.nodes.keys()].filter((id) => !graph.successors.has(id));
  }

  /** Depth first; the node itself comes last when it is asked for. */
  getDescendants(graph: Graph, id: string, includeSelf = false): string[] {
    const ids: string[] = [];
    walkGraph(graph, (found) => found !== id && ids.push(found), id);
    if (includeSelf) ids.push(id);
    return ids;
  }

  getLeafDescendants(graph: Graph, id: string): string[] {
    // A leaf stands for itself, so callers can mix groups and leaves freely.
    if (isLeaf(graph, id)) return [id];
    return this.getDescendants(graph, id).filter((found) => isLeaf(graph, found));
  }

  getAllLeafDescendants(graph: Graph, ids: Iterable<string>): string[] {
    // Groups may overlap, as "thorax" and "heart" do, so leaves are collected in a set. Sorting
    // makes the result independent of the order of the ids.
    const leaves = new Set<string>();
    for (const id of ids) for (const leaf of this.getLeafDescendants(graph, id)) leaves.add(leaf);
    return [...leaves].sort();
  }

  getInverseSelection(graph: Graph, ids: Iterable<string>): string[] {
    const selected = new Set(this.getAllLeafDescendants(graph, ids));
    return this.getLeaves(graph).filter((id) => !selected.has(id));
  }

  /**
   * Which leaves to show and hide so that nothing but these groups of them is left. What the chapter leaves out of a group
   * stays out, unless it leaves out all.
   */
  isolate(graph: Graph, groups: Iterable<readonly string[]>): Record<string, boolean> {
    // Each leaf starts as hidden, so the result also says what has to disappear.
    const shown = Object.fromEntries(this.getLeaves(graph).map((id) => [id, false]));
    for (const leaves of groups) {
      // If only "a" of the group "a", "b" is available, "b" stays hidden; if neither is, both are
      // shown. A later group never hides what an earlier one has shown.
      const offered = leaves.filter((id) => graph.nodes.get(id)?.boolState["available"]);
      for (const id of offered.length ? offered : leaves) shown[id] = true;
    }
    return shown;
  }

  getSiblings(graph: Graph, id: string, includeSelf = false): string[] {
    const parent = getParentId(graph, id);
    // A root has no parent, so the other roots count as its siblings.
    const siblings = parent === null ? getRootIds(graph) : (graph.successors.get(parent) ?? []);
    return siblings.filter((sibling) => includeSelf || sibling !== id);
  }

  getAllSiblingsFromList(graph: Graph, ids: Iterable<string>, includeSelf = false): string[] {
    const siblings = new Set<string>();
    // Without `includeSelf` a given id can still turn up as the sibling of another: "left" and
    // "right" together yield both.
    for (const id of ids) for (const sibling of this.getSiblings(graph, id, includeSelf)) siblings.add(sibling);
    return [...siblings];
  }

  serializeNode(
    graph: Graph,
    node: GraphNode,
    stateKeys: Readonly<Record<string, unknown>> = {},
    filter: (node: GraphNode) => boolean = () => true,
  ): SerializedNode {
    const record: SerializedNode = { id: node.id };
    // Only the names in `stateKeys` matter, not their values. A number replaces a flag of the same
    // name, since it is spread last.
    for (const [name, value] of Object.entries({ ...node.boolState, ...node.numState })) {
      if (Object.hasOwn(stateKeys, name)) record[name] = value;
    }
    if (graph.successors.has(node.id)) {
      // A child that fails the filter takes its whole subtree with it. The node the call starts
      // from isn't tested.
      record.children = getChildNodes(graph, node.id)
        .filter(filter)
        .map((child) => this.serializeNode(graph, child, stateKeys, filter));
    }
    return record;
  }

  /** The topmost of the given nodes: whatever lies below another one of them is left out. */
  filterGraphAccessors(graph: Graph, ids: Iterable<string>): string[] {
    const kept = new Set<string>();
    // Sorting by depth puts an ancestor into `kept` before anything below it is tested. Of "left",
    // "skin" and "thorax", the last two have depth 1 and are kept; "left" at depth 3 then finds
    // "thorax" and is dropped.
    for (const { id } of existingNodes(graph, ids).sort((a, b) => a.depth - b.depth)) {
      if (!getAncestorIds(graph, id, true).some((ancestor) => kept.has(ancestor))) kept.add(id);
    }
    return [...kept];
  }

  setState(graph: Graph, id: string, values: Readonly<Record<string, unknown>>): Record<string, boolean | number> {
    const node = getNode(graph, id);
    // Collects only what really changed. The type of a value decides whether it goes to the flags
    // or the numbers; values of other types are ignored.
    const written: Record<string, boolean | number> = {};
    if (!node) return written;
    for (const name in values) {
      const value = values[name];
      if (typeof value === "boolean" && node.boolState[name] !== value) written[name] = node.boolState[name] = value;
      if (typeof value === "number" && node.numState[name] !== value) written[name] = node.numState[name] = value;
    }
    return written;
  }

  /** Writes the given flags and lets every ancestor's flags follow from its children's. */
  synchronize(graph: Graph, rules: RuleMap, leafStates?: ReadonlyMap<string, StateValues>): VoterMap {
    const record = this.calculateGraphStateMap(graph, rules, leafStates);
    for (const [id, values] of record) this.setState(graph, id, values);
    return record;
  }

  calculateGraphStateMap(
    graph: Graph,
    rules: RuleMap,
    leafStates?: ReadonlyMap<string, StateValues>,
    force = !leafStates,
  ): VoterMap {
    const names = Object.keys(rules);
    const voters = leafStates ? pickStateKeysForAll(leafStates, names) : this.leafVoters(graph, names);
    const record: VoterMap = new Map();
    // Copies, so that later writes to a voter's values don't reach the record.
    for (const [id, values] of voters) record.set(id, { ...values });
    // Deepest parents first, because a parent's result is itself a vote one level higher.
    for (let depth = getMaxParentDepth(voters.keys(), graph); depth >= 0; depth--) {
      const parents = getParentsAtDepth(graph, voters.keys(), depth);
      const results = this.getElectionResults(graph, voters, parents, rules);
      this.updateGraphStateRecord(graph, record, results, names, force);
    }
    return record;
  }

  getElectionResults(graph: Graph, voters: VoterMap, parentIds: readonly string[], rules: RuleMap): ParentResults[] {
    return electInPlace(graph, voters, parentIds, rules);
  }

  /** Enters each parent's elected values: all of them with `force`, else only those that differ from the graph's. */
  updateGraphStateRecord(
    graph: Graph,
    record: VoterMap,
    results: readonly ParentResults[],
    names: readonly string[],
    force = true,
  ): void {
    for (const parentResults of results) {
      const values: StateValues = {};
      let parentId: string | undefined;
      for (const name of names) {
        const { id, result } = parentResults[name];
        // The parent's id is noted only along with a value that is entered, so a parent whose
        // flags all stay the same gets no entry.
        if (!force && graph.nodes.get(id)?.boolState[name] === result) continue;
        values[name] = result;
        parentId = id;
      }
      if (parentId !== undefined) record.set(parentId, values);
    }
  }

  resetDepth(graph: Graph): void {
    // Relies on parents being visited before their children, as each depth is the parent's plus
    // one. A node without a parent gets 0.
    walkGraph(graph, (id) => {
      const node = graph.nodes.get(id);
      const parent = graph.predecessors.get(id);
      if (node) node.depth = parent === undefined ? 0 : (graph.nodes.get(parent)?.depth ?? -1) + 1;
    });
  }

  deleteNode(graph: Graph, id: string, recursive = true): void {
    if (!graph.nodes.has(id)) return;
    // Fetched before the entry is deleted, as the recursion needs it afterwards.
    const children = graph.successors.get(id) ?? [];
    const siblings = graph.successors.get(graph.predecessors.get(id) ?? "");
    const index = siblings?.indexOf(id) ?? -1;
    if (index >= 0) siblings?.splice(index, 1);
    graph.nodes.delete(id);
    graph.predecessors.delete(id);
    graph.successors.delete(id);
    graph.roots.delete(id);
    // Without `recursive` the children stay, and their `predecessors` entries go on naming the
    // deleted node.
    if (recursive) for (const child of [...children]) this.deleteNode(graph, child);
  }

  resetAsLeaf(graph: Graph, id: string): string[] {
    if (!graph.nodes.has(id) || isLeaf(graph, id)) return [];
    // Collected before anything is deleted, since the walk depends on `successors`.
    const removed = this.getDescendants(graph, id);
    for (const descendant of removed) {
      graph.nodes.delete(descendant);
      graph.predecessors.delete(descendant);
      graph.successors.delete(descendant);
    }
    // Removes the entry itself and not just its contents, as an empty list would still make the
    // node a parent for `getLeaves`.
    graph.successors.delete(id);
    return removed;
  }

  /**
   * The votes when the caller gives none: each leaf's present flags, limited to the names that
   * have a rule.
   */
  private leafVoters(graph: Graph, names: readonly string[]): VoterMap {
    const voters: VoterMap = new Map();
    for (const id of this.getLeaves(graph)) voters.set(id, pickStateKeys(names, graph.nodes.get(id)?.boolState ?? {}));
    return voters;
  }
}
