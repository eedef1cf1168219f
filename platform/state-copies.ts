import type { Database } from "./database.ts";

/** A copied content state is a second name for the files of a made one; the content folder is never written to. */
export const stateCopies = (db: Database) => db.table<{ source: string }>("state-copy");

/** A path that begins with a state's name, with a copy's name replaced by that of its source. */
export function toSourcePath(db: Database, path: string): string {
  const [state = "", ...rest] = path.split("/");
  return [stateCopies(db).get(state)?.source ?? state, ...rest].join("/");
}
