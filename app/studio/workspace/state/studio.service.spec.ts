/*
 * Checks when StudioService saves, when it asks, and whether the user may leave. Most cases build
 * the service with createStudio on a real store. Unsaved work comes from ChangeTracker.markDirty,
 * or from a Subject piped through trackUpload, which counts as a running upload until it completes
 * or fails. Where a mocked saveContent calls changes.start(), that clears the changes as a
 * finished save would. Leaving waits 5000 ms for a running save before it asks, so the cases about
 * that wait use fake timers and others make do with short real pauses.
 */
import type { Provider } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { GetUserProfileSuccess } from "@app/auth/auth.actions";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { answer } from "@app/core/events/outcome";
import { MessageService } from "@app/core/events/message.service";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import { rootStates } from "@app/shell/start/root-states";
import { ModuleSaverService } from "@app/story/modules/module-saver.service";
import { SaveModule, SaveModuleSuccess } from "@app/story/modules/modules.actions";
import { Bookmark } from "@app/story/open/bookmark";
import { SetIncomingStoryId } from "@app/story/open/story.actions";
import { createStory } from "@app/story/testing/sample-stories";
import { provideHttpClient } from "@angular/common/http";
import { Store, provideStore } from "@ngxs/store";
import { NEVER, Subject, firstValueFrom, of } from "rxjs";
import { expect, it, vi } from "vitest";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { ChangeTracker } from "./change-tracker";
import { StudioService } from "./studio.service";

it.each([Application.Studio, Application.Viewer])("saves a new model in the edition %s", async (application) => {
  // Only openSaveDialog is provided, so the case passes only if saveContent takes the "saveAs"
  // path and hands on the bookmark from the dialog's result.
  const openSaveDialog = vi.fn(async () => ({ bookmark: new Bookmark() }));
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootStates, { developmentMode: false }),
      provideHttpClient(),
      { provide: BookmarkActionService, useValue: { openSaveDialog } },
    ],
  });
  // The environment object is shared by all cases in the file, so its application is put back even
  // when the expectation fails.
  const own = environment.application;
  environment.application = application;
  try {
    expect(await TestBed.inject(StudioService).saveContent(new Bookmark())).toBeInstanceOf(Bookmark);
  } finally {
    environment.application = own;
  }
});

/** With an open model that can be saved. */
function createStudio(...providers: Provider[]): StudioService {
  // The extra providers come last, so they win over an earlier one for the same token. They have
  // to be set here, before the first inject creates the services.
  TestBed.configureTestingModule({
    providers: [provideStore(rootStates, { developmentMode: false }), provideHttpClient(), providers],
  });
  const studio = TestBed.inject(StudioService);
  // No story is loaded into the store, so the real method would return undefined and canDeactivate
  // would let the user go at once. Each call returns the same instance, which publishBookmark
  // relies on when it compares records.
  vi.spyOn(studio, "getOpenBookmark").mockReturnValue(new Bookmark());
  // canDeactivate also needs a user profile before it considers asking.
  TestBed.inject(Store).dispatch(new GetUserProfileSuccess({ eid: "u7" } as never));
  // Starts the tracker before a case marks anything dirty, as a later start() would clear the
  // mark.
  studio.initialize();
  return studio;
}

it.each([0, 1])(
  "leaves the page once the module that is being saved is stored, with %i questions open",
  async (questions) => {
    vi.useFakeTimers();
    // A preparation that doesn't emit keeps the save running until the case dispatches the answer
    // itself.
    const studio = createStudio({ provide: ModuleSaverService, useValue: { prepare: () => NEVER } });
    const { openDialogs } = TestBed.inject(DialogService);
    TestBed.inject(ChangeTracker).markDirty();
    const store = TestBed.inject(Store);
    const save = new SaveModule("demos/a.json", {});
    store.dispatch(save);
    const leaves = studio.canDeactivate();
    // With 0 no time passes and the wait for the save goes on. With 1 a minute passes, well over
    // the 5000 ms, and the question opens. Its being open stops further ones, so the count stays
    // at 1.
    await vi.advanceTimersByTimeAsync(questions * 60_000);
    // "Back", pressed once more, closes other dialogs.
    dispatchEvent(new PopStateEvent("popstate"));
    expect(openDialogs).toHaveLength(questions);
    store.dispatch(answer(save, new SaveModuleSuccess("demos/a.json", createStory(), false)));
    // The open question closes itself through a delay(0), which needs the fake clock to move. It
    // closes with false, meaning nothing is left to save, and canDeactivate turns that into true.
    await vi.advanceTimersByTimeAsync(1);
    expect(await leaves).toBe(true);
    expect(openDialogs).toHaveLength(0);
    vi.useRealTimers();
  },
);

it.each([
  [0, 0],
  [0, 1],
  [1, 0],
  [1, 1],
])(
  "asks before a running upload is lost, whenever the user leaves, and saves %i changes at once and the %i that it brings",
  async (written, brought) => {
    const studio = createStudio();
    const upload = new Subject<string>();
    upload.pipe(TestBed.inject(PendingEditsService).trackUpload()).subscribe();
    expect(studio.hasUnsavedChanges()).toBe(true);

    const ask = vi.spyOn(TestBed.inject(DialogService), "openConfirmDialog");
    // The object has no close method. It needs none, because closed emits on subscription and
    // takeUntil ends the stream that would call it.
    ask.mockReturnValue({ closed: of(true) } as never);
    const changes = TestBed.inject(ChangeTracker);
    if (written) changes.markDirty();
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const save = vi.spyOn(studio, "saveContent").mockImplementation(async () => {
      changes.start();
      return true;
    });
    const settle = () => new Promise((resolve) => setTimeout(resolve, 20));
    const leaves = [studio.canDeactivate()];
    await settle();
    // The first question is answered by now, so a second one is asked, but its "Save" joins the
    // save that already waits for the upload. That is why the message is shown once for two
    // questions.
    leaves.push(studio.canDeactivate());
    await settle();
    expect(ask).toHaveBeenCalledTimes(2);
    expect([save.mock.calls.length, show.mock.calls.length]).toEqual([written, 1]);
    // An upload was running during the first pass of saveAll, so it makes another pass once the
    // upload ends. With [1, 1] that gives one save before and one after, 2 in all.
    if (brought) changes.markDirty();
    upload.complete();
    expect(await Promise.all(leaves)).toEqual([true, true]);
    expect(save).toHaveBeenCalledTimes(written + brought);
    expect(studio.hasUnsavedChanges()).toBe(false);
  },
);

// The last number counts calls of saveContent. Two presses give 2, and the arrived file adds a
// third only where saveAll runs and the model is still open.
it.each([
  ["saves it when it has arrived", Application.Studio, false, 3],
  ["leaves a model alone that was closed meanwhile", Application.Studio, true, 2],
  ["opens no dialog for it by itself", Application.Vond, false, 2],
])("says that a file is missing in what was saved, and %s", async (_name, application, isLeft, saves) => {
  const own = environment.application;
  environment.application = application;
  const studio = createStudio();
  const changes = TestBed.inject(ChangeTracker);
  const upload = new Subject<string>();
  upload.pipe(TestBed.inject(PendingEditsService).trackUpload()).subscribe();
  const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  const save = vi.spyOn(studio, "saveContent").mockImplementation(async () => {
    changes.start();
    return true;
  });
  const pressed: Promise<void>[] = [];
  for (const times of [1, 2]) {
    pressed.push(studio.save());
    // Waiting for the message means that the first save has ended. A second press during it would
    // only mark the running save as repeated.
    await expect.poll(() => show.mock.calls.length).toBe(times);
    expect(show).toHaveBeenLastCalledWith(expect.stringContaining("a file is still on its way"));
  }
  if (isLeft) TestBed.inject(Store).dispatch(new SetIncomingStoryId("other", ExportType.Bookmark, true));
  // Must precede complete(), so that the change is there when both waiting calls look for it. They
  // still share one save: whichever comes second finds the story stored or a save running.
  changes.markDirty();
  upload.complete();
  await Promise.all(pressed);
  expect(save).toHaveBeenCalledTimes(saves);
  expect(show).toHaveBeenCalledTimes(2);
  environment.application = own;
});

it("also saves a file that arrives after its model was saved to be published", async () => {
  const publish = vi.fn();
  const studio = createStudio({ provide: BookmarkActionService, useValue: { publish } });
  const changes = TestBed.inject(ChangeTracker);
  const upload = new Subject<string>();
  upload.pipe(TestBed.inject(PendingEditsService).trackUpload()).subscribe();
  vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  vi.spyOn(studio, "getBookmarkSaveType").mockReturnValue("save");
  vi.spyOn(studio, "confirmSaveDialog").mockResolvedValue(true);
  // Returns another record than the open one, which is how publishBookmark knows that a save took
  // place and that it should follow up on the upload.
  vi.spyOn(studio, "saveBookmark").mockResolvedValue(new Bookmark());
  const save = vi.spyOn(studio, "saveContent").mockImplementation(async () => {
    changes.start();
    return true;
  });
  await studio.publishBookmark();
  expect([publish.mock.calls.length, save.mock.calls.length]).toEqual([1, 0]);
  changes.markDirty();
  upload.complete();
  // publishBookmark doesn't wait for the follow-up save, so there is no promise to await here.
  await expect.poll(() => save.mock.calls.length).toBe(1);
});

it("saves one after the other, and can save again after a dialog's code didn't come", async () => {
  const studio = createStudio();
  // The one true lets the repeated run go round again, and the false after it would end the loop.
  vi.spyOn(studio, "hasUnsavedChanges").mockReturnValueOnce(true).mockReturnValue(false);
  const saveContent = vi
    .spyOn(studio, "saveContent")
    .mockRejectedValueOnce(new Error("offline"))
    .mockResolvedValue(true);
  await expect(studio.save()).rejects.toThrow("offline");
  // The first call starts a run and the other two only mark it as repeated, so both are covered by
  // a single further "save". This also shows that the rejected run was cleared, as otherwise all
  // three would be turned away.
  await Promise.all([studio.save("saveAs"), studio.save("save"), studio.save("save")]);
  expect(saveContent.mock.calls.map(([, type]) => type)).toEqual([undefined, "saveAs", "save"]);
});

it("asks once, however often the user leaves, and only after the saves that were asked for", async () => {
  const studio = createStudio();
  TestBed.inject(ChangeTracker).markDirty();
  const save = new Subject<undefined>();
  vi.spyOn(studio, "saveContent").mockReturnValue(firstValueFrom(save));
  const ask = vi.spyOn(TestBed.inject(DialogService), "openConfirmDialog");
  ask.mockReturnValue({ closed: of(false) } as never);
  void studio.save();
  const leaves = [studio.canDeactivate(), studio.canDeactivate()];
  // 20 ms is far below the 5000 ms after which the question would come despite the running save.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(ask).not.toHaveBeenCalled();
  // Undefined means that nothing was stored, so the changes remain and there is still something to
  // ask about.
  save.next(undefined);
  expect(await Promise.all(leaves)).toEqual([true, true]);
  expect(ask).toHaveBeenCalledOnce();
});

it("lets the user leave although a save is never answered", async () => {
  vi.useFakeTimers();
  const studio = createStudio();
  const changes = TestBed.inject(ChangeTracker);
  changes.markDirty();
  // A map that isn't empty counts as a running save, and nothing in this case empties it.
  changes.saves$.next(new Map([[{}, 1]]));
  const answers = [true, false];
  const ask = vi.spyOn(TestBed.inject(DialogService), "openConfirmDialog");
  ask.mockImplementation(() => ({ closed: of(answers.shift()) }) as never);
  const save = vi.spyOn(studio, "saveContent");
  for (const times of [1, 2]) {
    const leaves = studio.canDeactivate();
    // The first question comes after 5 s. Its "Save" then waits for the stuck save, so the second
    // question comes only after 20 s. A minute covers either.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(ask).toHaveBeenCalledTimes(times);
    // The first promise is still waiting for the stuck save, so awaiting it would hang. The second
    // is answered with "Don't Save" and resolves.
    if (times === 2) expect(await leaves).toBe(true);
  }
  expect(save).not.toHaveBeenCalled();
  vi.useRealTimers();
});

it.each(["before", "after"])(
  'keeps the user on the page when an upload fails %s "Save" is pressed in the question',
  async (when) => {
    const studio = createStudio();
    const pendingEdits = TestBed.inject(PendingEditsService);
    const upload = new Subject<string>();
    // The failure is counted here by the subscriber. The service compares this count with the one
    // it read before asking.
    upload.pipe(pendingEdits.trackUpload()).subscribe({ error: () => pendingEdits.failedUploads++ });
    const changes = TestBed.inject(ChangeTracker);
    // Resolves to undefined although the changes are cleared: saveChanges goes by the tracker's
    // isStored, not by this result.
    const save = vi.spyOn(studio, "saveContent").mockImplementation(async () => void changes.start());
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const leaves = studio.canDeactivate();
    const { openDialogs } = TestBed.inject(DialogService);
    await expect.poll(() => openDialogs).toHaveLength(1);
    if (when === "after") {
      changes.markDirty();
      openDialogs[0].close(true);
    }
    upload.error(new Error("offline"));
    // Before an answer, the failed upload closes the question with undefined, which counts as
    // cancelled. After "Save", saveAll stores the other change, finds the count risen from 0 to 1,
    // shows the message and returns false.
    expect(await leaves).toBe(false);
    // What else was changed is saved all the same.
    expect([save.mock.calls.length, show.mock.calls.length]).toEqual(when === "after" ? [1, 1] : [0, 0]);
  },
);

it("saves nothing again that a running save stores, though the user has said so", async () => {
  vi.useFakeTimers();
  const studio = createStudio();
  const changes = TestBed.inject(ChangeTracker);
  changes.markDirty();
  changes.saves$.next(new Map([[{}, 1]]));
  vi.spyOn(studio, "confirmSaveDialog").mockResolvedValue(true);
  const save = vi.spyOn(studio, "saveContent");
  const leaves = studio.canDeactivate();
  await vi.advanceTimersByTimeAsync(10_000);
  // Takes the part of the running save's success. saveAll has been waiting for it since the answer
  // at 5 s, and then finds the story no longer dirty.
  changes.start();
  await vi.advanceTimersByTimeAsync(1);
  expect(await leaves).toBe(true);
  expect(save).not.toHaveBeenCalled();
  vi.useRealTimers();
});

it("takes the question back when the router has kept the user on the page", async () => {
  const studio = createStudio();
  TestBed.inject(ChangeTracker).markDirty();
  const leaves = studio.canDeactivate();
  const { openDialogs } = TestBed.inject(DialogService);
  await expect.poll(() => openDialogs).toHaveLength(1);
  // Once this navigation is over and none is current, stays$ emits and closes the question with
  // undefined. canDeactivate returns true only for false or a completed save, so the result is
  // false.
  await TestBed.inject(Router).navigateByUrl("/");
  expect(await leaves).toBe(false);
  expect(openDialogs).toHaveLength(0);
});
