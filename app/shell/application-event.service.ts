import { Injectable } from "@angular/core";
import { EventHub } from "@app/engine/event-hub";
import type { ApplicationEvent } from "@app/publish/application-event";

/** Carries the application's own events to the phone app and to embedding pages. */
@Injectable({ providedIn: "root" })
export class ApplicationEventService extends EventHub<ApplicationEvent> {}
