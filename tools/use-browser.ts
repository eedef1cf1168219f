// Loaded ahead of every test command: names the browser that tests run in.
import { join } from "node:path";
import { findBrowser } from "./browser.mjs";

process.env["CHROME_BIN"] = await findBrowser(join(import.meta.dirname, ".."));
