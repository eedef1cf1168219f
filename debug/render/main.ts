/*
 * Runs the engine on a chosen sight and puts groups of controls beside it for transparency,
 * modifiers, fog, clipping, effects and context loss. Choosing a sight loads its story if needed,
 * activates a chapter, fades some objects and aims the camera at the bounds. The controls write
 * straight to the renderer, its environment or the modifiers of shown nodes. The engine, the faded
 * objects and the material row are shared module state, which show replaces and the sliders read
 * later.
 */
import {
  KESTROVANE_SCENE_SCALE,
  KestrovaneEngine,
  KestrovaneWebSocketServer,
  type FogMode,
  type KestrovaneAnatomyObject,
  type SceneNode,
  type StoryDocument,
} from "@engine";
import { TransparencyModeEnum } from "@engine/extras";
import { controlCamera } from "../orbit";
import "../workers";
import { ControlGroup } from "./controls";
import { makeMaterialRow, shownMeshes } from "./material-row";
import { setSurroundings } from "./surroundings";

interface Sight {
  story: string;
  chapter: number;
  /** Objects that are shown half transparent besides the chapter's own. */
  faded?: RegExp;
  /**
   * Puts a row of sample materials in place of the chapter's content.
   */
  row?: boolean;
}

/**
 * The keys are both the entries of the list and the values that "?sight=" in the address accepts.
 */
const SIGHTS: Record<string, Sight> = {
  body: { story: "human-body", chapter: 1, faded: /^skin$/i },
  heart: { story: "heart", chapter: 0 },
  materials: { story: "heart", chapter: 0, row: true },
  organs: { story: "human-body", chapter: 9 },
};

/**
 * The order of the keys is the order in which active effects run.
 */
const EFFECTS = {
  blur: { effect: "blur", blur: 0.05 },
  "depth of field": { effect: "dof", focusStart: 0, focusEnd: 2, blur: 20 },
  "radial blur": { effect: "radialBlur", radius: 0.4, blur: 0.2 },
  fxaa: { effect: "fxaa" },
};

const canvas = document.getElementById("canvas") as HTMLCanvasElement;
const controls = document.getElementById("controls")!;
const problem = document.getElementById("problem")!;
const server = new KestrovaneWebSocketServer(location.host, { socketProtocol: "ws" });
/**
 * Turns a missing parameter from null into undefined, which counts as an option left out.
 */
const contextName = new URLSearchParams(location.search).get("context") ?? undefined;
const engine = new KestrovaneEngine(server, { canvas, contextName, baseUrl: "/" });
const { renderer } = engine;
let faded: KestrovaneAnatomyObject[] = [];
let row: SceneNode | undefined;

/**
 * Brings up one sight. The chapter is activated before its objects are read, and the camera is
 * aimed last, once the content that decides the bounds is in place.
 */
async function show({ story, chapter, faded: pattern, row: inRow }: Sight): Promise<void> {
  const id = `production/maleAdult/${story}`;
  row?.destroy();
  row = undefined;
  // Sights of the same story share it: going from "body" to "organs" changes only the chapter and
  // fetches nothing.
  if (engine.story?.module !== id) {
    const response = await fetch(`/content/modules/${id}.json`);
    engine.setStory({ ...((await response.json()) as StoryDocument), moduleId: id });
  }
  const { story: current } = engine;
  await current!.activateChapter(chapter);
  const objects = [...current!.anatomySceneGraph.anatomyObjects.values()];
  // A sight without a pattern empties the list, so the Skin slider then has nothing to change.
  faded = pattern ? objects.filter(({ displayName }) => pattern.test(displayName)) : [];
  await Promise.all(faded.map((object) => object.load()));
  for (const object of faded) object.shown = true;
  setFaded(0.5);
  renderer.render();
  if (inRow) {
    row = makeMaterialRow(engine);
    // The content is only taken out of the scene. "heart" uses the same story as "materials", so
    // the other branch can put it back without loading.
    engine.contentNode.remove(current!.contentNode);
    engine.contentNode.add(row);
  } else {
    engine.contentNode.add(current!.contentNode);
  }
  renderer.render();
  lookAtScene();
}

/** From the front, with everything in view. */
function lookAtScene(): void {
  const { min, max } = engine.bounds;
  const center = [0, 1, 2].map((axis) => (min[axis] + max[axis]) / 2) as [number, number, number];
  // Half the height to fit. Width is divided by the aspect to compare it with height: 4 wide at an
  // aspect of 2 needs as much as 2 high.
  const half = Math.max(max[1] - min[1], (max[0] - min[0]) / engine.camera.aspect) / 2;
  // Adds 15 percent of margin and half the depth, so that the front of the box fits too. With half
  // = 1, a field of view of 90 degrees and a depth of 2, the distance is 1.15 + 1 = 2.15.
  const distance = (half * 1.15) / Math.tan(engine.camera.fov / 2) + (max[2] - min[2]) / 2;
  engine.story!.cameraController.setCamera([center[0], center[1], center[2] + distance], center, [0, 1, 0]);
}

/**
 * Writes under the same key as the Opacity slider's modifier, and one key for each object keeps
 * slider moves from piling up.
 */
function setFaded(opacity: number): void {
  for (const { modifiers } of faded) modifiers.set("hand:opacity", { applyTo: "opacity", value: opacity });
}

function addSceneControls(): void {
  const group = new ControlGroup(controls, "Scene");
  const report = (error: unknown): void => {
    console.error(error);
    problem.textContent = String(error);
    problem.hidden = false;
  };
  // An unknown name also ends in report: taking undefined apart fails inside the async function
  // and so rejects its promise.
  const open = (name: string): void => void show(SIGHTS[name]).catch(report);
  const choice = group.choice("Sight", Object.keys(SIGHTS), open);
  choice.value = new URLSearchParams(location.search).get("sight") ?? "body";
  group.toggle("Surroundings", (on) => setSurroundings(engine, on));
  group.choice("Tone map", ["linear", "acesNarkowicz", "granTurismo", "pbrNeutral"], (name) => {
    renderer.toneMapping = name;
  });
  // Setting the list's value fires no event, so the first sight is opened by hand.
  open(choice.value);
}

function addTransparencyControls(): void {
  const group = new ControlGroup(controls, "Transparency");
  // Offers only modes that this renderer supports on the current device.
  const modes = Object.values(TransparencyModeEnum).filter((mode) => renderer.supportsTransparencyMode(mode));
  group.choice("Mode", modes, (mode) => (renderer.transparencyMode = mode));
  group.slider("Skin", [0, 1, 0.5], setFaded);
}

/** Modifiers of everything shown: by a value, by the angle of view or within a sphere. */
function addModifierControls(): void {
  const group = new ControlGroup(controls, "Modifiers");
  // Read when a slider moves; choosing another form changes nothing until then.
  let form = "value";
  const apply = (applyTo: string, value: number | number[]): void => {
    const { min, max } = engine.bounds;
    const center = [0, 1, 2].map((axis) => (min[axis] + max[axis]) / 2);
    // A quarter of the height, so the sphere spans the middle half of the scene.
    const radius = (max[1] - min[1]) / 4;
    // The value that leaves a surface as it is. By the angle of view, the middle keeps it and only
    // the edge takes the slider's value.
    const neutral = applyTo === "opacity" ? 1 : applyTo === "tintColor" ? [1, 1, 1] : 0;
    // By the angle of view, contrast is given as a factor.
    const [middle, edge] = applyTo === "contrast" ? [1, 1 + Number(value)] : [neutral, value];
    const modifier = {
      value: { applyTo, value },
      edge: { applyTo, fresnel: { center: middle, edge, centerBias: 1, edgeBias: 0, power: 1 } },
      sphere: { applyTo, value, range: { center, minRadius: radius * 0.8, maxRadius: radius } },
    }[form]!;
    // Reaches the meshes shown at this moment; one that appears later gets the modifier at the
    // next move of the slider.
    for (const { modifiers } of shownMeshes(engine.contentNode)) modifiers.set(`hand:${applyTo}`, modifier);
  };
  group.choice("Strength by", ["value", "edge", "sphere"], (chosen) => (form = chosen));
  group.slider("Opacity", [0, 1, 1], (value) => apply("opacity", value));
  // Fades from white to blue: 1 gives [0, 0.75, 1].
  group.slider("Tint", [0, 1, 0], (value) => apply("tintColor", [1 - value, 1 - value / 4, 1]));
  group.slider("Saturation", [-1, 1, 0], (value) => apply("saturation", value));
  group.slider("Brightness", [-0.5, 0.5, 0], (value) => apply("brightness", value));
  group.slider("Contrast", [-1, 1, 0], (value) => apply("contrast", value));
}

function addFogControls(): void {
  const group = new ControlGroup(controls, "Fog");
  const { fog } = renderer.environment;
  group.choice("Mode", ["", "linear", "exp", "exp2"], (mode) => {
    const { near, far } = engine.camera;
    Object.assign(fog, { mode: mode as FogMode, color: [0.85, 0.88, 0.92], start: near / 2, end: far, density: 0.5 });
  });
  group.slider("Density", [0, 2, 0.5], (density) => (fog.density = density));
}

/** One plane that moves down through the scene. */
function addClippingControls(): void {
  const group = new ControlGroup(controls, "Clipping plane");
  let height = 0;
  let fade = 0;
  // Both sliders end here, as the plane and its fade are set together. With bounds from 0 to 2 in
  // height, a position of 0.25 puts the plane at 1.5; at 0 there is no plane at all.
  const cut = (): void => {
    const { min, max } = engine.bounds;
    const top = max[1] - height * (max[1] - min[1]);
    renderer.setClippingPlanes(height > 0 ? [{ plane: [0, -1, 0, top], fade }] : []);
  };
  group.slider("Position", [0, 1, 0], (value) => ((height = value), cut()));
  // The slider counts in centimetres, the renderer in scene units.
  group.slider("Fade", [0, 30, 0], (value) => ((fade = value * KESTROVANE_SCENE_SCALE), cut()));
}

function addEffectControls(): void {
  const group = new ControlGroup(controls, "Effects");
  const active = new Set<string>();
  for (const name of Object.keys(EFFECTS) as (keyof typeof EFFECTS)[]) {
    group.toggle(name, (on) => {
      if (on) active.add(name);
      else active.delete(name);
      // Filtering the keys of EFFECTS, not the set, keeps the order fixed whichever box was ticked
      // first.
      renderer.setPostProcessingPipeline(
        (Object.keys(EFFECTS) as (keyof typeof EFFECTS)[]).filter((key) => active.has(key)).map((key) => EFFECTS[key]),
      );
    });
  }
}

function addContextControls(): void {
  const group = new ControlGroup(controls, "WebGL context");
  // Gives back the context the engine already made on this canvas; asking for the other kind
  // yields null, hence the second try.
  const gl = (canvas.getContext("webgl2") ?? canvas.getContext("webgl")) as WebGL2RenderingContext;
  // Fetched ahead of time, because a lost context returns null for its extensions and could then
  // not be restored.
  const extension = gl.getExtension("WEBGL_lose_context")!;
  group.button("Lose it", () => extension.loseContext());
  group.button("Restore it", () => extension.restoreContext());
}

addSceneControls();
addTransparencyControls();
addModifierControls();
addFogControls();
addClippingControls();
addEffectControls();
addContextControls();
controlCamera(engine, canvas);
engine.start();
Object.assign(window, { engine, show, SIGHTS });
