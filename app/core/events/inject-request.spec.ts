/*
 * Checks that a request made through `injectRequest` resolves with its own outcome while others of
 * the same kind are pending. The state's handler takes its call from a subject stored under the
 * action's name, so a test decides when and how each call ends. `reportOutcome` then marks the
 * resulting action as the answer to that one request.
 */
import { Injectable } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { reportOutcome } from "@app/core/http/report-outcome";
import { Action, State, type StateContext, Store, provideStore } from "@ngxs/store";
import { type Observable, Subject, takeUntil } from "rxjs";
import { beforeEach, describe, expect, it } from "vitest";
import { type RequestOutcome, injectRequest } from "./inject-request";

class Rename {
  static readonly type = "Rename";
  constructor(readonly name: string) {}
}

class RenameSuccess {
  static readonly type = "Rename Success";
  constructor(readonly name: string) {}
}

class RenameFail {
  static readonly type = "Rename Fail";
  constructor(readonly error: unknown) {}
}

const answers: Record<string, Subject<string>> = {};
const signedOut = new Subject<void>();

@State({ name: "names", defaults: {} })
@Injectable()
class NamesState {
  @Action(Rename)
  rename(context: StateContext<object>, action: Rename): Observable<unknown> {
    return reportOutcome(
      context,
      action,
      answers[action.name].pipe(takeUntil(signedOut)),
      (name) => new RenameSuccess(name),
      (error) => new RenameFail(error),
    );
  }
}

describe("injectRequest", () => {
  let rename: (name: string) => Promise<RequestOutcome<RenameSuccess, RenameFail>>;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideStore([NamesState])] });
    const request = TestBed.runInInjectionContext(injectRequest);
    rename = (name) => {
      // Set before the dispatch, because the handler looks it up by name. A subject that has ended
      // can't emit again, so each call gets a new one.
      answers[name] = new Subject();
      return request(new Rename(name), RenameSuccess, RenameFail);
    };
  });

  function reply(name: string) {
    answers[name].next(name);
    answers[name].complete();
  }

  it("gives each request its own outcome, in whatever order the answers come", async () => {
    const [heart, liver, kidney] = [rename("heart"), rename("liver"), rename("kidney")];
    // It has the awaited type but answers no request, so the three promises must stay pending.
    TestBed.inject(Store).dispatch(new RenameSuccess("somebody else's"));
    reply("kidney");
    // The handler turns this into a `RenameFail`, so the promise resolves instead of rejecting.
    answers["liver"].error("refused");
    reply("heart");
    expect((await heart).success?.name).toBe("heart");
    expect(await liver).toMatchObject({ succeeded: false, error: "refused" });
    expect((await kidney).success?.name).toBe("kidney");
  });

  it("ends without an outcome when the request is given up", async () => {
    const heart = rename("heart");
    signedOut.next();
    // The call completes without a value, so no outcome is dispatched. `toEqual` ignores the keys
    // left undefined.
    expect(await heart).toEqual({ succeeded: false });
  });
});
