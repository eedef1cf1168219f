import { environment } from "@app/core/environment/environment";
import { TextUtils } from "@app/core/util/text-utils";

export interface TTSVoice {
  /** The voice's name as the speech service knows it. */
  voiceId: string;
  voiceLocaleId: string;
  /** Further locales that use this voice. */
  supportedLocaleIds: readonly string[];
  engine: "neural";
}

function voice(voiceId: string, voiceLocaleId: string, ...supportedLocaleIds: string[]): TTSVoice {
  return { voiceId, voiceLocaleId, supportedLocaleIds, engine: "neural" };
}

/** The first voice is the default for locales without one of their own. */
export const ttsVoices: readonly TTSVoice[] = [
  voice("Amy", "en-GB", "en-US"),
  voice("Mia", "es-MX", "es-ES"),
  voice("Zhiyu", "cmn-CN", "zh-CN"),
  voice("Lea", "fr-FR"),
  voice("Vicki", "de-DE"),
  voice("Bianca", "it-IT"),
  voice("Takumi", "ja-JP", "ja"),
  voice("Camila", "pt-BR", "pt-PT"),
];

/** The longest text that one request may carry, in UTF-16 units. */
const MAX_TEXT_LENGTH = 3000;

export function getTTSVoice(localeId: string | null | undefined): TTSVoice | undefined {
  if (!localeId) return undefined;
  return ttsVoices.find(
    ({ voiceLocaleId, supportedLocaleIds }) => voiceLocaleId === localeId || supportedLocaleIds.includes(localeId),
  );
}

/** Texts are read aloud by the web service, which an offline build lacks. */
export const canReadAloud = (): boolean => !environment.offline;

/** URLs of the spoken text, one for each piece that fits into a request. */
export function buildTTSSources(text: string, localeId?: string | null): string[] {
  const { voiceId, voiceLocaleId, engine } = getTTSVoice(localeId) ?? ttsVoices[0];
  const query = `voice_id=${voiceId}&format=mp3&lang=${voiceLocaleId}&engine=${engine}&version=2`;
  return TextUtils.splitTextByCharacterCount(text, MAX_TEXT_LENGTH).map(
    (piece) => `/ws/polly/synthesize?text=${encodeURIComponent(piece)}&${query}`,
  );
}
