import Fuse, { type FuseIndex, type IFuseOptions } from "fuse.js";
import { createGraph, type Graph, type GraphNode, isLeaf } from "@app/engine/nodes/graph";
import type { TreeFilter } from "./tree.records";

/** The fields that a search looks at; prebuilt indexes are made over the same ones. */
export const treeSearchKeys = ["label", "latinLabel"];

export interface TreeSearchOptions {
  query: string;
  treeFilter: TreeFilter;
}

export interface TreeSortField {
  field: "label" | "depth" | "shown" | (string & {});
  dir: "asc" | "desc" | (string & {});
}

const fuzzySearch: IFuseOptions<GraphNode> = {
  keys: treeSearchKeys,
  ignoreDiacritics: true,
  // A match scores the same anywhere in a name.
  ignoreLocation: true,
};

/** Lower case, without accents and ligatures, with a blank before each word. */
const toWords = (text: string) =>
  ` ${text}`
    .toLowerCase()
    .replaceAll("œ", "oe")
    .replaceAll("æ", "ae")
    .normalize("NFD")
    .replace(/\p{M}/gu, "")
    .replace(/[^\p{L}\p{N}]+/gu, " ");

/** Articles and "of" before another word, in all languages. "Os" is none of them: it is also a bone. */
const articles = / (?:an?|the|el|l[aeo]s?|il?|gli|o|as|d[aeiou]|of)(?= \S)/g;

/** The words without their plurals' endings and the Hebrew article: "valves" finds "valve", and "הכבד" "כבד". */
const toStems = (text: string) =>
  toWords(text)
    .split(" ")
    .filter(Boolean)
    .map((word) => (word.length > 3 ? word.replace(/(?<=..)(?:ies|(?<![iu])s)$/, "") : word).replace(/^ה(?=..)/, ""));

/** Whether the stem begins one of the words. Hebrew attaches "and", "the" and "in" to a word, one letter each. */
const hasStem = (words: string, stem: string) => new RegExp(` [והב]{0,2}${stem}`).test(words);

const byText = new Intl.Collator();

/** How two nodes compare by a field, ascending; shown nodes come before hidden ones. */
const comparisons: Record<string, (a: GraphNode, b: GraphNode) => number> = {
  label: (a, b) => byText.compare(a.label ?? "", b.label ?? ""),
  depth: (a, b) => a.depth - b.depth,
  shown: (a, b) => Number(b.boolState["shown"] === true) - Number(a.boolState["shown"] === true),
};

/** Finds and orders nodes of the whole graph. */
export function searchAndSortNodes(
  graph: Graph | null | undefined,
  options: TreeSearchOptions,
  sortFields?: readonly TreeSortField[] | null,
  index?: FuseIndex<GraphNode> | null,
): GraphNode[] {
  if (!graph) return [];
  const found = searchNodes(graph, [...graph.nodes.values()], options, index);
  return sortFields ? sortNodes(found, sortFields) : found;
}

/** The nodes that the query names. An index must have been made over exactly these nodes. */
export function searchNodes(
  graph: Graph,
  nodes: readonly GraphNode[],
  { query, treeFilter }: TreeSearchOptions,
  index?: FuseIndex<GraphNode> | null,
): GraphNode[] {
  const found = query ? findByName(nodes, query, index) : [...nodes];
  return treeFilter === "all" ? found : found.filter(({ id }) => isLeaf(graph, id) === (treeFilter === "leafOnly"));
}

/**
 * The nodes in whose names each typed word begins a word; where there are none, those with similar names, best match
 * first, or else those that have the rarest of the words whole.
 */
function findByName(nodes: readonly GraphNode[], query: string, index?: FuseIndex<GraphNode> | null): GraphNode[] {
  const words = toWords(query).replace(articles, "");
  const stems = toStems(words);
  if (!stems.length) return [];
  const names = nodes.map(({ label, latinLabel }) => toWords([label, latinLabel].join(" ")));
  const named = nodes.filter((_, i) => stems.every((stem) => hasStem(names[i], stem)));
  if (named.length) return named;
  const findSimilar = (text: string, threshold: number) =>
    new Fuse(nodes, { ...fuzzySearch, threshold }, index ?? undefined)
      .search(text)
      .map(({ refIndex }) => nodes[refIndex]);
  // The letters of a right word would pay for a wrong one: "cranial nerves" found the radial nerve.
  const similar = findSimilar(words.trim(), stems.length > 1 ? 0.15 : 0.2);
  if (similar.length) return similar;
  // In four letters that already forgives one: "womb" found the rhomboids.
  if (stems.length === 1) return stems[0].length > 4 ? findSimilar(words.trim(), 0.25) : [];
  const nameStems = names.map(toStems);
  const byWord = stems.map((stem) => nodes.filter((_, i) => nameStems[i].includes(stem)));
  // Short words are like many others: "loss" is like the Latin for bone.
  const findByLikeness = () => stems.filter(({ length }) => length > 5).map((stem) => findSimilar(stem, 0.17));
  return findShortest(byWord) ?? findShortest(findByLikeness()) ?? [];
}

const findShortest = (lists: GraphNode[][]): GraphNode[] | undefined =>
  lists.filter(({ length }) => length).sort((a, b) => a.length - b.length)[0];

/** Reorders the list itself. The first field that tells two nodes apart decides. */
export function sortNodes(nodes: GraphNode[], sortFields: readonly TreeSortField[]): GraphNode[] {
  const steps = sortFields
    .filter(({ field }) => Object.hasOwn(comparisons, field))
    .map(({ field, dir }) => ({ compare: comparisons[field], sign: dir === "asc" ? 1 : -1 }));
  return nodes.sort((a, b) => {
    for (const { compare, sign } of steps) {
      const order = compare(a, b) * sign;
      if (order !== 0) return order;
    }
    return 0;
  });
}

/** Reorders the list itself: names that hold the most typed words whole come first, and nodes without a rank last. */
export function sortNodesByRank(nodes: GraphNode[], ranking: ReadonlyMap<string, number>, query = ""): GraphNode[] {
  const typed = toStems(query);
  const closeness = new Map(
    nodes.map((node) => {
      const stems = toStems(node.label ?? "");
      // "Liver" means the liver itself before its lobes.
      const isWhole = typed.length > 0 && stems.every((stem) => typed.includes(stem));
      return [node, isWhole ? Infinity : typed.filter((stem) => stems.includes(stem)).length];
    }),
  );
  const rankOf = (node: GraphNode) => ranking.get(node.id) ?? Number.MAX_SAFE_INTEGER;
  return nodes.sort((a, b) => closeness.get(b)! - closeness.get(a)! || rankOf(a) - rankOf(b));
}

/** The matches with everything above them, in the graph's own order. The nodes are the graph's, not copies. */
export function buildMatchGraph(graph: Graph, matches: readonly GraphNode[]): Graph {
  const result = createGraph();
  for (const match of matches) {
    let node: GraphNode | undefined = match;
    while (node && !result.nodes.has(node.id)) {
      result.nodes.set(node.id, node);
      const parentId = graph.predecessors.get(node.id);
      if (parentId === undefined) break;
      result.predecessors.set(node.id, parentId);
      node = graph.nodes.get(parentId);
    }
  }
  for (const parentId of new Set(result.predecessors.values())) {
    const children = graph.successors.get(parentId) ?? [];
    result.successors.set(
      parentId,
      children.filter((id) => result.nodes.has(id)),
    );
  }
  for (const [id, root] of graph.roots) if (result.nodes.has(id)) result.roots.set(id, root);
  return result;
}
