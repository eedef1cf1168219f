// Builds the application for a real service: npm run build -- [settings.json]
// The README lists the settings; what is left out keeps its value.
import { spawnSync } from "node:child_process";
import { appendFileSync, readFileSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { preloadViewer } from "../platform/preload-viewer.ts";
import { buildEmbedClient } from "../platform/build-embed-client.ts";

const file = process.argv[2];
const settings: { addresses?: { systemRequirements?: string } } = file ? readSettings(file) : {};
const commit = spawnSync("git", ["rev-parse", "--short", "HEAD"], { encoding: "utf8" }).stdout?.trim() || "unknown";
const defines = {
  KV_SETTINGS: settings,
  BUILD_COMMIT: commit,
  BUILD_TIMESTAMP: new Date().toISOString(),
};
const define = Object.entries(defines).flatMap(([name, value]) => ["--define", `${name}=${JSON.stringify(value)}`]);
const ng = "node_modules/@angular/cli/bin/ng.js";
const { status } = spawnSync(process.execPath, [ng, "build", "--configuration", "production", ...define], {
  stdio: "inherit",
});
if (status !== 0) process.exit(status ?? 1);
preloadViewer("dist/production");
buildEmbedClient("dist/production");
nameSystemRequirements(settings.addresses?.systemRequirements);
addLicences();

/** The bundler lists the packages of scripts only; these come in by the style sheet. */
function addLicences(): void {
  for (const file of [
    "@fortawesome/fontawesome-free/LICENSE.txt",
    "@fontsource-variable/inter/LICENSE",
    "tailwindcss/LICENSE",
  ]) {
    const text = readFileSync(`node_modules/${file}`, "utf8");
    appendFileSync("dist/production/3rdpartylicenses.txt", `Package: ${dirname(file)}\n\n${text}\n${"-".repeat(80)}\n`);
  }
}

/** The page for unsupported browsers is delivered as it stands, so its help article is put in here. */
function nameSystemRequirements(address: string | undefined): void {
  if (!address) return;
  const page = "dist/production/unsupported.html";
  const link = `href="${new URL(address).href.replaceAll("&", "&amp;")}"`;
  writeFileSync(
    page,
    readFileSync(page, "utf8").replace(/href="https:[^"]*"/g, () => link),
  );
}

function readSettings(path: string): object {
  let reason = "it holds something else";
  try {
    const value: unknown = JSON.parse(readFileSync(path, "utf8"));
    if (typeof value === "object" && value !== null && !Array.isArray(value)) return value;
  } catch (error) {
    reason = (error as Error).message;
  }
  console.error(`${path} should hold one JSON object with settings: ${reason}`);
  process.exit(1);
}
