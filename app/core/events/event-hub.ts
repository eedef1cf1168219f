import type { Observable } from "rxjs";
import { Subject } from "rxjs";

/** The arguments of `fireEvent` after the name: the payload may be left out where it can be undefined. */
export type EventData<Payload> = undefined extends Payload ? [data?: Payload] : [data: Payload];

/** Named events, typed by a map from name to payload. Nothing is replayed to late subscribers. */
export class EventHub<Payloads> {
  private readonly subjects = new Map<keyof Payloads, Subject<unknown>>();

  getEvent<Name extends keyof Payloads>(name: Name): Observable<Payloads[Name]> {
    let subject = this.subjects.get(name);
    if (!subject) this.subjects.set(name, (subject = new Subject()));
    return subject.asObservable() as Observable<Payloads[Name]>;
  }

  hasSubscribers(name: keyof Payloads): boolean {
    return this.subjects.get(name)?.observed ?? false;
  }

  fireEvent<Name extends keyof Payloads>(name: Name, ...data: EventData<Payloads[Name]>): void;
  fireEvent(name: keyof Payloads, data?: unknown): void {
    this.subjects.get(name)?.next(data);
  }
}
