import { logLoadFailure } from "../assets/asset-server";
import { ImageLight } from "../image-light";
import { quatFromEulerZYX } from "../../core/math";
import { DEFAULT_LIGHT_LIBRARY, type LightLibrary } from "./light-library";
import type { StoryAssetLoader } from "./story-asset-loader";
import type { ChapterDefinition, StoryDocument } from "./story-document";

const DEGREE = Math.PI / 180;

/** A light library with its image light, read and ready to be applied. */
export interface ReadLightLibrary {
  library: LightLibrary;
  imageLight?: ImageLight;
}

/** The libraries that light a chapter: its own, else the story's, else the built-in one. */
export function lightLibraryIds(definition: ChapterDefinition, story: StoryDocument): string[] {
  const { lightLibraryId, lights } = definition;
  if (lightLibraryId !== undefined) return lightLibraryId ? [lightLibraryId] : [];
  const own = [...new Set(lights?.libraries ?? [])];
  if (own.length > 0) return own;
  const shared = story.assetLibraries?.lights ?? [];
  return shared.length > 0 ? shared : ["default"];
}

async function fetchLightLibrary(loader: StoryAssetLoader, id: string): Promise<LightLibrary> {
  try {
    return (await loader.getAssetLibrary("lights", id, "outline")) as LightLibrary;
  } catch (error) {
    // The chapter fails with the server's error, which doesn't say what was asked for.
    logLoadFailure(`Error loading light library: ${id}`, error);
    throw error;
  }
}

export async function readLightLibrary(loader: StoryAssetLoader, id: string): Promise<ReadLightLibrary> {
  const library = id === "default" ? DEFAULT_LIGHT_LIBRARY : await fetchLightLibrary(loader, id);
  const { physicalImageLight } = library;
  if (!physicalImageLight) return { library };
  const data = await loader.loadImageLight(physicalImageLight.imageLightId);
  if (!data) return { library };
  const imageLight = new ImageLight({ ...data, intensity: physicalImageLight.intensity });
  const { rotation } = physicalImageLight;
  if (rotation) {
    const { x = 0, y = 0, z = 0 } = rotation;
    quatFromEulerZYX(imageLight.quaternion, x * DEGREE, y * DEGREE, z * DEGREE);
    imageLight.update("quaternion");
  }
  return { library, imageLight };
}
