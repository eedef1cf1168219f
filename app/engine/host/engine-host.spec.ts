/*
 * Runs the real host component with the real states and checks what it leaves in the store. The
 * setup waits until the engine reports that it is ready; both cases then start a camera rotation
 * with an arrow key, and end it by destroying the host or by disabling its input.
 */
import { provideHttpClient } from "@angular/common/http";
import { type ComponentFixture, TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { provideStore, Store } from "@ngxs/store";
import { beforeEach, describe, expect, it } from "vitest";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { EngineCameraState } from "../camera/engine-camera.state";
import { HoverNode, SetAnimationPlaying, SetContextmenu } from "../engine.actions";
import { EngineSelectors } from "../engine.selectors";
import { engineStates } from "../engine-states";
import { createGraphNode } from "../nodes/graph";
import { EngineHostComponent } from "./engine-host.component";

describe("engine host", () => {
  let store: Store;
  let fixture: ComponentFixture<EngineHostComponent>;
  const rotation = () => store.selectSnapshot(EngineCameraState.getCameraMotion).rotateX;

  async function holdArrowKey(): Promise<void> {
    // The click and the wait come before the key, so that the host has settled when it goes down.
    // No keyup follows: the key counts as held until something else ends the motion. The
    // expectation at the end makes sure that a later 0 means a stopped rotation and not one that
    // never began.
    (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>("#container")!.click();
    await fixture.whenStable();
    document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowLeft", bubbles: true }));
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
    // The engine starts asynchronously, so readiness is polled for up to 30 s, within the 60 s
    // that the hook may take.
    await expect.poll(() => store.selectSnapshot(EngineSelectors.getReady), { timeout: 30_000 }).toBe(true);
  }, 60_000);

  it("leaves no motion, playback or picked node in the store for the next model", async () => {
    await holdArrowKey();
    const node = createGraphNode("liver");
    store.dispatch([new SetAnimationPlaying(true), new HoverNode(node), new SetContextmenu(node, null)]);
    fixture.destroy();
    // Read straight after destroy(), without waiting, so the clean-up has to happen while the host
    // is being destroyed.
    expect(rotation()).toBe(0);
    expect(store.selectSnapshot(EngineSelectors.getReady)).toBe(false);
    expect(store.selectSnapshot(EngineSelectors.getAnimationPlaying)).toBe(false);
    expect(store.selectSnapshot(EngineSelectors.getHoveredNode)).toBeNull();
    expect(store.selectSnapshot(EngineSelectors.getContextMenu).node).toBeNull();
  });

  it("ends a held key's motion when input is disabled", async () => {
    await holdArrowKey();
    fixture.componentRef.setInput("inputEnabled", false);
    // Polled, because a changed input takes effect with a later change detection.
    await expect.poll(rotation).toBe(0);
  });
});
