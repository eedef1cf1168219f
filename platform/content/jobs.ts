import type { View } from "./picture/raster.ts";
import type { Mesh } from "./shapes/mesh.ts";
import type { Point } from "./shapes/vectors.ts";
import type { TissueName } from "./tissues.ts";

/** A mesh in shared memory, so that every thread can draw it without a copy. */
export interface ShapeResult {
  id: string;
  mesh: Mesh;
}

export interface PictureItem {
  mesh: Mesh;
  mirrored: boolean;
  tissue: TissueName;
  opacity: number;
  tint?: Point;
}

export interface PictureFile {
  file: string;
  width: number;
}

export type Job =
  | { kind: "shape"; id: string; outDir: string }
  /** Large files first; smaller ones are made from the larger picture. */
  | { kind: "picture"; files: PictureFile[]; view: View; items: PictureItem[] }
  | { kind: "texture"; name: TissueName; folders: string[] };
