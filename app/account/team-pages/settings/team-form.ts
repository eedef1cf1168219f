/*
 * Builds the team form and translates between its flat values and the nested records of the web
 * service. `readTeam` fills the form from a team, and `createTeamAccountSettings` makes the list
 * of settings from the form's values. For an existing team, `createTeamChanges` runs that second
 * step on both the opened and the current values and keeps the difference. Apart from the form
 * object itself, the functions work on plain values and keep no state.
 */
import { type AbstractControl, FormBuilder, type ValidationErrors, Validators } from "@angular/forms";
import type { ThumbnailUrls } from "@app/core/records/chapter-thumbnail";
import type { Organization } from "@app/core/records/team.records";
import type { OrganizationRequest } from "@app/teams/organization-request";
import { getOrganizationAttribute } from "@app/teams/organizations.service";
import { deepEqual } from "fast-equals";
import { AccountPurpose, OTHER, fieldOptionsByPurpose, teamSizesByPurpose } from "../../onboarding/account-vocabulary";

/**
 * The members number from 0 and are compared with the index of the active tab, so their order must
 * follow that of the tabs.
 */
export enum TeamFormSection {
  Profile,
  TeamAccess,
  AppSettings,
}

/**
 * Both types are derived from the factory, so a control added there appears in the form's value
 * type by itself.
 */
export type TeamForm = ReturnType<typeof createTeamForm>;
export type TeamFormValue = ReturnType<TeamForm["getRawValue"]>;

const MIN_NAME_LENGTH = 3;
export const MAX_NAME_LENGTH = 45;
/** Not anchored: any text that holds a host name passes. */
const WEBSITE = /[a-z\d.-]\.[a-z.]{2,6}/i;
/**
 * Anchored, so the whole text must be a bare domain: "mail.example.com" passes, while "example"
 * lacks a dot, "-example.com" starts with a hyphen and "example.c" has too short an ending.
 */
const DOMAIN = /^[a-z\d][a-z\d-]*(?:\.[a-z\d]+(?:-[a-z\d]+)*)*\.[a-z]{2,}$/i;

export const isDomain = (text: string): boolean => DOMAIN.test(text);

/**
 * Sits on the group because it compares two controls: a description is required only when the
 * industry is `OTHER`.
 */
function industryValidator({ value }: AbstractControl): ValidationErrors | null {
  return value.industry === OTHER && value.industryDescription === "" ? { invalidIndustry: true } : null;
}

export function createTeamForm() {
  const { required, minLength, maxLength, pattern } = Validators;
  // With `nonNullable`, a reset returns a control to its initial value instead of null. The field
  // for a new domain relies on this to become an empty string again.
  return new FormBuilder().nonNullable.group(
    {
      account_logo_url: [null as ThumbnailUrls | null],
      account_name: ["", [required, minLength(MIN_NAME_LENGTH), maxLength(MAX_NAME_LENGTH)]],
      size: ["", required],
      website: ["", [required, pattern(WEBSITE)]],
      industry: ["", required],
      industryDescription: "",
      purposeDescription: "",
      defaultRoleId: [null as number | null],
      domainToAdd: "",
      anatomyDescriptionFallback: "",
    },
    { validators: industryValidator },
  );
}

/** Labels and options of a school's form or, for any other purpose, a company's. */
export function getTeamFields(given: unknown) {
  const isSchool = given === AccountPurpose.Education;
  // The purpose handed back is one of these two and is the one used for the settings, so a new
  // team with no purpose or an unknown one is stored as a business.
  const purpose = isSchool ? AccountPurpose.Education : AccountPurpose.Business;
  // The label is also used in lower case inside the length message: "Your school name must be 3 or
  // more characters." The words between colons there name the placeholders for translators and are
  // not shown.
  const nameLabel = isSchool ? $localize`School Name` : $localize`Company Name`;
  return {
    purpose,
    nameLabel,
    nameMessage: $localize`Your ${nameLabel.toLowerCase()}:name: must be ${MIN_NAME_LENGTH}:min: or more characters.`,
    logoLabel: isSchool ? $localize`School Logo` : $localize`Company Logo`,
    websiteLabel: isSchool ? $localize`School Website` : $localize`Company Website`,
    sizeLabel: isSchool ? $localize`# of Students` : $localize`Company Size`,
    industryLabel: isSchool ? $localize`Education Level` : $localize`Company Industry`,
    teamSizes: teamSizesByPurpose[purpose],
    teamIndustries: fieldOptionsByPurpose[purpose],
  };
}

export const getTeamSetting = (team: Organization, name: string, type = "account_settings") =>
  getOrganizationAttribute(team.group_attributes, type, name);

/**
 * One stored URL serves all three sizes. An absent or empty URL gives null, the form's sign for no
 * logo.
 */
const createImageURLs = (url: string | undefined) => (url ? { default: url, small: url, large: url } : null);

/** The form's values for an existing team. */
export function readTeam(team: Organization): Partial<TeamFormValue> {
  // Controls hold strings, so a number such as 50 becomes "50" and a missing setting becomes an
  // empty string.
  const textOf = (name: string, type?: string) => String(getTeamSetting(team, name, type)?.value ?? "");
  return {
    account_name: team.name,
    account_logo_url: createImageURLs(team.group_logos?.xandu_app?.default?.logo_url),
    website: textOf("account_company_website"),
    size: textOf("account_company_size"),
    industry: textOf("account_field"),
    industryDescription: getTeamSetting(team, "account_field")?.value_desc ?? "",
    purposeDescription: getTeamSetting(team, "account_purpose")?.description === "developer" ? "developer" : "",
    anatomyDescriptionFallback: textOf("anatomy_description_fallback", "app_settings") || "wikipedia",
  };
}

/** Settings without a value are left out. */
export function createTeamAccountSettings(value: TeamFormValue, purpose: AccountPurpose): Record<string, unknown>[] {
  // The industry description is kept only with `OTHER`. Text typed before switching to a listed
  // industry is therefore replaced by an empty description.
  const { industry, anatomyDescriptionFallback: fallback, defaultRoleId } = value;
  return [
    { account_purpose: { value: purpose, description: value.purposeDescription } },
    { account_field: { value: industry, description: industry === OTHER ? value.industryDescription : "" } },
    { account_company_size: value.size },
    { account_company_website: value.website },
    ...(fallback ? [{ anatomy_description_fallback: fallback }] : []),
    ...(defaultRoleId === null ? [] : [{ default_user_role_id: defaultRoleId }]),
  ];
}

/** Only what differs from the form as it was opened: another administrator may have changed the rest meanwhile. */
export function createTeamChanges(
  value: TeamFormValue,
  opened: TeamFormValue,
  purpose: AccountPurpose,
): OrganizationRequest {
  // Settings are built anew on each call, so they are compared by content, not by reference. If
  // the size goes from "1-10" to "11-50", only the size entry remains. Both lists use the same
  // purpose, so that value alone can't count as a change, but its description can.
  const former = createTeamAccountSettings(opened, purpose);
  return {
    ...(value.account_name !== opened.account_name && { account_name: value.account_name }),
    account_settings: createTeamAccountSettings(value, purpose).filter(
      (setting) => !former.some((entry) => deepEqual(entry, setting)),
    ),
    ...(opened.account_logo_url && !value.account_logo_url && { account_logo: createAccountLogo() }),
  };
}

/** The record that sets a logo from a data URL or, without one, removes the logo. */
export function createAccountLogo(mimeType = "", dataUrl = ""): OrganizationRequest["account_logo"] {
  // The subtype is taken from the MIME type, so "image/png" gives "png". Called without arguments,
  // it returns the removal record: `delete` is "1" and the type and source are empty.
  return { default: { delete: dataUrl ? "0" : "1", image_type: mimeType.split("/")[1] ?? "", image_src: dataUrl } };
}
