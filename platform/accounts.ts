/*
 * Keeps users, teams and the memberships between them in the tables of a database, and turns
 * passwords into stored hashes and checks them. A membership is a record of its own that refers to
 * a user, a team and a role by number, so finding a person's teams goes through the member table.
 * Passwords are hashed in two ways with one stored format, which `passwordMatches` reads.
 * `fillDemoAccounts` uses the other functions to fill a new database.
 */
import { randomBytes, scrypt, scryptSync, timingSafeEqual } from "node:crypto";
import { promisify } from "node:util";
import type { Database } from "./database.ts";

export interface User {
  id: number;
  eid: string;
  email: string;
  first_name: string;
  last_name: string;
  /** Salt and hash; the password itself is never kept. */
  password: string;
  /**
   * False for a new user; `fillDemoAccounts` sets it in a separate step.
   */
  verified: boolean;
  account_settings: Record<string, unknown>[];
  /** Further members of the profile that the person has filled in. */
  details: Record<string, unknown>;
}

export interface Role {
  role_id: number;
  role_name: string;
  role_display_name: string;
}

export interface Organization {
  id: number;
  eid: string;
  name: string;
  group_code: string;
  /**
   * Named settings grouped by `type`. A value may be a string, an object of flags or a whole
   * `Role`.
   */
  group_attributes: { type: string; name: string; value: unknown; value_desc?: string; description?: string }[];
  /** Further members as the service gives them: logos, limits, device settings. */
  details: Record<string, unknown>;
  /** Addresses on these domains may ask to join. */
  join_domains: { join_domain_id: number; email_domain: string }[];
  /** Token with which a partner's page signs a whole class in. */
  partner_token: string;
}

/**
 * Stored under the team's and the user's number together, so a person has at most one role in a
 * team.
 */
export interface Member {
  organization_id: number;
  user_id: number;
  role_id: number;
}

/**
 * In order of `role_id`, which starts at 1: the role with number 2 is `ROLES[1]`. Code that picks
 * a role by index depends on this order.
 */
export const ROLES: Role[] = [
  { role_id: 1, role_name: "Viewer", role_display_name: "Viewer" },
  { role_id: 2, role_name: "Creator", role_display_name: "Creator" },
  { role_id: 3, role_name: "Admin", role_display_name: "Admin" },
];

/** What a team starts with. */
export const NEW_TEAM = {
  user_limit: "Unlimited",
  external_account: { is_external_account: false, external_account_provider: "" },
  user_can_leave_group: true,
  account_closure_allowed: true,
  user_is_subscribed: true,
  email_domain_restriction: false,
  user_has_email_domain_access: true,
  ip_address_restriction: false,
  user_has_domain_access: true,
  xr_devices: {
    device_registration_limit: 0,
    device_registration_code: "",
    device_registration_code_is_expired: true,
    device_registration_code_expirationdate: "",
  },
};

/**
 * Used for the demo people's addresses and for the demo team's join domain, so the guest belongs
 * to a domain that may ask to join.
 */
export const DEMO_DOMAIN = "example.org";
export const DEMO_PARTNER_TOKEN = "demo-classroom";

/** The people who can sign in at once; the password is a setting. */
export const DEMO_ACCOUNTS = [
  { email: `admin@${DEMO_DOMAIN}`, first: "Ada", last: "Marlow", role: 3, note: "team admin" },
  { email: `creator@${DEMO_DOMAIN}`, first: "Chidi", last: "Okafor", role: 2, note: "team creator" },
  { email: `viewer@${DEMO_DOMAIN}`, first: "Vera", last: "Lindqvist", role: 1, note: "team viewer" },
  { email: `guest@${DEMO_DOMAIN}`, first: "Gil", last: "Santos", role: 0, note: "no team yet, may ask to join one" },
];

/** Requests look users up among all others, so none may be large. In bytes of JSON. */
export const USER_LIMIT = 64 * 1024;

/**
 * `promisify` can't choose among the overloads of `scrypt`; the type arguments pick the one
 * without options: password, salt, key length and result.
 */
const scryptElsewhere = promisify<string, Buffer, number, Buffer>(scrypt);
/**
 * Hex contains no colon, so the text splits cleanly again. A salt of 16 bytes and a hash of 32
 * give 32 + 1 + 64 = 97 characters.
 */
const toStored = (salt: Buffer, hash: Buffer) => `${salt.toString("hex")}:${hash.toString("hex")}`;

/** Computes in a thread of its own, like `passwordMatches`: strangers must not hold up everybody else. */
export async function hashPassword(password: string): Promise<string> {
  // A new salt for each call, so the same password gives a different text every time and stored
  // values can't be compared directly.
  const salt = randomBytes(16);
  return toStored(salt, await scryptElsewhere(password, salt, 32));
}

/**
 * Blocks the whole process while it computes. Salt, length and format must stay equal to those of
 * `hashPassword`, as one function checks the results of both.
 */
function hashPasswordSync(password: string): string {
  const salt = randomBytes(16);
  return toStored(salt, scryptSync(password, salt, 32));
}

export async function passwordMatches(password: string, stored: string): Promise<boolean> {
  // The hash can't be turned back, so the given password is hashed with the stored salt and the
  // results are compared. A stored text without a colon leaves `hash` empty, which ends in false
  // and not in an error.
  const [salt = "", hash = ""] = stored.split(":");
  const given = await scryptElsewhere(password, Buffer.from(salt, "hex"), 32);
  const known = Buffer.from(hash, "hex");
  // The lengths are compared first because `timingSafeEqual` throws when they differ. It takes the
  // same time wherever the first difference lies, so the duration tells nothing about the hash.
  return known.length === given.length && timingSafeEqual(given, known);
}

export function newUser(
  db: Database,
  person: Pick<User, "email" | "first_name" | "last_name"> & { password: string },
  hash = hashPasswordSync(person.password),
): User {
  // The number serves as the table key and also forms the `eid`: user 7 becomes "u7".
  const id = db.nextNumber("user");
  const user: User = {
    id,
    eid: `u${id}`,
    email: person.email,
    first_name: person.first_name,
    last_name: person.last_name,
    password: hash,
    verified: false,
    account_settings: [],
    details: {},
  };
  return db.table<User>("user").set(id, user);
}

export function addMember(db: Database, organization: number, user: number, role: number) {
  const member: Member = { organization_id: organization, user_id: user, role_id: role };
  // Adding the same pair again overwrites the record, so the later role replaces the earlier one.
  // For team 1 and user 4 the key is "1:4".
  db.table<Member>("member").set(`${organization}:${user}`, member);
}

export function findUser(db: Database, email: unknown): User | undefined {
  // Accepts whatever a request holds: null and undefined become an empty text, which matches
  // nobody and skips the search. Spaces around the address and capitals don't matter, as both
  // sides are compared in lower case.
  const wanted = String(email ?? "")
    .trim()
    .toLowerCase();
  return wanted ? db.table<User>("user").find((user) => user.email.toLowerCase() === wanted) : undefined;
}

export function organizationsOf(db: Database, user: number): { organization: Organization; member: Member }[] {
  return db
    .table<Member>("member")
    .all()
    .filter((member) => member.user_id === user)
    .flatMap((member) => {
      // A membership whose team isn't in the table yields an empty list, which `flatMap` drops, so
      // callers get only pairs with a team.
      const organization = db.table<Organization>("organization").get(member.organization_id);
      return organization ? [{ organization, member }] : [];
    });
}

/** Puts the demo people and their team into a new database; gives the team's number and its first administrator's. */
export function fillDemoAccounts(db: Database, password: string): { team: number; admin: number } {
  // One number gives the key and the texts made from it: team 1 has the `eid` "o1" and the
  // `product_acctid` "pa1".
  const id = db.nextNumber("organization");
  db.table<Organization>("organization").set(id, {
    id,
    eid: `o${id}`,
    name: "Anatomy Lab",
    group_code: "HEART42",
    join_domains: [{ join_domain_id: 1, email_domain: DEMO_DOMAIN }],
    partner_token: DEMO_PARTNER_TOKEN,
    details: {
      ...NEW_TEAM,
      product_acctid: `pa${id}`,
      group_logos: { xandu_app: { default: { logo_url: "/assets/shared/images/demo-team.svg" } } },
    },
    group_attributes: [
      { type: "account_settings", name: "account_purpose", value: "Education", value_desc: "", description: "" },
      { type: "account_settings", name: "account_field", value: "Medical School", value_desc: "", description: "" },
      { type: "account_settings", name: "account_company_size", value: "101-499" },
      { type: "account_settings", name: "account_company_website", value: DEMO_DOMAIN },
      { type: "app_settings", name: "anatomy_description_fallback", value: "kestrovane" },
      { type: "app_settings", name: "web_app_features", value: { offlinePkgGen: true } },
      { type: "widget_settings", name: "widget_url_params", value: { "ui-info": true } },
      { type: "app_settings", name: "default_user_role", value: ROLES[1] },
    ],
  });
  for (const { email, first, last, role } of DEMO_ACCOUNTS) {
    // No hash is passed, so each person's is computed here in turn, with a salt of its own
    // although the password is shared.
    const user = newUser(db, { email, first_name: first, last_name: last, password });
    // `newUser` leaves people unverified.
    db.table<User>("user").update(user.id, { verified: true });
    // Role 0 means no team: the guest gets a user record but no membership.
    if (role) addMember(db, id, user.id, role);
  }
  // Relies on the first demo account being the one with role 3; a new order of that list would
  // return somebody else.
  return { team: id, admin: findUser(db, DEMO_ACCOUNTS[0]!.email)!.id };
}
