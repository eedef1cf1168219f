/*
 * Runs a whole platform on a local port over a temporary folder and drives it through HTTP as
 * several people, to check invitations, join requests, roles, collections, search and what remains
 * when members or teams go. `person` returns a function that sends requests with one person's
 * cookie, and `signUp` makes a verified account first. Mailed keys and codes are read from the
 * lines the platform logs, and some states are written straight into its database. The tests share
 * this platform and run one after another, so members, settings and accounts from earlier tests
 * are still there in later ones.
 */
import assert from "node:assert/strict";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { type Organization, type User, findUser, organizationsOf } from "./accounts.ts";
import type { StoredBookmark } from "./saved-models.ts";
import { type Platform, createPlatform } from "./server.ts";
import { ADMIN, INVITES, type Invite } from "./teams.ts";

const folder = mkdtempSync(join(tmpdir(), "teams-"));
const content = join(folder, "content");
/**
 * Mailed links and codes turn up here as logged lines. Tests read the last entry, so they have to
 * do it right after the request that causes the mail.
 */
const printed: string[] = [];
let platform: Platform;
let address: string;

before(async () => {
  // One module is all the content there is. The collection test finds it by its path, the search
  // test by its name and tags.
  mkdirSync(join(content, "modules/production/maleAdult"), { recursive: true });
  writeFileSync(
    join(content, "modules/production/maleAdult/heart.json"),
    '{"displayName":"Heart","tags":["animated","Cardiology"],"chapters":[]}',
  );
  const log = (line: string) => printed.push(line);
  platform = await createPlatform({ data: join(folder, "data"), content, demoPassword: "secret-password", log });
  // Port 0 lets the system pick a free one, so the address is known only once `listen` has
  // resolved.
  address = await platform.server.listen({ host: "127.0.0.1", port: 0 });
});
after(async () => {
  // The server closes first, since its data lies in the folder that is deleted next.
  await platform.server.close();
  rmSync(folder, { recursive: true, force: true });
});

/**
 * `never` fits every type, so a test can pass a field on or cast it freely. A misspelt field
 * therefore shows only at run time.
 */
type Answer = Record<string, never>;

/** A person at the browser: keeps the session, and fails where the status isn't the expected one. */
async function person(email: string, password = "secret-password") {
  // Lives as long as the returned function, so two calls of `person` act like two separate
  // browsers, even for the same address.
  let cookie = "";
  const ask = async (method: string, path: string, body?: object, expected = 200): Promise<Answer> => {
    // Spreading `undefined` adds nothing, so a request without a body names no content type
    // either.
    const answer = await fetch(address + path, {
      method,
      headers: { cookie, ...(body && { "content-type": "application/json" }) },
      body: body && JSON.stringify(body),
    });
    // Keeps the name and value of the first cookie that is set: "session=abc; Path=/" becomes
    // "session=abc". An answer that sets none leaves the former cookie in use.
    cookie = answer.headers.getSetCookie()[0]?.split(";")[0] ?? cookie;
    // Read before the status is checked, so that a failing assertion can show what the server
    // said.
    const text = await answer.text();
    assert.equal(answer.status, expected, `${method} ${path}: ${text}`);
    return JSON.parse(text) as Answer;
  };
  // An empty address skips the sign-in and gives a visitor without a session.
  if (email) await ask("POST", "/ws/user/sign/in", { email, password });
  return ask;
}

/**
 * The team that exists from the start. Requests that take a `group_eid` call the same team "o1".
 */
const teamId = 1;

test("a team's administrator invites somebody, who signs up into the team with the given role", async () => {
  const admin = await person("admin@example.org");
  // One address that can be invited, one that is turned down and one that isn't an address. The
  // request as a whole still answers 200, with a status for each entry in the order they were
  // sent. Role 1 is the viewer and role 2 the creator, by the names that tests below get back.
  const invite_emails = [
    { user_email: "new@example.org", role_id: 1 },
    { user_email: "creator@example.org", role_id: 1 },
    { user_email: "nobody", role_id: 1 },
  ];
  const { results_summary } = await admin("POST", "/ws/organization/invite", { group_eid: "o1", invite_emails });
  const statuses = (results_summary["messages"] as { status: string }[]).map(({ status }) => status);
  assert.deepEqual(statuses, ["success", "error", "error"]);

  // The first entry alone succeeded, so the last logged line is its mail, and the key in that link
  // stands for the invitation from here on.
  const key = /group_invite=([\w-]+)/.exec(printed.at(-1) ?? "")?.[1];
  // Invited again: the first mail's link goes on to work.
  await admin("POST", "/ws/organization/invite", { group_eid: "o1", invite_emails: invite_emails.slice(0, 1) });
  // The limit counts entries per request: 1000 pass and 1001 are refused as a whole. The repeated
  // entry is the one that fails anyway, so the large request invites nobody.
  for (const [length, status] of [
    [1000, 200],
    [1001, 400],
  ] as const) {
    const many = { group_eid: "o1", invite_emails: Array.from({ length }, () => invite_emails[2]) };
    await admin("POST", "/ws/organization/invite", many, status);
  }
  const visitor = await person("");
  const profile = await visitor("GET", `/ws/organization/public/profile?group_invite_key=${key}`);
  assert.equal(profile["name"], "Anatomy Lab");
  const form = { email: "new@example.org", password: "long enough", first_name: "Nele", last_name: "Wolf" };
  // A wrong key refuses the whole sign-up instead of making an account without a team. The same
  // form goes through below with the right key.
  await visitor("POST", "/ws/user/sign/up", { ...form, group_invite_key: "wrong" }, 400);
  // Somebody to whom the mail was passed on doesn't use up the invitation.
  const friend = { ...form, email: "friend-of-new@example.org", group_invite_key: key };
  await (
    await person("")
  )("POST", "/ws/user/sign/up", friend);
  // Comes after the friend's sign-up with the same key, so it would fail if the key had been spent
  // by an address other than the invited one.
  await visitor("POST", "/ws/user/sign/up", { ...form, group_invite_key: key });
  const { users } = await admin("GET", `/ws/organization/users?group_id=${teamId}`);
  const added = (users as { user_email: string; user_role: { role_id: number } }[]).find(
    ({ user_email }) => user_email === form.email,
  );
  assert.equal(added?.user_role.role_id, 1);
});

test("somebody from the team's domain asks to join and is let in", async () => {
  const guest = await person("guest@example.org");
  const { eligible_orgs_count } = await guest("GET", "/ws/user/join/requests/eligibility");
  // The guest's address ends in example.org, and one team takes people from that domain at this
  // point. A later test opens a second team to it and counts two.
  assert.equal(eligible_orgs_count, 1);
  const { join_request_key } = await guest("POST", "/ws/user/join/requests", { organization_id: teamId });
  // Having asked to join gives no view of the team's requests.
  await guest("GET", "/ws/organization/join/requests", undefined, 403);

  const admin = await person("admin@example.org");
  // The administrator picks the role while accepting. Role 2 shows up as "Creator" in the guest's
  // profile.
  const join_requests_accept = [{ join_request_key, user_role_id: 2 }];
  await admin("POST", "/ws/organization/join/requests", { join_requests_accept });
  const { organizations } = await guest("GET", "/ws/user/profile");
  assert.equal(organizations[0]!["user_role"]["role_name"], "Creator");
  // Another administrator's page may still list the request.
  await admin("POST", "/ws/organization/join/requests", { join_requests_accept });
  // Accepting a second time answers 200, but denying somebody who has already been let in is a
  // conflict.
  await admin("POST", "/ws/organization/join/requests", { join_requests_deny: [join_request_key] }, 409);
});

test("roles limit what members do, and a team never loses its last administrator", async () => {
  const viewer = await person("viewer@example.org");
  const admin = await person("admin@example.org");
  const { id } = await admin("GET", "/ws/user/profile");
  // Would turn the administrator into a viewer. The viewer may not send it at all (403), while the
  // administrator may but is the last one (409).
  const update_users = [{ user_id: id, role_id: 1 }];
  await viewer("POST", "/ws/organization/users", { group_id: teamId, update_users }, 403);
  await viewer("POST", "/ws/organization/update", { group_id: teamId, account_name: "Mine" }, 403);
  await admin("POST", "/ws/organization/users", { group_id: teamId, update_users }, 409);
  // Leaving is the other way to lose the last administrator and gets the same 409 as the change of
  // role.
  await admin("POST", "/ws/organization/user/leave", { group_id: teamId }, 409);
  await admin("GET", "/ws/organization/users?group_id=99", undefined, 404);
  // Somebody who is in a team already can't found another one.
  await admin("POST", "/ws/organization/create", { account_name: "A second team" }, 409);
  await admin("POST", "/ws/organization/update", { group_id: teamId, account_name: "x".repeat(10_000) }, 413);
});

test("settings that a screen doesn't send stay, and the default role is kept whole", async () => {
  const admin = await person("admin@example.org");
  // Leaves out the purpose on purpose: it has to keep its former value, "Education". The default
  // role goes in as an id and comes back as an object with its name. Nothing resets these
  // settings, so team 1 keeps Viewer as its default role in the tests below.
  const account_settings = [
    { account_field: { value: "Other", description: "Forensics" } },
    { default_user_role_id: 1 },
  ];
  await admin("POST", "/ws/organization/update", { group_id: teamId, account_settings });
  const { organizations } = await admin("GET", "/ws/user/profile");
  const attributes = organizations[0]!["group_attributes"] as { name: string; value: unknown; value_desc?: string }[];
  const valueOf = (name: string) => attributes.find((attribute) => attribute.name === name);
  assert.equal(valueOf("account_purpose")?.value, "Education");
  assert.equal(valueOf("account_field")?.value_desc, "Forensics");
  assert.equal((valueOf("default_user_role")?.value as { role_name: string }).role_name, "Viewer");
});

test("a team's logo may be any picture that the upload field takes", async () => {
  const admin = await person("admin@example.org");
  const setLogo = async (type: string, bytes: number, status = 200) => {
    // The bytes are zeros, and they pass as a PNG. What decides here is the type that is named and
    // the size after decoding.
    const image_src = `data:image/${type};base64,${Buffer.alloc(bytes).toString("base64")}`;
    const account_logo = { default: { delete: "0", image_type: type, image_src } };
    await admin("POST", "/ws/organization/update", { group_id: teamId, account_logo }, status);
  };
  const megabyte = 1024 * 1024;
  // The limit includes its last byte: 15 × 1,048,576 = 15,728,640 bytes pass, and one more is a
  // 413. In base64 the allowed picture takes 20,971,520 characters, so this path has to accept a
  // large request although it refuses a team name of 10,000 characters.
  await setLogo("png", 15 * megabyte);
  await setLogo("png", 15 * megabyte + 1, 413);
  await setLogo("svg+xml", 100);
  await setLogo("html", 100, 415);
});

test("a collection holds the platform's and people's models, in the team's order", async () => {
  const admin = await person("admin@example.org");
  const list = "/ws/organization/collection";
  const { collection_id } = await admin("POST", list, { group_id: teamId, collection_name: "Hearts" });
  // The id is the path of the module's file below "modules", without ".json".
  const content_list = [{ content_type: "module", content_id: "production/maleAdult/heart" }];
  await admin("POST", `${list}/content`, { group_id: teamId, add_content: [{ collection_id, content_list }] });
  const found = await admin("GET", `${list}?group_id=${teamId}&collection_id=${collection_id}&include_content=1`);
  // This answer is a list rather than an object, hence the cast by way of `unknown`. The title in
  // it comes from `displayName` in the module's file.
  const [{ collection_content }] = found as unknown as [{ collection_content: { title: string }[] }];
  assert.equal(collection_content[0]?.title, "Heart");
  // Saved without `group_access`, so the team has no part in it.
  const mine = { name: "Mine", index: { chapters: [] } };
  const { id: unshared } = await admin("POST", "/ws/user/bookmark/v4/save", mine);
  // The administrator's own unshared model and an id that doesn't exist get the same 404. Owning a
  // model isn't enough to put it in the team's collection.
  for (const content_id of [unshared, "deleted"]) {
    const add_content = [{ collection_id, content_list: [{ content_id }] }];
    await admin("POST", `${list}/content`, { group_id: teamId, add_content }, 404);
  }

  // Of a model that isn't shared any more, only whoever names it learns of the entry, to take it out.
  const entry = { name: "Shared", index: { chapters: [] }, group_access: [{ group_id: teamId, visibility: "1" }] };
  const { id: content_id } = await admin("POST", "/ws/user/bookmark/v4/save", entry);
  const add_content = [{ collection_id, content_list: [{ content_id }] }];
  await admin("POST", `${list}/content`, { group_id: teamId, add_content });
  // Takes the sharing back directly in the database, so that the collection still holds its entry
  // for a model the viewer may no longer see.
  platform.db.table<StoredBookmark>("bookmark").update(content_id, { access: [] });
  const viewer = await person("viewer@example.org");
  const read = async (query: string) =>
    JSON.stringify(await viewer("GET", `${list}?group_id=${teamId}&include_content=1${query}`));
  // The plain listing must not even contain the id. Asked for by that id, the answer does give
  // `collection_content_id`, which names the entry.
  assert.doesNotMatch(await read(""), new RegExp(content_id));
  assert.match(await read(`&content_id=${content_id}`), /collection_content_id/);
  await admin("DELETE", list, { group_id: teamId, collection_id });
  // The second request finds nothing left to delete.
  await admin("DELETE", list, { group_id: teamId, collection_id }, 404);
});

test("a search finds models by words and tags", async () => {
  const visitor = await person("");
  const count = async (query: string) => (await visitor("GET", `/search/ai?${query}`))["results"]["length"];
  // Tags are quoted and joined by a plus sign, which has to be encoded because a bare one in a
  // query is read as a blank. The module is found by "live" although its file says "animated".
  assert.equal(await count(`k=heart&t=${encodeURIComponent('"live"+"Cardiology"')}`), 1);
  // The first tag fits and the second doesn't, which gives no result: a model needs all the tags
  // asked for.
  assert.equal(await count(`k=heart&t=${encodeURIComponent('"live"+"Dentistry"')}`), 0);
  assert.equal(await count("k=liver&t="), 0);
  // An empty `t` is accepted above, but a search without `k` is refused.
  await visitor("GET", "/search/ai?t=live", undefined, 400);
  // The same module again, with the parts of its path joined by dots and ".json" kept at the end.
  const { results } = await visitor("GET", "/search/conditions?q=Condition.content.production.maleAdult.heart.json");
  assert.equal((results as unknown as { module_name: string }[])[0]?.module_name, "heart");
});

test("a shared picture opens for everybody, and nothing but a picture is kept", async () => {
  const admin = await person("admin@example.org");
  const image = (type: string) => ({ image_src: `data:image/${type};base64,aGVsbG8=`, image_type: type });
  const { url } = await admin("POST", "/ws/user/image/v1-0", image("png"));
  // A bare `fetch` sends no cookie, so this shows that the link works without a session. Comparing
  // the text shows that the bytes come back unchanged.
  assert.equal(await (await fetch(url as string)).text(), "hello");
  // SVG is refused here although a team's logo may be one.
  await admin("POST", "/ws/user/image/v1-0", image("svg+xml"), 415);
  await (
    await person("")
  )("POST", "/ws/user/image/v1-0", image("png"), 401);

  // The answer's id is enough to ask for the entry again, and an unknown id is a 404.
  const { id } = await admin("POST", "/ws/user/analytics", { analytic_type: "share.widget.link" });
  await admin("GET", `/ws/user/analytics?analytic_id=${id}`);
  await admin("GET", "/ws/user/analytics?analytic_id=unknown", undefined, 404);
});

test("joining by code ends what was pending, and a removed member keeps their models", async () => {
  const admin = await person("admin@example.org");
  const newcomer = await signUp("newcomer@example.org");
  // The newcomer is now expected in two ways, by an invitation and by their own request. Joining
  // by code has to settle both.
  const invite_emails = [{ user_email: "newcomer@example.org", role_id: 1 }];
  await admin("POST", "/ws/organization/invite", { group_eid: "o1", invite_emails });
  const { join_request_key } = await newcomer("POST", "/ws/user/join/requests", { organization_id: teamId });
  // As people type it.
  await newcomer("POST", "/ws/organization/user/add", { group_code: "heart 42 " });
  // There is nothing left to withdraw once the request was settled by joining.
  await newcomer("DELETE", "/ws/user/join/requests", { join_request_key }, 409);
  // Neither the list of requests nor that of invitations may still mention the address.
  for (const path of ["/ws/organization/join/requests", `/ws/organization/invite?group_id=${teamId}`]) {
    assert.doesNotMatch(JSON.stringify(await admin("GET", path)), /newcomer@/, path);
  }

  // An administrator's page may still list the request, and offers the role that is to be given.
  const getRole = async () => (await newcomer("GET", "/ws/user/profile"))["organizations"][0]!["user_role"]["role_id"];
  // Accepting the settled request still sets the role of somebody who has joined. Two different
  // roles in turn prove that each request takes effect, which a single one could match by chance.
  for (const user_role_id of [1, 2]) {
    const join_requests_accept = [{ join_request_key, user_role_id }];
    await admin("POST", "/ws/organization/join/requests", { join_requests_accept });
    assert.equal(await getRole(), user_role_id);
  }

  const user_id = (await newcomer("GET", "/ws/user/profile"))["id"];
  const group_access = [{ group_id: teamId, group_name: "Anatomy Lab", visibility: "1" }];
  const index = { chapters: [] };
  const { id } = await newcomer("POST", "/ws/user/bookmark/v4/save", { name: "Kept", index, group_access });
  // Names a receiver for the models who doesn't exist, which is a 404.
  const handOver = [{ user_id, group_bookmarks: { transfer_user_id: "nobody" } }];
  await admin("POST", "/ws/organization/users", { group_id: teamId, remove_users: handOver }, 404);
  // Without a receiver the models stay with the removed member. The id goes as text here, which is
  // accepted as well as a number.
  await admin("POST", "/ws/organization/users", { group_id: teamId, remove_users: [{ user_id: String(user_id) }] });
  const { results } = await newcomer("GET", "/ws/search/bookmarks/private?is_owner=1");
  const [kept] = results as unknown as { id: string; group_access: object[] }[];
  // The model is still its owner's, but the team's access to it is gone.
  assert.deepEqual([kept?.id, kept?.group_access], [id, []]);
});

test("whoever is in a team can't ask another one to take them in", async () => {
  const admin = await person("admin@example.org");
  const founder = await signUp("settled@example.org");
  const { join_request_key } = await founder("POST", "/ws/user/join/requests", { organization_id: teamId });
  // Founding a team drops the request that is still open elsewhere. Accepting it then is a 404,
  // unlike for the newcomer above, who had joined the very team that was asked.
  await founder("POST", "/ws/organization/create", { account_name: "Own" });
  // An administrator's page may still list the request.
  const join_requests_accept = [{ join_request_key, user_role_id: 1 }];
  await admin("POST", "/ws/organization/join/requests", { join_requests_accept }, 404);
  await founder("POST", "/ws/user/join/requests", { organization_id: teamId }, 409);
});

test("an invitation ends with its sender's right to send it", async () => {
  const admin = await person("admin@example.org");
  const former = await signUp("former@example.org");
  await former("POST", "/ws/organization/user/add", { group_code: "HEART42" });
  const user_id = (await former("GET", "/ws/user/profile"))["id"];
  const giveRole = (role_id: number) => ({ update_users: [{ user_id, role_id }] });
  // Sends one invitation and returns the path that shows whether its link still works: 200 while
  // it does, 404 once it has ended. The key comes from the last logged line, so calls have to be
  // awaited one by one.
  const invite = async (ask: typeof admin, user_email: string, role_id: number) => {
    await ask("POST", "/ws/organization/invite", { group_eid: "o1", invite_emails: [{ user_email, role_id }] });
    return `/ws/organization/public/profile?group_invite_key=${/group_invite=([\w-]+)/.exec(printed.at(-1)!)![1]}`;
  };
  const links: [link: string, status: number][] = [];
  // The sender loses the right to invite in two ways: first by becoming a creator, then by being
  // removed from the team.
  for (const end of [giveRole(2), { remove_users: [{ user_id }] }]) {
    // Makes the sender an administrator at the start of each round, since the first round ends
    // with a lower role and an invitation with role 3 is to be sent again.
    await admin("POST", "/ws/organization/users", { group_id: teamId, ...giveRole(3) });
    // Only the links of the current round count. Those of the second are still needed after the
    // loop.
    links.length = 0;
    // Those that give no more than the team's code stay, until there is a new one.
    for (const [user_email, role_id, status] of [
      ["second@example.org", 3, 404],
      ["pupil@example.org", 1, 200],
    ] as const)
      links.push([await invite(former, user_email, role_id), status]);
    // As earlier versions stored it.
    links.push([await invite(former, "earlier@example.org", 1), 200]);
    // Takes the code out of the stored invitation. It is then expected to behave like the pupil's:
    // it outlives the sender's right and ends with a new code.
    const invites = platform.db.table<Invite>(INVITES);
    invites.update(invites.find(({ email }) => email === "earlier@example.org")!.id, { code: undefined });
    // All the links work before the sender's role changes, so a 404 afterwards comes from that
    // change.
    for (const [link] of links) await former("GET", link);
    await admin("POST", "/ws/organization/users", { group_id: teamId, ...end });
    for (const [link, status] of links) await former("GET", link, undefined, status);
  }
  // A new code ends the two links that had outlived their sender's removal.
  await admin("POST", "/ws/organization/generate/groupcode", { group_id: teamId });
  for (const [link] of links) await former("GET", link, undefined, 404);

  // The former member is let back in by an invitation as a creator, and joins by naming the team
  // instead of its code.
  await invite(admin, "former@example.org", 2);
  await former("POST", "/ws/organization/user/add", { group_eid: "o1" });
  const link = await invite(former, "pupil@example.org", 1);
  // A new code alone doesn't end a link whose sender is still in the team.
  await admin("POST", "/ws/organization/generate/groupcode", { group_id: teamId });
  await former("GET", link);
  await admin("POST", "/ws/organization/users", { group_id: teamId, remove_users: [{ user_id }] });
  // The same kind of link outlived the sender's removal in the loop above. Here the code has
  // changed since it was sent, so the removal ends it.
  await former("GET", link, undefined, 404);

  // Those of a member who left can be sent again, whatever has changed in the team since.
  await invite(admin, "former@example.org", 3);
  await former("POST", "/ws/organization/user/add", { group_eid: "o1" });
  // Role 3 is more than the team's code gives, so this link ends as soon as its sender leaves.
  const shut = await invite(former, "successor@example.org", 3);
  await former("POST", "/ws/organization/user/leave", { group_id: teamId });
  await former("GET", shut, undefined, 404);
  await admin("POST", "/ws/organization/generate/groupcode", { group_id: teamId });
  const { invites } = await admin("GET", `/ws/organization/invite?group_id=${teamId}`);
  const listed = (invites as { invite_status: string; invitee_user: { user_email: string } }[]).find(
    ({ invitee_user }) => invitee_user.user_email === "successor@example.org",
  );
  // The ended invitation stays in the administrator's list, marked as expired.
  assert.equal(listed?.invite_status, "expired");
  // Inviting the address again revives the old invitation: the key is the same, so the link in the
  // first mail works again.
  assert.equal(await invite(admin, "successor@example.org", 3), shut);
  await former("GET", shut);
  // Later tests join with this code, and the test has replaced it several times.
  platform.db.table<Organization>("organization").update(teamId, { group_code: "HEART42" });
});

test("an administrator hears of a member who left only if there were models to take over", async () => {
  const admin = await person("admin@example.org");
  const leaver = await signUp("leaver@example.org");
  await leaver("POST", "/ws/organization/user/add", { group_code: "HEART42" });
  await leaver("POST", "/ws/organization/user/leave", { group_id: teamId });
  // The whole list has to be empty, so an earlier test that leaves this administrator a notice
  // would make this one fail.
  assert.deepEqual((await admin("GET", "/ws/user/notices"))["notices"], []);
});

test("whoever deletes their account leaves no request behind, and no team without members", async () => {
  const founder = await signUp("alone@example.org");
  const { group_id } = await founder("POST", "/ws/organization/create", { account_name: "Alone" });
  // Opens the new team to the same domain as team 1, which is why somebody at example.org can
  // choose between two.
  await founder("POST", "/ws/organization/join/domains", { email_domains: ["example.org"] });
  const asking = await signUp("fickle@example.org");
  const eligible = async () => (await asking("GET", "/ws/user/join/requests/eligibility"))["eligible_orgs"] as object[];
  assert.equal((await eligible()).length, 2);
  // The founder is the only member, so the team closes with the account and just team 1 is left to
  // ask.
  await founder("POST", "/ws/user/profile/delete", {});
  assert.equal((await eligible()).length, 1, `the team ${group_id} is closed`);

  await asking("POST", "/ws/user/join/requests", { organization_id: teamId });
  await asking("POST", "/ws/user/profile/delete", {});
  const admin = await person("admin@example.org");
  const { join_requests } = await admin("GET", "/ws/organization/join/requests");
  const names = (join_requests as { request_user: { user_email: string } }[]).map(
    (entry) => entry.request_user.user_email,
  );
  // Looks for an entry without an address, as a request would have whose account is gone.
  assert.ok(!names.includes(""), names.join(", "));
});

test("a full team's code leaves no account behind", async () => {
  const teams = platform.db.table<Organization>("organization");
  // Kept to put the limit back, as later tests still join this team.
  const { details } = teams.get(teamId)!;
  // The team has more than one member already, so a limit of 1 makes it full. The other details
  // are carried over.
  teams.update(teamId, { details: { ...details, user_limit: 1 } });
  const visitor = await person("");
  const form = { email: "late@example.org", password: "long enough", first_name: "Lara", last_name: "Fox" };
  await visitor("POST", "/ws/user/sign/up", { ...form, group_code: "HEART42" }, 409);
  teams.update(teamId, { details });
  // The same address signs up without a conflict, which shows that the refused attempt made no
  // account.
  await visitor("POST", "/ws/user/sign/up", { ...form, group_code: "HEART42" });
});

test("an account that was never verified joins by code when it signs in", async () => {
  const visitor = await person("");
  const form = { email: "slow@example.org", password: "long enough", first_name: "Sam", last_name: "Low" };
  await visitor("POST", "/ws/user/sign/up", form);
  // No code was confirmed since the sign-up, so the address is still unverified when the team's
  // code comes with the sign-in.
  await visitor("POST", "/ws/user/sign/in", { ...form, group_code: "HEART42" });
  const { id } = findUser(platform.db, form.email)!;
  assert.deepEqual(
    organizationsOf(platform.db, id).map(({ organization }) => organization.id),
    [teamId],
  );
});

test("the models of a closed team stay with their owners, and nobody shares them any more", async () => {
  const founder = await signUp("founder@example.org");
  const { group_id } = await founder("POST", "/ws/organization/create", { account_name: "Short-lived" });
  const group_access = [{ group_id, group_name: "Short-lived", visibility: "1" }];
  await founder("POST", "/ws/user/bookmark/v4/save", { name: "Shared", index: { chapters: [] }, group_access });
  // The token for the class link is written into the database, and the pupil's shared sign-in
  // needs it.
  platform.db.table<Organization>("organization").update(group_id, { partner_token: "short-lived" });
  const pupil = await person("");
  await pupil("POST", "/ws/organization/sign/in", { group_quen_osptok: "short-lived" });
  await founder("DELETE", "/ws/organization/delete", { group_id });
  // The pupil has no account, only a session of the team, which must not outlive it.
  assert.deepEqual(await pupil("GET", "/ws/product/account/is/signed-in"), { signed_in: false });
  const { results } = await founder("GET", "/ws/search/bookmarks/private");
  const own = results as unknown as { title: string; group_access: object[]; tags: string[] }[];
  // Compares the whole list, so the model has to be there exactly once, with neither access nor
  // tags left.
  assert.deepEqual(
    own.map(({ title, group_access: access, tags }) => ({ title, access, tags })),
    [{ title: "Shared", access: [], tags: [] }],
  );
});

test("a code counts until it expires, however often the page that takes it opens", async () => {
  const visitor = await person("");
  const form = { email: "phone@example.org", password: "long enough", first_name: "Pia", last_name: "Hahn" };
  await visitor("POST", "/ws/user/sign/up", form);
  const ask = async () => {
    await visitor("POST", "/ws/user/verification/request", { user_email: form.email });
    return /your code is (\w+)/.exec(printed.at(-1) ?? "")?.[1];
  };
  // The first code is kept while a second is asked for, and the first has to be confirmed. Whether
  // the second mail repeats it isn't checked.
  const verification_code = await ask();
  await ask();
  await visitor("POST", "/ws/user/verification/confirm", { user_email: form.email, verification_code });
});

test("without an administrator nobody gets more of a team than one has left them", async () => {
  const head = await signUp("head@school.example");
  const { group_id } = await head("POST", "/ws/organization/create", { account_name: "School" });
  platform.db.table<Organization>("organization").update(group_id, { partner_token: "class" });
  await head("POST", "/ws/organization/join/domains", { email_domains: ["school.example"] });
  const [{ eid: group_eid, group_code }] = (await head("GET", "/ws/user/profile"))["organizations"] as Answer[];

  type Person = Awaited<ReturnType<typeof signUp>>;
  const join = (pupil: Person) => pupil("POST", "/ws/organization/user/add", { group_code });
  const leave = (pupil: Person) => pupil("POST", "/ws/organization/user/leave", { group_id });
  const change = (body: object) => head("POST", "/ws/organization/users", { group_id, ...body });
  // The answer is 200 even where the single entry is refused, so callers that care have to look at
  // its text.
  const inviteAs = (ask: Person, user_email: string, role_id: number) =>
    ask("POST", "/ws/organization/invite", { group_eid, invite_emails: [{ user_email, role_id }] });
  const invite = (user_email: string) => inviteAs(head, user_email, 1);
  // Each function gives a new account one kind of history with the team. They end without a
  // membership, so that the way tried next is what lets the person in or not.
  const pasts: Record<string, (pupil: Person, user_id: number, email: string) => Promise<unknown>> = {
    new: async () => {},
    invited: (_pupil, _id, email) => invite(email),
    "left as creator": async (pupil) => (await join(pupil), leave(pupil)),
    "left as viewer": async (pupil, user_id) => {
      await join(pupil);
      // The administrator lowers the role before the pupil leaves. Coming back by code must not
      // undo that: it gives 1, where somebody who left as a creator gets 2.
      await change({ update_users: [{ user_id, role_id: 1 }] });
      await leave(pupil);
    },
    removed: async (pupil, user_id) => (await join(pupil), change({ remove_users: [{ user_id }] })),
    // The invitation comes before the refusal and doesn't survive it, so all four ways end in 403.
    // In the last history the invitation comes after the removal, and there it counts.
    refused: async (pupil, _id, email) => {
      await invite(email);
      const { join_request_key } = await pupil("POST", "/ws/user/join/requests", { organization_id: group_id });
      await head("POST", "/ws/organization/join/requests", { join_requests_deny: [join_request_key] });
    },
    "removed, then invited": async (pupil, id, email) => (await pasts["removed"]!(pupil, id, email), invite(email)),
  };
  // Each way is a path and a body, to which the pupil's address is added below. The password is
  // the one that `signUp` gives. The keys' order is that of the columns in `outcomes`.
  const ways = {
    code: ["/ws/organization/user/add", { group_code }],
    invitation: ["/ws/organization/user/add", { group_eid }],
    "class link": ["/ws/user/sign/in", { group_quen_osptok: "class", password: "long enough" }],
    "a colleague's invitation": ["/ws/user/sign/in", { group_invite_key: "colleague's", password: "long enough" }],
  } as const;
  /** The role that each way gives; 0 where an administrator has to invite first. */
  const outcomes: [past: string, code: number, invitation: number, link: number, colleagues: number][] = [
    ["new", 2, 0, 2, 2],
    ["invited", 1, 1, 1, 1],
    ["left as creator", 2, 0, 2, 2],
    ["left as viewer", 1, 0, 1, 1],
    ["removed", 0, 0, 0, 0],
    ["refused", 0, 0, 0, 0],
    ["removed, then invited", 1, 1, 1, 1],
  ];
  const { id: inviter } = await head("GET", "/ws/user/profile");
  // Meant for another address and, as stored below, for an administrator. Its column still equals
  // that of the code: a key that was passed on gives its bearer no more than the code would.
  const colleagues = { key: "colleague's", organization: group_id, inviter, email: "colleague@school.example" };
  for (const [past, ...roles] of outcomes) {
    for (const [index, [path, body]] of Object.values(ways).entries()) {
      const email = `${past.replace(/\W+/g, "-")}-${index}@school.example`;
      const pupil = await signUp(email);
      await pasts[past]!(pupil, (await pupil("GET", "/ws/user/profile"))["id"], email);
      // Stored anew before each try, pending and just sent, so that an earlier pupil's use of it
      // can't change the outcome. The fixed id replaces the former copy.
      platform.db.table(INVITES).set(999, { ...colleagues, id: 999, role: ADMIN, status: "pending", sent: Date.now() });
      // An expected role of 0 stands for a refusal.
      await pupil("POST", path, { ...body, email }, roles[index] ? 200 : 403);
      const [team] = (await pupil("GET", "/ws/user/profile"))["organizations"] as Answer[];
      // Somebody without a team has no first entry, which counts as 0 here.
      assert.equal(team?.["user_role"]["role_id"] ?? 0, roles[index], `${past}: ${Object.keys(ways)[index]}`);
    }
  }

  // A new account at the same address is the same person.
  const email = "removed-0@school.example";
  const form = { email, password: "long enough", first_name: "Nina", last_name: "Berg", group_code };
  // This account comes from the loop above: removed, then turned away when it tried the code.
  const removed = await person(email, form.password);
  await removed("POST", "/ws/user/profile/delete", {});
  // The removal is held against the address, so deleting the account and signing up again with the
  // code doesn't get round it.
  await removed("POST", "/ws/user/sign/up", form, 403);

  // This account joined by code in the loop and is a creator, so what follows shows what a member
  // who isn't an administrator may do with invitations.
  const friend = await person("new-0@school.example", form.password);
  await inviteAs(head, "deputy@school.example", 3);
  // Somebody who was removed can be invited back by an administrator alone.
  assert.match(JSON.stringify(await inviteAs(friend, email, 1)), /Only an administrator/);
  assert.match(JSON.stringify(await inviteAs(friend, "deputy@school.example", 1)), /with a higher role already/);
  await invite("aide@school.example");
  // Run in this order. An administrator has invited the aide with role 1, so the friend may repeat
  // that but not raise it to 2. The friend's own guest has no such invitation and can be raised.
  for (const [address, role, answer] of [
    ["aide", 1, /success/],
    ["aide", 2, /Only an administrator/],
    ["own-guest", 1, /success/],
    ["own-guest", 2, /success/],
  ] as const)
    assert.match(JSON.stringify(await inviteAs(friend, `${address}@school.example`, role)), answer, address);
});

test("a team adds only domains at which an administrator's address was verified", async () => {
  const founder = await signUp("founder@club.example");
  const { group_id } = await founder("POST", "/ws/organization/create", { account_name: "Club" });
  // Brings in a second administrator, from example.org.
  const invite_emails = [{ user_email: "nobody@example.org", role_id: 3 }];
  await founder("POST", "/ws/organization/invite", { group_eid: `o${group_id}`, invite_emails });
  const group_invite_key = /group_invite=([\w-]+)/.exec(printed.at(-1)!)![1];
  const form = { email: "nobody@example.org", password: "long enough", first_name: "No", last_name: "Body" };
  const visitor = await person("");
  // Signs up directly instead of through `signUp`, which would mark the address as verified. The
  // team then has an administrator at example.org, but that domain must still be refused.
  await visitor("POST", "/ws/user/sign/up", { ...form, group_invite_key });
  // The founder's verified address covers its domain and those below it. "nightclub.example"
  // merely ends in the same letters, so the comparison has to respect the dot.
  for (const [domain, status] of [
    ["example.org", 403],
    ["gmail.com", 400],
    ["club.example", 200],
    ["juniors.club.example", 200],
    ["nightclub.example", 403],
  ] as const)
    await founder("POST", "/ws/organization/join/domains", { email_domains: [domain] }, status);
});

/** Somebody with a verified address and no team. */
async function signUp(email: string) {
  const password = "long enough";
  await (
    await person("")
  )("POST", "/ws/user/sign/up", { email, password, first_name: "Nina", last_name: "Berg" });
  // Marks the address as verified in the database, which spares the tests the mailed code.
  platform.db.table<User>("user").update(findUser(platform.db, email)!.id, { verified: true });
  // Signs in with a new cookie after the change; the session used for signing up isn't carried
  // over.
  return person(email, password);
}
