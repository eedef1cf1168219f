/** Chapter pictures: what a chapter shows, drawn from its own camera. */
import type { Picture } from "../jobs.ts";
import type { Point } from "../shapes/vectors.ts";
import { type Camera, FIELD_OF_VIEW } from "./camera.ts";
import { type ChapterPlan, DAY } from "./document.ts";
import { shownParts, type Stage } from "./stage.ts";

/** A made story: its saved document, and the pictures that it refers to. */
export interface Sample {
  id: string;
  document: Record<string, unknown>;
  /** By their paths below the story's folder of each size. */
  pictures: Picture[];
}

const chapterPicture = ({ id }: ChapterPlan): string => `chapters/${id}.jpg`;
const COVER = "index.jpg";

export function picture(stage: Stage, plan: ChapterPlan, files: string[], camera: Camera = plan.camera): Picture {
  const [inner, outer] = (plan.colors ?? DAY).map((color) => color.map((v) => v / 255) as unknown as Point);
  return {
    files,
    items: shownParts(stage, plan).map(({ part: { recipe, mirrored, tissue }, opacity = 1, tint }) => ({
      mesh: stage.surfaces.of({ id: recipe.id, recipe, mirrored: false }),
      mirrored,
      tissue,
      opacity,
      tint,
    })),
    view: { ...camera, fov: FIELD_OF_VIEW, width: 640, height: 480, background: [inner, outer] },
  };
}

/** One picture for each chapter, and the story's own: one of its chapters, seen from nearer by. */
export function storyPictures(
  stage: Stage,
  plans: readonly ChapterPlan[],
  cover: { chapter: string; camera: Camera },
): Picture[] {
  const covered = plans.find(({ id }) => id === cover.chapter)!;
  // A single chapter is never listed beside others, so the cover stands for it.
  if (plans.length === 1) return [picture(stage, covered, [COVER, chapterPicture(covered)], cover.camera)];
  return [
    picture(stage, covered, [COVER], cover.camera),
    ...plans.map((plan) => picture(stage, plan, [chapterPicture(plan)])),
  ];
}
