/*
 * Tells a missing model from a missing page by the `errorType` query parameter, and words both the
 * heading and the line under it to match. The parameter is read through a signal, so the text
 * follows if the query changes while this page stays open.
 */
import { Component, computed, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute, RouterLink } from "@angular/router";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ErrorType } from "@app/core/environment/shared-enums";

/** The 404 page; the URL stays as it was requested. */
@Component({
  selector: "app-not-found",
  imports: [ButtonComponent, RouterLink],
  template: `
    <main class="flex min-h-svh flex-col items-center justify-center gap-8 px-6 py-12 text-center">
      <img src="assets/shared/images/kestrovane-logo.svg" class="h-8" alt="Kestrovane" />
      <div class="flex flex-col gap-2">
        <h1 class="text-2xl font-semibold text-balance">
          <span i18n>Our apologies.</span><br />
          @if (isContent()) {
            <span i18n>We're unable to find the model you are looking for.</span>
          } @else {
            <span i18n>We're unable to find the page you are looking for.</span>
          }
        </h1>
        <p class="text-ink-muted">
          @if (isContent()) {
            <ng-container i18n>404 Error. Content not found.</ng-container>
          } @else {
            <ng-container i18n>404 Error. Page not found.</ng-container>
          }
        </p>
      </div>
      <a app-button buttonType="primary" buttonSize="lg" routerLink="/explore" i18n>Go to our home page</a>
    </main>
  `,
})
export class NotFoundComponent {
  /**
   * The subscription ends with the component. The signal's type includes undefined, for the time
   * before a first value, hence the `?.` below.
   */
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);
  /**
   * A missing or unknown `errorType` gives false, which makes the page wording the default.
   */
  readonly isContent = computed(() => this.query()?.get("errorType") === ErrorType.Content);
}
