/** In the order in which an update works them off. */
export const RENDER_ITEM_DIRTY_FLAGS = ["shader", "geometry", "morph", "vertexCount", "transparency"] as const;
export type RenderItemDirtyFlag = (typeof RENDER_ITEM_DIRTY_FLAGS)[number];

/**
 * What a mesh's change asks for, by property or by property with its detail. Other changes, such as new values of
 * vertices, ask for nothing but the update itself.
 */
export const PROPERTY_DIRTY_FLAGS: Readonly<Record<string, readonly RenderItemDirtyFlag[] | undefined>> = {
  geometry: ["shader", "morph", "vertexCount"],
  "geometry.topology": ["shader"],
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

/** The flags that a change sets; found without making a text for every change. */
export function dirtyFlagsOf(property: string, detail?: string): readonly RenderItemDirtyFlag[] {
  let details = flagLists.get(property);
  if (!details) flagLists.set(property, (details = new Map()));
  let flags = details.get(detail);
  if (!flags) {
    details.set(detail, (flags = PROPERTY_DIRTY_FLAGS[detail ? `${property}.${detail}` : property] ?? []));
  }
  return flags;
}

/** Each flag's bit in a number: an item keeps its flags without an object of their own, which a frame would have to fetch. */
export const FLAG_BITS = Object.fromEntries(RENDER_ITEM_DIRTY_FLAGS.map((flag, i) => [flag, 1 << i])) as Readonly<
  Record<RenderItemDirtyFlag, number>
>;
