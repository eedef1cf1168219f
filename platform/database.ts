import { appendFileSync, existsSync, mkdirSync, renameSync, statSync } from "node:fs";
import { dirname } from "node:path";
import { DatabaseSync } from "node:sqlite";

/** Rises when stored records change their shape in a way that older ones don't fit. */
const SCHEMA = 1;

/** Another start may be writing to the same file: wait for it, in milliseconds. */
const OPTIONS = { timeout: 5000 };

/** SQLite's codes for a damaged file and for one that isn't a database. */
const BROKEN = [11, 26];

/** Bytes of the journal. It needs room for each change: without any, a full disk would refuse to delete too. */
const JOURNAL_SIZE = 1024 * 1024;

/** JSON records by kind and id, kept across restarts. Every subsystem keeps its own kinds. */
export class Database {
  private readonly sql: DatabaseSync;

  /** Opens the file. One that is broken or from another version is moved aside, never deleted. */
  constructor(file: string, log: (line: string) => void = () => {}) {
    if (file !== ":memory:") mkdirSync(dirname(file), { recursive: true });
    let sql = open(file);
    if (!sql) {
      const aside = `${file}.${new Date().toISOString().replace(/[:.]/g, "-")}.old`;
      for (const end of ["", "-journal", "-wal", "-shm"])
        if (existsSync(file + end)) renameSync(file + end, aside + end);
      log(`The database was broken or from another version. It is kept as ${aside}, and a new one was started.`);
      sql = open(file)!;
    }
    this.sql = sql;
  }

  /** Nothing was stored yet. */
  get isNew(): boolean {
    return !this.sql.prepare("SELECT 1 FROM records LIMIT 1").get();
  }

  /** The records of one kind. */
  table<T extends object>(kind: string): Table<T> {
    return new Table<T>(this.sql, kind);
  }

  /** A number that was never given before for this kind, also across restarts. */
  nextNumber(kind: string): number {
    const row = this.sql
      .prepare("INSERT INTO counters VALUES (?, 1) ON CONFLICT (kind) DO UPDATE SET value = value + 1 RETURNING value")
      .get(kind) as { value: number };
    return row.value;
  }

  /** Runs everything inside or nothing. */
  transaction<T>(work: () => T): T {
    this.sql.exec("BEGIN IMMEDIATE");
    try {
      const result = work();
      this.sql.exec("COMMIT");
      return result;
    } catch (error) {
      this.sql.exec("ROLLBACK");
      throw error;
    }
  }

  close() {
    this.sql.close();
  }
}

/** Gives nothing for a broken file and for one from another version. Other troubles, such as a full disk, may pass. */
function open(file: string): DatabaseSync | undefined {
  let sql: DatabaseSync | undefined;
  try {
    sql = new DatabaseSync(file, OPTIONS);
    const { user_version: version } = sql.prepare("PRAGMA user_version").get() as { user_version: number };
    if (version === SCHEMA || version === 0) {
      prepare(sql, file);
      const { quick_check: check } = sql.prepare("PRAGMA quick_check").get() as { quick_check: string };
      if (check === "ok") return sql;
    }
  } catch (error) {
    const { errcode = 0, message } = error as Error & { errcode?: number };
    // The lower byte is the kind of the error, the rest its details.
    if (!BROKEN.includes(errcode & 0xff)) {
      sql?.close();
      throw new Error(`The database ${file} can't be used now, and was left as it is: ${message}.`, { cause: error });
    }
  }
  sql?.close();
  return undefined;
}

/** Makes what is missing: an earlier first start may have been cut short, or another one may run now. */
function prepare(sql: DatabaseSync, file: string) {
  // Unlike a write-ahead log, this journal keeps its room on the disk.
  sql.exec("PRAGMA journal_mode = PERSIST; BEGIN IMMEDIATE");
  if (file !== ":memory:") {
    // Only whoever holds the lock may touch the journal. Zeros behind its end count as nothing.
    const size = statSync(`${file}-journal`, { throwIfNoEntry: false })?.size ?? 0;
    if (size < JOURNAL_SIZE) appendFileSync(`${file}-journal`, Buffer.alloc(JOURNAL_SIZE - size));
  }
  // The version is written each time: where that fails, nothing could be stored later.
  sql.exec(`
    PRAGMA user_version = ${SCHEMA};
    CREATE TABLE IF NOT EXISTS records
      (kind TEXT NOT NULL, id TEXT NOT NULL, json TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS counters (kind TEXT PRIMARY KEY, value INTEGER NOT NULL) WITHOUT ROWID;
    COMMIT;
  `);
}

export class Table<T extends object> {
  private readonly sql: DatabaseSync;
  private readonly kind: string;

  constructor(sql: DatabaseSync, kind: string) {
    this.sql = sql;
    this.kind = kind;
  }

  get(id: string | number): T | undefined {
    const row = this.sql.prepare("SELECT json FROM records WHERE kind = ? AND id = ?").get(this.kind, String(id));
    return row && (JSON.parse(row["json"] as string) as T);
  }

  set(id: string | number, record: T): T {
    this.sql
      .prepare("INSERT INTO records VALUES (?, ?, ?) ON CONFLICT (kind, id) DO UPDATE SET json = excluded.json")
      .run(this.kind, String(id), JSON.stringify(record));
    return record;
  }

  /** Changes some members of a record that exists. */
  update(id: string | number, change: Partial<T>): T | undefined {
    const record = this.get(id);
    return record && this.set(id, { ...record, ...change });
  }

  delete(id: string | number): boolean {
    return this.sql.prepare("DELETE FROM records WHERE kind = ? AND id = ?").run(this.kind, String(id)).changes > 0;
  }

  all(): T[] {
    const rows = this.sql.prepare("SELECT json FROM records WHERE kind = ? ORDER BY id").all(this.kind);
    return rows.map((row) => JSON.parse(row["json"] as string) as T);
  }

  /** With their ids, for records that don't carry their own. */
  entries(): [string, T][] {
    const rows = this.sql.prepare("SELECT id, json FROM records WHERE kind = ? ORDER BY id").all(this.kind);
    return rows.map((row) => [row["id"] as string, JSON.parse(row["json"] as string) as T]);
  }

  find(test: (record: T) => boolean): T | undefined {
    return this.all().find(test);
  }
}
