/*
 * Hands the About template its version, links and dialog reference as plain fields, set once when
 * the dialog is created.
 */
import { DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { FlagApplicationDirective } from "@app/ui/flag-application.directive";
import { NativePlatform } from "@app/ui/native-platform";
import { SupportLinkDirective } from "@app/ui/support-link.directive";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { XanduWindowAPI } from "../integrations/xandu-window-api";

/** The About dialog: version, legal links and contact. */
@Component({
  selector: "app-about-dialog",
  imports: [
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FlagApplicationDirective,
    SupportLinkDirective,
  ],
  templateUrl: "./about-dialog.component.html",
  host: { class: "block" },
})
export class AboutDialogComponent {
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  /**
   * Read once at creation, so a later change would show only in a newly opened dialog.
   */
  protected readonly appVersion = XanduWindowAPI.appVersion;
  /**
   * A template reaches only members of its component, not imported names, so the enum value and
   * the addresses below are copied into fields.
   */
  protected readonly nativePlatform = NativePlatform.All;
  protected readonly terms = outsideAddresses.termsOfService;
  protected readonly privacy = outsideAddresses.privacyPolicy;
}
