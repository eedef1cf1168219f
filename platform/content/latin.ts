import { systems } from "./anatomy/body.ts";
import { isGroup, objectIdOf } from "./anatomy/parts.ts";
import type { Group, Part } from "./anatomy/parts.ts";
import { heartTree } from "./stories/heart.ts";

/** Latin names in lower case, each with the display names and object ids that it belongs to. */
export function latinIndex(): Record<string, string[]> {
  const index: Record<string, Set<string>> = {};
  const visit = (node: Part | Group, owner: string): void => {
    (index[node.latin.toLowerCase()] ??= new Set()).add(node.name).add(objectIdOf(owner, node.id));
    if (isGroup(node)) for (const child of node.children) visit(child, owner);
  };
  for (const system of systems()) visit(system, "body");
  visit(heartTree(), "heart");
  return Object.fromEntries(
    Object.entries(index)
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([latin, names]) => [latin, [...names]]),
  );
}
