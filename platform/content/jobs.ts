import type { Mesh } from "./shapes/mesh.ts";
import type { View } from "./picture/raster.ts";
import type { TissueName } from "./tissues.ts";

/** A mesh in shared memory, so that every thread can draw it without a copy. */
export interface ShapeResult {
  id: string;
  mesh: Mesh;
}

export interface PictureItem {
  mesh: Mesh;
  tissue: TissueName;
  mirrored: boolean;
  opacity: number;
}

export type Job =
  | { kind: "shape"; id: string; outDir: string }
  | { kind: "picture"; files: string[]; view: View; items: PictureItem[] }
  | { kind: "texture"; name: TissueName; folders: string[] };
