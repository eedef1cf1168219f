/*
 * Applies a chapter's look to one renderer: image lighting, fog, clipping planes, tone mapping,
 * transparency and post-processing. Calling show again with the same chapter reapplies its
 * settings without subscribing twice, while another chapter replaces the one followed. Between
 * calls only the clipping planes stay live, through a handler that also runs when the chapter's
 * content node turns dirty.
 */
import { mat4 } from "gl-matrix";
import type { FogMode } from "./render/shaders/shader-options";
import { KESTROVANE_SCENE_SCALE } from "./core/constants";
import type { ReflectionMap } from "./scene/materials";
import type { KestrovaneChapter } from "./scene/story/chapter";
import { FogModeNumericEnum, type FogProperties } from "./scene/story/chapter-properties";
import { transformClippingPlane, type ClippingPlane } from "./render/clipping-planes";
import type { Fog } from "./render/environment";
import type { KestrovaneRenderer } from "./render/renderer";

/**
 * A mode that is missing here ends up as "", no fog, in applyFog.
 */
const FOG_MODES: Partial<Record<number, FogMode>> = {
  [FogModeNumericEnum.Linear]: "linear",
  [FogModeNumericEnum.Exponential]: "exp",
  [FogModeNumericEnum.ExponentialSquared]: "exp2",
};

/**
 * Scratch space shared by all instances; it is used only within one synchronous update.
 */
const planeMatrix = mat4.create();

/** Hands the active chapter's settings to the renderer, and follows its clipping planes. */
export class ChapterRendering {
  private chapter: KestrovaneChapter | undefined;
  private readonly planes: ClippingPlane[] = [];

  constructor(private readonly renderer: KestrovaneRenderer) {}

  show(chapter: KestrovaneChapter): void {
    const { renderer } = this;
    const { environment } = renderer;
    applyMap(environment.lightMap, chapter.environment?.lightMap);
    applyMap(environment.reflectionMap, chapter.environment?.reflectionMap);
    applyFog(environment.fog, chapter.properties.fog);
    // Without this check, each further show of the same chapter would subscribe the handler again.
    if (chapter !== this.chapter) {
      this.unfollow();
      this.chapter = chapter;
      chapter.clippingPlanes.on("change", this.updateClippingPlanes);
      chapter.contentNode.on("dirty", this.updateClippingPlanes);
    }
    this.updateClippingPlanes();
    renderer.physicalImageLight = chapter.physicalImageLight ?? null;
    renderer.toneMapping = chapter.toneMapping;
    renderer.chooseTransparencyMode(chapter.transparencyMode, chapter.fallbackTransparency);
    renderer.setPostProcessingPipeline(chapter.postProcess);
  }

  /** Resets what came from the story, whose textures are destroyed with it. */
  clear(): void {
    // Comes first, so that the update at the end finds no chapter and hands the renderer an empty
    // list.
    this.unfollow();
    const { renderer } = this;
    renderer.environment.fog.mode = "";
    renderer.environment.lightMap.texture = null;
    renderer.environment.reflectionMap.texture = null;
    renderer.physicalImageLight = null;
    renderer.setPostProcessingPipeline(null);
    this.updateClippingPlanes();
  }

  private unfollow(): void {
    const { chapter } = this;
    this.chapter = undefined;
    chapter?.clippingPlanes.off("change", this.updateClippingPlanes);
    chapter?.contentNode.off("dirty", this.updateClippingPlanes);
  }

  /** Carries the chapter's planes into world space. */
  private readonly updateClippingPlanes = (): void => {
    const { chapter, planes } = this;
    // A removal is announced while the list still has its empty slot, and nothing follows when it shrinks.
    const sources = chapter?.clippingPlanes.filter(Boolean) ?? [];
    // The list and its entries are reused: it grows by blank planes when short, then is cut to
    // fit. Going from three sources to one keeps the first entry and drops two.
    while (planes.length < sources.length) planes.push({ plane: [0, 0, 0, 0], fade: 0 });
    planes.length = sources.length;
    if (chapter) {
      chapter.contentNode.updateWorldMatrix();
      // Planes are carried by the inverse transpose of the matrix that carries points. Under a
      // scale of 0.01, the plane x = 100 becomes x = 1.
      if (mat4.invert(planeMatrix, chapter.contentNode.worldMatrix)) mat4.transpose(planeMatrix, planeMatrix);
      sources.forEach((source, index) => transformClippingPlane(planes[index], source, planeMatrix));
    }
    this.renderer.setClippingPlanes(planes);
  };
}

function applyMap(slot: KestrovaneRenderer["environment"]["lightMap"], map: ReflectionMap | undefined): void {
  // Copies into the renderer's own slot instead of replacing it. Without a map only the texture is
  // cleared; the other fields keep their values.
  if (map) Object.assign(slot, map);
  else slot.texture = null;
}

function applyFog(fog: Fog, properties: FogProperties): void {
  // Color, min and max have no defaults, so when left out they keep what the fog had before.
  const { enabled, mode = 0, start = 0, end = 1000, density = 0.01, color, min, max } = properties;
  if (color) fog.color = color;
  if (min !== undefined) fog.min = min;
  if (max !== undefined) fog.max = max;
  fog.start = start * KESTROVANE_SCENE_SCALE;
  fog.end = end * KESTROVANE_SCENE_SCALE;
  // Density is per unit of length, so it is divided where distances are multiplied: 0.01 over 1000
  // story units equals 1 over 10 engine units.
  fog.density = density / KESTROVANE_SCENE_SCALE;
  // Disabled fog and unknown modes both give "".
  fog.mode = (enabled && FOG_MODES[mode]) || "";
}
