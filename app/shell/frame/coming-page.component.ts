import { ChangeDetectionStrategy, Component } from "@angular/core";
import { RouterLink } from "@angular/router";
import { ButtonComponent } from "@app/ui/buttons/button.component";

/** Holds the place of a screen that isn't part of this version yet. */
@Component({
  selector: "app-coming-page",
  imports: [ButtonComponent, RouterLink],
  template: `
    <section class="mx-auto flex max-w-md flex-col items-center gap-4 px-6 py-24 text-center">
      <h1 class="text-2xl font-semibold text-balance" i18n>This page is on its way</h1>
      <p class="text-ink-muted" i18n>It will open here as soon as it is ready.</p>
      <a app-button buttonType="secondary" buttonSize="lg" routerLink="/explore" i18n>Back to the home page</a>
    </section>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ComingPageComponent {}
