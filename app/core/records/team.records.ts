// Records as the web service sends them; ids are only compared and sent back.

export enum RoleName {
  Viewer = "Viewer",
  Creator = "Creator",
  Admin = "Admin",
}

export enum TeamPermission {
  AssignRole = "assignRole",
  RemoveUser = "removeUser",
  /** Move a member's models to another member. */
  TransferContent = "transferContent",
  CreateCollection = "createCollection",
  DeleteCollection = "deleteCollection",
  EditTeamAccount = "editTeamAccount",
  /** Edit team models that their owner lets members edit. */
  EditTeamBookmarks = "editTeamBookmarks",
  EditAllTeamBookmarks = "editAllTeamBookmarks",
  AddTeamBookmarks = "addTeamBookmarks",
  RemoveTeamBookmarks = "removeTeamBookmarks",
  EditBookmarks = "editBookmarks",
  PublishBookmarks = "publishBookmarks",
  SavePrivateBookmarks = "savePrivateBookmarks",
  CopyUrl = "copyURL",
  ViewBookmarks = "viewBookmarks",
  InviteUsers = "inviteUsers",
  ViewUsers = "viewUsers",
  ExportCSV = "exportCSV",
  DuplicateTeamBookmarks = "duplicateTeamBookmarks",
  BulkManageTeamBookmarks = "bulkManageTeamBookmarks",
  ManageJoinRequests = "manageJoinRequests",
  ViewRegisteredDevices = "viewRegisteredDevices",
  ManageRegisteredDevices = "manageRegisteredDevices",
}

export interface UserRole {
  /** The team in which the signed-in user has the role. */
  organization_id?: number;
  role_id?: number;
  role_name?: RoleName;
  role_display_name?: string;
  role_description?: string;
  permissions?: TeamPermission[];
}

/** Status of an invitation and of a join request. */
export enum InviteStatus {
  Pending = "pending",
  Accepted = "accepted",
  Denied = "denied",
  Expired = "expired",
}

/** The partner behind a team with an external account. */
export enum ExternalAccountProvider {
  VastrenQuolm = "vastren_quolm",
  Tovrel = "tovrel",
}

/** Why a model made for the partner's display can't be opened here. */
export enum TovrelRestriction {
  None = "none",
  Device = "device",
}

export interface GroupAttribute {
  type: string;
  name: string;
  value?: unknown;
  value_desc?: string;
  description?: string;
}

export interface XrDevicesSettings {
  /** 0 means no limit. */
  device_registration_limit: number;
  device_registration_code: string;
  device_registration_code_is_expired: boolean;
  device_registration_code_expirationdate: string;
}

export interface Organization {
  id: number;
  eid: string;
  name: string;
  group_code?: string;
  group_logos?: { xandu_app?: { default?: { logo_url?: string } } };
  group_attributes?: GroupAttribute[];
  product_acctid?: string;
  external_account?: { is_external_account: boolean; external_account_provider: ExternalAccountProvider | "" };
  xr_devices?: XrDevicesSettings;
  user_role?: UserRole;
  user_can_leave_group?: boolean;
  account_closure_allowed?: boolean;
  user_limit?: number | "Unlimited";
  users_count?: number;
  user_is_subscribed?: boolean;
  email_domain_restriction?: boolean;
  user_has_email_domain_access?: boolean;
  ip_address_restriction?: boolean;
  user_has_domain_access?: boolean;
}

/** A saved model inside a collection. */
export interface CollectionEntry {
  id: string;
  title?: string;
  tags: string[];
  unavailable?: boolean;
  collection_content_id: number;
  collection_content_createdate?: string;
  [field: string]: unknown;
}

export interface OrganizationCollection {
  group_id: number;
  collection_id: number;
  collection_name: string;
  /** Only when it was asked for. */
  collection_content?: CollectionEntry[];
}

export interface OrganizationUser {
  user_id: number;
  user_email: string;
  user_first_name?: string;
  user_last_name?: string;
  user_role?: UserRole;
  developer_account?: boolean;
  developer_account_active?: boolean;
  developer_has_apps?: boolean;
}

export interface OrganizationInvite {
  invite_id: number;
  invite_status: InviteStatus;
  inviter_user: OrganizationUser;
  invitee_user: OrganizationUser;
}

/** A team as offered to somebody who may join it. */
export interface OrganizationSummary {
  organization_id: number;
  organization_name: string;
  group_logos?: { default?: string };
  users_count: number;
}

export interface JoinRequest {
  join_request_key: string;
  request_status: InviteStatus;
  request_user: OrganizationUser;
  request_organization: OrganizationSummary;
  request_desc?: string;
}

export interface JoinDomain {
  /** Missing on a domain that isn't stored yet. */
  join_domain_id?: number | null;
  email_domain: string;
}

export interface XrDevice {
  xrdevice_db_id: number;
  device_name: string;
  device_desc: string;
  device_registration_num: string;
  device_registration_createdate: string;
}

/** What somebody learns about a team before joining it. */
export interface OrganizationPublicProfile {
  name: string;
  group_logo_default: string;
}
