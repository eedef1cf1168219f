import { ChangeDetectionStrategy, Component } from "@angular/core";
import { LocalesComponent } from "@app/auth/locales.component";

/** What somebody can set for themselves. */
@Component({
  selector: "app-settings-page",
  imports: [LocalesComponent],
  template: `
    <section class="mx-auto flex max-w-xl flex-col items-start gap-4 px-6 py-12">
      <h1 class="text-2xl font-semibold" i18n>Settings</h1>
      <h2 class="text-base font-semibold" i18n>Language</h2>
      <p i18n>Select the language you'd like to use for our 3D models:</p>
      <app-locales buttonType="secondary" buttonTheme="light" [showFlag]="false" />
      <p class="text-ink-muted" i18n>
        This setting translates the contents of the 3D models (i.e., titles, descriptions, and anatomical structures)
        found in Explore. The models stored in your Library will not be translated.
      </p>
    </section>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SettingsPageComponent {}
