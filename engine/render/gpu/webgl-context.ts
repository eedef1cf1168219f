import { addExtensionsToContext } from "twgl.js";

/** A WebGL 1 context lacks the WebGL 2 members: ask `isWebGL2` before using them. */
export type GLContext = WebGLRenderingContext | WebGL2RenderingContext;

export interface ContextOptions extends WebGLContextAttributes {
  /** The one context kind to request; absent: WebGL 2, then WebGL 1. */
  contextName?: string;
}

const CONTEXT_NAMES = ["webgl2", "webgl", "experimental-webgl"];
const DEFAULT_ATTRIBUTES: WebGLContextAttributes = { antialias: true, powerPreference: "high-performance" };

export function isWebGL2(gl: GLContext): gl is WebGL2RenderingContext {
  return typeof WebGL2RenderingContext !== "undefined" && gl instanceof WebGL2RenderingContext;
}

/** Obtains a context with every supported extension enabled; fails when the canvas gives none. */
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
  addExtensionsToContext(gl as WebGLRenderingContext);
  return gl;
}

/** A context that draws by hardware, or else one that draws by software. */
export function openContext(canvas = document.createElement("canvas"), options: ContextOptions = {}): GLContext {
  if (typeof WebGLRenderingContext === "undefined") throw new Error("Browser does not support WebGL");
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
