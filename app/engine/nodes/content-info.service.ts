/*
 * Looks up an object's description by name, source and language, and turns the reply's field names
 * into those of NodeDescription. Answers are kept by request URL, so a repeated question needs no
 * second request.
 */
import { HttpClient, type HttpErrorResponse } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { type Observable, catchError, map, of, tap, throwError } from "rxjs";
import { NodeInfoSource } from "@app/core/records/node-info-source";
import type { NodeDescription } from "./node-info";

interface DescriptionReply {
  latin_term: string;
  description: string;
  source: string;
  url: string;
}

/**
 * Typed by the enum, so that a new source doesn't compile until it has a plan here.
 */
const plans: Record<NodeInfoSource, string> = {
  [NodeInfoSource.Kestrovane]: "kestrovane",
  [NodeInfoSource.Wikipedia]: "wiki",
  [NodeInfoSource.NCIT]: "ncit",
};

/** Short descriptions of anatomy objects from the platform's description search. */
@Injectable({ providedIn: "root" })
export class ContentInfoService {
  private readonly http = inject(HttpClient);
  /** Responses by request URL, cached as long as the application runs. */
  private readonly answers = new Map<string, NodeDescription | undefined>();

  /** Fetches an object's description; emits undefined for an unknown name, which is cached too. */
  queryNodeInfo(
    name: string,
    source: NodeInfoSource,
    lang = "en",
    useCache = true,
  ): Observable<NodeDescription | undefined> {
    if (environment.offline) return of(undefined);
    // Encoding keeps a name such as "a & b" within its own parameter, as a%20%26%20b.
    const [label, plan, language] = [name, plans[source], lang].map(encodeURIComponent);
    const url = `/search/descriptions?name=${label}&plan=${plan}&ol=${language}`;
    // Asks `has` and not for a value, since undefined is a valid cached answer.
    if (useCache && this.answers.has(url)) return of(this.answers.get(url));
    // The order matters: a 404 becomes undefined before `tap` stores it, while other errors pass
    // by `tap` uncached, so the next call asks again. With `useCache` off the answer is still
    // stored.
    return this.http.get<DescriptionReply>(url).pipe(
      map((reply) => toDescription(name, reply)),
      catchError((error: HttpErrorResponse) => (error.status === 404 ? of(undefined) : throwError(() => error))),
      tap((answer) => this.answers.set(url, answer)),
    );
  }
}

function toDescription(label: string, { latin_term, description, source, url }: DescriptionReply): NodeDescription {
  return { label, latinLabel: latin_term, description, source, sourceLink: url };
}
