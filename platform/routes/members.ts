/*
 * Answers the requests about who belongs to a team: its members and their roles, the invitations
 * it sends, and the requests of people who want in. Each handler finds the user from the session
 * first, and those that act for a team then look it up together with the role they ask for.
 * Changes of several records run inside a transaction. Removing a member goes through handOver
 * first, so that the models shared with the team find their new owner while the membership can
 * still be looked up.
 */
import { randomBytes } from "node:crypto";
import type { FastifyRequest } from "fastify";
import { type Member, type Organization, type User, findUser } from "../accounts.ts";
import type { Database } from "../database.ts";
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
  checkHasNoTeam,
  eligibleTeams,
  endInvitations,
  findInvitation,
  findOpenInvite,
  findOwnRole,
  isOpen,
  joinTeam,
  membersOf,
  mustBeInvited,
  ownTeam,
  person,
  refuseUser,
  removeMember,
  roleIn,
  roleLimit,
  roleOf,
  setRoleLimit,
  statusOf,
  teamOf,
  teamSummary,
} from "../teams.ts";
import { body } from "./sign-in.ts";

/**
 * One member whose models move. Without transfer_user_id there is no heir, and handOver then
 * decides by whether the member is leaving.
 */
interface Transfer {
  user_id: number;
  group_bookmarks?: { transfer_user_id?: number };
}

/**
 * The longest list readList takes unless told otherwise: 50 entries pass, 51 are refused.
 */
const BATCH_SIZE = 50;
/** Invitations are sent again all at once. */
const MOST_INVITES = 1000;
const ADDRESS = /^[^@\s]+@[^@\s]+\.[^@\s]+$/;

type Handler = (platform: Platform, request: FastifyRequest) => object;

/** The people of a team: members, invitations and those who ask to join. */
export function memberRoutes(platform: Platform) {
  const { server } = platform;
  // The handlers are plain functions that throw. The async wrapper turns a throw into a rejected
  // promise, which Fastify answers as an error.
  const answer = (handler: Handler) => async (request: FastifyRequest) => handler(platform, request);
  server.get("/ws/organization/users", answer(listMembers));
  server.post("/ws/organization/users", answer(changeMembers));
  server.post("/ws/organization/bookmark/transfer", answer(transferModels));
  server.post("/ws/organization/user/leave", answer(leaveTeam));
  server.post("/ws/organization/user/add", answer(joinByCode));
  server.get("/ws/organization/invite", answer(listInvites));
  server.post("/ws/organization/invite", answer(sendInvites));
  server.get("/ws/organization/join/requests", answer(listJoinRequests));
  server.post("/ws/organization/join/requests", answer(decideJoinRequests));
  server.get("/ws/user/join/requests/eligibility", answer(listEligibleTeams));
  server.get("/ws/user/join/requests", answer(listOwnRequests));
  server.post("/ws/user/join/requests", answer(askToJoin));
  server.delete("/ws/user/join/requests", answer(withdrawRequest));
}

const requestsOf = (db: Database) => db.table<JoinRequest>(JOIN_REQUESTS);
const teamsOf = (db: Database) => db.table<Organization>("organization");
const isDecided = (message: string) => new ServiceError(409, "JRQ01.00409", message);
const hasLeft = () => notFound("", "This person has left the team.");

function listMembers({ db, sessions }: Platform, request: FastifyRequest) {
  const team = teamOf(db, sessions.user(request), query(request)["group_id"], CREATOR);
  return { users: membersOf(db, team.id).map(({ user_id, role_id }) => person(db, user_id, "", role_id)) };
}

function changeMembers({ db, sessions }: Platform, request: FastifyRequest) {
  const { group_id, update_users, remove_users } = body(request);
  const team = teamOf(db, sessions.user(request), group_id, ADMIN);
  db.transaction(() => {
    // A list that is left out means no change, while anything else that isn't a list is refused by
    // readList.
    if (update_users !== undefined) changeRoles(db, team, readList<{ user_id: number; role_id: number }>(update_users));
    for (const transfer of remove_users === undefined ? [] : readList<Transfer>(remove_users)) {
      // handOver and readMember both look the person up among the team's members, so they have to
      // run before removeMember.
      handOver(db, team, transfer, true);
      const user = db.table<User>("user").get(readMember(db, team, transfer.user_id))!;
      removeMember(db, team, user, false);
      refuseUser(db, team, user);
    }
  });
  return {};
}

function changeRoles(db: Database, team: Organization, updates: { user_id: number; role_id: number }[]) {
  // The map keeps one role for each person, so when somebody is named twice the last entry counts.
  const changed = new Map(updates.map(({ user_id, role_id }) => [user_id, roleOf(role_id).role_id]));
  const all = membersOf(db, team.id).map((member) => ({
    ...member,
    role_id: changed.get(member.user_id) ?? member.role_id,
  }));
  // Ids are compared strictly here: a user_id sent as the text "7" doesn't match member 7 and ends
  // as somebody who has left.
  for (const id of changed.keys()) {
    if (!all.some(({ user_id }) => user_id === id)) throw hasLeft();
  }
  // The check gets the team as it would be after all changes and before any is written. One
  // request can therefore demote one administrator and promote another, in whichever order they
  // are listed.
  checkAdminStays(all);
  for (const member of all) db.table<Member>("member").set(`${team.id}:${member.user_id}`, member);
  endInvitations(db, team);
}

/**
 * The team's models of one member go to another; when somebody leaves without an heir they keep them, privately. Gives
 * the number of models.
 */
function handOver(db: Database, team: Organization, { user_id, group_bookmarks }: Transfer, isLeaving: boolean) {
  const owner = readMember(db, team, user_id);
  // The heir must belong to the same team. readMember throws for anybody else before a single
  // model has changed.
  const heir = group_bookmarks?.transfer_user_id;
  const next = heir === undefined ? undefined : readMember(db, team, heir);
  const models = db.table<StoredBookmark>("bookmark");
  const shared = models
    .all()
    .filter((model) => model.owner === owner && model.access.some(({ group_id }) => group_id === team.id));
  // With an heir only the owner changes, so the team keeps its access. Without one, a leaving
  // owner keeps the model but the team's access entries go, and so does its public state. Without
  // an heir and without leaving, the model stays as it is.
  for (const model of shared) {
    if (next !== undefined) models.update(model.id, { owner: next });
    else if (isLeaving) {
      const access = model.access.filter(({ group_id }) => group_id !== team.id);
      models.update(model.id, { access, isPublic: false });
    }
  }
  // Counts the models found, including those that were left unchanged.
  return shared.length;
}

/** The member's number: an id that came as text would own models that nobody has. */
function readMember(db: Database, team: Organization, id: unknown): number {
  const member = db.table<Member>("member").get(`${team.id}:${String(id)}`);
  if (!member) throw hasLeft();
  return member.user_id;
}

function transferModels({ db, sessions }: Platform, request: FastifyRequest) {
  const { group_id, transfer_bookmarks } = body(request);
  const team = teamOf(db, sessions.user(request), group_id, ADMIN);
  // With isLeaving false, an entry that names no heir changes nothing, and the team still sees the
  // models.
  db.transaction(() =>
    readList<Transfer>(transfer_bookmarks).forEach((transfer) => handOver(db, team, transfer, false)),
  );
  return {};
}

function leaveTeam({ db, sessions }: Platform, request: FastifyRequest) {
  const user = sessions.user(request);
  const team = teamOf(db, user, body(request)["group_id"]);
  db.transaction(() => {
    // The first other administrator inherits without being asked. If there is none, handOver is
    // skipped altogether and only removeMember runs.
    const heir = membersOf(db, team.id).find(
      ({ role_id, user_id }) => role_id === ADMIN && user_id !== user.id,
    )?.user_id;
    if (heir !== undefined) {
      const count = handOver(db, team, { user_id: user.id, group_bookmarks: { transfer_user_id: heir } }, true);
      // The heir hears about it only when at least one model has changed hands.
      if (count) addNotice(db, heir, "content_ownership_transfer", user);
    }
    removeMember(db, team, user, true);
  });
  return {};
}

/** A code names its team; without one, the team that is named must have invited the user. */
function joinByCode({ db, sessions }: Platform, request: FastifyRequest) {
  const user = sessions.user(request);
  const { group_code, group_eid } = body(request);
  // A code wins when both are sent, and the named team is then ignored.
  const team = group_code
    ? findInvitation(db, { group_code })?.team
    : teamsOf(db).find((entry) => entry.eid === group_eid && !!findOpenInvite(db, user.email, entry));
  if (!team) throw group_code ? new ServiceError(400, "OPPH01.00126", "invalid invite code") : mustBeInvited();
  // The role comes from what the team has on record for this user, never from the request.
  joinTeam(db, team, user, findOwnRole(db, team, user));
  return { organization_name: team.name };
}

function listInvites({ db, sessions }: Platform, request: FastifyRequest) {
  const team = teamOf(db, sessions.user(request), query(request)["group_id"], CREATOR);
  // Invitations that are no longer pending stay in the table but aren't listed.
  const invites = db
    .table<Invite>(INVITES)
    .all()
    .filter(({ organization, status }) => organization === team.id && status === "pending");
  return {
    invites: invites.map((invite) => ({
      invite_id: invite.id,
      invite_status: statusOf(invite),
      inviter_user: person(db, invite.inviter),
      invitee_user: person(db, 0, invite.email, invite.role),
    })),
  };
}

function sendInvites(platform: Platform, request: FastifyRequest) {
  const { db, sessions } = platform;
  const user = sessions.user(request);
  const { group_eid, invite_emails } = body(request);
  const team = teamOf(db, user, group_eid, CREATOR);
  const ownRole = roleIn(db, team.id, user.id);
  // Every entry gets its own result, so an address that is refused doesn't hold up the others.
  // They are handled in order: an address listed twice finds its own pending invitation the second
  // time and renews it.
  const messages = readList<{ user_email?: string; role_id?: number }>(invite_emails, MOST_INVITES).map((entry) => {
    const email = String(entry.user_email ?? "").trim();
    const reason = refusal(db, team, email, roleOf(entry.role_id).role_id, ownRole);
    if (!reason) invite(platform, team, user, email, Number(entry.role_id));
    // Only an administrator's invitation sets this limit. refusal() holds later inviters of lower
    // rank to it, so they can't raise the role an administrator chose for this address.
    if (!reason && ownRole === ADMIN) setRoleLimit(db, team, email, Number(entry.role_id));
    return { status: reason ? "error" : "success", reason, email };
  });
  return { results_summary: { messages } };
}

/**
 * Gives the reason against an invitation, or an empty string when there is none. The first rule
 * that fails is the one reported.
 */
function refusal(db: Database, team: Organization, email: string, role: number, ownRole: number): string {
  if (!ADDRESS.test(email)) return "This isn't an e-mail address.";
  if (role > ownRole) return "You can't give a higher role than your own.";
  // No open invitation counts as role 0 and never stands in the way. The rule is needed because
  // invite() overwrites the earlier role: without it, somebody of lower rank could reduce an
  // invitation made by somebody higher.
  if ((findOpenInvite(db, email, team)?.role ?? 0) > ownRole)
    return "This person is invited with a higher role already.";
  if (ownRole < ADMIN && role > roleLimit(db, team, email))
    return "Only an administrator can give this person that role.";
  // An address without an account can't be a member yet, so it passes this last test.
  const known = findUser(db, email);
  const isMember = known && membersOf(db, team.id).some(({ user_id }) => user_id === known.id);
  return isMember ? "This person is in the team already." : "";
}

/** A second invitation renews the first, whose mail goes on to work. */
function invite({ db, log }: Platform, team: Organization, inviter: User, email: string, role: number) {
  const invites = db.table<Invite>(INVITES);
  const isSame = (entry: Invite) => entry.organization === team.id && entry.email.toLowerCase() === email.toLowerCase();
  const earlier = invites.find((entry) => isSame(entry) && entry.status === "pending");
  // The old id makes the new entry replace the old one in the table, and the old key keeps the
  // earlier link valid. Role, inviter and time are those of the latest invitation.
  const id = earlier?.id ?? db.nextNumber(INVITES);
  const key = earlier?.key ?? randomBytes(12).toString("base64url");
  const entry: Invite = {
    id,
    key,
    organization: team.id,
    code: team.group_code,
    inviter: inviter.id,
    email,
    role,
    status: "pending",
    sent: Date.now(),
  };
  invites.set(id, entry);
  // Somebody with an account signs in, anybody else creates one first; the key travels along in
  // both cases.
  const page = findUser(db, email) ? "/login" : "/login/create";
  log(`Mail to ${email}: join the ${team.name} team at ${page}?group_invite=${key}`);
}

function listJoinRequests({ db, sessions }: Platform, request: FastifyRequest) {
  const team = ownTeam(db, sessions.user(request), ADMIN);
  const { join_request_key: key } = query(request);
  // With a key the request is found whatever its status, so a link from a mail still shows one
  // that has been decided. Without a key only the pending ones are listed. A key that belongs to
  // another team finds nothing.
  const found = requestsOf(db)
    .all()
    .filter((entry) => entry.organization === team.id && (key ? entry.key === key : entry.status === "pending"));
  return { join_request_count: found.length, join_requests: found.map((entry) => toJoinRequest(db, entry)) };
}

function decideJoinRequests({ db, sessions }: Platform, request: FastifyRequest) {
  const team = ownTeam(db, sessions.user(request), ADMIN);
  const { join_requests_accept: accepted, join_requests_deny: denied } = body(request);
  db.transaction(() => {
    for (const { join_request_key, user_role_id } of accepted === undefined
      ? []
      : readList<Record<string, unknown>>(accepted)) {
      const entry = findRequest(db, team, join_request_key);
      // Whoever has joined meanwhile, by a code for instance, has the role that was given there.
      if (entry.status === "accepted") {
        // Accepting once more only sets the role, and changeRoles throws if the person has left
        // the team since.
        changeRoles(db, team, [{ user_id: entry.user, role_id: Number(user_role_id) }]);
        continue;
      }
      if (entry.status === "denied") throw isDecided("This request was denied meanwhile.");
      const user = db.table<User>("user").get(entry.user);
      // If the account no longer exists nobody joins, but the request is closed all the same.
      if (user) joinTeam(db, team, user, roleOf(user_role_id).role_id);
      requestsOf(db).update(entry.key, { status: "accepted" });
    }
    for (const key of denied === undefined ? [] : readList<string>(denied)) {
      const entry = findRequest(db, team, key);
      if (entry.status === "accepted") throw isDecided("This request was accepted meanwhile.");
      // Denying twice is no error, unlike accepting a denied request. Skipping it keeps refuseUser
      // from running again.
      if (entry.status === "denied") continue;
      requestsOf(db).update(entry.key, { status: "denied" });
      refuseUser(db, team, db.table<User>("user").get(entry.user)!);
    }
  });
  return {};
}

function findRequest(db: Database, team: Organization, key: unknown): JoinRequest {
  const entry = requestsOf(db).get(String(key));
  // An unknown key gives undefined, which differs from the team's id as well, so one comparison
  // covers both a missing request and one for another team.
  if (entry?.organization !== team.id) {
    throw notFound("", "This request was withdrawn, or its sender has joined another team.");
  }
  return entry;
}

function toJoinRequest(db: Database, entry: JoinRequest) {
  return {
    join_request_key: entry.key,
    request_status: statusOf(entry),
    request_user: person(db, entry.user),
    request_organization: teamSummary(db, teamsOf(db).get(entry.organization)!),
    ...(entry.text && { request_desc: entry.text }),
  };
}

function listEligibleTeams({ db, sessions }: Platform, request: FastifyRequest) {
  const found = eligibleTeams(db, sessions.user(request));
  return { eligible_orgs: found.map((team) => teamSummary(db, team)), eligible_orgs_count: found.length };
}

function listOwnRequests({ db, sessions }: Platform, request: FastifyRequest) {
  const user = sessions.user(request);
  // Requests to teams that no longer exist are dropped, because toJoinRequest relies on finding
  // the team.
  const own = requestsOf(db)
    .all()
    .filter((entry) => entry.user === user.id && teamsOf(db).get(entry.organization));
  return { join_requests: own.map((entry) => toJoinRequest(db, entry)) };
}

function askToJoin({ db, sessions, log }: Platform, request: FastifyRequest) {
  const user = sessions.user(request);
  const { organization_id, request_desc: text } = body(request);
  checkHasNoTeam(db, user);
  // Searching only the eligible teams means that an unknown id and a team closed to this address
  // get the same refusal. Number() lets the id arrive as text, so "12" finds team 12.
  const team = eligibleTeams(db, user).find(({ id }) => id === Number(organization_id));
  if (!team) throw notAllowed("This team takes no requests from your address.");
  const open = requestsOf(db).find(
    (entry) => entry.user === user.id && entry.organization === team.id && isOpen(entry),
  );
  // Asking again while a request is open keeps its key. The entry is then overwritten with the new
  // text and time, and links in earlier mails still lead to it.
  const key = open?.key ?? randomBytes(9).toString("base64url");
  requestsOf(db).set(key, {
    key,
    organization: team.id,
    user: user.id,
    status: "pending",
    sent: Date.now(),
    ...(typeof text === "string" && { text }),
  });
  for (const { user_id } of membersOf(db, team.id).filter(({ role_id }) => role_id === ADMIN)) {
    // The link ends in "action=" so that the mail can append either accept or deny.
    const link = `/account/team?join_request_key=${key}&action=`;
    log(`Mail to ${person(db, user_id).user_email}: ${user.email} asks to join, ${link}accept or ${link}deny`);
  }
  return { join_request_key: key };
}

function withdrawRequest({ db, sessions }: Platform, request: FastifyRequest) {
  const user = sessions.user(request);
  const key = String(body(request)["join_request_key"] ?? "");
  const entry = requestsOf(db).get(key);
  // A missing request and somebody else's get the same answer.
  if (entry?.user !== user.id) throw notFound("This request of yours");
  // Pending and denied requests can both be withdrawn; only an accepted one stays.
  if (entry.status === "accepted") throw isDecided("You are in this team already.");
  requestsOf(db).delete(key);
  return {};
}

const query = (request: { query: unknown }) => request.query as Record<string, string | undefined>;

/**
 * Checks the list and its length but not what is inside. T is the caller's word for the entries,
 * so whoever uses them has to check the ids, as readMember and findRequest do.
 */
function readList<T>(list: unknown, longest = BATCH_SIZE): T[] {
  if (!Array.isArray(list)) throw badRequest("A list was expected.");
  if (list.length > longest) throw badRequest(`One request carries at most ${longest} entries.`);
  return list as T[];
}
