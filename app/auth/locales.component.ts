/*
 * Shows the current language on a button and offers the available ones in a menu. The current
 * locale comes from the store as a signal, and the button's text and its accessible name are
 * computed from it, so both follow a change by themselves. A choice goes back to the store as an
 * action; the component keeps no selection of its own. While the store has no locale, nothing is
 * rendered.
 */
import { Component, computed, inject, input } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { SetUserLocale } from "./auth.actions";
import { AuthState } from "./auth.state";
import type { ButtonType } from "@app/ui/buttons/button-looks";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { type Locale, availableLocales, localeDataTestIds, localeFlagUrls } from "@app/core/text/locales";

/** The menu of languages. Another choice loads the page again in that language. */
@Component({
  selector: "app-locales",
  imports: [ButtonComponent, IconComponent, MatMenuModule],
  template: `
    @if (current(); as locale) {
      <button
        type="button"
        app-button
        uppercase
        [attr.aria-label]="label()"
        [buttonType]="buttonType()"
        [buttonTheme]="buttonTheme()"
        [buttonSize]="buttonSize()"
        [matMenuTriggerFor]="menu"
      >
        @if (showFlag()) {
          <img class="h-3.5 w-5 rounded-xs ring-1 ring-black/10" [src]="flags[locale.lang]" [alt]="locale.title" />
        }
        <span>{{ name() }}</span>
        <app-icon icon="caret-down" size="sm" />
      </button>
      <mat-menu #menu="matMenu" class="mt-2" xPosition="before">
        @for (entry of locales; track entry.id) {
          <button
            mat-menu-item
            type="button"
            [attr.aria-label]="entry.title"
            [attr.data-test]="testIds[entry.lang]"
            [attr.aria-current]="entry.id === locale.id ? 'true' : null"
            (click)="choose(entry)"
          >
            <span class="flex items-center gap-3" [class.font-semibold]="entry.id === locale.id">
              <img class="h-3.5 w-5 rounded-xs ring-1 ring-black/10" alt="" [src]="flags[entry.lang]" />
              <span [attr.lang]="entry.lang">{{ entry.title }} ({{ entry.lang.toUpperCase() }})</span>
            </span>
          </button>
        }
      </mat-menu>
    }
  `,
})
export class LocalesComponent {
  readonly buttonType = input<ButtonType>("ghost");
  readonly buttonTheme = input<Theme>("dark");
  readonly buttonSize = input<ControlSize>("md");
  /**
   * Shapes the button's text only; the menu's entries show the title and the code in any case.
   */
  readonly localeFormat = input<"full" | "title" | "lang">("full");
  readonly showFlag = input(true);

  private readonly store = inject(Store);
  protected readonly current = this.store.selectSignal(AuthState.getUserLocale);
  protected readonly locales = availableLocales;
  /**
   * Looked up by language code, as the test ids are, whereas the mark for the current entry
   * compares locale ids.
   */
  protected readonly flags = localeFlagUrls;
  protected readonly testIds = localeDataTestIds;

  protected readonly name = computed(() => {
    // The assertion holds because computed signals run only when read, and the template reads this
    // one, directly and through label, inside the block that requires a current locale. Reading it
    // elsewhere without that check would throw on an empty store.
    const { title, lang } = this.current()!;
    switch (this.localeFormat()) {
      case "title":
        return title;
      case "lang":
        return lang;
      default:
        // A title of "Deutsch" with the code "de" gives "Deutsch (de)".
        return `${title} (${lang})`;
    }
  });

  /** Includes the visible text, by which users of voice control name the button. */
  protected readonly label = computed(() => $localize`Select your locale` + `: ${this.name()}`);

  protected choose(locale: Locale): void {
    // Picking the language already in use dispatches nothing, which spares the user a needless
    // reload.
    if (locale.id !== this.current()?.id) this.store.dispatch(new SetUserLocale(locale, true));
  }
}
