/*
 * Checks who may do and see what, by sending requests through server.inject to one platform with
 * its demo accounts. The tests share that platform and its database and run in order, so those
 * that change the demo team or remove it put it back from demoTeam, the record read at the start.
 * signIn gives a function that asks with one person's session; requests sent straight through the
 * server come from strangers unless they carry a cookie. The last test changes a password on which
 * signIn relies.
 */
import assert from "node:assert/strict";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, test } from "node:test";
import { DEMO_PARTNER_TOKEN, type Organization } from "./accounts.ts";
import { createPlatform } from "./server.ts";
import { ADMIN, INVITES, findInvitation } from "./teams.ts";

/**
 * No demoPassword is passed to createPlatform here, so this has to equal the password that the
 * demo accounts get by default.
 */
const PASSWORD = "anatomy-demo";
/**
 * A fresh folder for each run, used for data and app alike, so that no earlier run's database is
 * picked up.
 */
const folder = mkdtempSync(join(tmpdir(), "safety-"));
writeFileSync(join(folder, "index.html"), "<!doctype html><head></head>");
const { server, db } = await createPlatform({ data: folder, content: join(folder, "content"), app: folder });
/**
 * Kept unchanged as the state to return to: tests that alter the team write this record back.
 */
const demoTeam = db
  .table<Organization>("organization")
  .find(({ partner_token }) => partner_token === DEMO_PARTNER_TOKEN)!;
const story = { chapters: [{ id: "chapter-1" }] };
after(async () => {
  await server.close();
  rmSync(folder, { recursive: true, force: true });
});

/**
 * Signs a demo account in and returns a function bound to its session cookie. Two calls for one
 * name give two separate sessions. A Buffer is sent as a video, and headers passed along with it
 * are ignored.
 */
async function signIn(name: string) {
  const payload = { email: `${name}@example.org`, password: PASSWORD };
  const [{ value }] = (await server.inject({ method: "POST", url: "/ws/user/sign/in", payload })).cookies;
  return (method: "GET" | "POST" | "PUT", url: string, payload?: object | Buffer, headers = {}) =>
    server.inject({
      method,
      url,
      payload,
      cookies: { session: value },
      headers: Buffer.isBuffer(payload) ? { "content-type": "video/mp4" } : headers,
    });
}

test("founding a team gives no rights in another team or over platform content", async () => {
  const guest = await signIn("guest");
  const { group_id } = (await guest("POST", "/ws/organization/create", { account_name: "Mine" })).json();
  // The guest is administrator of the new team by now, which must not count as being one of the
  // platform's.
  assert.equal((await guest("PUT", "/cdb/content/modules/production/x.json", story)).statusCode, 403);

  // The key belongs to an invitation into the guest's own team, while the code below names the
  // demo team. The key must decide, or a self-made invitation with the role of an administrator
  // would open somebody else's team.
  db.table(INVITES).set(999, {
    id: 999,
    organization: group_id,
    key: "own",
    role: ADMIN,
    status: "pending",
    sent: Date.now(),
  });
  assert.equal(findInvitation(db, { group_invite_key: "own", group_code: demoTeam.group_code })?.team.id, group_id);
});

test("only a team's creators share models with it", async () => {
  const entry = { name: "Mine", index: story, group_access: [{ group_id: demoTeam.id, visibility: "1" }] };
  // Somebody outside the team is told that there is no such team, a member without the role that
  // he may not, and a creator succeeds.
  for (const [name, status] of [
    ["guest", 404],
    ["viewer", 403],
    ["creator", 200],
  ] as const) {
    assert.equal((await (await signIn(name))("POST", "/ws/user/bookmark/v4/save", entry)).statusCode, status, name);
  }
});

test("codes and addresses go only to those whose screens show them", async () => {
  const xr_devices = { device_registration_code: "VR-1234" };
  const teams = db.table<Organization>("organization");
  // Puts a known registration code into the team, so that the answers can be searched for it.
  teams.update(demoTeam.id, { details: { ...demoTeam.details, xr_devices } });
  const invite = { organization: demoTeam.id, key: "key", role: 1, status: "pending", inviter: 1, sent: Date.now() };
  db.table(INVITES).set(998, { ...invite, id: 998, email: "guest@example.org" });
  // A session that belongs to the team as a whole and to no user, opened with the partner token.
  const [{ value }] = (
    await server.inject({
      method: "POST",
      url: "/ws/organization/sign/in",
      payload: { group_quen_osptok: DEMO_PARTNER_TOKEN },
    })
  ).cookies;
  // Takes a method so that it can be called like the functions from signIn, but leaves it unused,
  // as inject asks with GET by default.
  const wholeClass = (_method: string, url: string) => server.inject({ url, cookies: { session: value } });
  const paths = [
    "/ws/user/profile",
    "/ws/organization/profile",
    `/ws/organization/users?group_id=${demoTeam.id}`,
    `/ws/organization/invite?group_id=${demoTeam.id}`,
    "/ws/organization/join/requests",
    `/ws/organization/xrdevices?organization_id=${demoTeam.id}`,
    "/ws/user/join/requests/eligibility",
    "/ws/user/message?type=join_group_through_domain_alert",
    "/ws/search/bookmarks/enterprise",
  ];
  // After the name stands what this person's answers must contain, in the order of the list that
  // is filtered below, since deepEqual compares the order too. The administrator sees all five,
  // the creator no registration code and no "mina@", the rest none.
  const people: [string, ...seen: string[]][] = [
    ["admin", demoTeam.group_code, "VR-1234", "jonas@", "noor@", "mina@"],
    ["creator", demoTeam.group_code, "jonas@", "noor@"],
    ["viewer"],
    ["guest"],
    ["class"],
  ];
  for (const [name, ...seen] of people) {
    const ask = name === "class" ? wholeClass : await signIn(name);
    const answers = await Promise.all(paths.map((path) => ask("GET", path)));
    // One's own address may be shown, so it is cut out before the search.
    const text = answers.map(({ body }) => body.replaceAll(`${name}@`, "")).join();
    // Proves that the answers hold something about the team. Without it, a row that expects no
    // secrets would also pass on nothing but errors.
    assert.match(text, /Anatomy Lab/, name);
    const found = [demoTeam.group_code, "VR-1234", "jonas@", "noor@", "mina@"].filter((secret) =>
      text.includes(secret),
    );
    assert.deepEqual(found, seen, name);
    // Whoever should see none of the listed secrets must see no other mail address either.
    if (!seen.length) assert.doesNotMatch(text, /\w@\w/, name);
  }
  // Both the code and the invitation were made for this test and would otherwise stay for the
  // following ones.
  teams.set(demoTeam.id, demoTeam);
  db.table(INVITES).delete(998);
});

test("only the application's own requests sign anybody out", async () => {
  const payload = { email: "viewer@example.org", password: PASSWORD };
  const [{ value }] = (await server.inject({ method: "POST", url: "/ws/user/sign/in", payload })).cookies;
  const request = (url: string, site: string, target: string) =>
    server.inject({
      url,
      cookies: { session: value },
      headers: { "sec-fetch-site": site, "sec-fetch-dest": target },
    });
  const isSignedIn = async () =>
    (await request("/ws/product/account/is/signed-in", "same-origin", "empty")).json().signed_in;
  // The three cases share one session, so the one that succeeds has to come last. An image on a
  // page of the same origin is refused as well, because a picture's address can be chosen by
  // whoever wrote the content.
  for (const [site, target, status] of [
    ["same-origin", "image", 403],
    // A page on another port of this host.
    ["same-site", "empty", 403],
    ["same-origin", "empty", 200],
  ] as const) {
    assert.equal((await request("/ws/user/sign/out", site, target)).statusCode, status, `${site}, ${target}`);
    // A refusal must leave the session alive; after status 200 it must be gone.
    assert.equal(await isSignedIn(), status !== 200);
  }
});

test("other sites frame the viewer's pages only", async () => {
  // A page counts as open to framing when its answer has no content-security-policy header at all.
  const mayFrame = async (url: string) => !(await server.inject(url)).headers["content-security-policy"];
  for (const url of ["/view?id=a", "/viewer/?m=femur", "/widgets/quiz"]) assert.ok(await mayFrame(url), url);
  // "/viewers" is here because it merely begins like "/viewer": the rule must look at whole
  // segments.
  for (const url of ["/", "/account/team", "/viewers", "/index.html", "/ws/user/password/new?token=a"])
    assert.ok(!(await mayFrame(url)), url);
});

test("a model with odd tags is listed, and strangers don't learn its author's address", async () => {
  const creator = await signIn("creator");
  // The number 5 stands where a list of tags is expected, and saving accepts it.
  const { id } = (
    await creator("POST", "/ws/user/bookmark/v4/save", { name: "Odd", index: { ...story, tags: 5 } })
  ).json();
  // The author finds the model in the private list, address included, which shows that the address
  // is there to be withheld below.
  assert.match((await creator("GET", "/ws/search/bookmarks/private?q=odd")).body, /creator@example.org/);
  // Asked without a cookie, so as a stranger who knows the id.
  const { statusCode, body } = await server.inject(`/ws/search/bookmarks?eid=${id}`);
  assert.deepEqual([statusCode, body.includes("@")], [200, false]);
});

test("requests from another port or for another host are refused, and so is what is too large", async () => {
  const post = async (headers: Record<string, string>, analytic_type = "link") =>
    (await server.inject({ method: "POST", url: "/ws/user/analytics", headers, payload: { analytic_type } }))
      .statusCode;
  // Host and origin agree down to the port. The next line differs in the port alone, and that is
  // enough for a refusal.
  assert.equal(await post({ host: "localhost:4300", origin: "http://localhost:4300" }), 200);
  assert.equal(await post({ host: "localhost:4300", origin: "http://localhost:8000" }), 403);
  assert.equal(await post({ host: "evil.example" }), 403);
  assert.equal(await post({}, "x".repeat(100_000)), 413);
  // Every request that looks a user up reads all of them.
  const payload = { email: "long@example.org", password: PASSWORD, first_name: "x".repeat(100_000) };
  assert.equal((await server.inject({ method: "POST", url: "/ws/user/sign/up", payload })).statusCode, 413);
});

test("a video is uploaded once, by the user who asked", async () => {
  const [creator, admin] = [await signIn("creator"), await signIn("admin")];
  const { urls } = (await creator("POST", "/ws/mc/video/upload/authorize", { filename: "a.mp4" })).json();
  const statuses = [];
  // The order matters: the administrator's refused attempt must not use up the address, the
  // creator's first upload does, and his second is refused like a stranger's.
  for (const user of [admin, creator, creator])
    statuses.push((await user("PUT", urls.upload_url, Buffer.from("video"))).statusCode);
  assert.deepEqual(statuses, [403, 200, 403]);
});

test("an uploaded page is refused, and one that is stored runs no script", async () => {
  const creator = await signIn("creator");
  // The last ending decides, in upper or lower case: "talk.mp4.svg" is no video, and a dot at the
  // end doesn't hide the html before it.
  for (const [filename, status] of [
    ["talk.MOV", 200],
    ["talk.html", 400],
    ["talk.mp4.svg", 400],
    ["talk.html.", 400],
  ] as const)
    assert.equal((await creator("POST", "/ws/mc/video/upload/authorize", { filename })).statusCode, status, filename);
  // Written straight into the folder, since the route above would refuse such a name.
  mkdirSync(join(folder, "uploads"), { recursive: true });
  writeFileSync(join(folder, "uploads/talk.html"), "<script></script>");
  // A bare sandbox directive, without allow-scripts, makes the browser run no script on the page.
  assert.match(String((await server.inject("/umedia/talk.html")).headers["content-security-policy"]), /^sandbox;/);
});

test("a change or sign-out meant for one user never reaches the account of another", async () => {
  const [viewer, creator] = [await signIn("viewer"), await signIn("creator")];
  const [own, other] = [await viewer("GET", "/ws/user/profile"), await creator("GET", "/ws/user/profile")];
  // Always sent with the viewer's cookie. The header names the user whom the sender believes to be
  // signed in, and a mismatch with the session gives 401.
  const rename = async (user: string) =>
    (await viewer("POST", "/ws/user/profile", { first_name: "Vera" }, { "x-user": user })).statusCode;
  assert.equal(await rename(other.json().eid), 401);
  assert.equal(await rename(own.json().eid), 200);
  // Neither sign-out names the viewer, so the session must survive both; the rename that follows
  // proves it.
  for (const eid of [other.json().eid, demoTeam.eid])
    await viewer("GET", "/ws/user/sign/out", undefined, { "x-user": eid });
  assert.equal(await rename(own.json().eid), 200);
  await viewer("GET", "/ws/user/sign/out", undefined, { "x-user": own.json().eid });
  assert.equal(await rename(own.json().eid), 401);
});

test("a class that signed in as a whole signs out, also when its team was closed", async () => {
  const payload = { group_quen_osptok: DEMO_PARTNER_TOKEN };
  const teams = db.table<Organization>("organization");
  // The open team has to come first, because signing in needs a team that exists.
  for (const isClosed of [false, true]) {
    const [cookie] = (await server.inject({ method: "POST", url: "/ws/organization/sign/in", payload })).cookies;
    const request = (url: string) =>
      server.inject({ url, cookies: { session: cookie.value }, headers: { "x-user": demoTeam.eid } });
    // Removed after signing in and before signing out, so the session outlives its team.
    if (isClosed) teams.delete(demoTeam.id);
    await request("/ws/organization/sign/out");
    assert.equal((await request("/ws/product/account/is/signed-in")).json().signed_in, false);
  }
  // The second round deleted the team, and later tests share a model with it.
  teams.set(demoTeam.id, demoTeam);
});

test("a repeated request to save a new model makes no second one", async () => {
  const creator = await signIn("creator");
  const save = async (name: string, attempt: string, group_access: object[] = []) => {
    const entry = { name, index: story, group_access };
    return (await creator("POST", "/ws/user/bookmark/v4/save", entry, { "idempotency-key": attempt })).json().id;
  };
  const id = await save("First", "a", [{ group_id: demoTeam.id, visibility: "1" }]);
  // The same key brings back the same id although the name differs, so the key alone marks a
  // repetition. A new key makes a new model.
  assert.equal(await save("Second", "a"), id);
  assert.notEqual(await save("Second", "b"), id);
  const { title, group_access } = (await creator("GET", `/ws/search/bookmarks?eid=${id}`)).json().bookmark_info;
  // The repeated request isn't merely ignored: its name replaces the first one, and its empty list
  // withdraws the share with the demo team.
  assert.deepEqual({ title, group_access }, { title: "Second", group_access: [] }, "as the last request says");
});

test("a save replaces the version that its author has seen, never a newer one", async () => {
  const creator = await signIn("creator");
  const { id: eid } = (await creator("POST", "/ws/user/bookmark/v4/save", { name: "Shared", index: story })).json();
  const { update_date_time: seen } = (await creator("GET", `/ws/search/bookmarks?eid=${eid}`)).json().bookmark_info;
  // Versions here are times of saving. The pause makes sure that the first update gets a later
  // time than the one seen, or the second could pass as current.
  await new Promise((resolve) => setTimeout(resolve, 2));
  const update = async (headers: object) =>
    (await creator("POST", "/ws/user/bookmark/v4/update", { eid, name: "Shared" }, headers)).statusCode;
  // The array is evaluated from left to right: the first update fits the version seen, the second
  // brings the same one after it has been replaced, and the third names none. The last two get
  // 412.
  assert.deepEqual(
    [await update({ "x-version": seen }), await update({ "x-version": seen }), await update({})],
    [200, 412, 412],
  );
  const admin = await signIn("admin");
  const replace = async (revision: string, replaced = "") =>
    (await admin("PUT", "/cdb/content/modules/demos/a.json", { ...story, revision }, { "x-version": replaced }))
      .statusCode;
  // An empty version is right for a file that doesn't exist yet. Then "b" replaces "a"; "c" still
  // names "a" while "b" is stored, and the last names nothing although a file is there.
  assert.deepEqual(
    [await replace("a"), await replace("b", "a"), await replace("c", "a"), await replace("c")],
    [200, 200, 412, 412],
  );
});

test("a new password ends the user's other sessions", async () => {
  // Two sessions of the same user, of which the one that changes the password stays.
  const [here, elsewhere] = [await signIn("viewer"), await signIn("viewer")];
  const change = { current_password: PASSWORD, new_password: "another-one", confirm_new_password: "another-one" };
  // The viewer's password stays changed, so a test that signs in as viewer has to stand above this
  // one.
  await here("POST", "/ws/user/password/change", change);
  assert.equal((await here("GET", "/ws/user/profile")).statusCode, 200);
  assert.equal((await elsewhere("GET", "/ws/user/profile")).statusCode, 401);
});
