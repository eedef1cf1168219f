/*
 * Exercises the platform over real HTTP and WebSocket connections, with its database, uploads and
 * content in one temporary folder. The tests share one running server through two variables that
 * each start fills anew, so requests must read the address when they are sent. One test restarts
 * the server twice and ruins the database, and the tests after it run on the rebuilt one. Tests
 * that need an account sign in for themselves and pass the cookie along by hand.
 */
import assert from "node:assert/strict";
import { randomBytes } from "node:crypto";
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { Agent, request } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { type Platform, createPlatform } from "./server.ts";

/**
 * Data and content lie side by side in here, so two steps up from `content/modules` or
 * `content/assets` lead to the folder that holds the database.
 */
const folder = mkdtempSync(join(tmpdir(), "platform-"));
const content = join(folder, "content");
let platform: Platform;
let address: string;

// The files must exist before the start, because filling a new database is handed the content
// folder.
before(async () => {
  for (const path of ["modules/demo", "assets/demo/materials", "assets/demo/geometry"]) {
    mkdirSync(join(content, path), { recursive: true });
  }
  writeFileSync(join(content, "modules/demo/heart.json"), '{"displayName":"Heart"}');
  writeFileSync(join(content, "assets/demo/materials/muscle.json"), '{"id":"demo/muscle"}');
  await start();
});
// Closing the server also closes the database through its onClose hook, so the folder is removed
// only afterwards.
after(async () => {
  await platform.server.close();
  rmSync(folder, { recursive: true, force: true });
});

/**
 * Port 0 lets the system choose a free port, so the address can change with each start. The demo
 * password counts only while the database is new; a later start on the same data keeps the
 * accounts it finds.
 */
async function start() {
  platform = await createPlatform({ data: join(folder, "data"), content, demoPassword: "secret-password" });
  address = await platform.server.listen({ host: "127.0.0.1", port: 0 });
}

const post = (path: string, body: unknown, headers: Record<string, string> = {}) =>
  fetch(address + path, {
    method: "POST",
    headers: { "content-type": "application/json", ...headers },
    body: JSON.stringify(body),
  });

/**
 * Keeps only the name and value of the first cookie: `sid=abc; Path=/` would become `sid=abc`. The
 * result can be passed as request headers or spread into others.
 */
async function signIn(email: string, password = "secret-password"): Promise<Record<string, string>> {
  const answer = await post("/ws/user/sign/in", { email, password });
  assert.equal(answer.status, 200);
  return { cookie: answer.headers.getSetCookie()[0]!.split(";")[0]! };
}

test("a demo account signs in, reads its profile, and signs out for good", async () => {
  const wrong = await post("/ws/user/sign/in", { email: "admin@example.org", password: "guess" });
  assert.equal(wrong.status, 401);
  assert.match(((await wrong.json()) as { error: { message: string } }).error.message, /password is wrong/);

  const headers = await signIn("ADMIN@example.org");
  const profile = (await (await fetch(`${address}/ws/user/profile`, { headers })).json()) as Record<string, never>;
  assert.equal(profile["organizations"][0]["user_role"]["role_name"], "Admin");
  assert.ok(!JSON.stringify(profile).includes("password"));

  // fetch keeps no cookies, so the old one is sent again by hand: the 401 shows that the session
  // ended on the server, not just in a browser.
  await fetch(`${address}/ws/user/sign/out`, { headers });
  assert.equal((await fetch(`${address}/ws/user/profile`, { headers })).status, 401);
});

test("what people store outlives a restart, and a broken database is moved aside", async () => {
  const headers = await signIn("viewer@example.org");
  await post("/ws/user/profile", { account_settings: [{ a: 1 }] }, headers);
  // A second post adds to the list instead of replacing it, as the two entries read back below
  // show.
  await post("/ws/user/profile", { account_settings: [{ b: 2 }] }, headers);
  await platform.server.close();
  await start();
  // The cookie dates from before the restart, so this also needs the session to have been stored.
  const profile = (await (await fetch(`${address}/ws/user/profile`, { headers })).json()) as Record<string, unknown>;
  assert.deepEqual(profile["account_settings"], [{ a: 1 }, { b: 2 }]);

  await platform.server.close();
  // SQLite's side files belong to the old database and must not be applied to the text that takes
  // its place.
  for (const end of ["-wal", "-shm"]) rmSync(join(folder, `data/platform.db${end}`), { force: true });
  writeFileSync(join(folder, "data/platform.db"), "this is no database, but somebody's file ".repeat(100));
  await start();
  assert.ok(readdirSync(join(folder, "data")).some((name) => name.endsWith(".old")));
  // The replacement database has to be filled with the demo accounts again; later tests sign in
  // with them too.
  await signIn("admin@example.org");
});

test("files come whole or in ranges, and never from outside their folder", async () => {
  const heart = `${address}/content/modules/demo/heart.json`;
  assert.deepEqual(await (await fetch(heart)).json(), { displayName: "Heart" });
  // Both ends of a range count: bytes 2 to 12 are the 11 letters after `{"`. The whole file has 23
  // bytes, so a range from 900 can't be met.
  const part = await fetch(heart, { headers: { range: "bytes=2-12" } });
  assert.equal(part.status, 206);
  assert.equal(await part.text(), "displayName");
  assert.equal((await fetch(heart, { headers: { range: "bytes=900-" } })).status, 416);
  // The URL parser resolves `%2e%2e` segments itself, so the first path is sent as
  // `/data/platform.db`. `..%2f` is no such segment and reaches the server as written.
  for (const path of [
    "%2e%2e/%2e%2e/data/platform.db",
    "..%2f..%2fdata%2fplatform.db",
    "demo%00/heart.json",
    "nothing.json",
  ]) {
    assert.equal((await fetch(`${address}/content/modules/${path}`)).status, 404, path);
  }
});

test("text travels packed, but never into a copy that was begun otherwise", async () => {
  const chapters = `{"chapters":[${"{}, ".repeat(2000)}{}]}`;
  writeFileSync(join(content, "modules/demo/long.json"), chapters);
  // fetch unpacks the body but leaves the content-encoding header, so the text can be compared
  // with the original whichever packing was used.
  const get = async (headers: Record<string, string>) => {
    const answer = await fetch(`${address}/content/modules/demo/long.json`, { headers });
    const { status, headers: sent } = answer;
    const text = await answer.text();
    return { status, encoding: sent.get("content-encoding"), tag: sent.get("etag")!, text };
  };
  const tags: string[] = [];
  for (const [accepted, encoding] of [
    ["gzip, deflate, br, zstd", "br"],
    ["gzip", "gzip"],
    ["identity", null],
  ] as const) {
    const answer = await get({ "accept-encoding": accepted });
    assert.deepEqual([answer.encoding, answer.text], [encoding, chapters]);
    assert.equal((await get({ "accept-encoding": accepted, "if-none-match": answer.tag })).status, 304);
    tags.push(answer.tag);
  }
  // Each encoding needs its own tag, or a cache could join bytes of a packed copy to those of a
  // plain one.
  assert.equal(new Set(tags).size, 3);
  const [packed, , plain] = tags as [string, string, string];
  // Ranges count in the plain text, where bytes 2 to 9 spell `chapters`. With the plain tag that
  // part comes unpacked although br is accepted; with the br tag the whole text comes instead.
  const rest = { "accept-encoding": "br", range: "bytes=2-9" };
  assert.equal((await get({ ...rest, "if-range": plain })).text, "chapters");
  assert.equal((await get({ ...rest, "if-range": packed })).text, chapters);
});

test("the asset channel answers each path with its frame or its error", async () => {
  // Each length is written in its own way.
  const lengths = [8, 1000, 100_000];
  // WebSocket frames hold lengths up to 125 in the first length field, up to 65,535 in 16 more
  // bits and longer ones in 64. Random bytes hardly shrink, so compression doesn't move them into
  // another class.
  for (const length of lengths) {
    writeFileSync(join(content, `assets/demo/geometry/${length}.bin`), randomBytes(length));
  }
  const paths = [
    "demo/materials/muscle",
    ...lengths.map((length) => `demo/geometry/${length}`),
    "demo/materials/none",
    "../../data/platform",
  ];
  const socket = new WebSocket(`${address.replace("http", "ws")}/assets/ws3`);
  socket.binaryType = "arraybuffer";
  const frames: unknown[] = [];
  // The promise settles once there are as many frames as paths, here six, whether they bring an
  // asset or an error.
  const done = new Promise<void>((resolve) => {
    socket.onmessage = ({ data }) => {
      frames.push(typeof data === "string" ? JSON.parse(data) : new Uint8Array(data).length);
      if (frames.length === paths.length) resolve();
    };
  });
  await new Promise((resolve) => (socket.onopen = resolve));
  assert.equal(socket.extensions, "permessage-deflate");
  socket.send(JSON.stringify({ assets: paths }));
  await done;
  socket.close();
  // Binary frames are told apart by length alone, and sets are compared because the order of
  // answers isn't part of the promise.
  assert.deepEqual(new Set(frames.filter((frame) => typeof frame === "number")), new Set(lengths));
  const answers = frames.filter((frame) => typeof frame === "object");
  assert.deepEqual(
    new Set(answers.map((answer) => JSON.stringify(answer))),
    new Set([
      '{"id":"demo/materials/muscle","asset":{"id":"demo/muscle"}}',
      '{"id":"demo/materials/none","error":"not found"}',
      '{"id":"../../data/platform","error":"not found"}',
    ]),
  );
});

test("uploads keep their limits, and other sites can't post", async () => {
  const headers = await signIn("creator@example.org");
  // No content type is set here: fetch writes it itself, with the boundary that it chose for the
  // form.
  const upload = (name: string, size: number, more: Record<string, string> = {}) => {
    const form = new FormData();
    form.set("file", new Blob([new Uint8Array(size)]), name);
    return fetch(`${address}/ws/media/images/upload`, { method: "POST", headers: { ...headers, ...more }, body: form });
  };
  const stored = (await (await upload("a.png", 1000)).json()) as { uris: { default: string } };
  assert.equal((await (await fetch(address + stored.uris.default)).arrayBuffer()).byteLength, 1000);
  assert.equal((await upload("a.exe", 10)).status, 415);
  // One byte above 15 MB is refused, far below the 64 MB that the server allows multipart files in
  // general.
  assert.equal((await upload("a.png", 15 * 1024 * 1024 + 1)).status, 413);
  // The origin's host differs from the requested one, so the onRequest hook refuses this before a
  // route sees the file.
  assert.equal((await upload("a.png", 10, { origin: "https://elsewhere.example" })).status, 403);
});

test(
  "what is left of a refused upload doesn't hold up the next request on its connection",
  { timeout: 20_000 },
  async () => {
    const { cookie } = await signIn("creator@example.org");
    // One kept socket makes the three requests queue on the same connection. If the unread rest of
    // a refused body stayed in it, the next request would wait until the test times out.
    const agent = new Agent({ keepAlive: true, maxSockets: 1 });
    const ask = (method: string, path: string, type: string, body = "") =>
      new Promise((resolve, reject) => {
        const headers = { cookie, "content-type": type, "content-length": body.length };
        // The answer must be read to its end, or `end` never fires and the agent doesn't free its
        // only socket.
        request(address + path, { agent, method, headers }, (answer) =>
          answer.resume().on("end", () => resolve(answer.statusCode)),
        )
          .on("error", reject)
          .end(body);
      });
    const rest = "x".repeat(6_000_000);
    // The file name stands ahead of the 6 MB, so the refusal can come while most of the body is
    // still on its way.
    const file = `--a\r\ncontent-disposition: form-data; name="file"; filename="a.exe"\r\n\r\n${rest}\r\n--a--`;
    assert.equal(await ask("POST", "/ws/media/images/upload", "multipart/form-data; boundary=a", file), 415);
    assert.equal(await ask("PUT", "/umedia/video/1/film.mp4", "video/mp4", rest), 403);
    assert.equal(await ask("GET", "/ws/user/profile", "text/plain"), 200);
    agent.destroy();
  },
);

test("a request that nobody wrote yet is named", async () => {
  const answer = await fetch(`${address}/ws/not/there`);
  assert.equal(answer.status, 404);
  assert.match(await answer.text(), /GET \/ws\/not\/there/);
});

test("bad input is refused with a reason, never answered as a fault of the service", async () => {
  const headers = await signIn("admin@example.org");
  const json = { ...headers, "content-type": "application/json" };
  // Method, path and, where there is one, the body. Without a body the JSON content type is left
  // out too, since Fastify would refuse an empty JSON body before the route could.
  const asked: [string, string, string?][] = [
    ["POST", "/ws/user/sign/in", "{"],
    ["POST", "/ws/user/sign/in", "[]"],
    ["POST", "/ws/user/bookmark/bulk/copy"],
    ["POST", "/ws/user/bookmark/bulk/delete", '{"eids":5}'],
    ["POST", "/ws/user/jobs/cancel", "null"],
    ["PUT", "/umedia/video/1/film.mp4"],
    ["GET", "/ws/polly/synthesize?text=&text="],
    ["GET", "/search/descriptions?name=a&name=b"],
    ["GET", "/content/modules/%zz"],
    ["POST", "/ws/nobody/wrote/this", "{}"],
  ];
  for (const [method, path, body] of asked) {
    const answer = await fetch(address + path, { method, headers: body ? json : headers, body });
    const what = `${method} ${path} ${body}`;
    // A 4xx status isn't enough: framework errors, routes and the not-found handler must all
    // answer in the same form, with an id and a message.
    assert.ok(answer.status >= 400 && answer.status < 500, `${what}: ${answer.status}`);
    const { error } = (await answer.json()) as { error: { error_id: string; message: string } };
    assert.ok(error.error_id && error.message, what);
  }
});
