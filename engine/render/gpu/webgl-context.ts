/** A WebGL 1 context lacks the WebGL 2 members: ask `isWebGL2` before using them. */
export type GLContext = WebGLRenderingContext | WebGL2RenderingContext;

export interface ContextOptions extends WebGLContextAttributes {
  /** The one context kind to request; absent: WebGL 2, then WebGL 1. */
  contextName?: string;
}

const CONTEXT_NAMES = ["webgl2", "webgl", "experimental-webgl"];
/** Texture formats aren't listed: whoever uses one enables its extension. */
const EXTENSIONS = [
  "ANGLE_instanced_arrays",
  "EXT_blend_minmax",
  "EXT_color_buffer_float",
  "EXT_color_buffer_half_float",
  "EXT_frag_depth",
  "EXT_shader_texture_lod",
  "OES_element_index_uint",
  "OES_standard_derivatives",
  "OES_texture_float",
  "OES_texture_float_linear",
  "OES_texture_half_float",
  "OES_texture_half_float_linear",
  "OES_vertex_array_object",
  "WEBGL_color_buffer_float",
  "WEBGL_depth_texture",
  "WEBGL_draw_buffers",
];
const DEFAULT_ATTRIBUTES: WebGLContextAttributes = { antialias: true, powerPreference: "high-performance" };
/** Renderer strings of software renderers, which the context attribute doesn't always report. */
const SOFTWARE_RENDERER = /\b(SwiftRenderer|SwiftShader|llvmpipe|Microsoft Basic Render|Apple Software Renderer)\b/;

export function isWebGL2(gl: GLContext): gl is WebGL2RenderingContext {
  return typeof WebGL2RenderingContext !== "undefined" && gl instanceof WebGL2RenderingContext;
}

/**
 * Enables what the engine needs beyond the core of WebGL, which a restored context has forgotten. Under WebGL 1 the
 * members get their WebGL 2 names: `drawArraysInstancedANGLE` is called as `drawArraysInstanced`.
 */
export function enableExtensions(gl: GLContext): void {
  const context = gl as unknown as Record<string, unknown>;
  for (const name of EXTENSIONS) {
    const extension = gl.getExtension(name) as Record<string, unknown> | null;
    const suffix = new RegExp(`_?${name.split("_")[0]}$`);
    for (const key in extension) {
      const member = extension[key];
      context[key.replace(suffix, "")] ??= typeof member === "function" ? member.bind(extension) : member;
    }
  }
}

/** Obtains a context with the extensions that the engine needs; fails when the canvas gives none. */
export function createWebGLContext(
  canvas: HTMLCanvasElement | OffscreenCanvas,
  { contextName, ...attributes }: ContextOptions = {},
): GLContext {
  let reason = "unknown error";
  const note = (event: Event) => {
    reason = (event as WebGLContextEvent).statusMessage ?? "";
  };
  canvas.addEventListener("webglcontextcreationerror", note);
  let gl: GLContext | null = null;
  for (const name of contextName ? [contextName] : CONTEXT_NAMES) {
    gl = canvas.getContext(name as "webgl2", { ...DEFAULT_ATTRIBUTES, ...attributes }) as GLContext | null;
    if (gl) break;
  }
  canvas.removeEventListener("webglcontextcreationerror", note);
  if (!gl) throw new Error(`Unable to initialize WebGL: ${reason}`);
  enableExtensions(gl);
  return gl;
}

/** Whether the context is known to be drawn by software. */
export function isDrawnBySoftware(gl: GLContext): boolean {
  const info = gl.getExtension("WEBGL_debug_renderer_info");
  return info !== null && SOFTWARE_RENDERER.test(String(gl.getParameter(info.UNMASKED_RENDERER_WEBGL)));
}

/** Whether the context may be drawn by software. */
export function hasPerformanceCaveat(gl: GLContext): boolean {
  return gl.getContextAttributes()?.failIfMajorPerformanceCaveat !== true || isDrawnBySoftware(gl);
}

/**
 * A context that draws by hardware, or else one that draws by software. Multisampling makes software several times
 * slower, so there it is left out, unless `antialias` asks for it. Since a context keeps its attributes, the new one
 * belongs to a copy of the canvas; one that is in the page already, where others know it, is never replaced.
 */
export function openContext(canvas = document.createElement("canvas"), options: ContextOptions = {}): GLContext {
  if (typeof WebGLRenderingContext === "undefined") throw new Error("Browser does not support WebGL");
  const gl = openFastest(canvas, options);
  if (canvas.isConnected || options.antialias !== undefined || !isWebGL2(gl) || !isDrawnBySoftware(gl)) return gl;
  gl.getExtension("WEBGL_lose_context")?.loseContext();
  return openFastest(canvas.cloneNode() as HTMLCanvasElement, { ...options, antialias: false });
}

function openFastest(canvas: HTMLCanvasElement, options: ContextOptions): GLContext {
  try {
    return createWebGLContext(canvas, { ...options, failIfMajorPerformanceCaveat: true });
  } catch {
    return createWebGLContext(canvas, { ...options, failIfMajorPerformanceCaveat: false });
  }
}

/** The context's canvas; fails for an `OffscreenCanvas`, which has no CSS size to draw at. */
export function pageCanvas(gl: GLContext): HTMLCanvasElement {
  const { canvas } = gl;
  if (canvas instanceof HTMLCanvasElement) return canvas;
  throw new Error(`canvas type ${(canvas as object | undefined)?.constructor?.name ?? "unknown"} not supported.`);
}
