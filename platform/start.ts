// Makes what is missing, then serves the application and everything it asks for on this machine alone.
import { createServer } from "node:net";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { DEMO_ACCOUNTS, DEMO_PARTNER_TOKEN } from "./accounts.ts";
import { buildApp } from "./build-app.ts";
import { getEditionSettings } from "./editions.ts";
import { makeContent } from "./content/make.ts";
import { createPlatform } from "./server.ts";

const root = join(fileURLToPath(import.meta.url), "..", "..");
const data = process.env["DATA_DIR"] ?? join(root, ".data");
const demoPassword = process.env["DEMO_PASSWORD"] ?? "anatomy-demo";
const wanted = Number(process.env["PORT"] || 4300);
const host = "127.0.0.1";
if (!Number.isInteger(wanted) || wanted < 1 || wanted > 65_535) {
  console.error(`PORT should be a number from 1 to 65535, not "${process.env["PORT"]}".`);
  process.exit(1);
}

const settings = readEdition();

// From the first moment on: a build that runs ends together with this process.
let close = async () => {};
let ending = false;
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
  process.on(signal, () => {
    if (ending) process.exit(1);
    ending = true;
    void close().finally(() => process.exit(0));
  });
}

const started = Date.now();
const [app, content] = await Promise.all([
  buildApp(root, console.log),
  makeContent(join(data, "content"), console.log),
]).catch(fail);
const { server } = await createPlatform({
  data,
  content,
  app,
  settings,
  demoPassword,
  log: (line) => console.log(`  ${line}`),
}).catch(fail);
close = async () => server.close();
const port = await freePort(wanted);
if (port !== wanted) console.log(`Port ${wanted} is taken, so it is ${port} this time.`);
await server.listen({ host, port });

const address = `http://${host}:${port}`;
console.log(`
Ready after ${((Date.now() - started) / 1000).toFixed(1)} s: ${address}

  A body to look at   ${address}/view?id=production/maleAdult/human-body
  Demo accounts       password "${demoPassword}" (for a new database: DEMO_PASSWORD)
${DEMO_ACCOUNTS.map(({ email, note }) => `    ${email.padEnd(22)}${note}`).join("\n")}
    a whole class         ${address}/login/group?osptok=${DEMO_PARTNER_TOKEN}

Ctrl+C ends it.
`);

/** A full disk, say, gets a sentence, a fault of the program its stack. */
function fail(error: Error): never {
  // A worker's error comes as text.
  const trouble = error.cause ? error.message : /\bE[A-Z]+: .*/.exec(error.message)?.[0];
  console.error(trouble ? `The start ended. ${trouble}` : error);
  process.exit(1);
}

function readEdition() {
  try {
    // In Windows' cmd "set EDITION=Vond && npm start" adds a blank.
    return getEditionSettings({
      edition: process.env["EDITION"]?.trim(),
      native: process.env["NATIVE"]?.trim() === "1",
    });
  } catch (error) {
    console.error((error as Error).message);
    process.exit(1);
  }
}

/** The wanted port, or the next one that nobody listens on. */
async function freePort(first: number): Promise<number> {
  const last = Math.min(first + 99, 65_535);
  for (let port = first; port <= last; port++) {
    const isFree = await new Promise<boolean>((resolve) => {
      const probe = createServer();
      probe.once("error", () => resolve(false));
      probe.listen(port, host, () => probe.close(() => resolve(true)));
    });
    if (isFree) return port;
  }
  throw new Error(`No free port between ${first} and ${last}. Name another one with PORT=… npm start`);
}
