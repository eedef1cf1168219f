import type { Chapter, LayerGroup, SliderLayers } from "./chapter";
import type { VisibilityLayer } from "../open/story.records";

export function hasVisibilityLayers(layers: unknown): layers is VisibilityLayer[] {
  return Array.isArray(layers) && layers.length > 0;
}

/** Each layer with the leaves of its objects in place of the objects. Ids that the scene lacks are dropped. */
export function unpackLayers(
  layers: readonly VisibilityLayer[],
  getLeafIds: (objectId: string) => readonly string[],
): VisibilityLayer[] {
  return layers.map(({ name, objectIds }) => ({ name, objectIds: (objectIds ?? []).flatMap(getLeafIds) }));
}

/** The layers reduced to what is shown; a layer of which nothing is shown is left out. */
export function buildCurrentLayers(
  layers: readonly VisibilityLayer[],
  shownObjects: ReadonlySet<string>,
): VisibilityLayer[] {
  return layers
    .map(({ name, objectIds }) => ({ name, objectIds: objectIds.filter((id) => shownObjects.has(id)) }))
    .filter(({ objectIds }) => objectIds.length);
}

/** How many layers show, counted from the innermost to the first that shows anything. */
export function countShownLayers(layers: readonly VisibilityLayer[], isShown: (objectId: string) => boolean): number {
  const first = layers.findIndex(({ objectIds }) => objectIds.some(isShown));
  return first < 0 ? 0 : layers.length - first;
}

/** Gathers the layers of one name. Without a shown set all of them count as shown. */
export function buildLayerGrouping(
  layers: readonly VisibilityLayer[],
  shownObjects?: ReadonlySet<string>,
): LayerGroup[] {
  const groups = new Map<string, VisibilityLayer[]>();
  for (const layer of layers) groups.set(layer.name, [...(groups.get(layer.name) ?? []), layer]);
  return [...groups].map(([name, members]) => {
    const position = shownObjects ? countShownLayers(members, (id) => shownObjects.has(id)) : members.length;
    return { name, position, layers: members };
  });
}

export const createEmptySliderLayers = (): SliderLayers => ({
  src: {},
  currentLayers: {},
  sourceLayerGroups: [],
  currentLayerGroups: [],
});

/** The data of the layers slider. */
export function buildSliderLayers(
  chapter: Pick<Chapter, "visibilityLayers" | "ui">,
  getLeafIds: (objectId: string) => readonly string[],
  getShownObjects: () => ReadonlySet<string>,
): SliderLayers {
  const source = chapter.visibilityLayers ?? {};
  const { layers } = source;
  const initIndex = source.initIndex ?? 0;
  if (!hasVisibilityLayers(layers)) return { ...createEmptySliderLayers(), src: source };
  const unpacked = unpackLayers(layers, getLeafIds);
  const shown = getShownObjects();
  const current = buildCurrentLayers(unpacked, shown);
  const isTrimmed = chapter.ui?.config?.trimVisibilityLayers ?? true;
  const group = () => (isTrimmed ? buildLayerGrouping(current) : buildLayerGrouping(unpacked, shown));
  return {
    src: { layers, initIndex },
    currentLayers: { layers: current, index: initIndex, position: 0 },
    sourceLayerGroups: group(),
    currentLayerGroups: group(),
  };
}
