/*
 * Handles the picture around the model: backgrounds, world positions under canvas points,
 * snapshots and the chapter's stored camera positions. Most commands wait for a shown chapter and
 * then read or change the selected one. Two pieces of state outlive a call: chaptersSet, which
 * holds back a preset background until there are chapters to receive it, and lastSnapshot, the
 * tail of a promise chain that makes snapshots run one after another. A snapshot is requested
 * through an action, awaited, and answered as a data URL.
 */
import { DestroyRef, Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { ImageMimeType } from "@app/core/environment/shared-enums";
import { Platform, environment } from "@app/core/environment/environment";
import { injectRequest } from "@app/core/events/inject-request";
import { clamp } from "@app/core/util/clamp";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { TakeSnapshot, TakeSnapshotSuccess } from "@app/story/snapshot/snapshot.actions";
import { type SnapshotConfig, defaultSnapshotConfig } from "@app/story/snapshot/snapshot.records";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";
import type { PositionItem } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { getContentBlocksOfType } from "@app/story/blocks/content-blocks";
import {
  SetAllChaptersBackground,
  SetChapters,
  SetSelectedChapterBackground,
} from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ImageUtils } from "@app/ui/images/image-utils";
import { Actions, ofActionCompleted } from "@ngxs/store";
import { BehaviorSubject, type Observable, defer, first, firstValueFrom } from "rxjs";
import { maxSnapshotPixels } from "../../embed/screen-presets";
import { toApiPick } from "../api-forms";
import type { ApiBackground } from "../api.records";
import { readBackground } from "../outside-input";
import { type Fields, readNumber } from "../params";
import { type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/**
 * Stands in when the page sends no readable quality. A quality that was sent is clamped instead,
 * so 5 becomes 1 and -1 becomes 0.
 */
const DEFAULT_QUALITY = 0.92;

/** The longest side of a picture, in pixels. */
const LONGEST_SIDE = maxSnapshotPixels.width;

/** Browsers open no data URL as a page. A tab that is refused leaves the answer as it is. */
function showInTab(url: string): void {
  // window.open returns null when the browser blocks the tab, hence the optional access below. The
  // image is created by the new tab's own document and shows the URL as its source, not as the
  // tab's address.
  const tab = window.open("", "_blank");
  tab?.document.body.append(Object.assign(tab.document.createElement("img"), { src: url }));
}

/** The picture as a whole: its background, snapshots of it, and the chapter's stored views. */
@Injectable({ providedIn: "root" })
export class PictureProcedures extends ProcedureFamily {
  private readonly request = injectRequest();
  private readonly rendererService = inject(EngineRendererService);
  private readonly snapshotService = inject(SnapshotService);

  /** This code may arrive after the chapters did. */
  private readonly chaptersSet = new BehaviorSubject(this.read(StoryChaptersSelectors.getChapterCount) > 0);
  /** One is taken at a time: a picture may resize the canvas, whose size the next one has unless told otherwise. */
  private lastSnapshot: Promise<unknown> = Promise.resolve();

  constructor() {
    super();
    // Each completed SetChapters marks the chapters as present and so releases the preset
    // backgrounds that are waiting.
    const following = inject(Actions)
      .pipe(ofActionCompleted(SetChapters))
      .subscribe(() => this.chaptersSet.next(true));
    inject(DestroyRef).onDestroy(() => following.unsubscribe());
  }

  getProcedures(): ProcedureDefinition[] {
    return [
      procedure(Command.UIGetBackground, () => this.afterChapters(() => this.getBackground())),
      procedure(Command.UISetBackground, (params) =>
        this.afterChapters(() => this.act(new SetSelectedChapterBackground(this.buildBackground(params)))),
      ),
      procedure(Command.UIPresetBackground, (params) => this.presetBackground(params)),
      recordProcedure(Command.UIGetWorldPosition, (fields) =>
        this.afterChapters(() => {
          const [x, y] = [fields["x"], fields["y"]].map(readNumber);
          // Compared with undefined because 0 is a valid coordinate: a plain truth test would
          // refuse the canvas's left and top edges.
          if (x === undefined || y === undefined) return null;
          return toApiPick(this.rendererService.pick(x, y))?.position ?? null;
        }),
      ),
      recordProcedure(Command.UISnapshot, (fields) => this.afterChapters(() => this.queueSnapshot(fields)), {
        aliases: [Command.SceneSnapshot],
      }),
      procedure(Command.PositionsInfo, () => this.afterChapters(() => this.getPositions())),
      recordProcedure(Command.PositionsSet, ({ index, animate }) =>
        this.afterChapters(() => {
          // An unreadable index becomes -1, which no array holds. That, like an index past the
          // end, finds no camera and answers false without moving anything.
          const camera = this.getPositions()[readNumber(index) ?? -1]?.camera;
          return (
            !!camera && this.act(new SetCamera(camera.location, animate === true, undefined, camera.rotationCenter))
          );
        }),
      ),
    ];
  }

  private getBackground(): ApiBackground {
    const { colors, gradientType, colorStops } = this.read(StoryChaptersSelectors.getSelectedChapterBackground);
    // The colours are one flat list, four numbers each. [1, 0, 0, 1, 0, 0, 1, 1] is answered as
    // [1, 0, 0, 1] and [0, 0, 1, 1]; a list of four is used for both ends, and a missing one gives
    // zeros.
    const start = colors?.slice(0, 4) ?? [0, 0, 0, 0];
    // A saved background may hold one colour for both ends.
    return { colors: [start, colors?.length > 4 ? colors.slice(4, 8) : start], gradientType, colorStops };
  }

  private buildBackground(params: unknown) {
    return readBackground(params, this.read(StoryChaptersSelectors.getSelectedChapterBackground));
  }

  private presetBackground(params: unknown): true {
    // Read at the time of the call, against the chapter selected then, even if it is applied much
    // later.
    const background = this.buildBackground(params);
    // On this platform the preset waits for the next SetChapters, even when chapters are already
    // there. Elsewhere it applies at once if there are some, because the subject replays its
    // current value.
    if (environment.platform === Platform.SDK) this.chaptersSet.next(false);
    this.chaptersSet.pipe(first(Boolean)).subscribe(() => this.act(new SetAllChaptersBackground(background)));
    return true;
  }

  private getPositions(): PositionItem[] {
    const blocks = this.read(StoryChaptersSelectors.getSelectedChapterContentBlocks);
    // The positions of all such blocks form one list, and PositionsSet counts along it. With
    // blocks of two and three positions, index 2 is the first position of the second block.
    return getContentBlocksOfType(blocks, ContentBlockType.Positions).flatMap(({ positions }) => positions);
  }

  private queueSnapshot(fields: Fields): Observable<unknown> {
    // defer puts the snapshot in the queue on subscription, not when the observable is built. The
    // catch turns any failure, a refused size included, into null; without it one rejected promise
    // would make every later snapshot fail too.
    return defer(() => (this.lastSnapshot = this.lastSnapshot.then(() => this.takeSnapshot(fields)).catch(() => null)));
  }

  private async takeSnapshot(fields: Fields): Promise<string | null> {
    // The configuration is made here, when the snapshot's turn has come, so the canvas size it
    // falls back on is the one the previous snapshot left behind.
    const { success } = await this.request(new TakeSnapshot(this.getSnapshotConfig(fields)), TakeSnapshotSuccess);
    if (!success) return null;
    const url = await firstValueFrom(ImageUtils.blobToBase64(success.blob));
    if (fields["openInTab"]) showInTab(url);
    return url;
  }

  private getSnapshotConfig({ width, height, includeDrawCanvas, fileType = "jpeg", quality }: Fields): SnapshotConfig {
    const { canvas } = this.rendererService;
    const size = { width: readNumber(width) ?? canvas.width, height: readNumber(height) ?? canvas.height };
    // The canvas's own sides raise the limit, so a canvas larger than LONGEST_SIDE can still be
    // captured at its size. The check precedes the rounding: 0.6 is refused rather than rounded up
    // to 1.
    if (Object.values(size).some((side) => side < 1 || side > Math.max(LONGEST_SIDE, canvas.width, canvas.height))) {
      throw new RangeError(`A snapshot's sides must be 1 to ${LONGEST_SIDE} pixels long.`);
    }
    const background = this.read(StoryChaptersSelectors.getSelectedChapterBackground);
    // Either layer may be absent, so empty ones are filtered out before they reach the
    // configuration.
    const drawings = [this.snapshotService.getDrawCanvas(), this.snapshotService.getAnnotateElement()];
    // The defaults come first so that the entries below override them. JPEG is used for "jpeg" or
    // no fileType, PNG for anything else.
    return {
      ...defaultSnapshotConfig,
      width: Math.round(size.width),
      height: Math.round(size.height),
      background,
      layers: includeDrawCanvas ? drawings.filter((layer) => !!layer) : [],
      crop: "original",
      imageType: fileType === "jpeg" ? ImageMimeType.JPEG : ImageMimeType.PNG,
      imageQuality: clamp(readNumber(quality) ?? DEFAULT_QUALITY, 0, 1),
      copyrightEnabled: true,
      copyrightImagePath: this.snapshotService.getLogoFromBackground(background).logo_url,
    };
  }
}
