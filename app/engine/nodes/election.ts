/*
 * Derives the flags of parent nodes from those of their children, one level of the graph at a
 * time. The voters map carries the values upwards: an election takes the children out and puts the
 * elected parent in, so that the same step can run again one level higher. The depth helpers find
 * the starting level and the parents to elect there, and the rules decide how votes become a flag.
 */
import type { Graph, StateValues } from "./graph";
import { getNodeStateValues } from "./graph";

/** How a parent's flag follows from its children's. */
export enum SynchronizeRule {
  MajorityWins = "majorityWins",
  TrueWins = "trueWins",
  FalseWins = "falseWins",
}

/** The flags to elect, each with its rule. */
export type RuleMap = Record<string, SynchronizeRule>;

/** Node id → values; a voter leaves the map when its parent has been elected. */
export type VoterMap = Map<string, StateValues>;

export interface Votes {
  votesFor: string[];
  votesAgainst: string[];
}

export interface ElectionResult {
  /** the elected parent */
  id: string;
  result: boolean;
  /** children whose vote the result contradicts */
  dissenters: string[];
  voters: string[];
}

/** One parent's results by flag name. */
export type ParentResults = Record<string, ElectionResult>;

/**
 * Without any votes TrueWins and MajorityWins give false, but FalseWins gives true.
 */
export const electionRules: Record<SynchronizeRule, (votes: Votes) => Pick<ElectionResult, "result" | "dissenters">> = {
  [SynchronizeRule.TrueWins]: ({ votesFor, votesAgainst }) => ({
    result: votesFor.length > 0,
    dissenters: votesAgainst,
  }),
  [SynchronizeRule.FalseWins]: ({ votesFor, votesAgainst }) => ({
    result: votesAgainst.length === 0,
    dissenters: votesFor,
  }),
  [SynchronizeRule.MajorityWins]: ({ votesFor, votesAgainst }) => {
    // A tie counts as false: with 2 votes for and 2 against the result is false, and the 2 in
    // favour dissent.
    const result = votesFor.length > votesAgainst.length;
    return { result, dissenters: result ? votesAgainst : votesFor };
  },
};

export function pickStateKeys(names: readonly string[], values: Readonly<Record<string, unknown>>): StateValues {
  const picked: StateValues = {};
  // A flag that is missing from the values counts as false.
  for (const name of names) picked[name] = Boolean(values[name]);
  return picked;
}

export function pickStateKeysForAll(
  map: ReadonlyMap<string, Readonly<Record<string, unknown>>>,
  names: readonly string[],
): VoterMap {
  const picked: VoterMap = new Map();
  for (const [id, values] of map) picked.set(id, pickStateKeys(names, values));
  return picked;
}

/** The level at which the first election runs: one above the deepest of the ids. */
export function getMaxParentDepth(ids: Iterable<string>, graph: Graph): number {
  let depth = 0;
  // An id that the graph doesn't know counts as depth 0. With the deepest id at depth 4 the result
  // is 3; without ids it is -1.
  for (const id of ids) depth = Math.max(depth, graph.nodes.get(id)?.depth ?? 0);
  return depth - 1;
}

export function getParentsAtDepth(graph: Graph, ids: Iterable<string>, depth: number): string[] {
  // A set, because several of the ids can share a parent, which must be elected once. Ids whose
  // parent lies at another level are passed over here.
  const parents = new Set<string>();
  for (const id of ids) {
    const parent = graph.predecessors.get(id);
    if (parent !== undefined && graph.nodes.get(parent)?.depth === depth) parents.add(parent);
  }
  return [...parents];
}

export function electParent(id: string, votes: Readonly<Record<string, Votes>>, rules: RuleMap): ParentResults {
  const results: ParentResults = {};
  for (const name in votes) {
    const { votesFor, votesAgainst } = votes[name];
    // A flag without a rule is decided by majority.
    const elect = electionRules[rules[name] ?? SynchronizeRule.MajorityWins];
    results[name] = { id, ...elect(votes[name]), voters: [...votesFor, ...votesAgainst] };
  }
  return results;
}

/** Elects the given parents; `voters` changes: the parents take their children's place. */
export function electInPlace(
  graph: Graph,
  voters: VoterMap,
  parentIds: readonly string[],
  rules: RuleMap,
): ParentResults[] {
  const names = Object.keys(rules);
  return parentIds.map((parentId) => {
    const votes: Record<string, Votes> = {};
    for (const name of names) votes[name] = { votesFor: [], votesAgainst: [] };
    for (const child of graph.successors.get(parentId) ?? []) {
      // A child that isn't among the voters votes with its values from the graph, so siblings
      // missing from the map count too.
      const ballot = voters.get(child) ?? pickStateKeys(names, getNodeStateValues(graph, child, names));
      voters.delete(child);
      for (const name of names) (ballot[name] ? votes[name].votesFor : votes[name].votesAgainst).push(child);
    }
    const results = electParent(parentId, votes, rules);
    const elected: StateValues = {};
    for (const name of names) elected[name] = results[name].result;
    // From here on the parent votes with its new values. Where one call gets both a parent and its
    // own parent, the deeper one must therefore come first.
    voters.set(parentId, elected);
    return results;
  });
}

export function electLevel(
  graph: Graph,
  voters: ReadonlyMap<string, StateValues>,
  parentIds: readonly string[],
  rules: RuleMap,
): { results: ParentResults[]; remainingVoters: VoterMap } {
  // A shallow copy is enough to keep the caller's map as it was, since the election replaces
  // entries and doesn't change the values inside them.
  const remainingVoters = new Map(voters);
  return { results: electInPlace(graph, remainingVoters, parentIds, rules), remainingVoters };
}
