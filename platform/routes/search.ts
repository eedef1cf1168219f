import type { FastifyRequest } from "fastify";
import { badRequest } from "../errors.ts";
import { Library, searchRecords } from "../library.ts";
import type { Platform } from "../server.ts";

/** Searches in the platform's own models, and the rows of the home page. */
export function searchRoutes({ server, db, content }: Platform) {
  const library = new Library(db, content);
  const query = (request: FastifyRequest) => request.query as Record<string, string | undefined>;

  server.get("/search/ai", async (request) => {
    const { k = "", t = "", ol = "en" } = query(request);
    const tags = [...t.matchAll(/"([^"]*)"/g)].map(([, tag = ""]) => tag.toLowerCase());
    if (t.trim() && !tags.length) throw badRequest('Tags stand in quotes: t="live"+"regional".');
    const tagged = library.list(ol).filter((record) => {
      const own = new Set(record.tags.map((tag) => tag.toLowerCase()));
      return tags.every((tag) => own.has(tag));
    });
    return { results: searchRecords(tagged, k) };
  });

  server.get("/ws/search/internal", async (request) => {
    const { k = "", dir = "" } = query(request);
    // The local platform keeps no clients' folders of their own.
    return { results: dir ? [] : searchRecords(library.list(), k) };
  });

  server.get("/search/conditions", async (request) => {
    const { q, ol } = query(request);
    if (!q) throw badRequest("q names the model.");
    const record = library.find(q, ol);
    return { results: record ? [record] : [] };
  });

  server.get("/ws/product/app/settings/homepage-showcase", async (request) => {
    const records = library.list(query(request)["ol"]);
    const rows = [
      { title: "What's New", tag: "new", url: "/results/modules?categoryId=all&tags=new&type=Category" },
      { title: "Start here", tag: "featured", url: "/results/modules?categoryId=all&tags=featured&type=Category" },
    ];
    return {
      results: rows.map(({ title, tag, url }) => ({
        title,
        description: "",
        url,
        bookmarks: records.filter(({ tags }) => tags.includes(tag)),
      })),
    };
  });
}
