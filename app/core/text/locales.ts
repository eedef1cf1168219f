import type { HttpClient } from "@angular/common/http";
import { loadTranslations } from "@angular/localize";
import { Application } from "../environment/application";
import { type Observable, catchError, defer, forkJoin, of, tap } from "rxjs";
import { environment } from "../environment/environment";
import { LocalStorageKey } from "../storage/storage-keys";
import { isWidgetPage } from "../util/widget-path";

/** A language of the interface. */
export interface Locale {
  /** The language's name in that language. */
  title: string;
  lang: string;
  /** Names the flag's picture. */
  country: string;
  id: string;
  direction: "ltr" | "rtl";
  /** Kinds of application that offer it. */
  applications: Application[];
}

export interface LocaleFile {
  locale: string;
  /** Texts by message id. */
  translations: Record<string, string>;
}

const everywhere = [Application.All];

export const allLocales: Locale[] = [
  { title: "English", lang: "en", country: "us", id: "en-US", direction: "ltr", applications: everywhere },
  { title: "Español", lang: "es", country: "es", id: "es-ES", direction: "ltr", applications: everywhere },
  { title: "中文(简体)", lang: "zh", country: "cn", id: "zh-CN", direction: "ltr", applications: everywhere },
  { title: "Français", lang: "fr", country: "fr", id: "fr-FR", direction: "ltr", applications: everywhere },
  { title: "Deutsch", lang: "de", country: "de", id: "de-DE", direction: "ltr", applications: everywhere },
  { title: "Italiano", lang: "it", country: "it", id: "it-IT", direction: "ltr", applications: everywhere },
  { title: "日本語", lang: "ja", country: "ja", id: "ja", direction: "ltr", applications: everywhere },
  { title: "Português", lang: "pt", country: "pt", id: "pt-PT", direction: "ltr", applications: everywhere },
  { title: "עִברִית", lang: "he", country: "il", id: "he-IL", direction: "rtl", applications: [Application.Viewer] },
];

export const defaultLocale = allLocales[0]!;

export const availableLocales = allLocales.filter(({ applications }) =>
  applications.some((kind) => kind === Application.All || kind === environment.application),
);

/** Locales whose file of translations has another name. */
export const localeAliases: Record<string, string> = { ja: "ja-JP", "pt-PT": "pt-BR" };

export const localeDataTestIds: Record<string, string> = {
  en: "englishLocaleButton",
  es: "spanishLocaleButton",
  zh: "chineseLocaleButton",
  fr: "frenchLocaleButton",
  de: "germanLocaleButton",
  it: "italianLocaleButton",
  ja: "japaneseLocaleButton",
  pt: "portugueseLocaleButton",
  he: "hebrewLocaleButton",
};

/** Of every locale: recordings may be in languages that this application isn't offered in. */
export const localeFlagUrls: Partial<Record<string, string>> = Object.fromEntries(
  allLocales.map(({ lang, country }) => [lang, `./assets/shared/images/flags/${country}.svg`]),
);

/** Files that are worth asking for; the others hold no interface texts yet. */
const fetchedFiles = new Set(["en-US", "en-GB", "es-ES", "es-MX", "fr-FR", "it-IT", "pt-PT", "pt-BR", "he-IL"]);

export const findLocaleById = (id: string | null | undefined) => availableLocales.find((locale) => locale.id === id);
export const findLocaleByLang = (lang: string | null | undefined) =>
  availableLocales.find((locale) => locale.lang === lang);

/** The viewer takes its language from its address, every other kind of application from the person's last choice. */
const isLanguageInAddress = () => environment.application === Application.Viewer || isWidgetPage();

export function getInitialLocaleId(): string {
  if (isLanguageInAddress()) {
    const lang = new URLSearchParams(globalThis.location?.search).get("lang");
    return (findLocaleByLang(lang) ?? defaultLocale).id;
  }
  return (findLocaleById(storedLocaleId()) ?? defaultLocale).id;
}

/** The language that the page's URL names and every link within the application must name too; otherwise null. */
export function getAddressLanguage(): string | null {
  return isLanguageInAddress() ? new URLSearchParams(location.search).get("lang") : null;
}

/** Reloads the page in a language that was stored as the person's choice. */
export function reloadInLanguage(lang: string): void {
  if (!isLanguageInAddress()) return location.reload();
  const url = new URL(location.href);
  url.searchParams.set("lang", lang);
  location.replace(url);
}

function storedLocaleId(): string | null {
  try {
    return localStorage.getItem(LocalStorageKey.Locale);
  } catch {
    return null;
  }
}

const fileIdOf = (localeId: string) => localeAliases[localeId] ?? localeId;
const addressOf = (fileId: string) => `assets/shared/locales/${fileId}.json`;

/** The translation files in the order of the ids, with nothing in the place of a missing one. */
export function loadLocaleFiles(http: HttpClient, ids: readonly string[]): Observable<(LocaleFile | undefined)[]> {
  return ids.length ? forkJoin(ids.map((id) => loadLocaleFile(http, fileIdOf(id)))) : of([]);
}

function loadLocaleFile(http: HttpClient, fileId: string): Observable<LocaleFile | undefined> {
  if (!fetchedFiles.has(fileId)) return of(undefined);
  return http.get<LocaleFile>(addressOf(fileId)).pipe(catchError(() => of(undefined)));
}

/** Installed before the application started, so that its first texts are translated already. */
const installed = new Map<string, LocaleFile>();

function install(fileId: string, file: LocaleFile | undefined) {
  if (file?.translations) {
    loadTranslations(file.translations);
    installed.set(fileId, file);
  } else {
    console.warn(`Translations not found for locale: ${fileId}`);
  }
}

/** Gives the function that loads a locale's texts into the catalogue. */
export function translationsInitializer(
  http: HttpClient,
  localeId: string,
): () => Observable<LocaleFile | object | undefined> {
  return () =>
    defer(() => {
      if (localeId === defaultLocale.id) return of({});
      const fileId = fileIdOf(localeId);
      const known = installed.get(fileId);
      if (known) return of(known);
      return loadLocaleFile(http, fileId).pipe(tap((file) => install(fileId, file)));
    });
}

/** Loads the start-up locale's texts before anything of the application that holds texts is loaded. */
export async function installInitialTranslations(): Promise<void> {
  const locale = findLocaleById(getInitialLocaleId()) ?? defaultLocale;
  const fileId = fileIdOf(locale.id);
  const file = locale !== defaultLocale && fetchedFiles.has(fileId) ? await fetchLocaleFile(fileId) : undefined;
  if (file) install(fileId, file);
  // Without translations the texts are English, which screen readers must not read as another language.
  const { lang, direction } = file ? locale : defaultLocale;
  document.documentElement.lang = lang;
  document.documentElement.dir = direction;
}

async function fetchLocaleFile(fileId: string): Promise<LocaleFile | undefined> {
  const answer = await fetch(addressOf(fileId)).catch(() => undefined);
  return answer?.ok ? ((await answer.json().catch(() => undefined)) as LocaleFile | undefined) : undefined;
}
