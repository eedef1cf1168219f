/*
 * Registers the routes with which people read and change their own profile, password and notices,
 * or delete their account, together with a few fixed or team-wide answers. Handlers that touch
 * personal data take the user from the session, not from the body, and then work on the shared
 * tables of `db`. Both the profile and the team's own record pass through `organizationRecord`,
 * which blanks codes according to the role it is given. Changing the password and deleting the
 * account also end sessions, after the new state has been written.
 */
import {
  DEMO_DOMAIN,
  type Organization,
  ROLES,
  type User,
  USER_LIMIT,
  hashPassword,
  organizationsOf,
  passwordMatches,
} from "../accounts.ts";
import { ServiceError, notFound, notSignedIn } from "../errors.ts";
import type { Platform } from "../server.ts";
import type { StoredBookmark } from "../saved-models.ts";
import {
  ADMIN,
  CREATOR,
  JOIN_REQUESTS,
  type JoinRequest,
  closeTeam,
  developerApps,
  developerFlags,
  membersOf,
  removeMember,
} from "../teams.ts";
import { forgetResets } from "./new-password.ts";
import { body } from "./sign-in.ts";

/** What the service knows of the signed-in person. */
export function accountRoutes({ server, db, sessions }: Platform) {
  const users = db.table<User>("user");

  server.get("/ws/user/profile", async (request) => profile(sessions.user(request)));

  // Names and settings have fields of their own; whatever else the body holds lands in `details`,
  // beside what is there already. A body with `first_name`, `email` and `country` changes the name
  // and `details.country`, while `email` is dropped.
  server.post("/ws/user/profile", { bodyLimit: USER_LIMIT }, async (request) => {
    const user = sessions.user(request);
    const { account_settings: settings, first_name, last_name, ...rest } = body(request);
    const fixed = new Set(["id", "eid", "email", "organizations", "premium_account", "premium_account_type"]);
    // Spreading `false` adds nothing, so a name or a settings list that is missing or of the wrong
    // type leaves the stored value as it was.
    users.update(user.id, {
      ...(typeof first_name === "string" && { first_name }),
      ...(typeof last_name === "string" && { last_name }),
      ...(Array.isArray(settings) && { account_settings: mergeSettings(user.account_settings, settings) }),
      details: { ...user.details, ...Object.fromEntries(Object.entries(rest).filter(([key]) => !fixed.has(key))) },
    });
    return {};
  });

  server.post("/ws/user/profile/delete", async (request, reply) => {
    const user = sessions.user(request);
    db.transaction(() => {
      // The teams are looked up before the memberships go, since they are found through them.
      for (const { organization } of organizationsOf(db, user.id)) {
        removeMember(db, organization, user, true);
        // Counted after the removal: no members left means that this person was the last one, and
        // the team closes too.
        if (!membersOf(db, organization.id).length) closeTeam(db, organization);
      }
      const requests = db.table<JoinRequest>(JOIN_REQUESTS);
      for (const { key, user: asking } of requests.all()) if (asking === user.id) requests.delete(key);
      const models = db.table<StoredBookmark>("bookmark");
      for (const { id, owner } of models.all()) if (owner === user.id) models.delete(id);
      users.delete(user.id);
      sessions.endAll(user.id);
    });
    // The user record is gone by now, so the answer below takes the address from the object that
    // was read at the start.
    sessions.end(request, reply);
    return { deleted_user_email: user.email };
  });

  server.post("/ws/user/password/change", async (request) => {
    const user = sessions.user(request);
    const { current_password: current, new_password: next, confirm_new_password: again } = body(request);
    // A missing password is checked as an empty text, so it ends in the same error as a wrong one.
    if (!(await passwordMatches(String(current ?? ""), user.password))) {
      throw new ServiceError(400, "PWD01.00001", "The current password is wrong.");
    }
    // The length is measured on the text, but the two entries are compared as they came. Seven
    // characters fail even when both entries agree.
    if (String(next ?? "").length < 8 || next !== again) {
      throw new ServiceError(400, "PWD01.00002", "The new password needs 8 characters, twice the same.");
    }
    // Hashing comes before the writes, so a failure here leaves the old password and the sessions
    // as they were.
    const password = await hashPassword(String(next));
    users.update(user.id, { password });
    forgetResets(db, user.id);
    sessions.endAll(user.id, request);
    return {};
  });

  server.get("/ws/organization/user/roles", async () => ({ user_roles: ROLES }));

  server.get("/ws/organization/profile", async (request) => {
    const session = sessions.get(request);
    // The team comes from the session itself, not from a membership. No session, a session without
    // a team and a team that no longer exists all end in the same error below.
    const group = session?.organization && db.table<Organization>("organization").get(session.organization);
    if (!group) throw notSignedIn();
    return {
      organizations: [organizationRecord(group)],
      session_source: "quen_osptok",
      session_source_id: group.partner_token,
    };
  });

  // `apps` is a JSON text inside the JSON answer, so a client has to parse it a second time. Where
  // no entry is found, it is the text "[]".
  server.get("/ws/developer/apps/profile", async (request) => ({
    apps: JSON.stringify(developerApps(db).get(sessions.get(request)?.user ?? 0)?.apps ?? []),
  }));

  const notices = db.table<{ user: number; notice_id: number }>("notice");
  server.get("/ws/user/notices", async (request) => {
    const { id } = sessions.user(request);
    const own = notices.all().filter(({ user }) => user === id);
    return { notices: own.map(({ user: _, ...notice }) => notice) };
  });
  server.post("/ws/user/notices/seen", async (request) => {
    const id = Number(body(request)["notice_id"]);
    // A notice of somebody else gives the same answer as one that doesn't exist, so the answer
    // doesn't tell whether the number is in use.
    if (notices.get(id)?.user !== sessions.user(request).id) throw notFound(`The notice ${id}`);
    notices.delete(id);
    return {};
  });

  // Reports that only the real service evaluates.
  for (const path of [
    "/ws/xandu-error",
    "/ws/product/analytic/gpu-event",
    "/ws/product/error/gpu-event",
    "/ws/user/analytics/content/inapp/publish",
  ]) {
    server.post(path, async () => ({}));
  }

  // `details` is spread first so that the fields after it win: a key such as `email` that got in
  // there can't cover the real one. Belonging to one team is enough for `premium_account` to be
  // true with the type "group"; without a team it is false with an empty type.
  function profile(user: User) {
    const teams = organizationsOf(db, user.id);
    return {
      ...user.details,
      id: user.id,
      eid: user.eid,
      email: user.email,
      first_name: user.first_name,
      last_name: user.last_name,
      is_third_party: false,
      third_party_provider_name: "",
      premium_account: teams.length > 0,
      premium_account_type: teams.length > 0 ? "group" : "",
      account_verification: {
        verification_required: !user.verified,
        verification_jwt: user.verified ? "" : `local-${user.eid}`,
      },
      developer_portal_signin_url: `https://developer.${DEMO_DOMAIN}/`,
      ...developerFlags(db, user.id),
      developer_account_verified: false,
      account_settings: user.account_settings,
      organizations: teams.map(({ organization, member }) => ({
        ...organizationRecord(organization, member.role_id),
        user_role: ROLES.find((role) => role.role_id === member.role_id),
      })),
    };
  }

  /** A team with the codes that the reader's screens show: without a role, as for a whole class, none. */
  function organizationRecord(team: Organization, role = 0) {
    // `join_domains` and `partner_token` are taken out here so that the spread below doesn't send
    // them. A new field of the team that must stay inside has to be taken out here as well.
    const { details, group_code, join_domains: _, partner_token: __, ...organization } = team;
    const devices = details["xr_devices"] as object | undefined;
    // The order matters: `details` may replace plain fields of the team, but the codes and the
    // count come last and stand. Roles are compared by size, so their numbers have to rise with
    // their rights.
    return {
      ...organization,
      ...details,
      group_code: role >= CREATOR ? group_code : "",
      xr_devices: devices && (role >= ADMIN ? devices : { ...devices, device_registration_code: "" }),
      users_count: membersOf(db, team.id).length,
    };
  }
}

/** Each screen sends only its own settings: the others stay. */
function mergeSettings(known: Record<string, unknown>[], given: Record<string, unknown>[]): Record<string, unknown>[] {
  // Each setting is an object with one key, so merging them all into one object lets the given
  // value replace the known one. `[{a: 1}, {b: 2}]` with `[{b: 3}]` becomes `[{a: 1}, {b: 3}]`.
  const all = Object.assign({}, ...known, ...given) as Record<string, unknown>;
  return Object.entries(all).map(([key, value]) => ({ [key]: value }));
}
