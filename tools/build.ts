// Builds the application for a real service: npm run build -- [settings.json]
// The settings are members of the environment record (app/shell/environment.types.ts); what is left out keeps its value.
import { spawnSync } from "node:child_process";
import { readFileSync } from "node:fs";

const file = process.argv[2];
const settings: unknown = file ? JSON.parse(readFileSync(file, "utf8")) : {};
if (typeof settings !== "object" || settings === null || Array.isArray(settings)) {
  throw new Error(`${file} should hold one JSON object with settings`);
}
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
process.exit(status ?? 1);
