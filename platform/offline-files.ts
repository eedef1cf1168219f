// Lays content out as an offline build carries it: plain files, which any static server can deliver.
import { cpSync, existsSync, globSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

/** A block is read whole before any of its geometries is decoded, so none grows much beyond this many bytes. */
const BLOCK_SIZE = 2 * 1024 * 1024;

/** Each story has its own blocks of geometry, so the whole library is large: these three do for trying things. */
export const LONG_STORIES = ["heart", "human-body", "skeleton-tour"].map((name) => `production/maleAdult/${name}`);

/** Folders that lie offline at the address that the platform gives them. */
const COPIED = {
  modules: "content/modules",
  states: "content/states",
  thumbs: "thumbs",
  tr: "tr",
  media: "media/audio",
};

/** Writes the stories with all their assets into `folder`, by default every one; gives the stories' ids. */
export function writeOfflineFiles(content: string, folder: string, wanted?: readonly string[]): string[] {
  for (const [from, to] of Object.entries(COPIED)) {
    if (existsSync(join(content, from))) cpSync(join(content, from), join(folder, to), { recursive: true });
  }
  const made = globSync("**/*.json", { cwd: join(content, "modules") }).map((file) =>
    file.replaceAll("\\", "/").replace(/\.json$/, ""),
  );
  const moduleIds = wanted ? [...wanted] : made;
  for (const moduleId of moduleIds) new OfflineModule(content, folder, moduleId).write();
  return moduleIds.sort();
}

/** The ids that a story document names under a member such as "geometryId", each once, in the document's order. */
export function assetIds(document: unknown, member: string, found = new Set<string>()): Set<string> {
  if (typeof document !== "object" || document === null) return found;
  for (const [name, value] of Object.entries(document)) {
    if (name === member && typeof value === "string" && value) found.add(value);
    else assetIds(value, member, found);
  }
  return found;
}

class OfflineModule {
  readonly #content: string;
  readonly #folder: string;
  readonly #moduleId: string;

  constructor(content: string, folder: string, moduleId: string) {
    this.#content = content;
    this.#folder = folder;
    this.#moduleId = moduleId;
  }

  write(): void {
    const story: unknown = JSON.parse(readFileSync(join(this.#content, "modules", `${this.#moduleId}.json`), "utf8"));
    for (const id of assetIds(story, "materialId")) this.#writeAsset(id, JSON.stringify(this.#record("materials", id)));
    for (const id of assetIds(story, "morphId")) this.#writeAsset(id, this.#read("morphs", id, "bin"));
    const transforms = [...assetIds(story, "transformId")].map((id) => [id, this.#record("transforms", id)]);
    this.#write(`transforms/modules/${this.#moduleId}.json`, JSON.stringify(Object.fromEntries(transforms)));
    this.#writeGeometry(assetIds(story, "geometryId"));
  }

  #writeGeometry(ids: Iterable<string>): void {
    const index: Record<string, { block: string; offlen: [number, number] }> = {};
    const blocks: Buffer[][] = [];
    let offset = Infinity;
    for (const id of ids) {
      if (offset >= BLOCK_SIZE) {
        blocks.push([]);
        offset = 0;
      }
      const bytes = this.#read("geometry", id, "bin");
      index[id] = { block: `${blocks.length - 1}.bin`, offlen: [offset, bytes.length] };
      blocks.at(-1)!.push(bytes);
      offset += bytes.length;
    }
    const folder = `blocks/geometry/modules/${this.#moduleId}`;
    blocks.forEach((parts, number) => this.#write(`${folder}/${number}.bin`, Buffer.concat(parts)));
    this.#write(`${folder}/index.json`, JSON.stringify(index));
  }

  #record(kind: string, id: string): { asset: unknown } {
    return { asset: JSON.parse(this.#read(kind, id, "json").toString("utf8")) };
  }

  #read(kind: string, id: string, extension: string): Buffer {
    const [owner = "", ...name] = id.split("/");
    return readFileSync(`${join(this.#content, "assets", owner, kind, ...name)}.${extension}`);
  }

  #writeAsset(id: string, data: string | Buffer): void {
    this.#write(`assets/${id.replaceAll(":", ";").replaceAll("|", "/")}.kva`, data);
  }

  #write(path: string, data: string | Buffer): void {
    const file = join(this.#folder, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, data);
  }
}
