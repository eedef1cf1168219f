/*
 * Carries API calls and their results between the viewer and its parent window. The first accepted
 * connect message fixes the client; later messages from the same window and origin are run through
 * `RpcService`. Results and the ready status come back as JSON text, which waits in a queue until
 * there is a client.
 */
import { DestroyRef, Injectable, inject } from "@angular/core";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineEventService } from "@app/engine/engine-event.service";
import { Subscription, fromEvent } from "rxjs";
import { type ClientRequest, getClientRequest, isConnectFromParent } from "./client-request";
import { RpcService } from "./rpc.service";

/** The viewer's end of the window messages. It has one client for the life of the page. */
@Injectable({ providedIn: "root" })
export class WindowClient {
  private readonly rpcService = inject(RpcService);
  private readonly engineEvents = inject(EngineEventService);

  private client?: { window: Window; origin: string };
  private readonly responseQueue: string[] = [];
  private subscriptions?: Subscription;

  readonly getClientRequest = getClientRequest;

  constructor() {
    this.listen();
    inject(DestroyRef).onDestroy(() => this.close());
  }

  listen(): void {
    // A second call would otherwise answer each message and result twice. After `close` it may
    // listen again, still with the same client.
    if (this.subscriptions) return;
    const started = this.engineEvents.getEvent(EngineEvent.Started);
    const results = this.rpcService.onResults();
    this.subscriptions = new Subscription();
    this.subscriptions.add(started.subscribe(() => this.sendResponse({ message: "status", status: "ready" })));
    // The call's id becomes the key: id 7 with the value true gives `{"results":{"7":true}}`.
    this.subscriptions.add(
      results.subscribe(({ callId, value }) => this.sendResponse({ results: { [String(callId)]: value } })),
    );
    this.subscriptions.add(fromEvent<MessageEvent>(window, "message").subscribe((event) => this.receive(event)));
  }

  close(): void {
    this.subscriptions?.unsubscribe();
    this.subscriptions = undefined;
  }

  receive(event: MessageEvent): void {
    // Until a client exists a message can only connect, so a call sent earlier is dropped, not
    // queued.
    if (!this.client) {
      if (isConnectFromParent(event)) this.connect(event.origin);
      return;
    }
    if (event.source !== this.client.window || event.origin !== this.client.origin) return;
    const request = getClientRequest(event.data);
    if (request?.call !== undefined && request.action !== "connect") this.executeCall(request);
  }

  sendResponse(message: object): void {
    const text = JSON.stringify(message);
    if (this.client) this.postClientMessage(text);
    else this.responseQueue.push(text);
  }

  postClientMessage(text: string): void {
    if (!this.client) return;
    // Pages opened from a file and sandboxed ones have no origin that a message could name.
    const { window, origin } = this.client;
    window.postMessage(text, origin === "null" || origin === "file://" ? "*" : origin);
  }

  flushResponseQueue(): void {
    // `splice(0)` empties the queue as it hands over the texts, so none is posted twice.
    for (const text of this.responseQueue.splice(0)) this.postClientMessage(text);
  }

  executeCall({ id, call, params }: ClientRequest): void {
    const callId = typeof id === "number" || typeof id === "string" ? id : undefined;
    // A call that isn't text is named by its type: 42 becomes "number".
    const name = typeof call === "string" ? call : typeof call;
    try {
      this.rpcService.callAPIProcedure(callId, name, params);
      // Reached only if the procedure didn't throw. Unknown names are logged too, as the registry
      // merely warns of them.
      this.rpcService.logAPIProcedure(name);
    } catch (error) {
      console.error("API:", `Error executing API call [callId: ${callId}, procedure: ${name}]: ${String(error)}`);
    }
  }

  private connect(origin: string): void {
    // Set first, so that "connected" is posted directly and arrives ahead of the queued messages.
    this.client = { window: window.parent, origin };
    this.sendResponse({ message: "connected" });
    this.flushResponseQueue();
  }
}
