import { Directive } from "@angular/core";
import { injectLazy } from "@app/core/util/lazy-service";

/** Opens the contact form. */
@Directive({
  selector: "[appSupportLink]",
  host: { "(click)": "open($event)", "(keydown.enter)": "open($event)" },
})
export class SupportLinkDirective {
  private readonly getContactDialogs = injectLazy(() =>
    import("@app/shell/dialogs/contact-dialog.service").then((file) => file.ContactDialogService),
  );

  protected async open(event: Event): Promise<void> {
    // Enter on a button or link also sends a click: one dialog is enough.
    event.preventDefault();
    (await this.getContactDialogs()).openContactDialog();
  }
}
