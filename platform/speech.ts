import { Worker } from "node:worker_threads";
import type { SpeechRequest, SpeechResult } from "./speech-worker.ts";

let worker: Worker | undefined;
let previous: Promise<unknown> = Promise.resolve();

/** The text as MP3, read aloud in its language, or in English where no voice speaks it. */
export function speak(text: string, lang: string): Promise<Buffer> {
  const sound = previous.then(() => ask({ text, lang }));
  previous = sound.catch(() => undefined);
  return sound;
}

/** Speaking takes up to a second of computing, so a worker does it, one text at a time. */
function ask(request: SpeechRequest): Promise<Buffer> {
  const speaker = (worker ??= new Worker(new URL("./speech-worker.ts", import.meta.url)));
  speaker.ref();
  return new Promise<Buffer>((resolve, reject) => {
    const fail = (error: unknown): void => {
      worker = undefined;
      reject(new Error("The text could not be read aloud.", { cause: error }));
    };
    speaker.once("error", fail);
    speaker.once("message", (sound: SpeechResult) => {
      speaker.off("error", fail);
      resolve(Buffer.from(sound));
    });
    speaker.postMessage(request);
  }).finally(() => speaker.unref());
}
