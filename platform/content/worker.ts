import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { parentPort } from "node:worker_threads";
import { bodyParts, recipes } from "./anatomy/body.ts";
import { floatGeometry, quantizedGeometry } from "./formats/buffers.ts";
import { dds } from "./formats/dds.ts";
import { png } from "./formats/png.ts";
import type { Picture } from "./formats/png.ts";
import type { Job, ShapeResult } from "./jobs.ts";
import { draw } from "./picture/raster.ts";
import { reflected } from "./shapes/mesh.ts";
import type { Mesh } from "./shapes/mesh.ts";
import type { Point } from "./shapes/vectors.ts";
import { colorAt, TISSUES } from "./tissues.ts";
import type { TissueName } from "./tissues.ts";

function write(file: string, data: Uint8Array): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, data);
}

function shared<T extends Float32Array | Uint32Array>(data: T): T {
  const copy = new (data.constructor as new (memory: SharedArrayBuffer) => T)(new SharedArrayBuffer(data.byteLength));
  copy.set(data);
  return copy;
}

/** Builds one shape and writes the geometry of every part that uses it. */
function makeShape(id: string, outDir: string): ShapeResult {
  const recipe = recipes().get(id);
  if (!recipe) throw new Error(`No shape is called ${id}`);
  const mesh = recipe.make();
  for (const part of bodyParts()) {
    if (part.recipe.id !== id) continue;
    const path = `body/geometry/${part.id}`;
    const side = part.mirrored ? reflected(mesh) : mesh;
    // Teeth use the plain layout, so that both ways of reading geometry have something real to read.
    const encode = part.tissue === "tooth" ? floatGeometry : quantizedGeometry;
    write(join(outDir, "assets", `${path}.bin`), encode(path, side));
  }
  const copy: Mesh = {
    positions: shared(mesh.positions),
    normals: shared(mesh.normals),
    uvs: shared(mesh.uvs),
    indices: shared(mesh.indices),
  };
  return { id, mesh: copy };
}

const TEXTURE_SIZE = 256;

function makeTexture(name: TissueName, folders: string[]): void {
  const picture: Picture = {
    width: TEXTURE_SIZE,
    height: TEXTURE_SIZE,
    pixels: new Uint8Array(TEXTURE_SIZE ** 2 * 4).fill(255),
  };
  for (let y = 0; y < TEXTURE_SIZE; y++)
    for (let x = 0; x < TEXTURE_SIZE; x++)
      picture.pixels.set(
        colorAt(name, (x + 0.5) / TEXTURE_SIZE, 1 - (y + 0.5) / TEXTURE_SIZE).map((v) => Math.round(v * 255)),
        (y * TEXTURE_SIZE + x) * 4,
      );
  const files = [
    [`${name}.png`, png(picture)],
    [`${name}-dxt1.dds`, dds(picture)],
  ] as const;
  for (const folder of folders) for (const [file, data] of files) write(join(folder, file), data);
}

function answer(job: Job): unknown {
  if (job.kind === "shape") return makeShape(job.id, job.outDir);
  if (job.kind === "texture") return makeTexture(job.name, job.folders);
  const drawn = job.items.map(({ mesh, mirrored, tissue, opacity }) => ({
    mesh: mirrored ? reflected(mesh) : mesh,
    color: TISSUES[tissue].color as unknown as Point,
    paint: /muscle/.test(tissue) ? (u: number, v: number): Point => colorAt(tissue, u, v) : undefined,
    opacity,
  }));
  const data = png(draw(drawn, job.view));
  for (const file of job.files) write(file, data);
  return undefined;
}

parentPort?.on("message", (job: Job) => {
  try {
    parentPort?.postMessage({ result: answer(job) });
  } catch (error) {
    parentPort?.postMessage({ error: error instanceof Error ? (error.stack ?? error.message) : String(error) });
  }
});
