/*
 * Takes the profile and team from the store at the moment of the call, writes them into a query
 * and sends it to the contact site. Without a site a mail link opens instead; the phone app gets a
 * new window, and the web a framed dialog. Callers receive a dialog reference on the web only, and
 * a repeated call there gets the dialog that is already open.
 */
import type { DialogRef } from "@angular/cdk/dialog";
import { Injectable, inject } from "@angular/core";
import { OrganizationsState } from "@app/teams/organizations.state";
import { getContactProfileParams } from "@app/teams/organizations.service";
import { AuthState } from "@app/auth/auth.state";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { Store } from "@ngxs/store";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";
import { type IframeDialogData, IframeDialogComponent, type IframeMessage } from "./iframe-dialog.component";
import { outsideAddresses } from "@app/core/environment/outside-addresses";

function writeQuery(params: Record<string, unknown>): string {
  // Null and undefined are turned into empty text before they get here. Otherwise JSON.stringify
  // would return undefined for undefined, and the query would carry the word "undefined".
  const toText = (value: unknown) => (typeof value === "string" ? value : JSON.stringify(value));
  return Object.entries(params)
    .map(([key, value]) => `${key}=${encodeURIComponent(toText(value ?? ""))}`)
    .join("&");
}

/** Opens the maker's contact form: in a full-screen dialog on the web, in a new window in the phone app. */
@Injectable({ providedIn: "root" })
export class ContactDialogService {
  private readonly dialogService = inject(DialogService);
  private readonly store = inject(Store);

  openContactDialog(campaign = ""): DialogRef<IframeMessage, IframeDialogComponent> | undefined {
    const profile = this.store.selectSnapshot(AuthState.getUserProfile);
    const organization = this.store.selectSnapshot(OrganizationsState.getOrganization);
    // Later fields replace profile answers of the same name. A missing team gives an empty
    // organizationId rather than dropping the field.
    const query = writeQuery({
      ...(profile ? getContactProfileParams(profile) : {}),
      organizationId: String(organization?.id ?? ""),
      utm_source: environment.native ? "xandu-mobile" : "xandu-web",
      utm_campaign: campaign,
    });
    const site = this.getContactSite();
    if (!site) {
      // An installation without a contact form still has a support address.
      window.open(`mailto:${environment.supportEmail}`, "_blank");
      return undefined;
    }
    if (environment.native) {
      window.open(`${site}/contact?${query}`, "_blank");
      return undefined;
    }
    // The second click of a double click may come before the first has opened the dialog.
    const open = this.dialogService.getDialogById<IframeMessage, IframeDialogComponent>(DialogId.ContactDialog);
    // The open dialog keeps the query of the first call, so a different campaign passed now has no
    // effect. The lookup works because the dialog is opened below under the same id.
    if (open) return open;
    return this.dialogService.openCustom<IframeMessage, IframeDialogData, IframeDialogComponent>(
      IframeDialogComponent,
      {
        id: DialogId.ContactDialog,
        width: "100vw",
        height: "100vh",
        data: { theme: "light", url: `${site}/headless/contact-us?${query}` },
      },
      { disableStyling: true },
    );
  }

  private getContactSite(): string {
    // Both conditions are needed: a QA build of the phone app still goes to the regular site.
    const isDevelopment = environment.deploy === Deploy.Local || environment.deploy === Deploy.QA;
    return isDevelopment && !environment.native
      ? outsideAddresses.contactSiteDevelopment
      : outsideAddresses.contactSite;
  }
}
