import { Injectable } from "@angular/core";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";

/** Keeps the internal page, and its code, out of production. */
@Injectable({ providedIn: "root" })
export class InternalDevGuard {
  canLoad(): boolean {
    return environment.deploy !== Deploy.Production;
  }
}
