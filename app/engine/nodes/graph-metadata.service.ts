import { Injectable } from "@angular/core";
import { BehaviorSubject, type Observable } from "rxjs";
import { environment } from "@app/core/environment/environment";
import { AssetCacheDatabase } from "../assets/asset-cache-database";
import type { GraphMetadata } from "./graph-metadata";

const LATIN_INDEX = "./assets/shared/latin/l2bi.json";

/** Latin name → display names and object ids. */
type LatinIndex = Record<string, string[]>;

/** Where a display name has several Latin ones, the last of the file counts. */
function invertLatinIndex(index: LatinIndex): GraphMetadata {
  const titlesToLatin = new Map<string, string>();
  for (const [latin, titles] of Object.entries(index)) for (const title of titles) titlesToLatin.set(title, latin);
  return { titlesToLatin };
}

@Injectable({ providedIn: "root" })
export class GraphMetadataService {
  private readonly metadata = new BehaviorSubject<GraphMetadata | undefined>(undefined);
  private cache?: AssetCacheDatabase;

  /** Absent until it has loaded; a failed load is tried again by the next call. */
  getGraphMetadata(): Observable<GraphMetadata | undefined> {
    if (!this.metadata.value) {
      this.fetchGraphMetadata().catch((error: unknown) => console.warn("Latin names are not available", error));
    }
    return this.metadata.asObservable();
  }

  async fetchGraphMetadata(): Promise<GraphMetadata> {
    await this.destroy();
    const cache = (this.cache = new AssetCacheDatabase());
    const metadata = invertLatinIndex((await readCache(cache)) ?? (await this.download(cache)));
    this.metadata.next(metadata);
    return metadata;
  }

  async destroy(): Promise<void> {
    await this.cache?.closeCache();
    this.cache = undefined;
  }

  private async download(cache: AssetCacheDatabase): Promise<LatinIndex> {
    const response = await fetch(LATIN_INDEX);
    // An error page would otherwise be kept for ever.
    if (!response.ok) throw new Error(`${LATIN_INDEX} answered with status ${response.status}`);
    const index = (await response.json()) as LatinIndex;
    if (!environment.offline) cache.addToCache(LATIN_INDEX, index).catch(() => undefined);
    return index;
  }
}

/** Pages without a secure origin have no response cache: they download the file on every run. */
async function readCache(cache: AssetCacheDatabase): Promise<LatinIndex | undefined> {
  return "caches" in globalThis ? cache.getFromCache<LatinIndex>(LATIN_INDEX) : undefined;
}
