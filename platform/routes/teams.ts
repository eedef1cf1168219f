/*
 * Registers the routes with which a team is founded, changed, closed, found by an invitation and
 * given mail domains. A handler first takes the user from the session, then gets the team through
 * teamOf or ownTeam, which also check the role where ADMIN is passed; the public profile alone
 * asks for no session. Input is checked before the team's record is written. Changes to settings
 * or to the code are followed by endInvitations, which needs the new state of the team.
 */
import type { FastifyRequest } from "fastify";
import { NEW_TEAM, type Organization, type User, addMember } from "../accounts.ts";
import type { Database } from "../database.ts";
import { ServiceError, badRequest, notAllowed } from "../errors.ts";
import type { Platform } from "../server.ts";
import {
  ADMIN,
  addNotice,
  applySettings,
  checkHasNoTeam,
  closeInvitations,
  closeTeam,
  endInvitations,
  findInvitation,
  logoOf,
  membersOf,
  newGroupCode,
  ownTeam,
  saveLogo,
  teamOf,
} from "../teams.ts";
import { body } from "./sign-in.ts";

/** Whoever has an address there has it from a provider, not from a school or a company. */
const PUBLIC_MAIL = new Set(["gmail.com", "hotmail.com", "icloud.com", "outlook.com", "yahoo.com"]);
/** Whoever is invited reads it. In characters. */
const LONGEST_NAME = 1000;
/**
 * Needs at least one dot and knows lower case only, so callers convert first: "school.org" fits,
 * "localhost" and "-a.org" don't.
 */
const DOMAIN = /^[a-z0-9](?:[a-z0-9-]*[a-z0-9])?(?:\.[a-z0-9-]+)+$/;

/** Teams themselves: their settings, their code and the domains whose people may ask to join. */
export function teamRoutes({ server, db, sessions, uploads }: Platform) {
  const teams = db.table<Organization>("organization");

  server.post("/ws/organization/create", async (request) => {
    const user = sessions.user(request);
    const name = readName(body(request)["account_name"]);
    checkHasNoTeam(db, user);
    // Number, team, first administrator and closed invitations belong together: a team stored
    // without its member would have nobody who may change or close it.
    return db.transaction(() => {
      const id = db.nextNumber("organization");
      const logo = saveLogo(uploads, body(request)["account_logo"]);
      const team = teams.set(id, {
        id,
        eid: `o${id}`,
        name,
        group_code: newGroupCode(db),
        join_domains: [],
        partner_token: "",
        group_attributes: applySettings([], body(request)["account_settings"]),
        details: { ...NEW_TEAM, product_acctid: `pa${id}`, ...(logo && { group_logos: logos(logo) }) },
      });
      addMember(db, id, user.id, ADMIN);
      closeInvitations(db, user, team);
      return { group_id: id };
    });
  });

  server.post("/ws/organization/update", async (request) => {
    const { group_id, account_name, account_settings, account_logo } = body(request);
    // The role is checked before saveLogo runs, so a refused request stores no picture.
    const team = teamOf(db, sessions.user(request), group_id, ADMIN);
    const logo = saveLogo(uploads, account_logo);
    const group_attributes = applySettings(team.group_attributes, account_settings);
    // A field that wasn't sent keeps its value, as undefined is left out of the spread. readName
    // runs while the argument is built, so a bad name throws before the record is touched.
    teams.update(team.id, {
      ...(account_name !== undefined && { name: readName(account_name) }),
      group_attributes,
      details: { ...team.details, ...(logo !== undefined && { group_logos: logos(logo) }) },
    });
    endInvitations(db, { ...team, group_attributes });
    return {};
  });

  server.delete("/ws/organization/delete", async (request) => {
    const user = sessions.user(request);
    const team = teamOf(db, user, body(request)["group_id"], ADMIN);
    db.transaction(() => {
      // The members have to be read and told before closeTeam runs. Whoever closes the team gets
      // no notice of it.
      for (const { user_id } of membersOf(db, team.id)) {
        if (user_id !== user.id) addNotice(db, user_id, "team_account_closed", user);
      }
      closeTeam(db, team);
    });
    return {};
  });

  server.get("/ws/organization/public/profile", async (request) => {
    const keys = request.query as Record<string, string>;
    const found = findInvitation(db, keys);
    // Both kinds of invitation fail with 404, but the code in the answer tells a bad token from a
    // bad invite code.
    if (!found && keys["group_quen_osptok"]) throw new ServiceError(404, "OPPH01.00111", "invalid token");
    if (!found) throw new ServiceError(404, "OPPH01.00126", "invalid invite code");
    return { name: found.team.name, group_logo_default: logoOf(found.team) };
  });

  server.post("/ws/organization/generate/groupcode", async (request) => {
    const team = teamOf(db, sessions.user(request), body(request)["group_id"], ADMIN);
    const group_code = newGroupCode(db);
    teams.update(team.id, { group_code });
    // The spread carries the new code, while the third argument is the old one, taken from the
    // team as it was read before the update.
    endInvitations(db, { ...team, group_code }, team.group_code);
    return { group_code };
  });

  server.post("/ws/organization/join/domain/check", async (request) => {
    sessions.user(request);
    // The answer is keyed by the text as it was sent, so that the asker finds it again, but
    // compared in its trimmed lower-case form: " Gmail.com" stays the key and is still reported as
    // blacklisted.
    const checked = readDomains(request).map((domain) => [
      domain,
      { is_blacklisted: PUBLIC_MAIL.has(domain.trim().toLowerCase()) },
    ]);
    return { email_domains_checked: Object.fromEntries(checked) };
  });

  server.get("/ws/organization/join/domains", async (request) => ({
    email_domains: ownTeam(db, sessions.user(request)).join_domains,
  }));

  server.post("/ws/organization/join/domains", async (request) => {
    const team = ownTeam(db, sessions.user(request), ADMIN);
    const known = new Set(team.join_domains.map(({ email_domain }) => email_domain));
    const given = new Set(readDomains(request).map((domain) => domain.trim().toLowerCase()));
    // The whole list is checked before anything is stored, so one refused domain means that none
    // is added. Domains that the team already has are checked again too.
    for (const domain of given) {
      if (!DOMAIN.test(domain)) throw badRequest(`"${domain}" isn't a domain.`);
      if (PUBLIC_MAIL.has(domain)) throw badRequest(`Everybody can have an address at ${domain}.`);
      // An administrator's verified address also covers domains below its own: with someone at
      // school.org, "lab.school.org" passes because ".lab.school.org" ends with ".school.org". The
      // leading dot keeps "myschool.org" out.
      if (!hasAdminAt(db, team, domain))
        throw notAllowed("A team can only add domains at which one of its administrators has an address.");
    }
    // Known domains are left out, so they keep their ids and sending a list twice adds nothing.
    const added = [...given].filter((domain) => !known.has(domain));
    const domains = added.map((email_domain) => ({ join_domain_id: db.nextNumber("join-domain") + 1, email_domain }));
    teams.update(team.id, { join_domains: [...team.join_domains, ...domains] });
    return {};
  });

  server.delete("/ws/organization/join/domains", async (request) => {
    const team = ownTeam(db, sessions.user(request), ADMIN);
    const ids = body(request)["join_domain_ids"];
    if (!Array.isArray(ids)) throw badRequest("join_domain_ids is no list.");
    // includes compares strictly, so an id sent as text matches no number. Ids that the team
    // doesn't have are passed over.
    teams.update(team.id, { join_domains: team.join_domains.filter(({ join_domain_id: id }) => !ids.includes(id)) });
    return {};
  });
}

/** Everybody with an address at a team's domain is told that this is their team. */
const hasAdminAt = (db: Database, team: Organization, domain: string) =>
  membersOf(db, team.id)
    .filter(({ role_id }) => role_id === ADMIN)
    .map(({ user_id }) => db.table<User>("user").get(user_id))
    .some((user) => user?.verified && `.${domain}`.endsWith(user.email.toLowerCase().replace(/^.*@/, ".")));

/**
 * An empty address gives an empty object, which replaces the former logos when a team is updated.
 */
const logos = (logo_url: string) => (logo_url ? { xandu_app: { default: { logo_url } } } : {});

function readName(name: unknown): string {
  if (typeof name !== "string" || !name.trim()) throw badRequest("A team needs a name.");
  // The length is measured before trimming, so surrounding spaces count: 1000 characters pass,
  // 1001 are refused.
  if (name.length > LONGEST_NAME) throw new ServiceError(413, "REQ01.00413", "The team's name is too long.");
  return name.trim();
}

/**
 * Checks the type of the list and its entries, nothing more: an empty list passes, and trimming,
 * lower case and the form of a domain are left to the callers.
 */
function readDomains(request: FastifyRequest): string[] {
  const domains = body(request)["email_domains"];
  if (!Array.isArray(domains) || domains.some((domain) => typeof domain !== "string")) {
    throw badRequest("email_domains is no list of texts.");
  }
  return domains;
}
