/*
 * Posts failures to the web service and remembers, for as long as the page lives, which ones were
 * reported.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { type Observable, of } from "rxjs";

export interface ErrorLogEntry {
  category: string;
  message: string;
  log: string;
}

/** Tells the web service of failures that users met. */
@Injectable({ providedIn: "root" })
export class ErrorLoggingService {
  private readonly http = inject(HttpClient);
  private readonly sent = new Set<string>();

  logError({ category, message, log }: ErrorLogEntry, skipRepeated = false): Observable<unknown> {
    const key = category + message;
    // Calls without skipRepeated fill the set too. A differing log alone doesn't make an entry
    // new.
    if (skipRepeated && this.sent.has(key)) return of(undefined);
    this.sent.add(key);
    return this.http.post("/ws/xandu-error", { category, message, log });
  }
}
