/*
 * Runs the host with the real engine and store, and checks what crosses its boundary: the state it
 * leaves behind, held keys, pinches, load progress and failed loads. Before each test a host is
 * created and the engine must report ready; tests then send DOM events, engine events or store
 * actions and read the result from the store or from spies. Some destroy the shared fixture
 * themselves, as the teardown is what they examine.
 */
import { provideHttpClient } from "@angular/common/http";
import { type ComponentFixture, TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { provideStore, Store } from "@ngxs/store";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import type { Chapter } from "@app/story/chapters/chapter";
import { SelectChapter, SetChapters } from "@app/story/chapters/story-chapters.actions";
import { MessageService } from "@app/core/events/message.service";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { AnimationService } from "@app/story/chapters/animation.service";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { HoverNode, SetAnimationPlaying, SetContextmenu } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { EngineEvent } from "@app/engine/engine-event";
import { engineStates } from "@app/engine/engine-states";
import { ErrorRedirectService, UNREACHABLE } from "@app/engine/error-redirect.service";
import { ErrorType } from "@app/core/environment/shared-enums";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { createGraphNode } from "@app/engine/nodes/graph";
import { EngineHostComponent } from "./engine-host.component";

describe("engine host", () => {
  let store: Store;
  let fixture: ComponentFixture<EngineHostComponent>;
  const rotation = () => store.selectSnapshot(EngineCameraState.getCameraMotion).rotateX;

  // Leaves the key down on purpose: no keyup follows, so the motion lasts until the code under
  // test ends it.
  async function holdArrowKey(): Promise<void> {
    // Keys count just after a click inside the engine's element, so this click has to come first.
    (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>("#container")!.click();
    await fixture.whenStable();
    // The body contains the view and is no form field, so the key is accepted as meant for the
    // model; bubbling carries it to the listener on the window.
    document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowLeft", bubbles: true }));
    // Without proof of motion here, the later checks for 0 would also pass if the key had done
    // nothing.
    expect(rotation()).toBeGreaterThan(0);
  }

  beforeEach(async () => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideRouter([]),
        provideStore([...engineStates, ...storyStates, BookmarksState, ReducedMotionState], { developmentMode: false }),
      ],
    });
    await TestBed.compileComponents();
    store = TestBed.inject(Store);
    fixture = TestBed.createComponent(EngineHostComponent);
    // The engine's code loads asynchronously, so readiness is polled for up to 30 seconds, within
    // the hook's own limit of 60.
    await expect.poll(() => store.selectSnapshot(EngineSelectors.getReady), { timeout: 30_000 }).toBe(true);
  }, 60_000);

  it("leaves no motion, playback or picked node in the store for the next model", async () => {
    await holdArrowKey();
    const node = createGraphNode("liver");
    // Gives each part of the state a value other than its reset value, so that the checks below
    // can fail.
    store.dispatch([new SetAnimationPlaying(true), new HoverNode(node), new SetContextmenu(node, null)]);
    fixture.destroy();
    expect(rotation()).toBe(0);
    expect(store.selectSnapshot(EngineSelectors.getReady)).toBe(false);
    expect(store.selectSnapshot(EngineSelectors.getAnimationPlaying)).toBe(false);
    expect(store.selectSnapshot(EngineSelectors.getHoveredNode)).toBeNull();
    expect(store.selectSnapshot(EngineSelectors.getContextMenu).node).toBeNull();
  });

  it("ends a held key's motion when input is disabled", async () => {
    await holdArrowKey();
    fixture.componentRef.setInput("inputEnabled", false);
    // The change passes through two effects, the host's and then the keyboard helper's, before the
    // store shows it.
    await expect.poll(rotation).toBe(0);
  });

  it("zooms on in the same direction after a pinch", () => {
    // Keeps the pinch from moving the real camera; the motion in the store is what counts here.
    vi.spyOn(TestBed.inject(CameraService), "setRelativeZoom").mockReturnValue();
    const canvas = (fixture.nativeElement as HTMLElement).querySelector("canvas")!;
    let timeStamp = 0;
    const touch = (type: string, pointerId: number, clientX: number, clientY: number) => {
      const event = new PointerEvent(`pointer${type}`, { pointerId, pointerType: "touch", clientX, clientY });
      // Events sent in one go would have nearly equal time stamps. An own property hides the
      // read-only one and sets them 16 ms apart.
      canvas.dispatchEvent(Object.defineProperty(event, "timeStamp", { value: (timeStamp += 16) }));
    };
    // The thumb rests while the index finger spreads to the right.
    touch("down", 1, 100, 300);
    // The fingers start about 64 pixels apart and end about 146 apart, at 240 across.
    touch("down", 2, 150, 260);
    for (const x of [180, 210, 240]) touch("move", 2, x, 260);
    touch("up", 2, 240, 260);
    // Must be read before the fixture is destroyed, since `end` replaces the motion with a fresh
    // one.
    const { zoom } = store.selectSnapshot(EngineCameraState.getCameraMotion);
    // Without a story the next tick would have nothing to move.
    fixture.destroy();
    expect(zoom).toBeLessThan(0);
  });

  it("shows in few steps how hundreds of objects load, and the end of each chapter", () => {
    const steps = vi.fn();
    const progress = store.select(LoadProgressState.getChaptersLoadProgress).subscribe(steps);
    // Sends 1000 reports in steps of 0.002, far more than the subscriber may see.
    for (const chapterId of ["first", "second"]) {
      for (let loaded = 1; loaded <= 500; loaded++) {
        const report = { chapterId, chapterProgress: loaded / 500 };
        TestBed.inject(EngineService).fireEvent(EngineEvent.AssetsLoadProgress, report);
      }
    }
    progress.unsubscribe();
    // The lower bound keeps the bar moving visibly, the upper one limits the updates. The last
    // call must hold exactly 1 for both chapters, so thinning out may not swallow the final
    // report.
    expect(steps.mock.calls.length).toBeGreaterThan(50);
    expect(steps.mock.calls.length).toBeLessThan(150);
    expect(steps).toHaveBeenLastCalledWith({ first: 1, second: 1 });
  });

  it("says so when the selected chapter can't be shown, and tries it again", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => undefined);
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const setChapter = vi.spyOn(TestBed.inject(AnimationService), "setChapter").mockRejectedValue(new Error("offline"));
    const chapters = ["first", "second"].map((id) => ({ id, readyState: { model: true } }) as Chapter);
    // Both selections go out in one dispatch, yet one message is expected, for the chapter
    // selected last.
    store.dispatch([new SetChapters(chapters), ...chapters.map((chapter) => new SelectChapter(chapter))]);
    await vi.waitFor(() => expect(show).toHaveBeenCalledOnce());
    const [text, action] = show.mock.calls[0];
    expect(text).toBe("Chapter 2 could not be loaded completely.");
    action!.run();
    // One call came from the selection, the second from the message's action.
    expect(setChapter).toHaveBeenCalledTimes(2);
    store.dispatch(new SelectChapter(chapters[0]));
    await vi.waitFor(() => expect(show).toHaveBeenCalledTimes(2));
    // This action belongs to the message about the second chapter. Run after the selection has
    // moved on, it must not bring that chapter back.
    action!.run();
    expect(setChapter).toHaveBeenLastCalledWith("first");
  });

  it("leads nobody to the error page who left while the engine's code was loading", async () => {
    const engineService = TestBed.inject(EngineService);
    const redirect = vi.spyOn(TestBed.inject(ErrorRedirectService), "redirectToErrorPage").mockReturnValue();
    // Removes the host from the set-up, so that the two created below are the ones counted.
    fixture.destroy();
    const loading = Promise.reject(new TypeError("error loading dynamically imported module: /engine.js"));
    // On a busy machine the components ask for it only after the browser has reported it as unhandled.
    loading.catch(() => undefined);
    const load = vi.spyOn(engineService, "loadLibrary").mockReturnValue(loading);
    const next = TestBed.createComponent(EngineHostComponent);
    await next.whenStable();
    expect(redirect).toHaveBeenCalledExactlyOnceWith(ErrorType.Content, UNREACHABLE);
    const left = TestBed.createComponent(EngineHostComponent);
    // Rendering starts the load, and the destruction follows in the same turn, before the
    // rejection can be handled.
    left.detectChanges();
    left.destroy();
    await loading.catch(() => undefined);
    // Two loads prove that the second host had really begun, so the single redirect belongs to the
    // one that stayed.
    expect([load.mock.calls.length, redirect.mock.calls.length]).toEqual([2, 1]);
  });
});
