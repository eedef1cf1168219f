/*
 * Builds one query from the contact profile, the current team and the campaign, then picks one of
 * three ways out: a mail link when no contact site is set, a new window in the phone app, or a
 * framed dialog on the web. Only the last returns a reference, so callers must expect undefined.
 */
import type { DialogRef } from "@angular/cdk/dialog";
import { Injectable, inject } from "@angular/core";
import { DialogId } from "@app/ui/dialog-id";
import { DialogService } from "@app/ui/dialog.service";
import { Deploy } from "@app/viewer/page/deploy";
import { ContactProfile } from "./contact-profile";
import { environment } from "./environment";
import { type IframeDialogData, IframeDialogComponent, type IframeMessage } from "./iframe-dialog.component";
import { outsideAddresses } from "./outside-addresses";

/**
 * Text is written as it is and other values as JSON, so true becomes "true". Values are encoded
 * but keys are not, so keys must already fit a query.
 */
function writeQuery(params: Record<string, unknown>): string {
  return Object.entries(params)
    .map(
      ([key, value]) => `${key}=${encodeURIComponent(typeof value === "string" ? value : JSON.stringify(value ?? ""))}`,
    )
    .join("&");
}

/** Opens the maker's contact form: in a full-screen dialog on the web, in a new window in the phone app. */
@Injectable({ providedIn: "root" })
export class ContactDialogService {
  private readonly dialogService = inject(DialogService);
  private readonly profile = inject(ContactProfile, { optional: true });

  openContactDialog(campaign = ""): DialogRef<IframeMessage, IframeDialogComponent> | undefined {
    // The fields after the spread win over profile answers of the same name.
    const query = writeQuery({
      ...this.profile?.getParams(),
      organizationId: String(this.profile?.getOrganizationId() ?? ""),
      utm_source: environment.native ? "xandu-mobile" : "xandu-web",
      utm_campaign: campaign,
    });
    const site = this.getContactSite();
    if (!site) {
      // An installation without a contact form still has a support address.
      window.open(`mailto:${environment.supportEmail}`, "_self");
      return undefined;
    }
    if (environment.native) {
      window.open(`${site}/contact?${query}`, "_blank");
      return undefined;
    }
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
    // The development site serves local and QA web builds only; the phone app uses the regular one
    // in every deployment.
    const isDevelopment = environment.deploy === Deploy.Local || environment.deploy === Deploy.QA;
    return isDevelopment && !environment.native
      ? outsideAddresses.contactSiteDevelopment
      : outsideAddresses.contactSite;
  }
}
