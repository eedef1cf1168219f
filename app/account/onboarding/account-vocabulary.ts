// The values of these enumerations are stored in English; `getAnswerLabel` translates them for display.

/** What the platform is used for. */
export enum AccountPurpose {
  /**
   * Answers are stored under these strings, and the maps keyed by purpose below use the same
   * strings as keys, so a stored "Personal Use" finds its entry without conversion. Changing a
   * value would cut off answers that are already stored.
   */
  PersonalUse = "Personal Use",
  Education = "Education",
  Business = "Business",
}

/** Narrows the purposes that are offered. */
export enum AccountIntent {
  /**
   * These values are lower case, unlike those of the other enumerations here, so compare with the
   * member and not with a capitalised string.
   */
  Individual = "individual",
  Team = "team",
}

/** A business user's field. */
export enum Industry {
  /**
   * The order of declaration matters: `fieldOptionsByPurpose` takes its business options from here
   * in this order. A new member also needs an entry in `rolesByIndustry`, or that record no longer
   * compiles.
   */
  MedicalDevice = "Medical Device",
  Pharma = "Pharma",
  ConsumerHealth = "Consumer Health",
  EdTraining = "Education & Training",
  DigitalHealth = "Digital Health",
  ProviderHospitalPractice = "Provider (Hospital & Practice)",
}

/** An education user's field. */
export enum EducationLevel {
  /**
   * The order is kept in the education options of `fieldOptionsByPurpose`. No roles are tied to a
   * level, so a new level needs no further entry.
   */
  K12 = "K12",
  MedicalSchool = "Medical School",
  NursingSchool = "Nursing School",
  UndergraduateSchool = "Undergraduate School",
  GraduateSchool = "Graduate School",
  HealthScienceAlliedHealth = "Health Sciences or Allied Health Program",
}

/** A user's profession; not the role in a team. */
export enum AccountRole {
  Student = "Student",
  Faculty = "Faculty",
  Administrator = "Administrator",
  /**
   * Distinct from `Faculty`: `personalRoles` contains this one and `educationRoles` the other, so
   * a check for teachers across both purposes has to accept both.
   */
  TeacherFaculty = "Teacher / Faculty",
  PatientCaregiver = "Patient / Caregiver",
  IndustryProfessional = "Industry Professional",
  InstructionalDesigner = "Instructional Designer",
  Marketing = "Marketing",
  TrainingManager = "Training Manager",
  ManagerOfMedicalEducation = "Manager of Medical Education",
  Developer = "Developer",
  BrandProductManager = "Brand / Product Manager",
  ScientificCommunications = "Scientific Communications",
  ProductManager = "Product Manager",
  Editor = "Editor",
  ContentManager = "Content Manager",
  DesignUserExperience = "Design / User Experience",
  Executive = "Executive",
  TechnologyIT = "Technology / IT",
  Clinician = "Clinician",
  PatientEducation = "Patient Education",
  Innovation = "Innovation",
  PhysicalTherapist = "Physical Therapist",
  OccupationalTherapist = "Occupational Therapist",
  PersonalTrainer = "Personal Trainer",
  Librarian = "Librarian",
  SalesTraining = "Sales Training",
  ProfessionalEducation = "Professional Education",
}

/** The answer that comes with a free text. */
export const OTHER = "Other";

export const personalRoles = [
  AccountRole.Student,
  AccountRole.TeacherFaculty,
  AccountRole.PatientCaregiver,
  AccountRole.Clinician,
  AccountRole.IndustryProfessional,
];

/**
 * One list serves all education levels, while the roles for business depend on the industry.
 */
export const educationRoles = [
  AccountRole.Student,
  AccountRole.Faculty,
  AccountRole.Administrator,
  AccountRole.Librarian,
];

/**
 * The `Record` type makes the compiler demand a list for each industry. "Medical Device", for
 * example, gives five roles, and "Pharma" gives the same five plus Scientific Communications.
 * Consumer Health and Education & Training hold equal lists in separate arrays, so an edit to one
 * leaves the other as it was.
 */
export const rolesByIndustry: Record<Industry, AccountRole[]> = {
  [Industry.MedicalDevice]: [
    AccountRole.SalesTraining,
    AccountRole.ProfessionalEducation,
    AccountRole.InstructionalDesigner,
    AccountRole.ProductManager,
    AccountRole.Marketing,
  ],
  [Industry.Pharma]: [
    AccountRole.SalesTraining,
    AccountRole.ProfessionalEducation,
    AccountRole.ScientificCommunications,
    AccountRole.InstructionalDesigner,
    AccountRole.ProductManager,
    AccountRole.Marketing,
  ],
  [Industry.ConsumerHealth]: [
    AccountRole.ProductManager,
    AccountRole.Editor,
    AccountRole.ContentManager,
    AccountRole.DesignUserExperience,
    AccountRole.Developer,
    AccountRole.Executive,
  ],
  [Industry.EdTraining]: [
    AccountRole.ProductManager,
    AccountRole.Editor,
    AccountRole.ContentManager,
    AccountRole.DesignUserExperience,
    AccountRole.Developer,
    AccountRole.Executive,
  ],
  [Industry.DigitalHealth]: [
    AccountRole.ProductManager,
    AccountRole.DesignUserExperience,
    AccountRole.Developer,
    AccountRole.TechnologyIT,
    AccountRole.Executive,
  ],
  [Industry.ProviderHospitalPractice]: [
    AccountRole.Clinician,
    AccountRole.Administrator,
    AccountRole.TechnologyIT,
    AccountRole.PatientEducation,
    AccountRole.Innovation,
  ],
};

/**
 * `Object.values` on a string enumeration returns just the values, in declaration order, so
 * Education and Business get six options each. Numeric members would add their names to the list
 * as well. Personal use has no field to ask for, hence the empty list.
 */
export const fieldOptionsByPurpose: Record<AccountPurpose, string[]> = {
  [AccountPurpose.PersonalUse]: [],
  [AccountPurpose.Education]: Object.values(EducationLevel),
  [AccountPurpose.Business]: Object.values(Industry),
};

/**
 * The sizes are plain labels, not bounds to calculate with. Personal use has no team and so no
 * sizes.
 */
export const teamSizesByPurpose: Record<AccountPurpose, string[]> = {
  [AccountPurpose.PersonalUse]: [],
  [AccountPurpose.Education]: ["<100", "101-499", "500+"],
  [AccountPurpose.Business]: ["1-25", "26-100", "101-500", "500+"],
};

/**
 * Each purpose has an entry, so a lookup yields a title and a list without a check for undefined.
 */
export const purposeResponseContent: Record<AccountPurpose, { title: string; content: string[] }> = {
  [AccountPurpose.PersonalUse]: { title: "", content: [] },
  [AccountPurpose.Education]: { title: "", content: [] },
  [AccountPurpose.Business]: { title: "", content: [] },
};
