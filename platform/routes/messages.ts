import { DEMO_ACCOUNTS, type Organization, type User, organizationsOf } from "../accounts.ts";
import { badRequest } from "../errors.ts";
import type { Platform } from "../server.ts";
import { membersOf } from "../teams.ts";
import { body } from "./sign-in.ts";

const demoPeople = new Set(DEMO_ACCOUNTS.map(({ email }) => email));

/** Messages that a person sees once: the questionnaire, the welcome tour, and the team that takes their address. */
export function messageRoutes({ server, db, sessions }: Platform) {
  const seen = db.table("message-seen");

  server.get("/ws/user/message", async (request) => {
    const { type = "" } = request.query as Record<string, string>;
    const id = sessions.get(request)?.user;
    const user = id === undefined ? undefined : db.table<User>("user").get(id);
    const message = user && !seen.get(`${user.id}:${type}`) ? createMessage(type, user) : undefined;
    return {
      message_seen_id: type,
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

  function createMessage(type: string, user: User): object | undefined {
    if (type === "complete_profile_alert") return demoPeople.has(user.email) ? undefined : {};
    // The demo people know their way about; whoever signs up is shown around.
    if (type === "welcome_tour_alert") return demoPeople.has(user.email) ? undefined : { tour_version: "first_tour" };
    const team = type === "join_group_through_domain_alert" ? findTeam(user) : undefined;
    return team && { join_organization: { id: team.id, eid: team.eid, name: team.name, ...team.details } };
  }

  /** The team that takes everybody with an address like this one, for somebody without a team. */
  function findTeam(user: User): Organization | undefined {
    if (organizationsOf(db, user.id).length) return undefined;
    const domain = user.email.split("@")[1]?.toLowerCase();
    const takes = (team: Organization) => team.join_domains.some(({ email_domain }) => email_domain === domain);
    return db.table<Organization>("organization").all().find(takes);
  }
}
