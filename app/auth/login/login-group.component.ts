/*
 * Signs in as soon as the page opens, with the token read from the route, and shows a spinner
 * meanwhile. The attempt ends in one of three ways: a fresh load of the start page, an error with
 * a prepared mail to the partner's support, or the page for an unavailable service. Signals carry
 * the state to the template, which tests loading before the error message.
 */
import { Component, DOCUMENT, type OnInit, inject, signal } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import { injectRequest } from "@app/core/events/inject-request";
import { GetOrganizationProfile } from "@app/teams/organizations.actions";
import { ExternalAccountProvider } from "@app/core/records/team.records";
import { buildMailtoLink, externalProviderNames } from "@app/core/environment/support-links";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store } from "@ngxs/store";
import { OrganizationLoginRequest } from "../auth-requests";
import { LoginFailure, LoginSuccess, LoginWithGroup } from "../auth.actions";
import { AuthService } from "../auth.service";
import { ProductService } from "../product.service";
import { PARTNER_SUPPORT_ADDRESS, getErrorId, getPlainErrorMessage, isRefused } from "@app/core/http/server-errors";

const provider = ExternalAccountProvider.VastrenQuolm;

/** Signs a whole class or institution in with the token of the partner's page, without a form. */
@Component({
  selector: "app-login-group",
  imports: [ButtonComponent, SpinnerComponent],
  template: `
    <main class="contents">
      @if (loading()) {
        <app-spinner size="xl" color="blue" />
      } @else if (errorMessage()) {
        <img src="./assets/shared/images/kestrovane-logo.svg" width="240" alt="Kestrovane" />
        <div role="alert">
          <h1 class="mt-4 text-xl font-semibold text-balance">{{ errorMessage() }}</h1>
        </div>
        <p class="text-ink-muted" i18n>
          Please contact the {{ providerName }} support team at
          <a class="text-link underline" [href]="errorEmailLink()">{{ providerEmailAddress }}</a> for assistance.
        </p>
        <a
          app-button
          buttonType="primary"
          buttonSize="lg"
          [href]="errorEmailLink()"
          target="_blank"
          rel="noopener"
          i18n
        >
          Contact Support
        </a>
      }
    </main>
  `,
  host: {
    class: "theme-light mx-auto flex min-h-screen max-w-xl flex-col items-center justify-center gap-4 px-6 text-center",
  },
})
export class LoginGroupComponent implements OnInit {
  private readonly auth = inject(AuthService);
  private readonly request = injectRequest();
  private readonly document = inject(DOCUMENT);
  private readonly product = inject(ProductService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly store = inject(Store);

  protected readonly providerName = externalProviderNames[provider];
  protected readonly providerEmailAddress = PARTNER_SUPPORT_ADDRESS;
  /**
   * Starts as true because the attempt begins at once. Only a refusal clears it; after a success
   * the spinner stays until the browser has left the page.
   */
  protected readonly loading = signal(true);
  protected readonly errorMessage = signal("");
  protected readonly errorEmailLink = signal("");

  ngOnInit(): void {
    // Angular doesn't wait for the promise, so the page renders with its spinner while the request
    // runs.
    void this.signIn();
  }

  private async signIn(): Promise<void> {
    // GroupLoginGuard reads the same value before it admits a visitor to this page, so it isn't
    // tested again here.
    const { groupQuenOsptok: token } = this.auth.getGroupConfigFromRoute(this.route);
    const { productType, productKey } = this.product;
    const login = new LoginWithGroup(new OrganizationLoginRequest(productType, productKey, 1, token));
    // Runs beside the sign-in and isn't awaited: its result has no part in whether the sign-in
    // succeeds.
    this.store.dispatch(new GetOrganizationProfile({ group_quen_osptok: token }));
    // Dispatches the login and waits for whichever of the two outcome actions follows.
    const { failure, error } = await this.request(login, LoginSuccess, LoginFailure);
    // Assigning the location loads the whole application anew instead of routing within it, so no
    // state in memory from before the sign-in survives.
    if (!failure) this.document.location.assign("/");
    else if (isRefused(error)) this.showFailure(error);
    // The partner's support can't help, but another try can.
    else void this.router.navigateByUrl("/service-unavailable", { skipLocationChange: true });
  }

  /**
   * Handles refusals only, where the service has answered with an error that the partner's support
   * can look up by its code.
   */
  private showFailure(error: unknown): void {
    const code = getErrorId(error);
    const message = getPlainErrorMessage(error);
    this.loading.set(false);
    // The code 1234 with the message "Token expired" reads "Token expired [Error Code: 1234]." in
    // English. The ":code:" part names the placeholder for translators and isn't shown. Even an
    // empty message leaves a text here, so the template's error branch still appears.
    this.errorMessage.set(`${message} [${$localize`Error Code: ${code}:code:`}].`);
    // Subject and body repeat the code, so the support can find the case however the user edits
    // the text.
    this.errorEmailLink.set(
      buildMailtoLink(
        this.providerEmailAddress,
        `Troubleshooting Request: Invalid Quen Token [${code}]`,
        createMailBody(code, message),
      ),
    );
  }
}

/** Read by the partner's support, so it stays in English. */
function createMailBody(code: string, message: string): string {
  // The empty strings become blank lines between paragraphs. The parts that ask to be replaced are
  // for the user to fill in, as the page doesn't put the names of user or team into the mail.
  return [
    "Hello,",
    "",
    "I encountered an error while attempting to access the Kestrovane Xandu platform through my institution, " +
      `[Insert Your Team Name Here]. The error code is [${code}] and the accompanying message is [${message}].`,
    "",
    "Please advise me on how to proceed so that I can use the Kestrovane Xandu platform.",
    "",
    "Thanks!",
    "[Insert Name Here]",
  ].join("\n");
}
