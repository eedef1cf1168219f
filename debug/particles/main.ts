// Particle systems by themselves; with "?worker" in the address they run in the simulation worker.
import { KestrovaneRenderer } from "../../engine/render/renderer";
import { PerspectiveCameraNode } from "../../engine/scene/cameras";
import { KESTROVANE_SCENE_SCALE } from "../../engine/core/constants";
import { LegacyMaterial } from "../../engine/scene/materials";
import type { ParticleMaterialContext } from "../../engine/scene/assets/particle-material-loader";
import { LocalParticleSystem } from "../../engine/scene/particles/local-particle-system";
import { ParticleSystemDebugView } from "../../engine/scene/particles/particle-system-debug-view";
import { SimulationWorkerManager } from "../../engine/scene/particles/simulation-worker-manager";
import { WorkerParticleSystem } from "../../engine/scene/particles/worker-particle-system";
import { SceneNode } from "../../engine/scene/scene-node";
import { Texture } from "../../engine/scene/textures";
import type { KestrovaneChapter } from "../../engine/scene/story/chapter";
import { registerWorker } from "../../engine/core/worker-service";
import { systems } from "./systems";

// Registers a function and not a worker, so this alone starts no thread. It comes before the
// systems are made, as those may ask for the worker.
registerWorker(
  "simulation",
  () => new Worker(new URL("../../engine/workers/simulation.worker.ts", import.meta.url), { type: "module" }),
);

const renderer = new KestrovaneRenderer({ canvas: document.querySelector("canvas")! });
const root = new SceneNode();
/**
 * The definitions give lengths in centimetres. Only this node is scaled; the camera hangs on the
 * root, so its position and planes are in scene units.
 */
const content = new SceneNode({ scale: [KESTROVANE_SCENE_SCALE, KESTROVANE_SCENE_SCALE, KESTROVANE_SCENE_SCALE] });
const camera = new PerspectiveCameraNode({ position: [0, 0, 2], near: 0.01, far: 100 });
root.add(content);
root.add(camera);

/**
 * An empty object passed off as a context: code that reads a field of it gets undefined, and the
 * compiler will not warn.
 */
const context = {} as ParticleMaterialContext;
const manager = new SimulationWorkerManager();
const inWorker = new URLSearchParams(location.search).has("worker");
const nodes = systems.map((definition) =>
  inWorker ? new WorkerParticleSystem(definition, manager, context) : new LocalParticleSystem(definition, context),
);

/** Four cells, each with an arrow that points up in its own colour. */
function drawSprites(): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement("canvas"), { width: 128, height: 128 });
  const pen = canvas.getContext("2d")!;
  ["#ffd27f", "#7fd2ff", "#9dff9d", "#ff9dcb"].forEach((color, i) => {
    // Sets the matrix afresh instead of adding to the last one: arrow 3 starts at (64, 64). The
    // two by two cells must agree with spriteRows and spriteCols of the "cell" system.
    pen.setTransform(1, 0, 0, 1, (i % 2) * 64, Math.floor(i / 2) * 64);
    pen.fillStyle = color;
    // Without a new path, fill would paint the earlier arrows again in the latest colour.
    pen.beginPath();
    pen.moveTo(32, 6);
    pen.lineTo(54, 58);
    pen.lineTo(10, 58);
    pen.fill();
  });
  return canvas;
}

// Loads one system after another; the top-level await holds back everything below, so the renderer
// starts only when all of them are ready.
for (const node of nodes) {
  await node.load();
  if (node.id === "cell") {
    // The canvas is transparent outside the arrows, so one texture can give both colour and alpha.
    const texture = new Texture(drawSprites());
    node.material = new LegacyMaterial({
      transparent: true,
      textures: [
        { applyTo: "baseColor", texture },
        { applyTo: "alpha", texture },
      ],
    });
  }
  content.add(node);
  node.start();
}

const view = new ParticleSystemDebugView({ rootNode: root });
// Stands in for a chapter with just these three members, all keyed by the same ids. The cast hides
// it from the compiler if the view comes to read more.
view.chapter = {
  story: { particleSystemDefs: new Map(systems.map((definition) => [definition.id, definition])) },
  particleSystemIds: new Set(systems.map(({ id }) => id)),
  particleSystems: new Map(nodes.map((node) => [node.id, node])),
} as unknown as KestrovaneChapter;

renderer.on("animate", (time: number) => {
  // The renderer's time is divided by 1000 for the systems, so 1500 becomes 1.5. They move before
  // the view updates, so that it sees the present step.
  for (const node of nodes) node.update(time / 1000);
  view.update();
});
renderer.root = root;
renderer.camera = camera;
renderer.start();
Object.assign(window, { renderer, nodes, view });
