/*
 * Turns vertex attributes into position, normal, tangent, texture coordinate and colour, undoing
 * compression and applying morphing on the way. In the vertex stage a chunk computes its value; in
 * the fragment stage the same name gives the matching varying, so other chunks needn't know which
 * stage they are in. Decoding comes before morphing, and matrices other than the decoding ones are
 * applied to the normal only.
 */
import { attributeChunk, uniformChunks, varyingChunk } from "../chunk-factories";
import { type ChunkMaker, type ChunkResolver, type ChunkTable, ShaderStage } from "../shader-source";

/**
 * Unfolds a direction from two numbers on an octahedron. The code (0, 0) gives (0, 0, 1). For
 * (0.75, 0.75) z is -0.5, so the corner is folded under: x and y become 0.25, and normalising
 * gives about (0.41, 0.41, -0.82).
 */
const octDecode = `
vec3 octDecode(vec2 code) {
  vec3 v = vec3(code, 1.0 - abs(code.x) - abs(code.y));
  if (v.z < 0.0) {
    v.x = (1.0 - abs(code.y)) * (code.x >= 0.0 ? 1.0 : -1.0);
    v.y = (1.0 - abs(code.x)) * (code.y >= 0.0 ? 1.0 : -1.0);
  }
  return normalize(v);
}`;

const modelPosition: ChunkMaker = (stage, _index, options, resolve) => {
  if (stage === ShaderStage.frag) return { symbol: resolve("vModelPosition") };
  // Base and morph positions have a decoding matrix each, so they must be decoded separately
  // before they can be mixed.
  const decoded = (attribute: string, matrix: string) =>
    options.quantizedPositions
      ? `${resolve("transformMat4")}(${resolve(matrix)}, ${resolve(attribute)})`
      : resolve(attribute);
  const base = decoded("attr:position", "decodePositions");
  // The factor runs from base to target: 0.25 keeps three quarters of the base position.
  const value = options.morphTarget
    ? `mix(${base}, ${decoded("attr:morphPosition", "decodeMorphPositions")}, ${resolve("morphFactor")})`
    : base;
  return { main: `vec3 modelPosition = ${value};` };
};

const normal: ChunkMaker = (stage, _index, options, resolve) => {
  // Geometry without normals yields a constant, so no attribute or varying is asked for.
  if (!options.normals) return { symbol: "vec3(0.0)" };
  if (stage === ShaderStage.frag) {
    // The vertex stage does not normalise, and interpolation changes the length too, so unit
    // length is restored here.
    return { symbol: "fragmentNormal", main: `vec3 fragmentNormal = normalize(${resolve("vNormal")});` };
  }
  const decoded = (attribute: string) =>
    options.octNormals ? `${resolve("octDecode")}(${resolve(attribute)}.xy)` : resolve(attribute);
  const base = decoded("attr:normal");
  const value = options.morphTarget ? `mix(${base}, ${decoded("attr:morphNormal")}, ${resolve("morphFactor")})` : base;
  // Despite its name, modelNormal has already been through normalMatrix. The tangent frame relies
  // on this when it crosses the normal with a world-space tangent.
  return {
    symbol: "modelNormal",
    main: `vec3 modelNormal = ${resolve("transformMat4")}(${resolve("normalMatrix")}, ${value});`,
  };
};

/**
 * Unlike the normal, the tangent gets no matrix here; code that needs it in world space has to
 * apply modelMatrix itself.
 */
const tangent: ChunkMaker = (stage, _index, options, resolve) => {
  if (stage === ShaderStage.frag) return { symbol: resolve("vTangent") };
  const base = resolve("attr:tangent");
  const value = options.morphTarget ? `mix(${base}, ${resolve("attr:morphTangent")}, ${resolve("morphFactor")})` : base;
  return { symbol: "modelTangent", main: `vec3 modelTangent = ${value};` };
};

/** The vertex stage's texture coordinate, decoded when it is stored in integers. */
export function vertexTexCoord(quantized: boolean, resolve: ChunkResolver): string {
  const coordinate = resolve("attr:texcoord");
  // The third component of 1.0 lets a mat3 scale and shift at once. With scale 2 and offset 0.5, a
  // stored 0.25 becomes 1.0.
  return quantized ? `(${resolve("decodeUVs")} * vec3(${coordinate}, 1.0)).xy` : coordinate;
}

/**
 * This version knows nothing of sprites. The chunk of the same name in pointUVChunks does, so
 * which table is spread last decides.
 */
const texCoord: ChunkMaker = (stage, _index, options, resolve) =>
  stage === ShaderStage.frag
    ? { symbol: resolve("vTexCoord") }
    : { main: `vec2 texCoord = ${vertexTexCoord(options.quantizedUVs, resolve)};` };

/**
 * No statement is needed in either stage: the name alone leads to the attribute or to the varying.
 */
const vertexColor: ChunkMaker = (stage, _index, _options, resolve) => ({
  symbol: resolve(stage === ShaderStage.frag ? "vVertexColor" : "attr:color"),
});

/** Reads the geometry: position, normal, tangent, texture coordinate and colour in the model's space. */
export const vertexTransformChunks: ChunkTable = {
  "attr:position": attributeChunk("vec3", "position", 0),
  "attr:normal": attributeChunk("vec3", "normal", 1),
  "attr:texcoord": attributeChunk("vec2", "texcoord", 2),
  "attr:color": attributeChunk("vec4", "color", 3),
  "attr:tangent": attributeChunk("vec3", "tangent", 4),
  "attr:morphPosition": attributeChunk("vec3", "morphPosition"),
  "attr:morphNormal": attributeChunk("vec3", "morphNormal"),
  "attr:morphTangent": attributeChunk("vec3", "morphTangent"),
  ...uniformChunks({
    modelMatrix: "mat4",
    normalMatrix: "mat4",
    decodePositions: "mat4",
    decodeUVs: "mat3",
    morphFactor: "float",
    decodeMorphPositions: "mat4",
  }),
  vModelPosition: varyingChunk("vec3", "modelPosition"),
  vNormal: varyingChunk("vec3", "normal"),
  vTangent: varyingChunk("vec3", "tangent"),
  vTexCoord: varyingChunk("vec2", "texCoord"),
  vVertexColor: varyingChunk("vec4", "vertexColor"),
  octDecode,
  modelPosition,
  normal,
  tangent,
  texCoord,
  vertexColor,
};
