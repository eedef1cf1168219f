/*
 * Signs users in, up and out, confirms their addresses with a mailed code, and signs organizations
 * in by token. Signing up starts no session: the answer asks for verification, the client requests
 * a code, and confirming it marks the user as verified and starts the session. Signing in takes
 * the same detour while the user is unverified. Codes live in the table "verification", one for
 * each user. The other routes share body, which reads the JSON object of a request.
 */
import { randomInt } from "node:crypto";
import type { FastifyRequest } from "fastify";
import {
  type Organization,
  type User,
  USER_LIMIT,
  findUser,
  hashPassword,
  newUser,
  organizationsOf,
  passwordMatches,
} from "../accounts.ts";
import { ServiceError, badRequest, notAllowed } from "../errors.ts";
import type { Platform } from "../server.ts";
import { acceptInvitation, findInvitation } from "../teams.ts";

type Body = Record<string, unknown>;

/** Signing in, up and out, and who is signed in. */
export function signInRoutes({ server, db, sessions, log }: Platform) {
  const organizations = db.table<Organization>("organization");

  server.get("/ws/product/account/is/signed-in", async (request) => {
    const session = sessions.get(request);
    return session ? { signed_in: true, session_type: session.type } : { signed_in: false };
  });

  server.post("/ws/user/profile/check", async (request) => {
    const user = findUser(db, body(request)["email"]);
    if (!user) return { is_user: false };
    return {
      is_user: true,
      user_email: user.email,
      user_first_name: user.first_name,
      user_last_name: user.last_name,
      user_is_developer: false,
      user_is_developer_active: false,
      user_is_developer_verified: false,
      user_is_third_party: false,
      user_third_party_provider: "",
      user_is_team_member: organizationsOf(db, user.id).length > 0,
    };
  });

  server.post("/ws/user/sign/in", async (request, reply) => {
    const { email, password, email_remember_me: remember } = body(request);
    const user = findUser(db, email);
    if (!user || !(await passwordMatches(String(password ?? ""), user.password))) {
      throw new ServiceError(401, "SIH01.00010", "The e-mail address or the password is wrong.");
    }
    // The password comes first, so nobody joins a team in another person's name. A code that leads
    // nowhere then throws before acceptInvitation changes anything.
    checkInvitation(request);
    acceptInvitation(db, body(request), user);
    // By now the invitation is accepted, also for an unverified user; only the session has to wait
    // for the code.
    if (!user.verified) return verification(user);
    sessions.start(reply, { type: "user", user: user.id }, remember === true);
    return { user_email: user.email, authentication_type: "signin" };
  });

  server.post("/ws/user/sign/up", { bodyLimit: USER_LIMIT }, async (request) => {
    const { email, password, first_name: first, last_name: last } = body(request);
    if (!/^[^@\s]+@[^@\s]+\.[^@\s]+$/.test(String(email ?? ""))) {
      throw new ServiceError(400, "SUH01.00020", "This isn't an e-mail address.");
    }
    if (String(password ?? "").length < 8) {
      throw new ServiceError(400, "SUH01.00021", "The password needs at least 8 characters.");
    }
    // Before the checks: the same address may be signed up meanwhile.
    const hash = await hashPassword(String(password));
    // From here to the end of the transaction nothing is awaited, so no other request in this
    // process can take the address between this check and the new account.
    if (findUser(db, email))
      throw new ServiceError(409, "SUH01.00022", "There is an account with this address already.");
    checkInvitation(request);
    // A full team refuses the invitation: no account must stay behind then.
    const user = db.transaction(() => {
      const person = {
        email: String(email).trim(),
        password: String(password),
        first_name: String(first ?? ""),
        last_name: String(last ?? ""),
      };
      const created = newUser(db, person, hash);
      acceptInvitation(db, body(request), created);
      return created;
    });
    return verification(user);
  });

  server.post("/ws/user/verification/request", async (request) => {
    const user = findUser(db, body(request)["user_email"]);
    if (user && !user.verified) mailCode(user);
    // The answer is the same for an unknown address and for a verified user, neither of whom gets
    // a code.
    return { verification_code_email_sent: true };
  });

  server.post("/ws/user/verification/confirm", async (request, reply) => {
    const { user_email: email, verification_code: code } = body(request);
    const user = findUser(db, email);
    const known = user && db.table<{ code: string; until: number }>("verification").get(user.id);
    // Codes are stored in capitals, so one typed in small letters counts too. An unknown address,
    // a user without a code and a wrong code share one error; that a code has expired is only told
    // to somebody who entered it correctly.
    if (!user || !known || known.code !== String(code ?? "").toUpperCase()) {
      throw new ServiceError(400, "VER01.00001", "This code is wrong. Check the letters, or ask for a new one.");
    }
    if (known.until < Date.now()) {
      throw new ServiceError(400, "VER01.00002", "This code has expired. Ask for a new one.");
    }
    // A code works once: a second confirmation finds no row and fails as wrong.
    db.table("verification").delete(user.id);
    db.table<User>("user").update(user.id, { verified: true });
    sessions.start(reply, { type: "user", user: user.id });
    return { verified: true };
  });

  server.post("/ws/organization/sign/in", async (request, reply) => {
    const token = String(body(request)["group_quen_osptok"] ?? "");
    const group = token ? organizations.find((organization) => organization.partner_token === token) : undefined;
    if (!group) throw new ServiceError(401, "OSIH01.00111", "invalid token");
    // This session names an organization and no user, so routes that look for session.user find
    // nobody.
    sessions.start(reply, { type: "organization", organization: group.id });
    return {};
  });

  for (const path of ["/ws/user/sign/out", "/ws/organization/sign/out"]) {
    server.get(path, async (request, reply) => {
      // A picture of a shared model may redirect here, and the cookie also comes with requests of another port's pages.
      const { "sec-fetch-site": site = "same-origin", "sec-fetch-dest": target = "empty" } = request.headers;
      // Requests without these headers pass by the defaults above, so clients that don't send them
      // can still sign out. The application's fetch calls have the target "empty"; an image has
      // "image" and an opened page "document", and both are refused.
      if (site !== "same-origin" || target !== "empty")
        throw notAllowed("Only the application's own requests sign a user out.");
      sessions.end(request, reply);
      return {};
    });
  }

  server.get("/ws/environment/settings", async () => ({ google_api_key: "" }));

  // Without the provider's secret nobody can be told from a machine; the demo people's domain needs no check.
  server.post("/ws/recaptcha/siteverify", async (request) => {
    if (!body(request)["recaptcha_reponse_token"]) throw badRequest("recaptcha_reponse_token is missing.");
    return { success: false, action: "", score: 0 };
  });

  /** A code or an invitation that leads nowhere must be told before anything is done. */
  function checkInvitation(request: FastifyRequest) {
    const { group_code, group_invite_key, group_quen_osptok } = body(request);
    // One of the three fields is enough to count as an invitation. With none of them the check
    // passes, and signing in or up goes on without a team.
    const isGiven = !!(group_code || group_invite_key || group_quen_osptok);
    if (isGiven && !findInvitation(db, body(request))) {
      throw new ServiceError(400, "SUH01.00040", "invalid invite code");
    }
  }

  /** No mail yet: the page that takes the code asks for one when it opens. */
  function verification(user: User) {
    return { user_email: user.email, verification_required: true, verification_jwt: `local-${user.eid}` };
  }

  /** Phones reload the page while its user reads the mail, and it asks again: the code in that mail goes on to count. */
  function mailCode(user: User) {
    const letters = "ABCDEFGHJKLMNPQRSTUVWXYZ";
    const known = db.table<{ code: string; until: number }>("verification").get(user.id);
    const code =
      known && known.until > Date.now()
        ? known.code
        : Array.from({ length: 6 }, () => letters[randomInt(letters.length)]).join("");
    // Each request starts the 15 minutes anew, also for a code that is kept: asked for at 10:00
    // and again at 10:10, it counts until 10:25.
    db.table("verification").set(user.id, { code, until: Date.now() + 15 * 60_000 });
    log(`Mail to ${user.email}: your code is ${code}`);
  }
}

/**
 * Null and arrays also have the type "object", so both are ruled out by name; a missing body is
 * refused as well. The fields stay unknown, and each caller has to check or convert what it reads.
 */
export function body(request: FastifyRequest): Body {
  const given = request.body;
  if (given && typeof given === "object" && !Array.isArray(given)) return given as Body;
  throw badRequest("A JSON object was expected in the body.");
}
