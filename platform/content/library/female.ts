/** Models of the female body. */
import { bodyLayers, skinVariants } from "../stories/body.ts";
import { FIGURES } from "./figures.ts";
import { type Model, single } from "./plan.ts";
import {
  COMPLETE,
  ENDOCRINOLOGY,
  FEATURED,
  FOR_MEDICS,
  FOUNDATIONS,
  GYNECOLOGY,
  NEW,
  OBSTETRICS,
  PELVIS,
  PRIMARY_CARE,
  SYSTEM,
  UROLOGY,
} from "./tags.ts";

/**
 * The first entry has `more` at two levels: the one inside the view takes the body layers, the one
 * beside the spread takes the skin variants and would replace a `more` that came from `single`.
 * Both are built from `FIGURES.female`, so they have to stay with that figure and not the male
 * one. The skin is taken out of `show` and put under `faint`, which leaves the other systems
 * solid. The mammary gland belongs to the reproductive system, so the two pelvic entries remove it
 * by name.
 */
export const FEMALE: readonly Model[] = [
  {
    ...single(
      "female_complete_anatomy_20",
      "Complete Female Anatomy",
      "Every system of the female body in one model. Fade the skin and take off one layer after the other.",
      ["female", COMPLETE, PRIMARY_CARE, GYNECOLOGY, FOR_MEDICS, FEATURED],
      {
        show: "*-system !integumentary-system",
        faint: "integumentary-system",
        from: [38, 2],
        labels: ["mammary-gland"],
        more: bodyLayers(FIGURES.female),
      },
    ),
    more: { variantSchemas: skinVariants(FIGURES.female) },
  },
  single(
    "female_reproductive_organs",
    "Uterus, Tubes and Ovaries",
    "An egg leaves the ovary and is fertilised in the uterine tube; pregnancy begins when it settles in the uterus.",
    ["female", SYSTEM, PELVIS, GYNECOLOGY, OBSTETRICS, ENDOCRINOLOGY, FOUNDATIONS, NEW],
    {
      show: "reproductive-system !mammary-gland",
      faint: "pelvis sacrum coccyx",
      from: [0, 8],
      labels: ["uterus", "uterine-tube", "ovary", "vagina"],
    },
    "womb fallopian period menstruation sex",
  ),
  single(
    "female_pelvic_organs",
    "Organs of the Female Pelvis",
    "The uterus leans forward over the bladder; the rectum lies behind the vagina.",
    ["female", PELVIS, GYNECOLOGY, UROLOGY, FOR_MEDICS],
    {
      show: "reproductive-system !mammary-gland urinary-bladder female-urethra rectum",
      faint: "pelvis sacrum coccyx",
      from: [80, 4],
      labels: ["uterus", "urinary-bladder", "vagina", "rectum", "female-urethra"],
    },
  ),
];
