/*
 * Checks the plain functions behind the account area without rendering a component: merging and
 * narrowing questions, the team form, sorting and exporting members, exporting translations and
 * formatting days. Expected values are written out in full, so a change to a separator, a column
 * or a default shows up here. The tests share no state except the page language, which one of them
 * changes and puts back.
 */
import { InviteStatus, RoleName } from "@app/core/records/team.records";
import { sortResults } from "@app/bookmarks/search/sort-options";
import type { UserDisplayModel } from "@app/teams/users.records";
import { firstValueFrom } from "rxjs";
import { describe, expect, it } from "vitest";
import {
  createAccountPurposeQuestion,
  createAccountRoleQuestion,
  mergeAccountSettings,
} from "./onboarding/account-questions";
import { AccountPurpose } from "./onboarding/account-vocabulary";
import { exportTranslations } from "./pages/internal/export-translations";
import { createMemberCsv } from "./team-pages/members/member-csv";
import { memberSortOptions } from "./team-pages/members/member-sort-options";
import { createTeamChanges, createTeamForm, isDomain } from "./team-pages/settings/team-form";
import { formatDay } from "./ui/format-day";

/**
 * `fields` is spread last, so a test states only what matters to it. The default e-mail address
 * turns up in the expected text of the invitation export.
 */
const person = (name: string, fields: Partial<UserDisplayModel> = {}): UserDisplayModel => ({
  name,
  initials: "",
  email: "a@b.org",
  id: 1,
  activeDeveloper: false,
  ...fields,
});

describe("questions", () => {
  // The purposes differ, so the team's `Business` replaces `Education`. The field is `Other` on
  // both sides, so the user's object with `Forensics` stays. Hence the expectation joins `team[0]`
  // and `own[1]`.
  it("lets the team's answers win, but keeps the user's description of the same answer", () => {
    const own = [
      { account_purpose: { value: "Education" } },
      { account_field: { value: "Other", description: "Forensics" } },
    ];
    const team = [{ account_purpose: { value: "Business" } }, { account_field: { value: "Other" } }];
    expect(mergeAccountSettings(own, team)).toEqual({ ...team[0], ...own[1] });
  });

  // The third intent is neither of the two known ones and must leave all three purposes in place.
  it.each([
    ["team", ["Education", "Business"]],
    ["individual", ["Personal Use"]],
    ["anything", ["Personal Use", "Education", "Business"]],
  ])("narrows the purposes for the intent %s", (intent, values) => {
    expect(createAccountPurposeQuestion({}, false, intent).responses.map(({ value }) => value)).toEqual(values);
  });

  // `constructor` is a name that every object inherits, so its count of 0 proves that only the
  // role table's own keys are looked up. The last two rows show that Education does not depend on
  // a business field and that a missing purpose falls back to the personal roles.
  it.each([
    ["Business", "Pharma", 6],
    ["Business", "Other", 0],
    ["Business", "constructor", 0],
    ["Education", "Pharma", 4],
    [undefined, undefined, 5],
  ])("offers the roles of %s and %s", (purpose, field, count) => {
    expect(createAccountRoleQuestion({}, purpose, field, false).responses).toHaveLength(count);
  });
});

describe("the team form", () => {
  // The last row is 10,002 characters long and fails only at its final sign, so a pattern that
  // backtracks heavily would stall here. The title uses `%#`, the row number, which keeps that
  // text out of the report.
  it.each([
    ["mail.my-school.org", true],
    ["a-b.c-d.CO", true],
    ["school.academy", true],
    ["-school.org", false],
    ["school", false],
    ["school.o", false],
    ["my_school.org", false],
    [`a${"-a".repeat(5000)}!`, false],
  ])("checks domain %#", (text, isValid) => expect(isDomain(text)).toBe(isValid));

  // Each row is patched over values that are valid by themselves, as the first row shows. `Other`
  // needs a description, and a single space is enough for one.
  it.each([
    [{}, true],
    [{ account_name: "ab" }, false],
    [{ website: "school" }, false],
    [{ website: "see school.org for more" }, true],
    [{ industry: "Other" }, false],
    [{ industry: "Other", industryDescription: " " }, true],
  ])("validates %o", (change, isValid) => {
    const form = createTeamForm();
    form.patchValue({ account_name: "Lab", size: "500+", website: "a.org", industry: "K12", ...change });
    expect(form.valid).toBe(isValid);
  });

  it("sends only what was changed", () => {
    const opened = { ...createTeamForm().getRawValue(), account_name: "Lab", size: "500+", website: "a.org" };
    const logo = { ...opened, account_logo_url: { default: "a.png", small: "a.png", large: "a.png" } };
    // Only the website differs from the opened values, so neither the name nor a logo entry may
    // appear in the result.
    expect(createTeamChanges({ ...opened, website: "b.org" }, opened, AccountPurpose.Education)).toEqual({
      account_settings: [{ account_company_website: "b.org" }],
    });
    // `logo` is the opened state with a picture, while the new values lack that picture, which
    // must come out as a deletion. `account_settings` is still present as an empty list when no
    // setting has changed.
    expect(createTeamChanges({ ...opened, account_name: "Clinic" }, logo, AccountPurpose.Education)).toEqual({
      account_name: "Clinic",
      account_settings: [],
      account_logo: { default: { delete: "1", image_type: "", image_src: "" } },
    });
  });
});

describe("members", () => {
  it("sorts by role from Admin down, then by name", () => {
    const roles = {
      bob: RoleName.Creator,
      None: undefined,
      Vic: RoleName.Viewer,
      Alice: RoleName.Creator,
      Zoe: RoleName.Admin,
    };
    // The entries keep the order in which they are written, so the list starts out unsorted. Alice
    // and bob share a role, which leaves the decision to the name, and the person without a role
    // comes last.
    const people = Object.entries(roles).map(([name, role_name]) => person(name, { role: { role_name } }));
    const { fields, ascending, compareFn } = memberSortOptions[0];
    expect(sortResults(people, fields, ascending, compareFn).map(({ name }) => name)).toEqual([
      "Zoe",
      "Alice",
      "bob",
      "Vic",
      "None",
    ]);
  });

  // Spreadsheets read a cell that begins with one of these signs as a formula. The apostrophe,
  // placed inside the quotes, makes it text, also when white space comes before the sign or a line
  // break follows.
  it.each(["=1+1", "+1", "-1", "@SUM(A1)", " =1", "\t1", "=1\n2"])("exports the name %j as text", async (name) => {
    expect((await createMemberCsv([person(name)])).text).toContain(`"'${name}"`);
  });

  // The person has no role, so that cell is an empty pair of quotes. Lines are joined by a
  // carriage return and a line feed, with none at the end, and the hyphen inside `Jean-Luc` calls
  // for no apostrophe.
  it("adds the status column for invitations", async () => {
    expect(await createMemberCsv([person("Jean-Luc", { invitationStatus: InviteStatus.Expired })])).toEqual({
      name: "kestrovane-invitations",
      text: '"Name","Email","Role","Invitation Status"\r\n"Jean-Luc","a@b.org","","expired"',
    });
  });
});

it("exports a translation that has no English text", async () => {
  const text = await firstValueFrom(
    exportTranslations([
      { locale: "en-US", translations: { 1: "Zebra", 2: " Ant" } },
      { locale: "pt-PT", translations: { 2: "Formiga", 3: "Só" } },
    ]),
  );
  // The header row is cut off first. The rest is ordered by the English text: the missing one of
  // entry 3, then ` Ant` with its space kept, then `Zebra`. Seven commas precede the Portuguese
  // text, which puts it in the eighth of nine columns.
  expect(text.split("\r\n").slice(1)).toEqual([',,,,,,,"Só",', '" Ant",,,,,,,"Formiga",', '"Zebra",,,,,,,,']);
});

// Text that is no date gives the same empty result as a missing date, not an error.
it.each([
  ["2024-03-05", "March 5, 2024"],
  ["soon", ""],
  [undefined, ""],
])("formats the day %s", (date, text) => expect(formatDay(date, "long")).toBe(text));

it("formats a day in the page's language", () => {
  // The language belongs to the whole document, so the old value is kept here and written back
  // after the check.
  const { lang } = document.documentElement;
  document.documentElement.lang = "es";
  expect([formatDay("2024-03-05", "long"), formatDay("2024-03-05", "short")]).toEqual([
    "5 de marzo de 2024",
    "05/03/2024",
  ]);
  document.documentElement.lang = lang;
});
