/*
 * Runs `StorageService` against the test environment's real local storage, session storage and
 * IndexedDB. Both key-value stores are emptied before each test, but the database keeps its rows,
 * so tests that depend on its content must prepare it themselves. Failures are provoked with a
 * broken value, an oversized text, a throwing getter and a mocked `open`.
 */
import { TestBed } from "@angular/core/testing";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { MemoryStorage, resolveStorage } from "./memory-storage";
import { DatabaseKey, LocalStorageKey, SessionStorageKey } from "./storage-keys";
import { type OfflineAnalyticsRow, StorageService } from "./storage.service";

describe("StorageService", () => {
  let storageService: StorageService;

  beforeEach(() => {
    storageService = TestBed.inject(StorageService);
    storageService.clearStorage();
  });

  // Columns: value written, plain text read back, parsed JSON. Null has type "object", so it goes
  // through `JSON.stringify` and is stored as the text "null".
  it.each([
    [true, "true", true],
    [5, "5", 5],
    [null, "null", null],
    [{ dontShowDialog: true }, '{"dontShowDialog":true}', { dontShowDialog: true }],
  ])("stores %j so that each reader finds its form", (value, text, parsed) => {
    expect(storageService.setLocalItem(LocalStorageKey.GroupRestriction, value)).toBe(true);
    expect(storageService.getLocalItem(LocalStorageKey.GroupRestriction)).toBe(text);
    expect(storageService.getLocalJSON(LocalStorageKey.GroupRestriction)).toEqual(parsed);
  });

  it("reads missing and broken values as null", () => {
    // Written past the service, whose own setters would turn the value into valid JSON.
    localStorage.setItem(LocalStorageKey.RecentRecipes, "[{");
    expect(storageService.getLocalJSON(LocalStorageKey.RecentRecipes)).toBeNull();
    expect(storageService.getLocalJSON(LocalStorageKey.PaintPalettes)).toBeNull();
    expect(storageService.getSessionItem(SessionStorageKey.PreviewSize)).toBeNull();
  });

  it("says so when the store is full, and keeps the earlier value", () => {
    storageService.setLocalItem(LocalStorageKey.Locale, "en-US");
    // Twenty million characters exceed the quota, so `setItem` throws and the service returns
    // false.
    expect(storageService.setLocalItem(LocalStorageKey.Locale, "x".repeat(20_000_000))).toBe(false);
    expect(storageService.getLocalItem(LocalStorageKey.Locale)).toBe("en-US");
  });

  it("goes on in memory where storage is blocked", () => {
    const blocked = {
      get localStorage(): Storage {
        throw new DOMException("denied", "SecurityError");
      },
    };
    const storage = resolveStorage("localStorage", blocked);
    storage.setItem("locale", "es-ES");
    expect(storage).toBeInstanceOf(MemoryStorage);
    expect([storage.length, storage.key(0), storage.getItem("locale"), storage.getItem("other")]).toEqual([
      1,
      "locale",
      "es-ES",
      null,
    ]);
  });

  it("keeps documents in the database", async () => {
    const story = { chapters: [{ id: "chapter-1" }] };
    await storageService.setDatabaseItem(DatabaseKey.PreviewStory, story);
    expect(await storageService.getDatabaseItem(DatabaseKey.PreviewStory)).toEqual(story);
  });

  it("opens the database again after another tab deleted it or the browser refused it", async () => {
    // Deletion succeeds only after open connections close: the service's `blocking` handler closes
    // its own and forgets it, so the next call must reopen.
    await new Promise((resolve) => (indexedDB.deleteDatabase("XanduDatabase").onsuccess = resolve));
    // Only the next `open` throws. The rejected promise must not be kept, or the write after the
    // restore would fail too.
    const refusal = vi.spyOn(indexedDB, "open").mockImplementationOnce(() => {
      throw new DOMException("denied", "SecurityError");
    });
    await expect(storageService.getDatabaseItem(DatabaseKey.PreviewStory)).rejects.toThrow("denied");
    refusal.mockRestore();
    await storageService.setDatabaseItem(DatabaseKey.PreviewStory, { title: "Heart" });
    expect(await storageService.getDatabaseItem(DatabaseKey.PreviewStory)).toEqual({ title: "Heart" });
  });

  it("hands over the offline queue once, with equal messages as one row", async () => {
    const take = () =>
      new Promise<OfflineAnalyticsRow[]>((resolve) => storageService.getDatabaseOfflineAnalytics(resolve));
    // Empties the queue of rows left by earlier runs, which would distort the count.
    await take();
    // `message` is the key of the store, so the second "a=1" overwrites the first: three writes
    // leave two rows. They needn't be awaited, since IndexedDB runs overlapping transactions in
    // order when one of them writes.
    for (const message of ["a=1", "a=1", "a=2"]) {
      storageService.setDatabaseAnalyticItem({ url: "/ws/analytics", message });
    }
    const count = await new Promise((resolve) => storageService.getDatabaseOfflineAnalyticsCount(resolve));
    expect(count).toBe(2);
    // Rows come back sorted by key, not by time of writing.
    expect((await take()).map(({ message }) => message)).toEqual(["a=1", "a=2"]);
    expect(await take()).toEqual([]);
  });
});
