/*
 * Tests the save dialog from a change in its form to the action it dispatches, and from an outcome
 * to the message and the closing. The helper open builds the dialog over a fake store and fake
 * services and returns the handles that the tests use. Dispatching never completes by itself, so a
 * save stays pending until a test announces its outcome through the fake action stream.
 * SavesUnderWay isn't replaced, so the blocking of repeated saves is tested as well.
 */
import { HttpErrorResponse } from "@angular/common/http";
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { AuthState } from "@app/auth/auth.state";
import {
  BookmarkSaveFailed,
  BookmarkSaved,
  CopyBookmark,
  CopyBookmarkSuccess,
  SaveBookmark,
  UpdateBookmarkCollections,
} from "@app/bookmarks/bookmarks.actions";
import { TeamPermission } from "@app/core/records/team.records";
import { PositionsService } from "@app/stage/positions.service";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { answer } from "@app/core/events/outcome";
import { MessageService } from "@app/core/events/message.service";
import { Bookmark } from "@app/story/open/bookmark";
import type { Story } from "@app/story/open/story.records";
import { StoryService } from "@app/story/open/story.service";
import { OrganizationsService } from "@app/teams/organizations.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ActionStatus, Actions, Store } from "@ngxs/store";
import { NEVER, Subject, of, throwError } from "rxjs";
import { describe, expect, it, vi } from "vitest";
import { SaveBookmarkDialogComponent } from "./save-bookmark-dialog.component";
import { SavesUnderWay } from "./saves-under-way.service";
import type { SaveFormValue } from "./save-dialog.records";

const { AddToMyLibrary, Duplicate, Manage, SaveFromEdit, SaveFromView } = BookmarkAction;
/**
 * The team's two collections, 11 and 12. The model starts in the first, so selecting 12 alone
 * means one addition and one removal.
 */
const [first, second] = [11, 12].map((id) => ({ group_id: 7, collection_id: id, collection_name: `Term ${id}` }));
const teamAccess = { group_id: 7, visible: true, member_edit: false };
const teamModule = { type: "module", module_accessor_level: "group" };

/** The model is the user's own, shared with the team, and in its first collection. */
function open(action: BookmarkAction, fields: Partial<Bookmark> = {}, { hasTeam = true, queryFails = false } = {}) {
  // The fields of a test are assigned last and override these defaults.
  const own = { id: "b1", title: "Heart", is_owner: true, tags: ["public"], group_access: [teamAccess] };
  const bookmark = Object.assign(new Bookmark(), own, fields);
  // Answers are looked up by the selector itself. One that isn't listed yields undefined, so
  // collections don't count as loading and no chapter is selected. The camera is therefore never
  // captured, and an empty PositionsService is enough.
  const values = new Map<unknown, unknown>([
    [AuthState.getUserRole, { permissions: [TeamPermission.EditBookmarks, TeamPermission.AddTeamBookmarks] }],
    [AuthState.getUserLanguage, "fr"],
    [OrganizationsState.getOrganization, hasTeam ? { id: 7 } : undefined],
    [OrganizationsState.getCollections, [first, second]],
  ]);
  const [dispatch, close, show] = [vi.fn((_action: object) => NEVER), vi.fn(), vi.fn()];
  const store = {
    dispatch,
    selectSnapshot: (selector: unknown) => values.get(selector),
    selectSignal: (selector: unknown) => signal(values.get(selector)),
    select: (selector: unknown) => of(values.get(selector)),
  };
  const actions = new Subject<object>();
  // Both variants answer during construction, so the memberships are known, or known to be
  // missing, by the time open returns.
  const holders = queryFails
    ? throwError(() => "offline")
    : of([{ ...first, collection_content: [{ collection_content_id: 501 }] }]);
  TestBed.configureTestingModule({
    providers: [
      { provide: DIALOG_DATA, useValue: { bookmark, action } },
      { provide: DialogRef, useValue: { close } },
      { provide: Store, useValue: store },
      { provide: Actions, useValue: actions },
      { provide: MessageService, useValue: { show } },
      { provide: OrganizationsService, useValue: { getCollections: () => holders } },
      { provide: PositionsService, useValue: {} },
      { provide: StoryService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(SaveBookmarkDialogComponent);
  const dialog = fixture.componentInstance;
  return {
    bookmark,
    close,
    dispatch,
    show,
    leave: () => fixture.destroy(),
    // Bracket access reaches the protected form, which TypeScript refuses with a dot.
    canChangeAccess: () => dialog["form"].controls.addTo.enabled && dialog["form"].controls.modelPermissions.enabled,
    /** Ends a request, the last one unless another is given. */
    async announce(outcome: object, request = dispatch.mock.lastCall![0]) {
      // The outcome is tied to one request, so a test can also answer a request that isn't the
      // dialog's. The timeout lets the awaiting handleSubmit finish before the test goes on.
      actions.next({ action: answer(request, outcome), status: ActionStatus.Dispatched });
      await new Promise((resolve) => setTimeout(resolve));
    },
    /** Gives the action that was dispatched. */
    submit(changes: Partial<SaveFormValue> = {}) {
      // Changes only the controls that are named. Constructing the dialog dispatches nothing here,
      // since the collections are already present, so undefined as a result means that the submit
      // was refused.
      dialog["form"].patchValue(changes);
      void dialog.handleSubmit();
      return dispatch.mock.lastCall?.[0];
    },
  };
}

describe("the save dialog", () => {
  // The first test: later ones leave saves behind that are never answered.
  it("tells what came of a save that the user didn't wait for, and keeps the tab open until then", async () => {
    // dispatchEvent returns false once a listener has prevented a cancelable event, so true means
    // that the tab may close freely.
    const mayUnload = () => window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
    const { announce, leave, show, submit } = open(SaveFromView);
    // Listeners sit on the window, which outlives a test. A save left pending by an earlier test
    // would make this fail.
    expect(mayUnload()).toBe(true);
    submit();
    leave();
    expect(mayUnload()).toBe(false);
    // Opened again, the dialog would save a second copy.
    const isBusy = () => TestBed.inject(SavesUnderWay).has("b1");
    expect(isBusy()).toBe(true);
    const copy = Object.assign(new Bookmark(), { title: "Heart" });
    await announce(new CopyBookmarkSuccess(copy, {} as Story));
    // The undefined second argument shows that a destroyed dialog doesn't offer to open the model.
    expect(show.mock.calls).toEqual([['"Heart" saved to your library.', undefined]]);
    expect(mayUnload()).toBe(true);
    expect(isBusy()).toBe(false);
  });

  it("sends one request for two clicks, and takes no other model's outcome for its own", async () => {
    const { announce, close, show, submit, dispatch } = open(Duplicate);
    const request = submit({ title: "Mine" })!;
    submit();
    expect(dispatch).toHaveBeenCalledOnce();
    // Same kind of action and outcome, but another request: the dialog has to go by the request
    // and not by the type of the outcome.
    const other = new CopyBookmark("other", "Other", "bookmark" as never);
    await announce(new CopyBookmarkSuccess(new Bookmark(), {} as Story), other);
    expect([close, show].some((call) => call.mock.calls.length)).toBe(false);
    await announce(new CopyBookmarkSuccess(new Bookmark(), {} as Story), request);
    expect(close).toHaveBeenCalledOnce();
  });

  it("duplicates under a title of 60 characters at most, also into a collection that holds the source", () => {
    const title = "x".repeat(58);
    // 8 characters of prefix and 58 of title make 66, so the last six are cut off.
    const copied = `Copy of ${title}`.slice(0, 60);
    // The source is already in the first collection, yet the copy is added to it, because a new
    // model has no memberships of its own. No public access is expected, since a team's member
    // isn't offered that choice for a copy.
    expect(open(Duplicate, { title }).submit({ addTo: "team" })).toEqual(
      new CopyBookmark("b1", copied, "bookmark" as never, "fr", teamAccess, [first], expect.any(String)),
    );
  });

  it.each([Duplicate, SaveFromView])("shares a copy with everybody as the form says (%s)", (action) => {
    // Without a team the sharing choice is offered. It starts from the source's "public" tag, and
    // a new model sends it even when untouched.
    expect(open(action, {}, { hasTeam: false }).submit()).toMatchObject({ publicAccess: true });
  });

  // Three reasons to refuse: a managed model without changes, a title of one space, and a title
  // one character over the limit of 60.
  it.each([
    [Manage, {}],
    [AddToMyLibrary, { title: " " }],
    [Manage, { title: "x".repeat(61) }],
  ])("sends nothing for %s with %o", (action, changes) => expect(open(action).submit(changes)).toBeUndefined());

  it("takes a model that becomes private out of the team and its collections, and leaves it public", () => {
    const { bookmarkEntry, serializeScene } = open(Manage).submit({ addTo: "private" }) as SaveBookmark;
    expect(serializeScene).toBe(false);
    expect(bookmarkEntry).toMatchObject({ id: "b1", add_group_access: [], remove_group_access: [teamAccess] });
    // The removal names the collection together with the model's entry in it, 501, which came from
    // the membership query.
    expect([...bookmarkEntry.removeCollections!]).toEqual([[first, 501]]);
    // The tag "public" was there at the start and the form wasn't changed on that point, so the
    // key is left out.
    expect(bookmarkEntry).not.toHaveProperty("public_access");
  });

  it.each([
    [true, "have been saved to your library."],
    [false, "was moved to its author's private library."],
  ])("says in whose library a model is private (the user's own: %s)", async (is_owner, text) => {
    const { announce, bookmark, show, submit } = open(Manage, { is_owner });
    submit({ addTo: "private" });
    // The result doesn't lack its collections, so the text is the managing dialog's own and not
    // that of describeSaved.
    await announce(new BookmarkSaved(bookmark, {} as Story, "update"));
    expect(show).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(text), undefined);
  });

  // With a team the choice is there because the user owns a model that is already public; without
  // one, managing is enough to offer it.
  it.each([true, false])("lets users end the public sharing, with a team: %s", (hasTeam) => {
    const { bookmarkEntry } = open(Manage, {}, { hasTeam }).submit({ publicAccess: false }) as SaveBookmark;
    expect(bookmarkEntry).toMatchObject({ public_access: false, remove_group_access: [] });
  });

  it("sends neither the name nor the access that the user left as they were", () => {
    // Selecting 12 replaces the preselected 11. That makes the form dirty and allows the submit,
    // while title and access stay as they were.
    const { bookmarkEntry } = open(Manage).submit({ selectedCollections: [12] }) as SaveBookmark;
    expect(bookmarkEntry).toMatchObject({ title: "Heart", storedTitle: "Heart", add_group_access: [] });
    expect(bookmarkEntry).not.toHaveProperty("public_access");
    expect(bookmarkEntry.addCollections).toEqual([second]);
  });

  it("lets only the owner change who may see and edit a model", () => {
    expect(open(Manage).canChangeAccess()).toBe(true);
    // A test module can't be configured again once it has created a component, so a second dialog
    // in the same test needs a reset.
    TestBed.resetTestingModule();
    // The team's members may edit this model, but the user neither owns it nor has the permission
    // to edit all of the team's models.
    const shared = { is_owner: false, group_access: [{ ...teamAccess, member_edit: true }] };
    expect(open(Manage, shared).canChangeAccess()).toBe(false);
  });

  it("offers a team's members no new public sharing", () => {
    // Without the "public" tag there is no earlier sharing to take back, so the choice isn't
    // offered. The new title is what makes the submit possible.
    const { bookmarkEntry } = open(Manage, { tags: [] }).submit({ title: "New" }) as SaveBookmark;
    expect(bookmarkEntry).not.toHaveProperty("public_access");
  });

  // In the first case the source's collection is preselected, but the copy stays private and so
  // joins none. In the second the failed query leaves the field disabled and the memberships
  // empty, and the title is still saved.
  it.each([
    ["a private copy of the viewed model", SaveFromView, { includeViewChanges: true }, false],
    ["a model whose collections can't be read", Manage, { title: "New" }, true],
  ])("changes no collection for %s", (_name, action, changes, queryFails) => {
    const { bookmarkEntry } = open(action, {}, { queryFails }).submit(changes) as SaveBookmark;
    expect(bookmarkEntry).toMatchObject({ addCollections: [], removeCollections: new Map() });
  });

  it("changes only the collections of a team's module", () => {
    const { submit, bookmark } = open(Manage, teamModule);
    // The action takes the model itself, the collections to add, and a map from each collection to
    // remove to the model's entry in it.
    expect(submit({ selectedCollections: [12] })).toEqual(
      new UpdateBookmarkCollections(bookmark, [second], new Map([[first, 501]])),
    );
  });

  it("saves the studio's work on a team's module as a new model", () => {
    const action = open(SaveFromEdit, teamModule).submit({ title: "Mine" });
    expect(action).toBeInstanceOf(SaveBookmark);
    // The module's id must not be sent, or the work would be stored over the team's module. The
    // undefined id marks a new model.
    expect(action).toMatchObject({ serializeScene: true, bookmarkEntry: { id: undefined, title: "Mine" } });
  });

  it("stays open after a failure, and doesn't call refused collections a success", async () => {
    const { submit, announce, bookmark, show, close } = open(Manage);
    const refusal = { error: { error_id: "REQ01.00404", message: "The model was deleted." } };
    // One error for each of the first four expected messages, in the same order. The text
    // "offline" explains nothing and leads to the general message; the others have a status or a
    // body that does.
    for (const error of [
      "offline",
      new HttpErrorResponse({ status: 401 }),
      new HttpErrorResponse({ status: 404, error: refusal }),
      new HttpErrorResponse({ status: 413, error: "<html></html>" }),
    ]) {
      // Each failure ends the pending save, so the next submit goes through. An empty selection
      // still differs from the membership in 11, which keeps the form dirty each time.
      const { bookmarkEntry } = submit({ selectedCollections: [] }) as SaveBookmark;
      await announce(new BookmarkSaveFailed(bookmarkEntry, error));
    }
    expect(close).not.toHaveBeenCalled();
    submit();
    // The last argument reports that the collections were refused. The dialog closes all the same,
    // since the model itself was saved, but the message says what is missing.
    await announce(new BookmarkSaved(bookmark, {} as Story, "update", false, true));
    expect(show.mock.calls.map(([message]) => message)).toEqual([
      'Unable to save bookmark "Heart". Please try again.',
      'Unable to save "Heart". Sign in to your account in another tab, then save again.',
      'Unable to save "Heart". The model was deleted.',
      'Unable to save "Heart". It is too large.',
      '"Heart" was saved, but its collections could not be updated.',
    ]);
    expect(close).toHaveBeenCalledWith(expect.any(BookmarkSaved));
  });
});
