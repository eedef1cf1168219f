/*
 * Builds the whole tree of sample content, or returns at once when the folder carries an intact
 * seal for the present code. Shapes come first, because the documents are placed on the finished
 * meshes and need the names that shaping gives them; pictures are drawn last from those documents.
 * Heavy jobs go to a worker pool while this thread writes the smaller files through one shared
 * writer. The seal is broken before the first write and set again after the last, so a run that
 * stops halfway is made anew next time.
 */
import { createHash } from "node:crypto";
import { globSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join, resolve } from "node:path";
import { bodyParts, recipes } from "./anatomy/body.ts";
import { BEAT_KEYS, BEAT_SECONDS } from "./anatomy/organs/heartbeat.ts";
import { cubeContainer, cubeFaces, facePicture, smeared } from "./formats/cube.ts";
import { bc6hCube } from "./formats/ktx2.ts";
import { png } from "./formats/png.ts";
import { painted, textureFiles } from "./formats/texture-files.ts";
import type { Job, ShapeResult } from "./jobs.ts";
import { FACES, REFLECTIONS, room, STUDIO_LIGHTS, THEATRE_LIGHTS } from "./libraries.ts";
import { catalog, libraryFiles, samples } from "./library/samples.ts";
import { CLIP_FOLDER } from "./picture/getting-started.ts";
import { bloodCell, ekgStrip } from "./picture/small.ts";
import { WorkerPool } from "./pool.ts";
import { breakSeal, isSealed, seal } from "./seal.ts";
import { heartSounds } from "./sounds.ts";
import { PIVOTS, xyz } from "./stories/document.ts";
import { BEAT_TWEENS, clipScenes, EKG_PICTURE, heartParts, OPEN_TWEENS } from "./stories/heart.ts";
import type { Sample } from "./stories/pictures.ts";
import { JOINT_TWEENS } from "./stories/skeleton.ts";
import { Surfaces } from "./stories/surfaces.ts";
import {
  hasTexture,
  metallicMaterial,
  phongMaterial,
  physicalMaterial,
  SKIN_MAPS,
  TISSUES,
  unlitMaterial,
} from "./tissues.ts";
import type { TissueName } from "./tissues.ts";
import { LANGUAGES } from "./translations/names.ts";
import { translation } from "./translations/story.ts";
import type { TranslatableStory } from "./translations/story.ts";

/** Called with a line for the terminal now and then. */
export type Progress = (line: string) => void;

/** Content is made anew whenever the code that makes it has changed. */
function contentVersion(): string {
  // Names are hashed along with contents, so a renamed file changes the version too. Sorting makes
  // the hash independent of the order in which the file system lists files. Test files are left
  // out, so editing one does not force new content.
  const hash = createHash("sha256");
  const here = import.meta.dirname;
  for (const file of globSync("**/*.ts", { cwd: here, exclude: (name) => name.endsWith(".test.ts") }).sort())
    hash.update(file).update(readFileSync(join(here, file)));
  return hash.digest("hex");
}

class Output {
  readonly dir: string;

  constructor(dir: string) {
    this.dir = dir;
  }

  /**
   * Paths are relative to the output folder, and missing parent folders are made on the way. The
   * write is synchronous: when it returns, the file has its final size for the seal.
   */
  write(path: string, data: string | Uint8Array): void {
    const file = join(this.dir, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, data);
  }

  json(path: string, value: unknown): void {
    this.write(path, JSON.stringify(value));
  }
}

/**
 * A Set keeps the first of equal values in place, so tissues come once each, in the order the
 * parts first name them.
 */
const tissuesOf = (parts: readonly { tissue: string }[]): TissueName[] => [
  ...new Set(parts.map(({ tissue }) => tissue as TissueName)),
];
/**
 * The fixed names are appended after duplicates are removed. A body part that named one of them
 * too would give it two entries here, and so two jobs.
 */
const allTissues = (): TissueName[] => [
  ...tissuesOf(bodyParts()),
  "skin-medium",
  "skin-dark",
  "skin-clear",
  "lip-medium",
  "lip-dark",
];

function shapeJobs(outDir: string): Job[] {
  const folder = (owner: string): string => join(outDir, "states", owner, "materials", "materials");
  // Used to find the tissues that both stories share. Such a texture stays one job with two target
  // folders.
  const hearts = new Set(tissuesOf(heartParts()));
  // The skins take longest, so they go first.
  const ids = [...recipes().keys()].sort((a, b) => Number(b.endsWith("_skin")) - Number(a.endsWith("_skin")));
  // The pool hands out jobs in list order, so shapes start before textures and the skins before
  // other shapes.
  return [
    ...ids.map((id): Job => ({ kind: "shape", id, outDir })),
    ...allTissues()
      .filter(hasTexture)
      .map((name): Job => ({
        kind: "texture",
        name,
        folders: [folder("body"), ...(hearts.has(name) ? [folder("heart")] : [])],
      })),
  ];
}

/** The heart's story uses every family of materials, the body the plain one that is fast everywhere. */
function writeMaterials(out: Output): void {
  for (const name of allTissues())
    out.json(`assets/body/materials/materials.${name}.json`, phongMaterial("body", name));
  for (const name of tissuesOf(heartParts())) {
    // Names missing here give undefined and fall back to the Phong material below, which for the
    // heart also gets "room" as a third argument.
    const make = {
      valve: physicalMaterial,
      artery: metallicMaterial,
      "lung-artery": metallicMaterial,
      conduction: unlitMaterial,
    }[name as string];
    out.json(
      `assets/heart/materials/materials.${name}.json`,
      make ? make("heart", name) : phongMaterial("heart", name, "room"),
    );
  }
}

/** The maps of the one tissue that is shaded physically. */
function writeSkinMaps(out: Output): void {
  const { color } = TISSUES.valve;
  const maps = [
    ...textureFiles(
      "valve-color",
      painted(256, (u, v) => SKIN_MAPS.color(u, v, color)),
      true,
    ),
    ...textureFiles("valve-normal", painted(256, SKIN_MAPS.normal)),
    ...textureFiles("valve-surface", painted(256, SKIN_MAPS.surface)),
  ];
  for (const [file, data] of maps) out.write(`states/heart/materials/materials/${file}`, data);
}

function writeLibraries(out: Output): void {
  out.json("states/body/lights/studio/outline", STUDIO_LIGHTS);
  out.json("states/heart/lights/theatre/outline", THEATRE_LIGHTS);
  // The faces are encoded once, and the same bytes are written for both owners. The index of a
  // face picks its name from FACES, so that list must keep the order in which cubeFaces returns
  // them.
  const faces = cubeFaces(128, room).map(facePicture).map(png);
  for (const owner of ["body", "heart"]) {
    out.json(`states/${owner}/reflections/reflections/outline`, REFLECTIONS);
    faces.forEach((face, i) => out.write(`states/${owner}/reflections/reflections/room-${FACES[i]}.png`, face));
  }
  // Each smaller level shows the room as a rougher surface sees it.
  const specular = [32, 16, 8, 4, 2, 1].map((size, i) => cubeFaces(size, i ? smeared(room, 260 / 4 ** i, 400) : room));
  // For comparison, the specular levels above pass smeared 65, 16.25, about 4.06, 1.02 and 0.25
  // for sizes 16 down to 1, while size 32 takes the room as it is.
  const irradiance = [cubeFaces(8, smeared(room, 1, 400))];
  // Each set is written in three forms, one .ktx2 and two .pvr, which makes six files from the
  // same levels.
  for (const [kind, levels] of [
    ["specular", specular],
    ["diffuse-irradiance", irradiance],
  ] as const) {
    out.write(`states/heart/theatre-${kind}-bc6h.ktx2`, bc6hCube(levels));
    for (const texels of ["rgb9e5", "rgbd"] as const)
      out.write(`states/heart/theatre-${kind}-${texels}.pvr`, cubeContainer(levels, texels));
  }
}

function writeAnimations(out: Output): void {
  for (const [path, value] of libraryFiles()) out.json(path, value);
  for (const [id, place] of Object.entries(PIVOTS))
    out.json(`assets/body/transforms/${id}.pivot.json`, { pivot: xyz(place) });
  out.json("states/joints/animations/motion/manifest", JOINT_TWEENS);
  out.json("states/heart/animations/motion/manifest", BEAT_TWEENS);
  out.json("states/heart-open/animations/motion/manifest", OPEN_TWEENS);
  out.json("states/heart/animations/morphs/manifest", { morphs: { beat: { keys: BEAT_KEYS } } });
}

function writeMedia(out: Output): void {
  // BEAT_SECONDS comes from the module that also supplies the morph keys in writeAnimations.
  // Change the beat there, so that sound and movement stay together.
  out.write("media/heart/heartbeat.mp3", heartSounds(16, BEAT_SECONDS));
  // At 1200 pixels for 4 beats, one beat is 300 pixels wide.
  out.write(`states/${EKG_PICTURE}`, png(ekgStrip(1200, 200, 4)));
  for (const [file, data] of textureFiles("cell", bloodCell(64))) out.write(`states/heart/images/${file}`, data);
}

const pictureJobs = (made: readonly Sample[], outDir: string): Job[] =>
  made.flatMap(({ id, pictures }) =>
    pictures.map((picture): Job => {
      const folders = ["large", "small"].map((size) => join(outDir, "thumbs", "modules", id, size));
      // One job carries the paths for both sizes: a picture with two file names gets four paths,
      // the large ones first.
      const files = folders.flatMap((folder) => picture.files.map((file) => join(folder, file)));
      // `files` must follow the spread, since it replaces the picture's bare file names with full
      // paths.
      return { kind: "picture", ...picture, files };
    }),
  );

/** Makes all sample content below `outDir`, and returns that. Whole content of the same version is left as it is. */
export async function makeContent(outDir: string, onProgress: Progress = () => undefined): Promise<string> {
  const out = new Output(outDir);
  const version = contentVersion();
  if (isSealed(outDir, version)) return outDir;
  // From here until the seal is set again, a crash leaves a folder that does not count as whole.
  breakSeal(outDir);
  // Taken before anything is written, because the seal lists files by their time of change since
  // this moment.
  const start = Date.now();
  const pool = new WorkerPool<Job, ShapeResult | undefined>(new URL("./worker.ts", import.meta.url));
  const run = (jobs: Job[], what: string): Promise<(ShapeResult | undefined)[]> => {
    let done = 0;
    return pool.run(jobs, () => {
      // Reports when a finished job crosses a quarter. With 10 jobs the lines come after jobs 3,
      // 5, 8 and 10.
      const quarters = Math.floor((done * 4) / jobs.length);
      if (Math.floor((++done * 4) / jobs.length) > quarters) onProgress(`${what}: ${(quarters + 1) * 25} %`);
    });
  };
  try {
    // Not awaited yet: each worker gets its first job now and works during the synchronous writes
    // below. Further jobs are handed out once this thread waits for the results.
    const shaping = run(shapeJobs(outDir), "Shaping the sample body");
    writeMaterials(out);
    writeSkinMaps(out);
    writeLibraries(out);
    writeAnimations(out);
    writeMedia(out);
    const shapes = (await shaping).filter((made) => made !== undefined);
    const names = new Map(shapes.flatMap((shape) => shape.names));
    // A replacer for JSON.stringify, which calls it for members at any depth. An id that no shape
    // reported becomes undefined, and JSON.stringify then leaves that member out.
    const withOwnNames = (member: string, value: unknown): unknown =>
      member === "geometryId" || member === "morphId" ? names.get(value as string) : value;
    const surfaces = new Surfaces(new Map(shapes.map(({ id, mesh }) => [id, mesh])));
    const made = samples(surfaces);
    // Checked after all samples are built, so one error lists the faults collected so far, and
    // before any module is written.
    if (surfaces.faults.length) throw new Error(`Pins are off their structures:\n${surfaces.faults.join("\n")}`);
    const clip: Job = { kind: "clip", folder: join(outDir, "umedia", CLIP_FOLDER), scenes: clipScenes(surfaces) };
    const drawing = run([clip, ...pictureJobs(made, outDir)], "Drawing its pictures");
    for (const { id, document } of made) {
      // The replacer affects the written text and not the document, so the translations below
      // still start from the original ids.
      out.write(`modules/${id}.json`, JSON.stringify(document, withOwnNames));
      for (const language of LANGUAGES)
        out.json(`tr/${language}/${id}.json`, translation(document as unknown as TranslatableStory, language));
    }
    out.json("catalog.json", catalog());
    // The pictures must be on disk before sealing, and a failed drawing must prevent it.
    await drawing;
  } finally {
    // Runs after a failure too, as living workers would keep the process from ending.
    await pool.end();
  }
  // Reached only when nothing above has thrown. A file written after this would be missing from
  // the seal.
  seal(outDir, version, start);
  return outDir;
}

if (import.meta.main) {
  // A relative folder is taken from the directory in which the command is started.
  const outDir = resolve(process.argv[2] ?? ".data/content");
  const start = performance.now();
  await makeContent(outDir, console.log);
  console.log(`Sample content is in ${outDir} (${((performance.now() - start) / 1000).toFixed(1)} s)`);
}
