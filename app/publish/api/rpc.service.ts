import { Injectable, inject } from "@angular/core";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineEventService } from "@app/engine/engine-event.service";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { type Observable, Subject, merge, take } from "rxjs";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ENGINE_API_VERSION, ENGINE_VERSION } from "./api-version";

export type CallId = number | string | undefined;

export interface ApiResult {
  callId: CallId;
  value: unknown;
  procedureName: string;
}

/** What a procedure answers through: any number of times, at any later time. */
export class ApiCallContext {
  constructor(
    readonly subject: Pick<Subject<ApiResult>, "next">,
    readonly callId: CallId,
    readonly procedureName: string,
  ) {}

  setResult(value: unknown): void {
    this.subject.next({ callId: this.callId, value, procedureName: this.procedureName });
  }
}

export type ProcedureBody = (context: ApiCallContext, params: unknown) => void;

export interface ApiEventDefinition {
  /** Names of engine or application events. */
  events: readonly string[];
  /** Null keeps an occurrence from being sent. */
  map?: (payload: unknown) => unknown;
  init?: () => void;
}

export interface ApiLogEntry {
  engine_version: string;
  api_version: string;
  identifier: string;
  category: string;
}

const LOG_LIMIT = 10000;

const engineEvents = new Set<string>(Object.values(EngineEvent));
const applicationEvents = new Set<string>(Object.values(ApplicationEvent));

/** The registry of the procedures and events that outside callers ask for by name. */
@Injectable({ providedIn: "root" })
export class RpcService {
  private readonly engineEvents = inject(EngineEventService);
  private readonly applicationEvents = inject(ApplicationEventService);

  private readonly procedures = new Map<string, { body: ProcedureBody; hidden: boolean }>();
  private readonly events = new Map<string, string | ApiEventDefinition>();
  private readonly results = new Subject<ApiResult>();
  private log: ApiLogEntry[] = [];

  constructor() {
    const hidden = { hidden: true };
    this.defineAPIProcedure("apiEvents.on", (call, name) => this.enableEvent(call, String(name), false), hidden);
    this.defineAPIProcedure("apiEvents.once", (call, name) => this.enableEvent(call, String(name), true), hidden);
  }

  defineAPIProcedure(name: string, body: ProcedureBody, options: { hidden?: boolean } = {}): void {
    if (this.procedures.has(name)) console.warn("API:", `Redefining procedure: ${name}`);
    this.procedures.set(name, { body, hidden: options.hidden === true });
  }

  /** Without a definition the API event is the source event of the same name. */
  defineAPIEvent(name: string, definition: string | ApiEventDefinition = name): void {
    if (this.events.has(name)) console.warn("API:", `Redefining event: ${name}`);
    this.events.set(name, definition);
  }

  /** The results go to `onResults`, unless the caller names a receiver of its own. */
  callAPIProcedure(
    callId: CallId,
    name: string,
    params?: unknown,
    receiver: ApiCallContext["subject"] = this.results,
  ): void {
    const procedure = this.procedures.get(name);
    if (procedure) procedure.body(new ApiCallContext(receiver, callId, name), params ?? {});
    else console.warn("API:", `Target procedure not found: ${name}`);
  }

  hasAPIProcedure(name: string): boolean {
    return this.procedures.has(name);
  }

  onResults(): Observable<ApiResult> {
    return this.results.asObservable();
  }

  getAPIProcedureNames(): string[] {
    return [...this.procedures].filter(([, { hidden }]) => !hidden).map(([name]) => name);
  }

  getAPIEventNames(): string[] {
    return [...new Set(["xandu.ready", ...this.events.keys()])];
  }

  /** The stream of an event of the engine or the application; nothing for any other name. */
  getEvent(name: string, once = false): Observable<unknown> | undefined {
    let event: Observable<unknown> | undefined;
    if (engineEvents.has(name)) event = this.engineEvents.getEvent(name as EngineEvent);
    else if (applicationEvents.has(name)) event = this.applicationEvents.getEvent(name as ApplicationEvent);
    return once ? event?.pipe(take(1)) : event;
  }

  /** Subscribes a call to an API event for the life of the page. Until then the event has no listener and no cost. */
  enableEvent(context: ApiCallContext, name: string, once: boolean): void {
    const definition = this.events.get(name);
    if (definition === undefined) {
      console.warn("API:", `Event: ${name} not defined.`);
    } else if (typeof definition === "string") {
      this.getSource(definition, once, name)?.subscribe((payload) => context.setResult(payload));
    } else {
      definition.init?.();
      const sources = definition.events.flatMap((source) => this.getSource(source, once, source) ?? []);
      merge(...sources).subscribe((payload) => {
        const mapped = definition.map ? definition.map(payload) : payload;
        if (mapped !== null) context.setResult(mapped || {});
      });
    }
  }

  logAPIProcedure(identifier: string): void {
    if (this.log.length > LOG_LIMIT) this.log.shift();
    const [category] = identifier.split(".", 1);
    this.log.push({ engine_version: ENGINE_VERSION, api_version: ENGINE_API_VERSION, identifier, category });
  }

  getAPILog(): readonly ApiLogEntry[] {
    return this.log;
  }

  resetAPILog(): void {
    this.log = [];
  }

  private getSource(source: string, once: boolean, nameInWarning: string): Observable<unknown> | undefined {
    const event = this.getEvent(source, once);
    if (!event) console.warn("API:", `Error defining event: ${nameInWarning}`);
    return event;
  }
}
