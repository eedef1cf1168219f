/*
 * Builds the GPU caches for one WebGL context, hands them to one another where they depend on each
 * other, and gives them a common life cycle. Counting works by listening: `count` subscribes to
 * create and release events, so resources made before it runs are missing from the statistics.
 * `freeUnused` trims while drawing goes on, whereas `release` also empties the programs, the
 * rehearsal and the item buffer. What the context can't offer is held as null and skipped.
 */
import type { mat3, mat4 } from "gl-matrix";
import type { KestrovaneGeometry } from "../../scene/geometry";
import type { Material } from "../../scene/materials";
import { ResourceCache } from "../../core/resource-cache";
import { GeometryBufferCache } from "./geometry-buffer-cache";
import { ItemUniformBuffer } from "../uniforms/item-uniform-buffer";
import { MaterialUniformsCache } from "../uniforms/material-uniforms-cache";
import type { GeometryUniforms } from "../render-item";
import type { RendererStats } from "../renderer-types";
import type { GLStateTracker } from "./gl-state-tracker";
import { ProgramRehearsal } from "./program-rehearsal";
import { ShaderResourceCache, type OptionExtender } from "./shader-resource-cache";
import { CubeTextureCache, TextureResourceCache } from "./texture-caches";
import { VertexArrayCache } from "./vertex-array-cache";
import { isWebGL2, type GLContext } from "./webgl-context";

/** Every GPU object that meshes share, in caches that free what nobody uses any more. */
export class GPUResources {
  readonly geometryBufferCache: GeometryBufferCache;
  readonly shaderResourceCache: ShaderResourceCache;
  readonly textureResourceCache: TextureResourceCache;
  readonly cubeTextureCache: CubeTextureCache;
  readonly materialUniformsCache: MaterialUniformsCache;
  /**
   * Null where vertex arrays aren't supported, hence the optional calls below.
   */
  readonly vaoCache: VertexArrayCache | null;
  /**
   * Null on WebGL 1, which has no uniform buffers; item values are loose uniforms there.
   */
  readonly itemUniforms: ItemUniformBuffer | null;
  readonly rehearsal: ProgramRehearsal;
  /**
   * Keyed by the geometry alone: meshes that share one also share its entry, and the mesh argument
   * is ignored.
   */
  readonly geometryUniformsCache = new ResourceCache<
    [mesh: object, geometry: KestrovaneGeometry],
    GeometryUniforms,
    KestrovaneGeometry
  >({
    key: (_mesh, geometry) => geometry,
    create: (_mesh, geometry) => geometryUniforms(geometry),
  });

  constructor(gl: GLContext, glState: GLStateTracker, extendOptions: OptionExtender, vaoSupported: boolean) {
    this.geometryBufferCache = new GeometryBufferCache(gl);
    // Has to exist before the shader cache, which asks it for rehearsed programs.
    this.rehearsal = new ProgramRehearsal(gl, glState);
    this.shaderResourceCache = new ShaderResourceCache(gl, extendOptions, this.rehearsal);
    this.textureResourceCache = new TextureResourceCache(gl);
    this.cubeTextureCache = new CubeTextureCache(gl);
    this.materialUniformsCache = new MaterialUniformsCache(this.cubeTextureCache);
    this.vaoCache = vaoSupported ? new VertexArrayCache(gl) : null;
    this.itemUniforms = isWebGL2(gl) ? new ItemUniformBuffer(gl) : null;
  }

  /** Updates the counters from the caches' events. `materialsChanged` runs after the material counters changed. */
  count(stats: RendererStats, materialsChanged: () => void): void {
    // Call `count` once per stats object: a second call would add a second set of listeners and
    // count everything twice.
    this.geometryBufferCache.on("create", () => stats.geometries++);
    this.geometryBufferCache.on("release", () => stats.geometries--);
    this.vaoCache?.on("create", () => stats.vaos++);
    this.vaoCache?.on("release", () => stats.vaos--);
    for (const cache of [this.textureResourceCache, this.cubeTextureCache]) {
      cache.on("create", () => stats.textures++);
      cache.on("release", () => stats.textures--);
    }
    // Makes one listener per direction: with 1 it counts a material in, with -1 out again.
    const countMaterial =
      (change: number) =>
      ({ material }: { material: Material }) => {
        stats.materials += change;
        // A material without a type counts in the total only, so the total can exceed the sum over
        // the types.
        if (material.type) stats.materialTypes[material.type] += change;
        materialsChanged();
      };
    this.materialUniformsCache.on("create", countMaterial(1));
    this.materialUniformsCache.on("release", countMaterial(-1));
  }

  /** Frees what no mesh uses any more; programs stay, since compiling is slow. */
  freeUnused(): void {
    const { geometryBufferCache, textureResourceCache, materialUniformsCache, cubeTextureCache, vaoCache } = this;
    for (const cache of [
      vaoCache,
      geometryBufferCache,
      textureResourceCache,
      materialUniformsCache,
      cubeTextureCache,
    ]) {
      cache?.freeUnused();
    }
    // The cache's keys are geometries, so unused entries keep vertex data in memory.
    this.geometryUniformsCache.purge();
  }

  /** Frees every GPU object at once; the caches stay in use, for example after a restored context. */
  release(): void {
    this.geometryBufferCache.destroy();
    this.shaderResourceCache.destroy();
    // Stops a rehearsal that hasn't drawn yet and deletes the programs nobody asked for. Those
    // handed to the shader cache have left the rehearsal's spare ones, so none is deleted by both.
    this.rehearsal.end();
    this.textureResourceCache.destroy();
    this.materialUniformsCache.destroy();
    this.cubeTextureCache.destroy();
    this.geometryUniformsCache.destroy();
    this.vaoCache?.destroy();
    this.itemUniforms?.destroy();
  }
}

/**
 * Matrices that decode packed positions and UVs, or null where the attribute has no data or no
 * matrix. `geometryBits` in the program signature tests the same conditions; keep both alike, or a
 * shader variant and its uniforms disagree. The result refers to the geometry's own matrices, not
 * to copies.
 */
function geometryUniforms({ attributes: { position, texcoord } }: KestrovaneGeometry): GeometryUniforms {
  return {
    decodePositions: (position?.data && (position.decodeMat as mat4 | undefined)) ?? null,
    decodeUVs: (texcoord?.data && (texcoord.decodeMat as mat3 | undefined)) ?? null,
  };
}
