// ESLint rule for the import directions that docs/architecture.md describes.
import { posix, relative, sep } from "node:path";

/** Lowest first. A tier imports from itself and from those before it. */
const TIERS = [
  ["core"],
  ["ui"],
  ["engine", "media"],
  ["story"],
  ["stage"],
  ["auth", "teams"],
  ["bookmarks"],
  ["viewer", "quiz"],
  ["library", "publish"],
  ["studio", "account"],
  ["shell"],
];

/** Inside `engine/`, lowest first; every other file there belongs to the facade on top. */
const ENGINE_TIERS = [["core"], ["scene", "workers"], ["render"]];

/** The parts of the engine's public list. */
const ENGINE_DOORS = ["engine/index", "engine/assets", "engine/extras"];

/**
 * Gives −1 for a name in no tier. In the engine that means the facade, in the application an area
 * that still needs a tier.
 */
const rank = (tiers, name) => tiers.findIndex((tier) => tier.includes(name));
const isTest = (file) => /\.spec$|\/testing\//.test(file);

/** Why `from` may not import `to`, if it may not. Both are paths from the project's root, without extension. */
function findViolation(from, to, isDynamic) {
  // Only the platform, the engine and the application are bound; files under other roots may
  // import anything. The result is a message or something falsy.
  const [fromRoot] = from.split("/");
  const [toRoot] = to.split("/");
  if (fromRoot === "platform") return toRoot === "app" && "The platform meets the application over HTTP only.";
  if (fromRoot === "engine") return checkEngine(from, to);
  if (fromRoot !== "app") return false;
  if (toRoot === "platform" || toRoot === "debug") return "The application meets the platform over HTTP only.";
  // This stands after the platform check, so tests may cross the application's tiers but still
  // can't import the platform.
  if (isTest(from)) return false;
  if (toRoot === "engine" && !ENGINE_DOORS.includes(to) && !to.endsWith(".worker")) {
    return 'The application reaches the engine only through "@engine", "@engine/assets" and "@engine/extras".';
  }
  return toRoot === "app" && checkApp(from, to, isDynamic);
}

function checkEngine(from, to) {
  // Tested before the exemption for tests, so the engine's specs keep to it as well.
  if (/^(app|platform|debug)\/|^@angular\/|^@ngxs\//.test(to))
    return "The engine knows no framework, store or application.";
  if (!to.startsWith("engine/") || isTest(from)) return false;
  if (ENGINE_DOORS.includes(to)) return "Inside the engine, import the file itself and not the public list.";
  const [fromRank, toRank] = [from, to].map((file) => rank(ENGINE_TIERS, file.split("/")[1]));
  // A facade file has rank −1 and may import any engine file. For the others a target of rank −1
  // counts as the top: core (0) to render (2) and render to the facade are refused, render to
  // scene (1) is allowed, and so is scene to workers, which share a tier.
  return (
    fromRank >= 0 && (toRank < 0 || toRank > fromRank) && `${from} lies below ${to}: core ← scene ← render ← facade.`
  );
}

function checkApp(from, to, isDynamic) {
  if (/\.(actions|records)$/.test(from) && /\.(state|service|component|directive)$/.test(to)) {
    return "A file of actions or records imports no state, service or screen.";
  }
  // Files directly in app/, whose path has just two segments, belong to no area and may import all
  // of them.
  if (from.split("/").length === 2) return false;
  const [fromArea, toArea] = [from, to].map((file) => file.split("/")[1]);
  if (rank(TIERS, fromArea) < 0) return `app/${fromArea} has no tier: give it one in tools/lint-layers.mjs.`;
  const toRank = rank(TIERS, toArea);
  // Equal ranks pass: auth may import teams, but ui (1) may not import story (3). A target without
  // a tier goes on to the exceptions below and otherwise to the message.
  if (toRank >= 0 && toRank <= rank(TIERS, fromArea)) return false;
  if (from.endsWith(".routes") && to.startsWith("app/shell/frame/")) return false;
  // A dialog may be loaded from a higher area by import(), but not by a static import. Only the
  // file's name is tested, not its folders.
  if (isDynamic && /dialog/.test(posix.basename(to))) return false;
  return `app/${fromArea} lies below app/${toArea}: move what is needed down, or use an action or an injection token.`;
}

function resolve(from, specifier) {
  if (specifier === "@engine") return "engine/index";
  const path = specifier.startsWith(".")
    ? posix.join(posix.dirname(from), specifier)
    : specifier.replace(/^@(app|engine)\//, "$1/");
  return path.replace(/\.ts$/, "").replace(/^engine\/?$/, "engine/index");
}

export const layers = {
  meta: { type: "problem", schema: [{ type: "array" }] },
  create(context) {
    const [exceptions = []] = context.options;
    // Windows separators become slashes, because the checks split paths at "/". Paths count from
    // ESLint's working directory, which must therefore be the project's root.
    const from = relative(context.cwd, context.physicalFilename).split(sep).join("/").replace(/\.ts$/, "");
    const check = ({ type, source }) => {
      // An export without "from" has no source, and an import() of a computed path has no string
      // to judge.
      if (typeof source?.value !== "string") return;
      const to = resolve(from, source.value);
      // An exception names its importing file exactly, but its target only by the start of the
      // path, so it can open a whole folder.
      if (exceptions.some((allowed) => allowed.from === from && to.startsWith(allowed.to))) return;
      const message = findViolation(from, to, type === "ImportExpression");
      if (message) context.report({ node: source, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};
