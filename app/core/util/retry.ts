import { type MonoTypeOperatorFunction, catchError, ignoreElements, retry, timer } from "rxjs";

const ATTEMPTS = 3;
const PAUSE = 1000;

/** Tries a request three times, a second apart; after the last failure the stream ends without a value. */
export function retryOrEnd<T>(): MonoTypeOperatorFunction<T> {
  return (request) =>
    request.pipe(
      retry({ count: ATTEMPTS - 1, delay: PAUSE }),
      catchError(() => timer(PAUSE).pipe(ignoreElements())),
    );
}
