import PQueue from "p-queue";
import pRetry, { AbortError } from "p-retry";
import {
  type AssetServer,
  type AssetType,
  get,
  joinPath,
  KestrovaneWebSocketServer,
  ServerDestroyedError,
  type WebSocketServerOptions,
} from "@engine/assets";

const readers: Record<AssetType, (response: Response) => Promise<unknown>> = {
  material: (response) => response.json(),
  transform: (response) => response.json(),
  morph: (response) => response.arrayBuffer(),
  geometry: (response) => response.arrayBuffer(),
};

const RETRIES = 5;

/** Shared by all servers: the phone app's shell answers only so many requests at a time. */
const queue = new PQueue({ concurrency: 900 });

function request<Result>(run: () => Promise<Result>, signal?: AbortSignal): Promise<Result> {
  return queue.add(() => pRetry(run, { retries: RETRIES, signal }), { signal });
}

/** Fetches a URL. Network errors are retried; an error status is final. */
async function getResponse(url: string, signal: AbortSignal): Promise<Response> {
  try {
    return await get(url, { signal });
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
  /** Ends every read, also those that wait for their turn or for another attempt. */
  private readonly end = new AbortController();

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
    return (await this.readLocal(id, read)) ?? this.fetchAndStore(type, id);
  }

  async getAssetLibrary(baseUrl: string, kind: string, libraryId: string, file: string): Promise<unknown> {
    assertSafeId(libraryId);
    const [owner, name] = libraryId.split("/");
    const url = joinPath(baseUrl, "content/states", owner, kind, name, file);
    const { signal } = this.end;
    return request(async () => (await getResponse(url, signal)).json(), signal);
  }

  fetch(url: string): Promise<Response> {
    const { signal } = this.end;
    return request(() => getResponse(url, signal), signal);
  }

  destroy(): void {
    this.end.abort(new ServerDestroyedError());
    this.webSocketServer.destroy();
  }

  private readLocal(id: string, read: (response: Response) => Promise<unknown>) {
    const url = joinPath(this.baseDirectory, "assets", id);
    const { signal } = this.end;
    return request(async () => {
      const response = await fetch(url, { signal });
      return response.ok ? read(response) : null;
    }, signal);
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
