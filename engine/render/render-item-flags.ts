/** In the order in which an update works them off. */
export const RENDER_ITEM_DIRTY_FLAGS = ["shader", "geometry", "morph", "vertexCount", "transparency"] as const;
export type RenderItemDirtyFlag = (typeof RENDER_ITEM_DIRTY_FLAGS)[number];

/** What a mesh's change asks for, by property, by property with its detail, or by property with any detail. */
export const PROPERTY_DIRTY_FLAGS: Readonly<Record<string, readonly RenderItemDirtyFlag[] | undefined>> = {
  geometry: ["shader", "morph", "vertexCount"],
  "geometry.*": ["geometry", "morph", "shader"],
  "geometry.count": ["transparency", "vertexCount"],
  "geometry.offset": ["vertexCount"],
  modifier: ["shader", "transparency"],
  "modifier.value": ["transparency"],
  material: ["shader", "transparency"],
  "material.transparent": ["transparency"],
  "material.opacity": ["transparency"],
  "material.fresnel": ["shader", "transparency"],
  // Whether planes cut the mesh is part of its program.
  clippable: ["shader", "transparency"],
  visible: ["transparency"],
  morphKeyIndex: ["morph"],
};

const flagLists = new Map<string, Map<string | undefined, readonly RenderItemDirtyFlag[]>>();

/** The flags that a change sets, joined from the table once for each kind of change. */
export function dirtyFlagsOf(property: string, detail?: string): readonly RenderItemDirtyFlag[] {
  let details = flagLists.get(property);
  if (!details) flagLists.set(property, (details = new Map()));
  let flags = details.get(detail);
  if (!flags) {
    const keys = detail ? [`${property}.*`, `${property}.${detail}`] : [property];
    details.set(detail, (flags = keys.flatMap((key) => PROPERTY_DIRTY_FLAGS[key] ?? [])));
  }
  return flags;
}
