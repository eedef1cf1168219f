// Serves the pages of debug/: npm run debug
import { serveDebugPages } from "./debug-server.ts";

const { address } = await serveDebugPages({ server: { port: Number(process.env["PORT"] ?? 4301) } });
console.log(`Debug pages: ${address}`);
