import type { InviteStatus, UserRole } from "@app/core/records/team.records";

export interface InviteEntry {
  user_email: string;
  role_id: number;
}

/** What became of one invited address. */
export interface InviteResult {
  status: "success" | "error";
  reason: string;
  email: string;
}

export interface JoinRequestAcceptance {
  join_request_key: string;
  user_role_id: number;
}

export interface UserRoleUpdate {
  userId: number;
  roleId: number;
}

export interface UserTransferRequest {
  sourceUserId: number;
  /** Who receives the member's team content; without one it is deleted with the membership. */
  targetUserId?: number;
}

/** A person as lists and rows show it. */
export interface UserDisplayModel {
  name: string;
  initials: string;
  email: string;
  id: number;
  role?: UserRole;
  activeDeveloper: boolean;
  inviteId?: number;
  invitationStatus?: InviteStatus;
  joinRequestKey?: string;
}
