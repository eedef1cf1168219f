/*
 * Runs the sign-in state with its guard, interceptors and service against a fake HTTP backend, and
 * tests the error texts and role permissions as plain functions. In the first group each test gets
 * a new store and then plays the service by hand: a dispatched action opens a request, and the
 * test finds it by its address and settles it. The backend delivers replies synchronously, so the
 * state can be read on the next line. The order of dispatches and replies is therefore exact, and
 * the tests on late and repeated replies rest on it. The tests after that group need no store and
 * compare tables of input with the expected results.
 */
import { HttpClient, HttpErrorResponse, provideHttpClient, withInterceptors } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { type GuardResult, RedirectCommand, Router, type UrlTree } from "@angular/router";
import { GetCollections } from "@app/teams/organizations.actions";
import type { UserRole } from "@app/core/records/team.records";
import { GetOrganizationUsers } from "@app/teams/users.actions";
import { rootStates } from "@app/shell/start/root-states";
import { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import { RegisterThumbnailURLsFromStory } from "@app/story/chapters/story-chapters.actions";
import { Actions, Store, provideStore } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { LoginRequest } from "./auth-requests";
import {
  CheckProfile,
  CheckSession,
  GetGroupUserProfileSuccess,
  GetUserProfile,
  GetUserProfileSuccess,
  LoginWithKestrovane,
  Logout,
  UpdateUserProfile,
} from "./auth.actions";
import { AuthGuard } from "./auth.guard";
import { AuthService } from "./auth.service";
import { AuthState } from "./auth.state";
import { RolePermissions, defaultUserRole, groupSessionRole } from "@app/teams/roles";
import {
  canAddToMyLibrary,
  canBulkAddToLibrary,
  canEdit,
  canEditItem,
  canReadChapters,
  canManage,
  canPublish,
  canSaveFromView,
  filterByAccessLevels,
  getAccessLevels,
} from "./permissions";
import { nameUser, watchSession } from "./session-watch";
import { RecaptchaError, getErrorId, getErrorMessage, getPlainErrorMessage } from "@app/core/http/server-errors";
import { BookmarkAccess } from "@app/core/records/bookmark-access";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { signOutResets } from "@app/shell/start/sign-out-resets";

/**
 * The team has no user_role, so the tests also cover the default role. The name Ann appears in the
 * widget path as well, so that a search for it after the sign-out covers the team's attributes
 * too.
 */
const profile = {
  id: 7,
  eid: "u7",
  email: "ann@example.org",
  first_name: "Ann",
  premium_account: true,
  premium_account_type: "group",
  organizations: [
    {
      id: 3,
      eid: "o3",
      name: "Anatomy Lab",
      group_code: "HEART42",
      group_attributes: [{ type: "widget_settings", name: "widget_custom_url_path", value: "/Ann-and-team" }],
    },
  ],
};

describe("signing in and out", () => {
  let http: HttpTestingController;
  let store: Store;
  const seen: string[] = [];
  // expectOne throws unless exactly one open request fits. request.url leaves out parameters
  // passed as params, so "/ws/user/profile" finds the reading of the profile, while a query
  // written into the address itself has to be named, as in "/ws/user/profile?version=2".
  const answer = (url: string, body: object, options?: { status: number; statusText: string }) =>
    http.expectOne((request) => request.url === url).flush(body, options);

  beforeEach(() => {
    localStorage.clear();
    // The real interceptors take part, because some tests look at the X-User header and at what a
    // 401 does to the session.
    TestBed.configureTestingModule({
      providers: [
        provideStore(rootStates, { developmentMode: false }),
        provideHttpClient(withInterceptors([nameUser, watchSession])),
        provideHttpClientTesting(),
        signOutResets,
      ],
    });
    store = TestBed.inject(Store);
    http = TestBed.inject(HttpTestingController);
    seen.length = 0;
    TestBed.inject(Actions).subscribe(({ action, status }) => {
      if (status === "DISPATCHED") seen.push((action as object).constructor["type" as never]);
    });
    // The state sends this check by itself when the store starts. Left open, it would be a second
    // match for the next session check, and expectOne would throw.
    answer("/ws/product/account/is/signed-in", { signed_in: false });
  });
  afterEach(() => localStorage.clear());

  const signIn = () =>
    store.dispatch(new LoginWithKestrovane(new LoginRequest("ann@example.org", "secret-word", true)));

  function loadProfile() {
    signIn();
    answer("/ws/user/sign/in", {});
    answer("/ws/product/account/is/signed-in", { signed_in: true, session_type: "user" });
    // A plain object with the type text does the same as an instance of the action. The next line
    // accepts exactly one reading of the profile, so the sign-in above must not have asked for it
    // already.
    store.dispatch({ type: "[Auth] Get User Profile" });
    answer("/ws/user/profile", profile);
    // The list is a text inside the JSON, as the service sends it. Local storage is empty, so the
    // app with the web platform becomes the chosen one.
    answer("/ws/developer/apps/profile", { apps: '[{"id":7,"app_platform":[{"type":"web"}]}]' });
  }

  it("fills team, role and chosen app from the profile, and empties all of it at sign-out", () => {
    loadProfile();
    expect(store.selectSnapshot(AuthState.getUserFullName)).toBe("Ann");
    expect(store.selectSnapshot(AuthState.getUserType)).toBe("team");
    expect(store.selectSnapshot(AuthState.canInviteUsers)).toBe(true);
    // The fixture names no role; the 3 is the id of the team, filled in by the service class.
    expect(store.selectSnapshot(AuthState.getUserRole)?.organization_id).toBe(3);
    expect(store.selectSnapshot(AuthState.getSelectedUserApp)?.id).toBe(7);
    expect(store.snapshot().organizations.organization.group_code).toBe("HEART42");
    // Puts the name into a state outside sign-in, so that the search below shows whether the other
    // states are emptied too.
    store.dispatch(new RegisterThumbnailURLsFromStory({ "chapter-of-Ann": new ChapterThumbnail() }));

    store.dispatch(new Logout());
    answer("/ws/user/sign/out", {});
    // Searching the whole store as text also finds leftovers in a state that this test doesn't
    // name.
    const left = JSON.stringify(store.snapshot());
    expect(left).not.toContain("Ann");
    expect(left).not.toContain("HEART42");
    expect(store.selectSnapshot(AuthState.getLoggedIn)).toBe(false);
    // The chosen app is meant to outlast the sign-out: local storage keeps it, while the states
    // and session storage are emptied.
    expect(localStorage.getItem("userAppId")).toBe("7");
  });

  it("shows what was stored of the profile, even if it can't be read again", () => {
    store.dispatch(new GetUserProfileSuccess({ ...profile, account_settings: [{ a: 1 }, { b: 1 }] } as never));
    // The settings are a list of objects with one key each. The saved b replaces the old one and a
    // stays, so a: 1, b: 1 and the new b: 2 become a: 1, b: 2.
    store.dispatch(new UpdateUserProfile({ city: "Bergen", account_settings: [{ b: 2 }] }));
    answer("/ws/user/profile?version=2", {});
    const { city, first_name, account_settings } = store.selectSnapshot(AuthState.getUserProfile)!;
    expect([city, first_name]).toEqual(["Bergen", profile.first_name]);
    expect(account_settings).toEqual([{ a: 1 }, { b: 2 }]);
  });

  it("keeps no answer that comes after the sign-out", () => {
    loadProfile();
    store.dispatch([new CheckSession(), new GetUserProfile(), new GetOrganizationUsers(3), new GetCollections(3)]);
    // Takes the requests still open, one for each action above, without answering them. Their
    // cancelled flag can still be read after the sign-out.
    const late = http.match(() => true);
    store.dispatch(new Logout());
    answer("/ws/user/sign/out", {});
    // A cancelled request can't bring the last user's data back into the emptied states. The
    // loading flag has to fall as well, or the page would go on waiting.
    expect(late.map(({ cancelled }) => cancelled)).toEqual([true, true, true, true]);
    expect(store.selectSnapshot(AuthState.getLoading)).toBe(false);
  });

  it("keeps the newer of two readings, whichever answer comes last", () => {
    loadProfile();
    const found: unknown[] = [];
    for (const reading of [new GetUserProfile(), new GetUserProfile()]) {
      store.dispatch(reading).subscribe(() => found.push(store.selectSnapshot(AuthState.getUserFullName)));
    }
    // Both requests are found, since the fake backend keeps a cancelled one in its list until it
    // is matched. The older was cancelled when the newer started.
    const [older, newer] = http.match(({ url }) => url === "/ws/user/profile");
    expect(older!.cancelled).toBe(true);
    newer!.flush({ ...profile, first_name: "Anna" });
    answer("/ws/developer/apps/profile", {});
    // The first reading doesn't report its end when it is cancelled; it would have found "Ann"
    // then. Both callers hear back once the newer profile is stored.
    expect(found).toEqual(["Anna", "Anna"]);
    expect(store.selectSnapshot(AuthState.getLoading)).toBe(false);
  });

  it("takes a session that has ended already for signed out", () => {
    loadProfile();
    // A failed sign-out leads to a new session check, and its answer decides. In the first round
    // the session still lives and the profile stays; in the second it has ended, which counts as
    // signed out.
    for (const signed_in of [true, false]) {
      store.dispatch(new Logout());
      answer("/ws/user/sign/out", {}, { status: 500, statusText: "Internal Server Error" });
      answer("/ws/product/account/is/signed-in", { signed_in });
      expect(store.selectSnapshot(AuthState.getUserEmail)).toBe(signed_in ? profile.email : null);
    }
  });

  it("lets a slow sign-out end before the next person's first step", () => {
    store.dispatch([new Logout(), new CheckProfile("ann@example.org")]);
    // The check of the address must wait. Sent at once, its reply could arrive before the end of
    // the sign-out, which empties the state and would take the result with it.
    http.expectNone("/ws/user/profile/check");
    answer("/ws/user/sign/out", {});
    answer("/ws/user/profile/check", { is_user: true });
    expect(store.selectSnapshot(AuthState.getProfileCheck)?.isUser).toBe(true);
  });

  it("tells why a sign-in failed, without keeping the password anywhere", () => {
    const failures: object[] = [];
    TestBed.inject(Actions).subscribe(({ action }) => {
      if ((action as object).constructor["type" as never] === "[Auth] Login Failure") failures.push(action as object);
    });
    signIn();
    // The service wraps its text in brackets and quotes; the log entry below is expected without
    // them.
    const body = { error: { error_id: "SIH01.00010", message: "['Wrong password']" } };
    answer("/ws/user/sign/in", body, { status: 401, statusText: "Unauthorized" });
    const log = http.expectOne("/ws/xandu-error").request.body;
    expect(log).toMatchObject({ category: "LOGIN_FAILURE", log: "Wrong password" });
    // Looks through the log entry, the failure actions and the whole store at once. The line after
    // it makes sure that failures were collected, since a search through an empty list would prove
    // nothing.
    expect(JSON.stringify([log, failures, store.snapshot()])).not.toContain("secret-word");
    expect(failures).not.toHaveLength(0);
  });

  it("lets people pass who are signed in, and sends the others to the sign-in page and back", () => {
    const guard = TestBed.inject(AuthGuard);
    // Gives back a function that reads the result, because the guard may answer only after the
    // test has settled the request. Until then the function returns undefined.
    const open = () => {
      let result: GuardResult | undefined;
      guard.canActivate({} as never, { url: "/explore?x=1" }).subscribe((value) => (result = value));
      return () => result;
    };
    const visitor = open();
    answer("/ws/product/account/is/signed-in", { signed_in: false });
    expect((visitor() as UrlTree).queryParams).toEqual({ returnUrl: "/explore?x=1" });
    expect(TestBed.inject(Router).serializeUrl(visitor() as UrlTree)).toContain("/login?");

    const cutOff = open();
    http.expectOne((request) => request.url.endsWith("signed-in")).error(new ProgressEvent("error"));
    // A service that can't be reached is told apart from the plain answer "signed out", which
    // gives a UrlTree.
    expect(cutOff()).toBeInstanceOf(RedirectCommand);

    loadProfile();
    // No request is answered here: with a session known to be good, the guard lets the user pass
    // straight from the state.
    expect(open()()).toBe(true);
  });

  it("asks people to sign in again once their session has ended in the middle of work", () => {
    loadProfile();
    TestBed.inject(AuthService)
      .getUserNotices()
      .subscribe({ error: () => undefined });
    // The 401 to an ordinary call makes the session doubtful, so the guard below asks again
    // instead of relying on the earlier sign-in.
    answer("ws/user/notices", {}, { status: 401, statusText: "Unauthorized" });
    let nextPage: GuardResult | undefined;
    TestBed.inject(AuthGuard)
      .canActivate({} as never, { url: "/account/team" })
      .subscribe((value) => (nextPage = value));
    const checks = http.match((request) => request.url.endsWith("signed-in"));
    for (const check of checks) check.flush({ signed_in: false });
    expect((nextPage as UrlTree).queryParams).toEqual({ returnUrl: "/account/team" });
    expect(store.selectSnapshot(AuthState.getLoggedIn)).toBe(false);
    // The profile stays although the session has ended, because that failure replaces only the
    // loggedIn part of the state.
    expect(store.selectSnapshot(AuthState.getUserEmail)).toBe("ann@example.org");
  });

  it("says for whom a change is meant, to the service alone", () => {
    loadProfile();
    const client = TestBed.inject(HttpClient);
    const nameIn = (method: string, url: string) => {
      client.request(method, url).subscribe();
      return http.expectOne(url).request.headers.get("X-User");
    };
    // u7 is the profile's eid, not its number. Calls that change something carry it, and so does
    // the sign-out despite being a GET; plain reading and foreign addresses don't.
    expect(nameIn("POST", "/ws/user/bookmark/v4/save")).toBe("u7");
    expect(nameIn("PUT", "cdb/content/modules/demos/a.json")).toBe("u7");
    expect(nameIn("GET", "/ws/user/sign/out")).toBe("u7");
    expect(nameIn("GET", "/ws/user/notices")).toBeNull();
    expect(nameIn("POST", "https://elsewhere.example/ws/report")).toBeNull();
    // Storing a group profile sets the personal one to null, so the header now takes the eid of
    // the group's organization.
    store.dispatch(new GetGroupUserProfileSuccess({ organizations: [{ id: 1, eid: "o1", name: "Class" }] }));
    expect(nameIn("GET", "/ws/organization/sign/out")).toBe("o1");
  });

  it("exempts whole domains from the check for people, not their endings", () => {
    const auth = TestBed.inject(AuthService);
    // "notexample.org" ends in the same letters but not in ".example.org", so it fails. The last
    // entry has the right domain but no @.
    const cases = { "a@EXAMPLE.org": true, "a@lab.example.org": true, "a@notexample.org": false, "example.org": false };
    for (const [address, exempt] of Object.entries(cases))
      expect(auth.isReCaptchaWhiteListed(address), address).toBe(exempt);
  });
});

it("sends the members of a sign-in in the order that the service reads", () => {
  // The round trip through JSON leaves the keys as they are sent: in order, and without members
  // that are undefined.
  const keys = Object.keys(JSON.parse(JSON.stringify(LoginRequest.toJSON(new LoginRequest("a@b.c", "x")))));
  expect(keys).toEqual(["version", "email", "password", "email_remember_me"]);
});

it("turns errors of every form into the text to show", () => {
  const server = (error_id: string, message: string) => ({
    status: 400,
    message: "Http failure",
    error: { error: { error_id, message } },
  });
  const invite = "This invite code is invalid or has expired. Please reach out to your administrator for a new code.";
  // A known id brings its own text whatever the message says. Otherwise brackets and quotes are
  // taken off the service's message, while an error that is a bare text stays as it is.
  const cases: [unknown, string][] = [
    [server("SUH01.00040", "x"), invite],
    [server("SUH01.00125", "['own text']"), "own text"],
    [server("X", "[plain]"), "plain"],
    ["[kept]", "[kept]"],
    [{ status: 0, message: "Http failure", error: null }, "Http failure"],
    [new RecaptchaError(), "reCAPTCHA error. Please complete the form to continue."],
    [undefined, ""],
  ];
  for (const [error, text] of cases) expect(getErrorMessage(error)).toBe(text);
  expect(getErrorMessage(server("1003", ""), { limit: 60 })).toContain("60 secs or less");
  expect(getErrorId(server("SIH01.00002", ""))).toBe("SIH01.00002");
});

it("shows people the service's words or plain ones, never the browser's", () => {
  // HttpErrorResponse puts the address into its own message. The tests compare whole texts, so
  // neither the address nor its query can slip into what people read.
  const failure = (error: unknown) => new HttpErrorResponse({ url: "/ws/profile?group_quen_osptok=secret", error });
  const plain = "The service gave no usable answer. Check your connection, then try again.";
  const cases: [unknown, string][] = [
    [failure({ error: { error_id: "X", message: "Nested" } }), "Nested"],
    [failure({ error_id: "X", message: "At the top" }), "At the top"],
    [failure(new TypeError("Failed to fetch")), plain],
    [failure("<h1>Bad Gateway</h1>"), plain],
    [new TypeError("Cannot read properties of null"), plain],
  ];
  for (const [error, text] of cases) expect(getPlainErrorMessage(error)).toBe(text);
});

it("offers a class that signed in as a whole nothing that needs an owner", () => {
  const module = { type: "module" };
  const offers = (role?: UserRole) => [
    canAddToMyLibrary(role, module),
    canSaveFromView(role, module, "/view?id=heart"),
    canBulkAddToLibrary(role),
    canEdit(role),
    canPublish(role),
  ];
  expect(offers(groupSessionRole)).toEqual([false, false, false, false, false]);
  expect(offers(defaultUserRole)).toEqual([true, true, true, true, true]);
});

it("decides what a role may do with a model", () => {
  const creator = { organization_id: 7, permissions: RolePermissions.Creator };
  const admin = { organization_id: 7, permissions: RolePermissions.Admin };
  // group_id is a text here and organization_id a number, so the comparison has to work across the
  // two types.
  const grant = { group_id: "7", visible: true };
  const shared = { type: "bookmark", group_access: [{ ...grant, member_edit: true }] };
  const locked = { type: "bookmark", group_access: [{ ...grant, member_edit: false }] };
  const foreign = { type: "bookmark", group_access: [{ group_id: 8, visible: true, member_edit: true }] };
  // Another team's right to edit comes first in the list, to show that it doesn't count for team
  // 7.
  const lockedHere = { type: "bookmark", group_access: [...foreign.group_access, ...locked.group_access] };
  const own = { type: "bookmark", is_owner: true, group_access: [] };
  // One row for each item. The columns are: creator edits, creator manages, admin edits, viewer
  // edits. In the expected table even a viewer may edit an own item, an admin may edit a locked
  // one of the team, and nobody here may edit one shared with another team alone.
  const table = [shared, locked, own, { type: "module" }, foreign, lockedHere].map((item) => [
    canEditItem(creator, item),
    canManage(creator, item),
    canEditItem(admin, item),
    canEditItem({ permissions: RolePermissions.Viewer }, item),
  ]);
  expect(table).toEqual([
    [true, true, true, false],
    [false, false, true, false],
    [true, true, true, true],
    [true, false, true, true],
    [false, false, false, false],
    [false, false, true, false],
  ]);
  expect(canEditItem(defaultUserRole, foreign)).toBe(false);
  // Owning the item isn't enough: a role without permissions may edit nothing.
  expect(canEditItem({}, own)).toBe(false);
  // The same items as quizzes. The chapters of a quiz are kept from a creator who can't edit it,
  // while the same locked item outside quiz mode shows them, as the last value says.
  const quizzes = [shared, locked, own].map((item) => ({ ...item, viewMode: BookmarkViewMode.Quiz }));
  expect([...quizzes, locked].map((item) => canReadChapters(creator, item))).toEqual([true, false, true, true]);
  const both = { is_owner: true, ...shared };
  expect(getAccessLevels([locked, both, shared])).toEqual([
    BookmarkAccess.TeamView,
    BookmarkAccess.Private,
    BookmarkAccess.TeamEdit,
  ]);
  // An item needs both levels asked for. The team may edit shared, but it isn't private, so only
  // both passes.
  expect(filterByAccessLevels([both, shared, locked], [BookmarkAccess.Private, BookmarkAccess.TeamEdit])).toEqual([
    both,
  ]);
  expect(filterByAccessLevels([both], [], false)).toEqual([]);
});
