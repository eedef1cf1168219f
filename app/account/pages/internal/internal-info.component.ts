/*
 * Shows the engine and API versions and a card for each locale, and exports the translations as a
 * CSV file. The cards are built from the shared locale list, with voices and aliases looked up by
 * locale id. The export runs only on a click: it loads the locale files, turns them into CSV text
 * and saves that.
 */
import { HttpClient } from "@angular/common/http";
import { Component, inject, resource } from "@angular/core";
import type { Application } from "@app/core/environment/application";
import { allLocales, loadLocaleFiles, localeAliases } from "@app/core/text/locales";
import { saveDatedCsv } from "@app/core/util/csv";
import { getTTSVoice } from "@app/media/text-to-speech";
import { ENGINE_API_VERSION } from "@app/publish/api/api-version";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { PanelComponent } from "@app/ui/containers/panel.component";
import { switchMap } from "rxjs";
import { exportTranslations } from "./export-translations";

/** Versions and locales, with the export for translators. For the people who build the application, so English only. */
@Component({
  selector: "app-internal-info-component",
  imports: [ButtonComponent, PanelComponent],
  template: `
    <app-panel label="Engine" [open]="true">
      <ul class="space-y-1">
        <li><strong>Version: </strong>{{ engineVersion.hasValue() ? engineVersion.value() : "" }}</li>
        <li><strong>API Version: </strong>{{ apiVersion }}</li>
      </ul>
    </app-panel>
    <app-panel label="Internationalization (Translations)" [open]="true">
      <ul class="grid gap-4 min-[600px]:grid-cols-3">
        @for (locale of allLocales; track locale.id) {
          <li>
            <strong [attr.lang]="locale.lang">{{ locale.title }}</strong>
            <ul class="mt-1 text-xs leading-relaxed text-ink-muted">
              <li>ID: {{ locale.id }}</li>
              <li>URL Language: {{ locale.lang }}</li>
              <li>Supported Applications: {{ formatApplications(locale.applications) }}</li>
              @if (localeIdVoices[locale.id]; as voice) {
                <li>AWS Voice ID: {{ voice.voiceId }}</li>
              }
              @if (localeNormalizationMap[locale.id]; as alias) {
                <li>Alias Locale ID: {{ alias }}</li>
              }
            </ul>
          </li>
        }
      </ul>
      <button type="button" class="mt-5" app-button buttonType="primary" (click)="exportTranslationsClick()">
        Export Translations
      </button>
    </app-panel>
  `,
  host: { class: "flex flex-col gap-4 [&_strong]:font-semibold" },
})
export class InternalInfoComponent {
  private readonly http = inject(HttpClient);
  private readonly localeIds = allLocales.map(({ id }) => id);

  protected readonly allLocales = allLocales;
  protected readonly localeNormalizationMap = localeAliases;
  /**
   * Looked up once per locale when the component is created. The template leaves out the voice
   * line where the lookup gave nothing.
   */
  protected readonly localeIdVoices = Object.fromEntries(this.localeIds.map((id) => [id, getTTSVoice(id)]));
  /**
   * The dynamic import lets the engine load when this page needs it, not together with the page's
   * own code. The template asks `hasValue()` first, so the version stays blank while the import
   * runs or if it fails.
   */
  protected readonly engineVersion = resource({ loader: async () => (await import("@engine")).VERSION });
  protected readonly apiVersion = ENGINE_API_VERSION;

  protected formatApplications(applications: Application[]): string {
    // A kind that is falsy prints as "All"; the others print as they are. An empty list gives an
    // empty text.
    return applications.map((kind) => kind || "All").join(", ");
  }

  protected exportTranslationsClick(): void {
    // Locales without a loaded file arrive as undefined and are filtered out, because
    // `exportTranslations` destructures each entry. Their columns remain in the CSV, since the
    // columns come from `allLocales`, but have no texts of their own. Each click loads the files
    // anew.
    loadLocaleFiles(this.http, this.localeIds)
      .pipe(switchMap((files) => exportTranslations(files.filter((file) => file !== undefined))))
      .subscribe((text) => saveDatedCsv(text, "xandu-translations-export"));
  }
}
