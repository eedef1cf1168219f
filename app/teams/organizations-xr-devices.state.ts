/*
 * Keeps the device list in an NGXS store slice and runs the calls that change it. A request
 * handler passes the service's observable to reportOutcome, along with functions that build the
 * Success or Error action. The Success handlers then patch the list, and no handler here reacts to
 * an Error, so a failed change leaves the list as it was.
 */
import { Injectable, inject } from "@angular/core";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { newestOnly } from "@app/core/http/newest-only";
import { reportOutcome } from "@app/core/http/report-outcome";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { OrganizationsReset } from "./organizations.actions";
import {
  ClearXRDevices,
  DeleteXRDevices,
  DeleteXRDevicesError,
  DeleteXRDevicesSuccess,
  GetXRDevices,
  GetXRDevicesError,
  GetXRDevicesSuccess,
  UpdateXRDevice,
  UpdateXRDeviceError,
  UpdateXRDeviceSuccess,
} from "./organizations-xr-devices.actions";
import { OrganizationsXrDevicesService } from "./organizations-xr-devices.service";
import type { XrDevice } from "@app/core/records/team.records";

export interface OrganizationsXrDevicesStateModel {
  xrDevices: XrDevice[];
  /**
   * No handler here sets this flag. Its name is passed to reportOutcome as text, so a rename has
   * to be made there too.
   */
  loadingXrDevices: boolean;
}

type Context = StateContext<OrganizationsXrDevicesStateModel>;

/** The VR devices of the team, changed only once the web service has accepted a change. */
@State<OrganizationsXrDevicesStateModel>({
  name: "organizationsXrDevices",
  defaults: { xrDevices: [], loadingXrDevices: false },
})
@Injectable()
export class OrganizationsXrDevicesState {
  private readonly devices = inject(OrganizationsXrDevicesService);
  private readonly untilSignedOut = injectUntilSignedOut();
  /**
   * One wrapper for the life of the state: one made for each call could know nothing of earlier
   * reads.
   */
  private readonly newest = newestOnly();

  @Selector()
  static getXrDevices(state: OrganizationsXrDevicesStateModel): XrDevice[] {
    return state.xrDevices;
  }

  @Selector()
  static getLoadingXrDevices(state: OrganizationsXrDevicesStateModel): boolean {
    return state.loadingXrDevices;
  }

  @Action(GetXRDevices)
  getOrganizationsXrDevices(context: Context, action: GetXRDevices) {
    const { organizationId } = action;
    // Only this read goes through the two wrappers; updates and deletions reach reportOutcome
    // unwrapped.
    return reportOutcome(
      context,
      action,
      this.newest(this.untilSignedOut(this.devices.getXrDevices(organizationId))),
      (devices) => new GetXRDevicesSuccess(devices),
      (error) => new GetXRDevicesError(error),
      "loadingXrDevices",
    );
  }

  @Action(GetXRDevicesSuccess)
  getOrganizationsXrDevicesSuccess({ patchState }: Context, { xrDevices }: GetXRDevicesSuccess) {
    patchState({ xrDevices });
  }

  @Action(UpdateXRDevice)
  updateOrganizationsXrDevice(context: Context, action: UpdateXRDevice) {
    const { organizationId, xrDeviceId, deviceName, deviceDescription } = action;
    return reportOutcome(
      context,
      action,
      this.devices.updateXrDevice(organizationId, xrDeviceId, deviceName, deviceDescription),
      () => new UpdateXRDeviceSuccess(organizationId, xrDeviceId, deviceName, deviceDescription),
      (error) => new UpdateXRDeviceError(error),
    );
  }

  @Action(UpdateXRDeviceSuccess)
  updateOrganizationsXrDeviceSuccess({ getState, patchState }: Context, action: UpdateXRDeviceSuccess) {
    // Translates the action's member names into the field names of the device record, ready for
    // the spread below.
    const change = { device_name: action.deviceName, device_desc: action.deviceDescription };
    // Builds a new array and a new object for the changed device, since objects held in the store
    // mustn't be mutated. With devices 4 and 7 and a change to 7, device 4 stays the same object.
    // An id that isn't in the list changes no device.
    patchState({
      xrDevices: getState().xrDevices.map((device) =>
        device.xrdevice_db_id === action.xrDeviceId ? { ...device, ...change } : device,
      ),
    });
  }

  @Action(DeleteXRDevices)
  deleteOrganizationsXrDevices(context: Context, action: DeleteXRDevices) {
    const { organizationId, xrDeviceIds } = action;
    return reportOutcome(
      context,
      action,
      this.devices.deleteXrDevices(organizationId, xrDeviceIds),
      () => new DeleteXRDevicesSuccess(organizationId, xrDeviceIds),
      (error) => new DeleteXRDevicesError(error),
    );
  }

  @Action(DeleteXRDevicesSuccess)
  deleteOrganizationsXrDevicesSuccess({ getState, patchState }: Context, { xrDeviceIds }: DeleteXRDevicesSuccess) {
    // Ids that aren't in the list are ignored: from devices 4, 7 and 9, the ids [7, 12] leave 4
    // and 9.
    patchState({ xrDevices: getState().xrDevices.filter((device) => !xrDeviceIds.includes(device.xrdevice_db_id)) });
  }

  /** A sign-out clears them too: they belong to the team of the person who leaves. */
  @Action([ClearXRDevices, OrganizationsReset])
  clearOrganizationsXrDevices({ patchState }: Context) {
    patchState({ xrDevices: [] });
  }
}
