import { isGroup, objectIdOf } from "./anatomy/parts.ts";
import type { Group, Part } from "./anatomy/parts.ts";
import { EVERYTHING, FIGURES } from "./library/figures.ts";
import { heartTree } from "./stories/heart.ts";

/** Latin names in lower case, each with the display names and object ids that it belongs to. */
export function latinIndex(): Record<string, string[]> {
  const index: Record<string, Set<string>> = {};
  const latinOf: Record<string, string> = {};
  const visit = (node: Part | Group, owner: string): void => {
    const latin = node.latin.toLowerCase();
    const names = (index[latin] ??= new Set());
    // The male and the female urethra share their name: what comes first keeps it.
    if ((latinOf[node.name] ??= latin) === latin) names.add(node.name);
    names.add(objectIdOf(owner, node.id));
    if (isGroup(node)) for (const child of node.children) visit(child, owner);
  };
  for (const figure of [EVERYTHING, FIGURES.female]) for (const child of figure.children) visit(child, "body");
  visit(heartTree(), "heart");
  return Object.fromEntries(
    Object.entries(index)
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([latin, names]) => [latin, [...names]]),
  );
}
