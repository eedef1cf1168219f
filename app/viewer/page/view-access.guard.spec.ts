/*
 * Checks who may enter the view page, by running the guard against a stubbed login service and
 * comparing its decision for a query and a login answer. A decision is either true or a redirect,
 * which is reduced to its address for the comparison.
 */
import { TestBed } from "@angular/core/testing";
import { type GuardResult, RedirectCommand, UrlTree, convertToParamMap, provideRouter } from "@angular/router";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { provideStore } from "@ngxs/store";
import { firstValueFrom, of, throwError } from "rxjs";
import { expect, it } from "vitest";
import { ViewAccessGuard } from "./view-access.guard";

/**
 * A redirect can come as a command or as a bare UrlTree; both end up as text, so the table needn't
 * tell them apart.
 */
const describeResult = (result: GuardResult): unknown => {
  if (result instanceof RedirectCommand) return result.redirectTo.toString();
  return result instanceof UrlTree ? result.toString() : result;
};

it("lets everybody open a model by its address, and asks others to sign in first", async () => {
  const answers = { guest: of({ signed_in: false }), user: of({ signed_in: true }), failure: throwError(() => "503") };
  const cases: [query: Record<string, string>, answer: keyof typeof answers, result: unknown][] = [
    [{ id: "a/b" }, "failure", true],
    [{ be: "x" }, "guest", true],
    [{}, "user", true],
    [{}, "guest", "/login?returnUrl=%2F"],
    [{ b: "61" }, "guest", "/login?returnUrl=%2Fview%3Fb%3D61"],
    [{}, "failure", "/service-unavailable"],
  ];
  // The TestBed is reset for each row, because providers can't change once the injector exists and
  // a login kept in the store would spill into the next row.
  for (const [query, answer, result] of cases) {
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideStore([AuthState]),
        provideRouter([]),
        { provide: AuthService, useValue: { isLoggedIn: () => answers[answer] } },
      ],
    });
    const url = `/view?${new URLSearchParams(query).toString()}`;
    const route = { queryParamMap: convertToParamMap(query) } as never;
    const decision = TestBed.inject(ViewAccessGuard).canActivate(route, { url });
    expect(describeResult(await firstValueFrom(decision)), `${url} for a ${answer}`).toEqual(result);
  }
});
