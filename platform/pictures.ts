import { randomBytes } from "node:crypto";
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { ServiceError } from "./errors.ts";

/** The largest picture that users can upload, in bytes. */
export const PICTURE_LIMIT = 15 * 1024 * 1024;

/** What browsers draw without running anything. */
const ENDINGS = new Map([
  ["png", "png"],
  ["jpeg", "jpg"],
  ["webp", "webp"],
]);

/** With drawings, as the upload field offers them. */
export const LOGO_ENDINGS = new Map([...ENDINGS, ["svg+xml", "svg"]]);

/** Keeps a picture that came as a data address, and gives the address under which it is served. */
export function savePicture(uploads: string, folder: string, source: unknown, endings = ENDINGS): string {
  const [, kind = "", data = ""] = /^data:image\/([\w.+-]+);base64,([\w+/=]+)$/.exec(String(source)) ?? [];
  const ending = endings.get(kind);
  if (!ending) throw new ServiceError(415, "UPL01.00002", "Pictures of this kind aren't taken here.");
  const bytes = Buffer.from(data, "base64");
  // Without a message: the screens have their own sentence for it.
  if (bytes.length > PICTURE_LIMIT) throw new ServiceError(413, "UPL01.00001", "");
  const name = `${randomBytes(9).toString("hex")}.${ending}`;
  mkdirSync(join(uploads, folder), { recursive: true });
  writeFileSync(join(uploads, folder, name), bytes);
  return `/umedia/${folder}/${name}`;
}
