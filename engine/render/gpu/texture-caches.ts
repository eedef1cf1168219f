import { EventEmitter } from "../../core/event-emitter";
import { ResourceCache } from "../../core/resource-cache";
import type { CubeTexture } from "../../scene/textures";
import { TextureBinding, type EngineTexture } from "./texture-binding";
import type { GLContext } from "./webgl-context";

const reported = new WeakSet<EngineTexture>();

/** Shares one GPU texture among all owners of an engine texture. */
class BindingCache<Owner, T extends EngineTexture> extends EventEmitter {
  private readonly cache: ResourceCache<[owner: Owner, texture: T], TextureBinding | null>;

  constructor(private readonly gl: GLContext) {
    super();
    this.cache = new ResourceCache<[owner: Owner, texture: T], TextureBinding | null>({
      key: (_owner, texture) => texture,
      create: (_owner, texture) => {
        if (!texture) return null;
        const binding = new TextureBinding(gl, texture);
        this.emit("create", { texture });
        return binding;
      },
      release: (binding: TextureBinding | null) => {
        binding?.destroy();
        if (binding) this.emit("release", { binding });
      },
    });
  }

  get(owner: Owner, texture: T): TextureBinding | null {
    return this.cache.get(owner, texture);
  }

  /**
   * `get` and upload at once, for places where one bad texture must not stop the rest: a texture that the
   * device can't take is reported and left out.
   */
  acquire(owner: Owner, texture: T): TextureBinding | null {
    // A binding made in a lost context would stay cached without its image; owners acquire again on restoration.
    if (this.gl.isContextLost()) return null;
    try {
      const binding = this.get(owner, texture);
      binding?.update();
      return binding;
    } catch (error) {
      if (!reported.has(texture)) console.error(`Texture "${texture.name}" is left out.`, error);
      reported.add(texture);
      return null;
    }
  }

  release(owner: Owner, texture: T): void {
    this.cache.release(owner, texture);
  }

  freeUnused(): void {
    this.cache.purge();
  }

  /** Frees every texture at once; the cache stays in use. */
  override destroy(): void {
    this.cache.destroy();
  }
}

/** Textures of materials; the owner is the render item. */
export class TextureResourceCache extends BindingCache<object, EngineTexture> {}

/** Environment textures; the owner is a slot's name or a material with its own reflection map. */
export class CubeTextureCache extends BindingCache<object | string, CubeTexture> {}
