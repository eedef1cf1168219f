import { Injectable } from "@angular/core";
import { BehaviorSubject, type Observable } from "rxjs";
import { environment } from "@app/core/environment/environment";
import { AssetCacheDatabase } from "../assets/asset-cache-database";
import { type GraphMetadata, type LatinIndex, invertLatinIndex } from "./graph-metadata";

const LATIN_INDEX = "./assets/shared/latin/l2bi.json";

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
    const metadata = invertLatinIndex(await this.download(cache));
    this.metadata.next(metadata);
    return metadata;
  }

  async destroy(): Promise<void> {
    await this.cache?.closeCache();
    this.cache = undefined;
  }

  /** Asks whether the index has changed since the last run, whose copy stands in while the file can't be reached. */
  private async download(cache: AssetCacheDatabase): Promise<LatinIndex> {
    try {
      const response = await fetch(LATIN_INDEX, { cache: "no-cache" });
      // An error page would otherwise be kept.
      if (!response.ok) throw new Error(`${LATIN_INDEX} answered with status ${response.status}`);
      const index = (await response.json()) as LatinIndex;
      if (!environment.offline) cache.addToCache(LATIN_INDEX, index).catch(() => undefined);
      return index;
    } catch (error) {
      const kept = await readCache(cache);
      if (kept) return kept;
      throw error;
    }
  }
}

/** Pages without a secure origin have no response cache. */
async function readCache(cache: AssetCacheDatabase): Promise<LatinIndex | undefined> {
  return "caches" in globalThis ? cache.getFromCache<LatinIndex>(LATIN_INDEX) : undefined;
}
