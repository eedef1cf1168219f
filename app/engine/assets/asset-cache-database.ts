/**
 * Stores binary assets and JSON values in one named browser cache and gives them back in the form
 * they came in. The content type written with an entry is what later tells the reader how to
 * decode it.
 */
const CACHE_NAME = "assetCache";
const BINARY = "application/octet-stream";
const JSON_TYPE = "application/json;charset=UTF-8";

/** Responses kept in the browser from run to run, by request address. */
export class AssetCacheDatabase {
  async addToCache(key: string, value: unknown): Promise<void> {
    const isBinary = value instanceof ArrayBuffer;
    // Encoding to bytes first makes the length below count bytes, not characters: the JSON text
    // "é" with its quotes has 3 characters but 4 bytes.
    const body = isBinary ? value : new TextEncoder().encode(JSON.stringify(value));
    const headers = { "Content-Type": isBinary ? BINARY : JSON_TYPE, "Content-Length": `${body.byteLength}` };
    const cache = await caches.open(CACHE_NAME);
    await cache.put(key, new Response(body, { headers }));
  }

  async removeFromCache(key: string): Promise<void> {
    const cache = await caches.open(CACHE_NAME);
    await cache.delete(key);
  }

  async getFromCache<Value = unknown>(key: string): Promise<Value | undefined> {
    const cache = await caches.open(CACHE_NAME);
    const response = await cache.match(key);
    const type = response?.headers.get("Content-Type");
    if (!response || !type) return undefined;
    return (type === BINARY ? response.arrayBuffer() : response.json()) as Promise<Value>;
  }

  /** Nothing to do: the Cache API has no open connections. */
  async closeCache(): Promise<void> {}
}
