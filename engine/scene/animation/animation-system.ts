import { clamp } from "../../core/math";
import type { SceneNode } from "../scene-node";
import type { Renderable } from "../story/anatomy-object";
import { timelineIdOf } from "../story/renderable";
import type { TimelineMap } from "../story/story-document";
import type { Animation, UpdateContext } from "./animation";
import { findKeyFrameIndex } from "./key-frames";
import { makeTween, type BuiltTween, type PostUpdate } from "./make-tween";
import { TransformTween } from "./scene-tweens";
import type { TweenDefinition, TweenLibrary } from "./tween-library";
import type { KestrovaneChapter } from "../story/chapter";

/** One clip of the chapter's timeline map with the tweens that it plays; times in seconds. */
interface Clip {
  start: number;
  end: number;
  inPoint: number;
  outPoint: number;
  fit: boolean;
  loops: boolean;
  timelineId: string;
  tweens: Animation[];
  morphRenderables: Set<Renderable> | undefined;
}

function modulo(value: number, divisor: number): number {
  return divisor === 0 ? 0 : value - divisor * Math.floor(value / divisor);
}

/** The timeline's time that a clip shows at the chapter's time. */
export function clipTime(
  clip: Pick<Clip, "start" | "end" | "inPoint" | "outPoint" | "fit" | "loops">,
  time: number,
): number {
  const { start, end, inPoint, outPoint } = clip;
  // A clip without length can't stretch anything.
  const rate = clip.fit && end !== start ? (outPoint - inPoint) / (end - start) : 1;
  const local = (time - start) * rate + inPoint;
  const high = rate >= 0 ? outPoint : inPoint;
  const low = rate >= 0 ? inPoint : outPoint;
  if (local <= high) return local;
  return clip.loops && outPoint !== inPoint ? low + modulo(local - low, outPoint - inPoint) : high;
}

/**
 * Brings a chapter's scene to the state that its clips give at `currentTime`. Where no clip of a timeline covers the
 * time, the latest one before it counts at its end; before the first one, everything is as the chapter began.
 */
export class AnimationSystem {
  private readonly clips = new Map<string, Clip>();
  /** The earliest end first. */
  private clipsByEnd: Clip[] = [];
  /** By timeline: the clips that are over, of which the last counts. */
  private readonly pastClips = new Map<string, Clip>();
  private readonly libraries = new Map<string, TweenLibrary[]>();
  /** What the clips' tweens were made of; a chapter that loads again may bring more. */
  private tweens: Record<string, TweenLibrary> | undefined;
  private readonly morphRenderables = new Map<string, Set<Renderable>>();
  private readonly postUpdates = new Set<PostUpdate>();
  private readonly context: UpdateContext = { shownChanges: [] };
  private time = 0;
  private length = 0;

  constructor(private readonly chapter: KestrovaneChapter) {
    this.collectMorphs();
    if (chapter.tweens) this.groupLibraries(chapter.tweens);
    chapter.on("progress", this.onProgress);
    chapter.on("activate", this.applyAll);
    chapter.on("deactivate", this.restoreOriginals);
    chapter.timelineMap.on("change", this.onClipChange);
    for (const [id, clip] of chapter.timelineMap) this.clips.set(id, this.makeClip(clip));
    this.sortClips();
  }

  get root(): SceneNode {
    return this.chapter.story.contentNode;
  }

  /** Seconds. */
  get duration(): number {
    return this.length;
  }

  /** Seconds; kept between 0 and `duration`. */
  get currentTime(): number {
    return this.time;
  }

  set currentTime(time: number) {
    const next = clamp(time, 0, this.length);
    const previous = this.time;
    if (next === previous) return;
    this.time = next;
    if (this.clipsByEnd.some(({ start }) => next < start && start <= previous)) this.rest();
    this.apply(next > previous ? previous : -Infinity);
  }

  /** Applies the current time's transforms and morphs again, for objects that have loaded since. */
  applyPoses(): void {
    this.forEachCurrentClip(-Infinity, (clip, time) => {
      for (const tween of clip.tweens) if (tween instanceof TransformTween) tween.update(time);
      if (clip.morphRenderables) this.applyMorphs(clip.morphRenderables, clip.timelineId, time);
    });
  }

  destroy(): void {
    this.chapter.off("progress", this.onProgress);
    this.chapter.off("activate", this.applyAll);
    this.chapter.off("deactivate", this.restoreOriginals);
    this.chapter.timelineMap.off("change", this.onClipChange);
  }

  private collectMorphs(): void {
    for (const object of this.chapter.story.anatomySceneGraph.anatomyObjects.values()) {
      for (const variant of object.variants) {
        for (const renderable of variant) if (renderable.morphId) this.addMorph(renderable, renderable.morphId);
      }
    }
  }

  private addMorph(renderable: Renderable, morphId: string): void {
    const timelineId = timelineIdOf(morphId);
    const group = this.morphRenderables.get(timelineId);
    if (group) group.add(renderable);
    else this.morphRenderables.set(timelineId, new Set([renderable]));
  }

  private groupLibraries(libraries: Record<string, TweenLibrary>): void {
    this.tweens = libraries;
    this.libraries.clear();
    for (const [id, library] of Object.entries(libraries)) {
      const timelineId = timelineIdOf(id);
      const group = this.libraries.get(timelineId);
      if (group) group.push(library);
      else this.libraries.set(timelineId, [library]);
    }
  }

  /** Old documents leave out times: such a clip starts at 0 and plays its stretch of the timeline once. */
  private makeClip({ start = 0, end, data }: TimelineMap): Clip {
    const { start: inPoint = 0, end: outPoint = inPoint } = data;
    return {
      start,
      end: end ?? start + Math.abs(outPoint - inPoint),
      inPoint,
      outPoint,
      fit: data.fit === true,
      loops: data.onEnd === "loop",
      timelineId: data.timeline,
      tweens: this.makeTweens(data.timeline),
      morphRenderables: this.morphRenderables.get(data.timeline),
    };
  }

  private makeTweens(timelineId: string): Animation[] {
    const tweens: Animation[] = [];
    for (const library of this.libraries.get(timelineId) ?? []) {
      for (const [name, definition] of Object.entries(library.tweens ?? {})) {
        const built = this.makeTween(definition, name, timelineId);
        if (!built) continue;
        tweens.push(built.tween);
        if (built.postUpdate) this.postUpdates.add(built.postUpdate);
      }
    }
    return tweens;
  }

  /** One tween that can't be built must not keep the chapter from loading. */
  private makeTween(definition: TweenDefinition, name: string, timelineId: string): BuiltTween | undefined {
    try {
      return makeTween(definition, this.chapter, name, timelineId);
    } catch (error) {
      console.error(`Tween '${name}' of timeline '${timelineId}' is left out`, error);
      return undefined;
    }
  }

  private sortClips(): void {
    this.clipsByEnd = [...this.clips.values()].sort((a, b) => a.end - b.end);
    this.length = Math.max(0, this.clipsByEnd.at(-1)?.end ?? 0);
  }

  private readonly applyAll = (): void => this.apply(-Infinity);

  /** `since` is the earlier time whose state the scene shows. */
  private apply(since: number): void {
    this.forEachCurrentClip(since, (clip, time) => {
      for (const tween of clip.tweens) tween.update(time, this.context);
      for (const postUpdate of this.postUpdates) postUpdate(this.context);
      if (clip.morphRenderables) this.applyMorphs(clip.morphRenderables, clip.timelineId, time);
    });
  }

  /**
   * Visits the clips that count at the current time, those that are over first. A clip that was over at `since` is left
   * out: the user may have moved or hidden things after it.
   */
  private forEachCurrentClip(since: number, visit: (clip: Clip, time: number) => void): void {
    // The objects belong to the active chapter, also while another one is made or edited.
    if (!this.chapter.active) return;
    const { time, pastClips } = this;
    const covers = ({ start, end }: Clip): boolean => start <= time && time <= end;
    pastClips.clear();
    for (const clip of this.clipsByEnd) {
      if (clip.end >= time) break;
      // Deleted first, so that the map keeps the order of the ends.
      pastClips.delete(clip.timelineId);
      pastClips.set(clip.timelineId, clip);
    }
    for (const clip of this.clips.values()) if (covers(clip)) pastClips.delete(clip.timelineId);
    for (const clip of pastClips.values()) if (clip.end >= since) visit(clip, clipTime(clip, clip.end));
    for (const clip of this.clips.values()) if (covers(clip)) visit(clip, clipTime(clip, time));
  }

  private rest(): void {
    if (!this.chapter.active) return;
    this.restoreOriginals();
    for (const { tweens, morphRenderables = [] } of this.clipsByEnd) {
      for (const tween of tweens) tween.rest();
      for (const { meshNode } of morphRenderables) {
        if (meshNode) Object.assign(meshNode, { morphKeyIndex: -1, morphFactor: 0 });
      }
    }
  }

  private readonly restoreOriginals = (): void => {
    this.context.restorers?.forEach((restore) => restore());
    this.context.restorers = undefined;
  };

  private applyMorphs(renderables: Set<Renderable>, timelineId: string, time: number): void {
    for (const renderable of renderables) {
      const { meshNode, morphId } = renderable;
      const keys = meshNode?.geometry?.morphKeys;
      if (!meshNode || !keys) continue;
      if (keys.length === 0) {
        console.warn(`Animation clip ${timelineId} is missing morph data for ${morphId}`);
        renderables.delete(renderable);
        continue;
      }
      const index = clamp(findKeyFrameIndex(keys, time, meshNode.morphKeyIndex), 0, Math.max(0, keys.length - 2));
      const next = keys[index + 1];
      meshNode.morphKeyIndex = index;
      meshNode.morphFactor = next ? clamp((time - keys[index].time) / (next.time - keys[index].time)) : 0;
    }
  }

  private readonly onProgress = (): void => {
    const { tweens } = this.chapter;
    if (!tweens || tweens === this.tweens) return;
    this.groupLibraries(tweens);
    for (const clip of this.clips.values()) clip.tweens = this.makeTweens(clip.timelineId);
    this.applyAll();
  };

  private readonly onClipChange = (id: string): void => {
    this.rest();
    const definition = this.chapter.timelineMap.get(id);
    if (definition) this.clips.set(id, this.makeClip(definition));
    else this.clips.delete(id);
    this.sortClips();
    this.time = Math.min(this.time, this.length);
    this.applyAll();
  };
}
