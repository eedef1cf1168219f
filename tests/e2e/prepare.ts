import { join } from "node:path";
import { buildApp } from "../../platform/build-app.ts";
import { makeContent } from "../../platform/content/make.ts";

/** Runs once before the tests, whose files run side by side: they would all build the same folders. */
export async function globalSetup() {
  const root = join(import.meta.dirname, "..", "..");
  const quiet = () => {};
  await Promise.all([
    buildApp(root, quiet),
    buildApp(root, quiet, "production"),
    makeContent(join(root, ".data", "content"), quiet),
  ]);
}

if (import.meta.main) await globalSetup();
