import type { SortOption } from "@app/bookmarks/search/search.records";
import { roleOrder } from "@app/teams/roles";
import type { UserDisplayModel } from "@app/teams/users.records";

type UserSortOption = SortOption<UserDisplayModel>;

const collator = new Intl.Collator("en-US", { sensitivity: "base" });
const rankOf = ({ role }: UserDisplayModel) => (role?.role_name ? roleOrder.indexOf(role.role_name) : -1);

/** By role in the given direction; people of one role always from A to Z. */
function compareRoles(a: UserDisplayModel, b: UserDisplayModel, ascending: boolean): number {
  return (rankOf(a) - rankOf(b)) * (ascending ? 1 : -1) || collator.compare(a.name, b.name);
}

function option(label: string, field: keyof UserDisplayModel, ascending: boolean): UserSortOption {
  return { label, fields: [field], ascending, dataTest: field + (ascending ? "Ascending" : "Descending") };
}

export const sortByName = option($localize`Name (A-Z)`, "name", true);
export const sortByStatus = option($localize`Status`, "invitationStatus", true);
const sortByRole = { ...option($localize`Role`, "role", false), compare: compareRoles };

export const joinRequestSortOptions = [
  sortByName,
  option($localize`Name (Z-A)`, "name", false),
  option($localize`Email (A-Z)`, "email", true),
  option($localize`Email (Z-A)`, "email", false),
];
export const memberSortOptions = [sortByRole, ...joinRequestSortOptions];
export const inviteSortOptions = [sortByStatus, ...joinRequestSortOptions];
