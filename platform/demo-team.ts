import { randomBytes } from "node:crypto";
import { type User, newUser } from "./accounts.ts";
import type { Database } from "./database.ts";
import type { Collection } from "./routes/collections.ts";
import { INVITES, type Invite, JOIN_REQUESTS, type JoinRequest } from "./teams.ts";

const DAY = 86_400_000;

/** Gives the demo team what a team gathers in its first weeks, so that its pages have something to show. */
export function fillDemoTeam(db: Database, team: number, admin: number) {
  const now = Date.now();
  const asking = newUser(db, {
    email: "mina@example.org",
    first_name: "Mina",
    last_name: "Sorensen",
    password: randomBytes(12).toString("hex"),
  });
  db.table<User>("user").update(asking.id, { verified: true });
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

  const models = ["human-body", "heart", "skeleton-tour"].map((name) => `production/maleAdult/${name}`);
  const lists = { "First term": models, Cardiology: models.slice(1, 2) };
  Object.entries(lists).forEach(([collection_name, ids], place) => {
    const id = db.nextNumber("collection");
    const content = ids.map((content_id) => ({
      collection_content_id: db.nextNumber("collection-content"),
      collection_content_createdate: new Date(now - 5 * DAY).toISOString(),
      content_type: "module",
      content_id,
    }));
    db.table<Collection>("collection").set(id, { collection_id: id, group_id: team, collection_name, place, content });
  });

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
