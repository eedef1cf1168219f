/*
 * Checks the graph functions and `GraphService` on a small anatomy tree, without Angular's
 * injector. The cases cover family queries, repeated objects, the election of parent flags,
 * inherited flags, removal of branches, and Latin labels. Most tests share one graph that is
 * rebuilt before each of them, because several change it in place.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { SynchronizeRule } from "./election";
import latinIndex from "../../../assets/shared/latin/l2bi.json";
import {
  applyLatinLabels,
  buildGraph,
  countChildren,
  defaultGraphAccessors,
  filterObjectTree,
  getAncestorIds,
  getAvailableSubgraph,
  getRootIds,
  getShortId,
  type Graph,
  type ObjectTree,
  resolveInheritedFlag,
} from "./graph";
import { GraphService } from "./graph.service";
import { invertLatinIndex } from "./graph-metadata";

/**
 * A call without further arguments makes a leaf with an empty list of children.
 */
const tree = (objectId: string, ...children: ObjectTree[]): ObjectTree => ({ objectId, children });

/** body → thorax → heart (left, right), lung; body → skin */
const body = () => tree("body", tree("thorax", tree("heart", tree("left"), tree("right")), tree("lung")), tree("skin"));

describe("graph", () => {
  const service = new GraphService();
  let graph: Graph;

  beforeEach(() => {
    graph = buildGraph([body()], { ...defaultGraphAccessors(), label: (id) => id.toUpperCase() });
  });

  // Looks the graph up at the time of the call, since the variable gets a new one before each
  // test.
  const shown = (id: string) => graph.nodes.get(id)?.boolState["shown"];

  it("answers family questions", () => {
    expect(getAncestorIds(graph, "left", true, "descending")).toEqual(["body", "thorax", "heart", "left"]);
    expect(service.getDescendants(graph, "thorax", true)).toEqual(["heart", "left", "right", "lung", "thorax"]);
    expect(service.getAllLeafDescendants(graph, ["thorax", "heart", "skin"])).toEqual([
      "left",
      "lung",
      "right",
      "skin",
    ]);
    expect(service.getInverseSelection(graph, ["heart"])).toEqual(["lung", "skin"]);
    // Depth decides the order, and equal depths keep the order of the input, hence "skin" before
    // "thorax".
    expect(service.filterGraphAccessors(graph, ["left", "skin", "thorax"])).toEqual(["skin", "thorax"]);
    expect(graph.nodes.get("left")).toMatchObject({ depth: 3, label: "LEFT" });
  });

  it("gives a repeated object one place, however deep such objects are nested", () => {
    let nested = tree("40");
    // Each level lists the next one twice, once with its subtree and once bare. If both places
    // were kept, the number of paths would double per level, up to 2^40 at the bottom, and a walk
    // would never finish in practice.
    for (let level = 39; level >= 0; level--) nested = tree(`${level}`, nested, tree(`${level + 1}`));
    // Counts "1" to "40", each once.
    expect(countChildren(buildGraph([nested], defaultGraphAccessors()), "0", true)).toBe(40);
    const roots = buildGraph([tree("a", tree("b")), tree("b", tree("c")), tree("d", tree("a"))], {});
    // "b" is listed below "a" and also as a root, and stays a root; "a" moves below "d". So "d"
    // has just one descendant.
    expect([getRootIds(roots), countChildren(roots, "d", true)]).toEqual([["b", "d"], 1]);
  });

  it("lets a change at one leaf reach every ancestor", () => {
    const rules = { shown: SynchronizeRule.TrueWins };
    const record = service.synchronize(graph, rules, new Map([["left", { shown: true }]]));
    // Only the changed leaf and its ancestors are recorded; "right", "lung" and "skin" don't
    // appear.
    expect([...record.keys()]).toEqual(["left", "heart", "thorax", "body"]);
    expect(["left", "right", "heart", "thorax", "body"].map(shown)).toEqual([true, false, true, true, true]);
    // "right" was never shown, so once "left" is hidden no true vote remains and the whole line
    // follows.
    service.synchronize(graph, rules, new Map([["left", { shown: false }]]));
    expect(["heart", "thorax", "body"].map(shown)).toEqual([false, false, false]);
  });

  // One vote against one isn't a majority and gives false, while two against one gives true.
  it.each([
    [SynchronizeRule.MajorityWins, [true, false], false],
    [SynchronizeRule.MajorityWins, [true, true, false], true],
    [SynchronizeRule.TrueWins, [false, false, true], true],
    [SynchronizeRule.FalseWins, [true, true, false], false],
    [SynchronizeRule.FalseWins, [true, true], true],
  ])("%s of %j is %s", (rule, votes, result) => {
    const group = buildGraph([tree("group", ...votes.map((_, index) => tree(`${index}`)))], defaultGraphAccessors());
    const states = new Map(votes.map((vote, index) => [`${index}`, { shown: vote }]));
    // Forced, because an elected value that equals the group's present flag would otherwise leave
    // no entry to compare.
    expect(service.calculateGraphStateMap(group, { shown: rule }, states, true).get("group")).toEqual({
      shown: result,
    });
  });

  it("filters trees and flags by inheritance", () => {
    const kept = filterObjectTree([body()], { body: false, heart: true, left: false });
    // "heart" moves to the top because its ancestors are left out. "right" inherits true from
    // "heart", while "lung" and "skin" inherit false from "body".
    expect(kept).toEqual([tree("heart", tree("right"))]);
    const flag = (id: string, flags: Record<string, boolean>) =>
      resolveInheritedFlag(
        id,
        flags,
        (of) => graph.predecessors.get(of),
        (of) => graph.successors.get(of) ?? [],
      );
    // With no flag on the object or its relatives, the answer is true.
    expect(flag("left", {})).toBe(true);
    const flags = { heart: false, left: true };
    // "heart" is true despite its own flag, since its child "left" is; "right" has no flag and
    // takes false from "heart".
    expect(["heart", "left", "right"].map((id) => flag(id, flags))).toEqual([true, true, false]);
  });

  it("keeps an available node below an unavailable parent", () => {
    service.setState(graph, "heart", { available: false });
    const available = getAvailableSubgraph(graph);
    expect(available.nodes.has("heart")).toBe(false);
    // The link upwards survives although the parent itself is gone from the nodes.
    expect(available.predecessors.get("left")).toBe("heart");
  });

  it("cuts branches", () => {
    expect(service.resetAsLeaf(graph, "heart")).toEqual(["left", "right"]);
    // Takes "lung" and the trimmed "heart" along, and removes "thorax" from the children of
    // "body".
    service.deleteNode(graph, "thorax");
    expect([...graph.nodes.keys()]).toEqual(["body", "skin"]);
    expect(graph.successors.get("body")).toEqual(["skin"]);
  });

  it.each([
    ["lib-heart_ID", "heart_ID"],
    ["heart_ID", "heart_ID"],
    ["a-b-c", "a"],
  ])("shortens %s to %s", (id, short) => expect(getShortId(id)).toBe(short));

  it("finds the shipped Latin names by id where the labels are translated", () => {
    const trees = ["body-left_femur", "body-female_skin", "body-uterus"].map((id) => tree(id));
    // Gives all nodes the same foreign label, so a match can only come from the id.
    const french = buildGraph(trees, { ...defaultGraphAccessors(), label: () => "Nom français" });
    const { nodes } = applyLatinLabels(french, invertLatinIndex(latinIndex));
    // Compared with the real index file, so changing these entries there affects this test.
    expect([...nodes.values()].map(({ latinLabel }) => latinLabel)).toEqual(["femur sinistrum", "cutis", "uterus"]);
  });
});
