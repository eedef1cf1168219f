import type { AssetLibraryReader } from "../assets/reflection-loader";
import type { TweenLibrary } from "../animation/tween-library";
import { memoizeLoads } from "../../core/functions";
import type { ReflectionMap } from "../materials";
import type { ChapterEnvironment } from "./story-asset-loader";
import type { EnvironmentDefinition } from "./story-document";
import { logLoadFailure, type AssetServer } from "../assets/asset-server";

export function makeLibraryReader(server: AssetServer, baseUrl: string): AssetLibraryReader {
  return memoizeLoads((kind, libraryId, file) => server.getAssetLibrary(baseUrl, kind, libraryId, file));
}

/** The first reflection of each kind that the environment names; a missing one doesn't hold up the others. */
export async function loadChapterReflections(
  environment: EnvironmentDefinition | undefined,
  loadReflection: (reflectionId: string) => Promise<ReflectionMap | undefined>,
): Promise<ChapterEnvironment> {
  const load = async (name: keyof EnvironmentDefinition): Promise<ReflectionMap | undefined> => {
    const id = environment?.[name]?.[0];
    if (!id) return undefined;
    try {
      return await loadReflection(id);
    } catch (error) {
      logLoadFailure(`Error loading reflection map: ${name}`, error);
      return undefined;
    }
  };
  const [lightMap, reflectionMap] = await Promise.all([load("lightMap"), load("reflectionMap")]);
  return { lightMap, reflectionMap };
}

/** Loads a story's tween libraries once for all its chapters; while some are missing, each chapter asks for them again. */
export function makeTweenLoader(ids: string[], read: AssetLibraryReader): () => Promise<Record<string, TweenLibrary>> {
  let pending: Promise<Record<string, TweenLibrary>> | undefined;
  return () =>
    (pending ??= loadTweenLibraries(ids, read).then((libraries) => {
      if (ids.some((id) => !libraries[id])) pending = undefined;
      return libraries;
    }));
}

/** In the order of the story's document; one that fails is left out. */
async function loadTweenLibraries(ids: string[], read: AssetLibraryReader): Promise<Record<string, TweenLibrary>> {
  const libraries = await Promise.all(
    ids.map(async (id) => {
      try {
        return (await read("animations", id, "manifest")) as TweenLibrary;
      } catch (error) {
        logLoadFailure(`Error loading tween library: ${id}`, error);
        return undefined;
      }
    }),
  );
  return Object.fromEntries(ids.flatMap((id, index) => (libraries[index] ? [[id, libraries[index]]] : [])));
}
