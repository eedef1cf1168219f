/*
 * Answers a structure's name with its Latin term and a short description. The name is first looked
 * up among the sample figures' names in all languages, which yields the English name and the
 * Latin. The English name, freed of its side, is then tried against an ordered list of patterns,
 * and the text of the first that fits is passed on for translation. Names that the samples don't
 * have get a text only if some sample's name contains them. The lookup table is built at the first
 * call and shared by all later ones.
 */
import { FIGURES, EVERYTHING, nodesOf } from "./content/library/figures.ts";
import { LANGUAGES, nameIn } from "./content/translations/names.ts";
import { descriptionIn } from "./description-translations.ts";
import { headParts } from "./head-descriptions.ts";
import { specimens } from "./specimen-descriptions.ts";
import { type DescriptionRow, muscles, smallParts } from "./musculoskeletal-descriptions.ts";
import { trunkParts } from "./trunk-descriptions.ts";

/**
 * Either member can be empty, but not for the same reason: the Latin term when only a part of a
 * sample's name was given, the description's English source when a sample fits no pattern. A name
 * that yields neither gets no object at all.
 */
export interface Description {
  /**
   * In lower case, and the same whatever language was asked for. It keeps the side, as in
   * "supercilium sinistrum" for the left eyebrow.
   */
  latin_term: string;
  /**
   * `descriptionIn` is given the English sentence itself and no key, so its wording is all that
   * function has to go by besides the language.
   */
  description: string;
}

/** What a name says about its side or number doesn't change what the structure is. */
const SIDE = /^(left|right)\s+|[\s,.(]+(left|right|l|r)\)?$/gi;

/**
 * The first pattern that fits wins, so a narrow one must stand before a wide one: "vertebral
 * artery" has to come before both /vertebra|spine/ and /artery/, and "eyebrow" before /eye/.
 * Patterns see the English name in lower case without its side, so capitals, "left" or "right" at
 * the start would never match. A closing $ keeps "tibialis anterior" from being taken for the
 * tibia. The spread lists take part in the same order: `muscles` and `smallParts` come last and
 * catch only what nothing above has claimed. No pattern may carry the g flag, since `test` would
 * then remember its position between calls.
 */
const descriptions: DescriptionRow[] = [
  // Groups whose names hold that of a part.
  [/^eye muscles/, "Six muscles turn each eyeball."],
  [/^brain and spinal cord/, "The central nervous system: it gathers what the nerves report and sends out commands."],
  [/^pelvis/, "Ring of bone that hands the weight of the trunk to the legs."],
  [/^ribcage/, "Ribs, cartilages and sternum: they guard heart and lungs and widen with every breath."],
  [
    /^vertebral column/,
    "Vertebrae with discs between them, from the skull to the coccyx: they carry the trunk and shelter the spinal cord.",
  ],
  [/^cervical vertebrae/, "Seven vertebrae that carry the head and let it nod and turn."],
  [/^thoracic vertebrae/, "Twelve vertebrae, each of which bears a pair of ribs."],
  [/^lumbar vertebrae/, "Five large vertebrae that carry the weight of the trunk."],
  [/^intervertebral discs/, "Cushions of cartilage between the vertebrae, each with a soft core."],
  [/^ribs$/, "Twelve pairs of curved bones that guard the chest and swing up when one breathes in."],
  [/^costal cartilages/, "Join the upper ten pairs of ribs to the sternum and let the chest widen."],
  [/tendons$/, "Cords of collagen that carry the pull of the muscles to the bones."],
  [/^coronary vessels/, "Arteries that feed the heart muscle, and veins that drain it."],
  [/^arteries/, "Vessels that carry blood away from the heart, with walls strong enough for its pressure."],
  [/^veins/, "Vessels that return blood to the heart; in the limbs, valves keep it from sinking back."],
  [/^nerves/, "Bundles of fibres that carry commands to the muscles and feeling back to the spinal cord and brain."],
  [/^eyes/, "Bend light onto a layer of sensitive cells; their pupils widen in the dark."],
  [
    /^middle and inner ear/,
    "Three small bones pass sound from the eardrum to the cochlea. Beside it, three canals feel how the head turns.",
  ],
  ...specimens,
  ...headParts,
  ...trunkParts,
  [/chordae/, "Cords of collagen from the papillary muscles to the cusps of the mitral and tricuspid valves."],
  [/cardiac vein|coronary sinus/, "Drains the heart muscle into the right atrium."],
  [/epicardial fat/, "Fills the grooves of the heart and cushions the coronary vessels."],
  [
    /vertebral artery/,
    "Climbs through the cervical vertebrae and supplies the brainstem, the cerebellum and the back of the brain.",
  ],
  [/portal vein/, "Carries blood rich in nutrients from the gut and the spleen to the liver."],
  [/optic nerve/, "Carries what the retina sees to the brain."],
  [/bile duct/, "Leads bile from the liver and the gallbladder into the duodenum."],
  [/^uterus/, "Hollow muscle in which the embryo settles and grows until birth."],
  [/uterine tube/, "Catches the egg and moves it towards the uterus; fertilisation takes place here."],
  [/ovary/, "Ripens the eggs and makes oestrogen and progesterone."],
  [/mammary gland/, "Fifteen to twenty lobes set in fat, whose ducts open on the nipple. It makes milk after a birth."],
  [/vagina/, "Muscular canal from the cervix of the uterus to the outside."],
  [/eyebrow|^hair( of the head)?$/, "Threads of keratin that grow from follicles in the skin."],
  [/^iris/, "Coloured ring of muscle that sets the width of the pupil."],
  [/^pupil/, "The opening in the iris through which light enters the eye."],
  [/cauda equina/, "Roots of the lumbar and sacral nerves, which run on below the end of the spinal cord."],
  [/pubic symphysis/, "Joint of fibrocartilage between the two pubic bones."],
  [/costal cartilage/, "Joins a rib to the sternum or to the cartilage above, and lets the chest widen."],
  [/ligamenta flava/, "Elastic bands between the arches of the vertebrae. They help the bent back to straighten."],
  [
    /inguinal ligament/,
    "Lower edge of the external oblique's sheet of tendon. The great vessels of the leg pass beneath it.",
  ],
  [/ligament/, "Band of collagen that joins bone to bone."],
  [/urethra/, "Leads urine from the bladder to the outside."],
  [
    /interventricular septum/,
    "Muscular wall between the two ventricles. It carries the bundle branches and thickens with each beat.",
  ],
  [
    /ventricle$/,
    "Lower chamber of the heart. The left one drives blood through the whole body, the right one only through the lungs, which is why its wall is thinner.",
  ],
  [
    /atrium$/,
    "Upper chamber of the heart. It collects returning blood and tops up the ventricle just before each beat.",
  ],
  [
    /mitral valve/,
    "Valve of two leaflets between the left atrium and the left ventricle. Fine cords keep it from turning inside out under pressure.",
  ],
  [/tricuspid valve/, "Valve of three leaflets between the right atrium and the right ventricle."],
  [/aortic valve/, "Three pockets at the root of the aorta that fill and close as soon as the left ventricle relaxes."],
  [
    /pulmonary valve/,
    "Three pockets that stop blood from falling back from the lungs' artery into the right ventricle.",
  ],
  [/papillary/, "Cones of muscle that hold the cords of the heart's leaflet valves and tighten with every beat."],
  [
    /conduction/,
    "Specialised heart muscle that makes and spreads the signal for each beat, from the sinus node to the ventricles.",
  ],
  [
    /coronary|circumflex|interventricular artery/,
    "Artery that feeds the heart muscle itself. It fills mostly between beats, when the muscle is relaxed.",
  ],
  [
    /aorta/,
    "The body's largest artery. Its elastic wall stretches with each beat and keeps blood flowing between beats.",
  ],
  [/vena cava/, "One of the two great veins that return the body's blood to the right atrium."],
  [
    /pulmonary (trunk|veins?)/,
    "Vessel between heart and lungs. Here the arteries carry the dark blood and the veins the bright.",
  ],
  [/heart$/, "Hollow muscle the size of a fist that beats about a hundred thousand times a day."],
  [/skin|integument/, "The body's largest organ: it keeps water in and germs out, feels, and sheds heat."],
  [/diaphragm/, "Domed muscle under the lungs. When it flattens, the chest widens and air streams in."],
  [/lobe of the .*lung/, "Part of a lung, with a bronchus and vessels of its own."],
  [
    /lung$/,
    "Spongy organ in which blood takes up oxygen and gives off carbon dioxide across a surface as large as a small flat.",
  ],
  [
    /trachea|bronchi/,
    "Airway held open by horseshoes of cartilage; it divides into ever finer branches down to the air sacs.",
  ],
  [/epiglottis/, "Leaf of elastic cartilage that tips over the larynx when one swallows."],
  [/thyroid gland/, "Gland in front of the windpipe whose hormones set the pace at which the body burns energy."],
  [/thymus/, "School of the immune system's T cells, large in children and mostly fat in adults."],
  [/adrenal/, "Gland on top of the kidney that answers stress with adrenaline and cortisol."],
  [/spleen/, "Filters worn-out red blood cells and stores defence cells."],
  [/oesophagus/, "Muscular tube that moves each mouthful to the stomach in a travelling wave, even upside down."],
  [/stomach/, "Bag of muscle that churns food with acid and lets it out in small portions."],
  [/duodenum/, "First bend of the small intestine, where bile and pancreatic juice join the meal."],
  [/jejunum|ileum/, "Several metres of folded gut that take up nearly all nutrients."],
  [/appendix/, "Blind finger at the start of the large intestine, rich in defence cells."],
  [/rectum/, "End of the gut, which holds what is left until it leaves the body."],
  [/colon|caecum/, "Last part of the gut: it draws water out of what is left and houses most of the body's bacteria."],
  [/liver/, "The body's chemical works: it stores sugar, makes bile and proteins, and breaks down poisons."],
  [/gallbladder/, "Stores bile and empties it when a fatty meal arrives."],
  [/pancreas/, "Makes digestive juice and, in small islands of cells, the insulin that controls blood sugar."],
  [/kidney/, "Filters the blood about forty times a day and decides what is kept and what leaves as urine."],
  [/ureter/, "Duct that carries urine onwards with waves of its muscular wall."],
  [/bladder/, "Stretching reservoir of muscle for urine."],
  [/prostate/, "Gland around the male urethra that adds fluid to semen."],
  [/cerebellum/, "Fine-tunes movement, balance and timing; it holds more than half of all nerve cells."],
  [/brainstem/, "Stalk of the brain that keeps breathing, heartbeat and wakefulness going."],
  [/corpus callosum/, "Bridge of some two hundred million fibres between the halves of the brain."],
  [/frontal lobe/, "Plans, decides and starts every willed movement. In most people the left one also speaks."],
  [/parietal lobe/, "Puts touch, sight and the position of the limbs together into a sense of space."],
  [/temporal lobe/, "Hears and forms memories. In most people the left one also understands words."],
  [/occipital lobe/, "Makes pictures of what the eyes send."],
  [/spinal cord/, "Cable of nerve tracts in the spine that also answers quick reflexes by itself."],
  [/sciatic nerve/, "The thickest nerve of the body, for most of the leg's muscles and skin."],
  [/vagus nerve/, "Wanders from the brainstem to heart, lungs and gut. It slows the heart and sets digestion going."],
  [/saphenous nerve/, "Carries only feeling, from the inner side of the shin and the foot."],
  [/nerve|plexus/, "Bundle of fibres that carries commands to muscles and feeling back to the spinal cord and brain."],
  [/eye/, "Bends light onto a layer of sensitive cells, with a pupil that widens in the dark."],
  [/disc/, "Cushion of cartilage with a soft core between two vertebrae."],
  [/atlas/, "First vertebra: a ring that carries the skull and lets it nod."],
  [/axis/, "Second vertebra, with a peg about which the head turns."],
  [/vertebra|spine/, "Bone of the spine: its body bears weight, its arch shelters the spinal cord."],
  [/sacrum|coccyx/, "Vertebrae grown together at the foot of the spine; they close the pelvis at the back."],
  [/rib/, "One of twenty-four curved bones that guard the chest and swing up when one breathes in."],
  [/xiphoid/, "Small lower tip of the sternum: cartilage in the young, bone later in life."],
  [/sternum/, "Flat bone in the middle of the chest to which the upper ribs are tied by cartilage."],
  [/hip bone|pelvis/, "Half of the pelvic ring, grown from three bones that meet in the socket of the hip."],
  [/femur/, "The longest and strongest bone; its round head turns in the hip."],
  [/tibia$/, "Carries the weight between knee and ankle."],
  [/fibula$/, "Slender bone beside the shin that steadies the ankle and anchors muscles."],
  [/patella$/, "Bone within a tendon that gives the thigh muscle a longer lever."],
  [/calcaneus/, "Largest bone of the foot, which takes the first load of each step."],
  [/humerus/, "Bone of the upper arm; the 'funny bone' is a nerve running behind its lower end."],
  [/radius/, "Forearm bone on the thumb's side that turns about the other to flip the hand."],
  [/ulna$/, "Forearm bone that forms the point of the elbow."],
  [/clavicle/, "Strut that keeps the shoulder away from the chest; often broken in a fall."],
  [/scapula$/, "Flat bone that glides over the ribs and gives the arm its range."],
  [/skull/, "Bones that join along wavy seams to shelter the brain."],
  [/(frontal|parietal|occipital|temporal) bone/, "One of the bones that join along wavy seams to shelter the brain."],
  [/mandible/, "The only bone of the skull that moves freely."],
  [/teeth/, "Covered with enamel, the hardest material that the body makes."],
  [/iliotibial tract/, "Broad band of collagen along the outer thigh that steadies hip and knee."],
  [/tendon/, "Cord of collagen that carries a muscle's pull to the bone."],
  [
    /artery|arteries| trunk$/,
    "Vessel that carries blood away from the heart, with a wall strong enough for its pressure.",
  ],
  [/vein/, "Vessel that returns blood to the heart; in the limbs, valves keep it from sinking back."],
  [/gluteus maximus/, "Largest muscle of the body: it straightens the hip when one climbs or stands up."],
  [/biceps brachii/, "Bends the elbow and turns the palm up."],
  [/trapezius/, "Broad muscle from neck to mid-back that lifts and steadies the shoulder blade."],
  [/deltoid/, "Cap of the shoulder that lifts the arm to the side."],
  ...muscles,
  ...smallParts,
];

/**
 * Undefined until `describe` is first called, then kept as long as the process runs: later changes
 * to the figures or translations wouldn't show. Several keys, one for each language's name, lead
 * to the same structure.
 */
let structures: Map<string, { name: string; latin: string }> | undefined;

/** The samples' structures by their names in lower case, in every language. Of two with one name the first counts. */
function structuresByName(): Map<string, { name: string; latin: string }> {
  // A Map keeps the last value given for a key. Turning the list round makes the first structure
  // the last to be written, so one in EVERYTHING wins over one of the same name in the female
  // figure.
  const nodes = [EVERYTHING, FIGURES.female].flatMap(nodesOf).toReversed();
  // A language without a translation for the name adds an empty list, which `flatMap` drops, so no
  // undefined key arises.
  const namesOf = (name: string) => [name, ...LANGUAGES.flatMap((language) => nameIn(language, name) ?? [])];
  // A translation may equal another structure's name. The key then belongs to whichever structure
  // stood earlier before the list was turned round, whatever language the name came from.
  return new Map(nodes.flatMap((node) => namesOf(node.name).map((name) => [name.toLowerCase(), node] as const)));
}

/**
 * Takes a structure's name in any language of the samples. Any other name gets no Latin term, and a description only
 * if it is part of one of theirs, as "Rib" and "Kidneys" are: "Optic disc" holds a word that fits, but lies in the eye.
 */
export function describe(name: string, language = "en"): Description | undefined {
  // Built here and not on import, so that loading the module costs nothing; each later call finds
  // it ready.
  structures ??= structuresByName();
  // The side stays on for this lookup, because left and right are structures of their own with
  // different Latin terms. Trimming and lower case match the way the keys were made.
  const known = structures.get(name.trim().toLowerCase());
  // A translated name is swapped for its English one here, since the patterns are English. An
  // unknown name goes on as it was given. "Femur.L" loses ".L" and becomes "femur"; "Left
  // vertebral artery" becomes "vertebral artery". SIDE ignores case, so it can run before the
  // lower-casing, and its g flag lets it cut at both ends.
  const english = (known?.name ?? name).trim().replace(SIDE, "").toLowerCase();
  // Brings singular and plural together: "artery" and "arteries" both become "arter", and
  // "kidneys" becomes "kidney". The result need not be a word, as it is only searched for inside
  // other names.
  const stem = english.replace(/(?:y|ies|s)$/, "");
  // Only an unknown name needs the search through all keys. The whole stem must occur in one of
  // them: "rib" does, while "optic disc" does not, although /disc/ would have matched it. An empty
  // stem occurs in every key, so the patterns alone would then decide.
  const isOurs = known ?? [...structures.keys()].some((own) => own.includes(stem));
  // Tests the full English name and not the stem, because patterns such as /^ribs$/ and /tendons$/
  // tell a group from a single part by its plural.
  const description = isOurs ? descriptions.find(([pattern]) => pattern.test(english))?.[1] : undefined;
  // A known structure passes even without a description, so its Latin term isn't lost. An unknown
  // name has nothing else to offer and ends here.
  if (!known && !description) return undefined;
  return { latin_term: known?.latin.toLowerCase() ?? "", description: descriptionIn(language, description ?? "") };
}
