/*
 * Turns the whiteboard's canvas and labels into one PNG together with the 3D view, for the
 * clipboard or for a file. Both public methods go through a queue held in `previous`, so a
 * snapshot is requested only after the one before it has ended. Its configuration is read from the
 * store when its turn comes. Failures on either path end as `false` instead of a rejection.
 */
import { Injectable, inject } from "@angular/core";
import { injectRequest } from "@app/core/events/inject-request";
import { TakeSnapshot, TakeSnapshotSuccess } from "@app/story/snapshot/snapshot.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import {
  type SnapshotConfig,
  defaultSnapshotConfig,
  getSnapshotBackground,
} from "@app/story/snapshot/snapshot.records";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";
import { ClipboardService } from "@app/ui/clipboard.service";
import { environment } from "@app/core/environment/environment";
import { Platform } from "@app/core/environment/environment.types";
import { ImageMimeType } from "@app/core/environment/shared-enums";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { StoryState } from "@app/story/open/story.state";
import { ImageUtils } from "@app/ui/images/image-utils";
import { Store } from "@ngxs/store";
import { firstValueFrom } from "rxjs";

/** "my_heart_model_drawing.png" */
export function getDrawingFileName(storyName = ""): string {
  // Spaces become underscores before the other characters are dropped, or the words would run
  // together: "My Heart Model!" gives "my_heart_model_drawing.png". A name with no ASCII letter,
  // digit, space or underscore leaves just "_drawing.png".
  return `${storyName.replaceAll(" ", "_").replace(/[^A-Za-z0-9_]/g, "")}`.toLowerCase() + "_drawing.png";
}

/** Takes snapshots of the 3D view with the drawing and its labels, one after another. */
@Injectable()
export class WhiteboardPictures {
  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly snapshots = inject(SnapshotService);
  private readonly clipboard = inject(ClipboardService);
  /**
   * End of the queue. It must never reject, or every later picture would fail with it.
   */
  private previous: Promise<unknown> = Promise.resolve();

  /** Resolves with whether the image was copied. */
  async copy(canvas: HTMLCanvasElement, labels: HTMLElement): Promise<boolean> {
    const picture = this.take(canvas, labels);
    // If the clipboard refuses first, a later failure of the image would be an unhandled rejection.
    picture.catch(() => undefined);
    try {
      // Passed as a promise: after an `await` the browser would no longer accept the click as a user gesture.
      await navigator.clipboard.write([new ClipboardItem({ [ImageMimeType.PNG]: picture })]);
      return true;
    } catch {
      // A refused write, an unavailable clipboard and a failed snapshot all end here.
      return false;
    }
  }

  async download(canvas: HTMLCanvasElement, labels: HTMLElement): Promise<boolean> {
    try {
      const picture = await this.take(canvas, labels);
      // Here no file is exported: the picture goes to the clipboard service as a data URL, and the
      // service's answer becomes the result.
      if (environment.native || environment.platform === Platform.SDK) {
        const dataUrl = await firstValueFrom(ImageUtils.blobToBase64(picture));
        return await firstValueFrom(this.clipboard.copyToClipboard(dataUrl, "image"));
      }
      const name = getDrawingFileName(this.store.selectSnapshot(StoryState.getStory)?.displayName);
      return await firstValueFrom(ImageUtils.exportImage(picture, ImageMimeType.PNG, name));
    } catch (error) {
      console.warn("The whiteboard's picture could not be saved", error);
      return false;
    }
  }

  private take(canvas: HTMLCanvasElement, labels: HTMLElement): Promise<Blob> {
    // The configuration is built inside the callback, so a waiting picture takes the canvas size
    // and background of the moment its turn comes.
    const picture = this.previous.then(() => this.takeSnapshot(this.createConfig(canvas, labels)));
    // The caller gets the promise that can reject, while the queue keeps a copy with the failure
    // swallowed.
    this.previous = picture.catch(() => undefined);
    return picture;
  }

  private async takeSnapshot(config: SnapshotConfig): Promise<Blob> {
    const { success, error } = await this.request(new TakeSnapshot(config), TakeSnapshotSuccess);
    // The cause travels along, so the warning in `download` also shows why the request failed.
    if (!success) throw new Error("The 3D view gave no picture for the whiteboard.", { cause: error });
    return success.blob;
  }

  private createConfig(canvas: HTMLCanvasElement, labels: HTMLElement): SnapshotConfig {
    const chapterBackground = this.store.selectSnapshot(StoryChaptersState.getSelectedChapterBackground);
    // The same background later picks the logo, so the two have to come from one value.
    const background = getSnapshotBackground(ImageMimeType.PNG, chapterBackground);
    const watermark = this.store.selectSnapshot(EngineSelectors.getWatermarkEnabled)
      ? document.querySelector<HTMLElement>(".engine__watermark")
      : null;
    // Width and height are the canvas's own pixels. The watermark joins the layers only if it is
    // enabled and its element is in the page.
    return {
      ...defaultSnapshotConfig,
      width: canvas.width,
      height: canvas.height,
      background,
      layers: [canvas, labels, ...(watermark ? [watermark] : [])],
      crop: "original",
      imageType: ImageMimeType.PNG,
      imageQuality: 100,
      copyrightEnabled: true,
      copyrightImagePath: this.snapshots.getLogoFromBackground(background).logo_url,
    };
  }
}
