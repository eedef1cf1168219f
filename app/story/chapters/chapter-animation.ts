import type { ChapterDefinition } from "../open/story.records";

/** Name of a placeholder clip without an animation. */
const PLACEHOLDER = "dummy";

/** The animation that a tween library or a morph belongs to. */
export const getAnimationName = (assetId: string): string => assetId.split("/")[0];

/** Whether at least one clip of the chapter plays something. */
export function isChapterAnimated({ timelineMap }: Pick<ChapterDefinition, "timelineMap">): boolean {
  return !!timelineMap?.some(({ name, data }) => name !== PLACEHOLDER && data?.timeline !== PLACEHOLDER);
}
