import { capitalize, samplerUniformChunk, uniformChunks, varyingChunk } from "../chunk-factories";
import { type ChunkMaker, type ChunkTable, ShaderStage } from "../shader-source";
import { vertexTransformChunks } from "./vertex-chunks";

const viewIndex: ChunkMaker = (stage, _index, { multiView }) => {
  if (!multiView) return { symbol: "0" };
  if (stage === ShaderStage.frag) throw new Error("multiview viewIndex only allowed in vertex shader");
  return {
    symbol: "gl_ViewID_OVR",
    extensions: "#extension GL_OVR_multiview : require",
    declare: "layout(num_views = 2) in;",
  };
};

/** A camera value: one uniform, or with two views the element of the view that is drawn. */
function cameraChunks(type: string, name: string): ChunkTable {
  return {
    ...samplerUniformChunk(type, `${name}[2]`, `${name}Array`),
    [`v${capitalize(name)}`]: varyingChunk(type, name),
    [name]: (stage, _index, { multiView }, resolve) => {
      if (!multiView) return { declare: `uniform ${type} ${name};` };
      if (stage === ShaderStage.frag) return { symbol: resolve(`v${capitalize(name)}`) };
      return { symbol: `${resolve(`${name}Array`)}[${resolve("viewIndex")}]` };
    },
  };
}

export const multiviewChunks: ChunkTable = {
  ...uniformChunks({ screenResolution: "vec2" }),
  viewIndex,
  ...cameraChunks("mat4", "viewMatrix"),
  ...cameraChunks("mat4", "viewMatrixInverse"),
  ...cameraChunks("vec3", "cameraPosition"),
  ...samplerUniformChunk("mat4", "projectionMatrix[2]", "projectionMatrixArray"),
  projectionMatrix: (_stage, _index, { multiView }, resolve) => {
    if (!multiView) return { declare: "uniform mat4 projectionMatrix;" };
    // Resolved first, so that a fragment stage fails with the message about the view index.
    const view = resolve("viewIndex");
    return { symbol: `${resolve("projectionMatrixArray")}[${view}]` };
  },
};

const screenPosition: ChunkMaker = (stage, _index, _options, resolve) => {
  if (stage === ShaderStage.frag) return { symbol: resolve("vScreenPosition") };
  // Computed from the view position, which lighting needs anyway: uploading a model-view matrix for each mesh and
  // frame would take longer than all other work for the mesh.
  const position = resolve("viewPosition");
  return { main: `vec4 screenPosition = ${resolve("projectionMatrix")} * vec4(${position}, 1.0);` };
};

const worldPosition: ChunkMaker = (stage, _index, { topology }, resolve) => {
  if (stage === ShaderStage.frag && topology !== "points") return { symbol: resolve("vWorldPosition") };
  const position = resolve("modelPosition");
  return { main: `vec3 worldPosition = ${resolve("transformMat4")}(${resolve("modelMatrix")}, ${position});` };
};

const viewPosition: ChunkMaker = (stage, _index, _options, resolve) => {
  if (stage === ShaderStage.frag) return { symbol: resolve("vViewPosition") };
  const position = resolve("worldPosition");
  return { main: `vec3 viewPosition = ${resolve("transformMat4")}(${resolve("viewMatrix")}, ${position});` };
};

const surfaceToView: ChunkMaker = (stage, _index, _options, resolve) => {
  if (stage === ShaderStage.frag) return { main: `vec3 surfaceToView = normalize(${resolve("vSurfaceToView")});` };
  const position = resolve("viewPosition");
  const camera = `${resolve("transformMat4")}(${resolve("viewMatrix")}, ${resolve("cameraPosition")})`;
  return { main: `vec3 surfaceToView = ${camera} - ${position};` };
};

/** The vertex and camera chunks with what follows from both: positions and directions in each space. */
export const viewSpaceChunks: ChunkTable = {
  ...vertexTransformChunks,
  ...multiviewChunks,
  ...cameraChunks("mat4", "modelViewMatrix"),
  vScreenPosition: varyingChunk("vec4", "screenPosition"),
  vWorldPosition: varyingChunk("vec3", "worldPosition"),
  vViewPosition: varyingChunk("vec3", "viewPosition"),
  vSurfaceToView: varyingChunk("vec3", "surfaceToView"),
  screenPosition,
  worldPosition,
  viewPosition,
  normalizedViewPosition: (_stage, _index, _options, resolve) => ({
    main: `vec3 normalizedViewPosition = normalize(${resolve("viewPosition")});`,
  }),
  surfaceToView,
};
