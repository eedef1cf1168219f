import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { rootStates } from "@app/shell/start/root-states";
import { STORY_THUMBNAILS } from "@app/story/state-tokens";
import { Store, provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { PositionsService } from "./positions.service";

it("draws a thumbnail before another chapter can be selected", async () => {
  const forceRenderFrame = vi.fn();
  const renderer = { canvas: document.createElement("canvas"), forceRenderFrame };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootStates, { developmentMode: false }),
      provideHttpClient(),
      { provide: EngineRendererService, useValue: renderer },
    ],
  });
  const taken = TestBed.inject(PositionsService).captureStartingPositionThumbnail("chapter-1");
  // Runs before the next event of the page.
  for (let step = 0; step < 10; step++) await undefined;
  expect(forceRenderFrame).toHaveBeenCalled();
  await taken;
  const { thumbnails } = TestBed.inject(Store).selectSnapshot(STORY_THUMBNAILS);
  expect(thumbnails["chapter-1"].snapshot).toMatch(/^blob:/);
});
