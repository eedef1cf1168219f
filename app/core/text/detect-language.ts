import { findLocaleByLang } from "./locales";

const languagesByCode: Record<string, string> = {
  eng: "en",
  spa: "es",
  cmn: "zh",
  fra: "fr",
  deu: "de",
  ita: "it",
  jpn: "ja",
  por: "pt",
};

/** The locale in whose language a text is most likely written. */
export async function detectLanguage(text: string): Promise<string | undefined> {
  const { franc } = await import("franc-min");
  const code = franc(text, { minLength: 0, only: Object.keys(languagesByCode) });
  return findLocaleByLang(languagesByCode[code])?.id;
}
