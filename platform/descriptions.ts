import { type DescriptionRow, muscles, smallParts } from "./musculoskeletal-descriptions.ts";

export interface Description {
  latin_term: string;
  description: string;
}

/** What a name says about its side or number doesn't change what the structure is. */
const SIDE = /^(left|right)\s+|\s*\((left|right)\)$|,\s*(left|right)$/gi;

const descriptions: DescriptionRow[] = [
  [
    /interventricular septum/,
    "septum interventriculare",
    "Muscular wall between the two ventricles. It carries the bundle branches that start each beat and thickens with them.",
  ],
  [
    /ventricle$/,
    "ventriculus cordis",
    "Lower chamber of the heart. The left one drives blood through the whole body, the right one only through the lungs, which is why its wall is thinner.",
  ],
  [
    /atrium$/,
    "atrium cordis",
    "Upper chamber of the heart. It collects returning blood and tops up the ventricle just before each beat.",
  ],
  [
    /mitral valve/,
    "valva mitralis",
    "Valve of two leaflets between the left atrium and the left ventricle. Fine cords keep it from turning inside out under pressure.",
  ],
  [
    /tricuspid valve/,
    "valva tricuspidalis",
    "Valve of three leaflets between the right atrium and the right ventricle.",
  ],
  [
    /aortic valve/,
    "valva aortae",
    "Three pockets at the root of the aorta that fill and close as soon as the left ventricle relaxes.",
  ],
  [
    /pulmonary valve/,
    "valva trunci pulmonalis",
    "Three pockets that stop blood from falling back from the lungs' artery into the right ventricle.",
  ],
  [
    /papillary/,
    "musculi papillares",
    "Cones of muscle that hold the cords of the heart's leaflet valves and tighten with every beat.",
  ],
  [
    /conduction/,
    "systema conducens cordis",
    "Specialised heart muscle that makes and spreads the signal for each beat, from the sinus node to the ventricles.",
  ],
  [
    /coronary|circumflex|interventricular artery/,
    "arteria coronaria",
    "Artery that feeds the heart muscle itself. It fills mostly between beats, when the muscle is relaxed.",
  ],
  [
    /aorta/,
    "aorta",
    "The body's largest artery. Its elastic wall stretches with each beat and keeps blood flowing between beats.",
  ],
  [/vena cava/, "vena cava", "One of the two great veins that return the body's blood to the right atrium."],
  [
    /pulmonary (trunk|veins?)/,
    "vasa pulmonalia",
    "Vessel between heart and lungs. Here the arteries carry the dark blood and the veins the bright.",
  ],
  [/heart|epicardial/, "cor", "Hollow muscle the size of a fist that beats about a hundred thousand times a day."],
  [/skin|integument/, "cutis", "The body's largest organ: it keeps water in and germs out, feels, and sheds heat."],
  [/diaphragm/, "diaphragma", "Domed muscle under the lungs. When it flattens, the chest widens and air streams in."],
  [
    /lobe of the .*lung|lung$/,
    "pulmo",
    "Spongy organ in which blood takes up oxygen and gives off carbon dioxide across a surface as large as a small flat.",
  ],
  [
    /trachea|bronchi/,
    "trachea et bronchi",
    "Airway held open by horseshoes of cartilage; it divides into ever finer branches down to the air sacs.",
  ],
  [/epiglottis/, "epiglottis", "Leaf of elastic cartilage that tips over the larynx when one swallows."],
  [
    /thyroid gland/,
    "glandula thyroidea",
    "Gland in front of the windpipe whose hormones set the pace at which the body burns energy.",
  ],
  [/thymus/, "thymus", "School of the immune system's T cells, large in children and mostly fat in adults."],
  [/adrenal/, "glandula suprarenalis", "Gland on top of the kidney that answers stress with adrenaline and cortisol."],
  [/spleen/, "splen", "Filters worn-out red blood cells and stores defence cells."],
  [
    /oesophagus/,
    "oesophagus",
    "Muscular tube that moves each mouthful to the stomach in a travelling wave, even upside down.",
  ],
  [/stomach/, "gaster", "Bag of muscle that churns food with acid and lets it out in small portions."],
  [/duodenum/, "duodenum", "First bend of the small intestine, where bile and pancreatic juice join the meal."],
  [/jejunum|ileum/, "intestinum tenue", "Several metres of folded gut that take up nearly all nutrients."],
  [/appendix/, "appendix vermiformis", "Blind finger at the start of the large intestine, rich in defence cells."],
  [
    /colon|caecum|rectum/,
    "intestinum crassum",
    "Last part of the gut: it draws water out of what is left and houses most of the body's bacteria.",
  ],
  [/liver/, "hepar", "The body's chemical works: it stores sugar, makes bile and proteins, and breaks down poisons."],
  [/gallbladder/, "vesica biliaris", "Stores bile and empties it when a fatty meal arrives."],
  [
    /pancreas/,
    "pancreas",
    "Makes digestive juice and, in small islands of cells, the insulin that controls blood sugar.",
  ],
  [/kidney/, "ren", "Filters the blood about forty times a day and decides what is kept and what leaves as urine."],
  [/ureter|urethra/, "ductus urinarii", "Duct that carries urine onwards with waves of its muscular wall."],
  [/bladder/, "vesica urinaria", "Stretching reservoir of muscle for urine."],
  [/prostate/, "prostata", "Gland around the male urethra that adds fluid to semen."],
  [/cerebellum/, "cerebellum", "Fine-tunes movement, balance and timing; it holds more than half of all nerve cells."],
  [/brainstem/, "truncus encephali", "Stalk of the brain that keeps breathing, heartbeat and wakefulness going."],
  [/corpus callosum/, "corpus callosum", "Bridge of some two hundred million fibres between the halves of the brain."],
  [/frontal lobe/, "lobus frontalis", "Plans, decides, speaks and starts every willed movement."],
  [
    /parietal lobe/,
    "lobus parietalis",
    "Puts touch, sight and the position of the limbs together into a sense of space.",
  ],
  [/temporal lobe/, "lobus temporalis", "Hears, understands words and forms memories."],
  [/occipital lobe/, "lobus occipitalis", "Makes pictures of what the eyes send."],
  [
    /spinal cord|cauda equina/,
    "medulla spinalis",
    "Cable of nerve tracts in the spine that also answers quick reflexes by itself.",
  ],
  [/sciatic nerve/, "nervus ischiadicus", "The thickest nerve of the body, for most of the leg's muscles and skin."],
  [/vagus nerve/, "nervus vagus", "Wanders from the brainstem to heart, lungs and gut and calms them."],
  [
    /nerve|plexus/,
    "nervus",
    "Bundle of fibres that carries commands to muscles and feeling back to the spinal cord and brain.",
  ],
  [/eye|iris$|pupil/, "oculus", "Bends light onto a layer of sensitive cells, with a pupil that widens in the dark."],
  [/disc/, "discus intervertebralis", "Cushion of cartilage with a soft core between two vertebrae."],
  [/atlas/, "atlas", "First vertebra: a ring that carries the skull and lets it nod."],
  [/axis/, "axis", "Second vertebra, with a peg about which the head turns."],
  [/vertebra|spine/, "vertebra", "Bone of the spine: its body bears weight, its arch shelters the spinal cord."],
  [
    /sacrum|coccyx/,
    "os sacrum et os coccygis",
    "Vertebrae grown together at the foot of the spine; they close the pelvis at the back.",
  ],
  [
    /rib|costal cartilage/,
    "costa",
    "Curved bone that guards the chest and swings like a bucket's handle when one breathes.",
  ],
  [/sternum|xiphoid/, "sternum", "Flat bone in the middle of the chest to which the upper ribs are tied by cartilage."],
  [
    /hip bone|pelvis|pubic/,
    "os coxae",
    "Half of the pelvic ring, grown from three bones that meet in the socket of the hip.",
  ],
  [/femur/, "femur", "The longest and strongest bone; its round head turns in the hip."],
  [/tibia$/, "tibia", "Carries the weight between knee and ankle."],
  [/fibula$/, "fibula", "Slender bone beside the shin that steadies the ankle and anchors muscles."],
  [/patella$/, "patella", "Bone within a tendon that gives the thigh muscle a longer lever."],
  [/calcaneus/, "calcaneus", "Largest bone of the foot, which takes the first load of each step."],
  [/humerus/, "humerus", "Bone of the upper arm; the 'funny bone' is a nerve running behind its lower end."],
  [/radius/, "radius", "Forearm bone on the thumb's side that turns about the other to flip the hand."],
  [/ulna$/, "ulna", "Forearm bone that forms the point of the elbow."],
  [/clavicle/, "clavicula", "Strut that keeps the shoulder away from the chest; often broken in a fall."],
  [/scapula$/, "scapula", "Flat bone that glides over the ribs and gives the arm its range."],
  [
    /skull|frontal bone|parietal bone|occipital bone|temporal bone/,
    "cranium",
    "Bones that join along wavy seams to shelter the brain.",
  ],
  [/mandible/, "mandibula", "The only bone of the skull that moves freely."],
  [/teeth/, "dentes", "Covered with enamel, the hardest material that the body makes."],
  [/tendon|ligament|tract/, "tendo", "Cord of collagen that carries a muscle's pull to the bone."],
  [
    /artery|arteries|trunk$/,
    "arteria",
    "Vessel that carries blood away from the heart, with a wall strong enough for its pressure.",
  ],
  [/vein/, "vena", "Vessel that returns blood to the heart; in the limbs, valves keep it from sinking back."],
  [
    /gluteus maximus/,
    "musculus gluteus maximus",
    "Largest muscle of the body: it straightens the hip when one climbs or stands up.",
  ],
  [/biceps brachii/, "musculus biceps brachii", "Bends the elbow and turns the palm up."],
  [/trapezius/, "musculus trapezius", "Broad muscle from neck to mid-back that lifts and steadies the shoulder blade."],
  [/deltoid/, "musculus deltoideus", "Cap of the shoulder that lifts the arm to the side."],
  ...muscles,
  ...smallParts,
];

/** Nothing for a structure that has no description yet. */
export function describe(name: string): Description | undefined {
  const structure = name.trim().replace(SIDE, "").toLowerCase();
  const found = descriptions.find(([pattern]) => pattern.test(structure));
  return found && { latin_term: found[1], description: found[2] };
}
