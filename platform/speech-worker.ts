import { parentPort } from "node:worker_threads";
import { Mp3Encoder } from "@breezystack/lamejs";
import createSpeaker from "@echogarden/espeak-ng-emscripten";

export interface SpeechRequest {
  text: string;
  /** A language tag such as "es-MX". */
  lang: string;
}

export type SpeechResult = Uint8Array;

const RATE = 22_050;
/** Samples in one MP3 frame. */
const BLOCK = 1152;
const WORDS_PER_MINUTE = 155;

const speaker = new (await createSpeaker()).eSpeakNGWorker();
const voices = speaker.list_voices();

/** The voice for the tag, else for its language, else the English one; voices are chosen by their file's name. */
function findVoice(lang: string): string {
  const tag = lang.toLowerCase();
  for (const name of [tag, tag.split("-")[0], "en-gb"]) {
    const voice = voices.find(({ languages }) => languages.some((language) => language.name === name));
    if (voice) return voice.identifier.split("/").at(-1)!;
  }
  throw new Error("The speech library has no English voice.");
}

function encode(samples: readonly Int16Array[]): SpeechResult {
  const encoder = new Mp3Encoder(1, RATE, 48);
  // The encoder hands out signed bytes, which only an explicit copy turns into a buffer.
  const parts: Buffer[] = [];
  for (const piece of samples) {
    for (let at = 0; at < piece.length; at += BLOCK) {
      parts.push(Buffer.from(encoder.encodeBuffer(piece.subarray(at, at + BLOCK))));
    }
  }
  parts.push(Buffer.from(encoder.flush()));
  return Buffer.concat(parts);
}

parentPort!.on("message", ({ text, lang }: SpeechRequest) => {
  const samples: Int16Array[] = [];
  speaker.set_voice(findVoice(lang));
  speaker.set_rate(WORDS_PER_MINUTE);
  speaker.synthesize(text, (piece) => {
    // The library writes the next piece into the same memory.
    if (piece) samples.push(piece.slice());
  });
  parentPort!.postMessage(encode(samples));
});
