/*
 * Composes pictures of the 3D view from the bottom up: background, engine canvas, labels, extra
 * layers, logo. Taking a snapshot and cloaking the live canvas both run this composition through
 * one queue, because it may resize the live canvas and rescale the live labels for a while.
 * Whatever it changes on the page is put back before the layers are drawn. The whiteboard canvas
 * and the annotation element are only kept here for others to fetch; a picture shows them only if
 * they come in as layers.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { defer, from, type Observable, switchMap } from "rxjs";
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import { AppConfigState } from "@app/core/environment/app-config.state";
import { getViewerLogo, type LogoEntry } from "@app/core/environment/logo-config";
import { SetLabelScale } from "../labels/labels.actions";
import { LabelsService } from "../labels/labels.service";
import { ColorUtils } from "@app/core/color/color-utils";
import { ImageUtils } from "@app/ui/images/image-utils";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { createCanvas, cropCanvas, drawBackground, loadLogo, placeLogo, type Rectangle } from "./snapshot-drawing";
import { defaultSnapshotConfig, type SnapshotConfig } from "./snapshot.records";

type Canvas = HTMLCanvasElement;

/**
 * `requestAnimationFrame` serves as the promise's executor: it receives `resolve` as its callback
 * and calls it in the next frame.
 */
function nextFrame(): Promise<unknown> {
  return new Promise(requestAnimationFrame);
}

/** Still pictures of the 3D view with background, labels and logo. */
@Injectable({ providedIn: "root" })
export class SnapshotService {
  private readonly store = inject(Store);
  private readonly rendererService = inject(EngineRendererService);
  private readonly labelsService = inject(LabelsService);

  /**
   * Set only while a cloak is on the page.
   */
  private canvasCloak?: HTMLElement;
  private drawCanvas?: Canvas | null;
  private annotateElement?: HTMLElement | null;
  /** Pictures change the one live canvas, so each waits for the one before. */
  private previous: Promise<unknown> = Promise.resolve();

  /** The whiteboard's drawing, for pictures that include it. */
  getDrawCanvas(): Canvas | null | undefined {
    return this.drawCanvas;
  }

  setDrawCanvas(canvas: Canvas | null): void {
    this.drawCanvas = canvas;
  }

  getAnnotateElement(): HTMLElement | null | undefined {
    return this.annotateElement;
  }

  setAnnotateElement(element: HTMLElement | null): void {
    this.annotateElement = element;
  }

  /** The viewer's logo in the variant that reads well on the background. */
  getLogoFromBackground({ colors }: BackgroundGradient): LogoEntry {
    // Only the red, green and blue of the gradient's first color decide; its alpha and the second
    // color don't count.
    const config = this.store.selectSnapshot(AppConfigState.getViewLogoConfig);
    return getViewerLogo(config, "full", ColorUtils.isLight(colors.slice(0, 3)) ? "color" : "white");
  }

  takeSnapshot(config: Partial<SnapshotConfig>): Observable<Blob> {
    // A key that is passed as undefined still overrides its default.
    const full = { ...defaultSnapshotConfig, ...config };
    // Nothing happens before a subscription, and each subscription queues a new picture. Encoding
    // comes after the queued task, so the next picture needn't wait for it.
    return defer(() => from(this.enqueue(() => this.compose(full)))).pipe(
      switchMap((picture) => ImageUtils.canvasToBlob(picture, full.imageType, full.imageQuality)),
    );
  }

  /** Covers the live canvas with a picture of itself while the canvas changes its size. */
  async cloakCanvas(background: BackgroundGradient): Promise<void> {
    const { canvas } = this.rendererService;
    const { parentElement } = canvas;
    if (!parentElement) return;
    // The size on the page, not the canvas's own pixels. If the canvas has at least as many, the
    // picture is scaled from it without a resize.
    const { width, height } = canvas.getBoundingClientRect();
    const config = { ...defaultSnapshotConfig, width, height, background };
    const picture = await this.enqueue(() => this.compose(config));
    picture.style.cssText =
      `display: block; width: ${width}px; height: ${height}px; ` +
      "position: absolute; top: 50%; left: 50%; transform: translate(-50%, -50%)";
    const cloak = document.createElement("div");
    cloak.style.cssText =
      "display: block; width: 100%; height: 100%; position: absolute; top: 0; z-index: 2; " +
      "pointer-events: none; background-color: rgb(203, 213, 225)";
    cloak.append(picture);
    // The old cloak goes only now that the new one is ready. This also has to precede the
    // assignment below, since it clears the field.
    this.uncloakCanvas();
    // Beside the parent rather than inside it, so that the cloak's 100% doesn't refer to the
    // element whose size changes.
    parentElement.after(cloak);
    this.canvasCloak = cloak;
  }

  uncloakCanvas(): void {
    this.canvasCloak?.remove();
    this.canvasCloak = undefined;
  }

  /**
   * Runs the task once the one before has settled, and hands its result or error to the caller. A
   * task must not wait for another that it enqueues itself: that one would wait for it in turn.
   */
  private enqueue<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = this.previous.then(task, task);
    // The queue keeps a version that never rejects, so one failed picture doesn't block or fail
    // the next.
    this.previous = result.catch(() => undefined);
    return result;
  }

  private async compose(config: SnapshotConfig): Promise<Canvas> {
    const [base, context] = createCanvas(config.width, config.height);
    drawBackground(context, config.background);
    // Must finish before the layers start: until then the live canvas and labels may have the
    // picture's size and scale.
    await this.drawEngine(context, config);
    const layers = await Promise.all(config.layers.map((layer) => this.toLayer(layer, config)));
    // The sizes of the live canvas and the labels are back: show it as it was.
    this.rendererService.forceRenderFrame();
    const picture = ImageUtils.combineCanvasElements([base, ...layers]);
    // Last, so that no layer covers the logo.
    if (config.copyrightEnabled) await this.drawLogo(picture, config);
    return picture;
  }

  private async toLayer(layer: HTMLElement, { width, height }: SnapshotConfig): Promise<Canvas> {
    // A canvas is used directly; another element is first rendered to one. Both are then fitted to
    // the picture's size.
    const canvas = layer instanceof HTMLCanvasElement ? layer : await ImageUtils.elementToCanvas(layer, true);
    return ImageUtils.fitCanvas(canvas, width, height);
  }

  private async drawEngine(context: CanvasRenderingContext2D, config: SnapshotConfig): Promise<void> {
    const { canvas } = this.rendererService;
    const { width, height, forceResize, crop } = config;
    const differs = width !== canvas.width || height !== canvas.height;
    const isLarger = width > canvas.width || height > canvas.height;
    // Scaling down uses the pixels at hand; only a picture that exceeds the canvas on a side is
    // drawn anew. For a canvas of 1600 × 900, a picture of 800 × 450 is scaled and one of 1600 ×
    // 1000 redrawn; `forceResize` redraws the smaller one too.
    if (forceResize ? differs : isLarger) await this.canvasToImageWithResize(context, config);
    else await this.canvasToImage(context, config, cropCanvas(canvas, config, crop));
  }

  /**
   * Gives the live canvas exactly the picture's size for one drawing. The crop setting has no
   * effect here, as the whole canvas is the picture.
   */
  private async canvasToImageWithResize(context: CanvasRenderingContext2D, config: SnapshotConfig): Promise<void> {
    const { canvas } = this.rendererService;
    const { width, height } = config;
    const style = canvas.parentElement?.style;
    // The parent's inline styles are kept as they are, so a side that had none goes back to having
    // none.
    const before = { width: canvas.width, height: canvas.height, styles: [style?.width, style?.height] };
    try {
      Object.assign(canvas, { width, height });
      if (style) Object.assign(style, { width: `${width}px`, height: `${height}px` });
      await this.canvasToImage(context, config, { x: 0, y: 0, width, height });
    } finally {
      // Runs after a failure too, or the page would keep the picture's size. Setting a canvas's
      // size also clears it, which is why `compose` renders another frame afterwards.
      Object.assign(canvas, { width: before.width, height: before.height });
      if (style) Object.assign(style, { width: before.styles[0], height: before.styles[1] });
    }
  }

  private async canvasToImage(
    context: CanvasRenderingContext2D,
    config: SnapshotConfig,
    part: Rectangle,
  ): Promise<void> {
    const { canvas } = this.rendererService;
    // A resize has just blanked the canvas, so a frame is rendered first and copied at once, with
    // no await between.
    this.rendererService.forceRenderFrame();
    drawScaled(context, canvas, part);
    const labels = await this.drawLabels(config);
    // The labels' element is as large as the canvas on the page, whose pixels may be finer.
    if (labels) drawScaled(context, labels, scale(part, labels.width / canvas.width, labels.height / canvas.height));
  }

  private async drawLabels({ includeLabels }: SnapshotConfig): Promise<Canvas | undefined> {
    const container = this.labelsService.getLabelContainer();
    if (!includeLabels || !container) return undefined;
    // A plain `true` draws the labels at the scale they have.
    const scales = typeof includeLabels === "object" ? includeLabels : undefined;
    const isRescaled = scales && scales.originalLabelsScale !== scales.snapshotLabelsScale;
    try {
      if (isRescaled) {
        this.store.dispatch(new SetLabelScale(scales.snapshotLabelsScale));
        // One frame for the new scale to reach the page, besides the one below that every capture
        // waits for.
        await nextFrame();
      }
      await nextFrame();
      // The await matters: without it the old scale would return before the capture is done.
      return await ImageUtils.elementToCanvas(container, true);
    } finally {
      // Goes back to the scale the caller named, not one read from the store, so the caller must
      // pass the current one.
      if (isRescaled) this.store.dispatch(new SetLabelScale(scales.originalLabelsScale));
    }
  }

  private async drawLogo(picture: Canvas, config: SnapshotConfig): Promise<void> {
    // A logo that fails to load costs only the logo; the picture is still delivered.
    try {
      const logo = await loadLogo(config.copyrightImagePath);
      const { x, y, width, height } = placeLogo(picture, logo, config);
      picture.getContext("2d")?.drawImage(logo, x, y, width, height);
    } catch (error) {
      console.warn("The picture has no logo: it could not be loaded", error);
    }
  }
}

/**
 * Translates a part of the engine's canvas to the labels' canvas. With 1600 × 900 against 800 ×
 * 450 both factors are 0.5, so a part at x 350 and 900 wide becomes x 175 and 450 wide.
 */
function scale({ x, y, width, height }: Rectangle, factorX: number, factorY: number): Rectangle {
  return { x: x * factorX, y: y * factorY, width: width * factorX, height: height * factorY };
}

/** Draws part of a canvas over the whole picture. */
function drawScaled(context: CanvasRenderingContext2D, source: Canvas, { x, y, width, height }: Rectangle): void {
  const { canvas } = context;
  context.drawImage(source, x, y, width, height, 0, 0, canvas.width, canvas.height);
}
