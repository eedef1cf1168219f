import { type UserRole, TeamPermission } from "@app/core/records/team.records";
import { environment } from "@app/core/environment/environment";
import { Application } from "@app/core/environment/application";
import { BookmarkAccess } from "@app/core/records/bookmark-access";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import type { GroupAccess } from "@app/story/open/bookmark";

/** Who may reach a module of the platform: its user alone or the whole team. */
export enum ModuleAccessorLevel {
  User = "user",
  Group = "group",
}

/** What the rules read of a model of the library. */
export interface AccessItem {
  tags?: readonly string[];
  type?: string;
  is_owner?: boolean;
  module_accessor_level?: string | null;
  group_access?: GroupAccess[];
  viewMode?: string;
}

type Role = UserRole | null | undefined;

export const hasPermission = (role: Role, permission: TeamPermission): boolean =>
  role?.permissions?.includes(permission) ?? false;

/** Offered as long as no role is known. */
const canSave = (role: Role) => !role || hasPermission(role, TeamPermission.SavePrivateBookmarks);
/** For the lists of a team's models, which come with that team's entry. */
const teamAccess = (item: AccessItem) => item.group_access?.[0];
const isTeamVisible = (item: AccessItem) => teamAccess(item)?.visible === true;
const isMemberEditable = (item: AccessItem) => teamAccess(item)?.member_edit === true;
const hasAccessorLevel = (item: AccessItem) => (item.module_accessor_level ?? null) !== null;

export const findGroupAccess = (item: AccessItem, organizationId: string | number | undefined) =>
  item.group_access?.find(({ group_id }) => String(group_id) === String(organizationId));

/** A role gives rights in its own team alone. Models of other teams are listed, too: those shared with everybody. */
function hasTeamEditRights(role: Role, item: AccessItem): boolean {
  const access = findGroupAccess(item, role?.organization_id);
  if (!access) return false;
  if (hasPermission(role, TeamPermission.EditAllTeamBookmarks)) return true;
  return access.member_edit === true && hasPermission(role, TeamPermission.EditTeamBookmarks);
}

export const isTeamModule = (item: AccessItem): boolean =>
  item.type === "module" && item.module_accessor_level === ModuleAccessorLevel.Group;

export const canEdit = (role: Role): boolean =>
  hasPermission(role, TeamPermission.EditBookmarks) && !environment.native;

export const canEditItem = (role: Role, item: AccessItem): boolean =>
  hasPermission(role, TeamPermission.EditBookmarks) &&
  (item.type === "module" || item.is_owner === true || hasTeamEditRights(role, item));

/** A model whose author shows only the quiz keeps its chapters, and so the answers, to those who may edit it. */
export const canReadChapters = (role: Role, item: AccessItem): boolean =>
  item.viewMode !== BookmarkViewMode.Quiz || item.is_owner === true || canEditItem(role, item);

export const hiddenChaptersText = $localize`Only the quiz of this model is open to you. Its chapters are for those who may edit it.`;

export const canView = (): boolean => true;

export const canDelete = (_role: Role, item: AccessItem): boolean => item.is_owner === true;

export const canDuplicate = (role: Role, item: AccessItem): boolean =>
  item.is_owner === true || hasPermission(role, TeamPermission.DuplicateTeamBookmarks);

export const canAddToMyLibrary = (role: Role, item: AccessItem): boolean => canSave(role) && !hasAccessorLevel(item);

export const canSaveFromView = (role: Role, item: AccessItem, url: string): boolean =>
  canSave(role) && !hasAccessorLevel(item) && environment.application === Application.Studio && url.startsWith("/view");

/** Whoever shared a model with everybody can take it back, whatever their role in a team has become. */
const isOwnPublic = ({ is_owner, tags }: AccessItem) => is_owner === true && !!tags?.includes("public");

export const canManage = (role: Role, item: AccessItem): boolean =>
  isOwnPublic(item) ||
  (hasPermission(role, TeamPermission.EditBookmarks) &&
    (item.is_owner === true || isTeamModule(item) || hasTeamEditRights(role, item)));

export const canCopyUrl = (role: Role, _item: AccessItem, hasOrganization: boolean): boolean =>
  hasOrganization && hasPermission(role, TeamPermission.CopyUrl);

export const canPublish = (role: Role): boolean => hasPermission(role, TeamPermission.PublishBookmarks);

export const canPublishImages = (role: Role, hasOrganization: boolean): boolean => hasOrganization && canPublish(role);

export const canBulkManage = (role: Role, hasOrganization: boolean): boolean =>
  hasOrganization && hasPermission(role, TeamPermission.BulkManageTeamBookmarks);

export const canBulkExportCsv = (role: Role): boolean => hasPermission(role, TeamPermission.ExportCSV);

export const canBulkAddToLibrary = (role: Role): boolean => canSave(role);

export const canBulkDelete = (items: readonly AccessItem[]): boolean => items.every((item) => item.is_owner === true);

/** Whether a link alone opens the viewer for somebody; nobody has that right in this build. */
export const hasViewerLinkAccess = (): boolean => false;

function holds(level: string, item: AccessItem): boolean {
  switch (level) {
    case BookmarkAccess.Private:
      return item.is_owner === true;
    case BookmarkAccess.TeamEdit:
      return isTeamVisible(item) && isMemberEditable(item);
    case BookmarkAccess.TeamView:
      return (isTeamVisible(item) && !isMemberEditable(item)) || hasAccessorLevel(item);
    default:
      return false;
  }
}

/** The items for which every level holds, or at least one with `all` false. */
export function filterByAccessLevels<T extends AccessItem>(
  items: readonly T[],
  levels: readonly string[],
  all = true,
): T[] {
  return items.filter((item) => {
    const test = (level: string) => holds(level, item);
    return all ? levels.every(test) : levels.some(test);
  });
}

/** The levels present, in the order first met; each item counts once, as its owner's first. */
export function getAccessLevels(items: readonly AccessItem[]): BookmarkAccess[] {
  const order = [BookmarkAccess.Private, BookmarkAccess.TeamEdit, BookmarkAccess.TeamView];
  const found = items.map((item) => order.find((level) => holds(level, item))).filter((level) => level !== undefined);
  return [...new Set(found)];
}
