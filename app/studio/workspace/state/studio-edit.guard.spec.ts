/*
 * Runs the edit guard against a stubbed login service whose profile request fails a given number
 * of times. One failure is still made good, while two lead to the error page.
 */
import { TestBed } from "@angular/core/testing";
import { RedirectCommand, provideRouter } from "@angular/router";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { provideStore } from "@ngxs/store";
import { EMPTY, defer, firstValueFrom, of, switchMap, throwError, timer } from "rxjs";
import { expect, it } from "vitest";
import { StudioEditGuard } from "./studio-edit.guard";

it.each([
  [0, true],
  [1, true],
  [2, "/service-unavailable"],
])("waits for the profile, of which %i requests fail", async (failures, result) => {
  // `defer` runs its function for each subscription, so every request counts down once.
  let left = failures;
  const answer = defer(() => (left-- > 0 ? throwError(() => "503") : of({ organizations: [] })));
  const service = {
    isLoggedIn: () => of({ signed_in: true, session_type: "user" }),
    // The timer makes the answer arrive later, so the guard really has to wait.
    getUserProfile: () => timer(0).pipe(switchMap(() => answer)),
    getUserRoles: () => EMPTY,
    getUserApps: () => EMPTY,
  };
  TestBed.configureTestingModule({
    providers: [provideStore([AuthState]), provideRouter([]), { provide: AuthService, useValue: service }],
  });
  const decision = await firstValueFrom(TestBed.inject(StudioEditGuard).canActivate());
  // A redirect is compared by its URL, a plain decision as it is.
  expect(decision instanceof RedirectCommand ? decision.redirectTo.toString() : decision).toBe(result);
});
