/*
 * Defines the sort choices offered for members, invitations and join requests. Four choices on
 * name and email are shared, and members and invitations each put one of their own in front.
 * Sorting by role brings its own comparison, because roles are ordered by rank and not by their
 * text.
 */
import type { SortOption } from "@app/bookmarks/search/search.records";
import { getRoleRank } from "@app/teams/roles";
import type { UserDisplayModel } from "@app/teams/users.records";

type UserSortOption = SortOption<UserDisplayModel>;

/**
 * Base sensitivity makes "a", "A" and "á" compare as equal.
 */
const collator = new Intl.Collator("en-US", { sensitivity: "base" });

/** By role in the given direction; people of one role always from A to Z. */
function compareRoles(a: UserDisplayModel, b: UserDisplayModel, ascending: boolean): number {
  // Ranks 1 and 3 give -2 ascending and 2 descending. Equal ranks give zero, which is falsy, so
  // the names decide; they stand outside the factor and keep their direction.
  return (getRoleRank(a.role) - getRoleRank(b.role)) * (ascending ? 1 : -1) || collator.compare(a.name, b.name);
}

function option(label: string, field: keyof UserDisplayModel, ascending: boolean, dataTest: string): UserSortOption {
  return { label, fields: [field], ascending, dataTest };
}

export const sortByName = option($localize`Name (A-Z)`, "name", true, "nameAscending");
export const sortByStatus = option($localize`Status`, "invitationStatus", true, "invitationStatusAscending");
const sortByRole = { ...option($localize`Role`, "role", false, "roleDescending"), compareFn: compareRoles };

export const joinRequestSortOptions = [
  sortByName,
  option($localize`Name (Z-A)`, "name", false, "nameDescending"),
  option($localize`Email (A-Z)`, "email", true, "emailAscending"),
  option($localize`Email (Z-A)`, "email", false, "emailDescending"),
];
export const memberSortOptions = [sortByRole, ...joinRequestSortOptions];
export const inviteSortOptions = [sortByStatus, ...joinRequestSortOptions];
