/*
 * Runs the search, sorting and match graph functions against one small tree of six structures. The
 * graph is built once, gets its labels afterwards, and is shared by the tests, which look nodes up
 * by id and compare lists of ids. The sorting test leaves its "shown" flags on the shared nodes;
 * the searches and the match graph do not read them.
 */
import { buildGraph, defaultGraphAccessors, type GraphNode, type ObjectTree } from "@app/engine/nodes/graph";
import Fuse from "fuse.js";
import { describe, expect, it } from "vitest";
import {
  buildMatchGraph,
  searchAndSortNodes,
  searchNodes,
  sortNodes,
  sortNodesByRank,
  treeSearchKeys,
} from "./tree-search";

const tree = (objectId: string, ...children: ObjectTree[]): ObjectTree => ({ objectId, children });
/**
 * The Latin name may be missing, as for "body", whose `latinLabel` then becomes undefined.
 */
const names: Record<string, [label: string, latin?: string]> = {
  body: ["Body"],
  heart: ["Heart", "Cor"],
  valve: ["Mitral valve", "Valva mitralis"],
  aorta: ["Aorta", "Vaisseau du cœur"],
  liver: ["Hígado", "כבד"],
  lobe: ["Lobe of the long name that ends in Spiegel", "אונת הכבד"],
};
const graph = buildGraph(
  [tree("body", tree("heart", tree("valve"), tree("aorta")), tree("liver", tree("lobe")))],
  defaultGraphAccessors(),
);
for (const node of graph.nodes.values()) [node.label, node.latinLabel] = names[node.id];
const ids = (nodes: Iterable<GraphNode>) => Array.from(nodes, ({ id }) => id);
const node = (id: string) => graph.nodes.get(id)!;

// An empty query keeps the whole graph, while "?" is a query without a word and finds nothing.
// "loss of heart" loses its "of"; no name has both remaining words, so the whole word "heart"
// decides. "hexr" has only four letters, too few for the looser second fuzzy search.
describe("tree search", () => {
  it.each([
    ["", "all", ["body", "heart", "valve", "aorta", "liver", "lobe"]],
    ["", "leafOnly", ["valve", "aorta", "lobe"]],
    ["", "groupOnly", ["body", "heart", "liver"]],
    ["higado", "all", ["liver"]],
    ["cor", "all", ["heart"]],
    ["coeur", "all", ["aorta"]],
    ["spigel", "all", ["lobe"]],
    ["he", "all", ["heart"]],
    ["mitralis-valv", "all", ["valve"]],
    ["הכבד", "all", ["liver", "lobe"]],
    ["valves", "all", ["valve"]],
    ["cors", "all", ["heart"]],
    ["mytralys", "all", ["valve"]],
    ["hexr", "all", []],
    ["the heart", "all", ["heart"]],
    ["v heart", "all", ["heart"]],
    ["my higada", "all", ["liver"]],
    ["loss of heart", "all", ["heart"]],
    ["loss of hair", "all", []],
    ["?", "all", []],
    ["heart", "leafOnly", []],
  ] as const)("finds for %o among %s: %j", (query, treeFilter, found) => {
    const nodes = [...graph.nodes.values()];
    // The index has to come from this same array, because fuzzy results are mapped back to nodes
    // by their position. Results must not depend on whether an index is passed.
    const index = Fuse.createIndex(treeSearchKeys, nodes);
    expect(ids(searchNodes(graph, nodes, { query, treeFilter }))).toEqual(found);
    expect(ids(searchNodes(graph, nodes, { query, treeFilter }, index))).toEqual(found);
  });

  it("orders by several fields, shown nodes first", () => {
    node("aorta").boolState["shown"] = node("liver").boolState["shown"] = true;
    const all = { query: "", treeFilter: "all" } as const;
    const order = [
      { field: "shown", dir: "asc" },
      { field: "label", dir: "asc" },
    ];
    // The two shown nodes lead, by label: "Aorta", "Hígado". The hidden ones follow: "Body",
    // "Heart", "Lobe…", "Mitral valve".
    const shownFirst = ["aorta", "liver", "body", "heart", "lobe", "valve"];
    expect(ids(searchAndSortNodes(graph, all, order))).toEqual(shownFirst);
    // Lobe and valve are equally deep, so the stable sort keeps them in the order given.
    const byDepth = sortNodes([node("lobe"), node("heart"), node("valve")], [{ field: "depth", dir: "desc" }]);
    expect(ids(byDepth)).toEqual(["lobe", "valve", "heart"]);
    const ranking = new Map(shownFirst.map((id, rank) => [id, rank]));
    expect(ids(sortNodesByRank([...graph.nodes.values()], ranking))).toEqual(shownFirst);
    // By rank alone the liver (1) would precede the heart (3), but the query is the heart's whole
    // label.
    expect(ids(sortNodesByRank([node("liver"), node("heart")], ranking, "heart"))).toEqual(["heart", "liver"]);
    // "valves" is reduced to "valve", one of the two words in "Mitral valve"; that one hit
    // outweighs the heart's better rank.
    expect(ids(sortNodesByRank([node("heart"), node("valve")], ranking, "valves"))).toEqual(["valve", "heart"]);
    expect(searchAndSortNodes(undefined, all)).toEqual([]);
  });

  it("keeps the matches and what is above them, in the graph's order", () => {
    // The matches are passed out of order on purpose: the children must come back as the graph
    // lists them, valve before aorta.
    const found = buildMatchGraph(graph, [node("lobe"), node("aorta"), node("valve")]);
    expect(ids(found.roots.values())).toEqual(["body"]);
    expect(Object.fromEntries(found.successors)).toEqual({
      body: ["heart", "liver"],
      heart: ["valve", "aorta"],
      liver: ["lobe"],
    });
    // A matching root brings neither parents nor its own children, so no successors are recorded.
    expect(buildMatchGraph(graph, [node("body")]).successors.size).toBe(0);
    expect(buildMatchGraph(graph, []).nodes.size).toBe(0);
  });
});
