/** Frame rate of every conversion between times and frames. */
export const FPS = 30;

export function secondsToFrames(seconds: number): number {
  return Math.round(seconds * FPS);
}

export function framesToSeconds(frames: number): number {
  return frames / FPS;
}

export function getNearestFrameTime(seconds: number): number {
  return framesToSeconds(secondsToFrames(seconds));
}

function twoDigits(value: number): string {
  return `${Math.abs(value)}`.padStart(2, "0");
}

/** Minutes, seconds and perhaps frames: "01:15:15". Minutes go on past 59. */
export function formatTime(seconds: number, withFrames = false): string {
  const parts = [Math.trunc(seconds / 60), Math.trunc(seconds % 60)];
  if (withFrames) parts.push(secondsToFrames(seconds % 1));
  return (seconds < 0 ? "-" : "") + parts.map(twoDigits).join(":");
}

export function formatFrames(seconds: number): string {
  return `${secondsToFrames(seconds)}f`;
}

/** Reads both forms above. The last field is frames, so "1:30" is one second and thirty frames. */
export function parseFormattedTime(text: string): number {
  const sign = text.startsWith("-") ? -1 : 1;
  const fields = text.replace(/^-/, "").split(":").reverse();
  const [frames = 0, seconds = 0, minutes = 0] = fields.map((field) => Number.parseInt(field, 10) || 0);
  return (60 * minutes + seconds + framesToSeconds(frames)) * sign;
}
