/*
 * Answers questions about the open story and its scene: chapter metadata, object records, a pick
 * on the canvas, stored camera positions, variant schemas and the canvas point of a world
 * position. getProcedures ties commands to private methods, and wraps those that need chapters or
 * node states in waits inherited from ProcedureFamily. The methods read the store and the engine
 * services when their work runs, then shape the values into plain API records.
 * isCheckedOrBelowChecked also serves the story procedures, which use it for captures.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { AnimationService } from "@app/story/chapters/animation.service";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import { SceneService } from "@app/engine/scene/scene.service";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { getFirstContentBlockOfType } from "@app/story/blocks/content-blocks";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ContentInfoService } from "@app/engine/nodes/content-info.service";
import { StoryState } from "@app/story/open/story.state";
import { ViewState } from "@app/viewer/page/state/view.state";
import type { KestrovaneAnatomyObject } from "@engine";
import { createSelector } from "@ngxs/store";
import { type Observable, catchError, map, of } from "rxjs";
import { toApiPick } from "../api-forms";
import type { ApiObjectInfo, ApiSceneInfo, ApiSceneMetadata } from "../api.records";
import { type Fields, readFlag, readNumber, readText, readTriple } from "../params";
import { HIDDEN, type ProcedureDefinition, procedure, recordProcedure } from "../procedure";
import { getImageUrls } from "../quiz-forms";

const isStoryOpen = createSelector(
  [StoryState.getStory, StoryChaptersSelectors.getChapterCount],
  (story, count) => !!story && count > 0,
);

/**
 * Climbs the parent links until a checked node or the top. An object without node state counts as
 * unchecked, but its parents are still asked. Example: a leaf and its group are unchecked and the
 * group above is checked, so the third step gives true; with no object left, the answer is false.
 */
export function isCheckedOrBelowChecked(
  object: KestrovaneAnatomyObject | undefined,
  nodes: ChapterNodeStates,
): boolean {
  return !!object && (!!nodes[object.objectId]?.checked || isCheckedOrBelowChecked(object.parent, nodes));
}

function convertMediaFormat(media: Chapter["media"] | undefined): ApiSceneMetadata["chapters"][number]["media"] {
  const entries = Object.entries(media ?? {});
  return Object.fromEntries(
    entries.map(([key, { fullUrl, lang, streamType }]) => [key, { fullUrl, lang, streamType }]),
  );
}

/**
 * A group has no `selected` of its own: the field is undefined as soon as there are children. An
 * object without node state counts as unavailable, which lets getInfo drop it.
 */
function toObjectInfo(object: KestrovaneAnatomyObject, nodes: ChapterNodeStates, description: string): ApiObjectInfo {
  const { objectId, displayName, shown, children, parent } = object;
  return {
    objectId,
    name: displayName,
    description,
    available: nodes[objectId]?.available ?? false,
    shown,
    selected: children.length ? undefined : isCheckedOrBelowChecked(object, nodes),
    children: children.map((child) => child.objectId),
    parent: parent?.objectId ?? null,
  };
}

/** One component of a column-major 4 × 4 matrix times a point whose fourth component is 1. */
function transform(matrix: ArrayLike<number>, [x, y, z]: readonly number[], row: number): number {
  // Row r of column c lies at index 4 * c + r, so row 0 reads 0, 4, 8 and the shift at 12. With an
  // identity matrix whose entry 12 is 5, a point with x = 2 gives 2 + 0 + 0 + 5 = 7.
  return matrix[row] * x + matrix[4 + row] * y + matrix[8 + row] * z + matrix[12 + row];
}

/** Tells what the scene holds, and what lies where on the canvas. */
@Injectable({ providedIn: "root" })
export class SceneInfoProcedures extends ProcedureFamily {
  private readonly animationService = inject(AnimationService);
  private readonly contentInfoService = inject(ContentInfoService);
  private readonly rendererService = inject(EngineRendererService);
  private readonly sceneService = inject(SceneService);

  getProcedures(): ProcedureDefinition[] {
    return [
      procedure(Command.SceneMetaData, () => this.when(isStoryOpen, () => this.getMetadata())),
      recordProcedure(Command.SceneInfo, (fields) =>
        this.afterChapters(() => this.afterNodes(() => this.getInfo(fields))),
      ),
      recordProcedure(Command.ScenePick, (fields) => {
        const [x, y] = [fields["x"], fields["y"]].map(readNumber);
        // The test is against undefined because 0 is a usable coordinate; a missing one answers
        // null without a pick.
        return x === undefined || y === undefined ? null : toApiPick(this.rendererService.pick(x, y));
      }),
      procedure(Command.SceneGetPositions, () => this.afterChapters(() => this.getPositions())),
      procedure(Command.SceneGetVariantSchemas, () =>
        this.afterChapters(() => this.read(StoryState.getVariantSchemas)),
      ),
      recordProcedure(Command.getCanvasPos, (fields) => this.getCanvasPos(fields), HIDDEN),
    ];
  }

  private getMetadata(): ApiSceneMetadata {
    const story = this.read(StoryState.getStory);
    const chapters = this.read(StoryChaptersSelectors.getStoryChapters).map((chapter) => ({
      id: chapter.id,
      title: chapter.displayName,
      description: getContentBlocksText(chapter.contentBlocks),
      isAnimated: this.animationService.isChapterAnimated(chapter),
      loops: this.animationService.isChapterLooped(chapter),
      duration: this.animationService.getChapterTimeFrame(chapter.id),
      media: convertMediaFormat(chapter.media),
      images: getImageUrls(getFirstContentBlockOfType(chapter.contentBlocks, ContentBlockType.Images)),
      thumbnail: chapter.thumbnails?.default ?? "",
    }));
    return { title: story?.displayName, description: story?.description, chapters };
  }

  private getInfo(fields: Fields): Observable<ApiSceneInfo> {
    const chapterId = readText(fields["chapterId"]);
    const objectId = readText(fields["objectId"]);
    // Without a chapter everything is listed, with one just what is available there. A flag in the
    // call wins, false too, as ?? steps in for null and undefined alone.
    const includeUnavailable = readFlag(fields["includeUnavailable"]) ?? !chapterId;
    const nodes = chapterId ? this.getChapterNodes(chapterId) : this.read(EngineNodesState.getNodes);
    const objects = [
      ...(objectId ? this.sceneService.getObjectsById([objectId]) : this.sceneService.getObjects()).values(),
    ];
    // A description is looked up for a single requested object; the full list carries empty ones,
    // which spares a query per object.
    const description = objectId && objects.length ? this.describe(objects[0]) : of("");
    return description.pipe(
      map((text) => {
        const infos = objects.map((object) => toObjectInfo(object, nodes, text));
        const kept = infos.filter(({ available }) => available || includeUnavailable);
        const name = this.read(StoryState.getStory)?.displayName;
        return { name, objects: Object.fromEntries(kept.map((info) => [info.objectId, info])) };
      }),
    );
  }

  private getChapterNodes(chapterId: string): ChapterNodeStates {
    const chapters = this.read(EngineNodesState.getAllNodeState) ?? {};
    // hasOwn keeps an id like "constructor" from finding something on the prototype. An unknown
    // chapter gives no node states, so its objects all count as unavailable.
    return Object.hasOwn(chapters, chapterId) ? chapters[chapterId] : {};
  }

  private describe({ displayName }: KestrovaneAnatomyObject): Observable<string> {
    const [fallback, lang] = [this.read(ViewState.getNodeInfoFallback), this.read(ViewState.getViewLanguage)] as const;
    // A failed query turns into an empty text: getInfo maps over this stream, and an error here
    // would cost the caller the whole answer.
    return this.contentInfoService.queryNodeInfo(displayName, fallback, lang).pipe(
      map((info) => info?.description ?? ""),
      catchError(() => of("")),
    );
  }

  private getPositions(): object[] {
    const blocks = this.read(StoryChaptersSelectors.getSelectedChapterContentBlocks);
    const positions = getFirstContentBlockOfType(blocks, ContentBlockType.Positions)?.positions ?? [];
    return positions.map(({ title, camera }) => {
      const { eye, look, up } = camera?.location ?? {};
      return { title, camera: { position: eye, target: look, up } };
    });
  }

  private getCanvasPos(fields: Fields): [x: number, y: number] | null {
    const offset = readTriple(fields["offset"]) ?? [0, 0, 0];
    const point = readTriple(fields["worldPos"])?.map((value, axis) => value + offset[axis]);
    if (!point) return null;
    const [view, projection] = [this.rendererService.getViewMat(), this.rendererService.getProjMat()];
    // World to view, then view to clip space, where depth (row 2) isn't needed. Passing `seen` on
    // without a fourth component is right as long as the last row of the view matrix is 0, 0, 0,
    // 1.
    const seen = [0, 1, 2].map((row) => transform(view, point, row));
    const [x, y, w] = [0, 1, 3].map((row) => transform(projection, seen, row));
    const { width, height } = this.rendererService.canvas;
    // Dividing by w gives -1 to 1 across the canvas, and y is flipped because canvas rows count
    // downwards. With x / w = 0.5 and width 800 the result is 1.5 * 800 / 2 = 600; with y / w =
    // 0.5 and height 600 it is 0.5 * 600 / 2 = 150.
    return [Math.round(((1 + x / w) * width) / 2), Math.round(((1 - y / w) * height) / 2)];
  }
}
