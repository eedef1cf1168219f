/*
 * Lays out a device in one row, cutting off a long name or number so that the date keeps its full
 * width.
 */
import { Component, computed, input } from "@angular/core";
import type { XrDevice } from "@app/core/records/team.records";
import { formatDay } from "../../ui/format-day";

/** One VR device: name, registration number and date. */
@Component({
  selector: "app-xr-device",
  template: `
    <div class="min-w-0 flex-1">
      <div class="truncate text-sm font-medium">{{ xrDevice().device_name }}</div>
      <div class="truncate text-xs text-gray-700">{{ xrDevice().device_registration_num }}</div>
    </div>
    <span class="shrink-0 text-xs text-gray-700">{{ date() }}</span>
  `,
  host: { class: "flex items-center gap-3" },
})
export class XrDeviceComponent {
  readonly xrDevice = input.required<XrDevice>();
  /**
   * Follows the input, so binding another device updates the date. The edit dialog formats the
   * same field as "short".
   */
  protected readonly date = computed(() => formatDay(this.xrDevice().device_registration_createdate, "long"));
}
