/*
 * Builds the question objects that the onboarding pages render, and merges stored settings into
 * the answers that steer them. Each answer narrows what follows: the purpose decides whether there
 * is a field question and which roles are listed, and for a business the field decides the roles.
 * The functions keep no state, so callers can run them again whenever a signal changes. Option
 * texts without a label are stored as they are and get their display text in the component.
 */
import type { UserProfile } from "@app/core/records/auth.records";
import {
  AccountIntent,
  AccountPurpose,
  type Industry,
  educationRoles,
  fieldOptionsByPurpose,
  personalRoles,
  purposeResponseContent,
  rolesByIndustry,
} from "./account-vocabulary";
import { mergeObjects } from "@app/core/util/records";

/**
 * These are the keys under which answers are stored. `mergeAccountSettings` lists them again, so a
 * new name has to be added there as well if its description is to survive.
 */
export type AccountSettingName = "account_purpose" | "account_field" | "account_role";

export interface AccountQuestionResponse {
  /** What is stored. */
  value: string;
  /** Shown instead of the value. */
  label?: string;
  tag?: string;
  icon?: string;
  /** Shown while the response is selected. */
  content?: { title: string; content: string[] };
  /**
   * Drawn as the small text below the label. It is unrelated to `description`, which comes from
   * the user.
   */
  hint?: string;
  /** The free text of the "Other" response. */
  description?: string;
}

export interface AccountQuestion {
  /**
   * The wizard also tracks its questions by this name, so it must not occur twice in one list.
   */
  account_setting: AccountSettingName;
  label: string;
  hint: string;
  responses: AccountQuestionResponse[];
  /** Offers "Other" with a text box after the responses. */
  other: boolean;
}

/** The answers among a profile's merged account settings. */
export type AccountAnswers = Partial<Record<AccountSettingName, AccountQuestionResponse>>;

/** The user's settings overlaid by the team's. Those carry no description, so the user's stays with an equal value. */
export function mergeAccountSettings(
  userSettings: readonly Record<string, unknown>[],
  teamSettings: readonly Record<string, unknown>[],
): AccountAnswers {
  const own = mergeObjects<AccountAnswers>(userSettings);
  // The team's entries come last because a later entry replaces an earlier one with the same name.
  const merged = mergeObjects<AccountAnswers>([...userSettings, ...teamSettings]);
  for (const name of ["account_purpose", "account_field", "account_role"] as const) {
    // If both sides say `Other` and the user added "Forensics", the user's object is put back. If
    // the user says `Education` and the team `Business`, the team's object stays. A name the user
    // has not answered is skipped.
    if (own[name] && own[name].value === merged[name]?.value) merged[name] = own[name];
  }
  return merged;
}

/**
 * Allows for a profile that has not been loaded yet. Only the first name is used.
 */
type Named = Pick<UserProfile, "first_name"> | null | undefined;

/**
 * Translated when the module is evaluated, as are the labels below, so the translations have to be
 * loaded before that.
 */
const personalizeHint = $localize`Help us personalize your experience.`;

/**
 * Built once and shared by every purpose question. Filtering keeps the same objects, so a
 * recomputed question does not disturb a choice already made. The added content also makes the
 * cards larger, because the question component shows only cards without content as compact.
 */
const purposeResponses: AccountQuestionResponse[] = [
  { value: AccountPurpose.PersonalUse, label: $localize`For myself`, icon: "user" },
  { value: AccountPurpose.Education, label: $localize`With my students`, icon: "user-friends" },
  { value: AccountPurpose.Business, label: $localize`With my business team`, icon: "user-friends" },
].map((response) => ({ ...response, content: purposeResponseContent[response.value] }));

export const createQuestionResponses = (texts: readonly string[]): AccountQuestionResponse[] =>
  texts.map((value) => ({ value }));

/**
 * `:name:` names the placeholder for translators. The space is added outside the translated text,
 * so the question can be appended directly.
 */
export function getWelcomeBackPrefix(profile: Named, isReturning: boolean): string {
  return isReturning ? $localize`Welcome back, ${profile?.first_name ?? ""}:name:!` + " " : "";
}

export function createAccountPurposeQuestion(
  profile: Named,
  isReturning: boolean,
  intent?: string | null,
): AccountQuestion {
  // Compares with the intent that rules an answer out: Team removes personal use, and Individual
  // removes the two others. A missing or unknown intent equals neither and removes nothing.
  const isOffered = ({ value }: AccountQuestionResponse) =>
    intent !== (value === AccountPurpose.PersonalUse ? AccountIntent.Team : AccountIntent.Individual);
  return {
    account_setting: "account_purpose",
    label: getWelcomeBackPrefix(profile, isReturning) + $localize`How are you planning to use the Kestrovane Xandu?`,
    hint: isReturning ? personalizeHint : $localize`We'll set up your experience accordingly.`,
    responses: purposeResponses.filter(isOffered),
    other: false,
  };
}

/** Undefined for personal use, which has no field. */
export function createAccountFieldQuestion(purpose: string | undefined): AccountQuestion | undefined {
  // Besides ending early, this narrows `purpose` to the two values that may be used as a key of
  // `fieldOptionsByPurpose` below.
  if (purpose !== AccountPurpose.Education && purpose !== AccountPurpose.Business) return undefined;
  return {
    account_setting: "account_field",
    label:
      purpose === AccountPurpose.Education
        ? $localize`What level of education?`
        : $localize`What field do you work in?`,
    hint: personalizeHint,
    responses: createQuestionResponses(fieldOptionsByPurpose[purpose]),
    other: true,
  };
}

/**
 * The greeting needs both flags, so a returning user is not welcomed again when this question
 * follows others. A missing field is passed on as empty text.
 */
export function createAccountRoleQuestion(
  profile: Named,
  purpose: string | undefined,
  field: string | undefined,
  isReturning: boolean,
  welcome = false,
): AccountQuestion {
  return {
    account_setting: "account_role",
    label: getWelcomeBackPrefix(profile, isReturning && welcome) + $localize`What role best describes you?`,
    hint: personalizeHint,
    responses: createQuestionResponses(getRoles(purpose, field ?? "")),
    other: true,
  };
}

/**
 * Education disregards the field, and every purpose except Business, undefined included, gets the
 * personal roles.
 */
function getRoles(purpose: string | undefined, field: string): string[] {
  if (purpose === AccountPurpose.Education) return educationRoles;
  if (purpose !== AccountPurpose.Business) return personalRoles;
  // A plain lookup would also find inherited names such as `constructor`. A field without an
  // entry, such as `Other`, gives an empty list, and the question then consists of its text box
  // alone.
  return Object.hasOwn(rolesByIndustry, field) ? rolesByIndustry[field as Industry] : [];
}
