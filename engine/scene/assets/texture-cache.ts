/*
 * Loads textures by URL and kind and keeps track of which loads are still wanted. A ResourceCache
 * calls `start` for a new key and `free` when an entry ends, and the promise of a load serves as
 * the entry's identity in both. A load asks the server for a ready image first, then tries the
 * compressed files that the GPU takes, then fetches the image file itself. Since an entry can be
 * freed before its load ends, `start` and `free` both consult `loaded` to decide who destroys the
 * texture.
 */
import { ENABLE_COMPRESSED_TEXTURES } from "../../core/constants";
import { EventEmitter } from "../../core/event-emitter";
import { ResourceCache } from "../../core/resource-cache";
import { Texture, type TextureOptions } from "../textures";
import type { AssetServer } from "./asset-server";
import { COMPRESSED_TEXTURE_VARIANTS, type TextureKind, type TextureVariant } from "./texture-variants";
import { loadCompressedTexture, loadImageBlobTexture } from "./image-loading";

export interface TextureCacheOptions extends TextureOptions {
  server: AssetServer;
  /** Names of the pixel formats that the GPU takes. */
  textureFormats: Iterable<string>;
  /** Milliseconds that a texture outlives its last client. */
  timeout?: number;
}

type LoadedTexture = Promise<Texture | undefined>;

/**
 * Shares a story's textures among its materials. Emits "create" and "release" with {texture}.
 */
export class TextureCache extends EventEmitter {
  private readonly server: AssetServer;
  private readonly textureFormats: ReadonlySet<string>;
  private readonly textureOptions: TextureOptions;
  /**
   * Holds a load from its start until it fails or is freed. The value is undefined while loading,
   * so being present in the map, not having a value, tells whether the load is still wanted.
   */
  private readonly loaded = new Map<LoadedTexture, Texture | undefined>();
  private readonly cache: ResourceCache<[client: unknown, url: string, kind: TextureKind], LoadedTexture, string>;

  constructor({ server, textureFormats, timeout, ...textureOptions }: TextureCacheOptions) {
    super();
    this.server = server;
    this.textureFormats = new Set(textureFormats);
    this.textureOptions = textureOptions;
    this.cache = new ResourceCache({
      // The client is left out so that different clients share an entry. The kind is part of it
      // because it decides which compressed files are tried: one URL under two kinds makes two
      // entries.
      key: (_client: unknown, url: string, kind: TextureKind) => `${kind}:${url}`,
      create: (_client: unknown, url: string, kind: TextureKind) => this.start(url, kind),
      release: (texture: LoadedTexture) => this.free(texture),
      timeout,
    });
  }

  /** Loads a texture for a client, which is any token of the caller; `release` takes the same arguments. */
  get(client: unknown, url: string, kind: TextureKind = "color"): LoadedTexture {
    return this.cache.get(client, url, kind);
  }

  release(client: unknown, url: string, kind: TextureKind = "color"): void {
    this.cache.release(client, url, kind);
  }

  override destroy(): void {
    this.cache.destroy();
    super.destroy();
  }

  private start(url: string, kind: TextureKind): LoadedTexture {
    const load = this.load(url, kind);
    this.loaded.set(load, undefined);
    // Attached before the promise is handed out, so `loaded` is up to date when a client's await
    // resumes.
    load.then(
      (texture) => {
        // The entry was freed during the load, so the texture has no owner.
        if (!this.loaded.has(load)) return texture?.destroy();
        this.loaded.set(load, texture);
        this.emit("create", { texture });
      },
      () => {
        // Drops the failed load from the map and the cache. Clients still see the failure, because
        // they hold `load` itself.
        this.loaded.delete(load);
        this.cache.discard(load);
      },
    );
    return load;
  }

  private free(load: LoadedTexture): void {
    const texture = this.loaded.get(load);
    this.loaded.delete(load);
    // Nothing to destroy yet if the load is still running; the handler in `start` finds the entry
    // gone and destroys the texture then.
    if (!texture) return;
    texture.destroy();
    this.emit("release", { texture });
  }

  private async load(url: string, kind: TextureKind): LoadedTexture {
    const image = await this.server.loadImage?.(url);
    const options = { ...this.textureOptions, name: url };
    if (image) return new Texture(image, { ...options, rowOrder: "bottom-up" });
    // One at a time, in order of preference: the next file is requested only if the one before
    // gave no texture.
    for (const variant of this.variants(kind)) {
      const texture = await this.loadVariant(url, variant, options);
      if (texture) return texture;
    }
    const response = await this.server.fetch(url, "texture");
    return loadImageBlobTexture(await response.arrayBuffer(), options);
  }

  private variants(kind: TextureKind): TextureVariant[] {
    const variants = Object.hasOwn(COMPRESSED_TEXTURE_VARIANTS, kind) ? COMPRESSED_TEXTURE_VARIANTS[kind] : undefined;
    if (!variants) throw new Error(`Unknown texture kind: ${kind}`);
    // An empty list sends `load` straight on to the plain image file.
    return ENABLE_COMPRESSED_TEXTURES ? variants.filter(({ format }) => this.textureFormats.has(format)) : [];
  }

  private async loadVariant(url: string, variant: TextureVariant, options: TextureOptions): LoadedTexture {
    // For "/a/skin.png", the variant "-dxt1.dds" gives "/a/skin-dxt1.dds". A URL with another
    // ending keeps it before the postfix.
    const variantUrl = url.replace(/\.(jpg|jpeg|png)$/, "") + variant.fileNamePostfix;
    try {
      const response = await this.server.fetch(variantUrl, "texture");
      const { levels, format } = await loadCompressedTexture({
        blob: await response.arrayBuffer(),
        type: variant.fileExtension,
      });
      if (options.rowOrder === "top-down") console.warn("Compressed textures cannot be flipped");
      return new Texture(levels, { ...options, rowOrder: "bottom-up", format });
    } catch (error) {
      // A variant that can't be fetched or read is not fatal: undefined makes `load` go on to the
      // next one.
      console.warn("Failed to load compressed texture", variantUrl, error);
      return undefined;
    }
  }
}
