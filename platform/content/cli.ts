import { resolve } from "node:path";
import { makeContent } from "./make.ts";

const folder = resolve(import.meta.dirname, "..", "..", ".data", "content");

await makeContent(folder, console.log);
console.log(`The sample content is in ${folder}`);
