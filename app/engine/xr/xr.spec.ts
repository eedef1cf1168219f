/*
 * Runs the XR state and service against an emulated headset, in a store that also holds the
 * engine, story, bookmark and reduced-motion states. Each test dispatches EnterXR and then polls,
 * because sessions start and end asynchronously. The setup has a fixed order: the device runtime,
 * the store, the engine library, the engine, and last the XR service, which is handed that engine.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { provideStore, Store } from "@ngxs/store";
import { metaQuest3, XRDevice } from "iwer";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { EngineService } from "../engine.service";
import { engineStates } from "../engine-states";
import { XRActions } from "./xr.actions";
import { XrService } from "./xr.service";
import { XrState } from "./xr.state";

describe("XR", () => {
  let store: Store;
  let engineService: EngineService;
  const isActive = () => store.selectSnapshot(XrState.getXRActive);

  beforeEach(async () => {
    const device = new XRDevice(metaQuest3);
    device.installRuntime({ forceInstall: true });
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideRouter([]),
        provideStore([...engineStates, ...storyStates, BookmarksState, ReducedMotionState], { developmentMode: false }),
      ],
    });
    store = TestBed.inject(Store);
    engineService = TestBed.inject(EngineService);
    await engineService.loadLibrary();
    // initEngine needs the library that was awaited above, and initXR works on the engine it
    // returns.
    TestBed.inject(XrService).initXR(engineService.initEngine({})!);
  });
  afterEach(() => {
    // XR goes first, while the engine it was given still exists.
    TestBed.inject(XrService).destroyXR();
    engineService.destroyEngine();
    vi.restoreAllMocks();
  });

  it("enters a session again after the headset has ended the last one", async () => {
    // The second round fails if anything left over from the first session blocks a new one.
    for (const _ of [1, 2]) {
      store.dispatch(new XRActions.EnterXR());
      await expect.poll(isActive).toBe(true);
      await expect.poll(() => engineService.engine?.renderer.xrSession).toBeTruthy();
      // Ends the session directly, without ExitXR, so the state has to follow the session's own
      // end.
      await TestBed.inject(XrService).session?.end();
      await expect.poll(isActive).toBe(false);
      expect(engineService.engine?.renderer.xrSession).toBeNull();
    }
  });

  it("ends a session that offers no floor", async () => {
    vi.spyOn(console, "warn").mockReturnValue();
    // Rejects every request for a reference space; the two calls expected below mean that one more
    // attempt follows the first refusal.
    const request = vi.spyOn(XRSession.prototype, "requestReferenceSpace").mockRejectedValue(new Error("No floor"));
    store.dispatch(new XRActions.EnterXR());
    await expect.poll(() => request.mock.calls.length).toBe(2);
    await expect.poll(() => TestBed.inject(XrService).session).toBeUndefined();
    expect(isActive()).toBe(false);
  });
});
