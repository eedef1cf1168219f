/** Seconds as minutes and seconds: 65.9 reads "1:05". */
export function formatPlayTime(time: number | null | undefined): string {
  const seconds = Math.floor(time ?? 0);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}
