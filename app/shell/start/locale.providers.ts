import { registerLocaleData } from "@angular/common";
import english from "@angular/common/locales/en";
import { LOCALE_ID, inject, provideAppInitializer } from "@angular/core";
import { getInitialLocaleId } from "@app/core/text/locales";

/** Number formats, date formats and plural rules by language. */
const localeData: Record<string, (() => Promise<{ default: unknown }>) | undefined> = {
  de: () => import("@angular/common/locales/de"),
  es: () => import("@angular/common/locales/es"),
  fr: () => import("@angular/common/locales/fr"),
  he: () => import("@angular/common/locales/he"),
  it: () => import("@angular/common/locales/it"),
  ja: () => import("@angular/common/locales/ja"),
  pt: () => import("@angular/common/locales/pt"),
  zh: () => import("@angular/common/locales/zh"),
};

async function loadLocaleData(id: string): Promise<void> {
  const load = localeData[id.split("-")[0]];
  if (!load) return;
  // Angular's pipes throw for a locale without data; English formats are better than no page.
  const { default: data } = await load().catch(() => ({ default: english }));
  registerLocaleData(data, id);
}

/** The start-up locale for text direction, speech and formats. Choosing another language reloads the page. */
export const localeProviders = [
  { provide: LOCALE_ID, useFactory: getInitialLocaleId },
  provideAppInitializer(() => loadLocaleData(inject(LOCALE_ID))),
];
