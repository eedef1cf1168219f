/*
 * Sends the reads, changes and deletions of a team's devices to one address, where the HTTP method
 * tells them apart; registration codes have their own path below it. Each request carries the
 * product fields and the team's id from base. The observables are cold, so nothing is sent until a
 * caller subscribes.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { ProductService } from "@app/auth/product.service";
import { toQueryString } from "@app/core/util/query-string";
import { type Observable, map } from "rxjs";
import type { XrDevice, XrDevicesSettings } from "@app/core/records/team.records";

const url = "/ws/organization/xrdevices";

/** The client for a team's registered VR devices. */
@Injectable({ providedIn: "root" })
export class OrganizationsXrDevicesService {
  private readonly http = inject(HttpClient);
  private readonly product = inject(ProductService);

  private base(organizationId: number) {
    return {
      version: 1,
      app_productkey: this.product.productKey,
      app_producttype: this.product.productType,
      organization_id: organizationId,
    };
  }

  getXrDevices(organizationId: number): Observable<XrDevice[]> {
    return this.http
      .get<{ xrdevices: XrDevice[] }>(url + toQueryString(this.base(organizationId)))
      .pipe(map((reply) => reply.xrdevices));
  }

  /**
   * Both texts go into each request, so a caller that changes one must pass the current value of
   * the other.
   */
  updateXrDevice(organizationId: number, deviceId: number, name: string, description: string): Observable<unknown> {
    return this.http.post(url, {
      ...this.base(organizationId),
      xrdevice_db_id: deviceId,
      device_name: name,
      device_desc: description,
    });
  }

  /**
   * The ids travel in a body, which HttpClient's delete takes inside its options.
   */
  deleteXrDevices(organizationId: number, deviceIds: number[]): Observable<unknown> {
    return this.http.delete(url, { body: { ...this.base(organizationId), xrdevice_db_ids: deviceIds } });
  }

  generateRegistrationCode(organizationId: number): Observable<Partial<XrDevicesSettings>> {
    return this.http.post<Partial<XrDevicesSettings>>(`${url}/generate/registrationcode`, this.base(organizationId));
  }
}
