import type { AssetType, StoryDocument } from "@engine";

type ObjectDefinition = NonNullable<StoryDocument["sceneGraph"]>[number];

/** An asset server's request: a type of asset, and an id. */
export type AssetRequest = [type: AssetType, id: string];

/**
 * What the story's first chapter shows, read from the document alone. Morphs and other variants than the first are left
 * out: the engine asks for them itself.
 */
export function listFirstAssets({ sceneGraph = [], chapters, showObjects }: StoryDocument): AssetRequest[] {
  const chapter = chapters?.[0];
  const flags = chapter?.showObjects ?? showObjects ?? {};
  const requests = new Map<string, AssetRequest>();
  const add = (type: AssetType, id: string | undefined) => id && requests.set(`${type} ${id}`, [type, id]);

  const visit = (object: ObjectDefinition, isParentShown: boolean): boolean => {
    const isShown = flags[object.objectId] ?? isParentShown;
    // A group is shown with any of its children.
    const showsChild = (object.objects ?? []).map((child) => visit(child, isShown)).includes(true);
    if (!isShown && !showsChild) return false;
    add("transform", object.transformId);
    for (const { geometryId, materialId } of object.variants?.[0] ?? [object, ...(object.renderables ?? [])]) {
      add("material", materialId);
      add("geometry", geometryId);
    }
    return true;
  };
  for (const root of sceneGraph) visit(root, false);
  return [...requests.values()];
}

/** The light libraries of the story's first chapter, without the built-in one. */
export function listFirstLights({ chapters, assetLibraries }: StoryDocument): string[] {
  const { lightLibraryId, lights } = chapters?.[0] ?? {};
  const own = lightLibraryId === undefined ? lights?.libraries : [lightLibraryId];
  return (own?.length ? own : (assetLibraries?.lights ?? [])).filter((id) => id && id !== "default");
}
