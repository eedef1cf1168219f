/*
 * Shows a promotional screen with a choice between signing up and signing in, and hands that
 * choice to its host through outputs, without navigating itself.
 */
import { Component, output } from "@angular/core";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { ButtonComponent } from "@app/ui/buttons/button.component";

/** Offers an account to users who come from a web search with a phone. */
@Component({
  selector: "app-login-overlay",
  imports: [ButtonComponent],
  template: `
    <section class="flex min-h-full flex-col items-center gap-4 px-6 pt-12 text-center">
      <h1 class="text-2xl font-semibold text-balance" i18n>Get started with a free account</h1>
      <p class="max-w-sm text-ink-muted text-pretty" i18n>
        Access the only 3D human body platform packed with hundreds of interactive models that visualize anatomical
        structures, conditions, and treatments.
      </p>
      <div class="flex w-full max-w-xs flex-col gap-2">
        <button app-button type="button" buttonType="primary" buttonSize="lg" (click)="signUpClick.emit()" i18n>
          Sign Up
        </button>
        @if (addresses.productPage; as page) {
          <a app-button buttonType="tertiary" buttonSize="lg" [href]="page" target="_blank" rel="noopener" i18n>
            Learn More
          </a>
        }
        <button app-button type="button" buttonType="ghost" buttonSize="lg" (click)="signInClick.emit()" i18n>
          Have an account? Sign in
        </button>
      </div>
      <img class="mt-auto w-full max-w-sm" src="./assets/web/signup-art.png" alt="" />
    </section>
    <footer class="bg-surface-sunken px-6 py-4 text-center text-xs text-ink-muted">
      <p>© {{ year }} Kestrovane</p>
      @if (addresses.privacyPolicy && addresses.termsOfService) {
        <p class="mt-1">
          <a class="underline" [href]="addresses.privacyPolicy" target="_blank" rel="noopener" i18n>Privacy</a> |
          <a class="underline" [href]="addresses.termsOfService" target="_blank" rel="noopener" i18n>Terms</a>
        </p>
      }
    </footer>
  `,
  host: { class: "block bg-surface" },
})
export class LoginOverlayComponent {
  /**
   * Both outputs carry no value. A host that binds neither of them leaves the two buttons without
   * effect.
   */
  readonly signInClick = output<void>();
  readonly signUpClick = output<void>();

  /**
   * Links depend on what is configured here: without `productPage` there is no "Learn More", and
   * the privacy and terms links appear only if both addresses exist, so one alone shows neither.
   */
  protected readonly addresses = outsideAddresses;
  /**
   * Taken from the device's clock when the component is created. A screen left open over New Year
   * keeps the old year.
   */
  protected readonly year = new Date().getFullYear();
}
