/*
 * Checks that PositionsService refuses to store a view while the selected chapter differs from the
 * engine's, and that a thumbnail is drawn at once when they match. The app's root states run in a
 * real store, while the renderer is a plain canvas with a spy.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { rootStates } from "@app/shell/start/root-states";
import { STORY_CHAPTERS, STORY_THUMBNAILS } from "@app/story/state-tokens";
import { Store, provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { PositionsService } from "./positions.service";

it("draws a thumbnail once its chapter shows, and before another one can be selected", async () => {
  const forceRenderFrame = vi.fn();
  const renderer = { canvas: document.createElement("canvas"), forceRenderFrame };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootStates, { developmentMode: false }),
      provideHttpClient(),
      { provide: EngineRendererService, useValue: renderer },
    ],
  });
  const store = TestBed.inject(Store);
  const positions = TestBed.inject(PositionsService);
  const chapters = store.selectSnapshot(STORY_CHAPTERS);
  // Selects the chapter in the story state alone, so the engine state doesn't hold it yet.
  store.reset({ ...store.snapshot(), [STORY_CHAPTERS.getName()]: { ...chapters, selectedChapter: "chapter-1" } });
  // The thumbnail method is async, so its failed check arrives as a rejection; the camera method
  // throws directly.
  await expect(positions.captureStartingPositionThumbnail("chapter-1")).rejects.toThrow("isn't shown yet");
  expect(() => positions.captureStartingPositionCamera("chapter-1")).toThrow("isn't shown yet");

  store.dispatch(new SetEngineChapter("chapter-1"));
  const taken = positions.captureStartingPositionThumbnail("chapter-1");
  // Runs before the next event of the page.
  for (let step = 0; step < 10; step++) await undefined;
  // Ten awaits let promise callbacks run but no timer or network answer, so a fetch before the
  // drawing would fail here.
  expect(forceRenderFrame).toHaveBeenCalled();
  await taken;
  const { thumbnails } = store.selectSnapshot(STORY_THUMBNAILS);
  expect(thumbnails["chapter-1"].snapshot).toMatch(/^blob:/);
});
