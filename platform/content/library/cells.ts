/** Tissues, cells and molecules. */
import { type Model, single, type View } from "./plan.ts";
import {
  ALLERGY,
  CARDIOLOGY,
  CELLULAR,
  CONDITION,
  DERMATOLOGY,
  FEATURED,
  FOUNDATIONS,
  GYNECOLOGY,
  HEMATOLOGY,
  INFECTION,
  MOLECULAR,
  NEUROLOGY,
  NEW,
  OBSTETRICS,
  ONCOLOGY,
  SECTION,
  TISSUE,
} from "./tags.ts";

/**
 * What both views of the pump have in common. Each spreads it first and then adds its title, text
 * and labels, so the picture keeps its angle and its frame from one view to the next, and a change
 * here moves both. A key written after the spread would win over the one from here. In `show`, the
 * word with `!` has to follow `pump`: words apply from left to right, so in front it would remove
 * nothing, and `pump` would then bring the phospholipid in.
 */
const PUMP: View = { show: "pump !phospholipid", from: [8, 10], focus: [0.5, -1, 0, 10.5] };

/**
 * The pump is written out because its motion follows `paths`, and only its second view moves. A
 * row is a time in seconds, then a position; times ascend from 0 to the 8 of `seconds`, and two
 * rows with the same position make a pause. Sodium waits at height 5.6 from 1.5 to 2.5 while ATP
 * is docked from 1.5 to 3, then rises to 13.6, out of the cell; potassium sinks to -14. Keep the
 * three paths in step when changing a time. Elsewhere, `blood !neutrophil` with `neutrophil` under
 * `faint` keeps a structure from being chosen twice.
 */
export const CELLS: readonly Model[] = [
  {
    name: "sodium_potassium_pump",
    title: "Sodium-Potassium Pump",
    about:
      "For each molecule of ATP, this protein of the cell membrane moves three sodium ions out of the cell and two potassium ions in.",
    tags: [MOLECULAR, NEUROLOGY, CARDIOLOGY, FOUNDATIONS, FEATURED],
    views: [
      {
        ...PUMP,
        title: "A Pump in the Membrane",
        text: "The **alpha subunit** crosses the membrane and does the work; the **beta subunit** holds it in place. The inside of the cell is below.",
        labels: ["alpha-subunit", "beta-subunit", "lipid-heads", "lipid-tails"],
      },
      {
        ...PUMP,
        title: "Three Out, Two In",
        text: "Three **sodium ions** bind from inside. **ATP** gives up a phosphate, and the pump opens outward and lets them go. Two **potassium ions** then ride in.",
        labels: ["sodium-ions", "potassium-ions", "atp"],
        moving: true,
      },
    ],
    motion: {
      seconds: 8,
      paths: {
        "sodium-ions": [
          [0, 0, 0, 0],
          [1.5, 0, 5.6, -1],
          [2.5, 0, 5.6, -1],
          [3.6, 0, 10.4, -0.4],
          [4.6, -5, 13, 0],
          [8, -7, 13.6, 0],
        ],
        "potassium-ions": [
          [0, 4, 1, 1],
          [2.5, 3.5, 1, 1.5],
          [4, 0, 0, 0],
          [5.2, 0, -6.3, -1],
          [6, 0, -6.3, -1],
          [7, 0, -11.6, 0],
          [8, -5, -14, 1],
        ],
        atp: [
          [0, 2, -1, 0],
          [1.5, 0, 0, 0],
          [3, 0, 0, 0],
          [4.5, 3, -1.5, 0],
          [8, 3, -1.5, 0],
        ],
      },
    },
  },
  single(
    "blood_cells",
    "Blood Cells",
    "Erythrocytes carry oxygen, platelets stop bleeding, and leucocytes fight infection: here a neutrophil meets bacteria.",
    [CELLULAR, HEMATOLOGY, INFECTION, ALLERGY, NEW],
    {
      show: "blood !neutrophil",
      faint: "neutrophil",
      from: [0, 4],
      labels: ["erythrocytes", ["neutrophil-nucleus", "Neutrophil"], "lymphocyte", "platelets", "staphylococci"],
    },
    "red white immune system anaemia",
  ),
  single(
    "blastocyst",
    "First Week after Fertilisation: the Blastocyst",
    "Five days after fertilisation the embryo is a hollow ball. The embryoblast becomes the child, the trophoblast part of the placenta.",
    [CELLULAR, SECTION, OBSTETRICS, GYNECOLOGY, "First Trimester", NEW],
    {
      show: "blastocyst",
      from: [14, 6],
      labels: [["zona-pellucida", "Zona pellucida", [6.4, 6.4, 0.5]], "trophoblast", "embryoblast"],
    },
    "baby pregnancy",
  ),
  single(
    "skin_layers",
    "Layers of the Skin",
    "The epidermis seals the body; the dermis below holds hair follicles, glands and vessels, and rests on fat.",
    [TISSUE, SECTION, DERMATOLOGY, FOUNDATIONS],
    {
      show: "skin-block",
      from: [16, 14],
      labels: ["epidermis", "dermis", "subcutis", "hair-follicle", "sebaceous-gland", "sweat-gland"],
    },
  ),
  single(
    "atherosclerosis",
    "Atherosclerosis",
    "A plaque grows in the intima and narrows the artery. In the coronary arteries this is the commonest form of heart disease.",
    [TISSUE, SECTION, CARDIOLOGY, CONDITION, FEATURED],
    {
      show: "narrowed-artery",
      from: [20, 12],
      labels: [
        "lipid-core",
        "tunica-intima",
        ["tunica-media", "Tunica media", [7, -4, 0]],
        ["tunica-adventitia", "Tunica adventitia", [-7, -4.85, 0]],
      ],
    },
    "heart attack stroke circulation",
  ),
  single(
    "carcinoma",
    "How a Carcinoma Grows",
    "Cancer cells break through the basement membrane and draw in new vessels. Treatment removes the cells, stops their division or cuts off this supply.",
    [TISSUE, ONCOLOGY, CONDITION],
    {
      show: "tumour",
      from: [12, 12],
      labels: [
        "epithelium",
        "basement-membrane",
        "cancer-cells",
        ["tumour-vessels", "New blood vessels", [2.8, -3.9, 1]],
      ],
    },
    "tumour tumor",
  ),
  single(
    "mast_cell",
    "Mast Cells and Allergies",
    "When an allergen binds to the IgE antibodies on a mast cell, its granules release histamine within seconds.",
    [CELLULAR, ALLERGY, CONDITION],
    {
      show: "mast-cell !mast-cell-membrane",
      faint: "mast-cell-membrane",
      from: [0, 4],
      labels: ["ige-antibodies", "allergens", "histamine-granules", "mast-cell-nucleus"],
    },
    "allergy hay fever immune system asthma",
  ),
];
