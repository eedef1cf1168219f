// The sample body, ready to be drawn: what the artwork tools share. Importing it makes every shape.
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { systems } from "../platform/content/anatomy/body.ts";
import { asFemale, inFemaleProportions } from "../platform/content/anatomy/female.ts";
import { type Group, type Part, partsOf } from "../platform/content/anatomy/parts.ts";
import { type Picture, png } from "../platform/content/formats/png.ts";
import type { Job, ShapeResult } from "../platform/content/jobs.ts";
import { type Drawn, type View, draw } from "../platform/content/picture/raster.ts";
import { WorkerPool } from "../platform/content/pool.ts";
import { type Mesh, reflected } from "../platform/content/shapes/mesh.ts";
import type { Point } from "../platform/content/shapes/vectors.ts";
import { TISSUES, type TissueName, colorAt } from "../platform/content/tissues.ts";

const all = systems();
/**
 * The result follows the order of the whole body and not that of the ids given. An id that no
 * system has adds nothing and raises no error.
 */
export const partsIn = (...ids: string[]) => all.filter(({ id }) => ids.includes(id)).flatMap(partsOf);
export const muscular = partsIn("muscular-system");
const isInner = ({ id }: Group) => !["muscular-system", "integumentary-system"].includes(id);
export const inner = all.filter(isInner).flatMap(partsOf);
const female = all.map(asFemale);
export const femaleInner = female.filter(isInner).flatMap(partsOf);
export const femaleSkin = female.flatMap(partsOf).filter(({ id }) => id === "female_skin");
/**
 * Bones, teeth, cartilage and discs are told by their tissue, eyes by their id. Both tests accept
 * the word anywhere in the name.
 */
export const isUnderMuscles = ({ id, tissue }: Part) => /bone|tooth|cartilage|disc/.test(tissue) || /eye/.test(id);

const scratch = mkdtempSync(join(tmpdir(), "artwork-"));
const pool = new WorkerPool<Job, ShapeResult>(new URL("../platform/content/worker.ts", import.meta.url), 4);
/**
 * Parts can share a recipe, as mirrored ones do with their counterparts, so each recipe's shape is
 * made once and found later by the recipe's id.
 */
const shapes = [...new Set([...all, ...female].flatMap(partsOf).map(({ recipe }) => recipe.id))];
const made = await pool.run(
  shapes.map((id): Job => ({ kind: "shape", id, outDir: scratch })),
  () => undefined,
);
// The workers must have ended before their output folder is deleted. From here on only the meshes
// in their results are used.
await pool.end();
rmSync(scratch, { recursive: true });
const meshes = new Map(made.map(({ id, mesh }) => [id, mesh]));

/** The parts in their tissues' colours, moved aside by so many centimetres. */
export function figure(parts: Part[], aside = 0, reshape = (mesh: Mesh) => mesh): Drawn[] {
  // The order matters: a mesh is reshaped first, then mirrored, then moved. Were it moved before
  // mirroring, the shift would be mirrored too. The lookup holds only recipes of the two bodies
  // above, so a part from elsewhere has no mesh. Muscles also get a colour for each point of their
  // surface.
  return parts.map(({ recipe, mirrored, tissue }) => {
    const mesh = reshape(meshes.get(recipe.id)!);
    const name = tissue as TissueName;
    return {
      mesh: moved(mirrored ? reflected(mesh) : mesh, aside),
      color: TISSUES[name].color as unknown as Point,
      ...(/muscle/.test(tissue) && { paint: (u: number, v: number): Point => colorAt(name, u, v) }),
    };
  });
}

export const femaleFigure = (parts: Part[], aside = 0) => figure(parts, aside, inFemaleProportions);

function moved(mesh: Mesh, aside: number): Mesh {
  // Positions lie in one flat list as x, y, z, x, y, z, so every third value from the first is an
  // x. With aside 10, [1, 2, 3, 4, 5, 6] becomes [11, 2, 3, 14, 5, 6].
  return { ...mesh, positions: mesh.positions.map((value, i) => (i % 3 === 0 ? value + aside : value)) };
}

/** Saves a PNG without background. Drawn on black and on white: the difference says how much shows through. */
export function saveCutOut(file: string, drawn: Drawn[], view: View) {
  // Both ends of the background get the same shade, which makes it flat.
  const on = (shade: number) =>
    draw(drawn, {
      ...view,
      background: [
        [shade, shade, shade],
        [shade, shade, shade],
      ],
    });
  const [black, white] = [on(0), on(1)];
  const pixels = new Uint8Array(black.pixels.length);
  const toLight = (value: number) => (value / 255) ** 2.2;
  for (let i = 0; i < pixels.length; i += 4) {
    // With cover a and colour c, black gives a·c and white gives a·c + (1 − a), so the difference
    // is 1 − a. This holds for light, not for stored values, hence the conversion. Equal pixels
    // give cover 1; 0 on black and 255 on white give 0. One channel is enough because both
    // backgrounds are grey.
    const cover = 1 - (toLight(white.pixels[i + 1]!) - toLight(black.pixels[i + 1]!));
    // The array starts as zeros, so a skipped pixel stays fully transparent. This also keeps the
    // division below from a cover near zero.
    if (cover < 0.01) continue;
    for (let k = 0; k < 3; k++) {
      // On black the colour is darkened by its cover; dividing restores it. The limit of 1 catches
      // rounding errors at thin edges.
      const value = Math.min(1, toLight(black.pixels[i + k]!) / cover) ** (1 / 2.2);
      // Fewer shades than the eye tells apart: half the file.
      pixels[i + k] = Math.min(255, Math.round(value * 63) * 4);
    }
    pixels[i + 3] = Math.round(cover * 255);
  }
  const picture: Picture = { width: view.width, height: view.height, pixels };
  saveAsset(file, png(picture));
}

export function saveAsset(file: string, content: Buffer | string) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
  console.log(`${file}: ${Math.round(content.length / 1024)} KB`);
}
