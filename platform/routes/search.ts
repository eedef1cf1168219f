/*
 * Answers searches in the platform's models through one Library and fills the home page from ROWS.
 * The routes differ in how they narrow the records: by quoted tags, by a single model's name, or
 * by the tag of a row. The rows compare tags exactly, including upper and lower case, while the
 * tag search ignores case.
 */
import type { FastifyRequest } from "fastify";
import { LANGUAGES } from "../content/translations/names.ts";
import { badRequest } from "../errors.ts";
import { Library } from "../library.ts";
import type { Platform } from "../server.ts";

/** The rows of the home page: a title, the category that it leads to, and a further tag that its models have. */
const ROWS: readonly (readonly [titles: string, category: string, tag?: string])[] = [
  // The application knows this row by its English title, and translates it itself.
  ["What's New", "all", "new"],
  ["Start here|Empieza aquí|Pour commencer|Comincia da qui|Comece por aqui|מתחילים כאן", "all", "featured"],
  ["Guided Tours|Recorridos guiados|Visites guidées|Tour guidati|Visitas guiadas|סיורים מודרכים", "all", "Tour"],
  [
    "The Body in Motion|El cuerpo en movimiento|Le corps en mouvement|Il corpo in movimento|O corpo em movimento|הגוף בתנועה",
    "all",
    "Animated",
  ],
  ["Test Yourself|Ponte a prueba|Testez-vous|Mettiti alla prova|Teste seus conhecimentos|בחנו את עצמכם", "quiz"],
  [
    "Cross Sections and Microanatomy|Cortes transversales y microanatomía|Coupes et microanatomie|Sezioni trasversali e microanatomia|Cortes transversais e microanatomia|חתכים ומיקרו־אנטומיה",
    "Cross Sections and Microanatomy",
  ],
];
const ROW_LENGTH = 12;

/** Searches in the platform's own models, and the rows of the home page. */
export function searchRoutes({ server, db, content }: Platform) {
  const library = new Library(db, content);
  const query = (request: FastifyRequest) => request.query as Record<string, string | undefined>;

  server.get("/search/ai", async (request) => {
    const { k = "", t = "", ol = "en" } = query(request);
    // Only what stands between quotes counts, so the separator doesn't matter: "Live"+"regional"
    // gives live and regional.
    const tags = [...t.matchAll(/"([^"]*)"/g)].map(([, tag = ""]) => tag.toLowerCase());
    // Without this, a filter lacking its quotes would yield no tags and let every result through.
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
    // An unknown model gives an empty list rather than an error.
    const record = library.find(q, ol);
    return { results: record ? [record] : [] };
  });

  server.get("/ws/product/app/settings/homepage-showcase", async (request) => {
    const { ol = "en" } = query(request);
    const records = library.list(ol);
    // The titles in ROWS must keep this order, English first and then LANGUAGES. An unknown
    // language gives -1, where no title stands, so the row falls back to its first title; so does
    // "What's New", which has only one.
    const language = ["en", ...LANGUAGES].indexOf(ol);
    // A row without a tag of its own looks for its category instead: "Test Yourself" shows up to
    // 12 models tagged "quiz".
    const results = ROWS.map(([titles, categoryId, tag]) => ({
      title: titles.split("|")[language] ?? titles.split("|")[0],
      description: "",
      url: `/results/modules?categoryId=${encodeURIComponent(categoryId)}${tag ? `&tags=${tag}` : ""}&type=Category`,
      bookmarks: records.filter(({ tags }) => tags.includes(tag ?? categoryId)).slice(0, ROW_LENGTH),
    }));
    return { results };
  });
}
