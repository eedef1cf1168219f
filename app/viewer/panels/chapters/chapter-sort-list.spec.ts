/*
 * Runs the sortable list in a browser on top of a story bench and checks what its input does to
 * the chapter order, the focus and the order of loads.
 */
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";
import { ChapterSortListComponent } from "./chapter-sort-list.component";

it("moves a chapter with the arrow keys, and its grip keeps the focus", async () => {
  const bench = await createStoryBench();
  await bench.open(createStory());
  const getIds = () => bench.store.selectSnapshot(StoryChaptersState.getStoryChapters).map(({ id }) => id);
  const [first, second, ...others] = getIds();
  await TestBed.createComponent(ChapterSortListComponent).whenStable();
  const grip = page.getByRole("button", { name: /^Drag to move/ }).elements()[0] as HTMLElement;
  grip.focus();
  // The moves build on each other: up from the first place changes nothing, down swaps the first
  // two chapters, and up swaps them back. The grip is looked up once, so the same element has to
  // survive every move.
  for (const [key, order] of [
    ["{ArrowUp}", [first, second]],
    ["{ArrowDown}", [second, first]],
    ["{ArrowUp}", [first, second]],
  ] as const) {
    await userEvent.keyboard(key);
    await expect.poll(getIds).toEqual([...order, ...others]);
    await expect.poll(() => document.activeElement).toBe(grip);
  }
});

it("loads a chosen chapter before those between", async () => {
  const bench = await createStoryBench();
  const { order, release } = bench.holdLoads();
  await bench.open(createStory());
  await expect.poll(() => order).toEqual(["chapter-1"]);
  const fixture = TestBed.createComponent(ChapterSortListComponent);
  await fixture.whenStable();
  (fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>("button.entry")[2].click();
  // The entry clicked at index 2 is the third chapter, so once the first load is let go chapter-3
  // has to come next, ahead of chapter-2.
  release[0]();
  await expect.poll(() => order).toEqual(["chapter-1", "chapter-3"]);
});
