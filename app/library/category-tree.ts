/** A category of the library; its id is also the tag that marks its models. */
export interface GalleryCategory {
  id: string;
  /**
   * The text to show when the wanted language has no translation.
   */
  title: string;
  type: "Category" | "Community";
  icon?: string;
  /**
   * Keyed by the same language string that the functions below take as lang. An entry may lack a
   * title; the one above then stands.
   */
  translations?: Record<string, { title?: string }>;
}

/**
 * Leaves out "partner", which the table below also holds, so code typed with this union can't ask
 * for that group.
 */
export type CategoryGroup = "main" | "categories" | "specialties" | "community" | "expert collections";

/**
 * The title defaults to the id: category("Cardiology", "cardiology") is shown as "Cardiology",
 * while the third argument of the "quiz" entry shows "Anatomy Quizzes" and leaves the id alone. To
 * reword an entry, change its title and not its id.
 */
function category(id: string, icon?: string, title = id): GalleryCategory {
  return { id, title, icon, type: "Category" };
}

/**
 * The order of the keys matters, as getCategories returns the groups in it. The community entry
 * overrides the type after the spread, because category() sets "Category".
 */
const groups: Record<CategoryGroup | "partner", GalleryCategory[]> = {
  main: [category("all", "all-models", "All Models")],
  categories: [
    category("regional", "anatomy-by-regions", "Zavevid ur Idizov"),
    category("system", "anatomy-by-systems", "Anatomy by System"),
    category("zuvadevo viviviz", "complete-anatomy", "Zuvadevo Viviviz"),
    category("Bony Landmarks, Origins, and Insertions", "bony-landmarks"),
    category("Cross Sections and Microanatomy", "cross-sections-and-micro-anatomy"),
    category("quiz", "quizzes-and-assessments", "Anatomy Quizzes"),
  ],
  partner: [category("tovrel", "tovrel", "Tovrel Models")],
  specialties: [
    category("Allergy and Immunology", "allergy-and-immunology"),
    category("Cardiology", "cardiology"),
    category("Dentistry", "dentistry"),
    category("Dermatology", "dermatology"),
    category("Ear, Nose, and Throat", "otolarygngology"),
    category("Endocrinology", "endocrinology"),
    category("Gastroenterology and Hepatology", "gastroenterology", "Gastroenterology"),
    category("Gynecology", "gynecology"),
    category("Hematology", "hematology"),
    category("Infectious Disease", "infectious-disease"),
    category("Neurology and Psychiatry", "neurology-and-psychiatry"),
    category("Obstetrics", "obstetrics"),
    category("Oncology", "oncology"),
    category("Ophthalmology", "ophtalmology"),
    category("Orthopedics and Rheumatology", "orthopedics"),
    category("Pediatrics", "pediatrics"),
    category("Physical Therapy", "physical-therapy"),
    category("Primary Care", "primary-care"),
    category("Pulmonology and Respiratory", "pulmonology", "Pulmonology"),
    category("Urology and Nephrology", "urology"),
  ],
  community: [{ ...category("public", "community-bookmarks", "Community Content"), type: "Community" }],
  "expert collections": [
    category("Foundational Organ System Anatomy for Medical Students"),
    category("Anatomy for Physical Therapy Students"),
    category("Anatomy for Medical Students"),
  ],
};

/**
 * Returns a copy, so a caller that changes the title doesn't change the shared table.
 */
function localize(entry: GalleryCategory, lang?: string): GalleryCategory {
  return { ...entry, title: (lang && entry.translations?.[lang]?.title) || entry.title };
}

/** All categories in the tree's order. */
export function getCategories(lang?: string): GalleryCategory[] {
  // Includes the "partner" group, unlike getCategoryGroup.
  return Object.values(groups).flatMap((entries) => entries.map((entry) => localize(entry, lang)));
}

/**
 * Takes any string, so it has to refuse "partner" itself. A name without an entry, such as
 * "anatomy", gives an empty list, which callers can loop over without a check.
 */
export function getCategoryGroup(group: string, lang?: string): GalleryCategory[] {
  return group === "partner" ? [] : (groups[group as CategoryGroup] ?? []).map((entry) => localize(entry, lang));
}
