/** Chapter pictures: what a chapter shows, drawn from its own camera. */
import { join } from "node:path";
import { bodyParts } from "../anatomy/body.ts";
import type { Job, PictureItem } from "../jobs.ts";
import type { Mesh } from "../shapes/mesh.ts";
import type { Point } from "../shapes/vectors.ts";
import { BODY_STORY } from "./body.ts";
import { FIELD_OF_VIEW, seenFrom } from "./document.ts";
import type { Camera, SceneObject } from "./document.ts";
import { HEART_STORY } from "./heart.ts";
import { SKELETON_STORY } from "./skeleton.ts";

interface Paint {
  opacity?: { value: number } | false;
  tintColor?: { value: { r: number; g: number; b: number } } | false;
}

interface SavedCamera {
  eye: Record<"x" | "y" | "z", number>;
  look: Record<"x" | "y" | "z", number>;
}

/** A place that a chapter's text offers to fly to, with its picture. */
interface SavedPosition {
  thumbnail: { urls: { small: string } };
  camera: { location: SavedCamera };
}

interface SavedChapter {
  id: string;
  flyTo: SavedCamera;
  contentBlocks: { positions?: SavedPosition[] }[];
  background: { colors: number[] };
  showObjects: Record<string, boolean>;
  synchronization: Record<string, Paint>;
}

export interface SavedStory {
  moduleId: string;
  sceneGraph: SceneObject[];
  chapters: SavedChapter[];
}

const SIZES = [
  ["large", 960],
  ["small", 480],
] as const;

function items(story: SavedStory, chapter: SavedChapter, meshes: ReadonlyMap<string, Mesh>): PictureItem[] {
  const parts = new Map(bodyParts().map((part) => [part.id, part]));
  const found: PictureItem[] = [];
  const visit = (object: SceneObject, shown: boolean, paint: Paint): void => {
    const here = chapter.showObjects[object.objectId] ?? shown;
    const look = { ...paint, ...chapter.synchronization[object.objectId] };
    const part = parts.get(object.objectId.slice(object.objectId.indexOf("-") + 1));
    const mesh = part && meshes.get(part.recipe.id);
    if (here && part && mesh && !object.objects) {
      const tint = look.tintColor ? look.tintColor.value : undefined;
      found.push({
        mesh,
        mirrored: part.mirrored,
        tissue: part.tissue as PictureItem["tissue"],
        opacity: look.opacity ? look.opacity.value : 1,
        tint: tint && [tint.r, tint.g, tint.b],
      });
    }
    for (const child of object.objects ?? []) visit(child, here, look);
  };
  for (const root of story.sceneGraph) visit(root, false, {});
  return found;
}

const list = ({ x, y, z }: Record<"x" | "y" | "z", number>): Point => [x, y, z];

const placeOf = ({ eye, look }: SavedCamera): Camera => ({ eye: list(eye), look: list(look) });

/** A story's own picture: one of its chapters, seen from nearer by. */
const COVERS: Readonly<Record<string, { chapter: string; camera: Camera } | undefined>> = {
  [BODY_STORY]: { chapter: "chapter-together", camera: seenFrom([0, 141, 0], 116, 24, 3) },
  [HEART_STORY]: { chapter: "chapter-beat", camera: seenFrom([1.6, 136.2, 3], 31, -8, 6) },
  [SKELETON_STORY]: { chapter: "chapter-whole", camera: seenFrom([0, 141.5, 0], 114, 26, 3) },
};

export function pictureJobs(story: SavedStory, meshes: ReadonlyMap<string, Mesh>, outDir: string): Job[] {
  const folder = join(outDir, "thumbs", "modules", story.moduleId);
  const job = (chapter: SavedChapter, file: string, { eye, look }: Camera): Job => {
    const { colors } = chapter.background;
    const shade = (o: number): Point => [colors[o] / 255, colors[o + 1] / 255, colors[o + 2] / 255];
    return {
      kind: "picture",
      items: items(story, chapter, meshes),
      files: SIZES.map(([size, width]) => ({ file: join(folder, size, file), width })),
      view: { eye, look, fov: FIELD_OF_VIEW, width: 960, height: 720, background: [shade(0), shade(4)] },
    };
  };
  const cover = COVERS[story.moduleId];
  const covered = story.chapters.find(({ id }) => id === cover?.chapter);
  return [
    ...(cover && covered ? [job(covered, "index.jpg", cover.camera)] : []),
    ...story.chapters.flatMap((chapter) => [
      job(chapter, join("chapters", `${chapter.id}.jpg`), placeOf(chapter.flyTo)),
      ...chapter.contentBlocks
        .flatMap(({ positions = [] }) => positions)
        .map(({ thumbnail, camera }) =>
          job(chapter, thumbnail.urls.small.split("/small/")[1], placeOf(camera.location)),
        ),
    ]),
  ];
}
