import { EventEmitter } from "../../core/event-emitter";
import { LegacyMaterial, type Material } from "../../scene/materials";
import { ResourceCache } from "../../core/resource-cache";
import type { CubeTexture } from "../../scene/textures";
import type { UniformRecord } from "./program-uniforms";
import type { CubeTextureCache } from "../gpu/texture-caches";

/** One uniform record for each material, shared by all meshes that use it. The material's program fills it. */
export class MaterialUniformsCache extends EventEmitter {
  /** Reflection map that was acquired for each record. By the time it is released the material may have another one. */
  private readonly reflections = new Map<Material, CubeTexture>();
  private readonly cache = new ResourceCache<
    [mesh: object, material: Material | undefined],
    UniformRecord | null,
    Material | undefined
  >({
    key: (_mesh, material) => material,
    create: (_mesh, material) => (material ? this.create(material) : null),
    release: (_record: UniformRecord | null, material: Material | undefined) => this.free(material),
  });

  constructor(private readonly cubeTextures: CubeTextureCache) {
    super();
  }

  get(mesh: object, material: Material | undefined): UniformRecord | null {
    return this.cache.get(mesh, material);
  }

  release(mesh: object, material: Material | undefined): void {
    this.cache.release(mesh, material);
  }

  freeUnused(): void {
    this.cache.purge();
  }

  /** Releases every record at once; the cache stays in use. */
  override destroy(): void {
    this.cache.destroy();
  }

  private create(material: Material): UniformRecord {
    const record: UniformRecord = {};
    const texture = material instanceof LegacyMaterial ? material.reflectionMap?.texture : undefined;
    if (texture) {
      record["reflectionMap"] = this.cubeTextures.acquire(material, texture)?.webglTexture ?? null;
      this.reflections.set(material, texture);
    }
    this.emit("create", { material });
    return record;
  }

  private free(material: Material | undefined): void {
    if (!material) return;
    const texture = this.reflections.get(material);
    if (texture) this.cubeTextures.release(material, texture);
    this.reflections.delete(material);
    this.emit("release", { material });
  }
}
