import type { ClipScenes } from "./picture/getting-started.ts";
import type { View } from "./picture/raster.ts";
import type { Mesh } from "./shapes/mesh.ts";
import type { Point } from "./shapes/vectors.ts";
import type { TissueName } from "./tissues.ts";

/** A mesh in shared memory, so that every thread can draw it without a copy. */
export interface ShapeResult {
  id: string;
  /** Each asset's plain id, and the one that it was written under. */
  names: [string, string][];
  mesh: Mesh;
}

export interface PictureItem {
  mesh: Mesh;
  mirrored: boolean;
  tissue: string;
  opacity: number;
  tint?: Point;
}

export interface Picture {
  /** The same picture is written to each of them. */
  files: string[];
  view: View;
  items: PictureItem[];
}

export type Job =
  | { kind: "shape"; id: string; outDir: string }
  | ({ kind: "picture" } & Picture)
  | { kind: "clip"; folder: string; scenes: ClipScenes<PictureItem> }
  | { kind: "texture"; name: TissueName; folders: string[] };
