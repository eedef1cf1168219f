/** The structures that library models choose from. */
import { systems } from "../anatomy/body.ts";
import { halvedBrain } from "../anatomy/nerves/brain.ts";
import { asFemale } from "../anatomy/female.ts";
import { openedHeart } from "../anatomy/organs/heart.ts";
import { group, type Group, isGroup, type Part, partsOf } from "../anatomy/parts.ts";
import { specimens } from "../anatomy/specimens.ts";
import type { Selection } from "./plan.ts";

const male = group("root", "Human Body", "Corpus humanum", systems());
export const FIGURES = { male, female: asFemale(male) };

/** A figure with all that isn't part of the standing body. */
export const EVERYTHING: Group = {
  ...male,
  children: [...male.children, openedHeart(), halvedBrain(), ...specimens().children],
};

/**
 * Lists a node before its descendants, depth first, so groups can be found by name as well as
 * single parts.
 */
export const nodesOf = (node: Part | Group): (Part | Group)[] => [
  node,
  ...(isGroup(node) ? node.children.flatMap(nodesOf) : []),
];

/** A paired structure's id without its side. */
const sideless = (node: Part | Group): string => (isGroup(node) ? node.id : node.kind);

/**
 * Words apply from left to right: `skull !hyoid-bone` drops the bone, while the reverse order
 * would bring it back. The set keeps a part that two words name from appearing twice. An empty
 * selection gives an empty list.
 */
export function select(selection: Selection, tree = EVERYTHING): Part[] {
  const nodes = nodesOf(tree);
  const parts = new Set<Part>();
  for (const word of selection.split(/\s+/).filter(Boolean)) {
    // The pattern covers the whole id, so `femur` doesn't match `left-femur`; that one is found
    // through its sideless kind.
    const pattern = new RegExp(`^${word.replace("!", "").replaceAll("*", ".*")}$`);
    const named = nodes.filter((node) => pattern.test(node.id) || pattern.test(sideless(node))).flatMap(partsOf);
    if (!named.length) throw new Error(`No structure is called ${word}`);
    for (const part of named) parts[word.startsWith("!") ? "delete" : "add"](part);
  }
  return [...parts];
}
