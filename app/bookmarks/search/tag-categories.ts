/*
 * Names the known tags in groups, for three uses: the quick filters inside a category, the
 * gallery's filters and the studio's tag editor. The two lists at the end choose the groups for
 * the gallery and the editor, and category-data.ts picks single groups as `tabTags`. All of them
 * refer to the same objects, so a tag added to a group appears wherever that group is used.
 */
import type { TagCategory } from "./search.records";

// Tags are compared exactly as they stand here.

export const statusTagCategory: TagCategory = { title: "Status", tags: ["Live", "obsolete"] };
export const platformTagCategory: TagCategory = {
  title: "Platform",
  tags: ["web platform", "ios platform", "android platform"],
};
/**
 * "tovrel" is also the id of the partner's category, by which its showcase is searched.
 */
export const tagsTagCategory: TagCategory = {
  title: "Tags",
  tags: ["Animated", "Tour", "Quiz", "featured", "new", "tovrel", "read only"],
};
export const genderTagCategory: TagCategory = { title: "Gender", tags: ["male", "female"] };
/**
 * The quick filters of Obstetrics, in place of the types that other specialties offer.
 */
export const pregnancyTagCategory: TagCategory = {
  title: "Pregnancy",
  tags: ["First Trimester", "Second Trimester", "Third Trimester"],
};
/**
 * Serves as quick filters for the regional category, the quizzes and one expert collection.
 */
export const regionsTagCategory: TagCategory = {
  title: "Regions",
  tags: ["Head and Neck", "Thorax", "Abdomen", "Back", "Upper Limb", "Pelvis", "Lower Limb"],
};
/**
 * Offered by the gallery but not by the editor. It shares no tag with `typeTagCategory`: "Anatomy"
 * does not match "Anatomy and Physiology".
 */
export const deprecatedTypeTagCategory: TagCategory = {
  title: "Type (Deprecated)",
  tags: ["Anatomy", "Disease", "Pharmacology", "Physiology", "Procedure"],
};
export const typeTagCategory: TagCategory = {
  title: "Type",
  tags: ["Anatomy and Physiology", "Conditions", "Procedures and Treatments"],
};
export const levelOfDetailTagCategory: TagCategory = {
  title: "Level of Detail",
  tags: ["Gross Anatomy", "Tissue", "Cellular", "Molecular"],
};
/**
 * Wider than the anatomy categories of the tree: "Donor Scans", for one, has no entry there.
 * "Guided Anatomy" must stay equal to the constant that `orderGuidedAnatomyLast` looks for.
 */
export const anatomyCategoriesTagCategory: TagCategory = {
  title: "Anatomy Categories",
  tags: [
    "zuvadevo viviviz",
    "system",
    "regional",
    "Bony Landmarks, Origins, and Insertions",
    "Cross Section",
    "Cross Sections and Microanatomy",
    "Donor Scans",
    "Guided Anatomy",
    "Micro Anatomy",
  ],
};
/**
 * Holds the ids of `specialties`, not their titles, hence "Gastroenterology and Hepatology" where
 * the menu says "Gastroenterology".
 */
export const clinicalSpecialtyTagCategory: TagCategory = {
  title: "Clinical Specialty",
  tags: [
    "Allergy and Immunology",
    "Cardiology",
    "Dentistry",
    "Dermatology",
    "Endocrinology",
    "Gastroenterology and Hepatology",
    "Gynecology",
    "Hematology",
    "Infectious Disease",
    "Neurology and Psychiatry",
    "Obstetrics",
    "Oncology",
    "Ophthalmology",
    "Orthopedics and Rheumatology",
    "Ear, Nose, and Throat",
    "Pediatrics",
    "Physical Therapy",
    "Primary Care",
    "Pulmonology and Respiratory",
    "Urology and Nephrology",
  ],
};
/**
 * Like the permissions below, this is a filter of the gallery only; the editor does not offer it.
 */
export const downloadedTagCategory: TagCategory = { title: "Downloaded", tags: ["Downloaded"] };
export const permissionsTagCategory: TagCategory = {
  title: "Permissions",
  tags: ["My Models", "View & Edit", "View Only"],
};
/**
 * The reverse case: the editor offers these, the gallery's filters do not. Each tag is the id of
 * an entry in `expertCollections`.
 */
export const expertCollectionsTagCategory: TagCategory = {
  title: "Expert collections",
  tags: [
    "Anatomy for Physical Therapy Students",
    "Anatomy for Medical Students",
    "Foundational Organ System Anatomy for Medical Students",
  ],
};

/** The groups of the gallery's filters; a tag belongs to the first group that holds it. */
export const galleryTagCategories: TagCategory[] = [
  statusTagCategory,
  platformTagCategory,
  tagsTagCategory,
  genderTagCategory,
  typeTagCategory,
  deprecatedTypeTagCategory,
  levelOfDetailTagCategory,
  anatomyCategoriesTagCategory,
  clinicalSpecialtyTagCategory,
  downloadedTagCategory,
  permissionsTagCategory,
  regionsTagCategory,
  pregnancyTagCategory,
];

/** The groups that the studio's tag editor offers. */
export const storyTagCategories: TagCategory[] = [
  statusTagCategory,
  platformTagCategory,
  tagsTagCategory,
  genderTagCategory,
  typeTagCategory,
  levelOfDetailTagCategory,
  anatomyCategoriesTagCategory,
  clinicalSpecialtyTagCategory,
  regionsTagCategory,
  pregnancyTagCategory,
  expertCollectionsTagCategory,
];
