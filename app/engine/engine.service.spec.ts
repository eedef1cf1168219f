/*
 * Runs the real engine service through its life cycle: creating and destroying engines, failing
 * without WebGL, changing stories and reporting visibility during animations. HTTP and the
 * redirect to the error page are replaced, so both can be observed. Every test starts with the
 * library loaded and ends with the engine destroyed, the spies restored and a check that no
 * request was left unanswered.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ErrorType } from "@app/core/environment/shared-enums";
import { provideStore } from "@ngxs/store";
import { EngineEvent } from "./engine-event";
import { engineLibrary } from "./engine-library";
import { EngineService } from "./engine.service";
import { ErrorRedirectService } from "./error-redirect.service";
import { GPU_ERROR_PATH } from "./gpu-analytics";

describe("engine service", () => {
  const redirectToErrorPage = vi.fn();
  let service: EngineService;
  let http: HttpTestingController;

  beforeEach(async () => {
    // The mock is shared by all tests in this block, so calls from an earlier one would otherwise
    // count in the next.
    redirectToErrorPage.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideStore(),
        { provide: ErrorRedirectService, useValue: { redirectToErrorPage } },
      ],
    });
    service = TestBed.inject(EngineService);
    http = TestBed.inject(HttpTestingController);
    // The last test calls engineLibrary() directly, which throws until loading has finished.
    await service.loadLibrary();
  });

  afterEach(() => {
    service.destroyEngine();
    vi.restoreAllMocks();
    http.verify();
  });

  it("has one engine at a time, and tells who listens of each", () => {
    const created = vi.fn();
    const destroyed = vi.fn();
    service.engineCreated$.subscribe(created);
    service.engineDestroyed$.subscribe(destroyed);
    const first = service.initEngine({});
    expect(first).toBe(service.engine);
    expect(() => service.initEngine({})).toThrow("already exists");
    service.destroyEngine();
    expect([service.engine, service.server]).toEqual([null, null]);
    const second = service.initEngine({});
    expect(second).not.toBe(first);
    expect(created.mock.calls).toEqual([[first], [second]]);
    // Once, not twice: the second engine is still alive here and goes in afterEach.
    expect(destroyed).toHaveBeenCalledOnce();
    expect(redirectToErrorPage).not.toHaveBeenCalled();
  });

  it("leads to the error page where nothing can be drawn, and reports it once", () => {
    // A null context for every type is how a browser says that it can't draw.
    vi.spyOn(HTMLCanvasElement.prototype, "getContext").mockReturnValue(null);
    vi.spyOn(console, "error").mockReturnValue();
    const loaded = vi.fn();
    service.getEvent(EngineEvent.Loaded).subscribe(loaded);
    expect(service.initEngine({})).toBeNull();
    // Answers the one report. If the second initEngine sent another, it would stay open and make
    // http.verify() fail in afterEach.
    http.expectOne((request) => request.url.endsWith(GPU_ERROR_PATH)).flush("");
    service.destroyEngine();
    expect(service.initEngine({})).toBeNull();
    expect(redirectToErrorPage.mock.calls.map(([type]) => type)).toEqual([ErrorType.Engine, ErrorType.Engine]);
    // Loaded fires for failed starts too, so those who wait for it aren't left hanging.
    expect(loaded).toHaveBeenCalledTimes(2);
  });

  it("ends the requests of a story that is left, and serves the next one", async () => {
    const engine = service.initEngine({})!;
    service.setStory({ sceneGraph: [], chapters: [] });
    // The promise is kept, not awaited: it has to be pending when clearStory() runs, and the
    // server can't be reached through engine.story afterwards.
    const request = engine.story!.server.getAsset("geometry", "demo/heart");
    service.clearStory();
    await expect(request).rejects.toThrow("destroyed");
    expect(engine.story).toBeUndefined();
    service.setStory({ sceneGraph: [], chapters: [] });
    expect(engine.story!.server).toBe(service.server);
  });

  it("tells what an animation shows and hides, but not what another chapter shows", async () => {
    // Activating a chapter would otherwise load its contents; this test needs just the visibility
    // that the chapter sets.
    vi.spyOn(engineLibrary().KestrovaneChapter.prototype, "load").mockResolvedValue();
    const told = vi.fn();
    service.getEvent(EngineEvent.TweenVisibilityUpdate).subscribe(told);
    service.initEngine({});
    const sceneGraph = [{ objectId: "demo-heart" }, { objectId: "demo-lung" }];
    const chapters = sceneGraph.map(({ objectId }) => ({ showObjects: { [objectId]: true } }));
    service.setStory({ sceneGraph, chapters });
    const story = service.engine!.story!;
    await story.activateChapter(0);
    // Hiding the heart between this start and the playing event at time 1 makes it the animation's
    // doing, so it is told.
    service.fireEvent(EngineEvent.TimelineAnimatingStart);
    story.anatomySceneGraph.anatomyObjects.get("demo-heart")!.shown = false;
    service.fireEvent(EngineEvent.TimelinePlaying, { time: 1 });
    service.fireEvent(EngineEvent.TimelineAnimatingStart);
    await story.activateChapter(1);
    // The former chapter's player goes back to its start.
    service.fireEvent(EngineEvent.TimelinePlaying, { time: 0 });
    // One call in all. Chapter 1 shows the lung in place of the heart, and had that counted as
    // animation, the playing event at time 0 would have added a second.
    expect(told.mock.calls).toEqual([[{ "demo-heart": false }]]);
  });
});
