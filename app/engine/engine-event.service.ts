import { Injectable } from "@angular/core";
import type { EngineEvent } from "./engine-event";
import { EventHub } from "./event-hub";

/** Carries what happens in and around the 3D engine. */
@Injectable({ providedIn: "root" })
export class EngineEventService extends EventHub<EngineEvent> {}
