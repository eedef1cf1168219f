/** Whole systems, tours of several chapters, and quizzes. */
import { bodyLayers, skinVariants } from "../stories/body.ts";
import { FIGURES } from "./figures.ts";
import { labelOf } from "./model.ts";
import { BILE_DUCTS, COLON, HEART, LARYNX, UNDER_CRURA } from "./organs.ts";
import { type Model, type Pin, single } from "./plan.ts";
import {
  ABDOMEN,
  ARM,
  BACK,
  CARDIOLOGY,
  COMPLETE,
  ENDOCRINOLOGY,
  FEATURED,
  FOR_MEDICS,
  FOUNDATIONS,
  GASTRO,
  GUIDED,
  HEAD,
  LANDMARKS,
  LEG,
  NEUROLOGY,
  NEW,
  ORTHOPEDICS,
  PELVIS,
  PHYSIO,
  PRIMARY_CARE,
  PULMONOLOGY,
  SYSTEM,
  THORAX,
  UROLOGY,
} from "./tags.ts";

/**
 * Spread into the tags of a model, so each gets a list of its own. The models of the whole body
 * and of the trunk go without it and carry COMPLETE instead.
 */
const BASICS = [SYSTEM, FOUNDATIONS];
/**
 * A focus is either a list of part names or four numbers like these. The vessels and the nerves
 * share this one, so their two models are framed alike; both show a system that reaches far beyond
 * the upper body, which is why the frame is given and not left to the parts shown. "as const"
 * keeps it a tuple of exactly four numbers, where a plain array would have the type number[].
 */
const UPPER_BODY = [0, 137, 0, 44] as const;
/**
 * A tint of three parts from 0 to 1, strongest in the last, which makes it a light blue. The text
 * of the first view in the skeletal tour calls the axial skeleton blue, so a new colour here needs
 * a new word there.
 */
const AXIAL = [0.55, 0.78, 1] as const;

/**
 * Each entry is a model with one view; the last argument of single, where given, holds further
 * search words. In a view, names are parted by spaces, "*" stands for any text and "!" takes parts
 * out again. The first model needs that: "*-system" would show the skin as well, so it is excluded
 * there and listed as faint. Its variantSchemas are set on the model, after the spread, while
 * bodyLayers goes into the view's own "more". A label is a name, a name with a title, or both with
 * a point, as for the pancreas at [-1.6, 118.4, 4.4].
 */
export const SYSTEMS: readonly Model[] = [
  {
    ...single(
      "male_complete_anatomy_20",
      "Complete Male Anatomy",
      "Every system of the body in one model. Take it off layer by layer, or search for a structure by name.",
      [COMPLETE, PRIMARY_CARE, FOR_MEDICS, FEATURED],
      {
        show: "*-system !integumentary-system",
        faint: "integumentary-system",
        from: [-16, 2],
        more: bodyLayers(FIGURES.male),
      },
    ),
    more: { variantSchemas: skinVariants(FIGURES.male) },
  },
  single(
    "internal_organs",
    "Organs of the Trunk",
    "The organs of the thorax and the abdomen in their places, with the diaphragm between them.",
    [COMPLETE, THORAX, ABDOMEN, PELVIS, PRIMARY_CARE],
    {
      show: `respiratory-system !nose-cartilage digestive-system !mouth urinary-system thyroid-gland adrenal-gland thymus spleen reproductive-system ${HEART}`,
      faint: "spine pelvis",
      from: [0, 2],
      labels: [
        ["right-upper-lobe", "Right upper lobe"],
        "right-ventricle",
        "right-lobe-of-liver",
        "transverse-colon",
        "ileum",
      ],
    },
    "viscera",
  ),
  single(
    "muscular_system",
    "Muscular System",
    "The superficial muscles from behind, where the great extensors keep the body upright.",
    [...BASICS, PHYSIO],
    {
      show: "muscular-system skeletal-system",
      from: [166, 2],
      labels: [
        "trapezius",
        "latissimus-dorsi",
        "gluteus-maximus",
        "biceps-femoris",
        ["gastrocnemius-medial", "Gastrocnemius"],
      ],
    },
    "muscles",
  ),
  single(
    "cardiovascular_system",
    "Cardiovascular System",
    "Arteries carry blood from the heart to every organ, and veins bring it back.",
    [...BASICS, CARDIOLOGY],
    {
      show: "cardiovascular-system",
      faint: "male_skin",
      focus: UPPER_BODY,
      from: [8, 2],
      labels: [["right-ventricle", "Heart"], "descending-aorta", "inferior-vena-cava", "internal-jugular-vein"],
    },
    "blood flow circulation circulatory system",
  ),
  single(
    "nervous_system",
    "Nervous System",
    "The brain and the spinal cord form the central nervous system; peripheral nerves link it with the body.",
    [...BASICS, NEUROLOGY],
    {
      show: "nervous-system",
      faint: "male_skin",
      focus: UPPER_BODY,
      from: [20, 2],
      labels: [
        ["frontal-lobe", "Brain"],
        ["spinal-cord", "Spinal cord", [0, 132, -6.8]],
        "brachial-plexus",
        "median-nerve",
      ],
    },
    "nerves senses",
  ),
  single(
    "urinary_system",
    "Urinary System",
    "The kidneys filter the blood; the ureters lead the urine to the bladder.",
    [...BASICS, ABDOMEN, PELVIS, UROLOGY],
    {
      show: "urinary-system",
      faint: "pelvis sacrum lumbar-vertebrae rib-11 rib-12 vertebra-t11 vertebra-t12 penis",
      from: [10, 4],
      labels: ["kidney", "ureter", "urinary-bladder"],
    },
    "urine pee",
  ),
  single(
    "endocrine_glands",
    "Endocrine Glands of the Trunk and Neck",
    "The thyroid gland, the adrenal glands and the islets of the pancreas release their hormones into the blood.",
    [...BASICS, ENDOCRINOLOGY],
    {
      show: "thyroid-gland adrenal-gland pancreas",
      faint: `kidney duodenum ${LARYNX} ribcage`,
      focus: "thyroid-gland kidney",
      from: [0, 8],
      labels: ["thyroid-gland", "adrenal-gland", ["pancreas", "Pancreas", [-1.6, 118.4, 4.4]]],
    },
    "hormones",
  ),
];

/**
 * These models list their views themselves, in the order of the story, and each view states its
 * parts anew. What one view shows, the next often keeps as faint: the jejunum and ileum are shown
 * under "Absorption" and fade under "What Is Left", where the colon takes over. A faint list may
 * cover shown parts too, as "skeletal-system" does behind the skull and spine. The first and last
 * views of the thigh share the focus "femur hip-bone", so that the framing follows the same bones.
 * In "from", a first number near 180, such as 176, looks from behind.
 */
export const TOURS: readonly Model[] = [
  {
    name: "skeletal_system_tour",
    title: "Skeletal System: Axis and Limbs",
    about:
      "The skeleton has two parts: an axis that shelters the organs, and the limbs with the girdles that carry them.",
    tags: [...BASICS, GUIDED, ORTHOPEDICS, LANDMARKS, FEATURED],
    words: "backbone collarbone kneecap",
    views: [
      {
        title: "Two Parts",
        text: "The **axial skeleton** (blue) has 80 bones, the **appendicular skeleton** 126.",
        show: "skeletal-system",
        from: [-14, 2],
        tints: [["skull spine ribcage", AXIAL]],
      },
      {
        title: "Axial Skeleton",
        text: "The **skull**, the **vertebral column** and the **thoracic cage** shelter the brain, the spinal cord, the heart and the lungs.",
        show: "skull spine ribcage",
        faint: "skeletal-system",
        from: [30, 2],
        labels: [
          ["frontal-bone", "Skull"],
          ["sternum-body", "Sternum"],
          ["vertebra-l3", "Vertebral column"],
        ],
      },
      {
        title: "Shoulder Girdle and Arm",
        text: "Only the **clavicle** joins the arm to the axial skeleton. That leaves the shoulder free to move.",
        show: "upper-limb-bones",
        faint: "skull spine ribcage",
        oneSide: true,
        from: [20, 2],
        labels: ["clavicle", "scapula", "humerus", "radius", "ulna"],
      },
      {
        title: "Pelvic Girdle and Leg",
        text: "The **hip bones** are bound tightly to the sacrum, for they carry the whole weight of the trunk.",
        show: "pelvis lower-limb-bones",
        faint: "spine",
        from: [16, 2],
        labels: ["hip-bone", "femur", "patella", "tibia", "fibula"],
      },
    ],
  },
  {
    name: "digestion_tour",
    title: "Digestive System: the Way of a Meal",
    about: "Follow a meal from the oesophagus to the rectum, past the glands that help to digest it.",
    tags: [...BASICS, GUIDED, ABDOMEN, GASTRO, NEW],
    words: "digestion swallowing mouth gut tummy",
    views: [
      {
        title: "Down to the Stomach",
        text: "Waves of muscle push each mouthful down the **oesophagus**. In the **stomach**, acid and pepsin begin on the proteins.",
        show: "oesophagus stomach",
        faint: "digestive-system !mouth",
        focus: "digestive-system !mouth",
        from: [10, 2],
        labels: ["oesophagus", "stomach"],
      },
      {
        title: "Bile and Enzymes",
        text: "Bile from the **gallbladder** and enzymes from the **pancreas** meet the food in the **duodenum**.",
        show: `duodenum pancreas gallbladder ${BILE_DUCTS}`,
        faint: "liver stomach",
        from: [0, 2],
        labels: ["gallbladder", "pancreas", "duodenum"],
      },
      {
        title: "Absorption",
        text: "The **jejunum** and the **ileum** take up sugars, amino acids and fats.",
        show: "jejunum ileum duodenum",
        faint: COLON,
        from: [14, 2],
        labels: ["jejunum", "ileum"],
      },
      {
        title: "What Is Left",
        text: "The **colon** takes back water and salts; the **rectum** holds the rest.",
        show: COLON,
        faint: "jejunum ileum",
        from: [-14, 2],
        labels: ["transverse-colon", "sigmoid-colon", "rectum"],
      },
    ],
  },
  {
    name: "breathing_tour",
    title: "Respiratory System: the Way of a Breath",
    about: "Follow the air through the larynx and the bronchi into the lungs, and see what draws it in.",
    tags: [...BASICS, GUIDED, THORAX, PULMONOLOGY],
    words: "breathing respiration airways",
    views: [
      {
        title: "Airways",
        text: "Rings of cartilage keep the **trachea** and the **bronchi** open.",
        show: `${LARYNX} *-bronchi left-lung diaphragm central-tendon ${UNDER_CRURA}`,
        faint: "right-lung",
        from: [-22, 6],
        labels: ["trachea", "right-bronchi"],
      },
      {
        title: "Gas Exchange",
        text: "The **pulmonary arteries** bring blood that is poor in oxygen; the **pulmonary veins** return it to the heart, refreshed.",
        show: "pulmonary-trunk pulmonary-veins left-atrium",
        faint: "*-lung *-bronchi",
        focus: [0, 138, 0, 9],
        from: [176, 6],
        labels: [["pulmonary-trunk", "Pulmonary arteries"], "pulmonary-veins", "left-atrium"],
      },
      {
        title: "The Bellows",
        text: "The **diaphragm** sinks and the **intercostal muscles** lift the ribs: the chest widens and air streams in.",
        show: "ribcage thoracic-vertebrae disc-t* vertebra-l1 vertebra-l2 vertebra-l3 disc-l1-l2 disc-l2-l3 diaphragm central-tendon left-intercostal-muscles",
        from: [-16, 4],
        labels: [["diaphragm", "Diaphragm", [-7.5, 127, 8]], "intercostal-muscles"],
      },
    ],
  },
  {
    name: "thigh_tour",
    title: "The Thigh, Layer by Layer",
    about: "From the muscles through the vessels and nerves of the femoral triangle down to the bone.",
    tags: [GUIDED, LEG, PHYSIO, FOR_MEDICS],
    views: [
      {
        title: "Muscles",
        text: "The **sartorius** crosses the thigh between the extensors in front and the adductors on the inner side.",
        show: "hip-bone femur patella tibia fibula knee-joint knee-capsule thigh-muscles hip-muscles iliotibial-tract quadriceps-tendon patellar-ligament",
        faint: "lumbar-vertebrae disc-l* sacrum",
        oneSide: true,
        focus: "femur hip-bone",
        from: [-18, 2],
        labels: [
          ["sartorius", "Sartorius", [4.3, 66, 3]],
          ["rectus-femoris", "Rectus femoris", [11.3, 74, 7.6]],
          "adductor-longus",
        ],
      },
      {
        title: "Vessels and Nerves",
        text: "Below the groin lie, from lateral to medial, the femoral **nerve**, **artery** and **vein**.",
        show: "femoral-* external-iliac-*",
        faint: "hip-bone femur adductor-* iliopsoas sartorius",
        oneSide: true,
        focus: [8, 84, 2, 15],
        from: [0, 2],
        labels: ["femoral-nerve", "femoral-artery", ["femoral-vein", "Femoral vein", [8, 73, 1]]],
      },
      {
        title: "Bone",
        text: "The shaft of the **femur** slants inward towards the knee.",
        show: "hip-bone femur patella tibia fibula",
        oneSide: true,
        focus: "femur hip-bone",
        from: [0, 2],
        labels: ["hip-bone", "femur", "patella"],
      },
    ],
  },
];

/**
 * Builds the question in which pins are to be named. The pins keep their order and go through
 * labelOf, so they take the same forms as the labels of a view: "scapula" alone, or
 * ["gastrocnemius-lateral", "Gastrocnemius"] where the title should not mention the head of the
 * muscle. The explanation comes first because the pins are a rest parameter. The id is fixed as
 * "names", so a second naming question in the same view would repeat it; the other questions there
 * need ids that differ from it.
 */
const naming = (why: string, ...pins: Pin[]) => ({
  id: "names",
  ask: "Give each pin its name.",
  why,
  name: pins.map((pin) => labelOf(pin)),
});

/**
 * A question takes one of three forms: "name" from naming, "find" for parts to select, or
 * "options" with "right". The right answer must repeat an option exactly, as "Pulmonary valve"
 * does. Where several parts count as the answer, find lists them all, as with both lobes of the
 * liver. In the one-sided views of arm and leg it names the left part, such as "left-radius". No
 * view here sets labels, which would give the names away. Several descriptions state the number of
 * questions: naming plus two others makes the "Three questions" of the skull, so adding one means
 * changing that text.
 */
export const QUIZZES: readonly Model[] = [
  {
    name: "external_heart_surface_features_and_valves_quiz",
    title: "Quiz: Surface and Valves of the Heart",
    about: "Name what shows on the outside of the heart, then find its valves.",
    tags: [THORAX, CARDIOLOGY, FOR_MEDICS, FEATURED],
    views: [
      {
        title: "Surface of the Heart",
        text: "Seen from the front, most of the heart is **right ventricle**.",
        show: HEART,
        from: [16, 4],
        questions: [
          naming(
            "The **right atrium** forms the right border and the **left ventricle** the apex. The **pulmonary trunk** rises from the **right ventricle**.",
            "right-atrium",
            "right-ventricle",
            "left-ventricle",
            "pulmonary-trunk",
          ),
          {
            id: "artery",
            ask: "Select the artery that runs between the two ventricles.",
            why: "The **anterior interventricular artery** supplies the front of both ventricles and most of the septum.",
            find: ["anterior-interventricular-artery"],
          },
        ],
      },
      {
        title: "Valves",
        text: "Two valves let blood into the ventricles, and two let it out.",
        show: "heart-valves papillary-muscles",
        faint: "left-ventricle right-ventricle left-atrium right-atrium",
        from: [4, 26],
        questions: [
          {
            id: "mitral",
            ask: "Select the valve between the left atrium and the left ventricle.",
            why: "The **mitral valve** is the only one with two cusps.",
            find: ["mitral-valve"],
          },
          {
            id: "exit",
            ask: "Which valve does blood pass as it leaves the right ventricle?",
            why: "The **pulmonary valve** opens into the pulmonary trunk.",
            options: ["Tricuspid valve", "Aortic valve", "Pulmonary valve", "Mitral valve"],
            right: "Pulmonary valve",
          },
        ],
      },
    ],
  },
  single(
    "skull_quiz",
    "Quiz: Bones of the Skull",
    "Three questions on the bones of the cranium and the face.",
    [HEAD, LANDMARKS, FOR_MEDICS],
    {
      show: "skull !hyoid-bone",
      from: [48, 8],
      questions: [
        naming(
          "The **frontal bone** forms the forehead, the **parietal bone** the roof, and the **zygomatic bone** the cheek.",
          "frontal-bone",
          "parietal-bone",
          "zygomatic-bone",
        ),
        {
          id: "ear",
          ask: "Select the bone that holds the inner ear.",
          why: "The inner ear lies in the petrous part of the **temporal bone**.",
          find: ["temporal-bone"],
        },
        {
          id: "moves",
          ask: "Which of these bones moves freely?",
          why: "The **mandible** moves in the two temporomandibular joints.",
          options: ["Zygomatic bone", "Mandible", "Occipital bone"],
          right: "Mandible",
        },
      ],
    },
  ),
  single(
    "arm_quiz",
    "Quiz: Bones of the Upper Limb",
    "Three questions from the shoulder girdle to the wrist.",
    [ARM, ORTHOPEDICS, PHYSIO],
    {
      show: "upper-limb-bones",
      oneSide: true,
      from: [-10, 2],
      questions: [
        naming(
          "The **clavicle** and the **scapula** form the shoulder girdle, from which the **humerus** hangs.",
          "clavicle",
          "scapula",
          "humerus",
        ),
        {
          id: "thumb",
          ask: "Select the forearm bone on the side of the thumb.",
          why: "The **radius** lies on the side of the thumb, the ulna on that of the little finger.",
          find: ["left-radius"],
        },
        {
          id: "carpal",
          ask: "Which of these is a carpal bone?",
          why: "The **scaphoid** lies in the wrist; the other two lie in the foot.",
          options: ["Talus", "Cuboid", "Scaphoid"],
          right: "Scaphoid",
        },
      ],
    },
  ),
  single(
    "abdomen_quiz",
    "Quiz: Organs of the Abdomen",
    "Three questions on the organs of digestion.",
    [ABDOMEN, GASTRO, FOR_MEDICS, NEW],
    {
      show: "digestive-system !mouth",
      focus: "digestive-system !mouth !oesophagus",
      from: [-6, 0],
      questions: [
        naming(
          "The **stomach** lies above the **transverse colon**; the loops of the **ileum** fill the lower abdomen.",
          "stomach",
          "transverse-colon",
          "ileum",
        ),
        {
          id: "bile",
          ask: "Select the organ that makes bile.",
          why: "The **liver** makes bile; the gallbladder only stores it.",
          find: ["right-lobe-of-liver", "left-lobe-of-liver"],
        },
        {
          id: "first",
          ask: "Which part of the intestine follows the stomach?",
          why: "The **duodenum** comes first, then the jejunum and the ileum.",
          options: ["Ileum", "Duodenum", "Jejunum"],
          right: "Duodenum",
        },
      ],
    },
  ),
  single(
    "leg_quiz",
    "Quiz: Muscles of the Lower Limb",
    "Three questions on the muscles that carry us.",
    [LEG, PHYSIO],
    {
      show: "hip-bone lower-limb-bones hip-muscles !psoas-major thigh-muscles calf-muscles achilles-tendon iliotibial-tract quadriceps-tendon patellar-ligament knee-capsule",
      oneSide: true,
      from: [150, 2],
      questions: [
        naming(
          "The **gluteus maximus** extends the hip, the **biceps femoris** flexes the knee, and the **gastrocnemius** lifts the heel.",
          "gluteus-maximus",
          "biceps-femoris",
          ["gastrocnemius-lateral", "Gastrocnemius"],
        ),
        {
          id: "tendon",
          ask: "Select the tendon that ends on the calcaneus.",
          why: "The **Achilles tendon** joins the calf muscles to the heel.",
          find: ["left-achilles-tendon"],
        },
        {
          id: "knee",
          ask: "Which of these muscles extends the knee?",
          why: "The **rectus femoris** is one of the four heads of the quadriceps.",
          options: ["Rectus femoris", "Soleus", "Semitendinosus"],
          right: "Rectus femoris",
        },
      ],
    },
  ),
  single(
    "spine_quiz",
    "Quiz: Vertebral Column",
    "Two questions on the regions of the spine.",
    [BACK, PELVIS, ORTHOPEDICS, PHYSIO],
    {
      show: "spine !ligamenta-flava !interspinous-ligaments",
      from: [76, 2],
      questions: [
        naming(
          "The **atlas** is the first vertebra; the **sacrum** follows the fifth lumbar vertebra.",
          "atlas",
          "vertebra-l3",
          "sacrum",
        ),
        {
          id: "ribs",
          ask: "Which vertebrae bear ribs?",
          why: "Each of the twelve **thoracic vertebrae** bears a pair of ribs.",
          options: ["Cervical vertebrae", "Thoracic vertebrae", "Lumbar vertebrae"],
          right: "Thoracic vertebrae",
        },
      ],
    },
    "backbone",
  ),
];
