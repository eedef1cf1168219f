import { TestBed } from "@angular/core/testing";
import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { Clear } from "@app/story/open/story.actions";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { of } from "rxjs";
import { ChapterListActionsComponent } from "./chapter-list-actions.component";

it("counts an import as unsaved from the choice on, until the model is left", async () => {
  const bench = await createStoryBench();
  await bench.open(createStory());
  vi.spyOn(TestBed.inject(DialogService), "openCustom").mockReturnValue({
    closed: of({ id: "other", type: "bookmark" }),
  } as never);
  await TestBed.createComponent(ChapterListActionsComponent).whenStable();
  await page.getByRole("button", { name: "Add Chapter" }).click();
  await page.getByRole("menuitem", { name: "Import chapter(s)" }).click();
  await vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("be") === "other"));
  const { uploads$ } = TestBed.inject(PendingEditsService);
  expect(uploads$.value).toBe(1);
  bench.store.dispatch(new Clear());
  expect(uploads$.value).toBe(0);
});
