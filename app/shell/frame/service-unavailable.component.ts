/*
 * Offers a retry that loads the whole application again, at the address the navigation was meant
 * to reach if that is known.
 */
import { Component, inject } from "@angular/core";
import { Router } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { select } from "@ngxs/store";

/** Error page shown when the session check or a route's chunk can't be fetched. */
@Component({
  selector: "app-service-unavailable",
  imports: [ButtonComponent],
  template: `
    <main class="mx-auto flex max-w-md flex-col items-center gap-4 px-6 py-24 text-center" role="alert">
      <h1 class="text-2xl font-semibold" i18n>We can't reach the service</h1>
      <p i18n>Check your connection, then try again. Nothing that you saved is lost.</p>
      @if (isSignedIn()) {
        <p class="font-semibold" i18n>You are still signed in.</p>
      }
      <button app-button buttonType="primary" (click)="reload()" i18n>Try again</button>
    </main>
  `,
})
export class ServiceUnavailableComponent {
  /**
   * Read while the component is created, because `currentNavigation()` is null once the navigation
   * has ended and the router doesn't keep `info` in the history.
   */
  private readonly wanted = inject(Router).currentNavigation()?.extras.info;
  protected readonly isSignedIn = select(AuthState.getLoggedIn);

  /** The address bar may still show the page before. */
  reload(): void {
    // `info` may hold any value, so only a string is taken as an address; otherwise the current
    // one is loaded again.
    if (typeof this.wanted === "string") location.assign(this.wanted);
    else location.reload();
  }
}
