/*
 * Fills one team with people, a join request, invites, shared models, collections, developer apps
 * and devices, all written straight into the database's tables. The order matters in two places:
 * colleagues must exist before the models, some of which belong to them, and the models must be
 * saved before the collections that refer to their ids. Dates are counted back from a single
 * moment, so their distances stay exact.
 */
import { randomBytes } from "node:crypto";
import { DEMO_DOMAIN, type User, addMember, newUser } from "./accounts.ts";
import type { Database } from "./database.ts";
import { fillDemoModels } from "./demo-models.ts";
import type { Collection } from "./routes/collections.ts";
import { INVITES, type Invite, JOIN_REQUESTS, type JoinRequest, developerApps } from "./teams.ts";

const DAY = 86_400_000;

/** Members besides the demo accounts, with their roles. Nobody knows their passwords. */
const COLLEAGUES = [
  ["Noor", "Haddad", 2],
  ["Tomas", "Novak", 2],
  ["Elif", "Demir", 1],
  ["Kenji", "Mori", 1],
] as const;

/**
 * The address is the first name alone, as in "noor@" plus the demo domain, and the demo models
 * find their owners by it. Two people with one first name would therefore share an address.
 */
function addPerson(db: Database, first_name: string, last_name: string): User {
  const email = `${first_name.toLowerCase()}@${DEMO_DOMAIN}`;
  const user = newUser(db, { email, first_name, last_name, password: randomBytes(12).toString("hex") });
  return db.table<User>("user").set(user.id, { ...user, verified: true });
}

/** Gives the demo team what a team gathers in its first weeks, so that its pages have something to show. */
export function fillDemoTeam(db: Database, team: number, admin: number, content: string) {
  const now = Date.now();
  // She gets an account but is never added as a member; only the pending request below ties her to
  // the team.
  const asking = addPerson(db, "Mina", "Sorensen");
  for (const [first, last, role] of COLLEAGUES) addMember(db, team, addPerson(db, first, last).id, role);
  const key = randomBytes(9).toString("base64url");
  db.table<JoinRequest>(JOIN_REQUESTS).set(key, {
    key,
    organization: team,
    user: asking.id,
    status: "pending",
    sent: now - 2 * DAY,
  });

  const people = [
    { email: "jonas@example.org", role: 2, sent: now - DAY },
    { email: "lucia@example.org", role: 1, sent: now - 30 * DAY },
  ];
  for (const person of people) {
    const id = db.nextNumber(INVITES);
    const invite = { id, key: randomBytes(12).toString("base64url"), organization: team, inviter: admin };
    db.table<Invite>(INVITES).set(id, { ...invite, ...person, status: "pending" });
  }

  const saved = fillDemoModels(db, team, content);
  // Library modules come first, then those saved models whose tags pass the test. `saved` holds
  // only what the team may see, so no private model can slip into a collection.
  const entries = (modules: string[], isAbout: (tags: string[]) => boolean) => [
    ...modules.map((name) => ({ content_type: "module", content_id: `production/maleAdult/${name}` })),
    ...saved
      .filter(({ index }) => isAbout(index.tags ?? []))
      .map(({ id }) => ({ content_type: "bookmark", content_id: id })),
  ];
  // The order here becomes `place`: "First term" gets 0 and "Cardiology" 1. A name made only of
  // digits, such as "2024", would jump to the front, because JavaScript lists such keys first.
  const lists = {
    "First term": entries(["human-body", "heart", "skeleton-tour"], (tags) =>
      tags.includes("Bony Landmarks, Origins, and Insertions"),
    ),
    Cardiology: entries(["heart", "atherosclerosis", "aorta"], (tags) => tags.includes("Cardiology")),
  };
  Object.entries(lists).forEach(([collection_name, held], place) => {
    const id = db.nextNumber("collection");
    // The counter runs on across collections, so no two entries share an id. The first entry is
    // dated one day back, the second two.
    const items = held.map((entry, i) => ({
      collection_content_id: db.nextNumber("collection-content"),
      collection_content_createdate: new Date(now - (i + 1) * DAY).toISOString(),
      ...entry,
    }));
    db.table<Collection>("collection").set(id, {
      collection_id: id,
      group_id: team,
      collection_name,
      place,
      content: items,
    });
  });

  const apps = [
    ["Course pages", "web", "Web Widget", `learn.${DEMO_DOMAIN}`],
    ["Pocket atlas", "mobile", "Mobile SDK", "org.example.atlas"],
  ].map(([app_name, type, display_name, domain], index) => ({
    id: index + 1,
    app_name,
    app_apikey: randomBytes(20).toString("hex"),
    app_platform: [{ type, display_name }],
    app_domains: [{ value: domain }],
    timestamp: new Date(now - (index + 3) * DAY).toISOString(),
  }));
  // Both apps go into one record under the admin's id, which is why their ids are just places in
  // the list, 1 and 2, and not drawn from a counter.
  developerApps(db).set(admin, { apps });

  ["Lab 1", "Lab 2"].forEach((device_name, index) => {
    const id = db.nextNumber("xr-device");
    db.table("xr-device").set(id, {
      organization: team,
      xrdevice_db_id: id,
      device_name,
      device_desc: "Headset in the anatomy lab",
      device_registration_num: `A-${100 + index}`,
      device_registration_createdate: new Date(now - 20 * DAY).toISOString(),
    });
  });
}
