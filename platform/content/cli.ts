/**
 * npm run content                         makes the sample content where it is missing or out of date
 * npm run content -- add <name> <files>   makes a story from glTF binaries (.glb)
 * npm run content -- offline <folder> [ids]  writes these stories, or all, as the files of an offline build
 * npm run content -- latin                writes the index of Latin names
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join, resolve } from "node:path";
import { writeOfflineFiles } from "../offline-files.ts";
import { addModels } from "./add.ts";
import { latinIndex } from "./latin.ts";
import { makeContent } from "./make.ts";

const root = resolve(import.meta.dirname, "..", "..");
const folder = join(process.env["DATA_DIR"] ?? join(root, ".data"), "content");
const [command, ...rest] = process.argv.slice(2);

if (!command) {
  await makeContent(folder, console.log);
  console.log(`The sample content is in ${folder}`);
} else if (command === "add" && rest.length > 1) {
  const [name, ...files] = rest;
  await makeContent(folder, console.log);
  try {
    console.log(`Open it at /view?id=${addModels(folder, name, files)}`);
  } catch (error) {
    console.error(`Nothing was added. ${(error as Error).message}`);
    process.exitCode = 1;
  }
} else if (command === "offline" && rest.length > 0) {
  await makeContent(folder, console.log);
  const [target, ids] = [resolve(rest[0]), rest.slice(1)];
  console.log(`${target} now holds ${writeOfflineFiles(folder, target, ids.length ? ids : undefined).join(", ")}`);
} else if (command === "latin") {
  const file = join(root, "assets", "shared", "latin", "l2bi.json");
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, `${JSON.stringify(latinIndex(), null, 1)}\n`);
  console.log(`The Latin names are in ${file}`);
} else {
  console.error("Use: npm run content [-- add <name> <file.glb> … | -- offline <folder> [id …] | -- latin]");
  process.exitCode = 1;
}
