import { DEMO_ACCOUNTS, type Organization, type User, organizationsOf } from "../accounts.ts";
import { badRequest } from "../errors.ts";
import type { Platform } from "../server.ts";
import { type Invite, findOpenInvite, membersOf } from "../teams.ts";
import { body } from "./sign-in.ts";

const demoPeople = new Set(DEMO_ACCOUNTS.map(({ email }) => email));

/** Messages that a person sees once: the questionnaire, the welcome tour, and each invitation, also a renewed one. */
export function messageRoutes({ server, db, sessions }: Platform) {
  const seen = db.table("message-seen");

  server.get("/ws/user/message", async (request) => {
    const { type = "" } = request.query as Record<string, string>;
    const id = sessions.get(request)?.user;
    const user = id === undefined ? undefined : db.table<User>("user").get(id);
    const invite = user && type === "join_group_through_domain_alert" ? findInvite(user) : undefined;
    const seenId = invite ? `${type}:${invite.id}:${invite.sent}` : type;
    const message = user && !seen.get(`${user.id}:${seenId}`) ? createMessage(type, user, invite) : undefined;
    return {
      message_seen_id: seenId,
      show_alert: !!message,
      ...(type === "complete_profile_alert" && describeUser(user)),
      ...message,
    };
  });

  server.post("/ws/user/message", async (request) => {
    const user = sessions.get(request)?.user;
    const id = body(request)["message_seen_id"];
    if (typeof id !== "string" || id.length > 100) throw badRequest("message_seen_id names no message.");
    if (user !== undefined) seen.set(`${user}:${id}`, { at: Date.now() });
    return {};
  });

  /** A user is new until they have answered the questionnaire, and while they are the only member of their team. */
  function describeUser(user: User | undefined) {
    const [membership] = user ? organizationsOf(db, user.id) : [];
    const isAlone = !!membership && membersOf(db, membership.organization.id).length === 1;
    const isNew = !!user && !demoPeople.has(user.email) && (isAlone || !seen.get(`${user.id}:complete_profile_alert`));
    return { is_new_user: isNew, is_team_user: !!membership };
  }

  function createMessage(type: string, user: User, invite?: Invite): object | undefined {
    if (type === "complete_profile_alert") return demoPeople.has(user.email) ? undefined : {};
    // The demo people know their way about; whoever signs up is shown around.
    if (type === "welcome_tour_alert") return demoPeople.has(user.email) ? undefined : { tour_version: "first_tour" };
    if (!invite) return undefined;
    const { id, eid, name, details } = db.table<Organization>("organization").get(invite.organization)!;
    return { join_organization: { id, eid, name, group_logos: details["group_logos"] } };
  }

  /** The invitation that waits for somebody without a team. */
  const findInvite = (user: User) => (organizationsOf(db, user.id).length ? undefined : findOpenInvite(db, user.email));
}
