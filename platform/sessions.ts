import { randomBytes } from "node:crypto";
import type { FastifyReply, FastifyRequest } from "fastify";
import type { Organization, User } from "./accounts.ts";
import type { Database } from "./database.ts";
import { notSignedIn } from "./errors.ts";

const COOKIE = "session";
const DAY = 86_400;

export interface Session {
  type: "user" | "organization";
  /** Set for a person, not for a group session. */
  user?: number;
  /** Set for a group session. */
  organization?: number;
  started: number;
}

/** A user, or a team's shared sign-in, whose `id` is nobody's. */
export interface Reader {
  id: number;
  team?: number;
}

/** Who is asking: the session's id travels in a cookie that scripts can't read. */
export class Sessions {
  private readonly db: Database;

  constructor(db: Database) {
    this.db = db;
  }

  start(reply: FastifyReply, session: Omit<Session, "started">, remember = false) {
    const id = randomBytes(24).toString("base64url");
    this.db.table<Session>("session").set(id, { ...session, started: Date.now() });
    reply.setCookie(COOKIE, id, { path: "/", httpOnly: true, sameSite: "lax", ...(remember && { maxAge: 30 * DAY }) });
  }

  /** Signs out, unless the page that asks was opened by somebody else than the one who is signed in now. */
  end(request: FastifyRequest, reply: FastifyReply) {
    const id = request.cookies[COOKIE];
    const session = this.get(request);
    const account = session?.organization
      ? this.db.table<Organization>("organization").get(session.organization)
      : this.db.table<User>("user").get(session?.user ?? 0);
    if (account && isMeantForOther(request, account)) return;
    if (id) this.db.table<Session>("session").delete(id);
    reply.clearCookie(COOKIE, { path: "/" });
  }

  /** Signs a user out everywhere, but for the session of `keep`. */
  endAll(user: number, keep?: FastifyRequest) {
    const sessions = this.db.table<Session>("session");
    for (const [id, session] of sessions.entries()) {
      if (session.user === user && id !== keep?.cookies[COOKIE]) sessions.delete(id);
    }
  }

  get(request: FastifyRequest): Session | undefined {
    const id = request.cookies[COOKIE];
    return id ? this.db.table<Session>("session").get(id) : undefined;
  }

  /** Like `user`, but also lets in a team's shared sign-in, which may read what its team shares. */
  reader(request: FastifyRequest): Reader {
    const team = this.get(request)?.organization;
    return team ? { id: 0, team } : this.user(request);
  }

  /** The signed-in person; refuses everybody else, and what a page sends for the person it was opened by. */
  user(request: FastifyRequest): User {
    const session = this.get(request);
    const user = session?.user === undefined ? undefined : this.db.table<User>("user").get(session.user);
    if (!user) throw notSignedIn();
    if (isMeantForOther(request, user)) throw notSignedIn("Somebody else has signed in meanwhile. Sign in again.");
    return user;
  }
}

function isMeantForOther(request: FastifyRequest, account: User | Organization): boolean {
  const meant = request.headers["x-user"];
  return !!meant && meant !== account.eid;
}
