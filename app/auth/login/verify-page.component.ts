/*
 * Tells users whose login failed over reCAPTCHA what may have caused it, and offers another
 * attempt or a mail to support. It sends no request itself. The way back to `/login` is a plain
 * link, not a router link, so the browser loads the application anew.
 */
import { Component } from "@angular/core";
import { environment } from "@app/core/environment/environment";

/** The page for users whom reCAPTCHA blocks. */
@Component({
  selector: "app-verify-page",
  template: `
    <h1 class="text-2xl font-semibold text-balance" i18n>Your account has been blocked from accessing this form.</h1>
    <p class="mt-4 text-ink-muted">
      <ng-container i18n
        >Your login failed due to a reCAPTCHA issue. This might be caused by the use of a VPN, browser plugin, or
        security firewall.
      </ng-container>
      <a class="text-link underline" href="/login" i18n>Please try again</a>.
    </p>
    <p class="mt-4 text-ink-muted" i18n>
      If this continues, please contact
      <a class="text-link underline" [href]="'mailto:' + supportEmail">{{ supportEmail }}</a> for any questions or
      concerns.
    </p>
  `,
  host: { class: "block text-center" },
})
export class VerifyPageComponent {
  /**
   * A field, because the template can't reach an import by itself.
   */
  protected readonly supportEmail = environment.supportEmail;
}
