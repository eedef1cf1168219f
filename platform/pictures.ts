import { randomBytes } from "node:crypto";
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { ServiceError } from "./errors.ts";

/** What browsers draw without running anything. */
const ENDINGS = new Map([
  ["png", "png"],
  ["jpeg", "jpg"],
  ["webp", "webp"],
]);

/** Keeps a picture that came as a data address, and gives the address under which it is served. */
export function savePicture(uploads: string, folder: string, source: unknown, limit: number): string {
  const [, kind = "", data = ""] = /^data:image\/([\w.+-]+);base64,([\w+/=]+)$/.exec(String(source)) ?? [];
  const ending = ENDINGS.get(kind);
  if (!ending) throw new ServiceError(415, "UPL01.00002", "A PNG, JPEG or WebP picture was expected.");
  const bytes = Buffer.from(data, "base64");
  // Without a message: the screens have their own sentence for it.
  if (bytes.length > limit) throw new ServiceError(413, "UPL01.00001", "");
  const name = `${randomBytes(9).toString("hex")}.${ending}`;
  mkdirSync(join(uploads, folder), { recursive: true });
  writeFileSync(join(uploads, folder, name), bytes);
  return `/umedia/${folder}/${name}`;
}
