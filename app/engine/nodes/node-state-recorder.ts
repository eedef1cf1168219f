import { deepEqual } from "fast-equals";
import type { ChapterNodeStates, NodeState, NodeStatePatch, NodeStates } from "./node-state";

/** With thousands of entries a plain loop takes half as long as spreading or `Object.assign`. */
function copyTable(nodes: Readonly<ChapterNodeStates>): ChapterNodeStates {
  const copy: ChapterNodeStates = {};
  for (const id in nodes) copy[id] = nodes[id];
  return copy;
}

/** Changes one chapter's node states copy on write, and notes each real change with its inverse. */
export class NodeStateRecorder {
  readonly patches: NodeStatePatch[] = [];
  /** newest first, so that they can be applied in order */
  private readonly inverse: NodeStatePatch[] = [];
  private changed: ChapterNodeStates | undefined;

  constructor(
    private readonly base: Readonly<ChapterNodeStates>,
    private readonly chapterId: string,
    private readonly includeUnavailable = true,
  ) {}

  get nodes(): Readonly<ChapterNodeStates> {
    return this.changed ?? this.base;
  }

  get inversePatches(): NodeStatePatch[] {
    return this.inverse.toReversed();
  }

  /** Whether the object has an entry that may change. */
  takesPart(objectId: string): boolean {
    const node = this.nodes[objectId];
    return !!node && (this.includeUnavailable || node.available);
  }

  /** Objects that take no part are skipped, and so are values that the object already has. */
  set<Field extends keyof NodeState>(objectId: string, field: Field, value: NodeState[Field]): void {
    const node = this.nodes[objectId];
    if (!this.takesPart(objectId) || node[field] === value) return;
    if (typeof value === "object" && deepEqual(node[field], value)) return;
    const path = ["nodeState", this.chapterId, objectId, field];
    this.patches.push({ op: "replace", path, value });
    this.inverse.push({ op: "replace", path, value: node[field] });
    this.changed ??= copyTable(this.base);
    const copy = node === this.base[objectId] ? Object.assign({}, node) : (node as NodeState);
    copy[field] = value;
    this.changed[objectId] = copy;
  }
}

/** Applies recorded changes; those of chapters and objects that no longer exist are skipped. */
export function applyNodePatches(nodeState: NodeStates, patches: readonly NodeStatePatch[]): NodeStates {
  const recorders = new Map<string, NodeStateRecorder>();
  for (const { path, value } of patches) {
    const [, chapterId, objectId, field] = path as [string, string, string, keyof NodeState];
    let recorder = recorders.get(chapterId);
    if (!recorder) {
      if (!nodeState[chapterId]) continue;
      recorders.set(chapterId, (recorder = new NodeStateRecorder(nodeState[chapterId], chapterId)));
    }
    recorder.set(objectId, field, value as never);
  }
  const applied = { ...nodeState };
  for (const [chapterId, recorder] of recorders) applied[chapterId] = recorder.nodes;
  return applied;
}
