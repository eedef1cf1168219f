/*
 * Runs in a worker thread and turns each job message into content files: shape geometry, tissue
 * textures, clip scenes or rendered pictures. A message goes through one dispatcher to the maker
 * for its kind, which writes its files synchronously before a single reply is posted. Shape jobs
 * also hand back their mesh and a table of names, while the other kinds reply with an undefined
 * result. Clip and picture jobs share one step that turns their items into drawable ones.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { parentPort } from "node:worker_threads";
import { bodyParts, build, recipes } from "./anatomy/body.ts";
import { inFemaleProportions } from "./anatomy/female.ts";
import { POSES } from "./anatomy/organs/heart-valves.ts";
import { heartbeat } from "./anatomy/organs/heartbeat.ts";
import { partsOf } from "./anatomy/parts.ts";
import { floatGeometry, floatMorph, quantizedGeometry, quantizedMorph, underOwnPath } from "./formats/buffers.ts";
import { jpeg } from "./formats/jpeg.ts";
import { painted, textureFiles } from "./formats/texture-files.ts";
import type { Job, Picture, PictureItem, ShapeResult } from "./jobs.ts";
import { EVERYTHING, FIGURES } from "./library/figures.ts";
import { type ClipScenes, gettingStartedFiles } from "./picture/getting-started.ts";
import { draw, type Drawn } from "./picture/raster.ts";
import { reflected } from "./shapes/mesh.ts";
import type { Point } from "./shapes/vectors.ts";
import { heartParts } from "./stories/heart.ts";
import { colorAt, TISSUES } from "./tissues.ts";
import type { Tissue, TissueName } from "./tissues.ts";

/** For each figure's parts, which shape they have in it. */
const [MALE, FEMALE] = [EVERYTHING, FIGURES.female].map(
  (tree) => new Map(partsOf(tree).map(({ id, recipe }) => [id, recipe.id])),
);

/** A quarter of a texel in the textures of tissues. */
const UV_STEP = 1 / 1024;

/**
 * Missing parent folders are created first, an existing folder is no error, and an existing file
 * is overwritten.
 */
function write(file: string, data: Uint8Array): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, data);
}

/**
 * Posting a message clones ordinary buffers, but memory in a SharedArrayBuffer is shared between
 * threads, so the mesh is copied only once, here. Using the array's own constructor keeps floats
 * as floats and indices as unsigned integers.
 */
function shared<T extends Float32Array | Uint32Array>(data: T): T {
  const copy = new (data.constructor as new (memory: SharedArrayBuffer) => T)(new SharedArrayBuffer(data.byteLength));
  copy.set(data);
  return copy;
}

/** Documents name assets without their kind. */
const toId = (path: string): string => path.replace(/\/(geometry|morphs)\//, "/");

/** Builds one shape and writes the geometry of every part that uses it. */
function makeShape(id: string, outDir: string): ShapeResult {
  const recipe = recipes().get(id);
  if (!recipe) throw new Error(`No shape is called ${id}`);
  const mesh = build(recipe);
  const names: ShapeResult["names"] = [];
  const save = (path: string, data: Buffer): void => {
    const [ownPath, named] = underOwnPath(path, data);
    write(join(outDir, "assets", `${ownPath}.bin`), named);
    // Pairs the requested name with the one the file was stored under, both without the kind
    // folder: "heart/morphs/x.beat" is listed as "heart/x.beat".
    names.push([toId(path), toId(ownPath)]);
  };
  for (const part of bodyParts()) {
    if (part.recipe.id !== id) continue;
    const path = `body/geometry/${part.id}`;
    // Mirroring starts from the same built mesh each time, and comes before the female proportions
    // are applied, so both figures get the correct side.
    const own = part.mirrored ? reflected(mesh) : mesh;
    // A part can have a different shape in each figure, so each file is written only if that
    // figure uses this shape for the part.
    if (MALE.get(part.id) === id) save(path, quantizedGeometry(path, own, UV_STEP));
    const female = `female/geometry/${part.id}`;
    if (FEMALE.get(part.id) === id) save(female, quantizedGeometry(female, inFemaleProportions(own), UV_STEP));
  }
  if (heartParts().some((part) => part.recipe.id === id)) {
    // The valves use the plain layouts, so that both ways of reading geometry have something real to read.
    const plain = id.endsWith("valve");
    const [geometry, morph] = [`heart/geometry/${id}`, `heart/morphs/${id}.beat`];
    save(geometry, (plain ? floatGeometry : quantizedGeometry)(geometry, mesh));
    save(morph, (plain ? floatMorph : quantizedMorph)(morph, heartbeat(mesh, POSES[id])));
  }
  return {
    id,
    names,
    mesh: {
      positions: shared(mesh.positions),
      normals: shared(mesh.normals),
      uvs: shared(mesh.uvs),
      indices: shared(mesh.indices),
    },
  };
}

function makeTexture(name: TissueName, folders: string[]): void {
  const files = textureFiles(
    name,
    painted(256, (u, v) => colorAt(name, u, v)),
  );
  for (const folder of folders) for (const [file, data] of files) write(join(folder, file), data);
}

/**
 * Tissue names are cast, not checked, so an item must name a key of TISSUES.
 */
function toDrawn(items: readonly PictureItem[]): Drawn[] {
  return items.map(({ mesh, mirrored, tissue, opacity, tint }) => {
    const name = tissue as TissueName;
    // A tissue without its own opacity counts as opaque. The two values multiply: an item at 0.5
    // in a tissue at 0.4 is drawn at 0.2.
    const { color, opacity: own = 1 }: Tissue = TISSUES[name];
    // Tint scales each colour channel separately, and applies to painted muscle as well as to flat
    // colours.
    const tinted = (plain: Point): Point => (tint ? (plain.map((v, k) => v * tint[k]) as unknown as Point) : plain);
    return {
      mesh: mirrored ? reflected(mesh) : mesh,
      color: tinted(color),
      paint: /muscle/.test(name) ? (u: number, v: number): Point => tinted(colorAt(name, u, v)) : undefined,
      opacity: opacity * own,
    };
  });
}

function makeClip(folder: string, { whole, selected, opened }: ClipScenes<PictureItem>): void {
  const files = gettingStartedFiles({ whole: toDrawn(whole), selected: toDrawn(selected), opened: toDrawn(opened) });
  for (const [file, data] of files) write(join(folder, file), data);
}

function makePicture({ files, view, items }: Picture): void {
  const bytes = jpeg(draw(toDrawn(items), view));
  for (const file of files) write(file, bytes);
}

function answer(job: Job): unknown {
  if (job.kind === "shape") return makeShape(job.id, job.outDir);
  if (job.kind === "texture") return makeTexture(job.name, job.folders);
  if (job.kind === "clip") return makeClip(job.folder, job.scenes);
  return makePicture(job);
}

// An error is posted as text in place of a result, so a failed job still gets its reply and the
// worker can take the next one.
parentPort?.on("message", (job: Job) => {
  try {
    parentPort?.postMessage({ result: answer(job) });
  } catch (error) {
    parentPort?.postMessage({ error: error instanceof Error ? (error.stack ?? error.message) : String(error) });
  }
});
