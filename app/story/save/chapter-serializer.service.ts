/*
 * Turns a chapter of the open story into the plain definition that a document stores.
 * `serializeChapter` puts it together from three sources: the chapter itself, the labels and graph
 * it is handed, and store snapshots for the quiz, recorded cameras, thumbnails, particle systems
 * and node states. Hotspots are serialized first because they also yield the label data that goes
 * into the custom data. References to labels, nodes or particle systems that no longer exist are
 * filtered out on the way, and the service writes nothing back to the store.
 */
import { Injectable, inject } from "@angular/core";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { EngineParticlesState } from "@app/engine/particles/engine-particles.state";
import { type Graph } from "@app/engine/nodes/graph";
import { hasLegacyLights, hasLightLibraryId } from "../chapters/light-libraries";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import { QuizState } from "../quiz/quiz.state";
import { getChapterQuestions } from "../quiz/quiz-order";
import type { QuizQuestion } from "../quiz/quiz-question";
import { defaultCameraTitle } from "@app/engine/camera/camera-title";
import { Store } from "@ngxs/store";
import type { Chapter, ChapterCamera, ClippingPlanes } from "../chapters/chapter";
import type { ContentBlock } from "../blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { convertContentBlocks } from "../blocks/content-blocks";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { deepCopy } from "@app/core/util/deep-copy";
import { calcMinimumPaintState, convertGraphSync, getMinimumGraphSync } from "./graph-sync";
import type { Label } from "../labels/label";
import { ERRAND_KEY_PREFIX } from "../labels/label-errands";
import { LabelsService, type SerializedLabel } from "../labels/labels.service";
import { getInheritedShown, hasShownDescendant } from "../open/node-states";
import { STORY_THUMBNAILS } from "../state-tokens";
import type { ChapterDefinition, VisibilityLayers } from "../open/story.records";

type Version = string | null | undefined;
type IdMap = Readonly<Record<string, string>>;

export interface SerializeChapterOptions {
  /** Saves the camera positions that were recorded since the story was opened. */
  includeCameraPositions: boolean;
  /**
   * When off, the blocks are written as an empty list, but the description is still taken from
   * their text.
   */
  includeContentBlocks: boolean;
}

/** Writes a chapter as documents hold it. */
@Injectable({ providedIn: "root" })
export class ChapterSerializerService {
  private readonly store = inject(Store);
  private readonly labelsService = inject(LabelsService);

  serializeChapter(
    version: Version,
    graph: Graph,
    chapter: Chapter,
    namespaceMap: IdMap,
    labels: readonly Label[],
    chapterIdMap: IdMap,
    { includeCameraPositions, includeContentBlocks }: SerializeChapterOptions,
  ): ChapterDefinition {
    // Labels are matched by the chapter's id in the open story, before any mapping to another id.
    const chapterLabels = labels.filter(({ chapterId }) => chapterId === chapter.id);
    const { hotspots, data } = this.serializeHotspots(version, chapter, chapterLabels);
    // The mapped id is used only as the written one. Store lookups for cameras, quiz questions,
    // thumbnails, particles and node states go by `chapter.id`; with the mapped id they would miss
    // their entries.
    const id = chapterIdMap[chapter.id] ?? chapter.id;
    // Some missing values are written out explicitly: an absent or empty `ui` becomes a play count
    // of 1, and background, legend and transparency mode get an empty or null value. Recorded
    // thumbnail URLs are laid over the default entry.
    return {
      id,
      createdFrom: chapter.createdFrom,
      displayName: chapter.displayName,
      altText: chapter.altText,
      description: getContentBlocksText(chapter.contentBlocks),
      ...this.serializeCamera(includeCameraPositions ? this.getRecordedCamera(chapter) : chapter.camera),
      background: chapter.background ?? {},
      hotspots,
      clippingPlanes: this.serializeClippingPlanes(chapter.clippingPlanes),
      ui: Object.keys(chapter.ui ?? {}).length ? chapter.ui : { play: { count: 1 } },
      media: chapter.media,
      timelineMap: this.duplicateTimelineMap(chapter.timelineMap),
      customData: this.serializeCustomData(chapter, data),
      transparencyMode: chapter.transparencyMode ?? null,
      fallbackTransparency: chapter.fallbackTransparency,
      properties: chapter.properties,
      transitions: chapter.transitions,
      legend: chapter.legend ?? [],
      visibilityLayers: this.serializeVisibilityLayers(chapter, graph),
      contentBlocks: includeContentBlocks
        ? this.serializeContentBlocks(version, chapter.contentBlocks, chapterLabels)
        : [],
      thumbnails: { default: "", ...this.getThumbnailUrls(chapter.id) },
      quizQuestions: this.serializeQuizQuestions(version, chapter.id),
      ...this.serializeLights(chapter),
      ...this.serializeNodeStates(graph, chapter, namespaceMap),
    };
  }

  /** The hotspots that the chapter holds as they were read, then those of its labels. */
  serializeHotspots(version: Version, chapter: Chapter, labels: readonly Label[]): SerializedLabel {
    // Copied because the labels' hotspots are pushed onto it; without the copy each save would
    // lengthen the chapter's own list.
    const hotspots = [...(chapter.hotspots ?? [])];
    const data: SerializedLabel["data"] = {};
    for (const label of labels) {
      // Passes the number of hotspots already written. With 2 held by the chapter, the first label
      // gets 2, and if it adds 3, the next label gets 5. The order of the labels therefore
      // matters.
      const serialized = this.labelsService.serializeLabel(version, label, hotspots.length);
      hotspots.push(...serialized.hotspots);
      Object.assign(data, serialized.data);
    }
    return { hotspots, data };
  }

  serializeContentBlocks(version: Version, blocks: readonly ContentBlock[], labels: readonly Label[]): ContentBlock[] {
    // A labels block may still list labels that are no longer among those written with the
    // chapter; only the ids in this set are kept. The block is copied for that, so the open story
    // keeps its full list.
    const ids = new Set(labels.map(({ id }) => id));
    const written = (blocks ?? []).map((block) =>
      block.type === ContentBlockType.Labels
        ? { ...block, labelIds: (block.labelIds ?? []).filter((id) => ids.has(id)) }
        : block,
    );
    return convertContentBlocks(version, written, false);
  }

  serializeQuizQuestions(version: Version, chapterId: string): QuizQuestion[] {
    const questions = getChapterQuestions(this.store.selectSnapshot(QuizState.getAllQuestions), chapterId);
    return questions.map((question) => {
      // Works on a deep copy, so the question in the store stays as it is. The chapter id is left
      // out because the question is written inside its chapter; `setChapterQuestions` shows the
      // reverse, where the id is put on again.
      const { chapterId: _, ...copy } = deepCopy(question);
      return {
        ...copy,
        questionPrompt: convertContentBlocks(version, copy.questionPrompt, true),
        explanation: convertContentBlocks(version, copy.explanation, true),
      } as QuizQuestion;
    });
  }

  serializeCamera({ action, location, title, rotationCenter }: ChapterCamera): Partial<ChapterDefinition> {
    const { eye, look, up } = location;
    // The default title is left out, so a camera with a title in the document is one whose title
    // differs from the default.
    const camera = { eye, look, up, ...(title !== defaultCameraTitle && { title }) };
    // The camera's `action` becomes the name of the field that holds it, next to an optional
    // rotation centre.
    return { [action]: camera, ...(rotationCenter && { cameraRotationCenter: rotationCenter }) };
  }

  /** A document has no master switch: when it is off, each side is written as disabled and keeps its position. */
  serializeClippingPlanes({ clips, boundary, enabled }: ClippingPlanes): ChapterDefinition["clippingPlanes"] {
    // A side with `enabled` and `fade` both true is written with both false and its other fields
    // unchanged. The sides are copied, so switching the planes on again in the open story brings
    // back their own settings.
    const idle = Object.entries(clips).map(([name, clip]) => [name, { ...clip, enabled: false, fade: false }]);
    return { clips: enabled ? clips : Object.fromEntries(idle), boundary };
  }

  serializeVisibilityLayers({ sliderLayers, visibilityLayers }: Chapter, graph: Graph): VisibilityLayers {
    // A chapter that hasn't loaded yet has no slider, but it has its layers.
    const source = sliderLayers?.src?.layers ? sliderLayers.src : (visibilityLayers ?? {});
    // Without layers there is nothing to filter, but the other fields are still kept.
    if (!source.layers) return { ...source };
    // Drops node ids that the graph doesn't have, then layers left with none. A layer with x and
    // y, of which only x exists, keeps x; one with only y goes.
    const layers = source.layers
      .map((layer) => ({ ...layer, objectIds: (layer.objectIds ?? []).filter((id) => graph.nodes.has(id)) }))
      .filter(({ objectIds }) => objectIds.length);
    return { ...source, layers };
  }

  /** The clips without their ids: the engine names them by position. */
  duplicateTimelineMap(clips: Chapter["timelineMap"] | undefined): NonNullable<ChapterDefinition["timelineMap"]> {
    return (clips ?? []).map((clip) => {
      const { id: _, ...copy } = deepCopy(clip);
      return copy;
    });
  }

  private serializeCustomData(chapter: Chapter, labelData: SerializedLabel["data"]): ChapterDefinition["customData"] {
    // Errand entries read earlier are dropped and the labels' fresh data is laid over the rest, so
    // an entry from a label that has since gone isn't carried along.
    const kept = Object.entries(chapter.customData ?? {}).filter(([key]) => !key.startsWith(ERRAND_KEY_PREFIX));
    const systems = this.store.selectSnapshot(EngineParticlesState.getParticleSystems);
    const assigned = this.store.selectSnapshot(EngineParticlesState.getAssignedParticleSystems)[chapter.id] ?? [];
    // An assignment can outlast its particle system, so ids without a system are left out.
    const particleSystems = assigned.filter((id) => id in systems);
    return { ...Object.fromEntries(kept), ...labelData, particleSystems };
  }

  private getRecordedCamera({ id, camera }: Chapter): ChapterCamera {
    // Only location and rotation centre come from the recording; action and title stay the
    // chapter's. A recorded null centre becomes `undefined`, and `serializeCamera` then omits it
    // instead of falling back to the chapter's centre.
    const position = this.store.selectSnapshot(EngineCameraState.getChapterCameraPositions).get(id);
    return position
      ? { ...camera, location: position.location, rotationCenter: position.rotationCenter ?? undefined }
      : camera;
  }

  private getThumbnailUrls(chapterId: string) {
    // Gives `undefined` for a chapter without thumbnails, and spreading that adds nothing to the
    // default.
    return this.store.selectSnapshot(STORY_THUMBNAILS).thumbnails[chapterId]?.urls;
  }

  private serializeLights(chapter: Chapter): Partial<ChapterDefinition> {
    // A light library takes precedence: the chapter's own lights and environment are written only
    // when there is no library id.
    if (hasLightLibraryId(chapter)) return { lightLibraryId: chapter.lightLibraryId };
    return hasLegacyLights(chapter) ? { lights: chapter.lights, environment: chapter.environment } : {};
  }

  private serializeNodeStates(graph: Graph, chapter: Chapter, namespaceMap: IdMap): Partial<ChapterDefinition> {
    const nodes: ChapterNodeStates = this.store.selectSnapshot(EngineNodesState.getAllNodeState)?.[chapter.id] ?? {};
    // A node also counts as shown when only something below it is shown.
    const getShown = (id: string) =>
      getInheritedShown(graph, id, chapter.showObjects) || hasShownDescendant(graph, id, chapter.showObjects);
    const getFlags = (id: string) => {
      // Nodes without a state of their own return `undefined`, which keeps them apart from nodes
      // whose flags were set.
      if (!Object.hasOwn(nodes, id)) return undefined;
      const { shown, shownSetByTween, pickable, available } = nodes[id];
      // What an animation shows or hides is not what the author set.
      return { shown: shownSetByTween ? getShown(id) : shown, pickable, available };
    };
    return {
      synchronization: { ...calcMinimumPaintState(graph, (id) => nodes[id]?.paint) },
      ...convertGraphSync(getMinimumGraphSync(graph, getFlags), namespaceMap),
    };
  }
}
