import { HttpClient } from "@angular/common/http";
import { inject, Injectable, Injector } from "@angular/core";
import { toObservable } from "@angular/core/rxjs-interop";
import { filter, firstValueFrom, type Observable, ReplaySubject, Subject } from "rxjs";
import type {
  AssetServer,
  EngineOptions,
  GPUCapabilities,
  KestrovaneChapter,
  KestrovaneEngine,
  StoryDocument,
} from "@engine";
import { environment } from "@app/core/environment/environment";
import { JSON_HEADERS } from "@app/core/http/json-headers";
import { ErrorType } from "@app/core/environment/shared-enums";
import { isMissingCode } from "@app/core/util/missing-code";
import { SessionStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import type { EventData } from "@app/core/events/event-hub";
import type { EngineEventPayloads } from "./engine-event-payloads";
import { type PropertyMap, setCameraProperties, setFogProperties } from "./scene/chapter-properties";
import { type ChapterLoadProgress, EngineEvent } from "./engine-event";
import { EngineEventService } from "./engine-event.service";
import { engineLibrary, loadEngineLibrary } from "./engine-library";
import { ErrorRedirectService, UNREACHABLE } from "./error-redirect.service";
import {
  createGpuAnalytic,
  createGpuErrorEvent,
  GPU_ANALYTIC_PATH,
  GPU_ERROR_PATH,
  type GpuAnalytic,
  toErrorRecord,
} from "./gpu-analytics";
import { FirstPictureService } from "./loading/first-picture.service";
import { getLocalBaseDirectory, getRequiresFileExtensions } from "./page-globals";
import { TweenTracker } from "./animation/tween-tracker";

/** The one owner of the 3D engine and its asset server. */
@Injectable({ providedIn: "root" })
export class EngineService {
  private readonly errorRedirectService = inject(ErrorRedirectService);
  private readonly storageService = inject(StorageService);
  private readonly eventService = inject(EngineEventService);
  private readonly http = inject(HttpClient);
  private readonly injector = inject(Injector);

  gpuCapabilities?: GPUCapabilities;
  gpuAnalytic?: GpuAnalytic;
  errorLogged = false;
  readonly events = new Map<EngineEvent, Observable<unknown>>();

  private currentEngine: KestrovaneEngine | null = null;
  private currentServer: AssetServer | null = null;
  private element: HTMLElement | null = null;
  private tweenTracker?: TweenTracker;
  private createAssetServer?: (baseDirectory: string) => AssetServer;
  private capabilities?: Promise<GPUCapabilities>;
  private readonly engines = new ReplaySubject<KestrovaneEngine | null>(1);
  private readonly destroyed = new Subject<void>();

  /** Emits each new engine; a late subscriber gets the current one. */
  readonly engineCreated$ = this.engines.pipe(filter((engine) => engine !== null));
  /** Emits just before the engine is destroyed. */
  readonly engineDestroyed$ = this.destroyed.asObservable();

  constructor() {
    for (const name of Object.values(EngineEvent)) this.events.set(name, this.eventService.getEvent(name));
    this.engineCreated$.subscribe((engine) => {
      this.getGPUCapabilities(engine).then(
        (report) => (this.gpuCapabilities = report),
        (error: unknown) => console.warn("The GPU's abilities could not be read", error),
      );
    });
    this.initEngineErrorHandling();
  }

  get engine(): KestrovaneEngine | null {
    return this.currentEngine;
  }

  get server(): AssetServer | null {
    return this.currentServer;
  }

  get serverBaseDirectory(): string {
    return getLocalBaseDirectory();
  }

  /** The 3D view's container, to which popups are anchored. */
  getElement(): HTMLElement | null {
    return this.element;
  }

  setElement(element: HTMLElement | null): void {
    this.element = element;
  }

  getEvent<Name extends EngineEvent>(name: Name): Observable<EngineEventPayloads[Name]> {
    return this.events.get(name) as Observable<EngineEventPayloads[Name]>;
  }

  fireEvent<Name extends EngineEvent>(name: Name, ...data: EventData<EngineEventPayloads[Name]>): void {
    this.eventService.fireEvent(name, ...data);
  }

  /** Loads what `initEngine` needs. */
  async loadLibrary(): Promise<void> {
    const [{ createAssetServer }, { registerEngineWorkers }] = await Promise.all([
      import("./assets/asset-server"),
      import("./assets/engine-workers"),
      loadEngineLibrary(),
    ]);
    this.createAssetServer = createAssetServer;
    registerEngineWorkers();
  }

  /** Creates the asset server and the engine. Returns null, and redirects to the error page, when WebGL fails. */
  initEngine(options: Omit<EngineOptions, "baseUrl">): KestrovaneEngine | null {
    this.createServerInstance();
    this.createEngineInstance(options);
    this.fireEvent(EngineEvent.Loaded);
    return this.currentEngine;
  }

  destroyEngine(): void {
    if (this.currentEngine) {
      this.engines.next(null);
      this.destroyed.next();
      this.tweenTracker?.destroy();
      this.currentEngine.destroy();
      this.currentEngine = null;
    }
    this.currentServer?.destroy();
    this.currentServer = null;
  }

  /** Ends the open story and its requests, for which the next one would wait. */
  clearStory(): void {
    const { currentEngine: engine } = this;
    if (!engine) return;
    engine.setStory();
    this.currentServer?.destroy();
    this.currentServer = null;
    engine.server = this.createServerInstance();
  }

  setStory(story: StoryDocument): void {
    const { currentEngine: engine, currentServer: server } = this;
    engine?.setStory(story);
    if (environment.offline && server) {
      const requiresFileExtensions = getRequiresFileExtensions();
      Object.assign(server, { moduleId: story.moduleId });
      if (requiresFileExtensions !== undefined) Object.assign(server, { requiresFileExtensions });
    }
    for (const chapter of engine?.story?.chapters ?? []) {
      chapter.on("progress", () => {
        const progress: ChapterLoadProgress = { chapterId: chapter.id, chapterProgress: chapter.loadProgress };
        this.fireEvent(EngineEvent.AssetsLoadProgress, progress);
      });
    }
  }

  /** Applies fog and camera settings to the active chapter, as long as it is shown. */
  setProperties(properties: PropertyMap): void {
    const { renderer, story } = this.currentEngine ?? {};
    const chapter = story?.activeChapter;
    if (!renderer || !story || !chapter) return;
    setFogProperties(renderer, chapter, properties);
    setCameraProperties(renderer, chapter, story.cameraController, properties);
  }

  getWEBGLInfo(): Record<string, unknown> | undefined {
    return this.gpuCapabilities?.webgl?.params;
  }

  /** Resolves after the first picture, which would otherwise wait for dozens of questions to the GPU. */
  getGPUCapabilities(engine: KestrovaneEngine): Promise<GPUCapabilities> {
    return (this.capabilities ??= this.waitForFirstPicture().then(() => engine.renderer.getGPUCapabilities()));
  }

  /** Posts the GPU capability report, once per browser session. */
  async initAnalytics(productType: string, productKey: string, credentialType?: string, credentialId?: string) {
    this.gpuAnalytic = createGpuAnalytic(productType, productKey, credentialType, credentialId);
    const engine = await firstValueFrom(this.engineCreated$);
    const report = await this.getGPUCapabilities(engine);
    this.gpuAnalytic = { ...this.gpuAnalytic, gpu_data: { ...report } };
    if (this.storageService.getSessionItem(SessionStorageKey.GPUAnalyticsStored)) return;
    try {
      await this.sendAnalytic(this.gpuAnalytic);
      this.storageService.setSessionItem(SessionStorageKey.GPUAnalyticsStored, Date.now());
    } catch {
      // Nobody waits for this report; the next start in this session tries again.
    }
  }

  private waitForFirstPicture(): Promise<boolean> {
    // Injected only now: its patience begins with the first 3D view.
    const { isPast } = this.injector.get(FirstPictureService);
    const past = toObservable(isPast, { injector: this.injector }).pipe(filter(Boolean));
    return firstValueFrom(past, { defaultValue: true });
  }

  private async sendAnalytic(analytic: GpuAnalytic): Promise<void> {
    const body = JSON.stringify(analytic);
    if (environment.offline) {
      // Without a domain the path's first part would be taken for the host.
      if (!environment.assetDomain) return;
      const url = `https://${environment.assetDomain}${GPU_ANALYTIC_PATH}`;
      await fetch(url, { method: "POST", mode: "no-cors", headers: JSON_HEADERS, body });
    } else {
      const options = { headers: JSON_HEADERS, responseType: "text" } as const;
      await firstValueFrom(this.http.post(GPU_ANALYTIC_PATH, body, options));
    }
  }

  private createServerInstance(): AssetServer {
    if (this.currentServer) throw new Error("Websocket server already exists");
    if (!this.createAssetServer) throw new Error("The engine's code isn't loaded yet: wait for loadLibrary() first.");
    return (this.currentServer = this.createAssetServer(this.serverBaseDirectory));
  }

  private createEngineInstance(options: Omit<EngineOptions, "baseUrl">): void {
    if (this.currentEngine) throw new Error("Engine is already instantiated");
    if (!this.currentServer) return;
    try {
      const { KestrovaneEngine } = engineLibrary();
      const engine = new KestrovaneEngine(this.currentServer, { ...options, baseUrl: getLocalBaseDirectory() });
      this.currentEngine = engine;
      this.initEngineTickEvent(engine);
      this.initTweenVisibilityEvent(engine);
      engine.on<KestrovaneChapter>("previewchapter", (chapter) =>
        this.fireEvent(EngineEvent.ChapterPreviewed, chapter),
      );
      this.engines.next(engine);
    } catch (error) {
      this.currentEngine = null;
      this.fireEvent(EngineEvent.XanduError, error || new Error("There was an error creating the engine"));
    }
  }

  private initEngineTickEvent(engine: KestrovaneEngine): void {
    const tick = (time: number): void => this.fireEvent(EngineEvent.Tick, time);
    engine.renderer.on("animate", tick);
    engine.on("destroy", () => engine.renderer.off("animate", tick));
  }

  private initTweenVisibilityEvent(engine: KestrovaneEngine): void {
    this.tweenTracker = new TweenTracker(engine, this.eventService);
  }

  private initEngineErrorHandling(): void {
    this.getEvent(EngineEvent.XanduError).subscribe((error) => {
      if (error) this.handleFatalEngineErrors(error);
    });
  }

  private handleFatalEngineErrors(error: unknown): void {
    if (isMissingCode(error)) {
      this.errorRedirectService.redirectToErrorPage(ErrorType.Content, UNREACHABLE);
      return;
    }
    const record = toErrorRecord(error);
    if (!this.errorLogged) {
      this.errorLogged = true;
      const body = JSON.stringify(createGpuErrorEvent(this.gpuAnalytic, record));
      const options = { headers: JSON_HEADERS, responseType: "text" } as const;
      this.http.post(GPU_ERROR_PATH, body, options).subscribe({ error: () => undefined });
    }
    this.errorRedirectService.redirectToErrorPage(ErrorType.Engine, null, record);
  }
}
