/** Muscles by region. */
import { type Model, single } from "./plan.ts";
import { ABDOMEN, ARM, BACK, DENTISTRY, FEATURED, FOR_MEDICS, HEAD, LANDMARKS, LEG, NEW, ORTHOPEDICS, PELVIS, PHYSIO, THORAX } from "./tags.ts";

/**
 * Both models of the back start their selection with these bones. The text has no blank at its
 * ends, so whatever follows it in a template needs one in front. A later exclusion with an
 * exclamation mark could still take bones away again, because it acts on what stands before it.
 */
const TRUNK = "spine ribcage pelvis clavicle scapula";

/**
 * Every entry has a single view without a title, so chapterPlan uses the model's title and
 * description. The first argument ends the story's path, and changing it changes the story's id.
 * Where only one muscle is taken off on the right, as in the chest and gluteal models, show names
 * its left side and leaves oneSide unset, which would remove every mirrored part. The label then
 * uses the id without a side. Labels add nothing to the picture: what they name must also be in
 * show or faint. Angles near 180 look from behind, and negative ones come round from the body's
 * right.
 */
export const MUSCLES: readonly Model[] = [
  single("facial_muscles", "Muscles of Facial Expression", "These muscles end in the skin and move it. The facial nerve supplies them all.", [HEAD, FOR_MEDICS],
    { show: "skull !hyoid-bone face-muscles sense-organs nose-cartilage", from: [24, 2], labels: ["frontalis", "orbicularis-oculi", "zygomaticus-major", "orbicularis-oris"] }, "face"),
  single("chewing_muscles", "Muscles of Mastication", "The temporalis and the masseter close the jaw; the buccinator keeps food between the teeth.", [HEAD, DENTISTRY, LANDMARKS],
    { show: "skull !hyoid-bone temporalis masseter buccinator", from: [70, 2], labels: ["temporalis", "masseter", "buccinator"] }, "chewing"),
  single("neck_muscles", "Muscles of the Neck", "The sternocleidomastoid turns the head and divides the neck into an anterior and a posterior triangle.", [HEAD, PHYSIO, FOR_MEDICS],
    { show: "skull cervical-vertebrae disc-c* neck-muscles trapezius clavicle manubrium rib-1 rib-2 costal-cartilage-1 thyroid-cartilage cricoid-cartilage trachea", focus: [0, 157, 1, 13], from: [48, 2], labels: ["sternocleidomastoid", "sternohyoid", "scalenes", "trapezius"] }),
  single("superficial_back", "Superficial Muscles of the Back", "The trapezius and the latissimus dorsi tie the shoulder and the arm to the vertebral column.", [BACK, PHYSIO, FOR_MEDICS, FEATURED],
    { show: `${TRUNK} skull humerus back-muscles deltoid`, focus: "back-muscles deltoid", from: [172, 4], labels: ["trapezius", "latissimus-dorsi", "deltoid", "infraspinatus"] }),
  single("deep_back", "Deep Muscles of the Back", "The erector spinae holds the trunk upright. Its strain is a common cause of back pain.", [BACK, PHYSIO, LANDMARKS],
    { show: `${TRUNK} erector-spinae splenius quadratus-lumborum rhomboids`, faint: "skull", from: [158, 4], labels: ["erector-spinae", "rhomboids", "splenius", "quadratus-lumborum"] }),
  single("chest_muscles", "Muscles of the Chest", "The pectoralis major is taken off on the right, to show the pectoralis minor and the intercostal muscles.", [THORAX, PHYSIO, FOR_MEDICS],
    { show: "ribcage thoracic-vertebrae clavicle scapula humerus left-pectoralis-major pectoralis-minor serratus-* intercostal-muscles", focus: "ribcage", from: [-8, 4], labels: ["pectoralis-major", "pectoralis-minor", "intercostal-muscles", "sternum-body"] }),
  single("abdominal_wall", "Muscles of the Abdominal Wall", "The rectus abdominis bends the trunk and the obliques turn it; together they raise the pressure in the abdomen.", [ABDOMEN, PHYSIO, FOR_MEDICS],
    { show: "spine ribcage pelvis external-oblique rectus-abdominis linea-alba intercostal-muscles", focus: "external-oblique rectus-abdominis", from: [20, 2], labels: ["rectus-abdominis", "external-oblique", "linea-alba"] }, "belly core"),
  single("rotator_cuff", "Rotator Cuff", "Short muscles from the scapula hold the head of the humerus in its socket. The supraspinatus tendon tears most often.", [ARM, PHYSIO, ORTHOPEDICS, LANDMARKS, NEW],
    { show: "scapula clavicle humerus supraspinatus infraspinatus subscapularis teres-major", oneSide: true, focus: "scapula infraspinatus", from: [160, 22], labels: ["supraspinatus", "infraspinatus", "teres-major", "humerus"] }, "shoulder muscles"),
  single("arm_muscles", "Muscles of the Arm", "The biceps and the brachialis flex the elbow, the triceps extends it, and the deltoid lifts the arm.", [ARM, PHYSIO, FOR_MEDICS],
    { show: "clavicle scapula humerus radius ulna deltoid biceps-brachii brachialis triceps-brachii coracobrachialis", oneSide: true, focus: "deltoid biceps-brachii triceps-brachii", from: [62, 2], labels: ["deltoid", "biceps-brachii", "brachialis", "triceps-brachii"] }),
  single("forearm_flexors", "Flexors of the Forearm", "Most muscles that flex the wrist and the fingers arise from the medial epicondyle of the humerus.", [ARM, PHYSIO, LANDMARKS],
    { show: "humerus forearm-hand-bones brachioradialis pronator-teres flexor-* palmaris-longus finger-flexor-tendons", oneSide: true, focus: "forearm-hand-bones", from: [-14, 2], labels: ["brachioradialis", "flexor-carpi-radialis", "flexor-carpi-ulnaris", "finger-flexor-tendons"] }, "muscles"),
  single("forearm_extensors", "Extensors of the Forearm", "The extensors arise at the lateral epicondyle, the place that hurts in tennis elbow.", [ARM, PHYSIO, LANDMARKS],
    { show: "humerus forearm-hand-bones extensor-carpi-* extensor-digitorum finger-extensor-tendons", oneSide: true, focus: "forearm-hand-bones", from: [150, 2], labels: ["extensor-carpi-radialis", "extensor-digitorum", "extensor-carpi-ulnaris", "finger-extensor-tendons"] }, "muscles"),
  single("hand_muscles", "Muscles of the Hand", "The thenar muscles oppose the thumb; long tendons from the forearm close the fingers.", [ARM, PHYSIO],
    { show: "forearm-hand-bones *thenar-muscles interossei-of-hand finger-flexor-tendons flexor-digitorum", oneSide: true, focus: "hand-bones", from: [-4, 2], labels: ["thenar-muscles", "hypothenar-muscles", "finger-flexor-tendons"] }, "palm"),
  single("gluteal_muscles", "Gluteal Muscles", "The gluteus maximus is taken off on the right: the sciatic nerve leaves the pelvis below the piriformis.", [PELVIS, LEG, PHYSIO, FOR_MEDICS],
    { show: "pelvis sacrum coccyx lumbar-vertebrae disc-l* femur left-gluteus-maximus gluteus-medius piriformis sciatic-nerve", focus: [0, 92, -4, 19], from: [184, 4], labels: ["gluteus-maximus", "gluteus-medius", "piriformis", "right-sciatic-nerve"] }, "buttock"),
  single("hip_flexors", "Hip Flexors and Adductors", "The iliopsoas lifts the thigh; the adductors fan out from the pubis and draw it inward.", [PELVIS, LEG, PHYSIO, LANDMARKS],
    { show: "pelvis sacrum lumbar-vertebrae disc-l* femur iliopsoas pectineus adductor-* gracilis", focus: "iliopsoas adductor-*", from: [8, 2], labels: ["iliopsoas", "pectineus", "adductor-longus", "gracilis"] }, "groin muscles"),
  single("quadriceps", "Quadriceps Femoris", "Four muscles share one tendon, which holds the patella and extends the knee.", [LEG, PHYSIO, FOR_MEDICS],
    { show: "hip-bone femur patella tibia fibula rectus-femoris vastus-* sartorius patellar-ligament", oneSide: true, focus: "sartorius vastus-* patellar-ligament", from: [6, 2], labels: ["rectus-femoris", "vastus-lateralis", "vastus-medialis", "sartorius", "patellar-ligament"] }, "thigh muscles"),
  single("hamstrings", "Hamstrings", "Three muscles run from the ischial tuberosity past the knee: they extend the hip and flex the knee.", [LEG, PHYSIO, LANDMARKS],
    { show: "hip-bone femur tibia fibula biceps-femoris semi*", oneSide: true, focus: "biceps-femoris semi* hip-bone", from: [186, 2], labels: ["biceps-femoris", "semitendinosus", "semimembranosus"] }, "thigh muscles"),
  single("calf_muscles", "Calf Muscles and Achilles Tendon", "The gastrocnemius and the soleus lift the heel through the strongest tendon of the body.", [LEG, PHYSIO, ORTHOPEDICS],
    { show: "lower-limb-bones gastrocnemius-* soleus achilles-tendon", oneSide: true, focus: "gastrocnemius-* foot-bones", from: [152, 4], labels: ["gastrocnemius-medial", "gastrocnemius-lateral", "soleus", "achilles-tendon", "calcaneus"] }),
  single("shin_muscles", "Muscles of the Shin", "The tibialis anterior lifts the foot at every step; the fibularis longus turns its sole outward.", [LEG, PHYSIO],
    { show: "lower-limb-bones tibialis-anterior extensor-digitorum-* fibularis-longus toe-extensor-tendons", oneSide: true, focus: "tibia foot-bones", from: [48, 8], labels: ["tibialis-anterior", "extensor-digitorum-longus", "fibularis-longus"] }),
];
