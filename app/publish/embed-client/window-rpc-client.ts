import { HandleMap } from "./handle-map";

export type Callback<Value = never> = (value: Value) => void;

export interface ClientConfig {
  iframeId: string;
  onUnsupported?: (text: "unsupported") => void;
  /** Also called after each reload of the iframe. */
  onConnected?: () => void;
  onReady?: () => void;
}

export interface CallRequest {
  call: string;
  params: unknown;
  ok?: Callback;
  /** False keeps the callback for every result. */
  once?: boolean;
  id?: number;
}

interface ViewerMessage {
  message?: string;
  status?: string;
  results?: Record<string, unknown>;
  response?: Record<string, unknown>;
}

/** Milliseconds between two connect messages. */
const PING_INTERVAL = 100;

/** Every client on an iframe gets the answers to all, so their call ids lie far apart. */
const ID_RANGE = 1e6;
let clientCount = 0;

/** Iframes whose viewer has been ready for some client of this page. */
const knownIframes = new WeakSet<HTMLIFrameElement>();

function parse(data: unknown): ViewerMessage | null {
  try {
    return typeof data === "string" ? (JSON.parse(data) as ViewerMessage | null) : null;
  } catch {
    return null;
  }
}

/** Embedding pages catch and compare these texts, so they are thrown bare. */
function findIframe(id: string | undefined): HTMLIFrameElement {
  if (!id) throw "config expected: iframeId";
  const element = document.getElementById(id) as HTMLIFrameElement | null;
  if (!element) throw `iframe not found: '${id}'`;
  if (!element.contentWindow) throw `element is not an iframe: '${id}'`;
  return element;
}

/** Carries calls to the viewer in one iframe, and its results back. All state belongs to the instance. */
export class WindowRPCClient {
  readonly _iframe: HTMLIFrameElement;
  destroyed = false;
  _connected = false;
  _ready = false;
  /** Sees each call before it is posted. */
  _onSend?: (request: CallRequest) => void;

  private readonly _handleMap = new HandleMap(null, Date.now() + ID_RANGE * clientCount++);
  private readonly _subs = new Map<string, Callback>();
  /** Newest first. */
  private readonly _messageBuffer: CallRequest[] = [];
  private readonly _messageBufferConnected: CallRequest[] = [];
  /** The subscriptions and unanswered calls that were posted, by call id. */
  private readonly openRequests = new Map<number, CallRequest>();
  /** Those that a reload has cut off: the new viewer gets them once it is ready. */
  private lostRequests: CallRequest[] = [];
  /** The page that was last seen to connect. An iframe that is put back into the document has a new window. */
  private connectedUrl?: string;
  private connectedWindow?: Window | null;
  /** Setting `src` loads the page anew even with the same URL, unless that has a fragment. */
  private readonly srcObserver = new MutationObserver(() => this.noticeReload());
  private pingTimer?: ReturnType<typeof setInterval>;
  private probeId?: number;

  constructor(private readonly config: ClientConfig) {
    this._iframe = findIframe(config?.iframeId);
    this.srcObserver.observe(this._iframe, { attributeFilter: ["src"] });
    window.addEventListener("message", (event) => {
      if (event.source && event.source === this._iframe.contentWindow) this.receive(event.data);
    });
    // The first load event may come after "ready", so only a second "connected" proves a reload.
    this._iframe.addEventListener("load", () => this.startPinging());
    this._iframe.addEventListener("unload", () => this.stopPinging());
    this.startPinging();
  }

  /** Sends the call, or queues it until the viewer is ready; with `params.connected` only until it is connected. */
  call(name: string, params: unknown, ok?: Callback, once?: boolean): void {
    // The page that is being replaced would take the call, and the new one never hear of it.
    if (this.srcObserver.takeRecords().length) this.noticeReload();
    if (this._connected && !this.destroyed && this.hasLeftPage()) this._connected = this._ready = false;
    const request = { call: name, params, ok, once };
    const isEarly = !!(params as { connected?: unknown } | null | undefined)?.connected;
    if (this._ready || (this._connected && isEarly)) this.send(request);
    else (isEarly ? this._messageBufferConnected : this._messageBuffer).unshift(request);
  }

  set(id: number | string, value: unknown): void {
    this._subs.get(String(id))?.(value as never);
  }

  destroy(): void {
    this.destroyed = true;
    // The listener keeps this client, which would keep the viewer's whole page.
    this.connectedWindow = undefined;
  }

  private noticeReload(): void {
    if (!this._iframe.src.includes("#")) this._connected = this._ready = false;
  }

  private hasLeftPage(): boolean {
    return this._iframe.contentWindow !== this.connectedWindow || this.getPageUrl() !== this.connectedUrl;
  }

  /** Without the fragment, whose change loads no page. */
  private getPageUrl(): string {
    return this._iframe.src.split("#")[0];
  }

  private receive(data: unknown): void {
    if (data === "unsupported") {
      if (typeof this.config.onUnsupported === "function") this.config.onUnsupported(data);
      return;
    }
    const { message, status, results, response } = parse(data) ?? {};
    if (message === "connected") this.handleConnected();
    if (message === "status" && status === "ready") this.handleReady();
    for (const [id, value] of Object.entries(results ?? response ?? {})) this.set(id, value);
  }

  private handleConnected(): void {
    this._connected = true;
    this.connectedUrl = this.getPageUrl();
    if (!this.destroyed) this.connectedWindow = this._iframe.contentWindow;
    this._ready = false;
    this.lostRequests = [...this.openRequests.values()];
    this.flush(this._messageBufferConnected);
    this.config.onConnected?.();
  }

  private handleReady(): void {
    // An earlier client of the page may have been told "connected" in its place.
    if (!this._connected) this.handleConnected();
    this._ready = true;
    knownIframes.add(this._iframe);
    for (const request of this.lostRequests.splice(0)) this.post(request);
    this.stopPinging();
    this.flush(this._messageBuffer);
    this.config.onReady?.();
  }

  private flush(buffer: CallRequest[]): void {
    for (let request = buffer.pop(); request; request = buffer.pop()) this.send(request);
  }

  private send(request: CallRequest): void {
    const { call, ok, once } = request;
    // A load that is overtaken is never answered, and must not come back after a reload.
    if (call === "scene.load") {
      for (const [id, open] of this.openRequests) if (open.call === call) this.openRequests.delete(id);
    }
    if (ok) {
      const id = this._on((value) => {
        if (once !== false) this._off(id);
        ok(value);
      });
      request.id = id;
      this.openRequests.set(id, request);
    }
    this.post(request);
  }

  private post(request: CallRequest): void {
    this._onSend?.(request);
    if (!this.destroyed) this._iframe.contentWindow?.postMessage(JSON.stringify(request), "*");
  }

  private _on(callback: Callback): number {
    const id = this._handleMap.addItem();
    this._subs.set(String(id), callback);
    return id;
  }

  private _off(id: number): void {
    this._subs.delete(String(id));
    this._handleMap.removeItem(id);
    this.openRequests.delete(id);
  }

  private startPinging(): void {
    this.stopPinging();
    this.pingTimer = setInterval(() => {
      const viewer = this._iframe.contentWindow;
      if (!viewer || this.destroyed) return this.stopPinging();
      viewer.postMessage(JSON.stringify({ action: "connect" }), "*");
      if (!this._connected && knownIframes.has(this._iframe)) this.probe(viewer);
    }, PING_INTERVAL);
  }

  /** A viewer answers one connect only, but calls of every client: an answer shows that an earlier one connected it. */
  private probe(viewer: Window): void {
    this.probeId ??= this._on(() => {
      if (!this._connected) this.handleReady();
    });
    viewer.postMessage(JSON.stringify({ call: "xandu.canvasInfo", params: {}, id: this.probeId }), "*");
  }

  private stopPinging(): void {
    clearInterval(this.pingTimer);
  }
}
