/*
 * Lists the languages of the interface and narrows them to those that the running kind of
 * application offers. Both lookups search only the narrowed list, so a known but unoffered
 * language gives undefined, just as an unknown one does.
 */
import { Application } from "@app/studio/workspace/application";
import { environment } from "./environment";

export interface Locale {
  /** The language's name in that language. */
  title: string;
  lang: string;
  /** Names the flag's picture. */
  country: string;
  id: string;
  direction: "ltr" | "rtl";
  /** Application kinds that offer it. */
  applications: Application[];
}

function createLocale(title: string, lang: string, country: string, id: string): Locale {
  // Left-to-right and offered everywhere unless the caller overrides it, as the Hebrew entry does
  // by spreading the result.
  return { title, lang, country, id, direction: "ltr", applications: [Application.All] };
}

export const defaultLocale = createLocale("English", "en", "us", "en-US");

export const allLocales: Locale[] = [
  defaultLocale,
  createLocale("Español", "es", "es", "es-ES"),
  createLocale("中文(简体)", "zh", "cn", "zh-CN"),
  createLocale("Français", "fr", "fr", "fr-FR"),
  createLocale("Deutsch", "de", "de", "de-DE"),
  createLocale("Italiano", "it", "it", "it-IT"),
  createLocale("日本語", "ja", "ja", "ja"),
  createLocale("Português", "pt", "pt", "pt-PT"),
  { ...createLocale("עִברִית", "he", "il", "he-IL"), direction: "rtl", applications: [Application.Viewer] },
];

/**
 * Computed once when the module loads; a later change of environment.application has no effect on
 * it.
 */
export const availableLocales = allLocales.filter(({ applications }) =>
  applications.some((kind) => kind === Application.All || kind === environment.application),
);

export function findLocaleById(id: string): Locale | undefined {
  return availableLocales.find((locale) => locale.id === id);
}

export function findLocaleByLang(lang: string): Locale | undefined {
  // Compares the whole text: "en" finds English, "en-US" finds nothing here.
  return availableLocales.find((locale) => locale.lang === lang);
}
