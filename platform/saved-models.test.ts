/*
 * Tests saved models, platform modules and their translations over real HTTP, against a server on
 * a local port with its own content folder. before starts the server and signs four people in; the
 * tests then speak through people, or through the helpers save, list, finish and write, which wrap
 * the common requests. All tests share one database, and several of them compare whole lists, so
 * they delete the models that would show up in a later test's results.
 */
import assert from "node:assert/strict";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import type { StoredBookmark } from "./saved-models.ts";
import { type Platform, createPlatform } from "./server.ts";

/**
 * A value of type never fits wherever another type is expected, so fields of an answer can be
 * compared or passed on without a cast.
 */
type Reply = Record<string, never>;

const folder = mkdtempSync(join(tmpdir(), "models-"));
const content = join(folder, "content");
const story = { displayName: "Heart", chapters: [{ id: "chapter-1" }] };
/**
 * Set in before, so these can be used inside tests and helpers but not while the module loads.
 */
let platform: Platform;
let address: string;
let people: Record<"admin" | "creator" | "viewer" | "guest", Awaited<ReturnType<typeof signIn>>>;

// The steps depend on each other: the sample module is written first, the platform is created on
// that content, and signing in needs the address that listen returns.
before(async () => {
  mkdirSync(join(content, "modules/production"), { recursive: true });
  mkdirSync(join(content, "states/demo"), { recursive: true });
  writeFileSync(join(content, "modules/production/heart.json"), JSON.stringify(story));
  platform = await createPlatform({ data: join(folder, "data"), content, demoPassword: "secret-password" });
  // Port 0 lets the system choose a free one, so runs side by side don't collide.
  address = await platform.server.listen({ host: "127.0.0.1", port: 0 });
  const [admin, creator, viewer, guest] = await Promise.all(["admin", "creator", "viewer", "guest"].map(signIn));
  people = { admin: admin!, creator: creator!, viewer: viewer!, guest: guest! };
});
after(async () => {
  // The server closes first, since its data lies in the folder that is then removed.
  await platform.server.close();
  rmSync(folder, { recursive: true, force: true });
});

/** Asks in somebody's name. */
async function signIn(name: string) {
  const body = JSON.stringify({ email: `${name}@example.org`, password: "secret-password" });
  const headers = { "content-type": "application/json" };
  const answer = await fetch(`${address}/ws/user/sign/in`, { method: "POST", headers, body });
  // Keeps "name=value" and drops attributes such as Path, which a browser doesn't send back
  // either.
  const cookie = answer.headers.getSetCookie()[0]!.split(";")[0]!;
  return async (method: string, path: string, data?: unknown) => {
    const reply = await fetch(address + path, {
      method,
      // A version later than any: nobody else saves here.
      headers: { cookie, ...(data ? headers : {}), ...(path.endsWith("/update") && { "x-version": "9" }) },
      ...(data ? { body: JSON.stringify(data) } : {}),
    });
    // Reads the body as JSON whatever the status, so an answer without JSON makes the request fail
    // instead of giving a status.
    return { status: reply.status, body: (await reply.json()) as Reply };
  };
}

/**
 * The titles in a person's private list, in the order of the answer. Tests for which the order
 * doesn't matter sort them.
 */
const list = async (person: keyof typeof people, query = "") => {
  const { body } = await people[person]("GET", `/ws/search/bookmarks/private${query}`);
  return (body["results"] as { title: string }[]).map(({ title }) => title);
};
/**
 * Saves as the creator and returns the new model's id. The additions are spread last, so they can
 * replace the index as well. A refused save has no id, which is why tests of refusals ask
 * directly.
 */
const save = async (name: string, more: object = {}) => {
  const { body } = await people.creator("POST", "/ws/user/bookmark/v4/save", { name, index: story, ...more });
  return body["id"] as string;
};

/**
 * Asks every 50 milliseconds until the job is no longer processing, and returns it whether it
 * succeeded or not. There is no limit here, so a job that hangs holds up the test. The person
 * should be the one who started the job.
 */
const finish = async (job_id: string, person: keyof typeof people = "viewer") => {
  for (;;) {
    const { body } = await people[person]("GET", `/ws/user/jobs?job_id=${job_id}&include_job_tasks=1`);
    const [job] = body["jobs"] as Reply[];
    if (job!["job_status"] !== "processing") return job!;
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
};
/**
 * Puts a file straight into the content folder, as a content maker's and not as a saved module.
 * The ".." after the path gives the file's parent folder, which is made if need be.
 */
const write = (path: string, value: object) => {
  mkdirSync(join(content, path, ".."), { recursive: true });
  writeFileSync(join(content, path), JSON.stringify(value));
};

test("a model belongs to who saved it, and a team sees and edits what it was given", async () => {
  const secret = await save("Secret");
  // member_edit is "0": members see the model but don't edit it, which the viewer's refused update
  // below depends on.
  const team = { group_id: 1, group_name: "Anatomy Lab", member_edit: "0", visibility: "1", remove: "" };
  const shared = await save("Shared", { group_access: [team], flags: { animated: "1" } });
  assert.deepEqual((await list("creator")).sort(), ["Secret", "Shared"]);
  // The escaped letters are an é, so "sécret" has to find "Secret".
  assert.deepEqual(await list("creator", "?q=s%C3%A9cret"), ["Secret"], "a search ignores accents");
  assert.deepEqual(await list("viewer"), ["Shared"]);
  assert.deepEqual(await list("viewer", "?is_owner=1"), []);

  const change = "/ws/user/bookmark/v4/update";
  // Leaves the index and group_access out, so the update changes the name and keeps the share with
  // the team.
  const update = (name: "admin" | "viewer", eid: string) => people[name]("POST", change, { eid, name: "Mine now" });
  // Being an administrator gives no right to a model that was never shared with the team.
  assert.equal((await update("admin", secret)).status, 403);
  assert.equal((await update("viewer", shared)).status, 403);
  assert.equal((await update("admin", shared)).status, 200, "administrators edit all of the team's models");
  // The person may edit this model, but belongs to no team 2, which is answered as if it didn't
  // exist.
  const elsewhere = { eid: shared, name: "Mine now", group_access: [{ ...team, group_id: 2 }] };
  assert.equal((await people.admin("POST", change, elsewhere)).status, 404, "but share them with no other team");
  const own = { name: "Admin's", index: story, group_access: [{ ...team, member_edit: "1" }] };
  const eid = (await people.admin("POST", "/ws/user/bookmark/v4/save", own)).body["id"];
  const other = { eid, name: "Better name", index: story, group_access: [{ ...team, member_edit: "0" }] };
  // With member_edit at "1" the creator may rename the administrator's model. The next request
  // differs by turning that right off, which is refused.
  assert.equal((await people.creator("POST", change, { eid, name: "Better name" })).status, 200);
  assert.equal((await people.creator("POST", change, other)).status, 403, "who may edit doesn't decide who else may");
  // Removed by its owner, so that it doesn't appear in the lists of later tests.
  await people.admin("DELETE", `/ws/user/bookmark/v4/delete?eid=${eid}`);
  const { body } = await people.viewer("GET", `/ws/search/bookmarks?eid=${shared}`);
  const record = body["bookmark_info"] as Reply;
  assert.equal(record["title"], "Mine now");
  assert.equal(record["is_owner"], false);
  // "animated" comes from the flag given when saving, "enterprise" from the share with a team.
  assert.deepEqual((record["tags"] as string[]).sort(), ["animated", "enterprise"]);
  // The same administrator could edit this model a moment ago: the right to edit doesn't include
  // deleting.
  assert.equal((await people.admin("DELETE", `/ws/user/bookmark/v4/delete?eid=${shared}`)).status, 403);
});

test("a numbered lesson is found by its number alone", async () => {
  // Chosen to be confused: without its dot "1.2" would match "Lesson 12", and split into 1 and 2
  // it would match "Week 21" too.
  const eids = await Promise.all(["Lesson 1.2", "Lesson 12", "Week 21"].map((name) => save(name)));
  assert.deepEqual(await list("creator", "?q=1.2"), ["Lesson 1.2"]);
  // The comma separates two words that must both occur, in whatever order: "Lesson 12" has both,
  // while "Week 21" has neither.
  assert.deepEqual(await list("creator", "?q=12,lesson"), ["Lesson 12"]);
  for (const eid of eids) await people.creator("DELETE", `/ws/user/bookmark/v4/delete?eid=${eid}`);
});

test("only a team's members and the owner learn what the team may do with a model", async () => {
  const grant = { group_id: 1, group_name: "Anatomy Lab", member_edit: "1", visibility: "1" };
  // Shared with the team and public at once, so that the guest can open it and the difference in
  // the answers shows.
  const eid = await save("For everybody", { group_access: [grant], public_access: "1" });
  const shown = { group_id: 1, group_name: "Anatomy Lab", visible: true, member_edit: true };
  // The guest gets an empty list and no "enterprise" tag, as the tag alone would tell that some
  // team has the model.
  for (const [name, access, tags] of [
    ["creator", [shown], ["enterprise", "public"]],
    ["viewer", [shown], ["enterprise", "public"]],
    ["guest", [], ["public"]],
  ] as const) {
    const { body } = await people[name]("GET", `/ws/search/bookmarks?eid=${eid}`);
    const { group_access, tags: listed } = body["bookmark_info"] as Reply;
    assert.deepEqual({ group_access, listed }, { group_access: access, listed: tags }, name);
  }
  await people.creator("DELETE", `/ws/user/bookmark/v4/delete?eid=${eid}`);
});

test("a document that holds no text where lists expect some costs no list", async () => {
  // Turning this into text throws a TypeError, because its toString is no function. It survives
  // JSON, so a request can bring it into the database.
  const noText = { toString: 1 };
  const long = "x".repeat(100_000);
  // The three put objects, overlong texts, and null or a number where a title, tags or chapters
  // are expected.
  const crafted = [
    { displayName: noText, tags: [noText], chapters: [{ id: noText }] },
    { displayName: long, tags: [long], chapters: [{ id: "a", thumbnails: { small: noText } }] },
    { displayName: null, tags: 5, chapters: [null] },
  ];
  const eids = await Promise.all(crafted.map((index) => save("Crafted", { index, public_access: "1" })));
  // The same documents are stored as modules too, named 0.json to 2.json, so that both searches
  // below come across them.
  for (const [place, index] of crafted.entries())
    assert.equal((await people.admin("PUT", `/cdb/content/modules/crafted/${place}.json`, index)).status, 200);
  for (const path of ["/ws/search/bookmarks/public?q=crafted", "/search/ai?k=crafted"]) {
    const { status, body } = await people.viewer("GET", path);
    assert.equal(status, 200, path);
    // Whatever the documents hold, a title, picture address or tag in the results is at most 2000
    // characters long and has no line break.
    for (const { title, tags, thumbnail_url } of body["results"] as Reply[])
      for (const text of [title, thumbnail_url, ...(tags as string[])]) assert.match(String(text), /^.{0,2000}$/, path);
    // All three must still be listed: leaving out the odd ones would also have kept the search
    // from failing.
    assert.equal((body["results"] as Reply[]).length, crafted.length);
  }
  const entry = { name: "Crafted", index: story };
  // Around the document the rules are stricter: a description that is no text or too long, or a
  // null among the groups, stops the save.
  for (const more of [{ description: noText }, { description: long }, { group_access: [null] }])
    assert.notEqual((await people.creator("POST", "/ws/user/bookmark/v4/save", { ...entry, ...more })).status, 200);
  // 4000 lists inside each other, yet a mere 8000 characters, so the 413 below is for the depth
  // and not for the size.
  const nested = JSON.parse(`${"[".repeat(4000)}${"]".repeat(4000)}`) as object;
  const deep = { ...entry, index: { ...story, sceneGraph: nested } };
  assert.equal((await people.creator("POST", "/ws/user/bookmark/v4/save", deep)).status, 413);
  for (const eid of eids) await people.creator("DELETE", `/ws/user/bookmark/v4/delete?eid=${eid}`);
});

test("many models are copied and deleted by jobs that tell how far they are", async () => {
  // One that exists and one that doesn't, to see that a failing task doesn't stop the other.
  const source_content = [
    { content_type: "module", content_id: "production/heart" },
    { content_type: "bookmark", content_id: "unknown" },
  ];
  const copied = await people.viewer("POST", "/ws/user/bookmark/bulk/copy", { source_content });
  const job = await finish(copied.body["job_id"]!);
  assert.equal(job["job_status"], "error", "some are missing");
  // The share counts tasks that are over, failed ones included, so it reaches 1 here although one
  // of the two failed.
  assert.equal(job["job_status_pct"], 1);
  assert.deepEqual(
    (job["job_tasks"] as Reply[]).map((task) => task["job_task_status"]),
    ["complete", "error"],
  );
  const { body } = await people.viewer("GET", "/ws/search/bookmarks/private?is_owner=1");
  const eids = (body["results"] as { id: string }[]).map(({ id }) => id);
  // The viewer owned nothing before, so this is the one copy that succeeded.
  assert.equal(eids.length, 1);
  const deleted = await people.viewer("POST", "/ws/user/bookmark/bulk/delete", { eids });
  await finish(deleted.body["job_id"]!);
  assert.deepEqual(await list("viewer", "?is_owner=1"), []);

  // The collection 999 doesn't exist. The request itself is accepted, and the failure shows in the
  // job once it has run.
  const group_access = { add_to_group: 1, visibility: 1, add_to_collections: [999] };
  const misplaced = { source_content: [{ ...source_content[0], group_access }] };
  const refused = await people.creator("POST", "/ws/user/bookmark/bulk/copy", misplaced);
  assert.equal((await finish(refused.body["job_id"]!, "creator"))["job_status"], "error", "no such collection");
});

test("platform content is written by administrators only, and never outside its folders", async () => {
  const path = "/cdb/content/modules/production/new.json";
  // Taken before the write. ISO times in UTC have a fixed form, so comparing them as texts below
  // compares the times.
  const start = new Date().toISOString();
  assert.equal((await people.creator("PUT", path, story)).status, 403);
  assert.equal((await people.admin("PUT", path, story)).status, 200);
  // Decoded, the name is "../x.json", which would land beside the modules folder instead of in it.
  assert.equal((await people.admin("PUT", "/cdb/content/modules/%2e%2e%2fx.json", story)).status, 400);
  const { body } = await people.admin("GET", "/cdb/ls/content/modules/production");
  assert.deepEqual(body, {
    contents: ["heart", "new"].map((name) => ({ name: `/content/modules/production/${name}.json` })),
  });
  // Read back by somebody without rights to write, through the route that also sends the sample
  // modules.
  assert.deepEqual((await people.viewer("GET", "/content/modules/production/new.json")).body, story);
  const { results } = (await people.viewer("GET", "/search/conditions?q=production/new")).body;
  assert.ok(String(results[0]["update_date_time"]) >= start, "the library knows when it was saved");
});

test("a saved module's picture is its first chapter's, if that is stored here", async () => {
  const sample = "/thumbs/modules/production/maleAdult/femur/small/chapters/chapter-1.jpg";
  // On the left the picture that the chapter names, on the right where the request should be sent,
  // or null for no redirect. The third is the very address that is asked for below, so following
  // it would go round in a circle; the fourth would turn a picture into a sign-out.
  const cases = [
    ["/umedia/images/a1.jpg", "/umedia/images/a1.jpg"],
    [sample, sample],
    ["/thumbs/modules/production/pictured/small/index.jpg", null],
    ["/umedia/../ws/user/sign/out", null],
    ["https://elsewhere.example/a.jpg", null],
  ] as const;
  for (const [small, expected] of cases) {
    const index = { ...story, chapters: [{ id: "chapter-1", thumbnails: { small } }] };
    // Each round overwrites the same module. An administrator writes it, and signIn adds no
    // version to this request.
    await people.admin("PUT", "/cdb/content/modules/production/pictured.json", index);
    const url = `${address}/thumbs/modules/production/pictured/small/index.jpg`;
    // With manual redirects fetch hands back the first answer, whose location can be read. It is
    // null if there was no redirect.
    assert.equal((await fetch(url, { redirect: "manual" })).headers.get("location"), expected, small);
  }
});

test("a saved module keeps the translations of the texts that it still has, wherever they stand now", async () => {
  const label = (title: string) => ({ title });
  // The module as the content maker wrote it. Its translation below has the same structure, so a
  // text and its translation are found at the same place in both.
  write("modules/production/arm.json", {
    displayName: "Arm",
    chapters: [
      { displayName: "Bones", hotspots: [label("Humerus"), label("Ulna")] },
      { displayName: "Nerves", hotspots: [], contentBlocks: [{ markdown: "They feel." }] },
    ],
  });
  write("tr/es/production/arm.json", {
    displayName: "Brazo",
    objects: { ulna: "Cúbito" },
    chapters: [
      { title: "Huesos", description: "", hotspots: [label("Húmero"), label("Cúbito")] },
      { title: "Nervios", description: "", hotspots: [], contentBlocks: [{ markdown: "Sienten." }] },
    ],
  });
  // The saved version swaps the chapters, renames "Bones", repeats "Ulna" and adds new texts, so
  // matching by position would give wrong translations.
  await people.admin("PUT", "/cdb/content/modules/production/arm.json", {
    displayName: "Arm",
    chapters: [
      { displayName: "Nerves", contentBlocks: [{ markdown: "They move." }, { markdown: "They feel." }] },
      { displayName: "Two bones", hotspots: [label("Ulna"), label("Ulna"), label("Radius")] },
    ],
  });
  // "Nerves" takes "Nervios" along to its new place, and "Ulna" is translated both times. "Two
  // bones", "Radius" and "They move." are new and stay as they were written. Fields that the saved
  // chapters don't have, such as descriptions, aren't added.
  assert.deepEqual((await people.viewer("GET", "/tr/es/production/arm.json")).body, {
    displayName: "Brazo",
    objects: { ulna: "Cúbito" },
    chapters: [
      { title: "Nervios", contentBlocks: [{ markdown: "They move." }, { markdown: "Sienten." }] },
      { title: "Two bones", hotspots: [label("Cúbito"), label("Cúbito"), label("Radius")] },
    ],
  });
});

test("a module is copied in the person's language, but for the texts that were changed", async () => {
  // Builds a module around the bone's name and any number of image texts. The chapter's id equals
  // the text "Leg" on purpose, to show that an id isn't translated.
  const tell = (name: string, bone: string, ...alts: string[]) => ({
    displayName: name,
    sceneGraph: [{ objectId: "leg", displayName: "Leg", objects: [{ objectId: "tibia", displayName: bone }] }],
    chapters: [{ id: "Leg", displayName: name, contentBlocks: [{ images: alts.map((alt) => ({ alt })) }] }],
  });
  write("modules/production/leg.json", tell("Leg", "Tibia", "From the front"));
  const chapters = [{ title: "Pierna", contentBlocks: [{ images: [{ alt: "De frente" }] }] }];
  write("tr/es/production/leg.json", {
    displayName: "Pierna",
    objects: { leg: "Pierna", tibia: "Tibia (es)" },
    chapters,
  });
  // Saved over the sample with two changes: the bone is now called "Shin", and a second image has
  // the text "Tibia".
  await people.admin("PUT", "/cdb/content/modules/production/leg.json", tell("Leg", "Shin", "From the front", "Tibia"));
  const source_content = [{ content_type: "module", content_id: "production/leg", lang_code: "es" }];
  const { body } = await people.viewer("POST", "/ws/user/bookmark/bulk/copy", { source_content });
  await finish(body["job_id"]!);
  // Found by its Spanish title, so the test already fails here if the name wasn't translated.
  const copy = platform.db.table<StoredBookmark>("bookmark").find(({ title }) => title === "Pierna");
  const { sceneGraph, chapters: copied } = copy!.index;
  // Object names are translated by objectId, but "Shin" no longer is the text that the translation
  // belongs to, so it stays.
  assert.deepEqual(sceneGraph, [
    { objectId: "leg", displayName: "Pierna", objects: [{ objectId: "tibia", displayName: "Shin" }] },
  ]);
  // "Tibia" stays too: it was translated as the name of an object, not as the text of an image.
  const contentBlocks = [{ images: [{ alt: "De frente" }, { alt: "Tibia" }] }];
  // Compares just the fields given here, so other fields of the copied chapter don't matter.
  assert.partialDeepStrictEqual(copied, [{ id: "Leg", displayName: "Pierna", contentBlocks }]);
});
