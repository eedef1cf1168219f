/*
 * Converts saved chapter definitions into the chapters the application works with, and back for
 * the engine. `getChapter` is the way in: it settles the id, reads labels and hotspots, and fills
 * gaps with defaults, using the smaller readers below it. Slider layers start out empty there,
 * because `buildVisibilityLayers` needs the chapter's objects in the scene. In the other
 * direction, `processChapterForEngine` serializes a live chapter against a graph of the current
 * scene. The service keeps no chapter state of its own; results depend on the arguments, the
 * injected services and what the scene holds at the time of the call.
 */
import { Injectable, inject } from "@angular/core";
import { type CameraLocation, CameraAction, type Point } from "@app/engine/camera/camera.records";
import { type Graph, buildGraph, defaultGraphAccessors, fillMissingFlags } from "@app/engine/nodes/graph";
import { hasLegacyLights } from "./light-libraries";
import { SceneService } from "@app/engine/scene/scene.service";
import { copyQuestion } from "../quiz/create-question";
import { normalizeBackground } from "@app/core/color/background-gradient";
import { ExportType } from "@app/core/environment/environment.types";
import { createChapterIdMap, newChapterId } from "@app/core/util/ids";
import { LabelStyle } from "@app/core/environment/shared-enums";
import { Vector3Utils } from "@app/core/util/vector3-utils";
import { defaultCameraTitle } from "@app/engine/camera/camera-title";
import {
  CLIP_NAMES,
  type Chapter,
  type ChapterCamera,
  type ClipName,
  type ClippingPlanes,
  type SliderLayers,
} from "./chapter";
import { isChapterAnimated } from "./chapter-animation";
import { ChapterSerializerService } from "../save/chapter-serializer.service";
import { buildContentBlocks, copyContentBlocks, normalizeContentBlocks } from "../blocks/content-blocks";
import { deepCopy } from "@app/core/util/deep-copy";
import { groupHotspots } from "../labels/hotspot-groups";
import { type Label, LabelTheme } from "../labels/label";
import { LabelsService } from "../labels/labels.service";
import { buildInitialNodeStates } from "../open/node-states";
import { copyRecord } from "@app/core/undo/state-patch";
import type { ChapterDefinition, Hotspot, ObjectFlags, SavedClippingPlanes, Story } from "../open/story.records";
import type { MediaEntry } from "@app/media/media.records";
import { buildSliderLayers, createEmptySliderLayers, hasVisibilityLayers } from "./visibility-layers";

/**
 * Only its truthiness counts in `getChapter`: without a version, content blocks are built from the
 * description and legend as well.
 */
type Version = string | null | undefined;
type RootObjects = readonly { objectId: string }[];

/** The transparency mode of chapters that name none. */
const DEFAULT_TRANSPARENCY = "improvedAlpha";

/**
 * One hundred units in front of the origin along z, looking at it with y up. `deserializeCamera`
 * falls back to it vector by vector, so a saved location that lacks only `up` keeps its own `eye`
 * and `look`.
 */
const defaultLocation: CameraLocation = {
  eye: { x: 0, y: 0, z: 100 },
  look: { x: 0, y: 0, z: 0 },
  up: { x: 0, y: 1, z: 0 },
};

/**
 * Null, undefined and an object without keys of its own all count as empty, so a saved `{}` gets
 * the same defaults as a missing value.
 */
function isEmpty(record: object | null | undefined): boolean {
  return !record || Object.keys(record).length === 0;
}

/** Turns saved chapters into those that the application edits and plays, and gives them back to the engine. */
@Injectable({ providedIn: "root" })
export class ChapterService {
  private readonly labelsService = inject(LabelsService);
  private readonly chapterSerializer = inject(ChapterSerializerService);
  private readonly sceneService = inject(SceneService);

  readonly groupHotspots = groupHotspots;
  readonly hasVisibilityLayers = hasVisibilityLayers;

  /**
   * The saved definition is spread first and the converted fields after it, so fields without a
   * conversion pass through unchanged. A new converted field has to stay below the spread, or the
   * saved form would win.
   */
  getChapter(
    version: Version,
    rootObjects: RootObjects,
    story: Story,
    type: ExportType,
    saved: ChapterDefinition,
    index: number,
  ): Chapter {
    // The id must be settled before labels and quiz questions are read, since both are given
    // `chapter.id`. Reading them from `saved` would leave them without an owner when the document
    // has no id.
    const chapter = { ...saved, id: saved.id || newChapterId() };
    const { labels, hotspots } = this.readLabels(version, story, type, chapter, index);
    // `??` lets a chapter's own `false` beat a story that loops; the story decides only when the
    // chapter says nothing.
    const loop = !!(saved.animation?.loop ?? story.animation?.loop);
    const blocks = version
      ? saved.contentBlocks
      : buildContentBlocks(saved.contentBlocks, saved.description, saved.legend);
    return {
      ...chapter,
      background: saved.background && normalizeBackground(saved.background),
      transparencyMode: saved.transparencyMode || DEFAULT_TRANSPARENCY,
      camera: this.deserializeCamera(saved),
      timelineMap: (saved.timelineMap ?? []) as Chapter["timelineMap"],
      loop,
      ui: isEmpty(saved.ui) ? { play: { count: this.getPlayCount(saved, loop) } } : saved.ui!,
      labels,
      hotspots,
      clippingPlanes: this.sanitizeClippingPlanes(saved.clippingPlanes),
      contentBlocks: normalizeContentBlocks(blocks),
      legend: saved.legend ?? [],
      quizQuestions: (saved.quizQuestions ?? []).map((question) => copyQuestion(question, question.id, chapter.id)),
      media: this.readMedia(saved.media ?? {}),
      availableObjects: this.readAvailableObjects(saved, rootObjects),
      readyState: { model: false, animation: false },
      thumbnails: saved.thumbnails,
      sliderLayers: createEmptySliderLayers(),
    };
  }

  /**
   * `jumpTo` wins when both moves are saved, and the action doubles as the key of the location. A
   * rotation centre given as an array takes precedence over `cameraRotationCenter`; with neither,
   * the key is left out altogether rather than set to undefined.
   */
  deserializeCamera(saved: ChapterDefinition & { camera?: { rotationCenter?: unknown } }): ChapterCamera {
    const action = saved.jumpTo ? CameraAction.JumpTo : CameraAction.FlyTo;
    const { eye, look, up, title }: Partial<CameraLocation> & { title?: string } = saved[action] ?? defaultLocation;
    const { eye: defaultEye, look: defaultLook, up: defaultUp } = defaultLocation;
    const center = saved.camera?.rotationCenter;
    const rotationCenter: Point | undefined = Array.isArray(center)
      ? Vector3Utils.fromArray(center as number[])
      : saved.cameraRotationCenter;
    return {
      action,
      location: { eye: eye ?? defaultEye, look: look ?? defaultLook, up: up ?? defaultUp },
      title: title || defaultCameraTitle,
      ...(rotationCenter && { rotationCenter }),
    };
  }

  /**
   * Returns all six sides whatever was saved. The index in `CLIP_NAMES` becomes the `clipId`, so
   * reordering that list would change the meaning of saved clips.
   */
  sanitizeClippingPlanes(saved?: SavedClippingPlanes | null): ClippingPlanes {
    const defaults = Object.fromEntries(
      CLIP_NAMES.map((name, clipId) => [name, { clipId, enabled: false, fade: false, fadeDistance: 0, progress: 0 }]),
    ) as ClippingPlanes["clips"];
    if (isEmpty(saved)) return { enabled: false, clips: defaults };
    // Clips may be keyed by number or by name. "2" becomes "bottom", while "left" gives NaN, finds
    // no name and stays as it is.
    const named = Object.entries(saved?.clips ?? {}).map(([key, clip]) => [CLIP_NAMES[Number(key)] ?? key, clip]);
    // A saved clip replaces the default for its side as a whole; its missing fields aren't filled
    // in.
    const clips = {
      ...defaults,
      ...(Object.fromEntries(named) as Partial<Record<ClipName, ClippingPlanes["clips"]["left"]>>),
    };
    // `enabled` comes after the spread because it is worked out afresh, not taken from the
    // document. A clip `{ progress: 0.3 }` without a flag turns clipping on; with `enabled:
    // false`, or a progress of 0, it doesn't.
    return {
      ...saved,
      clips,
      enabled: Object.values(clips).some(({ progress, enabled }) => progress > 0 && enabled !== false),
    };
  }

  /**
   * Content blocks go through their own copy function, whose result replaces the deep-copied ones.
   * The model counts as ready from the start, whereas `getChapter` begins with false; the
   * animation still has to report.
   */
  copyChapter(chapter: Chapter, id: string): Chapter {
    return {
      ...deepCopy(chapter),
      id,
      contentBlocks: copyContentBlocks(chapter.contentBlocks),
      readyState: { model: true, animation: false },
    };
  }

  /** The chapter in the form in which the engine takes one that was made while the story is open. */
  processChapterForEngine(version: Version, chapter: Chapter): ChapterDefinition & Pick<Chapter, "sliderLayers"> {
    const graph = buildGraph(this.sceneService.getRootObjects(), defaultGraphAccessors());
    const saved = this.chapterSerializer.serializeChapter(
      version,
      graph,
      chapter,
      {},
      [],
      createChapterIdMap([chapter]),
      {
        includeCameraPositions: false,
        includeContentBlocks: false,
      },
    );
    // The live slider layers are put on top of the serialized form, since the engine's type asks
    // for them beside the definition.
    return { ...saved, sliderLayers: chapter.sliderLayers };
  }

  /**
   * Ids that aren't in the scene give no leaves instead of being looked up. The set of shown
   * objects is passed as a function, so its graph is built only if it is asked for.
   */
  buildVisibilityLayers(chapter: Chapter): SliderLayers {
    const getLeafIds = (id: string) => (this.sceneService.getObjectById(id) ? this.sceneService.getLeafIds(id) : []);
    return buildSliderLayers(chapter, getLeafIds, () => this.buildShownObjectsSet(chapter.showObjects));
  }

  /**
   * Rebuilds the graph from the current root objects on each call, so objects loaded since the
   * last one are included.
   */
  buildShownObjectsSet(showObjects?: ObjectFlags): Set<string> {
    const graph: Graph = buildGraph(this.sceneService.getRootObjects(), {});
    const states = Object.values(buildInitialNodeStates(graph, showObjects));
    return new Set(states.filter(({ shown }) => shown).map(({ objectId }) => objectId));
  }

  /**
   * The "default" entry is left out of the result. A chapter whose environment alone makes it
   * legacy may have no library list, hence the empty fallback.
   */
  getChapterLightLibraries(chapter: Pick<ChapterDefinition, "lights" | "environment">): string[] {
    return hasLegacyLights(chapter) ? (chapter.lights?.libraries ?? []).filter((id) => id !== "default") : [];
  }

  /**
   * An entry's library is the part before its first dot. With `lightMap` ["a.x", "a.y"] and
   * `reflectionMap` ["b.z"] the result is ["a", "b"], each library once.
   */
  getChapterReflectionLibraries(chapter: Pick<ChapterDefinition, "lights" | "environment">): string[] {
    if (!hasLegacyLights(chapter)) return [];
    const { lightMap, reflectionMap } = chapter.environment ?? {};
    return [...new Set([...(lightMap ?? []), ...(reflectionMap ?? [])].map((entry) => entry.split(".")[0]))];
  }

  /** Minus one loops for ever. */
  private getPlayCount(saved: ChapterDefinition, loop: boolean): number {
    // This check comes first, so a chapter without animation gets 0 even when its story loops.
    if (!isChapterAnimated(saved)) return 0;
    return loop ? -1 : 1;
  }

  /** Labels in whatever form the document holds them; hotspots that do more than a label can stay as they are. */
  private readLabels(
    version: Version,
    story: Story,
    type: ExportType,
    chapter: ChapterDefinition & { labels?: Label[] },
    index: number,
  ): { labels: Label[]; hotspots: Hotspot[] } {
    // Only a fallback: a hotspot that names its own theme keeps it.
    const theme = type === ExportType.Module ? LabelStyle.studioNext : LabelStyle.classicHotspot;
    const isLabel = (hotspot: Hotspot) => this.labelsService.filterHotspot(story, chapter, hotspot);
    const saved = chapter.hotspots ?? [];
    const hotspots = saved.filter((hotspot) => !isLabel(hotspot));
    // Labels already in the chapter take precedence, and annotations and hotspots are then not
    // converted. Converting them too would put a second set beside the labels.
    if (chapter.labels?.length) {
      // The labels of a copied chapter still hold the id of the original.
      return { labels: chapter.labels.map((label) => copyRecord(label, { chapterId: chapter.id })), hotspots };
    }
    const annotations = (chapter.annotations ?? []).map((annotation) =>
      this.labelsService.deserializeAnnotation(version, annotation, chapter, LabelTheme.Annotation),
    );
    const accepted = saved.filter(isLabel).map((hotspot) => ({ ...hotspot, theme: hotspot.theme ?? theme }));
    // Each group becomes one label, made from its first two hotspots. Annotations come before
    // these in the result.
    const converted = this.groupHotspots(accepted).map(([first, second]) =>
      this.labelsService.deserializeHotspots(version, story, chapter, index, first, second),
    );
    return { labels: [...annotations, ...converted], hotspots };
  }

  /**
   * Each entry is copied before its language is filled in, so the saved document isn't changed.
   */
  private readMedia(media: Record<string, MediaEntry>): Record<string, MediaEntry> {
    return Object.fromEntries(Object.entries(media).map(([id, entry]) => [id, { ...entry, lang: entry.lang || "en" }]));
  }

  /**
   * Saved flags are used only when there is at least one; otherwise they are derived from the root
   * objects and `showObjects`.
   */
  private readAvailableObjects({ availableObjects, showObjects }: ChapterDefinition, roots: RootObjects): ObjectFlags {
    if (availableObjects && !isEmpty(availableObjects)) return availableObjects;
    return fillMissingFlags(
      roots.map(({ objectId }) => objectId),
      showObjects,
      undefined,
    );
  }
}
