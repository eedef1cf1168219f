const ALPHABET = "0123456789abcdefghijklmnopqrstuvwxyz";
const RANDOM_LENGTH = 14;

/** A random text of digits and small letters, safe in ids, paths and property names. */
function randomText(length: number): string {
  const bytes = crypto.getRandomValues(new Uint8Array(length));
  let text = "";
  for (const byte of bytes) text += ALPHABET[byte % ALPHABET.length];
  return text;
}

/** A new unique id: the prefix, a hyphen and a random part; the random part alone without a prefix. */
export function idWithPrefix(prefix = ""): string {
  const random = randomText(RANDOM_LENGTH);
  return prefix ? `${prefix}-${random}` : random;
}

/** A new random UUID. Not `crypto.randomUUID`, which pages served over plain HTTP lack. */
export function getUuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
  return [hex.slice(0, 8), hex.slice(8, 12), hex.slice(12, 16), hex.slice(16, 20), hex.slice(20)].join("-");
}

export function newChapterId(): string {
  return idWithPrefix("chapter");
}

/** Maps every chapter's id to a new one (`regenerate` exactly true) or to itself. */
export function createChapterIdMap(chapters: readonly { id: string }[], regenerate = false): Record<string, string> {
  return Object.fromEntries(chapters.map(({ id }) => [id, regenerate === true ? newChapterId() : id]));
}
