/*
 * Synthesises a heartbeat sample by sample, each thump a sinking sine mixed with low-passed noise,
 * then encodes the 16-bit mono samples block by block into one MP3 buffer.
 */
import { Mp3Encoder } from "@breezystack/lamejs";
import { randomStream } from "./shapes/noise.ts";

const RATE = 22_050;
const BLOCK = 1152;

/** The two sounds of a resting heart, made from short damped rumbles. */
export function heartSounds(seconds: number, beat: number): Buffer {
  const samples = new Int16Array(Math.round(seconds * RATE));
  const noise = randomStream("heart sounds");
  let soft = 0;
  for (let i = 0; i < samples.length; i++) {
    const time = i / RATE;
    const inBeat = time % beat;
    soft += (noise() * 2 - 1 - soft) * 0.06;
    // The pitch sinks as the thump rings: at time t it is pitch * (1 - 1.6 * t), so 52 Hz ends
    // near 31 Hz after 0.25 s.
    const thump = (start: number, pitch: number, length: number): number => {
      const t = inBeat - start;
      return t < 0 || t > 0.25
        ? 0
        : Math.sin(Math.min(1, t / 0.012) * 1.57) *
            Math.exp(-t / length) *
            (Math.sin(2 * Math.PI * pitch * t * (1 - t * 0.8)) + soft * 1.6);
    };
    // Rises over the first third of a second and falls over the last, so no thump is cut off
    // abruptly.
    const fade = Math.min(1, time * 3, (seconds - time) * 3);
    samples[i] = fade * 17_000 * (thump(0.15, 52, 0.05) + 0.7 * thump(0.43, 74, 0.032)) + soft * 180;
  }
  const encoder = new Mp3Encoder(1, RATE, 64);
  const parts: Buffer[] = [];
  for (let at = 0; at < samples.length; at += BLOCK)
    parts.push(Buffer.from(encoder.encodeBuffer(samples.subarray(at, at + BLOCK))));
  parts.push(Buffer.from(encoder.flush()));
  return Buffer.concat(parts);
}
