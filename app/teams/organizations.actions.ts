/*
 * Declares the messages through which the app reads and changes teams, their collections, public
 * profiles, join domains and codes. A request action makes OrganizationsState call the web
 * service; the outcome comes back as a Success action, or as an Error or Fail action that holds
 * the cause as unknown. Others, such as SelectCollection and OrganizationsReset, change the state
 * directly. NGXS matches handlers by the static type string, so each string has to stay unique in
 * the store.
 */
import type { OrganizationRequest, PublicProfileRequest } from "./organization-request";
import type {
  JoinDomain,
  Organization,
  OrganizationCollection,
  OrganizationPublicProfile,
  XrDevicesSettings,
} from "@app/core/records/team.records";

/**
 * The first team becomes the one in use, so the order of the list matters. Null or nothing counts
 * as an empty list.
 */
export class SetOrganizations {
  static readonly type = "[Organizations] Set Organizations";
  constructor(readonly organizations?: Organization[] | null) {}
}

/**
 * Clears the selected collection in either case. A team also sets off GetCollections for it, while
 * null or nothing reads no collections.
 */
export class SelectOrganization {
  static readonly type = "[Organizations] Select Organization";
  constructor(readonly organization?: Organization | null) {}
}

export class SelectCollection {
  static readonly type = "[Organizations] Select Collection";
  constructor(readonly collection: OrganizationCollection) {}
}

export class GetCollections {
  static readonly type = "[Organizations] Get Collections";
  constructor(readonly organizationId: number) {}
}

/**
 * Replaces the stored list as a whole.
 */
export class GetCollectionsSuccess {
  static readonly type = "[Organizations] Get Collections Success";
  constructor(readonly collections: OrganizationCollection[]) {}
}

export class GetCollectionsError {
  static readonly type = "[Organizations] Get Collections Error";
  constructor(readonly error: unknown) {}
}

export class AddCollection {
  static readonly type = "[Organizations] Add Collection";
  constructor(
    readonly organizationId: number,
    readonly collectionName: string,
  ) {}
}

/**
 * Has no id for the new collection, since the reply is dropped. OrganizationsState only tracks an
 * event for it and leaves its list alone.
 */
export class AddCollectionSuccess {
  static readonly type = "[Organizations] Add Collection Success";
  constructor(
    readonly organizationId: number,
    readonly collectionName: string,
  ) {}
}

export class AddCollectionError {
  static readonly type = "[Organizations] Add Collection Error";
  constructor(readonly error: unknown) {}
}

/**
 * Takes the whole record, but only its group_id and collection_id are sent.
 */
export class RemoveCollection {
  static readonly type = "[Organizations] Remove Collection";
  constructor(readonly collection: OrganizationCollection) {}
}

export class RemoveCollectionSuccess {
  static readonly type = "[Organizations] Remove Collection Success";
  constructor(readonly collection: OrganizationCollection) {}
}

export class RemoveCollectionError {
  static readonly type = "[Organizations] Remove Collection Error";
  constructor(readonly error: unknown) {}
}

export class SetCollectionRenameMode {
  static readonly type = "[Organizations] Set Collection Rename Mode";
  /** Nothing ends the renaming. */
  constructor(readonly collection: OrganizationCollection | null) {}
}

/**
 * The new name is collectionName; the name inside the collection record isn't read.
 */
export class RenameCollection {
  static readonly type = "[Organizations] Rename Collection";
  constructor(
    readonly collection: OrganizationCollection,
    readonly collectionName: string,
  ) {}
}

export class RenameCollectionSuccess {
  static readonly type = "[Organizations] Rename Collection Success";
  constructor(
    readonly collection: OrganizationCollection,
    readonly collectionName: string,
  ) {}
}

export class RenameCollectionError {
  static readonly type = "[Organizations] Rename Collection Error";
  constructor(readonly error: unknown) {}
}

/**
 * The order of the array is the order wanted. Only the ids are sent, so other changes in these
 * records aren't saved.
 */
export class ReorderCollections {
  static readonly type = "[Organizations] Reorder Collections";
  constructor(
    readonly organizationId: number,
    readonly collections: OrganizationCollection[],
  ) {}
}

/**
 * Brings back the requested order, which is then applied to the list that the state holds by that
 * time.
 */
export class ReorderCollectionsSuccess {
  static readonly type = "[Organizations] Reorder Collections Success";
  constructor(
    readonly organizationId: number,
    readonly collections: OrganizationCollection[],
  ) {}
}

export class ReorderCollectionsError {
  static readonly type = "[Organizations] Reorder Collections Error";
  constructor(readonly error: unknown) {}
}

/**
 * Puts OrganizationsState back to its defaults and also empties the device list of
 * OrganizationsXrDevicesState.
 */
export class OrganizationsReset {
  static readonly type = "[Organizations] Reset";
}

export class CreateOrganization {
  static readonly type = "[Organizations] Create Organization";
  constructor(readonly organization: OrganizationRequest) {}
}

/**
 * Carries no team, because the reply is dropped; the list of teams enters the state through
 * SetOrganizations.
 */
export class CreateOrganizationSuccess {
  static readonly type = "[Organizations] Create Organization Success";
}

export class CreateOrganizationFail {
  static readonly type = "[Organizations] Create Organization Fail";
  constructor(readonly error: unknown) {}
}

export class UpdateOrganization {
  static readonly type = "[Organizations] Update Organization";
  constructor(readonly organization: OrganizationRequest) {}
}

/**
 * Like its counterpart for creation, it carries nothing, and OrganizationsState doesn't change its
 * copy of the team on it.
 */
export class UpdateOrganizationSuccess {
  static readonly type = "[Organizations] Update Organization Success";
}

export class UpdateOrganizationFail {
  static readonly type = "[Organizations] Update Organization Fail";
  constructor(readonly error: unknown) {}
}

/**
 * Only the team's id is sent; the full record comes back in the Success action.
 */
export class DeleteOrganization {
  static readonly type = "[Organizations] Delete Organization";
  constructor(readonly organization: Organization) {}
}

export class DeleteOrganizationSuccess {
  static readonly type = "[Organizations] Delete Organization Success";
  constructor(readonly organization: Organization) {}
}

export class DeleteOrganizationFail {
  static readonly type = "[Organizations] Delete Organization Fail";
  constructor(readonly error: unknown) {}
}

export class GetOrganizationProfile {
  static readonly type = "[Organizations] Get Organization Profile";
  constructor(readonly request: PublicProfileRequest) {}
}

export class GetOrganizationProfileSuccess {
  static readonly type = "[Organizations] Get Organization Profile Success";
  constructor(readonly organizationProfile: OrganizationPublicProfile) {}
}

export class GetOrganizationProfileFail {
  static readonly type = "[Organizations] Get Organization Profile Fail";
  constructor(readonly error: unknown) {}
}

export class ClearOrganizationProfile {
  static readonly type = "[Organizations] Clear Organization Profile";
}

/**
 * The params are laid over the product fields of the query, so a key of the same name replaces one
 * of them.
 */
export class GetJoinDomains {
  static readonly type = "[Organizations] Get Join Domains";
  constructor(readonly params?: Record<string, unknown>) {}
}

/**
 * Replaces the stored domains. Apart from a reset, this is how that list changes.
 */
export class GetJoinDomainsSuccess {
  static readonly type = "[Organizations] Get Join Domains Success";
  constructor(readonly joinDomains: JoinDomain[]) {}
}

export class GetJoinDomainsError {
  static readonly type = "[Organizations] Get Join Domains Error";
  constructor(readonly error: unknown) {}
}

export class PostJoinDomains {
  static readonly type = "[Organizations] Post Join Domains";
  constructor(readonly emailDomains: string[]) {}
}

/**
 * Holds the domains as they were sent, without ids. The stored list stays as it is until the next
 * GetJoinDomains succeeds.
 */
export class PostJoinDomainsSuccess {
  static readonly type = "[Organizations] Post Join Domains Success";
  constructor(readonly emailDomains: string[]) {}
}

export class PostJoinDomainsFail {
  static readonly type = "[Organizations] Post Join Domains Fail";
  constructor(readonly error: unknown) {}
}

/**
 * Works by id, so an entry that isNewJoinDomain accepts can't be named here.
 */
export class DeleteJoinDomains {
  static readonly type = "[Organizations] Delete Join Domains";
  constructor(readonly joinDomainIds: number[]) {}
}

export class DeleteJoinDomainsSuccess {
  static readonly type = "[Organizations] Delete Join Domains Success";
  constructor(readonly joinDomainIds: number[]) {}
}

export class DeleteJoinDomainsFail {
  static readonly type = "[Organizations] Delete Join Domains Fail";
  constructor(readonly error: unknown) {}
}

export class GenerateGroupCode {
  static readonly type = "[Organizations] Generate Group Code";
  constructor(readonly groupId: number) {}
}

/**
 * Holds no team id: the code is written into the team in use, so the request has to be made for
 * that team.
 */
export class GenerateGroupCodeSuccess {
  static readonly type = "[Organizations] Generate Group Code Success";
  constructor(readonly groupCode: string) {}
}

export class GenerateGroupCodeFail {
  static readonly type = "[Organizations] Generate Group Code Fail";
  constructor(readonly error: unknown) {}
}

export class GenerateXRDeviceRegistrationCode {
  static readonly type = "[Organizations] Generate XR Device Registration Code";
  constructor(readonly organizationId: number) {}
}

/**
 * The reply may hold just some of the settings. Those present replace the ones in the team's
 * xr_devices, and the others stay.
 */
export class GenerateXRDeviceRegistrationCodeSuccess {
  static readonly type = "[Organizations] Generate XR Device Registration Code Success";
  constructor(readonly response: Partial<XrDevicesSettings>) {}
}

export class GenerateXRDeviceRegistrationCodeFail {
  static readonly type = "[Organizations] Generate XR Device Registration Code Fail";
  constructor(readonly error: unknown) {}
}
