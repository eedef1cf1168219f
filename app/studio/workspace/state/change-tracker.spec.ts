import { TestBed } from "@angular/core/testing";
import { BookmarkSaved, SaveBookmark } from "@app/bookmarks/bookmarks.actions";
import { InitNodes } from "@app/engine/nodes/engine-nodes.actions";
import { TakePicture, TakePictureSuccess } from "@app/story/chapters/story-chapters.actions";
import { BuildStorySuccess } from "@app/story/open/story.actions";
import { Store, provideStore } from "@ngxs/store";
import { expect, it } from "vitest";
import { ChangeTracker } from "./change-tracker";

it("keeps a thumbnail that was being taken during a save as an unsaved change", () => {
  TestBed.configureTestingModule({ providers: [provideStore([])] });
  const tracker = TestBed.inject(ChangeTracker);
  const dispatch = (type: { type: string }) => void TestBed.inject(Store).dispatch({ type: type.type });
  tracker.start();
  for (const type of [InitNodes, BuildStorySuccess, TakePicture, SaveBookmark, BookmarkSaved]) dispatch(type);
  expect(tracker.isDirty()).toBe(false);
  dispatch(TakePictureSuccess);
  expect(tracker.isDirty()).toBe(true);
});
