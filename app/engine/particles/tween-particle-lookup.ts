import type { TweenParticleLookup } from "./particle.records";

/** The lookup with the given root → id entries set for the chapter. */
export function addEntryForChapter(
  chapterId: string,
  entries: Readonly<Record<string, string>>,
  lookup: TweenParticleLookup,
): TweenParticleLookup {
  return { ...lookup, [chapterId]: { ...lookup[chapterId], ...entries } };
}

/** The lookup under the chapters' new ids; chapters that the map doesn't name keep theirs. */
export function updateChapterIds(
  lookup: TweenParticleLookup,
  chapterMap: Readonly<Record<string, string>>,
): TweenParticleLookup {
  return Object.fromEntries(Object.entries(lookup).map(([id, entries]) => [chapterMap[id] ?? id, entries]));
}
