import { RoleName, TeamPermission, type UserRole } from "@app/core/records/team.records";

const {
  AddTeamBookmarks,
  AssignRole,
  BulkManageTeamBookmarks,
  CopyUrl,
  CreateCollection,
  DuplicateTeamBookmarks,
  EditAllTeamBookmarks,
  EditBookmarks,
  EditTeamAccount,
  EditTeamBookmarks,
  ExportCSV,
  InviteUsers,
  ManageJoinRequests,
  ManageRegisteredDevices,
  PublishBookmarks,
  RemoveTeamBookmarks,
  RemoveUser,
  SavePrivateBookmarks,
  TransferContent,
  ViewBookmarks,
  ViewRegisteredDevices,
  ViewUsers,
} = TeamPermission;

/** Viewers edit models of their own; a team's take further rights. */
const viewer = [ViewBookmarks, CopyUrl, SavePrivateBookmarks, EditBookmarks, ExportCSV];
const creator = [
  ...viewer,
  ViewUsers,
  InviteUsers,
  ViewRegisteredDevices,
  PublishBookmarks,
  EditTeamBookmarks,
  RemoveTeamBookmarks,
  AddTeamBookmarks,
  DuplicateTeamBookmarks,
  BulkManageTeamBookmarks,
];
const admin = [
  ...creator,
  EditTeamAccount,
  EditAllTeamBookmarks,
  CreateCollection,
  TransferContent,
  RemoveUser,
  AssignRole,
  ManageJoinRequests,
  ManageRegisteredDevices,
];

/** What each role may do unless the web service says otherwise. */
export const RolePermissions: Record<RoleName, TeamPermission[]> = {
  [RoleName.Viewer]: viewer,
  [RoleName.Creator]: creator,
  [RoleName.Admin]: admin,
};

const descriptions: Record<RoleName, string> = {
  [RoleName.Viewer]: $localize`Can view team content and edit personal content`,
  [RoleName.Creator]: $localize`Can edit and view team content`,
  [RoleName.Admin]: $localize`Can manage team settings and edit all content`,
};

const displayNames: Record<RoleName, string> = {
  [RoleName.Viewer]: $localize`Viewer`,
  [RoleName.Creator]: $localize`Creator`,
  [RoleName.Admin]: $localize`Admin`,
};

const roleOrder = [RoleName.Viewer, RoleName.Creator, RoleName.Admin];

/** Higher for a role that may do more; a member hands out only roles up to the own one. */
export const getRoleRank = (role: UserRole | undefined): number =>
  role?.role_name ? roleOrder.indexOf(role.role_name) : -1;

/** Stands in where a member has no role. */
export const defaultUserRole: UserRole = {
  role_id: undefined,
  role_name: RoleName.Creator,
  role_display_name: "",
  role_description: "",
  permissions: creator,
};

/** The role of a whole team that signed in at once. A model would have no owner, so it only views. */
export const groupSessionRole: UserRole = { permissions: [ViewBookmarks] };

/** Completes a role: a missing description or permission list follows from its name. A name in English is translated. */
export function normalizeRole(role?: UserRole | null): UserRole {
  const name = role?.role_name ?? RoleName.Creator;
  // Not a spread, which is slow once compiled: this runs for every member of a team.
  return Object.assign({}, role, {
    role_display_name: displayNames[role?.role_display_name as RoleName] ?? role?.role_display_name,
    role_description: role?.role_description ?? descriptions[name],
    permissions: role?.permissions ?? RolePermissions[name] ?? [],
  });
}
