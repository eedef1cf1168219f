import { Injectable } from "@angular/core";

export type EventProperties = Record<string, unknown>;

/** An outside analytics service that takes usage events. */
export interface AnalyticsReceiver {
  track(event: string, properties: EventProperties): void;
}

/** Hands usage events to the outside services that the build names; silent when it names none. */
@Injectable({ providedIn: "root" })
export class VendorAnalyticsService {
  private readonly receivers: AnalyticsReceiver[] = [];

  addReceiver(receiver: AnalyticsReceiver): void {
    this.receivers.push(receiver);
  }

  track(event: string, properties: EventProperties = {}): void {
    this.receivers.forEach((receiver) => receiver.track(event, properties));
  }
}
