import type { Observable } from "rxjs";
import { Subject } from "rxjs";

/** Named events between parts of the application. Nothing is replayed: who subscribes late has missed it. */
export class EventHub<Name extends string = string> {
  private readonly subjects = new Map<Name, Subject<unknown>>();

  getEvent<Data = unknown>(name: Name): Observable<Data> {
    let subject = this.subjects.get(name);
    if (!subject) this.subjects.set(name, (subject = new Subject()));
    return subject.asObservable() as Observable<Data>;
  }

  fireEvent(name: Name, data?: unknown): void {
    this.subjects.get(name)?.next(data);
  }
}
