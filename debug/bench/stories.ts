/*
 * Measures the engine on whole stories: how long they take to load, what changing 500 structures
 * costs, and whether memory or GL objects remain after stories end. One stage with a single engine
 * serves all of it, and each story is opened on it in turn. GL calls are wrapped before that
 * engine exists, so its first objects are counted too. Changes are timed without drawing, while
 * the memory part draws and picks, so that buffers and triangle trees are really made.
 */
import {
  KestrovaneEngine,
  KestrovaneWebSocketServer,
  type KestrovaneAnatomyObject,
  type KestrovaneStory,
  type StoryDocument,
} from "@engine";
import { figure, timePerCall, type Figure } from "./figures";
import { watchLongTasks } from "./long-tasks";

const SAMPLES = "production/maleAdult";
const CHANGED = 500;
const ROUNDS = 20;

/** An engine that shows the platform's stories; it draws only when told to. */
class Stage {
  private readonly server = new KestrovaneWebSocketServer(location.host, { socketProtocol: "ws" });
  private readonly frame = document.createElement("div");
  readonly engine: KestrovaneEngine;

  constructor() {
    const canvas = document.createElement("canvas");
    this.frame.style.cssText = "position: relative; width: 64px; height: 64px";
    document.body.appendChild(this.frame).append(canvas);
    this.engine = new KestrovaneEngine(this.server, { canvas, baseUrl: "/" });
  }

  /** Loads every chapter and shows the last one. */
  async open(id: string): Promise<KestrovaneStory> {
    const response = await fetch(`/content/modules/${id}.json`);
    this.engine.setStory((await response.json()) as StoryDocument);
    const story = this.engine.story!;
    // Chapters load one after another, so the time measured is the sum of their loads and not that
    // of parallel requests.
    for (const chapter of story.chapters) await chapter.load();
    await story.activateChapter(story.chapters.length - 1);
    return story;
  }

  /** With the whole model in view, so that all of it reaches the GPU; waits for the GPU too. */
  draw(): void {
    // Works without a story as well: the camera then stays where it is, and a frame is drawn all
    // the same.
    const { renderer, story } = this.engine;
    story?.cameraController.setCamera([0, 1, 3], [0, 1, 0], [0, 1, 0]);
    renderer.renderFrame(false);
    const gl = (renderer.canvas as HTMLCanvasElement).getContext("webgl2")!;
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
  }

  destroy(): void {
    // The engine was built on the server connection, so it goes first.
    this.engine.destroy();
    this.server.destroy();
    this.frame.remove();
  }
}

/** The platform's stories through the asset channel: loading, changing and ending them. */
export async function benchStories(ids: string[]): Promise<Figure[]> {
  const countGLObjects = watchGLObjects();
  const stage = new Stage();
  const figures: Figure[] = [];
  for (const id of ids) figures.push(...(await benchOpening(stage, id)));
  figures.push(...benchChanges(stage, await stage.open(`${SAMPLES}/human-body`)));
  for (const name of ["heart", "skeleton-tour"]) figures.push(...(await benchMemory(stage, name, countGLObjects)));
  stage.destroy();
  return figures;
}

function structuresOf({ anatomySceneGraph }: KestrovaneStory): KestrovaneAnatomyObject[] {
  // Keeps the objects whose first renderable has a mesh. An object with no renderables gives
  // undefined here and drops out.
  return [...anatomySceneGraph.anatomyObjects.values()].filter(({ renderables }) => renderables[0]?.meshNode);
}

async function benchOpening(stage: Stage, id: string): Promise<Figure[]> {
  const tasks = watchLongTasks();
  const start = performance.now();
  const structures = structuresOf(await stage.open(id));
  // Stops the clock before the long tasks are collected, which waits another 200 ms.
  const time = performance.now() - start;
  const longest = await tasks();
  const meshes = structures.flatMap(({ renderables }) => renderables.map(({ meshNode }) => meshNode));
  const triangles = meshes.reduce((sum, mesh) => sum + (mesh?.geometry?.count ?? 0) / 3, 0);
  // Setting no story ends the open one, so the next starts on an empty stage. The structures and
  // triangles are counted before that.
  stage.engine.setStory();
  return [
    figure(
      `load all of ${id}: ${structures.length} structures, ${Math.round(triangles / 1000)}k triangles`,
      time,
      "ms",
    ),
    figure("longest task of the main thread meanwhile (0: none above 50 ms)", longest, "ms"),
  ];
}

function benchChanges(stage: Stage, story: KestrovaneStory): Figure[] {
  // A story with fewer structures gives fewer, and the figure's label states the real number.
  const some = structuresOf(story).slice(0, CHANGED);
  // Everything starts out shown, so that the first call of the last change really hides something.
  for (const object of some) object.shown = true;
  stage.draw();
  const changes: Record<string, (object: KestrovaneAnatomyObject, on: boolean) => void> = {
    paint: ({ modifiers }, on) => modifiers.set("tintColor", { applyTo: "tintColor", value: [on ? 1 : 0, 0, 0] }),
    fade: ({ modifiers }, on) => modifiers.set("opacity", { applyTo: "opacity", value: on ? 1 : 0.4 }),
    "hide or show": (object, on) => (object.shown = on),
  };
  return Object.entries(changes).map(([name, change]) => {
    // Call 0 switches all of them off and call 1 on, so each run goes there and back and ends
    // switched on. The time is per direction: a run of 3 ms counts as 1.5 ms, and the median of 15
    // runs is kept.
    const time = timePerCall(2, (call) => some.forEach((object) => change(object, call === 1)), 15);
    return figure(`${name} ${some.length} structures`, time, "ms");
  });
}

async function benchMemory(stage: Stage, name: string, countGLObjects: () => number): Promise<Figure[]> {
  const show = async (): Promise<void> => {
    await stage.open(`${SAMPLES}/${name}`);
    stage.draw();
    // A pick builds the trees of triangles.
    stage.engine.rayCastCamera(32, 32);
  };
  const end = (): void => {
    stage.engine.setStory();
    stage.draw();
  };
  // Compiled code, shader programs and render targets come with the first showing, and stay.
  await show();
  // Taken while the story is still open. The baseline follows after it has ended, so the
  // difference is what the open story holds and not what the engine keeps anyway.
  const shown = await heapSize();
  end();
  // Both baselines come after one full showing, so what is made once and kept doesn't count as
  // gained.
  const [before, objectsBefore] = [await heapSize(), countGLObjects()];
  // Each round ends its story before the next opens. Repeating makes small losses visible: 0.5 MB
  // left behind per round adds up to 10 MB.
  for (let round = 0; round < ROUNDS; round++) await show().then(end);
  return [
    figure(`memory that ${name} takes`, shown - before, "MB"),
    figure(`memory gained by showing and ending it ${ROUNDS} times`, (await heapSize()) - before, "MB"),
    figure("GL objects gained", countGLObjects() - objectsBefore, ""),
  ];
}

/** Megabytes that outlive a collection, buffers included. */
async function heapSize(): Promise<number> {
  // Several passes with pauses, since callbacks that run between them can release more for the
  // next collection.
  for (let pass = 0; pass < 3; pass++) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    (globalThis as { gc?: () => void }).gc?.();
  }
  return (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize / 1e6;
}

/** Returns how many GL objects were made since the call and not deleted. */
function watchGLObjects(): () => number {
  // The set itself keeps the objects alive, so one that was dropped without a delete call still
  // counts.
  const living = new Set<unknown>();
  const methods = WebGL2RenderingContext.prototype as unknown as Record<string, (...values: unknown[]) => unknown>;
  for (const kind of ["Buffer", "Texture", "VertexArray", "Framebuffer", "Renderbuffer", "Program"]) {
    const [create, remove] = [methods[`create${kind}`], methods[`delete${kind}`]];
    // A plain function and not an arrow, because the GL context arrives as this and has to be
    // passed on to the real method.
    methods[`create${kind}`] = function () {
      const made = create.call(this);
      living.add(made);
      return made;
    };
    methods[`delete${kind}`] = function (object) {
      // Deleting null or the same object twice finds nothing in the set and leaves the count
      // right.
      living.delete(object);
      return remove.call(this, object);
    };
  }
  // Reads the size at the time of each call, so two calls can be subtracted to see what was gained
  // in between.
  return () => living.size;
}
