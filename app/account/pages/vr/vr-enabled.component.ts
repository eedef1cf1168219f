/*
 * Loads the team's registered devices whenever the organization or the user's right to view them
 * changes, and derives what the template shows from store signals. The devices live in the store:
 * the constructor dispatches a clear, load() requests them, and the computed `sections` feeds them
 * to the list component. Editing and removing start from that list's current selection and hand it
 * to dialogs, which send the requests themselves.
 */
import { Component, computed, effect, inject, untracked, viewChild } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import { injectLoadFailed } from "@app/core/events/load-failed";
import type { SortOption } from "@app/bookmarks/search/search.records";
import { TeamPermission, type XrDevice } from "@app/core/records/team.records";
import {
  ClearXRDevices,
  GetXRDevices,
  GetXRDevicesError,
  GetXRDevicesSuccess,
} from "@app/teams/organizations-xr-devices.actions";
import { OrganizationsXrDevicesState } from "@app/teams/organizations-xr-devices.state";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { ActionableListComponent, type ActionableListSection } from "../../ui/actionable-list.component";
import { formatDay } from "../../ui/format-day";
import { injectCopy } from "../../ui/inject-copy";
import { GenerateXrCodeDialogComponent } from "./generate-xr-code-dialog.component";
import { XrDeviceEditDialogComponent } from "./xr-device-edit-dialog.component";
import { XrDeviceRemoveDialogComponent } from "./xr-device-remove-dialog.component";
import { XrDeviceComponent } from "./xr-device.component";

/**
 * The first entry doubles as the initial order of the list, so reordering the entries changes what
 * users see first. The date is offered in descending order alone, which puts the newest
 * registrations on top.
 */
const sortOptions: SortOption<XrDevice>[] = [
  { label: $localize`Device Name (A-Z)`, fields: ["device_name"], ascending: true },
  { label: $localize`Device Name (Z-A)`, fields: ["device_name"], ascending: false },
  { label: $localize`Registration Number (A-Z)`, fields: ["device_registration_num"], ascending: true },
  { label: $localize`Registration Number (Z-A)`, fields: ["device_registration_num"], ascending: false },
  { label: $localize`Registration Date`, fields: ["device_registration_createdate"], ascending: false },
];

/** The team's VR registration code and registered devices, as far as the user's role may see and manage them. */
@Component({
  selector: "app-vr-enabled",
  imports: [
    ActionableListComponent,
    ButtonComponent,
    InputDirective,
    LoadFailedComponent,
    MatDivider,
    MatMenuModule,
    MessageToggleComponent,
    SpinnerComponent,
    XrDeviceComponent,
  ],
  templateUrl: "./vr-enabled.component.html",
  host: { class: "block [&_strong]:font-semibold" },
})
export class VrEnabledComponent {
  private readonly store = inject(Store);
  private readonly dialogService = inject(DialogService);
  private readonly copy = injectCopy();
  /**
   * Undefined until the template has rendered the element marked #list, so read it in handlers and
   * not in the constructor.
   */
  private readonly list = viewChild<ActionableListComponent<XrDevice>>("list");
  private readonly userRole = select(AuthState.getUserRole);
  private readonly organization = select(OrganizationsState.getOrganization);

  protected readonly settings = select(OrganizationsState.getOrganizationXRDevicesSettings);
  protected readonly xrDevices = select(OrganizationsXrDevicesState.getXrDevices);
  protected readonly loadFailed = injectLoadFailed(GetXRDevicesSuccess, GetXRDevicesError);
  protected readonly loadingXrDevices = select(OrganizationsXrDevicesState.getLoadingXrDevices);
  protected readonly canViewRegisteredDevices = computed(() =>
    hasPermission(this.userRole(), TeamPermission.ViewRegisteredDevices),
  );
  protected readonly canManageRegisteredDevices = computed(() =>
    hasPermission(this.userRole(), TeamPermission.ManageRegisteredDevices),
  );
  /**
   * Falls back to 0 while the settings are absent, so 0 can also mean that the limit is not known
   * yet.
   */
  protected readonly registrationLimit = computed(() => this.settings()?.device_registration_limit ?? 0);
  protected readonly registrationCode = computed(() => this.settings()?.device_registration_code ?? "");
  /**
   * Absent settings count as not expired, which avoids an expiry notice before anything has
   * loaded.
   */
  protected readonly isExpired = computed(() => !!this.settings()?.device_registration_code_is_expired);
  protected readonly registrationCodeExpirationDate = computed(() =>
    formatDay(this.settings()?.device_registration_code_expirationdate, "short"),
  );
  /**
   * Rebuilt when the devices, the loading flag or the manage permission changes. A user who may
   * view but not manage devices gets a list without selection, and so nothing to pass to the edit
   * and remove handlers.
   */
  protected readonly sections = computed((): ActionableListSection<XrDevice>[] => [
    {
      title: $localize`Devices`,
      items: this.xrDevices(),
      itemsLoaded: !this.loadingXrDevices(),
      searchProperties: ["device_name", "device_registration_num"],
      trackProperty: "xrdevice_db_id",
      sort: { label: $localize`Sort XR Devices`, options: sortOptions, initial: sortOptions[0] },
      selectable: this.canManageRegisteredDevices(),
      shown: true,
    },
  ]);

  constructor() {
    // Dispatched before the effect is created. Effects first run later, so the clear comes ahead
    // of the first GetXRDevices.
    this.store.dispatch(new ClearXRDevices());
    effect(() => {
      // The two bare reads exist to register dependencies: a change of either signal runs the
      // effect again.
      this.organization();
      this.canViewRegisteredDevices();
      // Without untracked, signals read while the dispatch runs synchronously could become
      // dependencies too, and a store change caused by loading could then trigger another load.
      untracked(() => this.load());
    });
  }

  /**
   * Does nothing without a team or the view permission. That is fine at startup, because the
   * effect calls it again once either one changes.
   */
  protected load(): void {
    const team = this.organization();
    if (team && this.canViewRegisteredDevices()) this.store.dispatch(new GetXRDevices(team.id));
  }

  protected handleCopyCodeClick(): void {
    this.copy(this.registrationCode(), "text", $localize`Registration code copied to your clipboard.`);
  }

  protected handleGenerateCodeClick(): void {
    this.dialogService.openCustom(GenerateXrCodeDialogComponent);
  }

  /**
   * Call it with a device selected: the first selected one is edited and further ones are ignored.
   */
  protected editSelectedXrDevice(): void {
    this.dialogService.openCustom(XrDeviceEditDialogComponent, {
      width: "640px",
      data: { xrDevice: this.list()!.selectedItems()[0] },
    });
  }

  /**
   * The dialog closes with true after a successful removal and with undefined on Cancel, so a
   * cancelled or failed removal keeps the selection. The list is looked up again with `?.` because
   * it may be gone by the time the dialog closes.
   */
  protected removeSelectedXrDevices(): void {
    this.dialogService
      .openCustom(XrDeviceRemoveDialogComponent, { width: "420px", data: { xrDevices: this.list()!.selectedItems() } })
      .closed.subscribe((removed) => removed && this.list()?.deselectAllItems());
  }
}
