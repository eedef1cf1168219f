/*
 * Collects what the browser's GPU interfaces offer into one record of plain values. The WebGL part
 * asks a context for its extensions, parameters and shader precisions; the WebGPU part asks the
 * browser for an adapter and reads its features and limits. Either part is null when its interface
 * gives no answer. The WebGL probe switches extensions on as it goes, so when the given context is
 * a WebGL 2 one, it keeps them enabled afterwards.
 */
import { hasPerformanceCaveat, isWebGL2, type GLContext } from "./webgl-context";

type ParameterValue = number | string | boolean | null | number[] | boolean[];

interface PrecisionFormat {
  rangeMin: number;
  rangeMax: number;
  precision: number;
}

export interface WebGLCapabilities {
  version: 1 | 2;
  antialias: boolean;
  /** The context may be drawn by software. */
  perfCaveat: boolean;
  params: Record<string, ParameterValue>;
  extensions: { supported: string[]; capabilities: Record<string, Record<string, unknown>> };
  shaderPrecision: Record<"vertex" | "fragment", Record<string, PrecisionFormat>>;
}

export interface WebGPUCapabilities {
  canvasFormat: string;
  architecture: string;
  vendor: string;
  perfCaveat: boolean;
  features: string[];
  limits: Record<string, number>;
}

/** Sent as it is to the GPU analytics: the key names are a wire format. */
export interface GPUCapabilities {
  webgl: WebGLCapabilities | null;
  webgpu: WebGPUCapabilities | null;
}

const WEBGL1_PARAMETERS = [
  "ALIASED_LINE_WIDTH_RANGE",
  "ALIASED_POINT_SIZE_RANGE",
  "ALPHA_BITS",
  "BLUE_BITS",
  "DEPTH_BITS",
  "GREEN_BITS",
  "MAX_COMBINED_TEXTURE_IMAGE_UNITS",
  "MAX_CUBE_MAP_TEXTURE_SIZE",
  "MAX_FRAGMENT_UNIFORM_VECTORS",
  "MAX_RENDERBUFFER_SIZE",
  "MAX_TEXTURE_IMAGE_UNITS",
  "MAX_TEXTURE_SIZE",
  "MAX_VARYING_VECTORS",
  "MAX_VERTEX_ATTRIBS",
  "MAX_VERTEX_TEXTURE_IMAGE_UNITS",
  "MAX_VERTEX_UNIFORM_VECTORS",
  "MAX_VIEWPORT_DIMS",
  "RED_BITS",
  "SAMPLE_COVERAGE_VALUE",
  "SAMPLES",
  "STENCIL_BITS",
  "SUBPIXEL_BITS",
  "VENDOR",
  "RENDERER",
  "VERSION",
  "SHADING_LANGUAGE_VERSION",
  "COMPRESSED_TEXTURE_FORMATS",
  "SAMPLE_BUFFERS",
];

/**
 * Constants that exist only on a WebGL 2 context belong here and not in the shorter list, because
 * each name is looked up on the context itself.
 */
const WEBGL2_PARAMETERS = [
  ...WEBGL1_PARAMETERS,
  "MAX_3D_TEXTURE_SIZE",
  "MAX_ARRAY_TEXTURE_LAYERS",
  "MAX_COLOR_ATTACHMENTS",
  "MAX_COMBINED_FRAGMENT_UNIFORM_COMPONENTS",
  "MAX_COMBINED_UNIFORM_BLOCKS",
  "MAX_COMBINED_VERTEX_UNIFORM_COMPONENTS",
  "MAX_DRAW_BUFFERS",
  "MAX_ELEMENT_INDEX",
  "MAX_ELEMENTS_INDICES",
  "MAX_ELEMENTS_VERTICES",
  "MAX_FRAGMENT_INPUT_COMPONENTS",
  "MAX_FRAGMENT_UNIFORM_BLOCKS",
  "MAX_FRAGMENT_UNIFORM_COMPONENTS",
  "MAX_PROGRAM_TEXEL_OFFSET",
  "MAX_SAMPLES",
  "MAX_SERVER_WAIT_TIMEOUT",
  "MAX_TEXTURE_LOD_BIAS",
  "MAX_TRANSFORM_FEEDBACK_INTERLEAVED_COMPONENTS",
  "MAX_TRANSFORM_FEEDBACK_SEPARATE_ATTRIBS",
  "MAX_TRANSFORM_FEEDBACK_SEPARATE_COMPONENTS",
  "MAX_UNIFORM_BLOCK_SIZE",
  "MAX_UNIFORM_BUFFER_BINDINGS",
  "MAX_VARYING_COMPONENTS",
  "MAX_VERTEX_OUTPUT_COMPONENTS",
  "MAX_VERTEX_UNIFORM_BLOCKS",
  "MAX_VERTEX_UNIFORM_COMPONENTS",
  "MIN_PROGRAM_TEXEL_OFFSET",
];

/** Extension name → keys of its record; each value is the context parameter that the key names. */
const EXTENSION_PARAMETERS: Record<string, Record<string, string>> = {
  OES_standard_derivatives: { FRAGMENT_SHADER_DERIVATIVE_HINT_OES: "FRAGMENT_SHADER_DERIVATIVE_HINT_OES" },
  WEBGL_draw_buffers: {
    MAX_COLOR_ATTACHMENTS_WEBGL: "MAX_COLOR_ATTACHMENTS_WEBGL",
    MAX_DRAW_BUFFERS_WEBGL: "MAX_DRAW_BUFFERS_WEBGL",
  },
  WEBGL_debug_renderer_info: {
    UNMASKED_VENDOR_WEBGL: "UNMASKED_VENDOR_WEBGL",
    UNMASKED_RENDERER_WEBGL: "UNMASKED_RENDERER_WEBGL",
  },
  WEBGL_compressed_texture_astc: {},
  EXT_texture_filter_anisotropic: { anisotropy: "MAX_TEXTURE_MAX_ANISOTROPY_EXT" },
  WEBGL_clip_cull_distance: {
    MAX_CLIP_DISTANCES_WEBGL: "MAX_CLIP_DISTANCES_WEBGL",
    MAX_CULL_DISTANCES_WEBGL: "MAX_CULL_DISTANCES_WEBGL",
    MAX_COMBINED_CLIP_AND_CULL_DISTANCES_WEBGL: "MAX_COMBINED_CLIP_AND_CULL_DISTANCES_WEBGL",
  },
};

const PRECISIONS = ["LOW_FLOAT", "MEDIUM_FLOAT", "HIGH_FLOAT", "LOW_INT", "MEDIUM_INT", "HIGH_INT"] as const;

/**
 * Limits are copied by name. One that the adapter doesn't have becomes undefined, and JSON leaves
 * such a key out.
 */
const WEBGPU_LIMITS = [
  "maxTextureDimension1D",
  "maxTextureDimension2D",
  "maxTextureDimension3D",
  "maxTextureArrayLayers",
  "maxBindGroups",
  "maxBindingsPerBindGroup",
  "maxDynamicUniformBuffersPerPipelineLayout",
  "maxDynamicStorageBuffersPerPipelineLayout",
  "maxSampledTexturesPerShaderStage",
  "maxSamplersPerShaderStage",
  "maxStorageBuffersPerShaderStage",
  "maxStorageTexturesPerShaderStage",
  "maxUniformBuffersPerShaderStage",
  "maxUniformBufferBindingSize",
  "maxStorageBufferBindingSize",
  "minUniformBufferOffsetAlignment",
  "minStorageBufferOffsetAlignment",
  "maxVertexBuffers",
  "maxBufferSize",
  "maxVertexAttributes",
  "maxVertexBufferArrayStride",
  "maxInterStageShaderComponents",
  "maxInterStageShaderVariables",
  "maxColorAttachments",
  "maxColorAttachmentBytesPerSample",
  "maxComputeWorkgroupStorageSize",
  "maxComputeInvocationsPerWorkgroup",
  "maxComputeWorkgroupSizeX",
  "maxComputeWorkgroupSizeY",
  "maxComputeWorkgroupSizeZ",
  "maxComputeWorkgroupsPerDimension",
];

/** What the GPU and the browser offer. Missing features are left out; this never fails for them. */
export async function probeGPUCapabilities(gl: GLContext): Promise<GPUCapabilities> {
  // Started first and awaited last, so the adapter request can run while the WebGL probe does its
  // synchronous work.
  const webgpu = probeWebGPU();
  const scratch = isWebGL2(gl) ? null : createScratchContext();
  // If the machine gives no WebGL 2 context, the renderer's own context is probed and the report
  // says version 1.
  const webgl = probeWebGL(scratch ?? gl);
  // Browsers limit the number of live contexts, so the extra one is given up at once instead of
  // waiting for garbage collection. This has to come after the probe, as a lost context answers
  // with null.
  scratch?.getExtension("WEBGL_lose_context")?.loseContext();
  return { webgl, webgpu: await webgpu };
}

/** A renderer on WebGL 1 still reports the WebGL 2 of its machine. */
function createScratchContext(): WebGL2RenderingContext | null {
  const canvas = document.createElement("canvas");
  const request = (failIfMajorPerformanceCaveat: boolean) =>
    canvas.getContext("webgl2", { powerPreference: "high-performance", failIfMajorPerformanceCaveat });
  // The first request refuses a slow implementation and the second accepts it. A canvas whose
  // request failed has no context yet, so it can be asked again.
  return request(true) ?? request(false);
}

function probeWebGL(gl: GLContext): WebGLCapabilities | null {
  // Null means that the context is lost, and nothing else it answers would be of use.
  const attributes = gl.getContextAttributes();
  if (!attributes) return null;
  const version = isWebGL2(gl) ? 2 : 1;
  const supported = gl.getSupportedExtensions() ?? [];
  // A context lists only the compressed formats whose extensions it has been asked for.
  for (const name of supported) if (name.includes("compress")) gl.getExtension(name);
  // The parameters are read after this and after the loop above, since extensions that are
  // switched on by then affect the list of compressed formats.
  const capabilities = readExtensions(gl, supported);
  return {
    version,
    antialias: attributes.antialias ?? false,
    perfCaveat: hasPerformanceCaveat(gl),
    params: readParameters(gl, version === 2 ? WEBGL2_PARAMETERS : WEBGL1_PARAMETERS),
    extensions: { supported, capabilities },
    shaderPrecision: { vertex: readPrecisions(gl, gl.VERTEX_SHADER), fragment: readPrecisions(gl, gl.FRAGMENT_SHADER) },
  };
}

function readParameters(gl: GLContext, names: string[]): Record<string, ParameterValue> {
  const values: Record<string, ParameterValue> = {};
  for (const name of names) {
    // Typed arrays are turned into plain ones because JSON would write them as objects with
    // numbered keys: a range of 1 to 1024 should be sent as [1,1024]. Empty typed arrays are left
    // out, while other values, null among them, are kept.
    const value: unknown = gl.getParameter(gl[name as keyof GLContext] as number);
    if (!ArrayBuffer.isView(value)) values[name] = value as ParameterValue;
    else if (value.byteLength > 0) values[name] = Array.from(value as Float32Array);
  }
  return values;
}

function readExtensions(gl: GLContext, supported: string[]): Record<string, Record<string, unknown>> {
  const capabilities: Record<string, Record<string, unknown>> = {};
  for (const [name, keys] of Object.entries(EXTENSION_PARAMETERS)) {
    // The extension object carries the constants, so an extension that the context doesn't list
    // gets no record at all.
    const extension = supported.includes(name) ? gl.getExtension(name) : null;
    if (!extension) continue;
    // The record's key can differ from the constant's name: `anisotropy` holds the answer for
    // `MAX_TEXTURE_MAX_ANISOTROPY_EXT`.
    capabilities[name] = Object.fromEntries(
      Object.entries(keys).map(([key, constant]) => [key, gl.getParameter(extension[constant])]),
    );
    // The table has no constants for this extension, so its record starts empty and gets the
    // profiles from a method call. Null stands in when the method is absent, because JSON would
    // drop an undefined value.
    if (name === "WEBGL_compressed_texture_astc") {
      capabilities[name]["supportedProfiles"] = extension.getSupportedProfiles?.() ?? null;
    }
  }
  return capabilities;
}

function readPrecisions(gl: GLContext, stage: number): Record<string, PrecisionFormat> {
  return Object.fromEntries(
    PRECISIONS.map((name) => {
      const format = gl.getShaderPrecisionFormat(stage, gl[name]);
      // A context that gives no format yields zeros, so each of the six names is present for both
      // stages.
      const { rangeMin = 0, rangeMax = 0, precision = 0 } = format ?? {};
      return [name, { rangeMin, rangeMax, precision }];
    }),
  );
}

/** The few members of the WebGPU entry point that the report reads. */
interface GPUEntry {
  getPreferredCanvasFormat(): string;
  requestAdapter(options: { powerPreference: string }): Promise<GPUAdapterLike | null>;
}

interface GPUAdapterLike {
  /**
   * The fallback flag may stand here or on the adapter itself, depending on the browser. The
   * report takes this one first, then the adapter's, and false if neither exists.
   */
  info?: { architecture?: string; vendor?: string; isFallbackAdapter?: boolean };
  isFallbackAdapter?: boolean;
  features: Iterable<string>;
  limits: Record<string, number>;
}

/**
 * Gives null when the browser has no WebGPU, finds no adapter or throws on the way. Errors end
 * here, so the caller can await the result late without handling a rejection.
 */
async function probeWebGPU(): Promise<WebGPUCapabilities | null> {
  const gpu = (navigator as unknown as { gpu?: GPUEntry }).gpu;
  if (!gpu) return null;
  try {
    // Kept inside the try block with the adapter request, since either call may fail on a browser
    // that only exposes the interface.
    const canvasFormat = gpu.getPreferredCanvasFormat();
    const adapter = await gpu.requestAdapter({ powerPreference: "high-performance" });
    if (!adapter) return null;
    // Missing adapter details become empty strings instead of failing the report. The features are
    // sorted because their order in the set carries no meaning, and equal sets then give equal
    // lists.
    return {
      canvasFormat,
      architecture: adapter.info?.architecture ?? "",
      vendor: adapter.info?.vendor ?? "",
      perfCaveat: adapter.info?.isFallbackAdapter ?? adapter.isFallbackAdapter ?? false,
      features: [...adapter.features].sort(),
      limits: Object.fromEntries(WEBGPU_LIMITS.map((name) => [name, adapter.limits[name]])),
    };
  } catch {
    return null; // a browser that offers WebGPU without working drivers
  }
}
