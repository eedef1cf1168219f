/** The muscular system: all muscles by region, and the tendons that stand for themselves. */
import { muscle, strap } from "../../shapes/sweep.ts";
import { armMuscles } from "./arm-muscles.ts";
import { backMuscles } from "./back-muscles.ts";
import { bellyTendons } from "./belly-wall.ts";
import { calfMuscles } from "./calf-muscles.ts";
import { chewingMuscles } from "./chewing.ts";
import { faceMuscles } from "./head-muscles.ts";
import { handMuscles } from "./hand-muscles.ts";
import { hipMuscles } from "./hip-muscles.ts";
import { kneeCapsule } from "../bones/knee.ts";
import { outline } from "./muscle-rows.ts";
import { group, pair } from "../parts.ts";
import type { Group } from "../parts.ts";
import { neckMuscles } from "./neck-muscles.ts";
import { eyeMuscles } from "../nerves/senses.ts";
import { thighMuscles } from "./thigh-muscles.ts";
import { footMuscles, longTendons } from "./tendons.ts";
import { chestMuscles } from "./trunk-muscles.ts";

/**
 * Regions are joined from the lists of other modules, and some take two: the chewing muscles go
 * with the face, the hand with the arm, the foot with the calf. Each call runs all these builders
 * again and returns a new tree. The tendons written out below are passed as functions that make
 * their mesh when run. Two of them ask for `outline()` inside that function, so the costly melting
 * of body and head waits until a mesh is wanted; the result is then kept and shared with the
 * muscles made from rows.
 */
export function muscles(): Group {
  // The broad tendons that follow the body's surface, Achilles and iliotibial tract, are given by
  // three fibres side by side and shaped against the outline. The Achilles tendon narrows from 5.4
  // across at height 32 to 1.4 at 9.5 and widens to 1.8 on the heel. The two at the knee are
  // straps with a width and a thickness at each point. The quadriceps tendon ends at height 49.8
  // and the patellar ligament begins at 47.2, which leaves room for the kneecap. The ligament
  // passes "n" where the others pass "m", in step with the gender of its Latin noun.
  return group(
    "muscular-system",
    "Muscular System",
    "Systema musculare",
    group("face-muscles", "Head muscles", "Musculi capitis", faceMuscles(), chewingMuscles()),
    group("eye-muscles", "Eye muscles", "Musculi externi bulbi oculi", eyeMuscles()),
    group("neck-muscles", "Neck muscles", "Musculi colli", neckMuscles()),
    group("back-muscles", "Back muscles", "Musculi dorsi", backMuscles()),
    group("chest-muscles", "Muscles of the thorax and abdomen", "Musculi thoracis et abdominis", chestMuscles()),
    group("arm-muscles", "Arm muscles", "Musculi membri superioris", armMuscles(), handMuscles()),
    group("hip-muscles", "Hip muscles", "Musculi coxae", hipMuscles()),
    group("thigh-muscles", "Thigh muscles", "Musculi femoris", thighMuscles()),
    group("calf-muscles", "Calf and foot muscles", "Musculi cruris et pedis", calfMuscles(), footMuscles()),
    group(
      "tendons",
      "Tendons",
      "Tendines",
      longTendons(),
      bellyTendons(),
      pair("achilles-tendon", "Achilles tendon", "Tendo calcaneus", "m", "tendon", () =>
        muscle(
          outline().body,
          [
            [
              [8, 32, -6.6],
              [8, 25, -6.2],
              [9.3, 17, -5.4],
              [9.8, 9.5, -5.6],
              [9.5, 5.7, -7.1],
              [9.2, 4.2, -8.2],
              [9.2, 2.7, -8.5],
            ],
            [
              [10.7, 32, -7.5],
              [10.7, 25, -7.1],
              [10.6, 17, -5.8],
              [10.5, 9.5, -5.8],
              [10.3, 5.7, -7.4],
              [10.1, 4.2, -8.5],
              [10.1, 2.7, -8.9],
            ],
            [
              [13.4, 32, -6.6],
              [13.4, 25, -6.2],
              [11.9, 17, -5.4],
              [11.2, 9.5, -5.6],
              [11.1, 5.7, -7.1],
              [11, 4.2, -8.2],
              [11, 2.7, -8.5],
            ],
          ],
          { thick: 0.6, tendon: 0.9, rows: 30, sides: 16 },
        ),
      ),
      pair("quadriceps-tendon", "Quadriceps tendon", "Tendo musculi quadricipitis femoris", "m", "tendon", () =>
        strap(
          [
            [10.8, 58, 3.3, 0.9, 0.16],
            [10.65, 55.4, 3.3, 1.6, 0.29],
            [10.5, 52, 2.9, 1.75, 0.32],
            [10.4, 49.8, 2.3, 1.6, 0.29],
          ],
          [0, 0.1, 1],
        ),
      ),
      pair("patellar-ligament", "Patellar ligament", "Ligamentum patellae", "n", "tendon", () =>
        strap(
          [
            [10.4, 47.2, 2.8, 1, 0.22],
            [10.4, 45.4, 2.6, 1.2, 0.26],
            [10.55, 42.4, 2, 1.2, 0.26],
            [10.65, 40.2, 1.8, 1.05, 0.26],
            [10.7, 38.7, 1.65, 0.75, 0.26],
          ],
          [0, 0.25, 1],
        ),
      ),
      kneeCapsule(),
      pair("iliotibial-tract", "Iliotibial tract", "Tractus iliotibialis", "m", "tendon", () =>
        muscle(
          outline().body,
          [
            [
              [15.85, 91, 1.6],
              [16.7, 82, 2.6],
              [16.75, 74, 2.2],
              [16.25, 67, 1.9],
              [15.64, 60, 1.5],
              [15.04, 52, 1],
              [14.5, 46.5, 0.8],
              [12.7, 42.3, 0.5],
            ],
            [
              [16.15, 91, -0.9],
              [17.2, 82, -0.4],
              [17.2, 74, -0.3],
              [16.6, 67, -0.2],
              [15.9, 60, -0.3],
              [15.2, 52, -0.4],
              [14.6, 46.5, -0.3],
              [12.9, 42.3, 0.1],
            ],
            [
              [15.5, 91, -3.6],
              [17, 82, -2.1],
              [16.78, 74, -2.6],
              [16.25, 67, -2.3],
              [15.64, 60, -2.1],
              [15.04, 52, -1.8],
              [14.5, 46.5, -1.4],
              [13.1, 42.3, -0.3],
            ],
          ],
          { thick: 0.25, tendon: 0.9, rows: 30, sides: 16 },
        ),
      ),
    ),
  );
}
