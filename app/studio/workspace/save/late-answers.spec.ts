/*
 * Tests what becomes of loads and saves whose answers come late, with HTTP requests that the tests
 * answer by hand. The first test plays random sequences of opening, writing, saving and answering
 * against a small versioned service, lets everything settle, and compares what the service stores
 * with what was written. The other two hold back an answer or a navigation to act in between.
 * SaveOutcomes has to be listening before the outcome of a save arrives.
 */
import type { TestRequest } from "@angular/common/http/testing";
import { EnvironmentInjector, createEnvironmentInjector } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { BookmarkSaved, SaveBookmark, SelectBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";
import { ModelOpener } from "@app/bookmarks/model-opener.service";
import { ExportType } from "@app/core/environment/environment.types";
import { MessageService } from "@app/core/events/message.service";
import { answer } from "@app/core/events/outcome";
import { deepCopy } from "@app/core/util/deep-copy";
import { SetReady } from "@app/engine/engine.actions";
import { CleanupService } from "@app/stage/cleanup.service";
import { SetChapterInfo } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { Bookmark } from "@app/story/open/bookmark";
import { LoadCurrentStory, SetIncomingStoryId, SetStorySourceInfo, SetTheStoryID } from "@app/story/open/story.actions";
import type { Story } from "@app/story/open/story.records";
import { StoryState } from "@app/story/open/story.state";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";
import { Subject, firstValueFrom } from "rxjs";
import { expect, it, vi } from "vitest";
import { StudioService } from "../state/studio.service";
import { SaveOutcomes } from "./save-outcomes";

const IDS = ["heart", "liver", "lung"];

/**
 * Names the first chapter too, because the random test compares that chapter's name at the end.
 */
function createNamedStory(name: string): Story {
  const [first, ...others] = createStory().chapters;
  return { ...createStory(), displayName: name, chapters: [{ ...first, displayName: name }, ...others] };
}

/** A web service whose answers wait until they are asked for, in any order. */
class SlowService {
  readonly models = new Map(IDS.map((id) => [id, { version: 1, story: createNamedStory(id) }]));
  readonly requests: TestRequest[] = [];

  /**
   * Tells three kinds of request apart: "be" as a parameter loads a story, "eid" as a parameter
   * asks for its record, and the rest are saves with "eid" in the body. The fails flag matters to
   * saves alone.
   */
  answer(request: TestRequest, fails: boolean): void {
    const { params, body, headers } = request.request;
    const id = params.get("eid") ?? params.get("be") ?? (body as { eid: string }).eid;
    const model = this.models.get(id)!;
    if (params.has("be")) return request.flush({ bookmark: deepCopy(model.story) });
    if (params.has("eid")) {
      const record = { id, title: model.story.displayName, tags: [], is_owner: true, update_date_time: model.version };
      return request.flush({ bookmark_info: record });
    }
    if (fails) return request.flush(null, { status: 500, statusText: "Out of order" });
    // A save has to name the version that it builds on. Of two saves sent with "1" while the model
    // is at 1, the first is stored and makes it 2, and the second gets 412. A save that failed
    // with 500 leaves the version as it was, so it can be repeated.
    if (headers.get("X-Version") !== String(model.version)) return request.flush(null, { status: 412, statusText: "" });
    model.version++;
    // The JSON round trip keeps what a real request would carry, detached from the objects in the
    // store.
    model.story = JSON.parse(JSON.stringify((body as { index: Story }).index)) as Story;
    request.flush({ id });
  }
}

it.each([1, 2, 3, 4, 5, 6])(
  "keeps models apart, and all that was saved, however late answers come: run %i",
  async (seed) => {
    const bench = await createStoryBench();
    const service = new SlowService();
    const studio = TestBed.inject(StudioService);
    vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    vi.spyOn(studio, "isBookmarkEditable").mockReturnValue(true);
    bench.store.dispatch(new SetReady(true));
    let state = seed * 7919;
    // Returns a whole number from 0 to limit - 1. Run 1 starts at 7919; its first draw makes the
    // state 382258049, about 0.178 of the modulus, so a limit of 8 gives 1, which picks "write"
    // below.
    const count = (limit: number) => {
      state = (state * 48271) % 2147483647;
      return Math.floor((state / 2147483647) * limit);
    };

    // The last text written to each model, by id: what the service must hold in the end.
    const written = new Map<string, string>();
    let page: EnvironmentInjector | undefined;
    let openId = "";
    const getChapter = () => bench.store.selectSnapshot(StoryChaptersState.getSelectedChapter);
    const steps = {
      open() {
        // Leaving now would drop the changes, and the comparison at the end would fail although no
        // save went wrong.
        if (getChapter() && studio.hasUnsavedChanges()) return;
        page?.destroy();
        studio.destroy();
        TestBed.inject(CleanupService).resetScene();
        openId = IDS[count(IDS.length)];
        page = createEnvironmentInjector([SaveOutcomes], TestBed.inject(EnvironmentInjector));
        TestBed.inject(ModelOpener).open(new LoadCurrentStory(openId, ExportType.Bookmark), () => true);
        studio.initialize();
        page.get(SaveOutcomes).initBookmarkListeners();
      },
      write() {
        const chapter = getChapter();
        if (!chapter) return;
        // The generator's state moves on with every step, so a stale text can be told from the
        // newest one.
        written.set(openId, `${openId} ${state}`);
        bench.store.dispatch(new SetChapterInfo(chapter.id, written.get(openId)!));
      },
      // Not awaited, so that further steps run while the save is under way.
      save: () => void studio.save("save"),
      answer() {
        // match takes the requests out of the testing backend, so each one is collected once.
        service.requests.push(...bench.http.match(() => true));
        // With an empty list the draw is 0 and splice returns nothing: request is undefined and
        // the step reports false.
        const [request] = service.requests.splice(count(service.requests.length), 1);
        // A cancelled request can't be flushed, so it is just dropped. Of the others, about one in
        // five is told to fail.
        if (request && !request.cancelled) service.answer(request, count(5) === 0);
        return !!request;
      },
    };
    const settle = () => new Promise((resolve) => setTimeout(resolve, 2));
    // Repeated names set the odds: of eight entries, four answer and two save.
    const names = ["open", "write", "save", "save", "answer", "answer", "answer", "answer"] as const;
    for (let times = 0; times < 300; times++) {
      steps[names[count(names.length)]]();
      await settle();
    }
    // Goes on until a long run of rounds had nothing to answer and nothing unsaved. Saves may
    // still fail here; that leaves changes unsaved, which resets the counter and brings another
    // try.
    for (let idle = 0; idle < 20; idle++) {
      if (studio.hasUnsavedChanges()) steps.save();
      if (steps.answer() || studio.hasUnsavedChanges()) idle = 0;
      await settle();
    }
    for (const [id, { story }] of service.models) {
      // A model that was never written to still has its id as the name. A text that reached the
      // wrong model, or an older one, would show here.
      expect(story.chapters[0].displayName).toBe(written.get(id) ?? id);
    }
  },
);

it("names the open story as its first save does, and drops a module's references unless some are written meanwhile", async () => {
  const bench = await createStoryBench();
  vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  createEnvironmentInjector([SaveOutcomes], TestBed.inject(EnvironmentInjector))
    .get(SaveOutcomes)
    .initBookmarkListeners();
  const theirs = { id: "theirs", label: "Atlas" };
  const saveFirst = async (written?: (typeof theirs)[]) => {
    await bench.open({ ...createStory(), sourceInfo: { references: [theirs] } }, "heart");
    bench.store.dispatch([
      new SelectBookmarkSuccess(),
      new SetIncomingStoryId("heart", ExportType.Module, true),
      new SetTheStoryID("heart", ExportType.Module),
      new SaveBookmark({ title: "My heart", storedTitle: createStory().displayName }, true),
    ]);
    const save = await vi.waitFor(() => bench.http.expectOne(({ url }) => url.endsWith("/save")));
    // Falls between the request of the save and its answer, which is the "meanwhile" of this test.
    if (written) bench.store.dispatch(new SetStorySourceInfo({ references: written }));
    save.flush({ id: "new" });
    bench.http.expectOne(({ params }) => params.get("eid") === "new").flush({ bookmark_info: { id: "new" } });
    const { displayName, moduleId, sourceInfo } = bench.store.selectSnapshot(StoryState.getStory)!;
    expect([displayName, moduleId]).toEqual(["My heart", "new"]);
    return sourceInfo?.references;
  };
  expect(await saveFirst()).toBeUndefined();
  const references = [theirs, { id: "mine", label: "My lecture" }];
  // The whole list stays, including the entry that came with the module.
  expect(await saveFirst(references)).toEqual(references);
});

it.each([
  [true, "/library"],
  [false, "/?id=copy"],
])("names the saved model in the address, without keeping anybody from leaving: %s", async (leaves, address) => {
  const bench = await createStoryBench();
  vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  const page = createEnvironmentInjector([SaveOutcomes], TestBed.inject(EnvironmentInjector));
  page.get(SaveOutcomes).initBookmarkListeners();
  bench.store.dispatch(new SetIncomingStoryId("heart", ExportType.Bookmark, true));
  const router = TestBed.inject(Router);
  // Keeps the guard undecided until next is called, so that the outcome of the save arrives in the
  // middle of a navigation.
  const decision = new Subject<boolean>();
  router.resetConfig([{ path: "library", canActivate: [() => firstValueFrom(decision)], children: [] }]);
  const left = router.navigateByUrl("/library");

  const save = new SaveBookmark({ title: "Copy" }, true);
  // The outcome is dispatched without a save being sent, so the opening is filled in by hand.
  save.opening = bench.store.selectSnapshot(StoryState.getOpening);
  const copy = Object.assign(new Bookmark(), { id: "copy", title: "Copy" });
  bench.store.dispatch(answer(save, new BookmarkSaved(copy, createStory(), "save")));
  // Leaves time for the outcome to take effect while the guard is still undecided.
  await new Promise((resolve) => setTimeout(resolve, 300));
  decision.next(leaves);
  expect(await left).toBe(leaves);
  // As the router does when it destroys the page.
  if (leaves) page.destroy();
  await vi.waitFor(() => expect(router.url).toBe(address));
});
