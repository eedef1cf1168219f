/*
 * Holds tables of GLSL snippets under chunk names: constants, small functions and built-ins whose
 * spelling depends on the WebGL version, and in a second table the clipping planes. Makers choose
 * their text from the options and reach other chunks through `resolve` or `requires`. The clipping
 * chunks lead from the plane uniforms and the world position to one alpha factor in the fragment
 * stage.
 */
import { uniformChunks } from "../chunk-factories";
import { type ChunkMaker, type ChunkTable, ShaderStage } from "../shader-source";
import { viewSpaceChunks } from "./view-chunks";

const textureCubeLod: ChunkMaker = (_stage, _index, { webGlVersion, textureLODext }) => {
  // The last fallback takes the same arguments, but `textureCube` reads a third one as a bias on
  // the automatic level, not as the level itself.
  if (webGlVersion >= 2) return { symbol: "textureLod" };
  if (!textureLODext) return { symbol: "textureCube" };
  return { symbol: "textureCubeLodEXT", extensions: "#extension GL_EXT_shader_texture_lod : enable" };
};

/** What the lighting and texturing chunks of every program share. */
export const commonChunks: ChunkTable = {
  ...viewSpaceChunks,
  ...uniformChunks({ discardOpaque: "bool", opacity: "float", ambientLightColor: "vec3" }),
  // GLSL ES 3.00 has no built-in `gl_FragColor`, so WebGL 2 needs a declared output.
  gl_FragColor: (_stage, _index, { webGlVersion }) =>
    webGlVersion >= 2 ? { symbol: "outputFragColor", declare: "out vec4 outputFragColor;" } : {},
  extStandardDerivatives: (_stage, _index, { webGlVersion }) =>
    webGlVersion >= 2 ? {} : { extensions: "#extension GL_OES_standard_derivatives : enable" },
  texture2D: (_stage, _index, { webGlVersion }) => ({ symbol: webGlVersion >= 2 ? "texture" : "texture2D" }),
  textureCube: (_stage, _index, { webGlVersion }) => ({ symbol: webGlVersion >= 2 ? "texture" : "textureCube" }),
  textureCubeLod,
  PI: "#define PI 3.141592653589793",
  RECIPROCAL_PI: "#define RECIPROCAL_PI 0.3183098861837907",
  EPSILON: "#define EPSILON 1e-6",
  saturate: "#define saturate(value) clamp(value, 0.0, 1.0)",
  pow2: "#define pow2(value) ((value) * (value))",
  pow5: `
float pow5(float value) {
  float squared = value * value;
  return squared * squared * value;
}
vec3 pow5(vec3 value) {
  vec3 squared = value * value;
  return squared * squared * value;
}`,
  transformMat4: `
vec3 transformMat4(mat4 matrix, vec3 point) {
  return (matrix * vec4(point, 1.0)).xyz;
}`,
};

const clippingPlane: ChunkMaker = (_stage, index) => ({
  symbol: `clippingPlane${index}`,
  requires: "ClippingPlane",
  declare: `uniform ClippingPlane clippingPlane${index};`,
});

const clippingPlaneAlpha: ChunkMaker = (stage, _index, { clips }, resolve) => {
  if (stage === ShaderStage.vert) return undefined;
  const main = ["float clippingTransparency = 0.0;"];
  // The plane that hides most wins. With a fade of 2, a point 0.5 in front of a plane gets
  // transparency 1 - 0.25 = 0.75, so alpha 0.25. A fade of 0 cuts hard at the plane. Without
  // planes alpha stays 1.
  for (let i = 0; i < clips; i++) {
    const plane = resolve("clippingPlane", i);
    const distance = `clippingDistance${i}`;
    main.push(
      `float ${distance} = dot(${resolve("worldPosition4")}, ${plane}.plane);`,
      `clippingTransparency = max(clippingTransparency, ${plane}.fade == 0.0 ? -sign(${distance}) : 1.0 - clamp(${distance} / ${plane}.fade, 0.0, 1.0));`,
    );
  }
  main.push("float clippingPlaneAlpha = 1.0 - clippingTransparency;");
  return { main };
};

export const clippingChunks: ChunkTable = {
  ClippingPlane: "struct ClippingPlane {\n  vec4 plane;\n  float fade;\n};",
  clippingPlane,
  // The w of 1 lets a dot product with a plane add the plane's fourth component, its offset.
  worldPosition4: (_stage, _index, _options, resolve) => ({
    main: `vec4 worldPosition4 = vec4(${resolve("worldPosition")}, 1.0);`,
  }),
  gl_ClipDistance: (_stage, index) => ({
    symbol: `gl_ClipDistance[${index}]`,
    extensions: "#extension GL_ANGLE_clip_cull_distance : require",
  }),
  clippingPlaneAlpha,
};
