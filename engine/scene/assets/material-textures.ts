import type { Material, ReflectionMap } from "../materials";
import type { Texture } from "../textures";
import type { AssetServer } from "./asset-server";
import { checkAssetId, joinPath, toSourcePath } from "./paths";
import type { AssetLibraryReader } from "./reflection-loader";
import type { TextureCache } from "./texture-cache";
import type { TextureKind } from "./texture-variants";

/** What material loaders need of their story. */
export interface MaterialContext {
  baseUrl: string;
  textureCache: TextureCache;
  server?: AssetServer;
  /** Reads an asset library's file once for the whole story. */
  getAssetLibrary?: AssetLibraryReader;
  /** Loads a reflection once for the whole story, which also destroys it. Without it each material has its own. */
  loadReflection?: (reflectionId: string) => Promise<ReflectionMap | undefined>;
}

/** The folder of a material's image files. */
export function materialFolder(materialId: string): string {
  const [, owner, name] = /^([^/]+)\/([^/.]+)/.exec(checkAssetId(materialId)) ?? [];
  if (!owner) throw new Error(`Unable to parse material id "${materialId}"`);
  return `content/states/${owner}/materials/${name}/`;
}

/** The textures that one material holds of the cache, until the material is destroyed. */
export class MaterialTextures {
  private readonly held: [url: string, kind: TextureKind][] = [];

  constructor(private readonly context: MaterialContext) {}

  /** The texture, or nothing (with a warning) when there is none to be had. */
  async load(path: string, kind: TextureKind): Promise<Texture | undefined> {
    let url = path;
    try {
      url = joinPath(this.context.baseUrl, toSourcePath(path));
      if (!this.held.some(([heldUrl, heldKind]) => heldUrl === url && heldKind === kind)) this.held.push([url, kind]);
      const texture = await this.context.textureCache.get(this, url, kind);
      if (!texture) console.warn("Error loading image", url);
      return texture;
    } catch (error) {
      console.warn("Error loading image", url, error);
      return undefined;
    }
  }

  /** Releases the textures when the material is destroyed. */
  attachTo<M extends Material>(material: M): M {
    material.on("destroy", () => this.release());
    return material;
  }

  release(): void {
    for (const [url, kind] of this.held.splice(0)) this.context.textureCache.release(this, url, kind);
  }
}
