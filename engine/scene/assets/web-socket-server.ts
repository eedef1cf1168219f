import {
  atos,
  fetchAssetLibrary,
  get,
  ServerDestroyedError,
  type AssetServer,
  type AssetType,
  type FetchType,
} from "./asset-server";
import { createDeferred } from "../../core/deferred";

export interface WebSocketServerOptions {
  /** Milliseconds without any message after which waiting requests fail. */
  timeout?: number;
  /** Milliseconds over which requests are gathered into one message. */
  sendInterval?: number;
  reconnectInterval?: number;
  socketProtocol?: "ws" | "wss" | (string & {});
  makeSocket?: (url: string) => WebSocket;
}

interface PendingAsset {
  type: AssetType;
  promise: Promise<unknown>;
  resolve: (asset: unknown) => void;
  reject: (error: Error) => void;
}

const KEEP_ALIVE = "\u{1F37A}";
const FLOAT_LAYOUT = 17;
const TIMED_OUT = "Asset server connection timed out";
/** Attempts for a file that fails although the socket is connected, so not because of an outage. */
const FILE_ATTEMPTS = 3;

/** What stands between the first and second part of an asset's id in its path. */
export const ASSET_KIND_SEGMENTS: Record<AssetType, string> = {
  geometry: "geometry",
  material: "materials",
  morph: "morphs",
  transform: "transforms",
};

/** Loads single assets over one socket, many requests in a message, and outlives lost connections. */
export class KestrovaneWebSocketServer implements AssetServer {
  readonly dataSize: Record<AssetType | FetchType, number> = {
    material: 0,
    morph: 0,
    geometry: 0,
    transform: 0,
    texture: 0,
    "image-light": 0,
    environment: 0,
  };
  readonly givesBuffersAway = true;

  private readonly url: string;
  private readonly timeout: number;
  private readonly sendInterval: number;
  private readonly reconnectInterval: number;
  private readonly makeSocket: (url: string) => WebSocket;
  private readonly pending = new Map<string, PendingAsset>();
  /** Paths to send with the next message. */
  private queue = new Set<string>();
  private socket: WebSocket | undefined;
  private lastActivity = Infinity;
  private destroyed = false;
  private sendTimer: ReturnType<typeof setTimeout> | undefined;
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  private timeoutTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(host: string, options: WebSocketServerOptions = {}) {
    this.url = `${options.socketProtocol ?? "wss"}://${host}/assets/ws3`;
    this.timeout = options.timeout ?? 12000;
    this.sendInterval = options.sendInterval ?? 5;
    this.reconnectInterval = options.reconnectInterval ?? 500;
    this.makeSocket = options.makeSocket ?? ((url) => new WebSocket(url));
    this.connect();
  }

  getAsset(type: AssetType, id: string): Promise<unknown> {
    const path = assetPath(type, id);
    if (this.destroyed) return Promise.reject(new ServerDestroyedError());
    const known = this.pending.get(path);
    if (known) return known.promise;
    // Starts the time-out now, also after idle time or without a connection.
    if (this.pending.size === 0) this.markActivity();
    const { promise, resolve, reject } = createDeferred<unknown>();
    this.pending.set(path, { type, promise, resolve, reject });
    this.queue.add(path);
    this.sendTimer ??= setTimeout(() => this.sendTick(), this.sendInterval);
    return promise;
  }

  getAssetLibrary(baseUrl: string, kind: string, libraryId: string, file: string): Promise<unknown> {
    return this.outlastOutage(() => fetchAssetLibrary(baseUrl, kind, libraryId, file));
  }

  fetch(url: string, type: FetchType): Promise<Response> {
    return this.outlastOutage(async () => {
      const response = await get(url);
      const { byteLength } = await response.clone().arrayBuffer();
      this.dataSize[type] += byteLength;
      return response;
    });
  }

  destroy(): void {
    this.destroyed = true;
    for (const timer of [this.sendTimer, this.reconnectTimer, this.timeoutTimer]) clearTimeout(timer);
    this.failPending(new ServerDestroyedError());
    this.closeSocket();
  }

  private closeSocket(): void {
    const { socket } = this;
    this.socket = undefined;
    if (socket && socket.readyState < WebSocket.CLOSING) socket.close();
  }

  /** Retries a file request while the network is down: a missing texture or library is not requested again. */
  private async outlastOutage<T>(read: () => Promise<T>): Promise<T> {
    if (this.destroyed) throw new ServerDestroyedError();
    const end = Date.now() + this.timeout;
    for (let attempts = 0; ;) {
      try {
        return await read();
      } catch (error) {
        if (navigator.onLine && this.socket?.readyState === WebSocket.OPEN) attempts++;
        if (this.destroyed) throw new ServerDestroyedError();
        if (!isNetworkFailure(error) || attempts === FILE_ATTEMPTS || Date.now() >= end) throw error;
        this.reconnectSoon();
        await new Promise((resolve) => setTimeout(resolve, this.reconnectInterval));
        if (this.destroyed) throw new ServerDestroyedError();
      }
    }
  }

  private reconnectSoon(): void {
    this.reconnectTimer ??= setTimeout(() => this.connect(), this.reconnectInterval);
  }

  private sendTick(): void {
    this.sendTimer = undefined;
    if (this.send()) return;
    this.checkTimeout();
    this.connect();
  }

  private send(): boolean {
    if (this.socket?.readyState !== WebSocket.OPEN) return false;
    if (this.queue.size > 0) this.socket.send(JSON.stringify({ assets: [...this.queue] }));
    this.queue.clear();
    this.markActivity();
    return true;
  }

  private connect(): void {
    clearTimeout(this.reconnectTimer);
    this.reconnectTimer = undefined;
    if (this.socket && this.socket.readyState < WebSocket.CLOSING) return;
    const socket = this.makeSocket(this.url);
    socket.binaryType = "arraybuffer";
    socket.addEventListener("open", () => this.socket === socket && this.send());
    socket.addEventListener(
      "message",
      ({ data }) => this.socket === socket && this.receive(data as string | ArrayBuffer),
    );
    socket.addEventListener("close", () => this.socket === socket && this.onClose());
    this.socket = socket;
  }

  private onClose(): void {
    this.socket = undefined;
    this.checkTimeout();
    // Unanswered requests are sent again on the next connection.
    this.queue = new Set(this.pending.keys());
    if (this.queue.size > 0) this.reconnectSoon();
  }

  private markActivity(): void {
    this.lastActivity = Date.now();
    clearTimeout(this.timeoutTimer);
    // Fails without comparing times: the system clock may have been set back meanwhile.
    this.timeoutTimer = setTimeout(() => this.onSilence(), this.timeout);
  }

  /** Closes a connection that is silent while requests are pending: it may be dead and still count as open. */
  private onSilence(): void {
    if (this.pending.size > 0) this.closeSocket();
    this.failPending(new Error(TIMED_OUT));
  }

  private checkTimeout(): void {
    if (Date.now() - this.lastActivity >= this.timeout) this.failPending(new Error(TIMED_OUT));
  }

  private failPending(error: Error): void {
    const failed = [...this.pending.values()];
    this.pending.clear();
    this.queue.clear();
    for (const { reject } of failed) reject(error);
  }

  private receive(data: string | ArrayBuffer): void {
    this.markActivity();
    if (data === KEEP_ALIVE) return;
    const reply = typeof data === "string" ? readTextReply(data) : readBinaryReply(data);
    const request = reply && this.pending.get(reply.path);
    if (!request) return;
    this.pending.delete(reply.path);
    this.dataSize[request.type] += reply.size;
    request.resolve(reply.asset);
  }
}

/** Whether an error is a network failure, which `fetch` reports as a TypeError. */
function isNetworkFailure(error: unknown): boolean {
  return error instanceof TypeError || (error instanceof Error && error.cause instanceof TypeError);
}

function assetPath(type: AssetType, id: string): string {
  const parts = id.split("/");
  if (parts.length < 2 || parts.length > 3) throw new Error(`Incorrectly formattted asset id: ${id}`);
  const [owner, name, rest] = parts;
  return [owner, ASSET_KIND_SEGMENTS[type], name, ...(rest ? [rest] : [])].join("/");
}

interface Reply {
  path: string;
  /** Undefined when the service has no such asset. */
  asset: unknown;
  size: number;
}

function readTextReply(text: string): Reply | undefined {
  try {
    const { id, asset, error } = JSON.parse(text) as { id: string; asset?: unknown; error?: unknown };
    return {
      path: id,
      asset: error === undefined ? asset : undefined,
      size: new TextEncoder().encode(text).byteLength,
    };
  } catch {
    return undefined;
  }
}

/** A buffer carries its own path, whose place depends on the buffer's layout. */
function readBinaryReply(buffer: ArrayBuffer): Reply | undefined {
  try {
    const view = new DataView(buffer);
    const offset = view.getUint32(0, true) === FLOAT_LAYOUT ? 44 : view.getUint32(12, true);
    const path = atos(buffer, offset, view.getUint32(4, true)).trim();
    return { path, asset: buffer, size: buffer.byteLength };
  } catch (error) {
    console.warn("The asset service sent data without a readable path", error);
    return undefined;
  }
}
