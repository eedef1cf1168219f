import { Injectable } from "@angular/core";
import type { EngineEventPayloads } from "./engine-event-payloads";
import { EventHub } from "@app/core/events/event-hub";

/** Carries what happens in and around the 3D engine. */
@Injectable({ providedIn: "root" })
export class EngineEventService extends EventHub<EngineEventPayloads> {}
