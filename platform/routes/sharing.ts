/*
 * Stores a small record for each shared link and finds it again by id, saves pictures, and writes
 * share mails to the log. Only the two analytics routes share state, the table "shared-link", and
 * they ask for no session. A picture takes a session of any type, a mail a signed-in user.
 */
import { randomBytes } from "node:crypto";
import { badRequest, notFound } from "../errors.ts";
import { savePicture } from "../pictures.ts";
import type { Platform } from "../server.ts";
import { body } from "./sign-in.ts";

const ADDRESS = /^[^@\s]+@[^@\s]+\.[^@\s]+$/;

/** Links, pictures and mails with which people pass models on. */
export function sharingRoutes({ server, db, sessions, uploads, log }: Platform) {
  const links = db.table<{ id: string; analytic_type: string }>("shared-link");

  server.post("/ws/user/analytics", { bodyLimit: 64 * 1024 }, async (request) => {
    const type = body(request)["analytic_type"];
    if (typeof type !== "string" || !type || type.length > 100)
      throw badRequest("analytic_type should be a short name.");
    const id = `ua-${randomBytes(6).toString("hex")}`;
    return { id: links.set(id, { id, analytic_type: type }).id };
  });

  server.get("/ws/user/analytics", async (request) => {
    const { analytic_id: id = "" } = request.query as Record<string, string>;
    const link = links.get(id);
    // Embedded viewers know this sentence.
    if (!link) throw notFound("analytic id", "analytic id does not exist");
    return link;
  });

  server.post("/ws/user/image/v1-0", async (request) => {
    // An organization's session is enough, though it has no user; sessions.user is only called for
    // its refusal when there is no session.
    if (!sessions.get(request)) sessions.user(request);
    const url = savePicture(uploads, "shared", body(request)["image_src"]);
    return { url: `${request.protocol}://${request.host}${url}` };
  });

  server.post("/ws/user/share/email", async (request) => {
    const { email } = sessions.user(request);
    const { share_emails: addresses, share_title: title, share_link_path: path } = body(request);
    if (!Array.isArray(addresses) || !addresses.length) throw badRequest("Nobody to write to.");
    // All addresses are checked before the first mail, so one wrong address stops them all. find
    // returns the address itself, which may be an empty text; hence the comparison with undefined.
    const wrong = addresses.find((address) => !ADDRESS.test(String(address)));
    if (wrong !== undefined) throw badRequest(`"${wrong}" isn't an e-mail address.`);
    for (const address of addresses) log(`Mail to ${address}: ${email} shares "${title}" at ${path}`);
    return {};
  });
}
