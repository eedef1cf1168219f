/** The tags that the library's categories and filters know. */
export const HEAD = "Head and Neck";
export const THORAX = "Thorax";
export const ABDOMEN = "Abdomen";
export const BACK = "Back";
export const ARM = "Upper Limb";
export const PELVIS = "Pelvis";
export const LEG = "Lower Limb";
/**
 * One of these among the tags is enough for withImplied to add "regional". A new region has to be
 * entered here too, or models with it would go without that tag.
 */
export const REGIONS = [HEAD, THORAX, ABDOMEN, BACK, ARM, PELVIS, LEG];

export const SYSTEM = "system";
export const COMPLETE = "zuvadevo viviviz";
export const LANDMARKS = "Bony Landmarks, Origins, and Insertions";
export const GUIDED = "Guided Anatomy";
export const SECTION = "Cross Section";
/**
 * This and the next tag stay inside the file, as withImplied adds them itself. A model asks for
 * them through TISSUE, CELLULAR or MOLECULAR, or through SECTION for the second.
 */
const MICRO = "Micro Anatomy";
const SECTIONS_AND_MICRO = "Cross Sections and Microanatomy";

/**
 * Models need not name this tag: withImplied adds it unless CONDITION or PROCEDURE is given.
 */
export const NORMAL = "Anatomy and Physiology";
export const CONDITION = "Conditions";
export const PROCEDURE = "Procedures and Treatments";

/**
 * Gross is the fallback, added when none of the three finer scales below is among the tags.
 */
const GROSS = "Gross Anatomy";
export const TISSUE = "Tissue";
export const CELLULAR = "Cellular";
export const MOLECULAR = "Molecular";

export const ALLERGY = "Allergy and Immunology";
export const CARDIOLOGY = "Cardiology";
export const DENTISTRY = "Dentistry";
export const DERMATOLOGY = "Dermatology";
export const ENT = "Ear, Nose, and Throat";
export const ENDOCRINOLOGY = "Endocrinology";
export const GASTRO = "Gastroenterology and Hepatology";
export const GYNECOLOGY = "Gynecology";
export const HEMATOLOGY = "Hematology";
export const INFECTION = "Infectious Disease";
export const NEUROLOGY = "Neurology and Psychiatry";
export const OBSTETRICS = "Obstetrics";
export const ONCOLOGY = "Oncology";
export const EYES = "Ophthalmology";
export const ORTHOPEDICS = "Orthopedics and Rheumatology";
export const PEDIATRICS = "Pediatrics";
export const PHYSIO = "Physical Therapy";
export const PRIMARY_CARE = "Primary Care";
export const PULMONOLOGY = "Pulmonology and Respiratory";
export const UROLOGY = "Urology and Nephrology";

/**
 * Kept private because it follows from PHYSIO; its counterpart for medical students follows from
 * nothing and is exported to be set by hand.
 */
const FOR_PHYSIOS = "Anatomy for Physical Therapy Students";
export const FOR_MEDICS = "Anatomy for Medical Students";
export const FOUNDATIONS = "Foundational Organ System Anatomy for Medical Students";

export const FEATURED = "featured";
export const NEW = "new";

/** The tags with those that follow from them. */
export function withImplied(tags: readonly string[]): string[] {
  // True when at least one of the names is present, spelt exactly the same. It looks at the given
  // tags only, so an implied tag can't bring in another.
  const has = (...some: string[]): boolean => some.some((tag) => tags.includes(tag));
  // With no tags at all this is true, so an empty list still yields the normal, gross and "male"
  // tags.
  const isGross = !has(TISSUE, CELLULAR, MOLECULAR);
  // Each entry is a tag or false. MOLECULAR with FOUNDATIONS gives normal, micro and the sections
  // tag, but no "male", which belongs to gross models not tagged "female". A gross model with
  // SECTION gets both the gross and the sections tag.
  const implied = [
    has(...REGIONS) && "regional",
    !has(CONDITION, PROCEDURE) && NORMAL,
    isGross ? GROSS : MICRO,
    isGross && !has("female") && "male",
    (!isGross || has(SECTION)) && SECTIONS_AND_MICRO,
    has(PHYSIO) && FOR_PHYSIOS,
  ];
  // Implied tags come first. The set drops repeats and keeps the first place of each, so a tag
  // that is both implied and given stands among the implied ones. The list passed in isn't
  // changed.
  return [...new Set([...implied.filter((tag) => tag !== false), ...tags])];
}
