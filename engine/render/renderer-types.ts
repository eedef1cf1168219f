import type { Material } from "../scene/materials";
import type { ContextOptions, GLContext } from "./gpu/webgl-context";

export interface RendererOptimizations {
  /** Draws both eyes of a headset at once (default). */
  enableMultiView?: boolean;
  /** Lets the hardware cut at clipping planes (default). */
  enableHardwarePlaneClipping?: boolean;
  /** Computes the environment BRDF in the shader instead of reading the lookup texture. */
  computeBRDF?: boolean;
}

/** Any other member is a context attribute, for example `preserveDrawingBuffer`. */
export interface RendererOptions extends ContextOptions {
  /** An existing context to draw with. The caller remains its owner. */
  gl?: GLContext;
  /** Where software draws, a canvas that isn't in the page yet is replaced by a copy: the renderer's `canvas`. */
  canvas?: HTMLCanvasElement;
  optimizations?: RendererOptimizations;
}

/** Fixed for the life of a renderer, and part of every program's options. */
export interface RendererCapabilities {
  webGlVersion: 1 | 2;
  vaoSupported: boolean;
  textureLODext: boolean;
  maxPointSize: number;
  maxClipDistances: number;
  multiView: boolean;
  preserveDrawingBuffer: boolean;
}

/** Counters, updated in place. */
export interface RendererStats {
  geometries: number;
  meshes: number;
  materials: number;
  materialTypes: Record<Exclude<Material["type"], "">, number>;
  vaos: number;
  textures: number;
  drawCalls: number;
  drawVertices: number;
  /** Milliseconds of the last frame on the main thread. */
  cpuTime: number;
  gpuTime: number;
  postProcessTime: number;
}

export function makeStats(): RendererStats {
  return {
    geometries: 0,
    meshes: 0,
    materials: 0,
    materialTypes: { unlit: 0, phong: 0, metallic: 0, physical: 0 },
    vaos: 0,
    textures: 0,
    drawCalls: 0,
    drawVertices: 0,
    cpuTime: 0,
    gpuTime: 0,
    postProcessTime: 0,
  };
}
