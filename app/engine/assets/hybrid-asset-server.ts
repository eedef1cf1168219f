import PQueue from "p-queue";
import pRetry, { AbortError } from "p-retry";
import {
  type AssetServer,
  type AssetType,
  get,
  joinPath,
  KestrovaneWebSocketServer,
  type WebSocketServerOptions,
} from "@engine";

const readers: Record<AssetType, (response: Response) => Promise<unknown>> = {
  material: (response) => response.json(),
  transform: (response) => response.json(),
  morph: (response) => response.arrayBuffer(),
  geometry: (response) => response.arrayBuffer(),
};

const RETRIES = 5;

/** Shared by all servers: the phone app's shell answers only so many requests at a time. */
const queue = new PQueue({ concurrency: 900 });

function request<Result>(run: () => Promise<Result>): Promise<Result> {
  return queue.add(() => pRetry(run, { retries: RETRIES }));
}

/** Fetches a URL. Network errors are retried; an error status is final. */
async function getResponse(url: string): Promise<Response> {
  try {
    return await get(url);
  } catch (error) {
    throw error instanceof TypeError || !(error instanceof Error) ? error : new AbortError(error);
  }
}

/** Ids come from documents that anybody may have written: none may leave the asset directory. */
function assertSafeId(id: string): void {
  const isSafe = !/[?#\\%]/.test(id) && id.split("/").every((part) => part !== "" && part !== "." && part !== "..");
  if (!isSafe) throw new Error(`Asset id "${id}" is refused: it must be made of plain names joined by "/".`);
}

/**
 * Reads assets from the directory that the phone app's shell serves, and fills that directory with what it had to
 * fetch from the asset service.
 */
export class KestrovaneHybridServer implements AssetServer {
  private readonly webSocketServer: KestrovaneWebSocketServer;
  /** local reads under way, by type and id */
  private readonly reads = new Map<string, AbortController>();

  constructor(
    private readonly baseDirectory: string,
    host: string,
    options: WebSocketServerOptions,
  ) {
    this.webSocketServer = new KestrovaneWebSocketServer(host, options);
  }

  async getAsset(type: AssetType, id: string): Promise<unknown> {
    const read = Object.hasOwn(readers, type) ? readers[type] : undefined;
    if (!read) throw new Error(`KestrovaneHybridServer: Unsupported type '${type}'`);
    assertSafeId(id);
    const key = `${type}:${id}`;
    const controller = new AbortController();
    this.reads.set(key, controller);
    const asset = (await this.readLocal(id, read, controller.signal)) ?? (await this.fetchAndStore(type, id));
    if (this.reads.get(key) === controller) this.reads.delete(key);
    return asset;
  }

  async getAssetLibrary(baseUrl: string, kind: string, libraryId: string, file: string): Promise<unknown> {
    assertSafeId(libraryId);
    const [owner, name] = libraryId.split("/");
    const url = joinPath(baseUrl, "content/states", owner, kind, name, file);
    return request(async () => (await getResponse(url)).json());
  }

  fetch(url: string): Promise<Response> {
    return request(() => getResponse(url));
  }

  destroy(): void {
    for (const controller of this.reads.values()) controller.abort();
    this.reads.clear();
    this.webSocketServer.destroy();
  }

  private readLocal(id: string, read: (response: Response) => Promise<unknown>, signal: AbortSignal) {
    const url = joinPath(this.baseDirectory, "assets", id);
    return request(async () => {
      const response = await fetch(url, { signal });
      return response.ok ? read(response) : null;
    });
  }

  private async fetchAndStore(type: AssetType, id: string): Promise<unknown> {
    const asset = await this.webSocketServer.getAsset(type, id);
    // A missing asset must not take the place of a good one.
    if (asset === null || asset === undefined) return null;
    const body = asset instanceof ArrayBuffer ? asset.slice(0) : JSON.stringify(asset);
    request(() => fetch(`/assets/${id}`, { method: "PUT", body })).catch((error: unknown) =>
      console.warn(`Asset "${id}" could not be kept for offline use`, error),
    );
    return asset;
  }
}
