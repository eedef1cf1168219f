import { createHash } from "node:crypto";
import { existsSync, globSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join, resolve } from "node:path";
import { bodyParts, recipes } from "./anatomy/body.ts";
import type { Job, ShapeResult } from "./jobs.ts";
import { WorkerPool } from "./pool.ts";
import { bodyStory, BODY_STORY } from "./stories/body.ts";
import { hasTexture, phongMaterial } from "./tissues.ts";
import type { TissueName } from "./tissues.ts";

/** Called with a line for the terminal now and then. */
export type Progress = (line: string) => void;

/** Content is made anew whenever the code that makes it has changed. */
function contentVersion(): string {
  const hash = createHash("sha256");
  const here = import.meta.dirname;
  for (const file of globSync("**/*.ts", { cwd: here, exclude: (name) => name.endsWith(".test.ts") }).sort())
    hash.update(file).update(readFileSync(join(here, file)));
  return hash.digest("hex");
}

function writeJson(file: string, value: unknown): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify(value));
}

const LIGHTS = {
  lights: [
    { lightId: "sky", displayName: "Sky", params: { mode: "ambient", color: { r: 0.34, g: 0.35, b: 0.38 } } },
    {
      lightId: "key",
      displayName: "Key light",
      params: {
        mode: "dir",
        color: { r: 0.82, g: 0.79, b: 0.75 },
        dir: { x: 0.5, y: -0.55, z: -0.8 },
        space: "view",
        diffuse: true,
        specular: true,
      },
    },
    {
      lightId: "fill",
      displayName: "Fill light",
      params: {
        mode: "dir",
        color: { r: 0.2, g: 0.23, b: 0.28 },
        dir: { x: -0.85, y: -0.1, z: -0.4 },
        space: "view",
        diffuse: true,
        specular: false,
      },
    },
    {
      lightId: "rim",
      displayName: "Rim light",
      params: {
        mode: "dir",
        color: { r: 0.25, g: 0.27, b: 0.32 },
        dir: { x: 0.2, y: -0.4, z: 0.9 },
        space: "view",
        diffuse: true,
        specular: false,
      },
    },
  ],
  toneMapping: "linear",
};

/**
 * Makes all sample content below `outDir`. Content of the same version is left as it is.
 */
export async function makeContent(outDir: string, onProgress: Progress = () => undefined): Promise<void> {
  const stamp = join(outDir, "version");
  const version = contentVersion();
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === version) {
    return;
  }
  rmSync(stamp, { force: true });
  const states = join(outDir, "states", "body");
  const tissues = [...new Set(bodyParts().map((part) => part.tissue as TissueName))];
  const jobs: Job[] = [
    ...[...recipes().keys()].map((id): Job => ({ kind: "shape", id, outDir })),
    ...tissues.filter(hasTexture).map((name): Job => ({
      kind: "texture",
      name,
      folders: [join(states, "materials", "materials")],
    })),
  ];
  const pool = new WorkerPool<Job, ShapeResult | undefined>(new URL("./worker.ts", import.meta.url));
  try {
    let done = 0;
    await pool.run(jobs, () => {
      const tenths = Math.floor((done * 10) / jobs.length);
      if (Math.floor((++done * 10) / jobs.length) > tenths)
        onProgress(`Shaping the sample content: ${(tenths + 1) * 10} %`);
    });
  } finally {
    await pool.end();
  }
  for (const tissue of tissues)
    writeJson(join(outDir, "assets", "body", "materials", `materials.${tissue}.json`), phongMaterial("body", tissue));
  writeJson(join(states, "lights", "studio", "outline"), LIGHTS);
  writeJson(join(outDir, "modules", `${BODY_STORY}.json`), bodyStory());
  writeFileSync(stamp, version);
}

if (import.meta.main) {
  const outDir = resolve(process.argv[2] ?? ".data/content");
  const start = performance.now();
  await makeContent(outDir, console.log);
  console.log(`Sample content is in ${outDir}, made in ${((performance.now() - start) / 1000).toFixed(1)} s`);
}
