/*
 * Makes a still image of the 3D view and passes it on as a download, a link or an embed code. It
 * can also preview the image on the canvas: it remembers the label scale and canvas size, applies
 * the image's options, and puts the remembered values back at the end. The remembered state
 * doubles as the sign that a preview is on. Options are kept in local storage per user. One
 * instance serves the whole application, so a preview lasts until `disablePreviewMode` is called,
 * even if the panel is gone.
 */
import { Injectable, computed, inject, signal } from "@angular/core";
import { Store, select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { firstValueFrom } from "rxjs";
import { AuthState } from "@app/auth/auth.state";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { environment } from "@app/core/environment/environment";
import { imageMimeExtensions } from "@app/core/environment/shared-enums";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { injectLazy } from "@app/core/util/lazy-service";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { getSnapshotBackground } from "@app/story/snapshot/snapshot.records";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";
import { PublishState } from "@app/publish/embed/publish.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { SetLabelScale } from "@app/story/labels/labels.actions";
import { LabelsService } from "@app/story/labels/labels.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { MessageService } from "@app/core/events/message.service";
import { StoryState } from "@app/story/open/story.state";
import { ClipboardService } from "@app/ui/clipboard.service";
import { ImageUtils } from "@app/ui/images/image-utils";
import { SetLeftColumnCollapsed, SetOutlineLeftViewArea } from "../state/edit.actions";
import type { CanvasSize } from "../state/edit.records";
import { EditState } from "../state/edit.state";
import { StudioCanvasService } from "../state/studio-canvas.service";
import {
  type ImageDownloadOptions,
  type SnapshotScreenOption,
  VIEWPORT_SCREEN_ID,
  getFixedScreenOptions,
  readImageDownloadOptions,
  roundToPixels,
} from "./image-download-options";

/** What the image preview changes, as it was before. */
interface ViewState {
  labelScale: number;
  canvasSize: CanvasSize;
}

/** Makes still images of the 3D view, and previews their size and labels on the canvas. */
@Injectable({ providedIn: "root" })
export class StudioImageDownloadService {
  private readonly store = inject(Store);
  private readonly storageService = inject(StorageService);
  private readonly studioCanvasService = inject(StudioCanvasService);
  private readonly snapshotService = inject(SnapshotService);
  private readonly labelsService = inject(LabelsService);
  private readonly clipboardService = inject(ClipboardService);
  private readonly messages = inject(MessageService);
  /**
   * Loaded through a dynamic import, since only links and embed codes need it and a plain download
   * doesn't.
   */
  private readonly publishService = injectLazy(
    async () => (await import("@app/publish/embed/publish.service")).PublishService,
  );
  private readonly enginePosition = select(EngineSelectors.getEnginePosition);
  /**
   * Undefined means no preview. `previewMode` is derived from it, so the flag and the remembered
   * values can't disagree.
   */
  private readonly viewState = signal<ViewState | undefined>(undefined);

  readonly previewMode = computed(() => this.viewState() !== undefined);
  /**
   * Each run builds a new object, so `deepEqual` is what stops needless updates: a viewport going
   * from 800.4 to 800.3 pixels wide stays at 800 and notifies nobody.
   */
  readonly viewportSizeOption = computed<SnapshotScreenOption>(
    () => {
      const { viewportWidth: width, viewportHeight: height } = this.enginePosition();
      return { id: VIEWPORT_SCREEN_ID, title: $localize`Viewport Size`, dimensions: roundToPixels({ width, height }) };
    },
    { equal: deepEqual },
  );
  /**
   * The viewport comes first, which also gives it priority when the panel looks up a choice by its
   * size.
   */
  readonly screenOptions = computed(() => [this.viewportSizeOption(), ...getFixedScreenOptions()]);

  /**
   * A second call must not get past the first line, or the preview's own label scale and canvas
   * size would be remembered as the originals.
   */
  enablePreviewMode(): void {
    if (this.previewMode()) return;
    this.viewState.set({
      labelScale: this.store.selectSnapshot(LabelsState.getLabelScale),
      canvasSize: this.store.selectSnapshot(EditState.getCanvasSize),
    });
    this.store.dispatch([new SetLeftColumnCollapsed(true), new SetOutlineLeftViewArea(true)]);
    // Uses the stored options, so a caller with newer ones has to write them first.
    this.syncSnapshotOptionsToScene(this.readSnapshotOptions());
  }

  /**
   * Can be called at any time, as it returns when there is no preview.
   */
  disablePreviewMode(): void {
    const viewState = this.viewState();
    if (!viewState) return;
    // Cleared before the canvas gets its old size back, so the panel's effect finds the preview
    // over and doesn't take the restored size for an image size.
    this.viewState.set(undefined);
    this.store.dispatch([
      new SetLeftColumnCollapsed(false),
      new SetOutlineLeftViewArea(false),
      new SetLabelScale(viewState.labelScale),
    ]);
    this.labelsService.hidden.set(false);
    this.studioCanvasService.setCanvasSize(viewState.canvasSize);
  }

  /**
   * A user without stored options gets the defaults, and so does a broken field.
   */
  readSnapshotOptions(): ImageDownloadOptions {
    return readImageDownloadOptions(this.readAllOptions()[this.getUserId()]);
  }

  /**
   * The users' options share one storage key, so the other entries are written back along with the
   * changed one.
   */
  writeSnapshotOptions(options: ImageDownloadOptions): void {
    this.storageService.setLocalItem(LocalStorageKey.SnapshotOptions, {
      ...this.readAllOptions(),
      [this.getUserId()]: options,
    });
  }

  /**
   * Shows the options on the canvas without saving them. The panel calls it after each applied
   * change, and `enablePreviewMode` once at the start.
   */
  syncSnapshotOptionsToScene({ labelsDisabled, labelScale, dimensions }: ImageDownloadOptions): void {
    // The labels' own flags stay as they are: undo would bring back one that was deleted while it was hidden.
    this.labelsService.hidden.set(labelsDisabled);
    this.store.dispatch(new SetLabelScale(labelScale));
    // The area's size may have fractions, which the choice "Viewport Size" has lost.
    const { viewportWidth, viewportHeight } = this.enginePosition();
    // With a viewport of 1000.5 x 600 the choice reads 1001 x 600; the canvas then gets 1000.5,
    // the real width of the area.
    if (deepEqual(dimensions, this.viewportSizeOption().dimensions))
      this.studioCanvasService.setCanvasSize(viewportWidth, viewportHeight);
    else this.studioCanvasService.setCanvasSize(dimensions.width, dimensions.height);
  }

  /**
   * Works with or without a preview. A failure rejects the promise after the canvas has been
   * uncloaked, and callers pass it on.
   */
  async takeSnapshot({ dimensions, imageType, labelScale, labelsDisabled }: ImageDownloadOptions): Promise<Blob> {
    const { store, snapshotService } = this;
    const background = getSnapshotBackground(
      imageType,
      store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterBackground),
    );
    // The scale the canvas has right now, which in the preview is the previewed one. The snapshot
    // receives it along with the scale wanted in the image.
    const originalLabelsScale = store.selectSnapshot(LabelsState.getLabelScale);
    // Storage holds text, hence the comparison with "true". In production the entry has no effect,
    // because the first condition already fails.
    const hidesLogo =
      !environment.production && this.storageService.getLocalItem(LocalStorageKey.DisableCopyright) === "true";
    try {
      // In the preview the canvas already shows the image's size and labels, so it isn't cloaked.
      // The call is inside the `try`, so the canvas is uncloaked even if cloaking fails halfway.
      if (!this.previewMode()) await snapshotService.cloakCanvas(background);
      // The `await` matters: returning the bare promise would run `finally`, and uncloak the
      // canvas, before the snapshot is finished.
      return await firstValueFrom(
        snapshotService.takeSnapshot({
          ...roundToPixels(dimensions),
          background,
          imageType,
          forceResize: true,
          includeLabels: !labelsDisabled && { originalLabelsScale, snapshotLabelsScale: labelScale },
          copyrightEnabled: !hidesLogo,
          copyrightImagePath: snapshotService.getLogoFromBackground(background).logo_url,
        }),
      );
    } finally {
      snapshotService.uncloakCanvas();
    }
  }

  /**
   * The file name is settled before the snapshot starts, so switching the chapter in the meantime
   * doesn't change it.
   */
  async downloadSnapshot(options: ImageDownloadOptions): Promise<void> {
    const name = ImageUtils.createModelFileName(
      this.store.selectSnapshot(StoryState.getStory)?.displayName,
      this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter)?.displayName,
      imageMimeExtensions[options.imageType],
    );
    await firstValueFrom(ImageUtils.exportImage(await this.takeSnapshot(options), options.imageType, name));
  }

  /**
   * Hands over the promise of the link instead of awaiting it, so the clipboard service is called
   * before the image exists. Browsers tie clipboard access to a recent user action, and making and
   * saving the image takes time.
   */
  async copyLink(options: ImageDownloadOptions): Promise<boolean> {
    const copied = await this.clipboardService.copyWhenReady(this.createLink(options), "url");
    await this.messages.show(
      copied
        ? $localize`Successfully copied image URL to clipboard.`
        : $localize`Unable to copy image URL to clipboard.`,
    );
    // A false result has already been reported to the user, so callers needn't show another
    // message.
    return copied;
  }

  async copyEmbed(options: ImageDownloadOptions): Promise<boolean> {
    const copied = await this.clipboardService.copyWhenReady(this.createEmbedCode(options), "embed");
    await this.messages.show(
      copied
        ? $localize`Successfully copied image embed code to clipboard.`
        : $localize`Unable to copy image embed code to clipboard.`,
    );
    return copied;
  }

  /**
   * The image is taken before the publish service is loaded, so it shows the view as it was when
   * the copy began.
   */
  private async createLink(options: ImageDownloadOptions): Promise<string> {
    const image = await this.takeDataUrl(options);
    return (await this.publishService()).saveUserImage(image, imageMimeExtensions[options.imageType]);
  }

  private async createEmbedCode(options: ImageDownloadOptions): Promise<string> {
    const { store } = this;
    const model = store.selectSnapshot(BookmarksSelectors.getSelectedBookmark);
    // Checked before the snapshot, so a missing model fails early and leaves the canvas untouched.
    if (!model) throw new Error("The image's embed code needs a selected model to link to.");
    const image = await this.takeDataUrl(options);
    return (await this.publishService()).getPublishImageCode(
      model,
      store.selectSnapshot(PublishState.getWidgetURL),
      image,
      imageMimeExtensions[options.imageType],
      store.selectSnapshot(AuthState.getUserLanguage),
      store.selectSnapshot(AuthState.getSelectedUserApp),
    );
  }

  /**
   * Encodes the Blob as text, the form in which both publish calls receive the image.
   */
  private async takeDataUrl(options: ImageDownloadOptions): Promise<string> {
    return firstValueFrom(ImageUtils.blobToBase64(await this.takeSnapshot(options)));
  }

  /**
   * Without a profile the options go into one entry shared by everyone who isn't signed in on this
   * browser.
   */
  private getUserId(): string {
    return this.store.selectSnapshot(AuthState.getUserProfile)?.eid ?? "";
  }

  /**
   * Text, numbers and arrays count as nothing stored. Null passes the `typeof` check, but
   * spreading it gives an empty object as well. The result is a fresh copy, and its entries are
   * still unchecked, which is the task of `readImageDownloadOptions`.
   */
  private readAllOptions(): Record<string, Partial<ImageDownloadOptions> | undefined> {
    const stored = this.storageService.getLocalJSON(LocalStorageKey.SnapshotOptions);
    return typeof stored === "object" && !Array.isArray(stored) ? { ...stored } : {};
  }
}
