/** Organs, vessels and nerves by region. */
import { type Model, single } from "./plan.ts";
import { ABDOMEN, ALLERGY, ARM, BACK, CARDIOLOGY, CONDITION, ENDOCRINOLOGY, ENT, EYES, FEATURED, FOR_MEDICS, GASTRO, HEAD, HEMATOLOGY, INFECTION, LEG, NEUROLOGY, NEW, PEDIATRICS, PELVIS, PHYSIO, PRIMARY_CARE, PROCEDURE, PULMONOLOGY, SECTION, THORAX, UROLOGY } from "./tags.ts";

/**
 * The exclusion has to follow the heart, since it only takes away from what stands before it. The
 * great vessels come after it and are not touched. Models put other ids around this text, for
 * example the ribcage in front and the stomach behind, and the exclusion then also reaches back
 * over whatever was written earlier. An id added after it is safe from it.
 */
export const HEART = "heart !conduction-system great-vessels";
/**
 * The pattern covers the sections of the colon whose ids end that way, such as the transverse,
 * descending and sigmoid colon. The appendix and the rectum do not end so and must be named. The
 * small intestine shows this selection faint, for bearings, while the model of the large intestine
 * shows it opaque; a change here alters both pictures, and in the second one also the framing,
 * because that view sets no focus.
 */
export const COLON = "caecum-ascending-colon appendix *-colon rectum";
/**
 * The trachea is part of this selection, and the models of the lungs and of the bronchial tree
 * depend on that: they label the trachea without naming it in show themselves. The hyoid bone is
 * left out, so the models of the larynx and of the thyroid gland add it. Those two also set a
 * fixed focus, which keeps the trachea from widening their view; the other two are framed by what
 * they show, so an addition here would move their camera.
 */
export const LARYNX = "epiglottis thyroid-cartilage cricoid-cartilage trachea";
/**
 * Shared by the view of the lobes and the one from the midline, so both show the same structures
 * and differ in side, angle, labels and tints. The labels name smaller pieces, such as the frontal
 * lobe or the corpus callosum. They can point at something only as long as these three groups hold
 * those pieces, because a label does not bring its part into the picture.
 */
const BRAIN = "cerebrum cerebellum brainstem";
/**
 * The arteries follow the course of the blood from the pelvis to the lower leg. The pattern at the
 * end stands for the tibial arteries, of which the anterior one is labelled. The veins are added
 * where this is used, after a blank. With oneSide set there, only the left leg shows, although the
 * ids name no side.
 */
const LEG_ARTERIES = "external-iliac-artery femoral-artery popliteal-artery *-tibial-artery";

/**
 * The angle decides what an entry can teach. The brain from the midline removes the right half and
 * looks from -88 degrees, the body's right, and so meets the inner face of the left hemisphere;
 * from +88 its outer face would hide the corpus callosum. A focus may name something faint: the
 * heart in the chest is framed by the lungs around it. Where a place is given instead, its last
 * number is half the height to fit, so the larynx at 5.6 is seen much closer than the kidneys at
 * 11.
 */
export const ORGANS: readonly Model[] = [
  single("brain_lobes", "Lobes of the Brain", "Each hemisphere has a frontal, a parietal, a temporal and an occipital lobe; the cerebellum lies below.", [HEAD, NEUROLOGY, FOR_MEDICS, FEATURED],
    { show: BRAIN, from: [84, 8], labels: ["frontal-lobe", "parietal-lobe", "temporal-lobe", "occipital-lobe", "cerebellum", "brainstem"],
      tints: [["frontal-lobe", [0.7, 0.9, 1]], ["parietal-lobe", [1, 1, 0.6]], ["temporal-lobe", [0.7, 1, 0.8]], ["occipital-lobe", [1, 0.75, 0.85]]] }),
  single("brain_medial", "Brain from the Midline", "With the right hemisphere taken away, the corpus callosum shows: the bridge between the two halves.", [HEAD, NEUROLOGY, SECTION],
    { show: BRAIN, oneSide: true, from: [-88, 4], labels: ["corpus-callosum", "frontal-lobe", "occipital-lobe", "cerebellum", "brainstem"] }),
  single("eyes_and_optic_nerves", "Eyes and Optic Nerves", "The optic nerves carry what the retinas see to the brain. Checks of eye health begin at the pupil.", [HEAD, EYES, NEUROLOGY],
    { show: "sense-organs optic-nerve", faint: "skull", from: [34, 26], labels: ["eyeball", "iris", "pupil", "optic-nerve"] }, "vision sight"),
  single("larynx", "Larynx", "The thyroid and cricoid cartilages house the vocal folds; the epiglottis covers them in swallowing.", [HEAD, ENT, PULMONOLOGY],
    { show: `${LARYNX} hyoid-bone`, focus: [0, 152.6, 3, 5.6], from: [42, 14], labels: ["hyoid-bone", "epiglottis", "thyroid-cartilage", "cricoid-cartilage", "trachea"] }, "voice box throat"),
  single("thyroid_gland", "Thyroid Gland", "Two lobes joined by an isthmus lie on the trachea. Their hormones set the pace of metabolism.", [HEAD, ENDOCRINOLOGY, ENT],
    { show: `${LARYNX} hyoid-bone thyroid-gland common-carotid-artery`, focus: [0, 151.4, 3, 6.5], from: [12, 4], labels: ["thyroid-gland", "thyroid-cartilage", "trachea", "common-carotid-artery"] }),
  single("lungs", "Lungs and Their Lobes", "The right lung has three lobes. The left has two and leaves room for the heart.", [THORAX, PULMONOLOGY, FOR_MEDICS, FEATURED],
    { show: `*-lung *-bronchi ${LARYNX}`, from: [0, 4], labels: ["trachea", "right-upper-lobe", "right-middle-lobe", "left-upper-lobe", "left-lower-lobe"] }),
  single("bronchial_tree", "Bronchial Tree", "The trachea forks into two main bronchi, which branch on and on. In asthma the small airways narrow.", [THORAX, PULMONOLOGY, ALLERGY],
    { show: `*-bronchi ${LARYNX}`, faint: "*-lung", from: [8, 4], labels: ["trachea", "right-bronchi", "left-bronchi"] }, "windpipe airways"),
  single("diaphragm", "Diaphragm", "The dome between thorax and abdomen is the main muscle of breathing. The phrenic nerves reach it from the neck.", [THORAX, ABDOMEN, PULMONOLOGY, PHYSIO],
    { show: "diaphragm phrenic-nerve", faint: "ribcage thoracic-vertebrae", from: [20, 18], labels: ["diaphragm", "phrenic-nerve"] }, "muscles"),
  single("heart_in_the_chest", "Heart in the Chest", "The heart rests on the diaphragm between the lungs, two thirds of it to the left of the midline.", [THORAX, CARDIOLOGY, FOR_MEDICS, PRIMARY_CARE],
    { show: `${HEART} diaphragm trachea`, faint: "*-lung ribcage", focus: "*-lung", from: [4, 6], labels: ["right-ventricle", "ascending-aorta", "superior-vena-cava", "diaphragm"] }, "mediastinum"),
  single("heart_from_behind", "Base of the Heart", "From behind, the left atrium shows with its four pulmonary veins, and below it the coronary sinus.", [THORAX, CARDIOLOGY, FOR_MEDICS],
    { show: HEART, from: [176, -8], labels: ["left-atrium", "pulmonary-veins", "left-ventricle", "right-atrium", "superior-vena-cava"] }),
  single("heart_four_chambers", "Heart in Four-Chamber Section", "Blood flows through the heart from each atrium into its ventricle. The left ventricle has by far the thickest wall.", [THORAX, CARDIOLOGY, SECTION, NEW],
    { show: "opened-heart mitral-valve tricuspid-valve papillary-muscles", from: [12, 52], labels: ["opened-right-atrium", "opened-right-ventricle", "opened-left-atrium", "opened-left-ventricle", "mitral-valve"] }, "blood flow"),
  single("thymus_and_spleen", "Thymus and Spleen", "T cells mature in the thymus, which is largest in childhood. The spleen clears old cells and germs from the blood.", [THORAX, ABDOMEN, ALLERGY, HEMATOLOGY, INFECTION, PEDIATRICS],
    { show: "thymus spleen", faint: `ribcage ${HEART} stomach`, focus: "ribcage", from: [34, 4], labels: ["thymus", "spleen"] }, "lymphoid immune"),
  single("stomach", "Stomach and Duodenum", "The stomach stores a meal and passes it to the duodenum in small portions.", [ABDOMEN, GASTRO, FOR_MEDICS],
    { show: "oesophagus stomach duodenum", focus: "stomach duodenum", from: [4, 4], labels: ["oesophagus", "stomach", "duodenum"] }, "gullet"),
  single("liver_and_gallbladder", "Liver and Gallbladder", "The liver makes bile; the gallbladder under its right lobe stores it until the next meal.", [ABDOMEN, GASTRO, FOR_MEDICS],
    { show: "liver gallbladder", faint: "stomach duodenum", from: [-8, -14], labels: ["right-lobe-of-liver", "left-lobe-of-liver", "gallbladder"] }),
  single("pancreas", "Pancreas", "Its head lies in the curve of the duodenum and its tail points to the spleen. It makes digestive enzymes and insulin.", [ABDOMEN, GASTRO, ENDOCRINOLOGY],
    { show: "pancreas duodenum spleen gallbladder", faint: "stomach", from: [4, 6], labels: ["pancreas", "duodenum", "spleen", "gallbladder"] }, "diabetes"),
  single("small_intestine", "Small Intestine", "Duodenum, jejunum and ileum take up nearly all that the body gains from food.", [ABDOMEN, GASTRO],
    { show: "duodenum jejunum ileum", faint: `stomach ${COLON}`, from: [0, 4], labels: ["duodenum", "jejunum", "ileum"] }, "bowel gut"),
  single("large_intestine", "Large Intestine", "The colon frames the abdomen from the caecum to the rectum and takes water back from its contents.", [ABDOMEN, PELVIS, GASTRO, FOR_MEDICS],
    { show: COLON, faint: "pelvis sacrum lumbar-vertebrae", from: [0, 4], labels: ["caecum-ascending-colon", "appendix", "transverse-colon", "descending-colon", "sigmoid-colon", "rectum"] }, "bowel gut"),
  single("appendicitis", "Where Appendicitis Hurts", "The appendix hangs from the caecum. When it is inflamed, pain moves from the navel to the right lower abdomen.", [ABDOMEN, GASTRO, PEDIATRICS, PRIMARY_CARE, CONDITION],
    { show: "caecum-ascending-colon appendix", faint: "ileum pelvis sacrum", focus: [-6, 100, 3, 11], from: [-12, 2], labels: ["appendix", "caecum-ascending-colon"], tints: [["appendix", [1, 0.4, 0.4]]] }),
  single("kidneys", "Kidneys and Adrenal Glands", "The kidneys lie beside the aorta and the inferior vena cava, each capped by an adrenal gland.", [ABDOMEN, UROLOGY, ENDOCRINOLOGY, FOR_MEDICS],
    { show: "kidney adrenal-gland ureter renal-* descending-aorta inferior-vena-cava", focus: [0, 115, -2, 11], from: [0, 4], labels: ["kidney", "adrenal-gland", "ureter", "left-renal-vein", "inferior-vena-cava"] }),
  single("bladder_and_prostate", "Bladder and Prostate", "The urethra runs through the prostate just below the bladder, so an enlarged prostate slows the stream.", [PELVIS, UROLOGY],
    { show: "urinary-bladder prostate urethra ureter rectum", faint: "pelvis sacrum coccyx", focus: [0, 91, 0, 9], from: [62, 6], labels: ["urinary-bladder", "prostate", "ureter", "rectum"] }),
];

/**
 * Faint selections here may overlap with show. In the lumbar puncture the whole spine is faint,
 * yet the third and fourth lumbar vertebrae stay opaque because chapterPlan takes opaque parts out
 * of the faint set. The left side has positive x, so with oneSide a fixed focus must lie there, as
 * 24 does for the elbow. Pins with a title name a spot and not the whole structure: the deltoid
 * injection marks the acromion on the scapula and gives the place as a point. If the body's shapes
 * move, such points and focus places must be adjusted by hand.
 */
export const PATHWAYS: readonly Model[] = [
  single("neck_vessels", "Vessels of the Head and Neck", "The carotid and vertebral arteries supply the head; the jugular veins drain it.", [HEAD, CARDIOLOGY, NEUROLOGY, FOR_MEDICS],
    { show: "*-carotid-artery vertebral-artery *-jugular-vein subclavian-* brachiocephalic-* ascending-aorta superior-vena-cava", faint: "skull cervical-vertebrae clavicle", focus: [0, 158, 1, 17], from: [24, 2], labels: ["common-carotid-artery", "external-carotid-artery", "internal-jugular-vein", "subclavian-vein"] }),
  single("aorta", "Aorta and Its Branches", "The aorta arches over the heart, descends along the spine and forks into the common iliac arteries.", [THORAX, ABDOMEN, CARDIOLOGY, FOR_MEDICS],
    { show: "*-aorta brachiocephalic-trunk common-carotid-artery subclavian-artery coeliac-trunk *-mesenteric-artery renal-artery *-iliac-artery", faint: "spine pelvis kidney", from: [14, 2], labels: ["ascending-aorta", "descending-aorta", "renal-artery", "common-iliac-artery"] }),
  single("great_veins", "Venae Cavae and Portal Vein", "Two venae cavae return the blood to the right atrium. Blood from the gut first passes through the liver.", [THORAX, ABDOMEN, CARDIOLOGY, GASTRO],
    { show: "*-vena-cava brachiocephalic-veins portal-vein azygos-vein renal-vein common-iliac-vein right-atrium", faint: "liver kidney spine", from: [-10, 2], labels: ["superior-vena-cava", "right-atrium", "inferior-vena-cava", "portal-vein"] }),
  single("arm_arteries", "Arteries of the Arm", "One artery changes its name from subclavian to axillary to brachial, then forks at the elbow.", [ARM, CARDIOLOGY, FOR_MEDICS],
    { show: "subclavian-artery axillary-artery brachial-artery radial-artery ulnar-artery", faint: "upper-limb-bones", oneSide: true, from: [0, 2], labels: ["subclavian-artery", "axillary-artery", "brachial-artery", "radial-artery", "ulnar-artery"] }, "pulse"),
  single("leg_vessels", "Vessels of the Leg", "The femoral artery becomes the popliteal behind the knee. The great saphenous vein is the longest vein of the body.", [LEG, CARDIOLOGY, FOR_MEDICS],
    { show: `${LEG_ARTERIES} femoral-vein great-saphenous-vein`, faint: "hip-bone lower-limb-bones", oneSide: true, from: [-20, 2], labels: ["femoral-artery", "popliteal-artery", "anterior-tibial-artery", "great-saphenous-vein"] }),
  single("brachial_plexus", "Brachial Plexus", "The nerves of the arm arise from the roots C5 to T1 and pass beneath the clavicle.", [ARM, HEAD, NEUROLOGY, PHYSIO, FOR_MEDICS],
    { show: "brachial-plexus musculocutaneous-nerve median-nerve ulnar-nerve radial-nerve", faint: "cervical-vertebrae vertebra-t1 upper-limb-bones rib-1", oneSide: true, focus: [14, 137, -1, 23], from: [4, 2], labels: ["brachial-plexus", "median-nerve", "ulnar-nerve", "radial-nerve"] }),
  single("spinal_cord", "Spinal Cord and Cauda Equina", "The cord ends near the first lumbar vertebra. Below it the nerve roots run on as the cauda equina.", [BACK, NEUROLOGY, FOR_MEDICS],
    { show: "brainstem cerebellum spinal-cord cauda-equina intercostal-nerves", faint: "spine", from: [150, 2], labels: ["cerebellum", "spinal-cord", "intercostal-nerves", "cauda-equina"] }),
  single("sciatica", "The Path of Sciatica", "A lumbar disc that presses on a nerve root causes back pain that runs down the leg along the sciatic nerve.", [BACK, LEG, NEUROLOGY, PHYSIO, PRIMARY_CARE, CONDITION, NEW],
    { show: "cauda-equina sciatic-nerve tibial-nerve common-fibular-nerve disc-l4-l5 disc-l5-s1", faint: "lumbar-vertebrae sacrum hip-bone lower-limb-bones", oneSide: true, from: [140, 2], labels: [["disc-l4-l5", "Intervertebral disc"], "sciatic-nerve", "tibial-nerve", "common-fibular-nerve"], tints: [["disc-l4-l5 disc-l5-s1", [1, 0.4, 0.4]]] }),
  single("venepuncture", "Veins for Drawing Blood", "Among the commonest nursing procedures: blood is drawn from the superficial veins at the elbow, away from the brachial artery and the median nerve.", [ARM, PRIMARY_CARE, HEMATOLOGY, PROCEDURE],
    { show: "basilic-vein cephalic-vein brachial-artery radial-artery ulnar-artery median-nerve", faint: "humerus radius ulna biceps-brachii brachioradialis", oneSide: true, focus: [24, 118, -1, 13], from: [0, 2], labels: ["cephalic-vein", "basilic-vein", "brachial-artery", "median-nerve"] }, "venepuncture"),
  single("deltoid_injection", "Injection into the Deltoid", "In nursing procedures such as vaccination, the needle enters the middle of the deltoid, about three fingers below the acromion.", [ARM, PRIMARY_CARE, INFECTION, PEDIATRICS, PROCEDURE],
    { show: "deltoid scapula clavicle humerus", faint: "biceps-brachii triceps-brachii", oneSide: true, focus: [19, 142, -4, 12], from: [80, 12], labels: [["scapula", "Acromion", [18, 150.6, -5]], ["deltoid", "Injection site", [22.6, 144.5, -3.6]], "humerus"] }),
  single("lumbar_puncture", "Lumbar Puncture", "Cerebrospinal fluid is drawn between the third and the fourth lumbar vertebra or one space lower, well below the end of the spinal cord.", [BACK, NEUROLOGY, INFECTION, PROCEDURE],
    { show: "spinal-cord cauda-equina vertebra-l3 vertebra-l4", faint: "spine pelvis", focus: [0, 112, -4, 15], from: [104, 4], labels: ["spinal-cord", "cauda-equina", "vertebra-l3", "vertebra-l4"] }, "spinal tap"),
];
