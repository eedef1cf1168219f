/*
 * Asks a WebGL context what it offers and turns the answers into plain flags, limits and names.
 * Features that need an extension are tested by requesting it, which also switches it on for that
 * context. The optimization switches can turn a feature off, but they can't claim one that the
 * context lacks.
 */
import { pixelFormats } from "../../scene/pixel-formats";
import type { RendererCapabilities, RendererOptimizations } from "../renderer-types";
import { isTextureFormatSupported } from "./texture-formats";
import { isWebGL2, type GLContext } from "./webgl-context";

const MAX_CLIP_DISTANCES_WEBGL = 0x0d32;

export function readCapabilities(gl: GLContext, optimizations: RendererOptimizations): RendererCapabilities {
  const { enableMultiView = true, enableHardwarePlaneClipping = true } = optimizations;
  const webgl2 = isWebGL2(gl);
  // With the switch off, the extension is not even requested. The limit below is read after this
  // request because the context rejects the parameter until the extension is on.
  const clipping = enableHardwarePlaneClipping && gl.getExtension("WEBGL_clip_cull_distance") !== null;
  const pointSizes = gl.getParameter(gl.ALIASED_POINT_SIZE_RANGE) as Float32Array | null;
  return {
    webGlVersion: webgl2 ? 2 : 1,
    vaoSupported: webgl2 || gl.getExtension("OES_vertex_array_object") !== null,
    textureLODext: gl.getExtension("EXT_shader_texture_lod") !== null,
    maxPointSize: pointSizes?.[1] || 32,
    maxClipDistances: clipping ? (gl.getParameter(MAX_CLIP_DISTANCES_WEBGL) as number) : 0,
    multiView: webgl2 && enableMultiView && gl.getExtension("OCULUS_multiview") !== null,
    preserveDrawingBuffer: gl.getContextAttributes()?.preserveDrawingBuffer ?? false,
  };
}

export function floatBuffersExtension(gl: GLContext): string {
  return isWebGL2(gl) ? "EXT_color_buffer_float" : "WEBGL_color_buffer_float";
}

/** The pixel formats that the context can upload, in the order of the format table. */
export function supportedTextureFormats(gl: GLContext, extensions: readonly string[]): string[] {
  return Object.keys(pixelFormats).filter((name) => isTextureFormatSupported(gl, name, extensions));
}
