/*
 * Works out an iframe's URL and layout from the inputs, then keeps the widget in it in step with
 * the settings by messages. After the first render it measures the area and creates one client,
 * which lasts through reloads of the frame. Each connection discards the old driver, and the ready
 * event that follows builds a new one and gives it the current settings; later changes reach that
 * driver through an effect. Camera events are compared with the camera that the widget had when it
 * became ready.
 */
import {
  Component,
  DestroyRef,
  type ElementRef,
  afterNextRender,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { DeviceType } from "@app/core/view/publish.records";
import type { WidgetOptions } from "@app/core/view/view-ui.records";
import type { CameraLocation, Point } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import type { Bookmark } from "@app/story/open/bookmark";
import type { Theme } from "@app/ui/forms/control-size";
import { Store } from "@ngxs/store";
import { Observable, debounceTime } from "rxjs";
import { XanduAPI } from "../../embed-client/xandu-api";
import { PublishService } from "../publish.service";
import { PublishState } from "../publish.state";
import { getPublisher } from "../publisher";
import { defaultScreenPreset } from "../screen-presets";
import type { EmbedBackground, WidgetEmbedSettings } from "./embed-settings";
import { EmbedSrcDirective } from "./embed-src.directive";
import { type Size, deviceFrames, getPreviewLayout } from "./preview-layout";
import { WidgetDriver, convertWidgetOptionsToDisplayParams } from "./widget-driver";

interface WidgetCamera {
  position: Point;
  target: Point;
  up: Point;
}

/** Milliseconds. */
const RESIZE_PAUSE = 50;
/** Decimals in which cameras are compared: the widget's events carry floating-point noise. */
const CAMERA_DIGITS = 3;

const toLocation = ({ position, target, up }: WidgetCamera): CameraLocation => ({ eye: position, look: target, up });

/** Shows a widget as a visitor of an embedding page would see it, and drives it through the embed API. */
@Component({
  selector: "app-embed-viewer",
  imports: [EmbedSrcDirective],
  templateUrl: "./embed-viewer.component.html",
  styleUrl: "./embed-viewer.component.css",
  host: { "[class.dark]": "theme() === 'dark'" },
})
export class EmbedViewerComponent {
  readonly model = input<Bookmark>();
  /** The widget's URL, in place of a model. */
  readonly url = input<string | null>();
  readonly device = input<DeviceType | `${DeviceType}`>();
  readonly options = input<WidgetEmbedSettings | null>();
  readonly theme = input<Theme>("light");
  readonly compact = input(false, { transform: booleanAttribute });
  /** The widget's camera, or null while it stands where the model started. */
  readonly cameraUpdated = output<CameraLocation | null>();

  /** Both are known once the widget has loaded the model. */
  readonly allVisibilityLayers = signal<unknown[][]>([]);
  readonly variantSchemas = signal<Record<string, object | undefined>>({});

  readonly convertWidgetOptionsToDisplayParams = convertWidgetOptionsToDisplayParams;

  private readonly store = inject(Store);
  private readonly publishService = inject(PublishService);
  private readonly cameraService = inject(CameraService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly area = viewChild.required<ElementRef<HTMLElement>>("area");

  /**
   * Made after the first render and kept through reloads of the frame, unlike the driver.
   */
  private client?: XanduAPI;
  /** There while the widget is ready. */
  private driver?: WidgetDriver;
  /**
   * Unset from each connection until the widget has told its camera; no camera is reported in
   * between.
   */
  private startingCamera?: CameraLocation;

  /**
   * Zero until the first measurement, so a layout that is scaled to fit has scale 0 until then.
   */
  private readonly areaSize = signal<Size>({ width: 0, height: 0 });
  /**
   * Follows the input but can also be set by `updateViewer`. A null or undefined input keeps the
   * last settings, even ones set by hand, so the preview doesn't fall back to the defaults.
   */
  private readonly settings = linkedSignal<WidgetEmbedSettings | null | undefined, WidgetEmbedSettings | undefined>({
    source: this.options,
    computation: (options, previous) => options ?? previous?.value,
  });

  /**
   * An empty `url` counts as none and the model is used. Building the model's URL is untracked, so
   * that signals read on the way can't change `src` and thereby reload the frame.
   */
  protected readonly src = computed(() => {
    const model = this.model();
    return this.url() || (model && untracked(() => this.getModelUrl(model)));
  });
  protected readonly deviceType = computed(() => (this.device() ?? DeviceType.Desktop) as DeviceType);
  protected readonly layout = computed(() => {
    const { dimensions = defaultScreenPreset.dimensions, scalable = true } = this.settings() ?? {};
    return getPreviewLayout(this.areaSize(), this.deviceType(), dimensions, scalable);
  });
  /**
   * A tablet in an area of 417 by 597 has scale 0.5, so its label gives 834x1194 at 50%. Desktop
   * has no frame, and its label gives the percentage alone.
   */
  protected readonly zoomLabel = computed(() => {
    const percentage = Math.round(this.layout().scale * 100);
    const frame = deviceFrames[this.deviceType()];
    if (!frame) return $localize`Displayed at ${percentage}:percentage:%`;
    const name = this.deviceType() === DeviceType.Tablet ? $localize`Tablet` : $localize`Phone`;
    return $localize`${name}:device: (${frame.width}:width:x${frame.height}:height: resolution) displayed at ${percentage}:percentage:%`;
  });
  /** The grey bars that stand for a page's text below the widget: each one's width, by paragraph. */
  protected readonly paragraphs = [
    ["160px"],
    ["100%", "100%", "100%", "50%"],
    ["100%", "100%", "100%", "100%", "33%"],
    ["100%", "100%", "100%", "100%", "50%"],
  ];

  constructor() {
    // Settings that arrive before the widget is ready find no driver here; `handleReady` applies
    // them later. The driver call is untracked, so this runs again for new settings only.
    effect(() => {
      const settings = this.settings();
      if (settings) untracked(() => this.driver?.apply(settings));
    });
    // The required view child `area` can't be read before the view has been rendered.
    afterNextRender(() => {
      this.followAreaSize();
      this.connect();
    });
    // Stopping the driver cancels its pending animation frame, so the rotation sends nothing
    // through a destroyed client.
    this.destroyRef.onDestroy(() => {
      this.driver?.stop();
      this.client?.destroy();
    });
  }

  /**
   * The copy gives the signal a new reference, so an object that the caller changed in place is
   * still noticed and applied.
   */
  updateViewer(settings: WidgetEmbedSettings): void {
    this.settings.set({ ...settings });
  }

  /**
   * Goes straight to the driver and isn't kept in `settings`: without a driver it does nothing,
   * and a reloaded widget gets only what `settings` holds.
   */
  setViewerUIConfig(options?: Partial<WidgetOptions>): void {
    if (options) this.driver?.setUIConfig(options);
  }

  /** Emits the widget's image as a data URL, or null when the widget can't take one. */
  takeSnapshot(fileType = "jpeg", params: object = {}): Observable<string | null> {
    // Nothing is asked for until someone subscribes, and each subscription asks for an image of
    // its own.
    return new Observable((subscriber) => {
      const answer = (image: string | null) => {
        subscriber.next(image);
        subscriber.complete();
      };
      const { width, height } = this.settings()?.dimensions ?? {};
      // `params` is spread last, so a caller can override the size and the file type. Before the
      // first render there is no client, and the subscriber gets null at once.
      if (this.client) this.client.send("ui.snapshot", { width, height, fileType, ...params }, answer);
      else answer(null);
    });
  }

  /** The widget starts with the default options; the chosen ones follow through the embed API. */
  private getModelUrl(model: Bookmark): string {
    const path = this.store.selectSnapshot(PublishState.getWidgetURL);
    const publisher = { ...getPublisher(this.store), app: null };
    const url = this.publishService.getWidgetURL(model, path, null, null, null, publisher);
    // Joined with `&`, which needs a URL that already has a query.
    return `${url}&ui-fadeout=0`;
  }

  private followAreaSize(): void {
    const element = this.area().nativeElement;
    const measure = () => this.areaSize.set({ width: element.clientWidth, height: element.clientHeight });
    // Wrapping the observer lets the unsubscription on destroy disconnect it as well.
    const resizes = new Observable<void>((subscriber) => {
      const observer = new ResizeObserver(() => subscriber.next());
      observer.observe(element);
      return () => observer.disconnect();
    });
    // A burst of resizes leads to one measurement, 50 ms after the last of them.
    const subscription = resizes.pipe(debounceTime(RESIZE_PAUSE)).subscribe(measure);
    this.destroyRef.onDestroy(() => subscription.unsubscribe());
    // The first measurement is taken directly, so the layout doesn't have to wait for the pause.
    measure();
  }

  private connect(): void {
    const client = new XanduAPI({
      iframeId: "embed-viewer-frame",
      // Also after a reload of the frame, whose new viewer knows nothing of the settings.
      onConnected: () => {
        // The old driver's rotation would otherwise go on sending steps to the newly loaded page.
        this.driver?.stop();
        // Without a starting camera `reportCamera` stays silent, so the new widget isn't compared
        // with the old one's start.
        this.driver = this.startingCamera = undefined;
        // Registered anew for each connection, because `once` hears a single event.
        client.once("xandu.ready", () => this.handleReady(client));
      },
    });
    client.on("camera.updated", (camera: WidgetCamera) => this.reportCamera(toLocation(camera)));
    this.client = client;
  }

  private handleReady(client: XanduAPI): void {
    // Two connections before a ready event leave two listeners waiting. The first one creates the
    // driver, and this check turns the second away.
    if (this.destroyRef.destroyed || this.driver) return;
    const isQuizModel = this.model()?.viewMode === BookmarkViewMode.Quiz;
    const driver = new WidgetDriver((name, params) => void client.send(name, params), isQuizModel);
    this.driver = driver;
    client.send("camera.info", (camera: WidgetCamera) => {
      // The frame may have been reloaded since.
      if (this.destroyRef.destroyed || this.driver !== driver) return;
      // Rounded like the cameras it will be compared with: a start at 1 and a later 1.0001 both
      // become 1.
      this.startingCamera = this.cameraService.roundCamera(toLocation(camera), CAMERA_DIGITS);
      // Tells the parent that the widget stands at its start, which also clears a camera reported
      // before a reload.
      this.cameraUpdated.emit(null);
      driver.allowRotation();
    });
    // Asked before the settings are applied, which may replace it.
    client.send("ui.getBackground", (background: Omit<EmbedBackground, "colors"> & { colors: number[][] }) =>
      driver.rememberBackground({ ...background, colors: background.colors.flat() }),
    );
    const settings = this.settings();
    // Without settings nothing is sent now; the effect in the constructor applies them when they
    // come.
    if (settings) driver.apply(settings);
    client.send("scene.getLayers", (layers: unknown[][] | null) => this.allVisibilityLayers.set(layers ?? []));
    client.send("scene.getVariantSchemas", (schemas: Record<string, object> | null) =>
      this.variantSchemas.set(schemas ?? {}),
    );
  }

  private reportCamera(camera: CameraLocation): void {
    // Camera events that come before the answer to `camera.info` are dropped, since there is
    // nothing to compare them with.
    if (!this.startingCamera || this.destroyRef.destroyed) return;
    const rounded = this.cameraService.roundCamera(camera, CAMERA_DIGITS);
    // Rounding serves the comparison only; the parent gets the camera in full precision.
    this.cameraUpdated.emit(this.cameraService.areCamerasEqual(rounded, this.startingCamera) ? null : camera);
  }
}
