/*
 * Matches users with teams by the domain of their e-mail address, adds a user to a team by its eid
 * or code, and picks the message to show. Reading a message leaves no trace: it stays on offer
 * until the client posts its id back, which writes the key that the reading route checks. The same
 * team search feeds the eligibility list and the domain message.
 */
import { DEMO_ACCOUNTS, type Organization, type User, addMember, organizationsOf } from "../accounts.ts";
import { notFound } from "../errors.ts";
import type { Platform } from "../server.ts";
import { body } from "./sign-in.ts";

const CREATOR = 2;
const demoPeople = new Set(DEMO_ACCOUNTS.map(({ email }) => email));

/** Ways into a team, and the messages that offer them once. */
export function joiningRoutes({ server, db, sessions }: Platform) {
  const organizations = db.table<Organization>("organization");
  const seen = db.table("message-seen");

  server.get("/ws/user/join/requests/eligibility", async (request) => {
    const teams = findTeams(sessions.user(request)).map((team) => ({
      organization_id: team.id,
      organization_name: team.name,
      users_count: 0,
    }));
    return { eligible_orgs: teams, eligible_orgs_count: teams.length };
  });

  server.post("/ws/organization/user/add", async (request) => {
    const user = sessions.user(request);
    const { group_eid: eid, group_code: code } = body(request);
    const team = organizations.all().find((one) => one.eid === eid || one.group_code === code);
    if (!team) throw notFound("This team");
    addMember(db, team.id, user.id, CREATOR);
    return { organization_name: team.name };
  });

  server.get("/ws/user/message", async (request) => {
    const { type = "" } = request.query as Record<string, string>;
    // Without a session there is no user to look up, and the answer is show_alert false instead of
    // an error.
    const id = sessions.get(request)?.user;
    const user = id === undefined ? undefined : db.table<User>("user").get(id);
    const message = user && !seen.get(`${user.id}:${type}`) ? createMessage(type, user) : undefined;
    return {
      message_seen_id: type,
      show_alert: !!message,
      ...(type === "complete_profile_alert" && { is_new_user: false, is_team_user: false }),
      ...message,
    };
  });

  server.post("/ws/user/message", async (request) => {
    const user = sessions.get(request)?.user;
    // The key must have the same form as in the reading route, which hands out the type as
    // message_seen_id: user 7 closing the tour writes "7:welcome_tour_alert".
    seen.set(`${user}:${String(body(request)["message_seen_id"])}`, { at: Date.now() });
    return {};
  });

  function createMessage(type: string, user: User): object | undefined {
    // The demo people know their way about; whoever signs up is shown around.
    if (type === "welcome_tour_alert") return demoPeople.has(user.email) ? undefined : { tour_version: "first_tour" };
    // Other types leave the list empty, so no message is made. When several teams match, only the
    // first is offered.
    const [team] = type === "join_group_through_domain_alert" ? findTeams(user) : [];
    return team && { join_organization: { id: team.id, eid: team.eid, name: team.name, ...team.details } };
  }

  /** Teams that take everybody with an address like this one, for somebody without a team. */
  function findTeams(user: User): Organization[] {
    if (organizationsOf(db, user.id).length) return [];
    const domain = user.email.split("@")[1]?.toLowerCase();
    return organizations.all().filter((team) => team.join_domains.some(({ email_domain }) => email_domain === domain));
  }
}
