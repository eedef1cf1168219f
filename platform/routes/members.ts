import { randomBytes } from "node:crypto";
import { type Member, type Organization, type User, findUser } from "../accounts.ts";
import { ServiceError, badRequest, notAllowed, notFound } from "../errors.ts";
import type { StoredBookmark } from "../saved-models.ts";
import type { Platform } from "../server.ts";
import {
  ADMIN,
  CREATOR,
  INVITES,
  type Invite,
  JOIN_REQUESTS,
  type JoinRequest,
  addNotice,
  checkAdminStays,
  eligibleTeams,
  findInvitation,
  isOpen,
  joinTeam,
  membersOf,
  ownTeam,
  person,
  removeMember,
  roleOf,
  statusOf,
  teamOf,
  teamSummary,
} from "../teams.ts";
import { body } from "./sign-in.ts";

interface Transfer {
  user_id: number;
  group_bookmarks?: { transfer_user_id?: number };
}

const BATCH_SIZE = 50;
const ADDRESS = /^[^@\s]+@[^@\s]+\.[^@\s]+$/;

/** The people of a team: members, invitations and those who ask to join. */
export function memberRoutes({ server, db, sessions, log }: Platform) {
  const members = db.table<Member>("member");
  const invites = db.table<Invite>(INVITES);
  const requests = db.table<JoinRequest>(JOIN_REQUESTS);
  const teams = db.table<Organization>("organization");

  server.get("/ws/organization/users", async (request) => {
    const team = teamOf(db, sessions.user(request), query(request)["group_id"]);
    return { users: membersOf(db, team.id).map(({ user_id, role_id }) => person(db, user_id, "", role_id)) };
  });

  server.post("/ws/organization/users", async (request) => {
    const { group_id, update_users, remove_users } = body(request);
    const team = teamOf(db, sessions.user(request), group_id, ADMIN);
    db.transaction(() => {
      if (update_users !== undefined) changeRoles(team, readList<{ user_id: number; role_id: number }>(update_users));
      for (const transfer of remove_users === undefined ? [] : readList<Transfer>(remove_users)) {
        handOver(team, transfer, true);
        removeMember(db, team, transfer.user_id);
      }
    });
    return {};
  });

  server.post("/ws/organization/bookmark/transfer", async (request) => {
    const { group_id, transfer_bookmarks } = body(request);
    const team = teamOf(db, sessions.user(request), group_id, ADMIN);
    db.transaction(() => readList<Transfer>(transfer_bookmarks).forEach((transfer) => handOver(team, transfer, false)));
    return {};
  });

  server.post("/ws/organization/user/leave", async (request) => {
    const user = sessions.user(request);
    const team = teamOf(db, user, body(request)["group_id"]);
    db.transaction(() => {
      removeMember(db, team, user.id);
      const heir = membersOf(db, team.id).find(({ role_id }) => role_id === ADMIN)?.user_id;
      if (heir === undefined) return;
      handOver(team, { user_id: user.id, group_bookmarks: { transfer_user_id: heir } }, true);
      addNotice(db, heir, "content_ownership_transfer", user);
    });
    return {};
  });

  server.post("/ws/organization/user/add", async (request) => {
    const user = sessions.user(request);
    const { group_code, group_eid } = body(request);
    const team = group_code
      ? findInvitation(db, { group_code })?.team
      : eligibleTeams(db, user).find(({ eid }) => eid === group_eid);
    if (!team) throw new ServiceError(400, "OPPH01.00126", "invalid invite code");
    joinTeam(db, team, user);
    return { organization_name: team.name };
  });

  // Invitations

  server.get("/ws/organization/invite", async (request) => {
    const team = teamOf(db, sessions.user(request), query(request)["group_id"]);
    const own = invites.all().filter(({ organization, status }) => organization === team.id && status === "pending");
    return {
      invites: own.map((invite) => ({
        invite_id: invite.id,
        invite_status: statusOf(invite),
        inviter_user: person(db, invite.inviter),
        invitee_user: person(db, 0, invite.email, invite.role),
      })),
    };
  });

  server.post("/ws/organization/invite", async (request) => {
    const user = sessions.user(request);
    const { group_eid, invite_emails } = body(request);
    const team = teamOf(db, user, group_eid, CREATOR);
    const ownRole = membersOf(db, team.id).find(({ user_id }) => user_id === user.id)?.role_id ?? 0;
    const messages = readList<{ user_email?: string; role_id?: number }>(invite_emails).map((entry) => {
      const email = String(entry.user_email ?? "").trim();
      const reason = refusal(team, email, roleOf(entry.role_id).role_id, ownRole);
      if (!reason) invite(team, user, email, Number(entry.role_id));
      return { status: reason ? "error" : "success", reason, email };
    });
    return { results_summary: { messages } };
  });

  function refusal(team: Organization, email: string, role: number, ownRole: number): string {
    if (!ADDRESS.test(email)) return "This isn't an e-mail address.";
    if (role > ownRole) return "You can't give a higher role than your own.";
    const known = findUser(db, email);
    const isMember = known && membersOf(db, team.id).some(({ user_id }) => user_id === known.id);
    return isMember ? "This person is in the team already." : "";
  }

  /** A second invitation takes the place of the first. */
  function invite(team: Organization, inviter: User, email: string, role: number) {
    const isSame = (entry: Invite) =>
      entry.organization === team.id && entry.email.toLowerCase() === email.toLowerCase();
    const id = invites.find((entry) => isSame(entry) && entry.status === "pending")?.id ?? db.nextNumber(INVITES);
    const key = randomBytes(12).toString("base64url");
    const entry: Invite = {
      id,
      key,
      organization: team.id,
      inviter: inviter.id,
      email,
      role,
      status: "pending",
      sent: Date.now(),
    };
    invites.set(id, entry);
    const page = findUser(db, email) ? "/login" : "/login/create";
    log(`Mail to ${email}: join the ${team.name} team at ${page}?group_invite=${key}`);
  }

  // Requests to join

  server.get("/ws/organization/join/requests", async (request) => {
    const team = ownTeam(db, sessions.user(request), ADMIN);
    const { join_request_key: key } = query(request);
    const found = requests
      .all()
      .filter((entry) => entry.organization === team.id && (key ? entry.key === key : entry.status === "pending"));
    return { join_request_count: found.length, join_requests: found.map(toJoinRequest) };
  });

  server.post("/ws/organization/join/requests", async (request) => {
    const team = ownTeam(db, sessions.user(request), ADMIN);
    const { join_requests_accept: accepted, join_requests_deny: denied } = body(request);
    db.transaction(() => {
      for (const { join_request_key, user_role_id } of accepted === undefined
        ? []
        : readList<Record<string, unknown>>(accepted)) {
        const entry = findRequest(team, join_request_key);
        const user = db.table<User>("user").get(entry.user);
        if (user) joinTeam(db, team, user, roleOf(user_role_id).role_id);
        requests.update(entry.key, { status: "accepted" });
      }
      for (const key of denied === undefined ? [] : readList<string>(denied)) {
        requests.update(findRequest(team, key).key, { status: "denied" });
      }
    });
    return {};
  });

  server.get("/ws/user/join/requests/eligibility", async (request) => {
    const found = eligibleTeams(db, sessions.user(request));
    return { eligible_orgs: found.map((team) => teamSummary(db, team)), eligible_orgs_count: found.length };
  });

  server.get("/ws/user/join/requests", async (request) => {
    const user = sessions.user(request);
    const own = requests.all().filter((entry) => entry.user === user.id && teams.get(entry.organization));
    return { join_requests: own.map(toJoinRequest) };
  });

  server.post("/ws/user/join/requests", async (request) => {
    const user = sessions.user(request);
    const { organization_id, request_desc: text } = body(request);
    const team = eligibleTeams(db, user).find(({ id }) => id === Number(organization_id));
    if (!team) throw notAllowed("This team takes no requests from your address.");
    const open = requests.find(
      (entry) => entry.user === user.id && entry.organization === team.id && isOpen(entry as never),
    );
    const key = open?.key ?? randomBytes(9).toString("base64url");
    requests.set(key, {
      key,
      organization: team.id,
      user: user.id,
      status: "pending",
      sent: Date.now(),
      ...(typeof text === "string" && { text }),
    });
    for (const { user_id } of membersOf(db, team.id).filter(({ role_id }) => role_id === ADMIN)) {
      const link = `/account/team?join_request_key=${key}&action=`;
      log(`Mail to ${person(db, user_id).user_email}: ${user.email} asks to join, ${link}accept or ${link}deny`);
    }
    return { join_request_key: key };
  });

  server.delete("/ws/user/join/requests", async (request) => {
    const user = sessions.user(request);
    const key = String(body(request)["join_request_key"] ?? "");
    if (requests.get(key)?.user !== user.id) throw notFound("This request of yours");
    requests.delete(key);
    return {};
  });

  function toJoinRequest(entry: JoinRequest) {
    return {
      join_request_key: entry.key,
      request_status: statusOf(entry),
      request_user: person(db, entry.user),
      request_organization: teamSummary(db, teams.get(entry.organization)!),
      ...(entry.text && { request_desc: entry.text }),
    };
  }

  function findRequest(team: Organization, key: unknown): JoinRequest {
    const entry = requests.get(String(key));
    if (entry?.organization !== team.id) throw notFound("This request to join");
    return entry;
  }

  function changeRoles(team: Organization, updates: { user_id: number; role_id: number }[]) {
    const changed = new Map(updates.map(({ user_id, role_id }) => [user_id, roleOf(role_id).role_id]));
    const all = membersOf(db, team.id).map((member) => ({
      ...member,
      role_id: changed.get(member.user_id) ?? member.role_id,
    }));
    for (const id of changed.keys()) {
      if (!all.some(({ user_id }) => user_id === id)) throw notFound(`The member ${id}`);
    }
    checkAdminStays(all);
    for (const member of all) members.set(`${team.id}:${member.user_id}`, member);
  }

  /** The team's models of one member go to another; when somebody leaves without an heir they go as well. */
  function handOver(team: Organization, { user_id, group_bookmarks }: Transfer, isLeaving: boolean) {
    const heir = group_bookmarks?.transfer_user_id;
    if (heir !== undefined && !members.get(`${team.id}:${heir}`)) throw notFound(`The member ${heir}`);
    const models = db.table<StoredBookmark>("bookmark");
    for (const model of models.all()) {
      if (model.owner !== user_id || !model.access.some(({ group_id }) => group_id === team.id)) continue;
      if (heir !== undefined) models.update(model.id, { owner: heir });
      else if (isLeaving) models.delete(model.id);
    }
  }
}

const query = (request: { query: unknown }) => request.query as Record<string, string | undefined>;

function readList<T>(list: unknown): T[] {
  if (!Array.isArray(list)) throw badRequest("A list was expected.");
  if (list.length > BATCH_SIZE) throw badRequest(`One request carries at most ${BATCH_SIZE} entries.`);
  return list as T[];
}
