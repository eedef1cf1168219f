import { HandleMap } from "./handle-map";
import { type Callback, type ClientConfig, WindowRPCClient } from "./window-rpc-client";

const READY_EVENT = "xandu.ready";

/** Drives the viewer in an iframe. Embedding pages load it as `/xandu-api.js`, so it imports no library. */
export class XanduAPI {
  static readonly WindowRPCClient = WindowRPCClient;
  static readonly Map = HandleMap;

  readonly _rpc: WindowRPCClient;
  _ready = false;
  private readonly _readyCallbacks: Callback[] = [];

  /** Takes the iframe's element id, alone or in a configuration. */
  constructor(config: string | Omit<ClientConfig, "onReady">) {
    const given = typeof config === "string" ? { iframeId: config } : config;
    this._rpc = new WindowRPCClient({
      ...given,
      onConnected: () => {
        this._ready = false;
        given.onConnected?.();
      },
      onReady: () => this.handleReady(),
    });
  }

  /** Calls a procedure; the callback gets its first result. */
  send<Result = unknown>(name: string, callback: Callback<Result>): this;
  send<Result = unknown>(name: string, params?: unknown, callback?: Callback<Result>): this;
  send(name: string, params?: unknown, callback?: Callback): this {
    if (typeof params === "function") return this.send(name, {}, params as Callback<unknown>);
    this._rpc.call(name, params || {}, callback?.bind(this));
    return this;
  }

  on<Payload = unknown>(event: string, callback: Callback<Payload>): this {
    return this.subscribe("apiEvents.on", event, callback, false);
  }

  once<Payload = unknown>(event: string, callback: Callback<Payload>): this {
    return this.subscribe("apiEvents.once", event, callback, true);
  }

  /** Nothing is posted from now on. */
  destroy(): void {
    this._rpc.destroy();
  }

  private subscribe(procedure: string, event: string, callback: Callback, once: boolean): this {
    if (event !== READY_EVENT) this._rpc.call(procedure, event, callback, once);
    else if (this._ready) callback(undefined as never);
    else this._readyCallbacks.push(callback);
    return this;
  }

  private handleReady(): void {
    this._ready = true;
    for (const callback of this._readyCallbacks.splice(0)) callback(undefined as never);
  }
}
