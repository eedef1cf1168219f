/*
 * Runs saving, opening, copying, listing and translating of models through the real store and
 * services, with the HTTP layer replaced by a test controller. Tests dispatch an action or call a
 * service, answer the requests it causes one by one, and check the request bodies, the state and
 * the recorded outcomes. Since much of the work is asynchronous, requests are awaited with
 * `vi.waitFor` before they are answered. The order of the answers matters: a save of an existing
 * model reads its record, then its document, and only then posts.
 */
import type { TestRequest } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { GetUserProfileSuccess, LogoutSuccess } from "@app/auth/auth.actions";
import type { UserProfile } from "@app/core/records/auth.records";
import { ExportType } from "@app/core/environment/environment.types";
import { describeRefusedSave } from "@app/core/http/server-errors";
import { SetReady } from "@app/engine/engine.actions";
import { EngineParticlesActions } from "@app/engine/particles/engine-particles.actions";
import { EngineParticlesState } from "@app/engine/particles/engine-particles.state";
import { Actions, ofActionSuccessful } from "@ngxs/store";
import { EMPTY, firstValueFrom, of } from "rxjs";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Bookmark, type BookmarkEntry } from "@app/story/open/bookmark";
import { BookmarkSaverService } from "./bookmark-saver.service";
import {
  BookmarkSaveFailed,
  BookmarkSaved,
  BookmarksLoad,
  CopyBookmark,
  CopyBookmarkSuccess,
  ExportBookmarks,
  SaveBookmark,
  SetBookmarkText,
} from "./bookmarks.actions";
import { BookmarksService } from "./bookmarks.service";
import { BookmarksState } from "./bookmarks.state";
import { ModelOpener } from "./model-opener.service";
import { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import { RegisterThumbnailURLsFromStory } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { MessageService } from "@app/core/events/message.service";
import {
  Clear,
  LoadCurrentStory,
  SetIncomingStoryId,
  SetStorySourceInfo,
  SetTheStoryID,
} from "@app/story/open/story.actions";
import type { Story } from "@app/story/open/story.records";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";

/**
 * Built anew for each test, so neither state nor open requests carry over.
 */
let bench: Awaited<ReturnType<typeof createStoryBench>>;
/**
 * Collects how each save ended, in order. Tests that run several saves take the latest with `pop`.
 */
let outcomes: (BookmarkSaved | BookmarkSaveFailed)[];

beforeEach(async () => {
  bench = await createStoryBench();
  outcomes = [];
  // Subscribed before anything is dispatched, because `Actions` doesn't repeat what has passed.
  const saves = TestBed.inject(Actions).pipe(ofActionSuccessful(BookmarkSaved, BookmarkSaveFailed));
  saves.subscribe((outcome) => outcomes.push(outcome as BookmarkSaved));
  // Most tests save from this open story, whose id is "mine".
  await bench.open(createStory(), "mine");
});
// Undoes fake clocks and spies even when a test fails halfway; a frozen clock would stall the
// waiting in the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const isSaving = () => bench.store.selectSnapshot(BookmarksState.getSaving);
/**
 * Matches both saving and updating. `expectOne` takes the request off the open list, so a second
 * call finds the next save and not the same one.
 */
const findSave = () =>
  vi.waitFor(() => bench.http.expectOne(({ method, url }) => method === "POST" && url.includes("/v4/")));
/** Answers what a save reads of the stored model before it replaces it. */
const showStored = async (record: Partial<Bookmark> = {}, revision?: string) => {
  // The id defaults to the story that `beforeEach` opens.
  const { id = "mine" } = record;
  // Record and document are told apart by their parameter, `eid` or `be`. The document is asked
  // for only once the record has been answered, so the two can't be swapped.
  const request = await vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("eid") === id));
  request.flush({ bookmark_info: { id, title: "Mine", tags: [], ...record } });
  const document = await vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("be") === id));
  // The revision tells the saving code whose document is stored; without one it is undefined.
  document.flush({ bookmark: { ...createStory(), revision } });
};
const startSave = async (entry: BookmarkEntry) => {
  bench.store.dispatch(new SaveBookmark(entry, true, false));
  // A new model has nothing stored to compare with, so only an entry with an id needs these
  // answers.
  if (entry.id) await showStored({ id: entry.id });
  return findSave();
};

it("saves a new model under new chapter ids and leaves the open one as it is", async () => {
  const ids = bench.store.selectSnapshot(StoryChaptersState.getStoryChapterIds);
  bench.store.dispatch(new EngineParticlesActions.SetLookupForChapter(ids[0], { beat: "blood" }));
  const getLookup = () => bench.store.selectSnapshot(EngineParticlesState.getTweenParticleLookup);
  // Kept by reference: the `toBe` check below fails even if the save replaces the lookup with an
  // equal copy.
  const lookup = getLookup();
  const request = await startSave({ title: "My heart", isOwner: true });
  expect(getLookup()).toBe(lookup);
  expect(request.request.url).toBe("/ws/user/bookmark/v4/save");
  const { eid, name, index, flags } = request.request.body;
  expect({ eid, name, flags }).toMatchObject({ eid: undefined, name: "My heart", flags: { user_generated_tour: "1" } });
  expect(index.displayName).toBe("My heart");
  expect(index.createdFrom[0].id).toBe("mine");
  // Not one chapter id may be shared, or the two models' data for chapters would be mixed up.
  expect(index.chapters.some(({ id }: { id: string }) => ids.includes(id))).toBe(false);
  // The lookup was set under the open story's first chapter id and has to move to the new id of
  // that chapter.
  expect(index.tweenParticleLookup).toEqual({ [index.chapters[0].id]: { beat: "blood" } });
  request.flush({ id: "new" });
  // The save is complete only when the record has been read back, so the outcome is checked after
  // this answer.
  bench.http.expectOne(({ params }) => params.get("eid") === "new").flush({ bookmark_info: { id: "new", tags: [] } });
  expect(outcomes).toMatchObject([{ method: "save", bookmark: { id: "new" } }]);
  expect(bench.store.selectSnapshot(StoryChaptersState.getStoryChapterIds)).toEqual(ids);
  expect(isSaving()).toBe(false);

  // From here on the open story counts as the new model. Saving it again has to keep the chapter
  // ids that the first save gave, not make a third set.
  bench.store.dispatch(new SetTheStoryID("new"));
  const again = await startSave({ id: "new", title: "My heart", isOwner: true });
  const getIds = ({ chapters }: Story) => chapters.map(({ id }) => id);
  expect(getIds(again.request.body.index)).toEqual(getIds(index));
});

it("saves a module without its references, unless the user has written some", async () => {
  // Each save is refused on purpose: only the body that was sent matters, and the open story stays
  // a module for the next call.
  const getSaved = async (): Promise<Story> => {
    const request = await startSave({ title: "My heart", isOwner: true });
    request.flush(null, { status: 400, statusText: "Refused" });
    return request.request.body.index;
  };
  const theirs = { id: "theirs", label: "Atlas" };
  await bench.open({ ...createStory(), sourceInfo: { references: [theirs] } }, "heart");
  bench.store.dispatch([
    new SetIncomingStoryId("heart", ExportType.Module, true),
    new SetTheStoryID("heart", ExportType.Module),
  ]);
  // The references are the ones that came with the module, so they are left out, and the audit
  // setting alone doesn't bring `sourceInfo` back.
  bench.store.dispatch(new SetStorySourceInfo({ references: [theirs], audit: { enabled: false } }));
  expect((await getSaved()).sourceInfo).toBeUndefined();
  // One reference of the user's own is enough for the whole list to be sent, including the one
  // from the module.
  const references = [theirs, { id: "mine", label: "My lecture" }];
  bench.store.dispatch(new SetStorySourceInfo({ references }));
  expect((await getSaved()).sourceInfo?.references).toEqual(references);
});

it("lets the open story replace no other model, and none once it is left", async () => {
  // This save names the right model, but the third action in the same dispatch leaves that model
  // before the save has got anywhere.
  const left = new SaveBookmark({ id: "mine", title: "Mine" }, true);
  bench.store.dispatch([
    new SaveBookmark({ id: "other", title: "Other" }, true),
    left,
    new SetIncomingStoryId("mine", ExportType.Bookmark, true),
  ]);
  // One failure is for the id that isn't open, the other for the story that was left.
  await vi.waitFor(() => expect(outcomes).toHaveLength(2));
  expect(outcomes.every((outcome) => outcome instanceof BookmarkSaveFailed)).toBe(true);
  // Both have to fail before anything is read or written.
  bench.http.expectNone(({ url }) => url.includes("bookmark"));
});

it("drops the record of a model that was left, and keeps the title that was typed while it came", async () => {
  const getRecord = () => bench.store.selectSnapshot(BookmarksState.getSelectedBookmark);
  // Opens a model and returns the request for its record unanswered, so that a test can do
  // something in between.
  const ask = async (id: string) => {
    const opener = TestBed.inject(ModelOpener);
    opener.open(new LoadCurrentStory(id, ExportType.Bookmark));
    return vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("eid") === id));
  };
  const left = await ask("left");
  // The story is cleared while the record is on its way; the late answer must not select a model
  // again.
  bench.store.dispatch(new Clear());
  left.flush({ bookmark_info: { id: "left", title: "Left", tags: [] } });
  expect(getRecord()).toBeUndefined();
  const open = await ask("open");
  // Typed before the record arrives. The typed title has to win, while the record's own is kept as
  // `storedTitle`, so a rename can still be told from an unchanged title.
  bench.store.dispatch(new SetBookmarkText("Typed"));
  open.flush({ bookmark_info: { id: "open", title: "Open", tags: [] } });
  expect(getRecord()).toMatchObject({ id: "open", title: "Typed", storedTitle: "Open" });
});

it("asks for a module's record in its document's language", async () => {
  // The language is the third argument of the action and has to turn up as `ol` in the request for
  // the record.
  TestBed.inject(ModelOpener).open(new LoadCurrentStory("heart", ExportType.Module, "es"));
  await vi.waitFor(() => bench.http.expectOne("/search/conditions?q=Condition.content.heart.json&ol=es"));
});

it("opens a model that is closed to some people once its record is there, and says when it can't be read", async () => {
  const failed: string[] = [];
  bench.onFailure((id) => failed.push(id));
  // Documents are loaded only by a ready engine, so without this the later check for one would
  // wait in vain.
  bench.store.dispatch(new SetReady(true));
  const mayOpen = vi.fn(() => true);
  const ask = (id: string) => {
    TestBed.inject(ModelOpener).open(new LoadCurrentStory(id, ExportType.Bookmark), mayOpen);
    return vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("eid") === id));
  };
  // `match` returns an empty list where `expectOne` would throw, which allows checking that
  // nothing was asked.
  const findDocuments = (id: string) => bench.http.match(({ params }) => params.get("be") === id);
  const open = await ask("open");
  // The document must wait for the record, because `mayOpen` decides by it.
  expect(findDocuments("open")).toEqual([]);
  open.flush({ bookmark_info: { id: "open", tags: ["mode-quiz"] } });
  // The record carries only the tag; the view mode that `mayOpen` sees was derived from it.
  expect(mayOpen).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ viewMode: "mode-quiz" }));
  await vi.waitFor(() => expect(findDocuments("open")).toHaveLength(1));

  let request = await ask("unread");
  // Text typed meanwhile must not pass for a record that was read.
  bench.store.dispatch(new SetBookmarkText("Typed"));
  vi.useFakeTimers();
  // One attempt and two retries, a second apart. After the third error no further request is
  // looked for, as the failure has to be reported by then.
  for (let attempt = 0; attempt < 3; attempt++) {
    request.error(new ProgressEvent("error"));
    vi.advanceTimersByTime(1000);
    if (attempt < 2) request = bench.http.expectOne(({ params }) => params.get("eid") === "unread");
  }
  expect(failed).toEqual(["unread"]);
  // Still the one call from the first model: without a record there is nothing to ask `mayOpen`
  // about.
  expect(mayOpen).toHaveBeenCalledTimes(1);
});

it("tells a lost connection from a model that was saved but can't be read back", async () => {
  const lost = await startSave({ id: "mine", title: "Mine", isOwner: true });
  expect(isSaving()).toBe(true);
  // No reply means that nobody knows whether the model was stored, so this counts as failed.
  lost.error(new ProgressEvent("error"));
  expect(outcomes[0]).toBeInstanceOf(BookmarkSaveFailed);
  expect(isSaving()).toBe(false);

  const saved = await startSave({ id: "mine", title: "Mine", isOwner: true });
  vi.useFakeTimers();
  // The id proves that the model was stored. Whatever goes wrong from here on must not be reported
  // as a failed save.
  saved.flush({ id: "mine" });
  for (let attempt = 0; attempt < 3; attempt++) {
    bench.http.expectOne(({ params }) => params.get("eid") === "mine").error(new ProgressEvent("error"));
    vi.advanceTimersByTime(1000);
  }
  // None of the three reads succeeded, so this record was made from the entry; `tour` comes from
  // the flags that the save would send.
  expect(outcomes[1]).toMatchObject({ method: "update", bookmark: { id: "mine", title: "Mine", tour: true } });
});

it("replaces the stored model that the open story comes from, never a newer one", async () => {
  // Title and stored title are equal, so the user hasn't renamed the model, and a name that was
  // changed elsewhere has to be kept.
  const entry = { id: "mine", title: "Mine", storedTitle: "Mine" };
  const lost = await startSave(entry);
  lost.error(new ProgressEvent("error"));
  // It may have been stored all the same; a new name changes the record alone.
  const ownRevision = lost.request.body.index.revision;
  // Both revisions count as the user's own document: the one that was opened, and the one sent by
  // the save whose reply was lost. Neither may be taken for somebody else's work.
  for (const revision of [undefined, ownRevision]) {
    bench.store.dispatch(new SaveBookmark(entry, true, false));
    await showStored({ title: "New name", update_date_time: "2026-03-01T10:05" }, revision);
    const save = await findSave();
    // The version is the update time of the record just read, not one remembered from opening.
    expect(save.request.headers.get("X-Version")).toBe("2026-03-01T10:05");
    expect(save.request.body).toMatchObject({ name: "New name", index: { displayName: "New name" } });
    // Somebody else's document arrived first.
    save.flush(null, { status: 412, statusText: "Precondition Failed" });
    // The refused save reads everything again and now finds a foreign revision. It has to give up
    // and name that revision in its error instead of replacing the document.
    await showStored({}, "a colleague's");
    await vi.waitFor(() => expect(isSaving()).toBe(false));
    expect(outcomes.pop()).toMatchObject({ error: { revision: "a colleague's" } });
  }
});

it("renames the story that is stored by then, not the one that it had read before", async () => {
  bench.store.dispatch(new SaveBookmark({ id: "mine", title: "New name", isOwner: true }, false, false));
  // The first round is refused and the second accepted; each has its own version, so a value left
  // over from the first would show in the second.
  for (const [version, status] of [["2026-03-01T10:00", 412] as const, ["2026-03-01T10:05", 200] as const]) {
    // The version doubles as the document's revision, which lets the body prove which document was
    // renamed.
    await showStored({ tags: ["quiz", "mode-quiz"], update_date_time: version }, version);
    const save = await findSave();
    const { headers, body } = save.request;
    expect(headers.get("X-Version")).toBe(version);
    // The name changes, but the revision stays that of the stored story and the view mode survives
    // from the record's tags.
    expect(body).toMatchObject({ index: { revision: version, displayName: "New name" }, flags: { mode_quiz: "1" } });
    save.flush(status === 200 ? { id: "mine" } : null, { status, statusText: "" });
  }
  bench.http.expectOne(({ params }) => params.get("eid") === "mine").flush({ bookmark_info: { id: "mine", tags: [] } });
  expect(outcomes).toMatchObject([{ method: "update" }]);
});

it("sends no story that the service would refuse, and says why", async () => {
  const show = async (answer: (request: TestRequest) => void) => {
    bench.store.dispatch(new SaveBookmark({ id: "mine", title: "Mine" }, true));
    // Answers up to three reads, as many as a save attempts, and stops as soon as the save is
    // over.
    for (let tries = 0; tries < 3 && isSaving(); tries++) {
      answer(await vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("eid") === "mine")));
      await vi.advanceTimersByTimeAsync(1000);
    }
    // Throws if any request is left open, which shows that no story was posted.
    bench.http.verify();
    return describeRefusedSave("Mine", (outcomes.pop() as BookmarkSaveFailed).error);
  };
  // The fake clock also moves on with real time, so waiting for requests works while the seconds
  // between attempts can be skipped.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  // A server error leaves the stored version unknown after the last attempt, and the message has
  // to say that.
  expect(await show((request) => request.flush(null, { status: 500, statusText: "" }))).toContain("The stored version");
  const gone = { error: { error_id: "a", message: "This model was deleted." } };
  // A deleted model is a definite answer, so the service's own message has to reach the user.
  expect(await show((request) => request.flush(gone, { status: 404, statusText: "" }))).toContain("was deleted");
});

// A session can end by an explicit sign-out or by the profile of a different user arriving; both
// have to stop the saves.
it.each([
  ["after a sign-out", new LogoutSuccess()],
  ["in another tab", new GetUserProfileSuccess({ eid: "next" } as UserProfile)],
])("leaves nothing to whoever signs in next, %s", async (_, end) => {
  bench.store.dispatch(new GetUserProfileSuccess({ eid: "u7" } as UserProfile));
  // One save has been posted and the next is still reading its record, so both stages are covered.
  const save = await startSave({ title: "Private", isOwner: true });
  bench.store.dispatch(new SaveBookmark({ id: "mine", title: "Mine" }, true));
  const record = await vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("eid") === "mine"));
  // The same user's profile loaded again is no change of user and must leave both requests
  // running.
  bench.store.dispatch(new GetUserProfileSuccess({ eid: "u7" } as UserProfile));
  expect([save.cancelled, record.cancelled]).toEqual([false, false]);
  bench.store.dispatch(end);
  expect([save.cancelled, record.cancelled]).toEqual([true, true]);
  // Both saves report their entries as outcomes, so what the user typed isn't lost silently.
  expect(outcomes).toMatchObject([{ bookmarkEntry: { title: "Private" } }, { bookmarkEntry: { title: "Mine" } }]);
  expect(isSaving()).toBe(false);
});

it("looks for a newer version once the chapters' pictures are uploaded", async () => {
  // A picture in the form of a data URL isn't stored anywhere yet, so the save has to upload it
  // first.
  const snapshot = document.createElement("canvas").toDataURL();
  const [id] = bench.store.selectSnapshot(StoryChaptersState.getStoryChapterIds);
  bench.store.dispatch(
    new RegisterThumbnailURLsFromStory({ [id]: Object.assign(new ChapterThumbnail(), { snapshot }) }),
  );
  bench.store.dispatch(new SaveBookmark({ id: "mine", title: "Mine" }, true, false));
  const upload = await vi.waitFor(() => bench.http.expectOne("/ws/media/images/upload"));
  upload.flush({ uris: { small: "a.jpg" } });
  await vi.waitFor(() => bench.http.expectOne(({ params }) => params.get("eid") === "mine"));
});

it("counts a copy as saved when a collection refuses it", async () => {
  const bookmark = Object.assign(new Bookmark(), { id: "copy", type: ExportType.Bookmark });
  // The copying itself is replaced by a ready result, so that only the step after it is under
  // test.
  vi.spyOn(TestBed.inject(BookmarkSaverService), "copy").mockReturnValue(of({ bookmark, story: createStory() }));
  // Listens before the dispatch, since the success would otherwise pass unheard.
  const copied = firstValueFrom(TestBed.inject(Actions).pipe(ofActionSuccessful(CopyBookmarkSuccess)));
  const grant = { group_id: 1, visible: true, member_edit: false };
  const collection = { group_id: 1, collection_id: 9, collection_name: "Deleted meanwhile" };
  bench.store.dispatch(new CopyBookmark("source", "Copy", ExportType.Bookmark, "en", grant, [collection]));
  const request = await vi.waitFor(() => bench.http.expectOne("/ws/organization/collection/content"));
  // The copy exists by now, so a refusal by the collection must not turn it into a failure.
  request.flush(null, { status: 404, statusText: "Not Found" });
  expect((await copied).bookmark).toBe(bookmark);
});

it("doesn't take any answer for a yes", async () => {
  // Both answers arrive with a success status, but neither has an id: one has no body at all, the
  // other carries an error.
  for (const answer of [null, { error: { message: "Try later" } }]) {
    (await startSave({ id: "mine", title: "Mine", isOwner: true })).flush(answer);
    expect(outcomes.pop()).toBeInstanceOf(BookmarkSaveFailed);
  }
});

it("sends access and flags for owners alone", () => {
  const service = TestBed.inject(BookmarksService);
  const entry: BookmarkEntry = {
    title: "A",
    add_group_access: [{ group_id: 1, visible: true, member_edit: false }],
    remove_group_access: [{ group_id: 2 }],
  };
  // Undefined fields are left out of the comparison, as they also vanish when the body is written
  // as JSON.
  const names = Object.entries(service.getNormalizedBookmarkEntry(entry)).filter(([, value]) => value !== undefined);
  expect(names.map(([name]) => name)).toEqual(["name", "app_producttype", "app_productkey"]);
  // Added groups come before removed ones. Booleans are sent as "1" and "0", and an empty text
  // stands where a field doesn't apply, so a removal says nothing of visibility.
  expect(service.getNormalizedBookmarkEntry({ ...entry, isOwner: true }).group_access).toMatchObject([
    { group_id: 1, member_edit: "0", visibility: "1", remove: "" },
    { group_id: 2, member_edit: "", visibility: "", remove: "1" },
  ]);
});

it("shows the list that was asked for last, and never an empty one for a failure", () => {
  const load = (query: string) => {
    bench.store.dispatch(new BookmarksLoad(query, "en"));
    // Takes all requests that one load causes, as they share the query.
    return bench.http.match(({ params }) => params.get("q") === query);
  };
  const answer = (requests: ReturnType<typeof load>, title: string) =>
    requests.forEach((request) =>
      request.flush({ results: [Object.assign(new Bookmark(), { title, type: ExportType.Bookmark })] }),
    );
  const slow = load("slow");
  // The second load starts while the first is unanswered and has to cancel it; otherwise a late
  // "slow" could replace "fast".
  answer(load("fast"), "fast");
  expect(slow.every(({ cancelled }) => cancelled)).toBe(true);
  const titles = bench.store.selectSnapshot(BookmarksState.getBookmarks).map(({ title }) => title);
  expect(titles).toEqual(["fast"]);
  expect(bench.store.selectSnapshot(BookmarksState.getLoading)).toBe(false);

  const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  // A single failed request is enough for the message; showing the remaining results would look
  // like a complete list.
  load("lost").at(-1)?.error(new ProgressEvent("error"));
  expect(show).toHaveBeenCalledWith("The models could not be loaded.", expect.objectContaining({ label: "Try again" }));
});

it("says so when models can't be exported", async () => {
  const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  // No exporter is provided here: as if its code didn't arrive.
  bench.store.dispatch(new ExportBookmarks([], undefined, [], "", "en", undefined));
  expect(show).toHaveBeenCalledWith("Unable to export models.");
  // The flag has to be reset after the failure, or the export would seem to run forever.
  expect(bench.store.selectSnapshot(BookmarksState.getExporting)).toBe(false);
});

it("keeps a model's view mode when it is translated", async () => {
  // Nothing is sent: the test looks only at the entry that reaches `saveBookmark`.
  const save = vi.spyOn(TestBed.inject(BookmarksService), "saveBookmark").mockReturnValue(EMPTY);
  TestBed.inject(BookmarksService).translateBookmark("mine", "a/heart", ExportType.Module, "es").subscribe();
  // The translation is asked for before the stored model is read, so it has to be answered before
  // `showStored`.
  const texts = await vi.waitFor(() => bench.http.expectOne(({ url }) => url.includes("/tr/")));
  texts.flush({ displayName: "Corazón" });
  await showStored({ viewMode: "mode-quiz" });
  // The call gave no view mode, so this one can only come from the stored record; the title is the
  // translated name.
  expect(save.mock.lastCall?.[0]).toMatchObject({ id: "mine", title: "Corazón", viewMode: "mode-quiz" });
});
