/*
 * Reads asset libraries through the engine's server and sorts light libraries into physical and
 * legacy ones. getLightingLibs builds on loadLightLib, and that on getAssetLibrary, so a missing
 * server makes each of them reject. The getters for loaded assets return new empty maps, so what
 * is derived from them is empty too.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { StoryChaptersState } from "./story-chapters.state";
import { EngineService } from "@app/engine/engine.service";
import { hasLegacyLights, type LightLibrary } from "./light-libraries";

type AssetMap = Record<string, unknown>;

/** Reads libraries of assets, above all lights. */
@Injectable({ providedIn: "root" })
export class AssetService {
  private readonly engineService = inject(EngineService);
  private readonly store = inject(Store);

  async getAssetLibrary(kind: string, libraryId: string, file: string): Promise<unknown> {
    const { server, serverBaseDirectory } = this.engineService;
    // As the method is async, this reaches the caller as a rejected promise, not as a synchronous
    // exception.
    if (!server) throw new Error(`The library "${libraryId}" can't be read: no model is open.`);
    return server.getAssetLibrary(serverBaseDirectory, kind, libraryId, file);
  }

  async loadLightLib(libId: string): Promise<LightLibrary> {
    const asset = (await this.getAssetLibrary("lights", libId, "outline")) as object;
    // The presence of the key decides, whatever its value. The operator in throws on anything but
    // an object, so the outline must be one.
    return { type: "physicalImageLight" in asset ? "physical" : "legacy", libId, asset };
  }

  // The operations from here on have no caller in the application.

  getLightingLibs(libIds: readonly string[]): Promise<LightLibrary[]> {
    // Loads in parallel and keeps the order of the ids; a single failure rejects the whole list.
    return Promise.all(libIds.map((id) => this.loadLightLib(id)));
  }

  /** Always acts on the selected chapter; the chapter id is ignored. */
  setBranchLights(_chapterId: string, libId: string): void {
    const chapter = this.store.selectSnapshot(StoryChaptersState.getSelectedChapter);
    const libraries = chapter && hasLegacyLights(chapter) ? chapter.lights?.libraries : undefined;
    if (!libraries || libraries[0] === libId) return;
    libraries[0] = libId;
    this.enableLightLib(libId);
  }

  enableLightLib(libId: string): void {
    if (Array.isArray(this.getLights()[libId])) console.warn("Enabling of lights in real-time not yet implemented.");
  }

  getAssetNamespaces(): string[] {
    // Takes the part before the first slash, once each: "a/1", "a/2" and "b/1" would give a and b.
    return [...new Set(Object.keys(this.getLoadedAssets()).map((id) => id.split("/")[0]))];
  }

  getGeometries(): AssetMap {
    return {};
  }

  getLoadedAssets(): AssetMap {
    return {};
  }

  getLights(): AssetMap {
    return {};
  }

  getMaterials(): AssetMap {
    return {};
  }

  getMorphs(): AssetMap {
    return {};
  }

  getGeometryCompressionSupported(): boolean {
    return true;
  }

  getTextureCompressionSupported(): boolean {
    return true;
  }
}
