/*
 * Lists, renames and deletes the headsets of a team and makes the code for registering one.
 * Devices of all teams share one table, so a handler first settles the team and the asker's role
 * with teamOf and then compares each device's organization with that team. The registration code
 * isn't kept with the devices but in the team's details.
 */
import { randomInt } from "node:crypto";
import type { Organization } from "../accounts.ts";
import { badRequest, notFound } from "../errors.ts";
import type { Platform } from "../server.ts";
import { ADMIN, CREATOR, teamOf } from "../teams.ts";
import { body } from "./sign-in.ts";

/**
 * As stored. The organization decides whose device it is and is taken off before a device is sent.
 */
interface Device {
  organization: number;
  xrdevice_db_id: number;
  device_name: string;
  device_desc: string;
  device_registration_num: string;
  device_registration_createdate: string;
}

/**
 * Fourteen days in milliseconds, 1,209,600,000, to be added to Date.now().
 */
const VALID = 14 * 86_400_000;

/** A team's headsets, and the code with which a new one is registered. */
export function xrDeviceRoutes({ server, db, sessions }: Platform) {
  const devices = db.table<Device>("xr-device");

  server.get("/ws/organization/xrdevices", async (request) => {
    const { organization_id } = request.query as Record<string, string>;
    const team = teamOf(db, sessions.user(request), organization_id, CREATOR);
    const own = devices.all().filter(({ organization }) => organization === team.id);
    return { xrdevices: own.map(({ organization: _, ...device }) => device) };
  });

  server.post("/ws/organization/xrdevices", async (request) => {
    const { organization_id, xrdevice_db_id: id, device_name, device_desc } = body(request);
    const team = teamOf(db, sessions.user(request), organization_id, ADMIN);
    if (typeof device_name !== "string" || !device_name.trim()) throw badRequest("A device needs a name.");
    // A device of another team gets the same answer as one that doesn't exist, so nobody learns
    // which ids are in use elsewhere.
    if (devices.get(Number(id))?.organization !== team.id) throw notFound(`The device ${id}`);
    devices.update(Number(id), { device_name: device_name.trim(), device_desc: String(device_desc ?? "") });
    return {};
  });

  server.delete("/ws/organization/xrdevices", async (request) => {
    const { organization_id, xrdevice_db_ids: ids } = body(request);
    const team = teamOf(db, sessions.user(request), organization_id, ADMIN);
    if (!Array.isArray(ids)) throw badRequest("xrdevice_db_ids is no list.");
    // Ids that are unknown or belong to another team are skipped without an error, and the rest
    // are still deleted.
    for (const id of ids) if (devices.get(Number(id))?.organization === team.id) devices.delete(Number(id));
    return {};
  });

  server.post("/ws/organization/xrdevices/generate/registrationcode", async (request) => {
    const team = teamOf(db, sessions.user(request), body(request)["organization_id"], ADMIN);
    // The upper bound of randomInt is exclusive, so the number runs from 1000 to 9999 and has four
    // digits.
    const code = {
      device_registration_code: `VR-${randomInt(1000, 10_000)}`,
      device_registration_code_is_expired: false,
      device_registration_code_expirationdate: new Date(Date.now() + VALID).toISOString(),
    };
    // The order of the spreads below matters: the limit of 0 holds only until one is stored, other
    // stored fields survive, and the new code replaces the former one.
    const known = team.details["xr_devices"] as object | undefined;
    db.table<Organization>("organization").update(team.id, {
      details: { ...team.details, xr_devices: { device_registration_limit: 0, ...known, ...code } },
    });
    return code;
  });
}
