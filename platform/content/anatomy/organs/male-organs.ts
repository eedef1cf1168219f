/*
 * Models the male reproductive organs in the body's shared coordinates and gathers them into one
 * group of parts. Paired organs are written for the side of positive x only, while organs on the
 * midline mirror their doubled portions with `bothSides`. The testis, epididymis and deferent duct
 * take the same `higher` offset, so one side holds together only if all three get the same value.
 * The bladder and the urethra come from the urinary organs and cut into the prostate.
 * `maleOutline` stands apart from the parts: it follows nearly the same points with wider radii,
 * so a moved organ needs its cover moved too.
 */
import { blades, bothSides, carve, egg, grown, melt, rods, rough, type Shape } from "../../shapes/field.ts";
import { tube } from "../../shapes/sweep.ts";
import { group, type Group, pair, part, solid } from "../parts.ts";
import { bladder, URETHRA } from "./urinary.ts";

/** Two roots on the pubic bones, which join under the symphysis, and the shaft with its glans. */
const penis = (): Shape =>
  carve(
    melt(
      0.5,
      bothSides(
        rods([
          [2.9, 85.4, 0.6, 0.5],
          [1.6, 86, 3, 0.65],
          [0.5, 86.6, 5.2, 0.75],
        ]),
      ),
      rods([
        [0, 84.9, 2, 0.85],
        [0, 85.6, 4, 0.7],
        [0, 86.5, 6, 1.1],
      ]),
      rods([
        [0, 86.5, 6, 1.1],
        [0, 85.6, 7.6, 1.18],
        [0, 82.4, 8.2, 1.14],
        [0, 80, 8.2, 1.06],
      ]),
      egg([0, 78.9, 8.1], [1.25, 1.4, 1.25]),
    ),
    0.1,
    rods([
      [0, 78.8, 8.1, 0.2],
      [0, 76, 8, 0.16],
    ]),
  );

/** The left one hangs lower. */
const testis = (higher: number): Shape => egg([1.75, 79.4 + higher, 5.7], [1.3, 2.2, 1.45], [-14, 0, 8]);

/**
 * Carving with the testis at the same offset removes the overlap, so the rod lies against its
 * back. The lower end, at y 78, meets the start of the deferent duct at 77.8.
 */
const epididymis = (higher: number): Shape =>
  carve(
    rods([
      [1.9, 81.4 + higher, 5.2, 0.55],
      [2, 80 + higher, 4.2, 0.36],
      [1.8, 78 + higher, 4.4, 0.4],
    ]),
    0.05,
    testis(higher),
  );

/** From the testis through the groin and down behind the bladder into the prostate. */
const deferentDuct = (higher: number) => () =>
  tube([
    [1.7, 77.8 + higher, 4.2, 0.14],
    [1.3, 80 + higher, 3.9, 0.16],
    [1.9, 85, 5.6, 0.18],
    [2.5, 89.6, 6, 0.18],
    [3.2, 91.9, 5, 0.18],
    [4.8, 94.1, 4.5, 0.18],
    [6.8, 96.2, 4.4, 0.18],
    [5.4, 97.2, 3.6, 0.18],
    [4, 95.6, 1, 0.18],
    [3.4, 93.8, -2.6, 0.18],
    [1.2, 91.2, -3.2, 0.24],
    [0.5, 88.8, -2, 0.2],
    [0.3, 87.4, -0.8, 0.12],
  ]);

/** A chestnut: broad under the bladder, with a shallow groove behind. */
const prostate = (): Shape =>
  carve(
    melt(0.8, bothSides(egg([0.8, 87.3, -0.4], [1.35, 1.25, 1.3], [16, 0, -14])), egg([0, 86.5, 0], [1.2, 1.4, 1.1])),
    0.3,
    egg([0, 87, -2.2], [0.25, 1.4, 0.6]),
    bladder(),
  );

/**
 * Its lower inner end lies about 0.3 from the duct's point at y 88.8, so move the two together.
 */
const seminalVesicle = (): Shape =>
  rough(
    blades(
      [
        [0.6, 88.5, -2.1, 0.35, 0.3],
        [1.6, 89.6, -2.65, 0.65, 0.38],
        [2.7, 91.1, -2.75, 0.6, 0.38],
      ],
      [0, 1, 0],
    ),
    0.12,
    0.4,
  );

/** How the skin covers them. */
export const maleOutline = (): Shape =>
  melt(
    0.9,
    rods([
      [0, 87, 6, 1.3],
      [0, 85.8, 7.6, 1.34],
      [0, 82.4, 8.2, 1.3],
      [0, 80, 8.2, 1.2],
      [0, 78.8, 8.1, 1.38],
    ]),
    bothSides(
      rods([
        [1.4, 84.4, 5.6, 1.5],
        [1.7, 81.6, 5.7, 1.8],
        [1.7, 79.6, 5.7, 2.05],
      ]),
      0.8,
    ),
  );

/**
 * Where two builders are given, the offsets are 0 and 0.5, which puts the testes' centres at y
 * 79.4 and 79.9. Only the duct's first two points shift; the rest of its course is the same for
 * both.
 */
export const maleOrgans = (): Group =>
  group(
    "reproductive-system",
    "Reproductive System",
    "Systema genitale",
    part(
      "prostate",
      "Prostate",
      "Prostata",
      "gland",
      solid(() => carve(prostate(), 0.1, grown(rods(URETHRA), 0.02)), 0.2),
    ),
    pair("seminal-vesicle", "Seminal vesicle", "Glandula vesiculosa", "f", "gland", solid(seminalVesicle, 0.12)),
    pair("ductus-deferens", "Ductus deferens", "Ductus deferens", "m", "gullet", deferentDuct(0), deferentDuct(0.5)),
    pair(
      "testis",
      "Testis",
      "Testis",
      "m",
      "brainstem",
      solid(() => testis(0), 0.2),
      solid(() => testis(0.5), 0.2),
    ),
    pair(
      "epididymis",
      "Epididymis",
      "Epididymis",
      "f",
      "gland",
      solid(() => epididymis(0), 0.12),
      solid(() => epididymis(0.5), 0.12),
    ),
    part("penis", "Penis", "Penis", "gullet", solid(penis, 0.2)),
  );
