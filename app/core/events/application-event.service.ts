import { Injectable } from "@angular/core";
import { EventHub } from "./event-hub";
import type { ApplicationEventPayloads } from "./application-event-payloads";

/** Carries the application's own events to the phone app and to embedding pages. */
@Injectable({ providedIn: "root" })
export class ApplicationEventService extends EventHub<ApplicationEventPayloads> {}
