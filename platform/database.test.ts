/*
 * Holds the database to its line between a file that is merely unfinished or unusable and one that
 * is broken. `assert.fail` is passed as the log, so moving a file aside would fail the test at
 * once.
 */
import assert from "node:assert/strict";
import { mkdirSync, mkdtempSync, readdirSync, rmSync } from "node:fs";
import { DatabaseSync } from "node:sqlite";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { test } from "node:test";
import { Database } from "./database.ts";

test("a database that was cut short or can't be used now is not taken for a broken one", () => {
  const folder = mkdtempSync(join(tmpdir(), "database-"));
  const file = join(folder, "platform.db");
  const half = new DatabaseSync(file);
  // Version 1 without any table passes the version check, so only creating what is missing makes
  // this file work.
  half.exec("PRAGMA journal_mode = WAL; PRAGMA user_version = 1");
  half.close();
  for (const isNew of [true, false]) {
    const db = new Database(file, assert.fail);
    assert.equal(db.isNew, isNew);
    db.table("kind").set(1, {});
    db.close();
  }
  assert.deepEqual(readdirSync(folder), ["platform.db", "platform.db-journal"]);

  const unusable = join(folder, "folder.db");
  mkdirSync(unusable);
  for (let start = 0; start < 2; start++)
    assert.throws(() => new Database(unusable, assert.fail), /folder\.db can't be used now, and was left as it is/);
  assert.ok(readdirSync(folder).includes("folder.db"));
  rmSync(folder, { recursive: true });
});
