import { execFile } from "node:child_process";
import { Mp3Encoder } from "@breezystack/lamejs";

const RATE = 22_050;
const BLOCK = 1152;
/** How long a reader needs for one character. */
const SECONDS_PER_CHARACTER = 0.065;

/** The text as sound: spoken where a speech program is installed, else a soft tone that lasts as long. */
export async function speak(text: string, lang: string): Promise<Buffer> {
  return encode((await spoken(text, lang)) ?? tone(text.length * SECONDS_PER_CHARACTER));
}

function spoken(text: string, lang: string): Promise<Int16Array | undefined> {
  const voice = /^[a-z]{2,3}(-[a-z0-9]{2,8})*$/i.test(lang) ? lang.toLowerCase() : "en";
  return new Promise((resolve) => {
    const options = { encoding: "buffer" as const, maxBuffer: 256 * 1024 * 1024 };
    const child = execFile("espeak-ng", ["--stdout", "--stdin", "-s", "155", "-v", voice], options, (error, wave) => {
      resolve(error || wave.length <= 44 ? undefined : samplesOf(wave));
    });
    child.stdin?.on("error", () => {});
    child.stdin?.end(text);
  });
}

/** The samples of a wave file of one channel, 16 bits each. */
function samplesOf(wave: Buffer): Int16Array {
  const copy = wave.subarray(44, wave.length - (wave.length % 2));
  return new Int16Array(copy.buffer.slice(copy.byteOffset, copy.byteOffset + copy.length));
}

function tone(seconds: number): Int16Array {
  const samples = new Int16Array(Math.ceil(Math.max(0.5, seconds) * RATE));
  for (let i = 0; i < samples.length; i++) {
    const time = i / RATE;
    const fade = Math.min(1, time * 4, (samples.length / RATE - time) * 4);
    const breath = 0.6 + 0.4 * Math.sin(time * 2.2);
    samples[i] = 2600 * fade * breath * (Math.sin(time * 2 * Math.PI * 196) + 0.4 * Math.sin(time * 2 * Math.PI * 294));
  }
  return samples;
}

function encode(samples: Int16Array): Buffer {
  const encoder = new Mp3Encoder(1, RATE, 48);
  // The encoder hands out signed bytes, which only an explicit copy turns into a buffer.
  const parts: Buffer[] = [];
  for (let at = 0; at < samples.length; at += BLOCK) {
    parts.push(Buffer.from(encoder.encodeBuffer(samples.subarray(at, at + BLOCK))));
  }
  parts.push(Buffer.from(encoder.flush()));
  return Buffer.concat(parts);
}
