import type { ChapterDefinition, Story } from "../open/story.records";

type LitChapter = Pick<ChapterDefinition, "lightLibraryId" | "lights" | "environment">;

export interface LightLibrary {
  type: "physical" | "legacy";
  /** owner and name, joined by "/" */
  libId: string;
  /** the library's outline, once loaded */
  asset?: unknown;
}

export function hasLightLibraryId(chapter: LitChapter): boolean {
  return "lightLibraryId" in chapter;
}

export function hasLegacyLights({ lights, environment }: LitChapter): boolean {
  return Array.isArray(lights?.libraries) || Object.keys(environment ?? {}).length > 0;
}

/** A chapter that leaves its light to its story takes it along, before the story gets further libraries. */
export function keepLights<T extends LitChapter>(chapter: T, { assetLibraries }: Pick<Story, "assetLibraries">): T {
  const hasOwnLights = hasLegacyLights(chapter) && Object.keys(chapter.lights ?? {}).length > 0;
  if (hasLightLibraryId(chapter) || hasOwnLights) return chapter;
  return { ...chapter, lights: { libraries: [...(assetLibraries?.lights ?? [])], lights: [] } };
}

export function getChapterLightLibrary(chapter: LitChapter): LightLibrary | null {
  if (hasLightLibraryId(chapter)) return { type: "physical", libId: chapter.lightLibraryId ?? "" };
  const libId = hasLegacyLights(chapter) ? chapter.lights?.libraries?.[0] : undefined;
  return libId === undefined ? null : { type: "legacy", libId };
}

/** The light libraries that a story lists and those that its chapters use, each once. */
export function getLightLibraryIds(story: Partial<Pick<Story, "assetLibraries">>, chapters: LitChapter[]): string[] {
  const ids = [
    ...(story.assetLibraries?.lights ?? []),
    ...chapters.map((chapter) => getChapterLightLibrary(chapter)?.libId),
  ];
  return [...new Set(ids.filter((id) => !!id))] as string[];
}
