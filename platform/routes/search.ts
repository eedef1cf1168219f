import type { FastifyRequest } from "fastify";
import { badRequest } from "../errors.ts";
import { Library } from "../library.ts";
import type { Platform } from "../server.ts";

/** The rows of the home page: a title, the category that it leads to, and a further tag that its models have. */
const ROWS: readonly (readonly [title: string, category: string, tag?: string])[] = [
  ["What's New", "all", "new"],
  ["Start here", "all", "featured"],
  ["Guided Tours", "all", "Tour"],
  ["The Body in Motion", "all", "Animated"],
  ["Test Yourself", "quiz"],
  ["Cross Sections and Microanatomy", "Cross Sections and Microanatomy"],
];
const ROW_LENGTH = 12;

/** Searches in the platform's own models, and the rows of the home page. */
export function searchRoutes({ server, db, content }: Platform) {
  const library = new Library(db, content);
  const query = (request: FastifyRequest) => request.query as Record<string, string | undefined>;

  server.get("/search/ai", async (request) => {
    const { k = "", t = "", ol = "en" } = query(request);
    const tags = [...t.matchAll(/"([^"]*)"/g)].map(([, tag = ""]) => tag.toLowerCase());
    if (t.trim() && !tags.length) throw badRequest('Tags stand in quotes: t="live"+"regional".');
    const results = library.search(k, ol).filter((record) => {
      const own = new Set(record.tags.map((tag) => tag.toLowerCase()));
      return tags.every((tag) => own.has(tag));
    });
    return { results };
  });

  server.get("/ws/search/internal", async (request) => {
    const { k = "", dir = "" } = query(request);
    // The local platform keeps no clients' folders of their own.
    return { results: dir ? [] : library.search(k) };
  });

  server.get("/search/conditions", async (request) => {
    const { q, ol } = query(request);
    if (!q) throw badRequest("q names the model.");
    const record = library.find(q, ol);
    return { results: record ? [record] : [] };
  });

  server.get("/ws/product/app/settings/homepage-showcase", async (request) => {
    const records = library.list(query(request)["ol"]);
    const results = ROWS.map(([title, categoryId, tag]) => ({
      title,
      description: "",
      url: `/results/modules?categoryId=${encodeURIComponent(categoryId)}${tag ? `&tags=${tag}` : ""}&type=Category`,
      bookmarks: records.filter(({ tags }) => tags.includes(tag ?? categoryId)).slice(0, ROW_LENGTH),
    }));
    return { results };
  });
}
