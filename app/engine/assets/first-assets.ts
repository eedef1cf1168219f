import type { AssetType, StoryDocument } from "@engine";

type ObjectDefinition = NonNullable<StoryDocument["sceneGraph"]>[number];

/** An asset server's request: a type of asset, and an id. */
export type AssetRequest = [type: AssetType, id: string];

/**
 * What the story's first chapter shows, read from the document alone; what hides the rest comes first. Morphs and other
 * variants than the first are left out: the engine asks for them itself.
 */
export function listFirstAssets({ sceneGraph = [], chapters, showObjects }: StoryDocument): AssetRequest[] {
  const chapter = chapters?.[0];
  const flags = chapter?.showObjects ?? showObjects ?? {};
  const outside = new Set(chapter?.customData?.outside);
  const [first, rest] = [new Map<string, AssetRequest>(), new Map<string, AssetRequest>()];

  const visit = (object: ObjectDefinition, isParentShown: boolean, isParentOutside: boolean): boolean => {
    const isShown = flags[object.objectId] ?? isParentShown;
    const isOutside = isParentOutside || outside.has(object.objectId);
    const add = (type: AssetType, id: string | undefined) => {
      // The engine asks for an object's geometry once it knows the object's place.
      const requests = isOutside || type === "transform" ? first : rest;
      if (id) requests.set(`${type} ${id}`, [type, id]);
    };
    // A group is shown with any of its children.
    const showsChild = (object.objects ?? []).map((child) => visit(child, isShown, isOutside)).includes(true);
    if (!isShown && !showsChild) return false;
    add("transform", object.transformId);
    for (const { geometryId, materialId } of object.variants?.[0] ?? [object, ...(object.renderables ?? [])]) {
      add("material", materialId);
      add("geometry", geometryId);
    }
    return true;
  };
  for (const root of sceneGraph) visit(root, false, false);
  return [...new Map([...first, ...rest]).values()];
}

/** The light libraries of the story's first chapter, without the built-in one. */
export function listFirstLights({ chapters, assetLibraries }: StoryDocument): string[] {
  const { lightLibraryId, lights } = chapters?.[0] ?? {};
  const own = lightLibraryId === undefined ? lights?.libraries : [lightLibraryId];
  return (own?.length ? own : (assetLibraries?.lights ?? [])).filter((id) => id && id !== "default");
}
