import { Injectable } from "@angular/core";
import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { MemoryStorage, resolveStorage } from "./memory-storage";
import { DatabaseKey, type LocalStorageKey, type SessionStorageKey } from "./storage-keys";

/** An analytics request kept until the device is online again. */
export interface OfflineAnalyticsRow {
  url: string;
  message: string;
}

interface XanduDatabase extends DBSchema {
  keyValue: { key: string; value: unknown; indexes: { value: string } };
  analytics: { key: string; value: OfflineAnalyticsRow };
}

const DATABASE_VERSION = 2;

/** Rejects where the browser blocks databases: some throw at once instead of reporting a failed request. */
async function openDatabase(handleClose: () => void): Promise<IDBPDatabase<XanduDatabase>> {
  return openDB<XanduDatabase>("XanduDatabase", DATABASE_VERSION, {
    upgrade(database) {
      if (!database.objectStoreNames.contains("keyValue")) {
        database.createObjectStore("keyValue").createIndex("value", "value");
      }
      if (!database.objectStoreNames.contains("analytics")) {
        database.createObjectStore("analytics", { keyPath: "message" });
      }
    },
    // Another tab upgrades or deletes the database: an open connection would block it.
    blocking: (_current, _blocked, event) => {
      (event.target as IDBDatabase).close();
      handleClose();
    },
    // The user cleared the site's data, or the browser dropped the connection of a sleeping tab.
    terminated: handleClose,
  });
}

function parseStored<T>(text: string | null): T | null {
  if (!text) {
    return null;
  }
  try {
    return JSON.parse(text) as T;
  } catch {
    // Invalid JSON counts as an absent value.
    return null;
  }
}

/**
 * Access to local storage, session storage and the local database. Records are stored as JSON and read with `getLocalJSON`;
 * other values as plain text, so a flag written as true reads as "true" with `getLocalItem`.
 */
@Injectable({ providedIn: "root" })
export class StorageService {
  private readonly local = resolveStorage("localStorage");
  private readonly session = resolveStorage("sessionStorage");
  private connection?: Promise<IDBPDatabase<XanduDatabase>>;

  constructor() {
    // Callers get the error when they use the database; this only avoids an unhandled rejection.
    this.connect().catch(() => undefined);
  }

  getLocalItem(key: LocalStorageKey): string | null {
    return this.local.getItem(String(key));
  }

  getLocalJSON<T = unknown>(key: LocalStorageKey): T | null {
    return parseStored<T>(this.getLocalItem(key));
  }

  /** False when the browser doesn't keep the value: its store is full or refuses, or is switched off. */
  setLocalItem(key: LocalStorageKey, value: unknown): boolean {
    return this.write(this.local, key, typeof value === "object" ? JSON.stringify(value) : String(value));
  }

  removeLocalItem(key: LocalStorageKey): void {
    this.local.removeItem(String(key));
  }

  getSessionItem<T = unknown>(key: SessionStorageKey): T | null {
    return parseStored<T>(this.session.getItem(String(key)));
  }

  setSessionItem(key: SessionStorageKey, value: unknown): boolean {
    return this.write(this.session, key, JSON.stringify(value));
  }

  removeSessionItem(key: SessionStorageKey): void {
    this.session.removeItem(String(key));
  }

  async setDatabaseItem(key: DatabaseKey, value: unknown): Promise<void> {
    await (await this.connect()).put("keyValue", value, key);
  }

  async getDatabaseItem<T = unknown>(key: DatabaseKey): Promise<T | undefined> {
    return (await (await this.connect()).get("keyValue", key)) as T | undefined;
  }

  async removeDatabaseItem(key: DatabaseKey): Promise<void> {
    await (await this.connect()).delete("keyValue", key);
  }

  /** Removes what the studio has last previewed. It is for its author alone. */
  forgetPreview(): void {
    for (const key of [DatabaseKey.PreviewStory, DatabaseKey.PreviewBookmark])
      this.removeDatabaseItem(key).catch(() => undefined);
  }

  setDatabaseAnalyticItem(row: OfflineAnalyticsRow): void {
    this.inBackground(async (database) => void (await database.put("analytics", row)));
  }

  /** Takes the whole queue: the rows handed to the callback are no longer stored. */
  getDatabaseOfflineAnalytics(callback: (rows: OfflineAnalyticsRow[]) => void): void {
    this.inBackground(async (database) => {
      // One transaction, so that a row queued meanwhile is neither read nor removed.
      const transaction = database.transaction("analytics", "readwrite");
      const [rows] = await Promise.all([transaction.store.getAll(), transaction.store.clear(), transaction.done]);
      callback(rows);
    });
  }

  getDatabaseOfflineAnalyticsCount(callback: (count: number) => void): void {
    this.inBackground(async (database) => callback(await database.count("analytics")));
  }

  clearLocalStorage(): void {
    this.local.clear();
  }

  clearSessionStorage(): void {
    this.session.clear();
  }

  clearStorage(): void {
    this.clearLocalStorage();
    this.clearSessionStorage();
  }

  /** Opens the database on first use, and again after its connection was lost or could not be opened. */
  private connect(): Promise<IDBPDatabase<XanduDatabase>> {
    const forget = () => (this.connection = undefined);
    return (this.connection ??= openDatabase(forget).catch((error: unknown) => {
      forget();
      throw error;
    }));
  }

  private write(storage: Storage, key: string, text: string): boolean {
    try {
      storage.setItem(String(key), text);
      return !(storage instanceof MemoryStorage);
    } catch {
      return false;
    }
  }

  private inBackground(task: (database: IDBPDatabase<XanduDatabase>) => Promise<void>): void {
    this.connect()
      .then(task)
      .catch((error: unknown) => console.warn("Offline analytics could not be stored or read.", error));
  }
}
