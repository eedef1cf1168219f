import { deepEqual } from "fast-equals";
import { deepCopy } from "@app/core/util/deep-copy";
import type { SceneObjectRecord } from "../open/story.records";

export interface MergedGraphReport {
  sceneGraph: SceneObjectRecord[];
  /** Roots that both documents have and that differ. */
  graphsMerged: string[];
  /** By merged root, the objects that only one of the two documents has. What lies below them isn't listed. */
  objectIdsUniqueToNew: Record<string, Set<string>>;
  objectIdsUniqueToOriginal: Record<string, Set<string>>;
}

function addIds(ids: Set<string>, objects: readonly SceneObjectRecord[] = []): void {
  for (const { objectId } of objects) if (objectId) ids.add(objectId);
}

function mergeTrees(
  original: SceneObjectRecord,
  added: SceneObjectRecord,
  onlyOriginal: Set<string>,
  onlyNew: Set<string>,
): SceneObjectRecord {
  if (!original.objects) {
    addIds(onlyNew, added.objects);
    return deepCopy(added.objects ? added : original);
  }
  if (!added.objects) {
    addIds(onlyOriginal, original.objects);
    return deepCopy(original);
  }
  const partners = new Map(added.objects.map((child) => [child.objectId, child]));
  const objects = original.objects.map((child) => {
    const partner = partners.get(child.objectId);
    partners.delete(child.objectId);
    if (partner) return mergeTrees(child, partner, onlyOriginal, onlyNew);
    addIds(onlyOriginal, [child]);
    return deepCopy(child);
  });
  const rest = [...partners.values()];
  addIds(onlyNew, rest);
  return { ...deepCopy({ ...original, objects: undefined }), objects: [...objects, ...deepCopy(rest)] };
}

/** One scene graph that holds the objects of both. */
export function mergeSceneGraphs(
  original: readonly SceneObjectRecord[],
  added: readonly SceneObjectRecord[],
): MergedGraphReport {
  const nameless: SceneObjectRecord[] = original.filter(({ objectId }) => !objectId);
  const roots = new Map(original.filter(({ objectId }) => objectId).map((root) => [root.objectId!, root]));
  const report: MergedGraphReport = {
    sceneGraph: [],
    graphsMerged: [],
    objectIdsUniqueToNew: {},
    objectIdsUniqueToOriginal: {},
  };
  for (const root of added) {
    const { objectId } = root;
    if (!objectId) {
      if (!nameless.some((held) => deepEqual(held, root))) nameless.push(root);
      continue;
    }
    const held = roots.get(objectId);
    if (!held || deepEqual(held, root)) {
      roots.set(objectId, held ?? root);
      continue;
    }
    const onlyOriginal = (report.objectIdsUniqueToOriginal[objectId] = new Set<string>());
    const onlyNew = (report.objectIdsUniqueToNew[objectId] = new Set<string>());
    report.graphsMerged.push(objectId);
    roots.set(objectId, mergeTrees(held, root, onlyOriginal, onlyNew));
  }
  report.sceneGraph = [...nameless, ...roots.values()];
  return report;
}
