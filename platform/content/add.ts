/** Turns glTF binaries into a story of one chapter. */
import { createHash } from "node:crypto";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { quantizedGeometry } from "./formats/buffers.ts";
import { readGlb } from "./formats/glb.ts";
import type { SceneMaterial, SceneNode } from "./formats/glb.ts";
import { jpeg } from "./formats/jpeg.ts";
import { halved } from "./formats/dds.ts";
import { draw } from "./picture/raster.ts";
import type { Drawn } from "./picture/raster.ts";
import { boundsOf } from "./shapes/mesh.ts";
import { FIELD_OF_VIEW, seenFrom } from "./stories/camera.ts";
import { story, cameraRecord, xyz } from "./stories/document.ts";
import type { SceneObject } from "./stories/document.ts";
import type { Point } from "./shapes/vectors.ts";

/** Story units in a metre. */
const CENTIMETRES = 100;

/**
 * A run of other characters becomes one hyphen, so one at each end is the most there is to trim:
 * "Left_Arm (2)" gives "left-arm-2". Text with nothing left gives "part", so names are never
 * empty.
 */
const slug = (text: string): string =>
  text
    .toLowerCase()
    .normalize("NFD")
    .replace(/[^a-z0-9]+/g, "-")
    .replace(/^-|-$/g, "") || "part";

/** Letters that the slug leaves out count by a hash: models named in another alphabet would replace each other. */
function uniqueSlug(title: string): string {
  // Normalized before hashing, so that a title gives the same id whether its accents are typed as
  // one character or two.
  const text = title.toLowerCase().normalize("NFD");
  // Finds letters, digits and symbols beyond ASCII. After NFD an accent is a mark of its own and
  // doesn't count, so "é" needs no hash, while "心臓" becomes "part-" and eight hex digits.
  if (!/(?!\p{ASCII})[\p{L}\p{N}\p{S}]/u.test(text)) return slug(title);
  return `${slug(title)}-${createHash("sha1").update(text).digest("hex").slice(0, 8)}`;
}

/**
 * Writes the geometry and materials of one story while it turns nodes into scene objects. On the
 * way it gathers what addModels needs afterwards: the meshes to draw and the bounds around them.
 * One instance has to serve all files of a story, because names and known materials are kept here.
 */
class Addition {
  readonly drawn: Drawn[] = [];
  /**
   * The bounds start inside out, so the first mesh replaces them. They stay infinite if no surface
   * comes, which addModels rules out before it uses them.
   */
  readonly low = [Infinity, Infinity, Infinity];
  readonly high = [-Infinity, -Infinity, -Infinity];
  readonly #outDir: string;
  readonly #owner: string;
  /** "root" is the object around all files. */
  readonly #ids = new Set(["root"]);
  /**
   * From a material's contents, as a JSON key, to the id it was written under.
   */
  readonly #materials = new Map<string, string>();

  constructor(outDir: string, owner: string) {
    this.#outDir = outDir;
    this.#owner = owner;
  }

  /**
   * Takes its own name first, then its surfaces, then its children, depth first. Names depend on
   * this order, so the same files give the same ids each time.
   */
  object(node: SceneNode): SceneObject {
    const id = this.#unique(slug(node.name));
    const renderables = node.surfaces.map(({ mesh, material }, i) => {
      // Scales the mesh in place, before bounds, file and picture are made from it, so these agree
      // in their units. Handing the same node in twice would scale it twice.
      mesh.positions.forEach((v, k) => (mesh.positions[k] = v * CENTIMETRES));
      const { low, high } = boundsOf(mesh.positions);
      low.forEach((v, k) => (this.low[k] = Math.min(this.low[k], v)));
      high.forEach((v, k) => (this.high[k] = Math.max(this.high[k], v)));
      // The first surface shares the object's name; later ones get a number and are checked, as a
      // node may already be called that.
      const name = i ? this.#unique(`${id}-${i}`) : id;
      const path = `${this.#owner}/geometry/${name}`;
      this.#write(`assets/${path}.bin`, quantizedGeometry(path, mesh));
      const [r, g, b, opacity = 1] = material?.color ?? [0.8, 0.8, 0.8, 1];
      // glTF colours are linear, and the exponent brings them to display values for the picture:
      // 0.8 becomes about 0.90.
      this.drawn.push({ mesh, color: [r, g, b].map((v) => v ** (1 / 2.2)) as unknown as Point, opacity });
      return { geometryId: `${this.#owner}/${name}`, materialId: this.#material(material) };
    });
    // A single surface is put straight into the object, several go into a list. Without surfaces
    // this is undefined, and spreading it adds nothing.
    const [only] = renderables;
    return {
      objectId: `${this.#owner}-${id}`,
      displayName: node.name.replaceAll("_", " "),
      layer: 0,
      ...(renderables.length > 1 ? { renderables } : only),
      ...(node.children.length ? { objects: node.children.map((child) => this.object(child)) } : {}),
    };
  }

  write(path: string, data: string | Uint8Array): void {
    this.#write(path, data);
  }

  /**
   * Objects, surfaces and materials share one set of names. A taken "bone" becomes "bone-2", then
   * "bone-3".
   */
  #unique(wanted: string): string {
    let id = wanted;
    for (let i = 2; this.#ids.has(id); i++) id = `${wanted}-${i}`;
    this.#ids.add(id);
    return id;
  }

  /**
   * Writes a material at its first use and gives the same id for equal ones later, also across
   * files. A surface without a material gets the grey default.
   */
  #material(material: SceneMaterial = { name: "plain", color: [0.6, 0.6, 0.6, 1] }): string {
    const picture = material.image && createHash("sha1").update(material.image.data).digest("hex");
    // The picture counts by its contents, and so does its transparency, since that decides which
    // kind of material is written. Materials that merely share a name stay apart.
    const key = JSON.stringify([material.name, material.color, picture, material.image?.isTransparent]);
    const known = this.#materials.get(key);
    if (known) return known;
    const name = this.#unique(`material-${slug(material.name)}`);
    const id = `${this.#owner}/materials.${name}`;
    this.#materials.set(key, id);
    const { color, image } = material;
    const [r, g, b, alpha = 1] = color;
    // The picture is named after its material, so two materials with the same picture each get a
    // copy.
    const uri = `${name}.${image?.type === "image/jpeg" ? "jpg" : "png"}`;
    if (image) this.#write(`states/${this.#owner}/materials/materials/${uri}`, image.data);
    // The physical kind takes the linear colour as it is, the other wants display values: there
    // 0.6 is written as about 0.79.
    const definition = image?.isTransparent
      ? // Only this kind of material takes its opacity from a picture's alpha.
        {
          workflow: "physical",
          baseColor: { r, g, b },
          opacity: alpha,
          metallic: 0,
          roughness: 0.5,
          baseColorMaps: [{ uri, blendMode: "over", blendFactor: 1 }],
          opacityMaps: [{ uri, channel: "a", blendMode: "multiply", blendFactor: 1 }],
        }
      : {
          baseColor: { r: r ** (1 / 2.2), g: g ** (1 / 2.2), b: b ** (1 / 2.2) },
          alpha,
          emit: 0,
          shine: 40,
          specularColor: 0.25,
          glassFactor: 0,
          nodes: [
            { type: "flags", flags: { transparent: alpha < 1 } },
            ...(image
              ? [{ type: "texture", layers: [{ uri, applyTo: "color", blendMode: "over", blendFactor: 1 }] }]
              : []),
          ],
        };
    this.#write(`assets/${this.#owner}/materials/materials.${name}.json`, JSON.stringify({ id, ...definition }));
    return id;
  }

  /**
   * Creates missing folders and replaces a file that is already there, which is how adding a title
   * again updates it.
   */
  #write(path: string, data: string | Uint8Array): void {
    const file = join(this.#outDir, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, data);
  }
}

/** Adds the files' structures under a new name; gives the story's id. */
export function addModels(outDir: string, title: string, files: readonly string[]): string {
  // Depends on the title alone: a second call with the same title writes to the same places.
  const name = uniqueSlug(title);
  const owner = `added-${name}`;
  const id = `added/${name}`;
  const addition = new Addition(outDir, owner);
  // Nothing is written before all files were read.
  const nodes = files.flatMap((file) => readGlb(readFileSync(file), basename(file)));
  const objects = nodes.map((node) => addition.object(node));
  // An object without surfaces writes no file, so the output folder is still untouched when this
  // throws.
  if (!addition.drawn.length) throw new Error(`${files.join(", ")}: there are no triangles in these files`);
  const { low, high } = addition;
  const middle = low.map((v, k) => (v + high[k]) / 2) as unknown as Point;
  // The diagonal of the box around everything, so half of it is the radius of a sphere that
  // encloses the models from whatever side they are seen.
  const size = Math.hypot(...low.map((v, k) => high[k] - v));
  // Dividing by 360 instead of 180 gives half the field of view in radians. A sphere of radius r
  // fits at r / sin(half the angle), and 0.9 moves a little closer: a size of 100 seen at 60
  // degrees would give 50 / 0.5 * 0.9 = 90.
  const camera = seenFrom(middle, (size / 2 / Math.sin((FIELD_OF_VIEW * Math.PI) / 360)) * 0.9, 15, 8);
  // Can't meet the id of a node, because the name "root" is reserved from the start.
  const root = `${owner}-root`;
  const document = story({
    id,
    title,
    tags: ["anatomy"],
    owners: [owner],
    // The one that also lights physical materials.
    lights: ["heart/theatre"],
    root: { objectId: root, displayName: title, layer: 0, objects },
    chapters: [
      {
        id: "chapter-1",
        displayName: title,
        altText: title,
        description: "",
        flyTo: cameraRecord(camera),
        cameraRotationCenter: xyz(middle),
        background: { colors: [250, 251, 252, 1, 203, 212, 222, 1], gradientType: "radial", colorStops: [0, 100] },
        availableObjects: { [root]: true },
        showObjects: { [root]: true },
        pickThroughObjects: { [root]: false },
        selectObjects: {},
        synchronization: {},
        transparencyMode: "improvedAlpha",
        properties: {
          "camera.optics.fov": FIELD_OF_VIEW,
          "camera.zoomLimits": { min: 0.01, max: Math.max(300, size * 4) },
        },
        timelineMap: [],
        ui: { play: { count: 0 } },
        contentBlocks: [],
        hotspots: [],
        customData: { particleSystems: [] },
        legend: [],
        media: {},
        quizQuestions: [],
        transitions: {},
      },
    ],
  });
  // The story's file follows the geometry and materials it refers to, which were written while the
  // objects were made.
  addition.write(`modules/${id}.json`, JSON.stringify(document));
  // Uses the same camera as the chapter, so the thumbnail shows the view with which the story
  // opens.
  const picture = draw(addition.drawn, { ...camera, fov: FIELD_OF_VIEW, width: 960, height: 720 });
  for (const [folder, drawn] of [
    ["large", picture],
    ["small", halved(picture)],
  ] as const)
    for (const file of ["chapters/chapter-1", "index"])
      addition.write(`thumbs/modules/${id}/${folder}/${file}.jpg`, jpeg(drawn));
  return id;
}
