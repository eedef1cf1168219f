/*
 * Loads the specular and the irradiance cube map of an image light as one pair and shares the
 * promise of it by base URL and id. The resource cache calls `start` to create an entry and `free`
 * to give it up. Both work on the map `loaded`, whose keys are the loads still wanted, so a light
 * that is freed while it downloads is destroyed on arrival.
 */
import { EventEmitter } from "../../core/event-emitter";
import { ResourceCache } from "../../core/resource-cache";
import type { CubeTexture } from "../textures";
import type { AssetServer } from "./asset-server";
import { loadCubeTexture } from "./image-loading";
import { checkAssetId } from "./paths";
import { IMAGE_LIGHT_VARIANTS } from "./texture-variants";

export interface ImageLightCacheOptions {
  server: AssetServer;
  textureFormats: Iterable<string>;
  timeout?: number;
}

export interface ImageLightTextures {
  specularTexture: CubeTexture;
  irradianceTexture: CubeTexture;
}

type LoadedLight = Promise<ImageLightTextures | undefined>;

/** Shares the pairs of cube maps that light scenes. Emits "create" and "release" with each pair. */
export class ImageLightCache extends EventEmitter {
  private readonly server: AssetServer;
  private readonly textureFormats: ReadonlySet<string>;
  /**
   * A load is a key from its start until it is freed or fails. The value stays undefined while it
   * is under way, and also when the light turns out to be incomplete.
   */
  private readonly loaded = new Map<LoadedLight, ImageLightTextures | undefined>();
  private readonly cache: ResourceCache<[baseUrl: string, imageLightId: string], LoadedLight>;
  private destroyed = false;

  constructor({ server, textureFormats, timeout }: ImageLightCacheOptions) {
    super();
    this.server = server;
    this.textureFormats = new Set(textureFormats);
    this.cache = new ResourceCache({
      create: (baseUrl: string, imageLightId: string) => this.start(baseUrl, imageLightId),
      release: (light: LoadedLight) => this.free(light),
      timeout,
    });
  }

  get(baseUrl: string, imageLightId: string): LoadedLight {
    return this.cache.get(baseUrl, imageLightId);
  }

  release(baseUrl: string, imageLightId: string): void {
    this.cache.release(baseUrl, imageLightId);
  }

  override destroy(): void {
    // Set first, so that a load which finishes without its entry from now on rejects instead of
    // giving undefined.
    this.destroyed = true;
    this.cache.destroy();
    super.destroy();
  }

  private start(baseUrl: string, imageLightId: string): LoadedLight {
    const load: LoadedLight = this.load(baseUrl, imageLightId).then((light) => {
      // No entry means that the light was freed meanwhile: nobody else would destroy its textures.
      if (this.loaded.has(load)) {
        this.loaded.set(load, light);
        this.emit("create", light);
        return light;
      }
      destroyLight(light);
      if (this.destroyed) throw new Error("Canceled loading image light textures.");
      return undefined;
    });
    // Promise callbacks run later than this line, so the check above finds the entry even for a
    // load that is quick.
    this.loaded.set(load, undefined);
    // This handler sits on a side branch; whoever awaits `load` still gets the rejection.
    load.catch(() => {
      this.loaded.delete(load);
      this.cache.discard(load);
    });
    return load;
  }

  private free(load: LoadedLight): void {
    // Undefined while the download runs; the callback in `start` then cleans up.
    const light = this.loaded.get(load);
    this.loaded.delete(load);
    if (!light) return;
    destroyLight(light);
    // Listeners get the pair after its textures are destroyed.
    this.emit("release", light);
  }

  private async load(baseUrl: string, imageLightId: string): LoadedLight {
    const path = `${baseUrl}content/states/${checkAssetId(imageLightId).replace(/\.hdr$/, "")}`;
    const [specularTexture, irradianceTexture] = await Promise.all([
      this.loadComponent(`${path}-specular`),
      this.loadComponent(`${path}-diffuse-irradiance`),
    ]);
    // A light needs both maps; a lone one is destroyed below, as no caller would ever get hold of
    // it.
    if (specularTexture && irradianceTexture) return { specularTexture, irradianceTexture };
    console.warn("Missing image-based light component", imageLightId);
    specularTexture?.destroy();
    irradianceTexture?.destroy();
    return undefined;
  }

  private async loadComponent(path: string): Promise<CubeTexture | undefined> {
    // The order of the variants is the order of preference: a failed file only leads on to the
    // next supported format.
    for (const { format, fileNamePostfix } of IMAGE_LIGHT_VARIANTS) {
      if (!this.textureFormats.has(format)) continue;
      try {
        // Without `await` here a rejection would pass by the catch and end the search.
        return await loadCubeTexture(this.server, path + fileNamePostfix);
      } catch (error) {
        console.warn("Failed to load environment light image", path + fileNamePostfix, error);
      }
    }
    return undefined;
  }
}

function destroyLight(light: ImageLightTextures | undefined): void {
  light?.specularTexture.destroy();
  light?.irradianceTexture.destroy();
}
