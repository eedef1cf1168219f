import { deepEqual } from "fast-equals";
import { deepCopy } from "@app/core/util/deep-copy";
import { removeAbsent } from "@app/core/util/records";
import { idWithPrefix } from "@app/core/util/ids";
import type { RenderableRecord, SceneObjectRecord, Story } from "../open/story.records";
import { indexDefinitions } from "../save/scene-graph-serializer";

export interface MergedGraphReport {
  sceneGraph: SceneObjectRecord[];
  /** Roots that both documents have and that differ. */
  graphsMerged: string[];
  /** By root, the objects that only one of the two documents has. What lies below them isn't listed. */
  objectIdsUniqueToNew: Record<string, Set<string>>;
  objectIdsUniqueToOriginal: Record<string, Set<string>>;
  /** Imported objects that stand below another group than in their own story. */
  objectIdsMoved: string[];
  /** The new ids of imported objects that the open story has in another form. */
  copies: ReadonlyMap<string, string>;
  /** The imported objects under their new ids, as they stand in their own story. */
  newParents: ObjectParents;
  /** By imported group, what it held in its own story and doesn't hold here. The group itself may be gone. */
  objectIdsOutside: ReadonlyMap<string, string[]>;
}

/** Every object's parent, parents first; roots have none. */
export type ObjectParents = ReadonlyMap<string, string | undefined>;

export function listParents(
  objects: readonly SceneObjectRecord[],
  parentId?: string,
  parents = new Map<string, string | undefined>(),
): Map<string, string | undefined> {
  for (const { objectId, objects: children = [] } of objects) {
    if (objectId) parents.set(objectId, parentId);
    listParents(children, objectId ?? parentId, parents);
  }
  return parents;
}

/** What the object draws, in whichever of its forms a document holds it. */
function getShape({ variants, renderables = [], ...own }: SceneObjectRecord): object[][] {
  const lists = variants?.length ? variants : [own.geometryId ? [own, ...renderables] : renderables];
  const pick = ({ geometryId, materialId, morphId }: RenderableRecord) =>
    removeAbsent({ geometryId, materialId, morphId });
  return lists.map((list) => list.map(pick));
}

const PLACING = ["translate", "rotate", "scale", "constraints"] as const;
const PIVOTS = ["pivot", "transformId"] as const;

/** Whether one object can stand for both. A pivot does nothing where no animation turns the object. */
function isSameObject(held: SceneObjectRecord, added: SceneObjectRecord): boolean {
  return (
    deepEqual(getShape(held), getShape(added)) &&
    PLACING.every((field) => deepEqual(held[field], added[field])) &&
    PIVOTS.every((field) => !held[field] || !added[field] || deepEqual(held[field], added[field]))
  );
}

/** How groups place what they hold. */
function getPlacing(groups: readonly SceneObjectRecord[]): object[] {
  return groups
    .map(({ translate, rotate, scale, constraints }) => removeAbsent({ translate, rotate, scale, constraints }))
    .filter((placing) => Object.keys(placing).length);
}

/** Nearest first. */
function getAncestors(id: string, parents: ObjectParents): string[] {
  const parent = parents.get(id);
  return parent === undefined ? [] : [parent, ...getAncestors(parent, parents)];
}

/** The highest objects that the others lack, by their root. */
function findUnique(parents: ObjectParents, others: ObjectParents): Record<string, Set<string>> {
  const unique: Record<string, Set<string>> = {};
  for (const [id, parent] of parents) {
    if (others.has(id) || (parent !== undefined && !others.has(parent))) continue;
    (unique[getAncestors(id, parents).at(-1) ?? id] ??= new Set()).add(id);
  }
  return unique;
}

/** The copies of these objects that an earlier import has left, and that serve again: the objects' ids to the copies'. */
export function findEarlierCopies({ sceneGraph, chapters }: Story, added: readonly SceneObjectRecord[]) {
  const held = indexDefinitions(sceneGraph);
  const wanted = indexDefinitions(added);
  const imports = chapters.map(({ customData }) =>
    Object.entries(customData?.objectCopies ?? {}).filter(([id, copy]) => wanted.has(id) && held.has(copy)),
  );
  const isFitting = (copies: [id: string, copy: string][]) =>
    copies.every(([id, copy]) => isSameObject(held.get(copy)!, wanted.get(id)!));
  return new Map(imports.find((copies) => copies.length && isFitting(copies)));
}

/**
 * One scene graph that holds the objects of both, each once, wherever the two stories have it. A group most of whose
 * parts differ, such as the body of the other sex, is copied as a whole: every chapter names what it hides.
 */
export function mergeSceneGraphs(
  original: readonly SceneObjectRecord[],
  added: readonly SceneObjectRecord[],
  isWornAlike: (objectId: string) => boolean = () => true,
): MergedGraphReport {
  const sceneGraph = deepCopy([...original]);
  const held = indexDefinitions(sceneGraph);
  const originalParents = listParents(original);
  const copies = new Map<string, string>();
  const suffix = idWithPrefix();

  const isPlacedAlike = (id: string, groups: readonly SceneObjectRecord[]) =>
    deepEqual(getPlacing(getAncestors(id, originalParents).map((group) => held.get(group)!)), getPlacing(groups));

  const hasOtherParts = ({ objects }: SceneObjectRecord): boolean => {
    let balance = 0;
    for (const [id, part] of indexDefinitions(objects)) {
      const twin = held.get(id);
      if (twin && getShape(part).flat().length) balance += isWornAlike(id) && isSameObject(twin, part) ? -1 : 1;
    }
    return balance > 0;
  };

  /** What lies below a copy is copied too, since it moves with it. `groups` hold the record, the nearest first. */
  const add = (
    record: SceneObjectRecord,
    siblings: SceneObjectRecord[],
    groups: readonly SceneObjectRecord[],
    isInCopy: boolean,
  ): void => {
    const { objects = [], ...own } = record;
    const { objectId = "" } = own;
    const twin = held.get(objectId);
    const isTwin =
      !isInCopy &&
      twin &&
      isWornAlike(objectId) &&
      isSameObject(twin, own) &&
      isPlacedAlike(objectId, groups) &&
      !hasOtherParts(record);
    let target = isTwin ? twin : undefined;
    const isCopy = !!twin && !target;
    if (target) {
      Object.assign(target, { ...own, ...target });
    } else {
      if (isCopy) copies.set(objectId, `${objectId}_${suffix}`);
      target = deepCopy({ ...own, ...(isCopy && { objectId: copies.get(objectId) }) });
      siblings.push(target);
    }
    const children = target.objects ?? [];
    const moves = !twin && PIVOTS.some((field) => own[field]);
    for (const child of objects) add(child, children, [own, ...groups], isInCopy || isCopy || moves);
    if (children.length) target.objects = children;
    // All that the group held stands elsewhere.
    else if (objects.length && target !== twin && !getShape(target).flat().length) {
      siblings.splice(siblings.indexOf(target), 1);
    }
  };

  for (const root of added) {
    if (root.objectId || !sceneGraph.some((other) => deepEqual(other, root))) add(root, sceneGraph, [], false);
  }
  const newParents = new Map(
    [...listParents(added)].map(([id, parent]) => [copies.get(id) ?? id, copies.get(parent ?? "") ?? parent]),
  );
  const mergedParents = listParents(sceneGraph);
  const objectIdsMoved = [...mergedParents]
    .filter(([id, parent]) => newParents.has(id) && newParents.get(id) !== parent)
    .map(([id]) => id);
  const objectIdsOutside = new Map<string, string[]>();
  for (const id of objectIdsMoved) {
    const groups = getAncestors(id, mergedParents);
    for (const group of getAncestors(id, newParents)) {
      if (!groups.includes(group)) objectIdsOutside.set(group, [...(objectIdsOutside.get(group) ?? []), id]);
    }
  }
  const roots = new Map(original.map((root) => [root.objectId, root]));
  return {
    sceneGraph: [...sceneGraph.filter(({ objectId }) => !objectId), ...sceneGraph.filter(({ objectId }) => objectId)],
    graphsMerged: added.flatMap((root) => {
      const other = root.objectId && roots.get(root.objectId);
      return other && !deepEqual(other, root) ? [root.objectId!] : [];
    }),
    objectIdsUniqueToNew: findUnique(mergedParents, originalParents),
    objectIdsUniqueToOriginal: findUnique(mergedParents, newParents),
    objectIdsMoved,
    copies,
    newParents,
    objectIdsOutside,
  };
}
