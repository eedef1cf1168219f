/*
 * Replaces a forgotten password by means of a one-time key. The forgot route stores a random key
 * with the user's id and an expiry time, and writes the link to the log. The page behind that link
 * reads the key from its own address and posts it back with the new password. The post checks the
 * key, hashes the password, and then, in one transaction, deletes the user's keys, updates the
 * user and ends their sessions.
 */
import { randomBytes } from "node:crypto";
import { type User, findUser, hashPassword } from "../accounts.ts";
import type { Database } from "../database.ts";
import { ServiceError } from "../errors.ts";
import type { Platform } from "../server.ts";
import { body } from "./sign-in.ts";

interface Reset {
  user: number;
  /**
   * In milliseconds, compared with Date.now(): a key made at 1,000,000 counts up to and including
   * 4,600,000.
   */
  until: number;
}

const HOUR = 3_600_000;

/** The way from a forgotten password to a new one. Its page belongs to the service, not to the application. */
export function newPasswordRoutes({ server, db, sessions, log }: Platform) {
  const resets = db.table<Reset>("password-reset");

  server.post("/ws/user/password/forgot", async (request) => {
    const user = findUser(db, body(request)["email"]);
    // Strangers learn nothing about who has an account.
    if (!user) return {};
    // The 24 bytes become 32 characters of base64url, an alphabet that needs no escaping in the
    // link's query.
    const key = randomBytes(24).toString("base64url");
    resets.set(key, { user: user.id, until: Date.now() + HOUR });
    const page = `${request.protocol}://${request.host}/ws/user/password/new?key=${key}`;
    log(`Mail to ${user.email}: set a new password at ${page}`);
    return {};
  });

  // The page is the same for every key and checks none, so an expired link is only noticed when
  // the form is sent. The key stands in the page's address; no-referrer keeps it out of the
  // headers of requests that start here.
  server.get("/ws/user/password/new", async (_request, reply) =>
    reply.header("referrer-policy", "no-referrer").type("text/html; charset=utf-8").send(PAGE),
  );

  server.post("/ws/user/password/new", async (request) => {
    const { key, password } = body(request);
    const reset = resets.get(String(key));
    // An unknown, a used and an expired key all get the same answer.
    if (!reset || reset.until < Date.now()) {
      throw new ServiceError(400, "PWD01.00003", "This link has expired. Ask for a new one on the sign-in page.");
    }
    if (String(password ?? "").length < 8) {
      throw new ServiceError(400, "PWD01.00002", "The new password needs at least 8 characters.");
    }
    // Hashing has to be awaited, so it comes before the transaction, whose callback runs
    // synchronously.
    const hash = await hashPassword(String(password));
    db.transaction(() => {
      forgetResets(db, reset.user);
      // The link is addressed to the user's mail, so whoever uses it has also shown that the
      // address is theirs. An account that never entered its code becomes verified here.
      db.table<User>("user").update(reset.user, { password: hash, verified: true });
      // Whoever knew the old password is out.
      sessions.endAll(reset.user);
    });
    return {};
  });
}

/** A link from before the last change of the password must not change it again. */
export function forgetResets(db: Database, user: number) {
  const resets = db.table<Reset>("password-reset");
  for (const [key, reset] of resets.entries()) if (reset.user === user) resets.delete(key);
}

/**
 * The script's fetch("") posts to the page's own address, so the GET and POST routes must keep the
 * same path.
 */
const PAGE = `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>New password</title>
  <style>
    body { display: grid; place-items: center; min-height: 100vh; margin: 0; font: 14px/1.5 system-ui, sans-serif; color: #101b2d; }
    form { display: grid; gap: 12px; width: min(344px, 100vw - 32px); }
    h1 { margin: 0; font-size: 24px; }
    input, button { box-sizing: border-box; width: 100%; height: 40px; padding: 0 12px; font: inherit; border: 1px solid #b4bdcd; border-radius: 4px; }
    button { color: #fff; background: #dc2626; border: 0; }
    a { color: #1a5bc2; }
  </style>
  <main>
    <form>
      <h1>Choose a new password</h1>
      <label>New password<input type="password" name="password" autocomplete="new-password" minlength="8" required autofocus /></label>
      <button>Save</button>
      <p role="status"></p>
    </form>
  </main>
  <script>
    const form = document.forms[0];
    const status = document.querySelector("[role=status]");
    form.addEventListener("submit", async (event) => {
      event.preventDefault();
      const key = new URLSearchParams(location.search).get("key");
      const button = form.querySelector("button");
      button.disabled = true;
      const answer = await fetch("", {
        method: "POST",
        headers: { "content-type": "application/json" },
        body: JSON.stringify({ key, password: form.password.value }),
      }).finally(() => (button.disabled = false));
      // A second press would find the link used up.
      button.disabled = answer.ok;
      if (answer.ok) status.innerHTML = 'Your password is saved. <a href="/login">Sign in</a>';
      else status.textContent = (await answer.json()).error.message;
    });
  </script>
</html>
`;
