import { type ChunkMaker, type ChunkTable, ShaderStage } from "./shader-source";

/** A vertex attribute. Tables name these chunks "attr:" and the attribute. */
export function attributeChunk(type: string, name: string, location?: number): ChunkMaker {
  return (_stage, _index, { webGlVersion }) => {
    if (webGlVersion < 2) return { symbol: name, declare: `attribute ${type} ${name};` };
    const layout = location === undefined ? "" : `layout(location = ${location}) `;
    return { symbol: name, declare: `${layout}in ${type} ${name};` };
  };
}

const INTEGER_TYPES = new Set(["int", "uint", "ivec2", "ivec3", "ivec4"]);

/** The name under which a table must hold the varying of a chunk: "normal" gives "vNormal". */
function varyingName(source: string): string {
  return `v${capitalize(source)}`;
}

/** Carries a vertex-stage chunk to the fragment stage. */
export function varyingChunk(
  type: string,
  source: string,
  name = varyingName(source),
  interpolation = INTEGER_TYPES.has(type) ? "flat" : "",
): ChunkMaker {
  const qualifier = interpolation && `${interpolation} `;
  return (stage, _index, { webGlVersion }, resolve) => {
    const declareAs = (direction: string) =>
      webGlVersion >= 2 ? `${qualifier}${direction} ${type} ${name};` : `varying ${type} ${name};`;
    if (stage === ShaderStage.vert) {
      return { symbol: name, main: `${name} = ${resolve(source)};`, declare: declareAs("out") };
    }
    return { symbol: resolve(name, undefined, ShaderStage.vert), declare: declareAs("in") };
  };
}

/**
 * A uniform as a table entry. With an index the uniform's name ends in it;
 * a name that ends with an array size declares the whole array.
 */
export function samplerUniformChunk(type: string, name: string, chunkName = name): Record<string, ChunkMaker> {
  const bracket = name.indexOf("[");
  return {
    [chunkName]: (_stage, index) => {
      if (bracket > 0) return { symbol: name.slice(0, bracket), declare: `uniform ${type} ${name};` };
      const symbol = `${name}${index ?? ""}`;
      return { symbol, declare: `uniform ${type} ${symbol};` };
    },
  };
}

/** Uniforms whose chunks are named like them: {opacity: "float"}. */
export function uniformChunks(types: Record<string, string>): ChunkTable {
  return Object.assign(
    {},
    ...Object.entries(types).map(([name, type]) => samplerUniformChunk(type, name)),
  ) as ChunkTable;
}

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}
