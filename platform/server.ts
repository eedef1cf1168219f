import { readFile } from "node:fs/promises";
import { join } from "node:path";
import cookie from "@fastify/cookie";
import multipart from "@fastify/multipart";
import websocket from "@fastify/websocket";
import fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from "fastify";
import { fillDemoAccounts } from "./accounts.ts";
import { toSourcePath } from "./state-copies.ts";
import { serveAssets } from "./asset-channel.ts";
import { Database } from "./database.ts";
import { fillDemoTeam } from "./demo-team.ts";
import { type AppSettings, withSettings } from "./editions.ts";
import { ServiceError } from "./errors.ts";
import { fileBelow, sendFile } from "./files.ts";
import { packAnswer } from "./pack.ts";
import { routes } from "./routes/index.ts";
import { Sessions } from "./sessions.ts";

export interface PlatformOptions {
  /** Folder of the database and of what people upload. */
  data: string;
  /** Folder that the content maker filled. */
  content: string;
  /** Folder of the built application; without one only requests are answered. */
  app?: string;
  /** Overrides of the application's environment record, such as its edition. */
  settings?: AppSettings;
  /** Password of the demo accounts in a new database. */
  demoPassword?: string;
  log?: (line: string) => void;
}

/** What every file of routes gets. */
export interface Platform {
  server: FastifyInstance;
  db: Database;
  sessions: Sessions;
  /** Folder of the sample content. */
  content: string;
  /** Folder of uploaded files. */
  uploads: string;
  log: (line: string) => void;
}

/** A foreign `Host` header would get into the links of mails. */
const LOCAL_HOST = /^(?:127\.0\.0\.1|\[::1\]|(?:[\w-]+\.)?localhost)(?::\d+)?$/;
const MEGABYTE = 1024 * 1024;
/** Files of the build whose name changes with what they hold. */
const HASHED = /^\/((chunk|main|polyfills|styles|worker)-[\w-]{8}\.(js|css)|.*-[A-Z0-9]{8}\.(js|css|woff2?))$/;
/** Addresses that belong to requests; everything else is a page of the application. */
const SERVICE = /^\/(ws|search|content|cdb|tr|thumbs|media|umedia|zendesk|assets)(\/|$)/;
/** Pages that other sites may frame: the viewer's, and those that published links lead to. */
const EMBEDDABLE = /^\/(view|viewer|tiny-viewer|tovrel-viewer|widgets)([/;?]|$)/;

export async function createPlatform(options: PlatformOptions): Promise<Platform> {
  const log = options.log ?? (() => {});
  const refuse = (error: Error & { statusCode?: number }, request: FastifyRequest, reply: FastifyReply) => {
    // The rest of a refused upload would hold up the browser's next request on this connection.
    request.raw.unpipe().resume();
    if (error instanceof ServiceError) {
      return reply.code(error.status).send({ error: { error_id: error.id, message: error.message, ...error.details } });
    }
    const status = error.statusCode ?? 500;
    if (status >= 500) log(`${request.method} ${request.url.split("?")[0]} failed: ${error.stack ?? error.message}`);
    return reply.code(status).send({ error: { error_id: `REQ01.00${status}`, message: error.message } });
  };
  // Long texts to be read aloud travel in the address.
  const server = fastify({
    bodyLimit: 64 * MEGABYTE,
    routerOptions: {
      maxParamLength: 100_000,
      // Said twice, the last value counts: no request takes lists, and each may rely on text.
      querystringParser: (text) => Object.fromEntries(new URLSearchParams(text)),
    },
    http: { maxHeaderSize: 128 * 1024 },
    forceCloseConnections: true,
    // Such as an address that can't be decoded: no handler sees it.
    frameworkErrors: (error, request, reply) => void refuse(error, request, reply as unknown as FastifyReply),
  });
  const db = new Database(join(options.data, "platform.db"), log);
  if (db.isNew) {
    db.transaction(() => {
      // Another first start may have been faster.
      if (!db.isNew) return;
      const { team, admin } = fillDemoAccounts(db, options.demoPassword ?? "anatomy-demo");
      fillDemoTeam(db, team, admin, options.content);
    });
  }
  const platform: Platform = {
    server,
    db,
    sessions: new Sessions(db),
    content: options.content,
    uploads: join(options.data, "uploads"),
    log,
  };

  await server.register(cookie);
  await server.register(multipart, { limits: { fileSize: 64 * MEGABYTE, files: 1 } });
  await server.register(websocket, { options: { maxPayload: MEGABYTE, perMessageDeflate: true } });
  // Browsers send the page's origin with every request that changes something: other sites have no business here.
  server.addHook("onRequest", async (request) => {
    if (!LOCAL_HOST.test(request.host))
      throw new ServiceError(403, "REQ01.00403", "This platform answers on this machine alone.");
    const origin = request.headers.origin;
    if (request.method === "GET" || request.method === "HEAD" || !origin) return;
    if (URL.parse(origin)?.host !== request.host) {
      throw new ServiceError(403, "REQ01.00403", `Requests from ${origin} aren't taken.`);
    }
  });
  server.addHook("onSend", async (request, reply) => {
    const isPage = String(reply.getHeader("content-type")).startsWith("text/html");
    // Uploads come with a stricter policy of their own.
    if (isPage && !EMBEDDABLE.test(request.url) && !reply.hasHeader("content-security-policy"))
      reply.header("content-security-policy", "frame-ancestors 'self'");
  });
  server.addHook("onSend", packAnswer);
  server.addHook("onClose", async () => db.close());
  server.setErrorHandler(refuse);

  server.get("/assets/ws3", { websocket: true }, (socket, request) =>
    serveAssets(socket, request.raw, join(options.content, "assets"), (path) => toSourcePath(db, path)),
  );
  for (const add of routes) add(platform);
  servePages(platform, options);
  return platform;
}

/** The built application, with its start page at every address that isn't a file or a request. */
function servePages({ server, log }: Platform, { app, settings = {} }: PlatformOptions) {
  server.setNotFoundHandler(async (request, reply) => {
    const path = decodeURIComponent(request.url.split("?")[0] ?? "/");
    const isRead = request.method === "GET" || request.method === "HEAD";
    if (app && isRead && !SERVICE.test(path)) {
      if (/\.[a-z0-9]+$/i.test(path))
        return sendFile(request, reply, fileBelow(app, path), { immutable: HASHED.test(path) });
      const page = withSettings(await readFile(join(app, "index.html"), "utf8"), settings);
      return reply.type("text/html; charset=utf-8").header("cache-control", "no-cache").send(page);
    }
    if (app && isRead && path.startsWith("/assets/")) return sendFile(request, reply, fileBelow(app, path));
    log(`No answer yet: ${request.method} ${path}`);
    const message = `Nobody answers ${request.method} ${path} yet.`;
    return reply.code(404).send({ error: { error_id: "REQ01.00404", message } });
  });
}
