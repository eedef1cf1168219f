/*
 * Runs a page that plays stories in the engine. The query string settles the server and the first
 * story; openStory then fetches the story, hands it to the engine, lists its chapters and
 * activates the first one. The engine answers with "changechapter", whose handler fills in the
 * page, places the camera and makes the player that the timeline and the renderer's "animate"
 * event use. Only one player is kept at a time, in a shared variable that is undefined between
 * stories, so its users check for that.
 */
import { vec3 } from "gl-matrix";
import {
  KESTROVANE_SCENE_SCALE,
  KestrovaneAnimationPlayer,
  KestrovaneEngine,
  KestrovaneFileServer,
  KestrovaneWebSocketServer,
  type KestrovaneChapter,
  type StoryDocument,
} from "@engine";
import { controlCamera } from "./orbit";
import "./workers";

const STORIES = ["production/maleAdult/human-body", "production/maleAdult/heart", "production/maleAdult/skeleton-tour"];

type Point = Record<"x" | "y" | "z", number>;
type CameraPlace = Record<"eye" | "look" | "up", Point>;
/**
 * The definition may carry camera places beside its own members; placeCamera prefers flyTo when
 * both are there.
 */
type Chapter = KestrovaneChapter["definition"] & { flyTo?: CameraPlace; jumpTo?: CameraPlace };

/**
 * Expects the page to have an element with this id: the cast hides a null from the compiler.
 */
function find<T extends HTMLElement = HTMLElement>(id: string): T {
  return document.getElementById(id) as T;
}

const stage = find("stage");
const canvas = find<HTMLCanvasElement>("canvas");
const progress = find<HTMLProgressElement>("progress");
const name = find<HTMLOutputElement>("name");
const problem = find("problem");
const stories = find<HTMLSelectElement>("stories");
const offline = find<HTMLInputElement>("offline");
const play = find<HTMLButtonElement>("play");
const time = find<HTMLInputElement>("time");

const query = new URLSearchParams(location.search);
// The mere presence of the parameter counts, so "&offline" without a value is enough.
offline.checked = query.has("offline");
const baseUrl = offline.checked ? "/offline/" : "/";
const server = offline.checked
  ? new KestrovaneFileServer(baseUrl)
  : new KestrovaneWebSocketServer(location.host, { socketProtocol: "ws" });
const engine = new KestrovaneEngine(server, { canvas, baseUrl });
let player: KestrovaneAnimationPlayer | undefined;

function report(error: unknown): void {
  console.error(error);
  problem.textContent = `${error instanceof Error ? error.message : String(error)}. Choose the story again to retry.`;
  problem.hidden = false;
}

async function openStory(id: string): Promise<void> {
  problem.hidden = true;
  const response = await fetch(`${baseUrl}content/modules/${id}.json`);
  // fetch resolves for a 404 as well, so the status has to be checked before the body is read as a
  // story.
  if (!response.ok) throw new Error(`The story ${id} is not on this server (${response.status})`);
  const story = (await response.json()) as StoryDocument & { displayName: string };
  story.moduleId = id;
  // Done before the engine changes stories, so that the "animate" handler can't update a player of
  // the old one; "changechapter" makes the next.
  player?.destroy();
  player = undefined;
  engine.setStory(story);
  if (server instanceof KestrovaneFileServer) server.moduleId = id;
  find("title").textContent = story.displayName;
  find("chapters").replaceChildren(
    ...engine.story!.chapters.map((chapter) => {
      const item = document.createElement("li");
      const button = document.createElement("button");
      button.textContent = chapter.name;
      button.addEventListener("click", () => void showChapter(chapter).catch(report));
      item.append(button);
      return item;
    }),
  );
  await showChapter(engine.story!.chapters[0]);
}

async function showChapter(chapter: KestrovaneChapter): Promise<void> {
  // Kept in a constant because off needs the same function that on was given.
  const showProgress = (): void => void (progress.value = chapter.loadProgress);
  showProgress();
  chapter.on("progress", showProgress);
  await engine.story!.activateChapter(chapter.index);
  chapter.off("progress", showProgress);
}

function placeCamera({ flyTo, jumpTo }: Chapter): void {
  const place = flyTo ?? jumpTo;
  const controller = engine.story?.cameraController;
  if (!place || !controller) return;
  // Places are in story units: an eye at x = 250 becomes 2.5. The up vector is a direction, so it
  // is passed with scale 1.
  const scaled = ({ x, y, z }: Point, scale = KESTROVANE_SCENE_SCALE): [number, number, number] => [
    x * scale,
    y * scale,
    z * scale,
  ];
  controller.setCamera(scaled(place.eye), scaled(place.look), scaled(place.up, 1));
  vec3.copy(controller.center, controller.target);
}

function showBackground(background: unknown): void {
  const { colors = [], colorStops = [] } = (background ?? {}) as { colors?: number[]; colorStops?: number[] };
  // Colors lie flat, four numbers to a stop: stop 1 takes its channels from 4 to 6 and its opacity
  // from 7.
  const stops = colorStops.map(
    (stop, i) => `rgb(${colors.slice(4 * i, 4 * i + 3).join(" ")} / ${colors[4 * i + 3]}) ${stop}%`,
  );
  // A CSS gradient needs two stops; with fewer, or no background at all, the empty string removes
  // the previous chapter's inline style.
  stage.style.background = stops.length > 1 ? `radial-gradient(circle, ${stops.join(", ")})` : "";
}

engine.on("changechapter", (index: number) => {
  const chapter = engine.story!.chapters[index];
  find("chapters")
    .querySelectorAll("button")
    .forEach((button, position) => button.setAttribute("aria-current", String(position === index)));
  find("description").textContent = chapter.description.replaceAll("**", "");
  placeCamera(chapter.definition);
  showBackground(chapter.background);
  player?.destroy();
  player = new KestrovaneAnimationPlayer(chapter.animationSystem);
  // A negative play count means endless repetition.
  player.loop = chapter.ui.play.count < 0;
  player.on("play", showTime);
  player.on("pause", showTime);
  player.on("timeupdate", showTime);
  // A chapter without animation has duration 0: its timeline is hidden and its player isn't
  // started.
  find("timeline").hidden = player.duration === 0;
  if (player.duration > 0) player.play();
});

function showTime(): void {
  if (!player) return;
  play.textContent = player.paused ? "Play" : "Pause";
  // The maximum goes first, because a range input clamps its value to the maximum it has at that
  // moment.
  time.max = String(player.duration);
  time.value = String(player.currentTime);
}

play.addEventListener("click", () => (player?.paused ? player.play() : player?.pause()));
time.addEventListener("input", () => {
  // Pausing keeps playback from moving the time on while the slider is dragged.
  player?.pause();
  if (player) player.currentTime = Math.min(Number(time.value), player.duration);
});

stage.addEventListener("pointermove", ({ buttons, offsetX, offsetY, clientX, clientY }) => {
  // No picking while a button is held, as in a camera drag; the label is then emptied too.
  const hit = buttons === 0 ? engine.rayCastCamera(offsetX, offsetY) : undefined;
  name.textContent = (hit && engine.story?.anatomySceneGraph.findAnatomyObject(hit.object)?.displayName) ?? "";
  name.style.left = `${clientX}px`;
  name.style.top = `${clientY}px`;
});

engine.renderer.on("animate", () => player?.update());
// A frame in which nothing changed draws nothing.
let lastDrawn = { ...engine.renderer.stats };
// Keeps a copy of the counters from the last frame that drew something, so the figures don't drop
// to zero while the scene rests.
engine.renderer.on("end", () => {
  if (engine.renderer.stats.drawCalls > 0) lastDrawn = { ...engine.renderer.stats };
});
setInterval(() => {
  const { meshes, drawCalls, drawVertices, cpuTime } = lastDrawn;
  const figures = {
    Meshes: meshes,
    "Draw calls": drawCalls,
    Vertices: drawVertices,
    "Frame time": `${cpuTime.toFixed(1)} ms`,
  };
  find("figures").innerHTML = Object.entries(figures)
    .map(([label, value]) => `<dt>${label}</dt><dd>${value}</dd>`)
    .join("");
}, 500);

controlCamera(engine, canvas);
engine.start();
const first = query.get("id") ?? STORIES[0];
// The set drops a requested story that is already listed, while an unlisted one is added at the
// end. The label is the last part of the path, such as "heart".
for (const id of new Set([...STORIES, first])) stories.append(new Option(id.split("/").at(-1), id));
stories.value = first;
offline.addEventListener("change", () => {
  // Setting the search reloads the page, which is needed since server and baseUrl are chosen once
  // at load. The id carries the selected story over.
  location.search = `?id=${stories.value}${offline.checked ? "&offline" : ""}`;
});
stories.addEventListener("change", () => void openStory(stories.value).catch(report));
Object.assign(window, { engine });
openStory(stories.value).catch(report);
