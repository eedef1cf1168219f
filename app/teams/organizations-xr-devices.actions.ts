/*
 * Declares the messages about a team's XR devices that OrganizationsXrDevicesState handles. Get,
 * Update and Delete ask for a call to the web service, and each has a Success and an Error action
 * for the outcome. A Success carries what the state needs to change its list without another read.
 * ClearXRDevices empties the list with no call.
 */
import type { XrDevice } from "@app/core/records/team.records";

export class GetXRDevices {
  static readonly type = "[OrganizationsXrDevices] Get XR Devices";
  constructor(readonly organizationId: number) {}
}

/**
 * The devices replace the whole stored list; they aren't merged into it.
 */
export class GetXRDevicesSuccess {
  static readonly type = "[OrganizationsXrDevices] Get XR Devices Success";
  constructor(readonly xrDevices: XrDevice[]) {}
}

export class GetXRDevicesError {
  static readonly type = "[OrganizationsXrDevices] Get XR Devices Error";
  constructor(readonly error: unknown) {}
}

export class UpdateXRDevice {
  static readonly type = "[OrganizationsXrDevices] Update XR Device";
  constructor(
    readonly organizationId: number,
    readonly xrDeviceId: number,
    readonly deviceName: string,
    readonly deviceDescription: string,
  ) {}
}

/**
 * Repeats the values of the request, because the reply isn't used to update the list.
 */
export class UpdateXRDeviceSuccess {
  static readonly type = "[OrganizationsXrDevices] Update XR Device Success";
  constructor(
    readonly organizationId: number,
    readonly xrDeviceId: number,
    readonly deviceName: string,
    readonly deviceDescription: string,
  ) {}
}

export class UpdateXRDeviceError {
  static readonly type = "[OrganizationsXrDevices] Update XR Device Error";
  constructor(readonly error: unknown) {}
}

export class DeleteXRDevices {
  static readonly type = "[OrganizationsXrDevices] Delete XR Devices";
  constructor(
    readonly organizationId: number,
    readonly xrDeviceIds: number[],
  ) {}
}

/**
 * The ids are those that were asked for, not ids taken from the reply.
 */
export class DeleteXRDevicesSuccess {
  static readonly type = "[OrganizationsXrDevices] Delete XR Devices Success";
  constructor(
    readonly organizationId: number,
    readonly xrDeviceIds: number[],
  ) {}
}

export class DeleteXRDevicesError {
  static readonly type = "[OrganizationsXrDevices] Delete XR Devices Error";
  constructor(readonly error: unknown) {}
}

export class ClearXRDevices {
  static readonly type = "[OrganizationsXrDevices] Clear XR Devices";
}
