import { Injectable, inject } from "@angular/core";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineEventService } from "@app/engine/engine-event.service";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { type Observable, take } from "rxjs";
import { ApplicationEvent } from "@app/core/events/application-event";

const engineEvents = new Set<string>(Object.values(EngineEvent));
const applicationEvents = new Set<string>(Object.values(ApplicationEvent));

/** Finds what outside callers ask for by name. */
@Injectable({ providedIn: "root" })
export class RpcService {
  private readonly engineEvents = inject(EngineEventService);
  private readonly applicationEvents = inject(ApplicationEventService);

  /** The stream of an event of the engine or the application; nothing for any other name. */
  getEvent(name: string, once = false): Observable<unknown> | undefined {
    let event: Observable<unknown> | undefined;
    if (engineEvents.has(name)) event = this.engineEvents.getEvent(name as EngineEvent);
    else if (applicationEvents.has(name)) event = this.applicationEvents.getEvent(name as ApplicationEvent);
    return once ? event?.pipe(take(1)) : event;
  }
}
