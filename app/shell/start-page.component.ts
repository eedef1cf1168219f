import { ChangeDetectionStrategy, Component } from "@angular/core";

/** What stands at every address until an area takes it over. */
@Component({
  selector: "app-start-page",
  template: `
    <main class="mx-auto max-w-xl px-6 py-24">
      <h1 class="text-3xl font-semibold" i18n>Human anatomy in interactive 3D</h1>
      <p class="mt-4 text-lg" i18n>The application is running, and the local platform answers it.</p>
    </main>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StartPageComponent {}
