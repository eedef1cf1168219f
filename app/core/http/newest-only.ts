import { EMPTY, type Observable, Subject, concat, defer, finalize, take, takeUntil, tap } from "rxjs";

/**
 * Returns a function for readings of one thing, of which only the newest counts: the older answer may come last. An older
 * reading gives nothing and ends with the newest, so that whoever waits for it finds what that one has brought.
 */
export function newestOnly(): <T>(reading: Observable<T>) => Observable<T> {
  /** Emits the end of each new reading. */
  const newer = new Subject<Observable<never>>();
  return (reading) =>
    defer(() => {
      const end = new Subject<never>();
      newer.next(end);
      let successor: Observable<never> = EMPTY;
      const isOutdated = newer.pipe(
        take(1),
        tap((next) => (successor = next)),
      );
      return concat(
        reading.pipe(takeUntil(isOutdated)),
        defer(() => successor),
      ).pipe(finalize(() => end.complete()));
    });
}
