/** Bones and joints, one view each. */
import { ELBOW } from "../anatomy/bones/arm-bones.ts";
import { ANKLE_AXIS } from "../anatomy/bones/foot.ts";
import { KNEE } from "../anatomy/bones/leg-bones.ts";
import { HIP } from "../anatomy/bones/pelvis.ts";
import { JAW_AXIS } from "../anatomy/bones/skull-form.ts";
import { type Model, type Motion, single, type View } from "./plan.ts";
import {
  ARM,
  BACK,
  DENTISTRY,
  FEATURED,
  FOR_MEDICS,
  HEAD,
  LANDMARKS,
  LEG,
  NEW,
  ORTHOPEDICS,
  PELVIS,
  PHYSIO,
  THORAX,
} from "./tags.ts";

/**
 * Tags that the entries of `BONES` share, spread after the body region and before extras such as
 * PHYSIO or FEATURED. The teeth are the one entry that goes without them and lists DENTISTRY
 * instead. PHYSIO isn't among them, so the bones that want it add it by hand, as the scapula and
 * the carpal bones do. A tag added here reaches all the other entries of `BONES` at once, but none
 * of `JOINTS`; look for entries that already name it, or they will carry it twice.
 */
const BONE = [LANDMARKS, ORTHOPEDICS, FOR_MEDICS];
/**
 * The counterpart for `JOINTS`. PHYSIO is included here, so an entry that spreads this list must
 * not name it again. The jaw is the exception: it belongs to DENTISTRY rather than ORTHOPEDICS, so
 * it spells out its tags, PHYSIO among them, and a change to this list passes it by.
 */
const JOINT = [ORTHOPEDICS, PHYSIO];

/**
 * `show` and `faint` use the words that `select` in figures.ts reads: `disc-c*` takes each disc
 * whose id starts that way, and `skull !hyoid-bone` takes the skull and then drops one bone. A
 * label is a bare id, an id with a text, or an id with a text and a point, so one bone can be
 * labelled several times, as the scapula is. In those points y grows upwards, from 5.6 at the
 * lateral malleolus to 168.4 at the ear canal, z grows towards the front, and the left side has
 * positive x. They are plain numbers, so they have to be moved by hand when a bone's shape
 * changes.
 */
export const BONES: readonly Model[] = [
  single(
    "skull_lateral",
    "Skull from the Side",
    "The bones of the cranial vault meet in sutures; the zygomatic arch bridges the temporal fossa.",
    [HEAD, ...BONE],
    {
      show: "skull !hyoid-bone",
      from: [82, 4],
      labels: [
        "frontal-bone",
        "parietal-bone",
        "sphenoid-bone",
        "temporal-bone",
        ["temporal-bone", "Ear canal", [6.3, 168.4, 0.4]],
        "occipital-bone",
        "zygomatic-bone",
        "mandible",
      ],
    },
    "cranium head ear hearing",
  ),
  single(
    "facial_skeleton",
    "Bones of the Face",
    "The frontal bone, the zygomatic bones and the maxillae frame the orbits and the nasal cavity.",
    [HEAD, ...BONE],
    {
      show: "skull !hyoid-bone",
      from: [0, 2],
      labels: ["frontal-bone", "nasal-bone", "zygomatic-bone", "maxilla", "vomer", "mandible"],
    },
    "cheek eye socket nose",
  ),
  single(
    "teeth_and_jaws",
    "Teeth and Jaws",
    "Each half of an adult jaw holds two incisors, a canine, two premolars and up to three molars.",
    [HEAD, DENTISTRY],
    {
      show: "*-teeth",
      faint: "maxilla mandible",
      focus: [0.6, 163.6, 7, 4.4],
      from: [42, 4],
      labels: [
        ["upper-teeth", "Incisor", [0.5, 163.7, 9.6]],
        ["upper-teeth", "Canine", [2, 163.8, 8.9]],
        ["lower-teeth", "Premolar", [2.6, 162.8, 7.7]],
        ["upper-teeth", "Molar", [3.5, 163.9, 6.1]],
      ],
    },
    "tooth mouth dental toothache",
  ),
  single(
    "cervical_spine",
    "Cervical Spine",
    "Seven vertebrae carry the head: the skull nods on the atlas, and the atlas turns on the axis.",
    [HEAD, BACK, ...BONE, PHYSIO],
    {
      show: "cervical-vertebrae disc-c*",
      from: [70, 8],
      labels: [
        ["atlas", "Atlas"],
        ["vertebra-c2", "Axis"],
        ["vertebra-c7", "Vertebra C7"],
        ["disc-c4-c5", "Intervertebral disc"],
      ],
    },
    "neck backbone vertebrae",
  ),
  single(
    "thoracic_spine",
    "Thoracic Spine",
    "Twelve vertebrae bear the ribs. Their long spinous processes overlap like tiles and limit extension.",
    [BACK, THORAX, ...BONE],
    {
      show: "thoracic-vertebrae disc-t*",
      faint: "ribs",
      from: [125, 6],
      labels: [
        ["vertebra-t1", "Vertebra T1"],
        ["vertebra-t6", "Vertebra T6"],
        ["vertebra-t12", "Vertebra T12"],
      ],
    },
    "backbone vertebrae",
  ),
  single(
    "lumbar_spine",
    "Lumbar Spine",
    "The five lumbar vertebrae carry the most weight. Slipped discs are most often the two lowest.",
    [BACK, ...BONE, PHYSIO, FEATURED],
    {
      show: "lumbar-vertebrae disc-l* sacrum coccyx",
      from: [62, 4],
      labels: ["vertebra-l1", "vertebra-l5", ["disc-l4-l5", "Intervertebral disc"], "sacrum"],
    },
    "lower loin backbone slipped disc",
  ),
  single(
    "thoracic_cage",
    "Thoracic Cage",
    "Sternum, ribs and costal cartilages guard the heart and lungs and move with every breath.",
    [THORAX, ...BONE],
    {
      show: "ribcage thoracic-vertebrae disc-t*",
      from: [12, 4],
      labels: ["manubrium", "sternum-body", "xiphoid-process", "rib-5", "costal-cartilage-7"],
    },
    "breastbone chest ribcage",
  ),
  single(
    "scapula",
    "Scapula",
    "The spine of the scapula divides its back into two fossae and ends in the acromion, the tip of the shoulder.",
    [ARM, BACK, ...BONE, PHYSIO],
    {
      show: "scapula",
      faint: "clavicle humerus",
      oneSide: true,
      from: [165, 6],
      labels: [
        ["scapula", "Acromion", [17.6, 150.2, -7]],
        ["scapula", "Spine of the scapula", [10.6, 147.2, -10.9]],
        ["scapula", "Infraspinous fossa", [10.4, 141.5, -9.8]],
        ["scapula", "Inferior angle", [9.4, 134.8, -10.8]],
      ],
    },
    "shoulder blade",
  ),
  single(
    "humerus",
    "Humerus",
    "The bone of the arm, from its head in the shoulder to the trochlea and capitulum of the elbow.",
    [ARM, ...BONE],
    {
      show: "humerus",
      faint: "scapula radius ulna",
      oneSide: true,
      from: [0, 2],
      labels: [
        ["humerus", "Head", [16.4, 147.6, -2.8]],
        ["humerus", "Greater tubercle", [20.9, 146.8, -3]],
        ["humerus", "Lesser tubercle", [18.4, 145, -1.1]],
        ["humerus", "Medial epicondyle", [20.9, 118.4, -4.1]],
        ["humerus", "Capitulum", [25.7, 116.8, -2.8]],
      ],
    },
    "upper arm",
  ),
  single(
    "forearm_bones",
    "Radius and Ulna",
    "The ulna forms the hinge of the elbow; the radius carries the hand and turns about the ulna.",
    [ARM, ...BONE],
    {
      show: "radius ulna",
      faint: "humerus hand-bones",
      oneSide: true,
      from: [0, 2],
      labels: [
        "radius",
        "ulna",
        ["radius", "Head of the radius", [25.8, 115.4, -2.6]],
        ["radius", "Styloid process", [32.1, 92, -0.7]],
      ],
    },
    "forearm",
  ),
  single(
    "carpal_bones",
    "Carpal Bones",
    "Eight bones in two rows make the wrist. The scaphoid is the one that breaks in a fall on the hand.",
    [ARM, ...BONE, PHYSIO],
    {
      show: "hand-bones radius ulna",
      oneSide: true,
      focus: [29.8, 90.6, -0.6, 4.6],
      from: [0, 2],
      labels: ["scaphoid", "lunate", "pisiform", "trapezium", "capitate", "hamate"],
    },
    "wrist hand carpal tunnel",
  ),
  single(
    "bony_pelvis",
    "Bony Pelvis",
    "Two hip bones and the sacrum form a ring that hands the weight of the trunk to the legs.",
    [PELVIS, ...BONE],
    {
      show: "pelvis sacrum coccyx",
      faint: "vertebra-l5 disc-l5-s1",
      from: [8, 14],
      labels: [
        ["left-hip-bone", "Iliac fossa", [11, 101, -3.2]],
        "sacrum",
        "pubic-symphysis",
        "right-hip-bone",
        "coccyx",
      ],
    },
    "hip",
  ),
  single(
    "femur",
    "Femur",
    "The longest bone of the body. Its neck is where the hip breaks in old age.",
    [LEG, ...BONE],
    {
      show: "femur",
      faint: "hip-bone patella tibia fibula",
      oneSide: true,
      from: [0, 2],
      labels: [
        ["femur", "Head", [8.6, 92.2, 1.8]],
        ["femur", "Neck", [10.9, 90.4, 1]],
        ["femur", "Greater trochanter", [14.4, 88.6, 0]],
        ["femur", "Shaft", [11.5, 69, 1.9]],
        ["femur", "Medial condyle", [8, 47, 0.4]],
      ],
    },
    "thigh bone",
  ),
  single(
    "leg_bones",
    "Tibia and Fibula",
    "The tibia carries the weight; with the slender fibula it grips the talus between two malleoli.",
    [LEG, ...BONE],
    {
      show: "tibia fibula",
      faint: "femur patella foot-bones",
      oneSide: true,
      from: [14, 2],
      labels: [
        ["tibia", "Tibial tuberosity", [10.7, 39.6, 1.5]],
        "fibula",
        ["tibia", "Medial malleolus", [8.6, 8.8, -1]],
        ["fibula", "Lateral malleolus", [12.9, 5.6, -2.5]],
      ],
    },
    "shin calf bone shinbone",
  ),
  single(
    "foot_bones",
    "Bones of the Foot",
    "Seven tarsal bones, five metatarsals and fourteen phalanges form the arches of the foot.",
    [LEG, ...BONE, PHYSIO],
    {
      show: "foot-bones",
      faint: "tibia fibula",
      oneSide: true,
      from: [62, 36],
      labels: ["talus", "calcaneus", "navicular", "cuboid", ["metatarsal-1", "First metatarsal"]],
    },
    "heel toes",
  ),
];

/**
 * Marks the views that the model has at the time of the call, and gives the model one turn that
 * they all share. Views added afterwards stay still, so the order of wrapping matters: the knee is
 * wrapped in `moving` first and in `withViews` second, which leaves its two extra views at rest.
 * The other way round, all of them would be marked as moving. The model passed in isn't changed,
 * since it and its views are copied by spreading; a `motion` that it already had is replaced.
 */
const moving = (model: Model, seconds: number, turn: Motion["turn"]): Model => ({
  ...model,
  views: model.views.map((view) => ({ ...view, moving: true })),
  motion: { seconds, turn },
});

/**
 * Appends the views behind those that are there, in the order given, and returns a new model with
 * a new array. Nothing is merged from the first view, so an added view has to state everything
 * that it needs: both knee views repeat `oneSide: true` and bring their own `show`, `focus`,
 * `from` and `labels`. They also carry a title and a text of their own. To make an added view
 * move, set `moving: true` on it; the model's one motion then applies to it too.
 */
const withViews = (model: Model, ...views: View[]): Model => ({ ...model, views: [...model.views, ...views] });

/**
 * Each turn starts and ends at angle 0, so that the motion can repeat without a jump. About x, a
 * negative angle swings what hangs below the pivot forwards: -115 bends the elbow, -75 lifts the
 * thigh, while +75 takes the shin back. `nodes` must name all that travels along, which is why the
 * knee lists the foot bones and the patella; a shown structure left out stays behind. Where the
 * pivot is an imported constant such as `KNEE`, it follows the anatomy files; those of the
 * shoulder and the wrist are literals and have to be kept in step by hand.
 */
export const JOINTS: readonly Model[] = [
  moving(
    single(
      "shoulder_joint",
      "Shoulder Joint: Abduction",
      "The head of the humerus turns in the shallow glenoid cavity. To lift the arm much higher, the scapula has to turn too.",
      [ARM, ...JOINT, NEW],
      {
        show: "upper-limb-bones",
        faint: "ribcage",
        oneSide: true,
        focus: [20, 140, -4, 17],
        from: [12, 4],
        labels: ["clavicle", "scapula", "humerus"],
      },
      "collarbone",
    ),
    5,
    { nodes: ["left-humerus", "forearm-hand-bones"], pivot: [18.1, 146.4, -3.9], axis: "z", angles: [0, 55, 0] },
  ),
  moving(
    single(
      "elbow_joint",
      "Elbow Joint: Flexion",
      "A hinge: the ulna swings about the trochlea of the humerus and takes the radius along.",
      [ARM, ...JOINT],
      {
        show: "humerus forearm-hand-bones",
        oneSide: true,
        focus: [25, 116, 2, 16],
        from: [64, 4],
        labels: ["humerus", "radius", "ulna"],
      },
    ),
    4,
    { nodes: ["forearm-hand-bones"], pivot: ELBOW, axis: "x", angles: [0, -115, 0] },
  ),
  moving(
    single(
      "wrist_joint",
      "Wrist Joint: Flexion and Extension",
      "The scaphoid and the lunate roll in the hollow end of the radius.",
      [ARM, ...JOINT],
      {
        show: "forearm-hand-bones",
        oneSide: true,
        focus: [31, 87, 0, 13],
        from: [40, 4],
        labels: ["radius", "scaphoid", ["metacarpal-1", "First metacarpal"]],
      },
    ),
    6,
    { nodes: ["hand-bones"], pivot: [29.6, 91.6, -1], axis: "x", angles: [0, -55, 0, 45, 0] },
  ),
  moving(
    single(
      "hip_joint",
      "Hip Joint: Flexion",
      "A ball in a deep socket: the head of the femur turns in the acetabulum.",
      [PELVIS, LEG, ...JOINT],
      {
        show: "pelvis sacrum coccyx femur",
        oneSide: true,
        focus: [9, 88, 2, 20],
        from: [58, 6],
        labels: ["hip-bone", "femur", ["femur", "Greater trochanter", [14.8, 89.5, -1.4]]],
      },
    ),
    5,
    { nodes: ["left-femur"], pivot: HIP, axis: "x", angles: [0, -75, 0] },
  ),
  withViews(
    moving(
      single(
        "knee_joint",
        "Knee Joint: Flexion",
        "The tibia glides round the condyles of the femur, while the patella gives the quadriceps its lever.",
        [LEG, ...JOINT, FEATURED],
        {
          show: "lower-limb-bones patellar-ligament",
          oneSide: true,
          focus: [11, 44, -4, 16],
          from: [62, 4],
          labels: [
            "femur",
            ["patella", "Patella", [11.4, 49.6, 3]],
            ["patellar-ligament", "Patellar ligament", [11, 40.6, 2.2]],
            "lateral-meniscus",
            "fibula",
          ],
        },
        "kneecap meniscus cruciate ligament",
      ),
      4,
      {
        nodes: ["left-tibia", "left-fibula", "foot-bones", "knee-joint", "left-patella", "left-patellar-ligament"],
        pivot: KNEE,
        axis: "x",
        angles: [0, 75, 0],
      },
    ),
    {
      title: "Menisci and Ligaments",
      text: "The **menisci** are two wedges of cartilage that spread the load. The **cruciate ligaments** keep the tibia from sliding forward and back, the **collateral ligaments** keep it from tilting sideways.",
      show: "tibia fibula knee-joint",
      faint: "femur",
      oneSide: true,
      focus: [10.6, 45.6, -2, 7.6],
      from: [16, 20],
      labels: [
        "medial-meniscus",
        "lateral-meniscus",
        ["anterior-cruciate-ligament", "Anterior cruciate"],
        ["posterior-cruciate-ligament", "Posterior cruciate"],
        ["medial-collateral-ligament", "Medial collateral"],
        ["lateral-collateral-ligament", "Lateral collateral"],
      ],
    },
    {
      title: "Joint Capsule",
      text: "The **capsule** encloses the joint and holds its fluid. Behind it lies the **popliteus**, which turns the tibia inward to unlock the straight knee.",
      show: "femur patella patellar-ligament tibia fibula knee-joint knee-capsule popliteus",
      oneSide: true,
      focus: [10.6, 46, -2, 9],
      from: [200, 6],
      labels: [["knee-capsule", "Joint capsule"], "popliteus", ["lateral-collateral-ligament", "Lateral collateral"]],
    },
  ),
  moving(
    single(
      "ankle_joint",
      "Ankle Joint: Up and Down",
      "The talus rocks between the malleoli: dorsiflexion lifts the foot, plantar flexion points it.",
      [LEG, ...JOINT],
      {
        show: "tibia fibula foot-bones",
        oneSide: true,
        focus: [12, 8, 4, 13],
        from: [74, 10],
        labels: ["tibia", "fibula", "talus", "calcaneus"],
      },
    ),
    6,
    { nodes: ["foot-bones"], pivot: ANKLE_AXIS, axis: "x", angles: [0, -16, 0, 35, 0] },
  ),
  moving(
    single(
      "jaw_joint",
      "Temporomandibular Joint",
      "The head of the mandible turns in a fossa of the temporal bone and glides forward, just in front of the ear.",
      [HEAD, DENTISTRY, PHYSIO],
      { show: "skull !hyoid-bone", from: [64, 0], labels: ["temporal-bone", "mandible"] },
      "jaw chewing",
    ),
    3,
    { nodes: ["mandible", "lower-teeth"], pivot: JAW_AXIS, axis: "x", angles: [0, 16, 0] },
  ),
];
