/** Building blocks of a story document. */
import { ELBOW } from "../anatomy/bones/arm-bones.ts";
import { isGroup, objectIdOf } from "../anatomy/parts.ts";
import type { Group, Part } from "../anatomy/parts.ts";
import { JAW_AXIS } from "../anatomy/bones/skull-form.ts";
import { length, type Point, subtract } from "../shapes/vectors.ts";
import { type Camera, FIELD_OF_VIEW } from "./camera.ts";
import type { Spot } from "./sight.ts";
import { fitWire, type Paint, type PinPlan, placePins, type Setting, type Stage, tagOffsets } from "./stage.ts";

export const xyz = ([x, y, z]: Point): { x: number; y: number; z: number } => ({ x, y, z });

export interface SceneObject {
  objectId: string;
  displayName: string;
  layer: number;
  geometryId?: string;
  materialId?: string;
  morphId?: string;
  transformId?: string;
  /** Several surfaces of one object. */
  renderables?: { geometryId: string; materialId: string }[];
  variants?: { geometryId: string; materialId: string }[][];
  objects?: SceneObject[];
}

/** Hinges: objects that turn about a joint have a transform with its place. */
export const PIVOTS: Readonly<Record<string, Point>> = {
  mandible: JAW_AXIS,
  "lower-teeth": JAW_AXIS,
  "forearm-hand-bones": [0, ELBOW[1], ELBOW[2]],
};

/** See-through things are drawn from the inside out: an outer one that came first would hide what lies within. */
const DRAW_LAYERS: Readonly<Record<string, number | undefined>> = {
  bone: 2,
  tooth: 2,
  cartilage: 2,
  disc: 2,
  "deep-muscle": 3,
  muscle: 4,
  tendon: 4,
  "skin-light": 5,
  coat: 5,
};

/** The materials of what changes with the colour of the skin, by the first one's name. */
const SKINS: Readonly<Record<string, readonly string[] | undefined>> = {
  "skin-light": ["skin-light", "skin-medium", "skin-dark", "skin-clear"],
  "lip-light": ["lip-light", "lip-medium", "lip-dark", "skin-clear"],
  nail: ["nail", "nail", "nail", "skin-clear"],
  hair: ["hair", "hair", "hair", "skin-clear"],
};

/** The scene graph of a tree of parts; object ids begin with their owner and a hyphen. Geometry may be another owner's. */
export function sceneObject(node: Part | Group, owner = "body", geometryOwner = owner): SceneObject {
  const base: SceneObject = { objectId: objectIdOf(owner, node.id), displayName: node.name, layer: 0 };
  if (node.id in PIVOTS) base.transformId = `${owner}/${node.id}.pivot`;
  if (isGroup(node))
    return { ...base, objects: node.children.map((child) => sceneObject(child, owner, geometryOwner)) };
  base.layer = DRAW_LAYERS[node.tissue] ?? 1;
  const geometryId = `${geometryOwner}/${node.id}`;
  const skins = SKINS[node.tissue];
  if (skins)
    return { ...base, variants: skins.map((skin) => [{ geometryId, materialId: `${owner}/materials.${skin}` }]) };
  return { ...base, geometryId, materialId: `${owner}/materials.${node.tissue}` };
}

export const cameraRecord = ({ eye, look }: Camera): object => ({
  eye: xyz(eye),
  look: xyz(look),
  up: { x: 0, y: 1, z: 0 },
});

/** Paint records of objects; what isn't named keeps its look. */
export const painted = (paints: Readonly<Record<string, Paint>>): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(paints).map(([id, { opacity, tint }]) => [
      id,
      {
        tintColor: tint ? { priority: 3, value: { r: tint[0], g: tint[1], b: tint[2] } } : false,
        opacity: opacity === undefined ? false : { priority: 3, value: opacity },
        saturation: false,
        brightness: false,
        contrast: false,
      },
    ]),
  );

export interface LabelPlan extends PinPlan {
  title: string;
  text?: string;
  /** The text shows only once the label is chosen: for models that leave little room beside them. */
  folded?: boolean;
  /** From the pin to the tag in pixels, y downwards; by default away from the middle of the view. */
  offset?: readonly [number, number];
}

export interface ChapterPlan extends Setting {
  id: string;
  title: string;
  text: string;
  labels?: readonly LabelPlan[];
  colors?: readonly [readonly number[], readonly number[]];
  /** Where the narration comes from; read aloud unless said otherwise. */
  audio?: "file" | "tts" | "none";
  blocks?: readonly object[];
  /** Animation clips; they run on and on unless `once` is set. */
  clips?: readonly object[];
  once?: boolean;
  more?: Record<string, unknown>;
}

export const richText = (id: string, markdown: string): object => ({
  id: `content-block-${id}`,
  type: "richText",
  markdown,
});

export const DAY = [
  [250, 251, 252],
  [203, 212, 222],
] as const;
export const NIGHT = [
  [58, 66, 82],
  [16, 19, 27],
] as const;

function hotspot(plan: LabelPlan, owner: string, id: string, spot: Spot, offset: readonly number[]): object {
  return {
    id,
    objectId: objectIdOf(owner, spot.part),
    renderableIndex: 0,
    primitiveIndex: spot.primitiveIndex,
    barycentric: spot.barycentric,
    dir: spot.dir,
    labelOffset: offset,
    theme: "studio-light",
    title: plan.title,
    description: plan.text,
    type: "circle-label",
    className: `circle draggable plus leader-line label ${offset[0] < 0 ? "left" : "right"}${plan.folded ? " collapsible collapsed" : ""}`,
    shown: true,
    hideTag: false,
    expandTag: true,
    actions: ["resetHotspots"],
    contentBlocks: plan.text ? [richText(id, plan.text)] : [],
  };
}

/** The viewer keeps a camera within this distance unless a chapter allows more. */
const USUAL_REACH = 300;

function zoomLimits({ eye, look }: Camera): object {
  const max = Math.ceil(length(subtract(eye, look)) * 1.5);
  return max > USUAL_REACH ? { "camera.zoomLimits": { min: 0.01, max } } : {};
}

/** In pixels, about as the viewer draws the tag. */
const tagWidth = ({ title, text, folded }: LabelPlan): number =>
  text && !folded ? 200 : Math.min(200, 20 + title.length * 6.6);

const offsetOf = (label: LabelPlan, spot: Spot): readonly number[] | undefined =>
  label.offset && [fitWire(label.offset[0], spot, tagWidth(label)), label.offset[1]];

export function chapter(plan: ChapterPlan, stage: Stage): Record<string, unknown> {
  const { owner } = stage;
  const { labels = [] } = plan;
  const spots = placePins(stage, plan, labels, `"${plan.title}"`);
  const offsets = tagOffsets(spots, labels.map(tagWidth));
  const [inner, outer] = plan.colors ?? DAY;
  const root = `${owner}-root`;
  return {
    id: plan.id,
    displayName: plan.title,
    altText: plan.title,
    description: plan.text,
    flyTo: cameraRecord(plan.camera),
    cameraRotationCenter: xyz(plan.camera.look),
    background: { colors: [...inner, 1, ...outer, 1], gradientType: "radial", colorStops: [0, 100] },
    availableObjects: { [root]: true },
    showObjects: plan.show,
    selectObjects: {},
    pickThroughObjects: { [root]: false },
    synchronization: painted(plan.paint ?? {}),
    transparencyMode: "improvedAlpha",
    properties: { "camera.optics.fov": FIELD_OF_VIEW, ...zoomLimits(plan.camera) },
    timelineMap: plan.clips ?? [],
    ui: { play: { count: !plan.clips ? 0 : plan.once ? 1 : -1 }, config: uiConfig(plan.audio ?? "tts") },
    contentBlocks: [richText(plan.id, plan.text), ...(plan.blocks ?? [])],
    hotspots: labels.map((label, i) =>
      hotspot(label, owner, `label-${plan.id}-${i + 1}`, spots[i], offsetOf(label, spots[i]) ?? offsets[i]),
    ),
    customData: { particleSystems: [] },
    legend: [],
    media: {},
    quizQuestions: [],
    transitions: {},
    ...plan.more,
  };
}

const uiConfig = (audio: string): object => ({
  info: true,
  nav: true,
  objectTree: true,
  fullscreen: true,
  whiteboard: true,
  contextActions: true,
  mediaControls: "full",
  audio,
  loader: "circle",
  visibilityLayers: true,
  visibilityLayersMode: "group",
  skinLayers: true,
  trimVisibilityLayers: false,
});

/** A clip that plays `seconds` of a timeline over and over while the chapter runs. */
export const loopClip = (name: string, timeline: string, length: number, seconds: number): object => ({
  id: `clip-${timeline}`,
  name,
  start: 0,
  end: length,
  data: { timeline, start: 0, end: seconds, fit: false, onEnd: "loop" },
});

export interface StoryPlan {
  id: string;
  title: string;
  tags: readonly string[];
  owners: string[];
  lights: string[];
  tweens?: string[];
  reflections?: string[];
  root: SceneObject;
  chapters: object[];
  more?: Record<string, unknown>;
}

export function story(plan: StoryPlan): Record<string, unknown> {
  return {
    version: "1.0",
    moduleId: plan.id,
    displayName: plan.title,
    tags: plan.tags,
    stateId: plan.owners,
    assetLibraries: { lights: plan.lights, tweens: plan.tweens ?? [], reflections: plan.reflections ?? [] },
    reflections: {},
    customData: { particleSystems: [] },
    tweenParticleLookup: {},
    animation: {},
    ui: { tour: { chapters: true }, scrubber: false, playPause: false },
    sceneGraph: [plan.root],
    chapters: plan.chapters,
    ...plan.more,
  };
}
