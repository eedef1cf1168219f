import { type HttpInterceptorFn, HttpResponse } from "@angular/common/http";
import { from, of, switchMap } from "rxjs";
import { takeEarlyAnswer } from "./early-answers";

/** Answers a GET request with what `fetchEarly` got for its URL. One that failed early is sent again. */
export const useEarlyAnswers: HttpInterceptorFn = (request, next) => {
  const { urlWithParams: url, method } = request;
  const early = method === "GET" ? takeEarlyAnswer(url) : undefined;
  if (!early) return next(request);
  return from(early).pipe(
    switchMap((body) => (body === undefined ? next(request) : of(new HttpResponse({ body, url, status: 200 })))),
  );
};
