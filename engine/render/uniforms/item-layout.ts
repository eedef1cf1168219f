import { isSharedUniform } from "./program-uniforms";

/** Where a value of the drawn item stands in its uniform block, in floats. */
export interface ItemField {
  readonly name: string;
  readonly offset: number;
  /** Rows of a 3×3 matrix are four floats apart. */
  readonly columns: number;
  readonly rows: number;
}

export interface ItemLayout {
  /** All members except the model and normal matrix, which are written whenever the mesh moves. */
  readonly fields: readonly ItemField[];
  /** Offsets of those two; −1 for one that the program doesn't read. */
  readonly modelMatrix: number;
  readonly normalMatrix: number;
  /** Floats that the block takes. */
  readonly size: number;
}

export interface ProgramSources {
  vert: string;
  frag: string;
}

interface FieldType {
  columns: number;
  rows: number;
  /** In floats, by the std140 rules. */
  align: number;
}

/** In the order in which they fill a block without gaps: a number follows each 3-vector. */
const TYPES: Record<string, FieldType> = {
  mat4: { columns: 4, rows: 4, align: 4 },
  mat3: { columns: 3, rows: 3, align: 4 },
  vec4: { columns: 1, rows: 4, align: 4 },
  vec3: { columns: 1, rows: 3, align: 4 },
  vec2: { columns: 1, rows: 2, align: 2 },
  float: { columns: 1, rows: 1, align: 1 },
};
const TYPE_ORDER = Object.keys(TYPES);

const UNIFORM = /^[ \t]*uniform\s+(?:(?:lowp|mediump|highp)\s+)?(mat4|mat3|vec4|vec3|vec2|float)\s+(\w+)\s*;[ \t]*$/gm;

/** A material's own reflection map takes the place of the scene's, so its values stay loose uniforms. */
const staysLoose = (name: string) => isSharedUniform(name) || name.startsWith("reflectionMap");

const layouts = new Map<string, ItemLayout>();

/**
 * Gathers the loose uniforms of the drawn item into one uniform block, so that drawing an item binds one range of a
 * buffer instead of setting a dozen values. The shader text that reads them stays as it is.
 */
export function gatherItemUniforms(sources: ProgramSources): ProgramSources & { layout: ItemLayout | null } {
  const types = new Map<string, string>();
  for (const source of [sources.vert, sources.frag]) {
    for (const [, type, name] of source.matchAll(UNIFORM)) if (!staysLoose(name)) types.set(name, type);
  }
  if (types.size === 0) return { ...sources, layout: null };
  const members = order([...types].map(([name, type]) => ({ name, type })));
  // Both stages must declare the same block; precision counts as part of it.
  const block = `layout(std140) uniform ItemUniforms {\n${members.map(({ name, type }) => `  highp ${type} ${name};`).join("\n")}\n};`;
  let layout = layouts.get(block);
  if (!layout) layouts.set(block, (layout = place(members)));
  return {
    vert: replaceUniforms(sources.vert, types, block),
    frag: replaceUniforms(sources.frag, types, block),
    layout,
  };
}

function order(members: { name: string; type: string }[]): { name: string; type: string }[] {
  members.sort((a, b) => TYPE_ORDER.indexOf(a.type) - TYPE_ORDER.indexOf(b.type) || (a.name < b.name ? -1 : 1));
  const numbers = members.filter(({ type }) => type === "float");
  const others = members.filter(({ type }) => type !== "float");
  return [
    ...others.flatMap((member) => (member.type === "vec3" && numbers.length ? [member, numbers.shift()!] : [member])),
    ...numbers,
  ];
}

function place(members: { name: string; type: string }[]): ItemLayout {
  let end = 0;
  const fields = members.map(({ name, type }) => {
    const { columns, rows, align } = TYPES[type];
    const offset = Math.ceil(end / align) * align;
    end = offset + (columns > 1 ? columns * 4 : rows);
    return { name, offset, columns, rows };
  });
  const offsetOf = (wanted: string) => fields.find(({ name }) => name === wanted)?.offset ?? -1;
  return {
    fields: fields.filter(({ name }) => name !== "modelMatrix" && name !== "normalMatrix"),
    modelMatrix: offsetOf("modelMatrix"),
    normalMatrix: offsetOf("normalMatrix"),
    size: Math.ceil(end / 4) * 4,
  };
}

function replaceUniforms(source: string, types: ReadonlyMap<string, string>, block: string): string {
  let placed = false;
  return source.replace(UNIFORM, (declaration: string, _type: string, name: string) => {
    if (!types.has(name)) return declaration;
    const text = placed ? "" : block;
    placed = true;
    return text;
  });
}
