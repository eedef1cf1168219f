/*
 * Runs the team states and services against a simulated backend, with a fresh store for each case
 * inside the outer block. A case dispatches an action or subscribes to a service, answers the
 * resulting request by hand and then reads selectors or collected values. Answers are delivered
 * synchronously by flush, so nothing is awaited, but the order of lines matters: a request can be
 * picked up only after the step that sends it, and a follow-up request only after the previous
 * answer. The final case needs neither store nor backend.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { LogoutSuccess } from "@app/auth/auth.actions";
import { getServiceMessage } from "@app/core/http/service-message";
import { rootStates } from "@app/shell/start/root-states";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it } from "vitest";
import { GetCollections, GetCollectionsSuccess, ReorderCollections, SetOrganizations } from "./organizations.actions";
import { OrganizationsService } from "./organizations.service";
import { OrganizationsState } from "./organizations.state";
import { defaultUserRole, normalizeRole } from "./roles";
import { InviteStatus, RoleName } from "@app/core/records/team.records";
import { GetEligibleJoinOrganizations, PostJoinRequest } from "./users.actions";
import { UsersService } from "./users.service";
import { UsersState } from "./users.state";

describe("a team", () => {
  let http: HttpTestingController;
  let store: Store;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideStore(rootStates, { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
      ],
    });
    store = TestBed.inject(Store);
    http = TestBed.inject(HttpTestingController);
    // Setting up the store already sends this request. Answering it here takes it off the list of
    // open requests and starts each case with nobody signed in.
    http.expectOne((request) => request.url.endsWith("signed-in")).flush({ signed_in: false });
  });

  it("brings its widget settings and features along", () => {
    const attribute = (type: string, name: string, value: unknown) => ({ type, name, value });
    // Three key styles meet here: "ui-info" is read as uiInfo, the dotted "initial.button" becomes
    // a nested value, and uiNav is taken as it stands. The text "no" does not count as false, so
    // uiNav comes out true, and play, which is not sent, comes out false.
    const group_attributes = [
      attribute("widget_settings", "widget_url_params", { "ui-info": false, "initial.button": true, uiNav: "no" }),
      attribute("app_settings", "web_app_features", { offlinePkgGen: true }),
    ];
    store.dispatch(new SetOrganizations([{ id: 3, eid: "o3", name: "Lab", group_attributes }]));
    const options = store.selectSnapshot(OrganizationsState.getWidgetOptions);
    expect(options).toMatchObject({ uiInfo: false, uiNav: true, initial: { button: true, play: false } });

    // Leaving the team clears the organization and its widget options, but the app features of
    // that team stay readable.
    store.dispatch(new SetOrganizations(null));
    expect(store.selectSnapshot(OrganizationsState.hasOrganization)).toBe(false);
    expect(store.selectSnapshot(OrganizationsState.getWidgetOptions)).toBeNull();
    expect(store.selectSnapshot(OrganizationsState.getAppFeatures)).toEqual({ offlinePkgGen: true });
  });

  it("keeps its collections in the order that the service accepted", () => {
    // The index serves as the id, so A gets 0 and B gets 1. This also covers an id of zero, which
    // a plain truthiness check would take for a missing one.
    const [a, b] = ["A", "B"].map((collection_name, index) => ({ group_id: 3, collection_id: index, collection_name }));
    store.dispatch(new GetCollections(3));
    // A string given to expectOne is compared with the full encoded URL. Here %2B and %2C stand
    // for a plus sign and a comma, so the sort order reads +custom_sort_order,-collection_name.
    const url = "/ws/organization/collection?group_id=3&sort_order=%2Bcustom_sort_order%2C-collection_name";
    http.expectOne(url).flush([a, b]);
    store.dispatch(new ReorderCollections(3, [b!, a!]));
    expect(store.selectSnapshot(OrganizationsState.getReorderingCollections)).toBe(true);
    // A refused order must leave the list at [a, b] and also end the reordering flag, or the state
    // would look busy for good.
    http.expectOne("/ws/organization/collection/sort-order").flush({}, { status: 500, statusText: "Error" });
    expect(store.selectSnapshot(OrganizationsState.getCollections)).toEqual([a, b]);
    expect(store.selectSnapshot(OrganizationsState.getReorderingCollections)).toBe(false);

    // The second attempt has the list reloaded while the new order is still under way: id 0 has a
    // new name and id 7 is new. Once accepted, the order b, a is applied by id to the reloaded
    // entries, so the new name survives and id 7, which the order does not mention, goes last.
    store.dispatch(new ReorderCollections(3, [b!, a!]));
    const [renamed, added] = [
      { ...a!, collection_name: "New" },
      { ...a!, collection_id: 7 },
    ];
    store.dispatch(new GetCollectionsSuccess([renamed, b!, added]));
    http.expectOne("/ws/organization/collection/sort-order").flush({});
    expect(store.selectSnapshot(OrganizationsState.getCollections)).toEqual([b, renamed, added]);
  });

  it("keeps its collections when the profile is loaded again, and gives the next team none of them", () => {
    const enter = (id: number) => store.dispatch(new SetOrganizations([{ id, eid: `o${id}`, name: "Lab" }]));
    enter(3);
    store.dispatch(new GetCollectionsSuccess([{ group_id: 3, collection_id: 1, collection_name: "A" }]));
    enter(3);
    expect(store.selectSnapshot(OrganizationsState.getCollections)).toHaveLength(1);
    // A different id drops the collections to undefined, not to an empty list, so "not loaded"
    // stays distinct from "has none". Entering team 3 twice kept them.
    enter(4);
    expect(store.selectSnapshot(OrganizationsState.getCollections)).toBeUndefined();
  });

  it("finds a collection's models by all words of a search", () => {
    const titles: string[] = [];
    TestBed.inject(OrganizationsService)
      .getCollectionContent(3, 8, "heart VALVE")
      .subscribe((models) => titles.push(...models.map(({ title }) => title)));
    const entry = (title: string, more = {}) => ({ id: title, title, tags: [], collection_content_id: 1, ...more });
    // The first title matches although case and word order differ and "valve" is only a part of
    // "Valves". The second lacks one of the two words. The third has both but is left out as
    // unavailable.
    const collection_content = [
      entry("Valves of the Heart"),
      entry("Heart"),
      entry("Heart valve", { unavailable: true }),
    ];
    http.expectOne((request) => request.url.includes("include_content=1")).flush([{ collection_content }]);
    expect(titles).toEqual(["Valves of the Heart"]);
  });

  it("offers no other team to somebody who waits for an answer", () => {
    store.dispatch(new GetEligibleJoinOrganizations());
    http
      .expectOne((request) => request.url.includes("/eligibility"))
      .flush({ eligible_orgs: [{ organization_id: 3 }] });
    expect(store.selectSnapshot(UsersState.hasEligibleOrganizations)).toBe(true);
    store.dispatch(new PostJoinRequest(3));
    http.expectOne({ method: "POST", url: "/ws/user/join/requests" }).flush({ join_request_key: "jr1" });
    // The answer to the post holds only a key, so the state stays in its requesting phase until
    // the list of join requests has been read again.
    expect(store.selectSnapshot(UsersState.getRequesting)).toBe(true);
    const request = { join_request_key: "jr1", request_status: InviteStatus.Pending };
    http
      .expectOne(({ method, url }) => method === "GET" && url.startsWith("/ws/user/join/requests?"))
      .flush({ join_requests: [request] });
    expect(store.selectSnapshot(UsersState.getPendingJoinRequest)?.join_request_key).toBe("jr1");
    // Team 3 was on offer before; the pending request empties that list.
    expect(store.selectSnapshot(UsersState.getEligibleOrganizations)).toEqual([]);
    expect(store.selectSnapshot(UsersState.getRequesting)).toBe(false);
  });

  describe("changes many members in slices, one after the other", () => {
    const url = "/ws/organization/users";
    // Values and error messages go into the same array, so comparing it as a whole also proves
    // that nothing else was emitted. The cases share it, hence the reset before each.
    const outcome: unknown[] = [];

    beforeEach(() => {
      outcome.length = 0;
      const updates = Array.from({ length: 120 }, (_, userId) => ({ userId, roleId: 2 }));
      TestBed.inject(UsersService)
        .updateUserRoles(3, updates)
        .subscribe({ next: (v) => outcome.push(v), error: (error) => outcome.push(getServiceMessage(error)) });
    });

    it("and stops at the first failure, which says that some are changed", () => {
      const first = http.expectOne(url);
      expect(first.request.body.update_users).toHaveLength(50);
      first.flush({});
      // This request exists only because the first was answered. With 50 of 120 members done and
      // the second slice refused, more are left over, and expectNone proves that they are not
      // sent.
      http.expectOne(url).flush({ error: { message: "This team is full." } }, { status: 409, statusText: "Conflict" });
      http.expectNone(url);
      expect(outcome).toEqual(["Only a part of the changes was made. This team is full."]);
    });

    it("and sends no more of them once the user has signed out", () => {
      const first = http.expectOne(url);
      store.dispatch(new LogoutSuccess());
      expect(first.cancelled).toBe(true);
      // Signing out ends the stream without a value or an error, so the user sees no failure
      // message for it.
      expect(outcome).toEqual([]);
    });
  });

  it("keeps the newer of two readings of a list", () => {
    store.dispatch(new GetCollections(3));
    store.dispatch(new GetCollections(3));
    // A cancelled request stays in the list that match returns, so both readings are found, in the
    // order sent. Cancelling the older must not end the loading flag, which belongs to the newer
    // one.
    const [older, newer] = http.match(({ url }) => url.startsWith("/ws/organization/collection"));
    expect(older!.cancelled).toBe(true);
    expect(store.selectSnapshot(OrganizationsState.getCollectionsLoading)).toBe(true);
    newer!.flush([]);
    expect(store.selectSnapshot(OrganizationsState.getCollectionsLoading)).toBe(false);
  });
});

it("completes a role from its name", () => {
  // Without any role the name falls back to Creator, and the description follows from that.
  expect(normalizeRole()).toMatchObject({ role_description: "Can edit and view team content" });
  // An empty description or permission list counts as given, since only null and undefined are
  // filled in. Otherwise a viewer with an explicit empty list would gain the five viewer
  // permissions.
  expect(normalizeRole(defaultUserRole).role_description).toBe("");
  expect(normalizeRole({ role_name: RoleName.Viewer, permissions: [] }).permissions).toEqual([]);
  // A name outside the known roles gets no permissions, not those of Creator: the fallback applies
  // to a missing name only.
  expect(normalizeRole({ role_name: "Owner" as RoleName })).toMatchObject({
    permissions: [],
    role_description: undefined,
  });
});
