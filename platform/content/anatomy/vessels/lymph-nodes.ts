/** Groups of lymph nodes, where a hand can feel them. */
import { egg } from "../../shapes/field.ts";
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { surface } from "../../shapes/surface.ts";
import { group, pair } from "../parts.ts";
import type { Group } from "../parts.ts";

/** Places of the left side with each node's length. */
type Nodes = readonly (readonly [x: number, y: number, z: number, length: number])[];

const CERVICAL: Nodes = [
  // Along the inner jugular vein
  [4.7, 162.6, 2.2, 0.9],
  [4.7, 160.9, 2.9, 1.1],
  [4.8, 159, 1.5, 0.8],
  [4.7, 157.4, 3.1, 1],
  [4.9, 155.4, 2.2, 0.8],
  [4.7, 153.4, 3.4, 0.9],
  [4.9, 151.2, 2.6, 0.8],
  // Under the jaw, from the chin backwards
  [0.7, 159.7, 7.6, 0.6],
  [2.9, 159.7, 6.4, 0.8],
  [4.1, 160, 5.2, 0.8],
  // Above the clavicle
  [6.4, 150.9, 2.6, 0.8],
  [7.6, 150.5, 1.8, 0.7],
];
const AXILLARY: Nodes = [
  [12.6, 145.4, 0, 0.9],
  [13.6, 143.6, -1.6, 1.1],
  [14.6, 142, -3.4, 1],
  [15, 140.2, -2, 1.2],
  [14, 138.6, -0.6, 0.9],
  [14.4, 137, -3.2, 1],
  [15.2, 143.6, -4.4, 0.8],
];
const INGUINAL: Nodes = [
  [11, 93.6, 5.4, 1],
  [9.4, 92.4, 6, 1.2],
  [7.6, 91.2, 6.2, 1.1],
  [6.2, 90, 5.8, 0.9],
  [8, 88.6, 6, 1.2],
  [8.6, 86.4, 5.8, 1],
];

/** Beans that lie along the way of the lymph. */
const beans = (nodes: Nodes) => (): Mesh =>
  joined(
    nodes.map(([x, y, z, length], i) =>
      surface(egg([x, y, z], [length * 0.28, length * 0.5, length * 0.34], [i * 37, 0, 20 - i * 13]), length * 0.16),
    ),
  );

export const lymphNodes = (): Group =>
  group(
    "lymph-nodes",
    "Lymph nodes",
    "Nodi lymphoidei",
    pair("cervical-lymph-nodes", "Cervical lymph nodes", "Nodi lymphoidei cervicales", "m", "lymph", beans(CERVICAL)),
    pair("axillary-lymph-nodes", "Axillary lymph nodes", "Nodi lymphoidei axillares", "m", "lymph", beans(AXILLARY)),
    pair("inguinal-lymph-nodes", "Inguinal lymph nodes", "Nodi lymphoidei inguinales", "m", "lymph", beans(INGUINAL)),
  );
