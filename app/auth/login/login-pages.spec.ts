/*
 * Runs the sign-in, sign-up and verification pages inside their frame, with the application's
 * states and login routes, while the tests answer HTTP requests by hand. A page test opens an
 * address, answers the sign-out that the frame begins with, and then drives the page through form
 * events or dispatched actions. Helpers share the variables for the store, the HTTP controller and
 * the harness, so those that read the page work only after a harness has been created. The last
 * group calls the routing service and the address functions directly, without a page.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { Router, provideRouter } from "@angular/router";
import { RouterTestingHarness } from "@angular/router/testing";
import { MessageService } from "@app/core/events/message.service";
import { rootStates } from "@app/shell/start/root-states";
import { Actions, Store, ofActionCompleted, provideStore } from "@ngxs/store";
import { Subject, firstValueFrom, of, throwError } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { AuthRoutingService } from "../auth-routing.service";
import {
  CheckProfile,
  CheckProfileSuccess,
  CheckSession,
  LoginSuccess,
  Logout,
  VerifyProfileSuccess,
} from "../auth.actions";
import type { ProfileCheck, RecaptchaVerdict } from "@app/core/records/auth.records";
import { AuthService } from "../auth.service";
import { loginRoutes } from "../login.routes";
import { RecaptchaMissingError } from "../recaptcha-client";
import { toInsideAddress, toOutsideAddress } from "../return-address";

/**
 * The first two are renewed before each test, the harness only when a test opens an address.
 */
let http: HttpTestingController;
let store: Store;
let harness: RouterTestingHarness;

/**
 * Sees only what is rendered inside the harness. Messages shown elsewhere have to be looked for in
 * `document.body`.
 */
const text = () => harness.fixture.nativeElement.textContent as string;
const find = <T extends HTMLElement>(selector: string) =>
  harness.fixture.nativeElement.querySelector(selector) as T | null;
/**
 * Waits until Angular is stable, lets promise callbacks that are already queued run before the
 * timeout, and then renders what they have changed.
 */
const settle = async () => {
  await harness.fixture.whenStable();
  await new Promise((resolve) => setTimeout(resolve));
  harness.fixture.detectChanges();
};

/** The body that was sent to a URL; the request ends unanswered. */
function bodyOf(url: string): unknown {
  // Fails unless exactly one request is open, so callers also learn that a double click wasn't
  // sent twice.
  const sent = http.expectOne(url);
  // The failure releases the page's guard against double submits, so that a test can submit again.
  sent.error(new ProgressEvent("error"));
  return sent.request.body;
}

/**
 * The form control learns of a value only through the input event. Setting the property alone
 * would leave the control as it was.
 */
function write(selector: string, value: string) {
  const field = find<HTMLInputElement>(selector)!;
  field.value = value;
  field.dispatchEvent(new Event("input"));
}

beforeEach(() => {
  // A remembered address would prefill the form and tick "Remember me" in the next test.
  localStorage.clear();
  // The catch-all route gives redirects to pages outside the sign-in somewhere to arrive. Without
  // it, such a navigation would be rejected.
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootStates, { developmentMode: false }),
      provideHttpClient(),
      provideHttpClientTesting(),
      provideRouter([
        { path: "login", children: loginRoutes },
        { path: "**", children: [] },
      ]),
    ],
  });
  store = TestBed.inject(Store);
  http = TestBed.inject(HttpTestingController);
});
afterEach(() => {
  // Nothing may still be under way when the store ends.
  for (let open = http.match(() => true); open.length; open = http.match(() => true)) {
    // Failing one request can set off another, so the loop around this asks again until none is
    // left. Cancelled requests are skipped because answering them throws.
    for (const request of open) if (!request.cancelled) request.error(new ProgressEvent("error"));
  }
  localStorage.clear();
});

/**
 * Returns once the frame has signed out and registered its listeners. An action dispatched before
 * that would go unnoticed by them.
 */
async function open(address: string) {
  harness = await RouterTestingHarness.create(address);
  // Subscribed before the answer is sent, since the action may complete during `flush` and would
  // then be missed.
  const signedOut = firstValueFrom(TestBed.inject(Actions).pipe(ofActionCompleted(Logout)));
  http.expectOne("/ws/user/sign/out").flush({});
  await signedOut;
  await settle();
}

/**
 * An account with a password and without a team. Tests override single fields, and the cast allows
 * the remaining ones to be left out.
 */
const ann: ProfileCheck = {
  isUser: true,
  email: "ann@example.org",
  isThirdParty: false,
  isTeamMember: false,
} as ProfileCheck;

describe("the sign-in page", () => {
  // The spy is in place before the page opens, so that the first check uses it already.
  async function openPasswordStep(check: () => ReturnType<AuthService["verifyIsHuman"]>) {
    vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman").mockImplementation(check);
    // The address is encoded twice, as it is a query within a query. The router's first decoding
    // leaves "ann+home%40example.org", and parsing `returnUrl` does the rest. The profile check
    // below then replaces the address with Ann's.
    await open("/login?returnUrl=/view?email%3Dann%2Bhome%2540example.org");
    store.dispatch(new CheckProfileSuccess(ann));
    await settle();
    write("input[type=password]", "secret-word");
  }

  it("defers a submit until the reCAPTCHA check has ended", async () => {
    // Emits nothing until the test says so, which keeps the check running during the submit.
    const verdict = new Subject<RecaptchaVerdict>();
    await openPasswordStep(() => verdict);
    submit();
    http.expectNone("/ws/user/sign/in");
    // Ends the check, and with it the wait. The test submits only once, so the request that
    // follows can only be the deferred one.
    verdict.next({ isHuman: true, verification: { score: 0.9 } });
    expect(bodyOf("/ws/user/sign/in")).toMatchObject({ password: "secret-word", site_verify_response: { score: 0.9 } });
  });

  it("says why an invitation does nothing for a member of another team", async () => {
    await open("/login?group_invite=key");
    const told: boolean[] = [];
    // The account without a team comes first, which shows that the text isn't there from the start
    // and appears with the membership.
    for (const isTeamMember of [false, true]) {
      store.dispatch(new CheckProfileSuccess({ ...ann, isTeamMember }));
      await settle();
      told.push(text().includes("Leave it before you join another one"));
    }
    expect(told).toEqual([false, true]);
  });

  it("signs an account in without the team that refuses it", async () => {
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    // Answers synchronously, so that a verdict is there again as soon as the page repeats the
    // sign-in by itself.
    vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman").mockReturnValue(of({ isHuman: true }));
    await open("/login?group_invite=key");
    store.dispatch(new CheckProfileSuccess(ann));
    await settle();
    write("input[type=password]", "secret-word");
    submit();
    const first = http.expectOne("/ws/user/sign/in");
    expect(first.request.body).toMatchObject({ group_invite_key: "key" });
    // The retry depends on this error being recognized as a team's refusal. Other failures only
    // show their message.
    const error = { error_id: "OPPH01.00130", message: "This team is full." };
    first.flush({ error }, { status: 409, statusText: "Conflict" });
    await settle();
    // Nothing has been submitted a second time by the test, so finding a request here proves the
    // automatic retry.
    expect(bodyOf("/ws/user/sign/in")).not.toMatchObject({ group_invite_key: "key" });
    expect(show).toHaveBeenCalledWith("This team is full.");
  });

  it("drops a waiting submit when the user goes back to the e-mail step", async () => {
    // A check without an end: the submit can only wait, and going back has to drop it.
    await openPasswordStep(() => new Subject<RecaptchaVerdict>());
    submit();
    find("button[aria-label^=Back]")!.click();
    await settle();
    // The same account again, so that a wait left over from before would show on the button.
    store.dispatch(new CheckProfileSuccess(ann));
    await settle();
    expect(find("button[type=submit]")?.textContent).toContain("Sign In");
  });

  it("fetches Google's script for its button, and signs in with the credential that comes back", async () => {
    // Takes the place of Google's library and records how the page calls it.
    const id = { initialize: vi.fn(), renderButton: vi.fn() };
    vi.spyOn(TestBed.inject(AuthService), "isValidGoogleDomain").mockReturnValue(true);
    await open("/login?code=HEART42");
    // Intercepts the script element, so that nothing is fetched. The global has to exist before
    // the load event, as it does when the real script has run.
    const append = vi.spyOn(document.head, "append").mockImplementation((script) => {
      vi.stubGlobal("google", { accounts: { id } });
      (script as HTMLScriptElement).dispatchEvent(new Event("load"));
    });
    // Registered as a callback so that it runs even if an expectation below fails. Otherwise the
    // replaced `append` would stay in place for later tests.
    onTestFinished(() => {
      append.mockRestore();
      vi.unstubAllGlobals();
    });
    store.dispatch(new CheckProfileSuccess({ ...ann, isThirdParty: true, thirdPartyProvider: "Google" }));
    await vi.waitFor(() => expect(id.renderButton).toHaveBeenCalledOnce());
    // Calls back the way Google does after the user has chosen an account. The code from the
    // page's query has to be in the request, too.
    id.initialize.mock.lastCall![0].callback({ credential: "c" });
    expect(bodyOf("/ws/user/sign/in/google")).toMatchObject({
      id_token: "c",
      group_code: "HEART42",
    });
  });

  it("says why reCAPTCHA is unavailable, and sends nothing", async () => {
    // The check fails instead of giving a verdict. The required control stays empty, and the
    // submit below has nothing to send.
    await openPasswordStep(() => throwError(() => new RecaptchaMissingError("There is no check.")));
    await settle();
    await vi.waitFor(() => expect(text()).toContain("There is no check."));
    submit();
    http.expectNone("/ws/user/sign/in");
  });

  it("shows the links of the service's messages, also those that write a mail", async () => {
    await openPasswordStep(() => of({ isHuman: true }));
    submit();
    // The message contains Markdown, which the page has to turn into a link without losing the
    // `mailto:` address.
    const error = { error_id: "X", message: "Write [us](mailto:help@example.org)" };
    http.expectOne("/ws/user/sign/in").flush({ error }, { status: 401, statusText: "Unauthorized" });
    await settle();
    await vi.waitFor(() => expect(find<HTMLAnchorElement>("[role=alert] a")?.href).toBe("mailto:help@example.org"));
  });

  it("remembers the address that signs in, not the one before it", async () => {
    // Bob's address ticks "Remember me" from the start. Nobody clicks the box afterwards, so only
    // the submit itself can store Ann's address.
    localStorage.setItem("rememberMeEmail", "bob@example.org");
    vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman").mockReturnValue(of({ isHuman: true }));
    await open("/login");
    write("input[type=email]", ann.email);
    store.dispatch(new CheckProfileSuccess(ann));
    await settle();
    write("input[type=password]", "secret-word");
    submit();
    expect(bodyOf("/ws/user/sign/in")).toMatchObject({ email_remember_me: true });
    expect(localStorage.getItem("rememberMeEmail")).toBe(ann.email);
  });

  it("prefills the e-mail address from the return URL", async () => {
    // The blank, written as %20, stands where the address had a plus sign. `getEmail` puts the
    // plus back.
    await open("/login?returnUrl=%2Fview%3Femail%3Dann%20home%40example.org");
    expect(find<HTMLInputElement>("input[type=email]")?.value).toBe("ann+home@example.org");
  });
});

/**
 * Goes straight to the form, so that a disabled button wouldn't stop it. Tests further up may use
 * it as well, because they run only after the whole module has been evaluated.
 */
const submit = () => find("form")!.dispatchEvent(new Event("submit"));

/**
 * The keys are the names of the form controls, by which the fields are found.
 */
function fillSignUp() {
  const fields = { firstName: "Ann", lastName: "Lee", email: "ann@school.example", password: "secret-word" };
  for (const [name, value] of Object.entries(fields)) write(`[formControlName=${name}]`, value);
}

describe("the sign-up page", () => {
  it("makes one account of a double click, and tries again after a failure", async () => {
    vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman").mockReturnValue(of({ isHuman: true }));
    await open("/login/create");
    fillSignUp();
    // The second submit of each round must not send anything. `bodyOf` then fails the request,
    // which has to open the way for the next round.
    for (let attempt = 0; attempt < 2; attempt++) {
      submit();
      submit();
      expect(bodyOf("/ws/user/sign/up")).toMatchObject({ first_name: "Ann" });
      await settle();
    }
  });

  it("makes an account without the team that refuses it", async () => {
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman").mockReturnValue(of({ isHuman: true }));
    await open("/login/create?code=HEART42");
    fillSignUp();
    submit();
    const first = http.expectOne("/ws/user/sign/up");
    expect(first.request.body).toMatchObject({ group_code: "HEART42" });
    // What is typed meanwhile wasn't submitted.
    write("[formControlName=email]", "ann@sch");
    const error = { error_id: "OPPH01.00130", message: "This team is full." };
    first.flush({ error }, { status: 409, statusText: "Conflict" });
    await settle();
    const second = bodyOf("/ws/user/sign/up");
    // The address is the one from the first submit, not the unfinished "ann@sch" that the field
    // holds by now.
    expect(second).toMatchObject({ email: "ann@school.example" });
    expect(second).not.toMatchObject({ group_code: "HEART42" });
    expect(show).toHaveBeenCalledWith("This team is full.");
  });

  // The first check takes the user for a robot and the second behaves as the caller wants. The
  // second call has to come from the page, since the test submits only once.
  async function failFirstCheck(nextCheck: ReturnType<AuthService["verifyIsHuman"]>) {
    const check = vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman");
    check.mockReturnValueOnce(of({ isHuman: false })).mockReturnValue(nextCheck);
    await open("/login/create");
    fillSignUp();
    submit();
    await vi.waitFor(() => expect(check).toHaveBeenCalledTimes(2));
    await settle();
    expect(text()).toContain("reCAPTCHA error.");
  }

  it("shows that a submit waits for the second reCAPTCHA check, and sends it with the verdict", async () => {
    const verdict = new Subject<RecaptchaVerdict>();
    await failFirstCheck(verdict);
    submit();
    await settle();
    // The spinner in the button is what tells users that their submit is waiting and wasn't
    // ignored.
    expect(find("button[type=submit] app-spinner")).not.toBeNull();
    http.expectNone("/ws/user/sign/up");
    verdict.next({ isHuman: true, verification: { score: 0.9 } });
    expect(bodyOf("/ws/user/sign/up")).toMatchObject({ first_name: "Ann", site_verify_response: { score: 0.9 } });
  });

  it("doesn't send a refused form by itself while the user corrects it", async () => {
    const verdict = new Subject<RecaptchaVerdict>();
    await failFirstCheck(verdict);
    write("[formControlName=password]", "short");
    // The short password makes the form invalid, so this submit is refused and must not be kept
    // waiting.
    submit();
    write("[formControlName=password]", "short-and-unfini");
    // The verdict arrives while the password is being corrected. A submit kept from before would
    // now send the unfinished one.
    verdict.next({ isHuman: true });
    http.expectNone("/ws/user/sign/up");
  });

  it("says why no check can be made", async () => {
    // The second check fails for good, so a submit has no verdict to wait for.
    await failFirstCheck(throwError(() => new RecaptchaMissingError("There is no check.")));
    submit();
    await vi.waitFor(() => expect(text()).toContain("There is no check."));
    http.expectNone("/ws/user/sign/up");
  });
});

describe("the frame of the sign-in pages", () => {
  // The sign-up itself succeeds, but its empty answer brings no session.
  const signUp = () => {
    vi.spyOn(TestBed.inject(AuthService), "verifyIsHuman").mockReturnValue(of({ isHuman: true }));
    fillSignUp();
    submit();
    http.expectOne("/ws/user/sign/up").flush({});
  };
  it.each([
    ["/login", () => store.dispatch(new LoginSuccess("kestrovane", {}))],
    ["/login/create", signUp],
  ])("shows a notice at %s when no session follows a success", async (address, succeed) => {
    // The requests follow one another, so each pass fails those that are open and then looks for
    // the notice. `waitFor` repeats this until it appears.
    const failChecks = () =>
      vi.waitFor(async () => {
        for (const request of http.match(() => true)) if (!request.cancelled) request.error(new ProgressEvent("error"));
        await settle();
        expect(text()).toContain("Your account couldn't be loaded.");
      });
    await open(address);
    succeed();
    await failChecks();
    find("app-alert button")!.click();
    await settle();
    expect(text()).not.toContain("Your account couldn't be loaded.");
    // The notice has to come back after the retry, which shows that the button makes a new attempt
    // and doesn't just hide the message.
    await failChecks();
  });

  it("lets users sign in again when their account couldn't be loaded, also by another address", async () => {
    await open("/login");
    // Answers the session checks positively and returns the open profile request, so that the
    // caller can decide how it ends.
    const signIn = () => {
      store.dispatch(new LoginSuccess("kestrovane", {}));
      return vi.waitFor(async () => {
        for (const check of http.match(({ url }) => url.endsWith("signed-in")))
          if (!check.cancelled) check.flush({ signed_in: true, session_type: "user" });
        await settle();
        const [profile] = http.match(({ url }) => url.endsWith("/ws/user/profile"));
        // Throws until the profile has been requested, which makes `waitFor` go through the
        // answers again.
        expect(profile).toBeDefined();
        return profile;
      });
    };
    (await signIn()).error(new ProgressEvent("error"));
    await settle();
    expect(text()).toContain("Your account couldn't be loaded.");
    // The page must still accept another address while the notice is shown.
    store.dispatch(new CheckProfile("ben@example.org"));
    http.expectOne("/ws/user/profile/check").flush({ is_user: true, user_email: "ben@example.org" });
    const profile = await signIn();
    expect(text()).not.toContain("Your account couldn't be loaded.");
    // Ends the last request, whose outcome no longer matters for the test.
    profile.error(new ProgressEvent("error"));
  });

  it("says that one is still signed in when signing out fails, and tries again", async () => {
    // Doesn't use `open`, which would answer the sign-out with a success.
    harness = await RouterTestingHarness.create("/login");
    // Without a session the sign-out succeeds. With one it fails, and the session check that
    // follows reports the user as still signed in.
    const answerSignOut = async (session?: object) => {
      const signOut = http.expectOne("/ws/user/sign/out");
      if (!session) signOut.flush({});
      else {
        signOut.error(new ProgressEvent("error"));
        http
          .match(({ url }) => url.endsWith("signed-in"))
          .at(-1)!
          .flush(session);
      }
      await settle();
    };
    await answerSignOut({ signed_in: true, session_type: "user" });
    expect(text()).toContain("You are still signed in");
    // The form stays in the document and is only hidden, so its mere presence would prove nothing.
    expect(find("form")!.checkVisibility()).toBe(false);
    find("app-alert button")!.click();
    await answerSignOut();
    expect(text()).not.toContain("still signed in");
    expect(find("form")!.checkVisibility()).toBe(true);
  });

  it("takes back the complaint about a first code once the second one was sent", async () => {
    await open("/login/verify-email?email=ann@example.org&token=t");
    // The page asks for the first code by itself on opening. The link below asks for the second
    // one.
    http.expectOne("/ws/user/verification/request").error(new ProgressEvent("error"));
    await vi.waitFor(() => expect(text()).toContain("There was an error requesting a code."));
    find("app-verify-email a")!.click();
    http.expectOne("/ws/user/verification/request").flush({ verification_code_email_sent: true });
    // This message appears outside the harness, hence the search in the whole document.
    await vi.waitFor(() => expect(document.body.textContent).toContain("We just sent a code to ann@example.org."));
    await vi.waitFor(() => expect(text()).not.toContain("There was an error requesting a code."));
  });

  it("asks people to sign in when their verified address brought no session", async () => {
    await open("/login/verify-email?email=ann@example.org&token=t");
    // The order matters: the frame waits for a session check only after it has seen the success.
    store.dispatch(new VerifyProfileSuccess({}));
    store.dispatch(new CheckSession());
    http
      .match(({ url }) => url.endsWith("signed-in"))
      .at(-1)!
      .flush({ signed_in: false });
    await vi.waitFor(async () => {
      await settle();
      expect(text()).toContain("Your e-mail address is verified. Please sign in.");
    });
    // The user has left the verification page, and the token is no longer in the address.
    expect(TestBed.inject(Router).url).toBe("/login");
  });

  it("goes back only where the page allows it", async () => {
    await open("/login/create?returnTo=/explore");
    expect(text()).not.toContain("Back");
    // Navigates in the same harness: the frame stays, and has to take over the data and query of
    // the new page.
    await harness.navigateByUrl("/login/verify-email?email=a@example.org&token=t&returnTo=/explore");
    await settle();
    expect(text()).toContain("Back");
  });
});

describe("the way on after signing in", () => {
  // Expects an answer during the call. If the service answered later, the target would still be
  // undefined here.
  const targetOf = (response: object) => {
    let target: unknown;
    TestBed.inject(AuthRoutingService)
      .checkRedirectURL(response)
      .subscribe((value) => (target = value));
    return target;
  };
  // Replaces the service's report about an incomplete profile. Another call overrides the previous
  // report, so one test can go through several cases.
  const message = (data: object) => {
    const reply = { showUserAlert: true, messageData: data, messageSeenId: 1, messageType: "" };
    vi.spyOn(TestBed.inject(AuthService), "checkProfileIncomplete").mockReturnValue(of(reply));
  };

  it("follows the first reason that holds", () => {
    const site = { redirect_url: "https://help.example/in", verification_required: true };
    // Both external cases also ask for verification, which shows that the external address comes
    // first. A payload makes it a POST, and without one it is a GET.
    expect(targetOf({ ...site, jwt_payload: "j" })).toMatchObject({ method: "POST", payload: { jwt: "j" } });
    expect(targetOf(site)).toMatchObject({ type: "external", method: "GET" });
    // A script isn't accepted as an external address, so verification is the next reason. The plus
    // sign in the address has to be encoded as %2B, or it would be read as a blank later.
    const script = { redirect_url: "javascript:alert(1)", verification_required: true };
    expect(targetOf({ ...script, user_email: "a+b@c.d", verification_jwt: "t" })).toEqual({
      type: "internal",
      url: "/login/verify-email?email=a%2Bb@c.d&token=t&returnTo=%2F",
    });

    const questionnaire = "/account/workflow/questionnaire?";
    message({ is_team_user: true });
    expect(targetOf({})).toMatchObject({ url: `${questionnaire}question=role&welcome=true` });
    message({});
    expect(targetOf({})).toMatchObject({ url: `${questionnaire}welcome=false` });
    message({ is_new_user: true });
    let url: string | undefined;
    TestBed.inject(AuthRoutingService)
      .checkProfileRedirectURL()
      .subscribe((page) => (url = page));
    const [request] = http.match((asked) => asked.url.startsWith("/ws/user/join/requests/eligibility"));
    // One eligible team is enough to suggest joining it instead of showing the questionnaire.
    request!.flush({ eligible_orgs: [{}], eligible_orgs_count: 1 });
    expect(url).toBe("/account/workflow/team/join");
  });

  it("takes URLs from the query only where they are safe", () => {
    const outside = {
      "https://a.b/": true,
      "http://a.b/": false,
      "http://localhost:1/": true,
      "data:,x": false,
      "/x": false,
    };
    // The address is passed as the message, so that a failure names the entry it belongs to.
    for (const [address, isSafe] of Object.entries(outside)) expect(!!toOutsideAddress(address), address).toBe(isSafe);
    // What isn't a page to go back to becomes "/". This includes a backslash after the first
    // slash, which browsers read as a second slash and thus as another host, as well as sign-in
    // pages and addresses that can't be parsed.
    const inside = {
      "/view?id=a%20b": "/view?id=a%20b",
      "//a.b": "/",
      "/\\a.b": "/",
      "https://a.b": "/",
      "/login/create": "/",
      "/(": "/",
    };
    const router = TestBed.inject(Router);
    for (const [address, page] of Object.entries(inside)) expect(toInsideAddress(router, address), address).toBe(page);
  });
});
