import { randomInt } from "node:crypto";
import {
  type Member,
  type Organization,
  ROLES,
  type Role,
  type User,
  addMember,
  findUser,
  organizationsOf,
} from "./accounts.ts";
import type { Database } from "./database.ts";
import { ServiceError, badRequest, notAllowed, notFound } from "./errors.ts";
import { LOGO_ENDINGS, savePicture } from "./pictures.ts";
import type { StoredBookmark } from "./saved-models.ts";
import type { Session } from "./sessions.ts";

export const CREATOR = 2;
export const ADMIN = 3;

/** How long an invitation or a request to join waits for its answer, in milliseconds. */
const OPEN_FOR = 14 * 86_400_000;

export interface Invite {
  id: number;
  key: string;
  organization: number;
  /** The team's code when it was sent. Invitations from earlier versions lack it. */
  code?: string;
  inviter: number;
  email: string;
  role: number;
  status: "pending" | "accepted";
  sent: number;
}

export interface JoinRequest {
  key: string;
  organization: number;
  user: number;
  status: "pending" | "accepted" | "denied";
  text?: string;
  sent: number;
}

export const INVITES = "invite";
export const JOIN_REQUESTS = "join-request";

/**
 * The highest role that somebody gets without an administrator: the one in which an administrator has invited them or
 * in which they left, 0 for whoever was removed or refused. Kept by address, which stays the same when somebody deletes
 * their account and makes a new one.
 */
const roleLimits = (db: Database) => db.table<{ role: number }>("rejoin-limit");
const limitId = (team: Organization, email: string) => `${team.id}:${email.toLowerCase()}`;

export const roleLimit = (db: Database, team: Organization, email: string): number =>
  roleLimits(db).get(limitId(team, email))?.role ?? ADMIN;

export const setRoleLimit = (db: Database, team: Organization, email: string, role: number) =>
  roleLimits(db).set(limitId(team, email), { role });

/** The team that a request names, for a member with at least the given role. */
export function teamOf(db: Database, user: User, id: unknown, role = 1): Organization {
  const found = organizationsOf(db, user.id).find(
    ({ organization }) => organization.id === Number(id) || organization.eid === id,
  );
  if (!found) throw notFound("", "You are no longer in this team.");
  if (found.member.role_id < role) throw notAllowed("Your role in this team doesn't allow that.");
  return found.organization;
}

/** For requests that name no team: the person's own one. */
export function ownTeam(db: Database, user: User, role = 1): Organization {
  const [first] = organizationsOf(db, user.id);
  if (!first) throw notAllowed("You are in no team.");
  return teamOf(db, user, first.organization.id, role);
}

export const membersOf = (db: Database, team: number): Member[] =>
  db
    .table<Member>("member")
    .all()
    .filter(({ organization_id }) => organization_id === team);

/** The number of the user's role in a team; 0 for outsiders. */
export const roleIn = (db: Database, team: number, user: number): number =>
  db.table<Member>("member").get(`${team}:${user}`)?.role_id ?? 0;

export const roleOf = (id: unknown): Role => {
  const role = ROLES.find(({ role_id }) => role_id === Number(id));
  if (!role) throw badRequest(`There is no role ${id}.`);
  return role;
};

/** The role of people who join by themselves. */
export function defaultRole(team: Organization): number {
  const role = team.group_attributes.find(({ name }) => name === "default_user_role")?.value as
    Partial<Role> | undefined;
  return role?.role_id ?? CREATOR;
}

export function checkHasNoTeam(db: Database, user: User) {
  if (organizationsOf(db, user.id).length) {
    throw new ServiceError(409, "OPPH01.00131", "You are in a team already. Leave it before you join another.");
  }
}

/** Takes somebody in. Whoever comes without an administrator's approval gets the role of `findOwnRole`. */
export function joinTeam(db: Database, team: Organization, user: User, role: number) {
  const members = membersOf(db, team.id);
  if (members.some(({ user_id }) => user_id === user.id)) return;
  checkHasNoTeam(db, user);
  const limit = Number(team.details["user_limit"]);
  if (limit && members.length >= limit) throw new ServiceError(409, "OPPH01.00130", "This team is full.");
  addMember(db, team.id, user.id, role);
  roleLimits(db).delete(limitId(team, user.email));
  closeInvitations(db, user, team);
}

/** The role of the user's invitation, else what a code or link offers, as far as an administrator has left it to them. */
export function findOwnRole(db: Database, team: Organization, user: User, offered = defaultRole(team)): number {
  const role = findOpenInvite(db, user.email, team)?.role ?? Math.min(offered, roleLimit(db, team, user.email));
  if (!role) throw mustBeInvited();
  return role;
}

export const mustBeInvited = () =>
  new ServiceError(403, "OPPH01.00132", "An administrator has to invite you to this team.");

/** The invitation that waits for an address, from one team or from any. */
export function findOpenInvite(db: Database, email: string, team?: Organization): Invite | undefined {
  const isFromTeam = ({ organization }: Invite) =>
    team ? organization === team.id : !!db.table<Organization>("organization").get(organization);
  return db
    .table<Invite>(INVITES)
    .find((invite) => invite.email.toLowerCase() === email.toLowerCase() && isOpen(invite) && isFromTeam(invite));
}

/** What was pending between somebody and the team that they have now joined or made; other teams' requests end. */
export function closeInvitations(db: Database, user: User, team: Organization) {
  const [invites, requests] = [db.table<Invite>(INVITES), db.table<JoinRequest>(JOIN_REQUESTS)];
  const email = user.email.toLowerCase();
  for (const { id, organization, status, ...invite } of invites.all()) {
    const isAccepted = organization === team.id && status === "pending" && invite.email.toLowerCase() === email;
    if (isAccepted) invites.update(id, { status: "accepted" });
  }
  for (const { key, organization, status, user: asking } of requests.all()) {
    if (asking !== user.id || status !== "pending") continue;
    if (organization === team.id) requests.update(key, { status: "accepted" });
    else requests.delete(key);
  }
}

/** Teams that take people from the domain of the person's address. */
export function eligibleTeams(db: Database, user: User): Organization[] {
  const domain = user.email.toLowerCase().split("@").at(-1);
  const own = new Set(organizationsOf(db, user.id).map(({ organization }) => organization.id));
  return db
    .table<Organization>("organization")
    .all()
    .filter(
      ({ id, join_domains: domains }) => !own.has(id) && domains.some(({ email_domain }) => email_domain === domain),
    );
}

/** Takes somebody out. Without an administrator nobody could look after the team any more. */
export function removeMember(db: Database, team: Organization, { id, email }: User, isLeaving: boolean) {
  const role = roleIn(db, team.id, id);
  if (!role) throw notFound(`The member ${id}`);
  checkAdminStays(membersOf(db, team.id).filter(({ user_id }) => user_id !== id));
  db.table<Member>("member").delete(`${team.id}:${id}`);
  setRoleLimit(db, team, email, role);
  endInvitations(db, team, team.group_code, isLeaving ? id : undefined);
}

/** Leaves the way into the team to an administrator's next invitation. */
export function refuseUser(db: Database, team: Organization, { email }: User) {
  setRoleLimit(db, team, email, 0);
  const invite = findOpenInvite(db, email, team);
  if (invite) db.table<Invite>(INVITES).delete(invite.id);
}

/**
 * Invitations that give more than the team's code end with their sender's right to them: by one to a second address, the
 * sender could regain a role. A code that was replaced since they were sent gives nothing; `codeBefore` is the one that
 * has just been replaced. Those of somebody who leaves by themselves stay listed as expired, for an administrator to send
 * again.
 */
export function endInvitations(db: Database, team: Organization, codeBefore = team.group_code, leaving?: number) {
  const roles = new Map(membersOf(db, team.id).map(({ user_id, role_id }) => [user_id, role_id]));
  const invites = db.table<Invite>(INVITES);
  for (const { id, organization, code = codeBefore, inviter, role, status, sent } of invites.all()) {
    if (organization !== team.id || status !== "pending" || !sent) continue;
    const allowed = Math.max(code === team.group_code ? defaultRole(team) : 0, roles.get(inviter) ?? 0);
    if (role > allowed && inviter === leaving) invites.update(id, { sent: 0 });
    else if (role > allowed) invites.delete(id);
    // Those from earlier versions have none.
    else invites.update(id, { code });
  }
}

/** Its models stay with their owners. */
export function closeTeam(db: Database, team: Organization) {
  for (const { user_id } of membersOf(db, team.id)) db.table("member").delete(`${team.id}:${user_id}`);
  const models = db.table<StoredBookmark>("bookmark");
  for (const { id, access } of models.all()) {
    const others = access.filter(({ group_id }) => group_id !== team.id);
    if (others.length < access.length) models.update(id, { access: others });
  }
  // The team's shared sign-ins end with it.
  const sessions = db.table<Session>("session");
  for (const [id, { organization }] of sessions.entries()) if (organization === team.id) sessions.delete(id);
  db.table("organization").delete(team.id);
}

export function checkAdminStays(members: readonly Member[]) {
  if (members.length && !members.some(({ role_id }) => role_id === ADMIN)) {
    throw new ServiceError(
      409,
      "ORG01.00409",
      "The team needs an administrator. Give that role to somebody else first.",
    );
  }
}

export function newGroupCode(db: Database): string {
  const letters = "ABCDEFGHJKLMNPQRSTUVWXYZ";
  const taken = new Set(
    db
      .table<Organization>("organization")
      .all()
      .map(({ group_code }) => group_code),
  );
  for (;;) {
    const word = Array.from({ length: 5 }, () => letters[randomInt(letters.length)]).join("");
    const code = `${word}${randomInt(10, 100)}`;
    if (!taken.has(code)) return code;
  }
}

export const isOpen = ({ sent, status }: Pick<Invite | JoinRequest, "sent" | "status">) =>
  status === "pending" && sent > Date.now() - OPEN_FOR;

export const statusOf = (entry: Pick<Invite | JoinRequest, "sent" | "status">) =>
  entry.status === "pending" && !isOpen(entry) ? "expired" : entry.status;

interface TeamKeys {
  group_code?: unknown;
  group_invite_key?: unknown;
  group_quen_osptok?: unknown;
}

/** The team that a code, an invitation or a partner's token leads to, with the role that anybody gets there by it. */
export function findInvitation(
  db: Database,
  { group_code: code, group_invite_key: key, group_quen_osptok: token }: TeamKeys,
): { team: Organization; role: number } | undefined {
  const teams = db.table<Organization>("organization");
  const invite = key ? db.table<Invite>(INVITES).find((entry) => entry.key === key && isOpen(entry)) : undefined;
  const invitingTeam = invite && teams.get(invite.organization);
  // An invitation counts in its own team alone, whatever code comes with it. Its mail may have been passed on: a higher
  // role than the code's is for the invited address.
  if (invitingTeam) return { team: invitingTeam, role: Math.min(invite.role, defaultRole(invitingTeam)) };
  // People also type it.
  const typed = String(code ?? "")
    .replace(/\s/g, "")
    .toUpperCase();
  const team = teams.find(
    (entry) => (!!typed && entry.group_code === typed) || (!!token && entry.partner_token === token),
  );
  return team && { team, role: defaultRole(team) };
}

/** Makes the person a member where a sign-in or sign-up brings an invitation. */
export function acceptInvitation(db: Database, keys: TeamKeys, user: User) {
  const found = findInvitation(db, keys);
  if (!found) return;
  joinTeam(db, found.team, user, findOwnRole(db, found.team, user, found.role));
}

/** A user's apps as the developer site would have registered them. */
export const developerApps = (db: Database) => db.table<{ apps: object[] }>("developer-apps");

export function developerFlags(db: Database, user: number) {
  const isDeveloper = !!developerApps(db).get(user);
  return { developer_account: isDeveloper, developer_account_active: isDeveloper, developer_has_apps: isDeveloper };
}

/** Leaves a notice that `user` finds on the team page; `about` is the member who caused it. */
export function addNotice(db: Database, user: number, notice_type: string, about: User) {
  const id = db.nextNumber("notice");
  db.table("notice").set(id, {
    user,
    notice_id: id,
    notice_type,
    notice_created_date: new Date().toISOString(),
    notice_details: { transfer_user: { user_first_name: about.first_name, user_last_name: about.last_name } },
  });
}

export const person = (db: Database, id: number, email = "", role?: number) => {
  const user = db.table<User>("user").get(id) ?? findUser(db, email);
  return {
    user_id: user?.id ?? 0,
    user_email: user?.email ?? email,
    user_first_name: user?.first_name ?? "",
    user_last_name: user?.last_name ?? "",
    ...(role && { user_role: roleOf(role) }),
    ...developerFlags(db, user?.id ?? 0),
  };
};

export const logoOf = ({ details }: Organization) =>
  (details["group_logos"] as { xandu_app?: { default?: { logo_url?: string } } } | undefined)?.xandu_app?.default
    ?.logo_url ?? "";

/** A team as people see it who may join. */
export const teamSummary = (db: Database, team: Organization) => ({
  organization_id: team.id,
  organization_name: team.name,
  group_logos: { default: logoOf(team) },
  users_count: membersOf(db, team.id).length,
});

type Attribute = Organization["group_attributes"][number];

/** Settings come as one-key records and are kept as attributes. Each screen sends only its own: the others stay. */
export function applySettings(known: Attribute[], settings: unknown): Attribute[] {
  if (settings === undefined) return known;
  if (!Array.isArray(settings)) throw badRequest("account_settings is no list.");
  const attributes = new Map(known.map((attribute) => [attribute.name, attribute]));
  for (const [name, given] of settings.flatMap((entry) => Object.entries((entry ?? {}) as object))) {
    if (name === "default_user_role_id") {
      const attribute = { type: "app_settings", name: "default_user_role", value: roleOf(given) };
      attributes.set(attribute.name, attribute);
      continue;
    }
    const { value, description = "" } =
      given && typeof given === "object" ? (given as { value?: unknown; description?: string }) : { value: given };
    const type = attributes.get(name)?.type ?? (name.startsWith("account_") ? "account_settings" : "app_settings");
    attributes.set(name, { type, name, value, value_desc: description, description });
  }
  return [...attributes.values()];
}

/** Keeps a logo that came as a data address, and gives the address under which it is served. */
export function saveLogo(uploads: string, logo: unknown): string | undefined {
  const { delete: remove, image_src } = ((logo as { default?: object } | undefined)?.default ?? {}) as {
    delete?: string;
    image_src?: string;
  };
  if (remove === "1") return "";
  if (!image_src) return undefined;
  return savePicture(uploads, "logos", image_src, LOGO_ENDINGS);
}
