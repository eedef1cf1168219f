/*
 * Feeds injectChapterAppearing from two subjects, one for the engine's preview event and one for
 * the store's chapter id, and collects what comes out.
 */
import { TestBed } from "@angular/core/testing";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import type { KestrovaneChapter } from "@engine";
import { Store } from "@ngxs/store";
import { Subject } from "rxjs";
import { expect, it } from "vitest";
import { injectChapterAppearing } from "./chapter-shown";

it("moves the camera to a chapter's view when the first of it shows, and not once more with the rest", () => {
  const previewed = new Subject<KestrovaneChapter>();
  const shown = new Subject<string>();
  const story: { activeChapter?: KestrovaneChapter } = {};
  const select = (selector: unknown) => (selector === EngineSelectors.getChapter ? shown : undefined);
  TestBed.configureTestingModule({
    providers: [
      { provide: Store, useValue: { select } },
      { provide: EngineService, useValue: { getEvent: () => previewed, engine: { story } } },
    ],
  });
  const appeared: KestrovaneChapter[] = [];
  TestBed.runInInjectionContext(injectChapterAppearing).subscribe((chapter) => appeared.push(chapter));
  // Two models may have chapters of the same id.
  const [skin, muscles, copy] = ["skin", "muscles", "skin"].map((id) => ({ id }) as KestrovaneChapter);
  // Sets the active chapter before sending the id, because the code under test reads the chapter
  // from the engine when the id arrives. In the other order it would get the previous one.
  const show = (chapter?: KestrovaneChapter) => {
    story.activeChapter = chapter;
    shown.next(chapter?.id ?? "");
  };
  show();
  previewed.next(skin);
  show(skin);
  show(muscles);
  show(skin);
  previewed.next(copy);
  show(copy);
  expect(appeared).toEqual([skin, muscles, skin, copy]);
  // The two skin chapters have equal content, which is all that toEqual compares, so only identity
  // proves that the second object came through.
  expect(appeared[3]).toBe(copy);
});
