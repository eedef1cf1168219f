import { Directive, inject } from "@angular/core";
import { ContactDialogService } from "@app/shell/contact-dialog.service";

/** Opens the contact form. */
@Directive({
  selector: "[appSupportLink]",
  host: { "(click)": "open($event)", "(keydown.enter)": "open($event)" },
})
export class SupportLinkDirective {
  private readonly contactDialogService = inject(ContactDialogService);

  protected open(event: Event): void {
    // Enter on a button or link also sends a click: one dialog is enough.
    event.preventDefault();
    this.contactDialogService.openContactDialog();
  }
}
