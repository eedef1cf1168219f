/*
 * Checks which actions a bookmark offers, how its primary button reads and what happens when an
 * action is taken. `getActions` sets up the test module with a fake router and store, so each test
 * calls it before injecting the service, even where its result is ignored. Dialogs and messages
 * are replaced by spies, and the expectations count their calls.
 */
import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { hiddenChaptersText } from "@app/auth/permissions";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { TeamPermission } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { Bookmark } from "@app/story/open/bookmark";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { MessageService } from "@app/core/events/message.service";
import { Store } from "@ngxs/store";
import { EMPTY, of } from "rxjs";
import { afterEach, describe, expect, it, vi } from "vitest";
import { BookmarkActionService } from "./bookmark-action.service";

const { EditBookmarks, PublishBookmarks, CopyUrl, SavePrivateBookmarks } = TeamPermission;
const { AddToMyLibrary, CopyURL, Delete, Duplicate, Edit, Manage, Publish, SaveFromView, Share } = BookmarkAction;

describe("BookmarkActionService", () => {
  // `matchMedia` and `open` belong to the shared window, so their spies must not outlive a test.
  afterEach(() => vi.restoreAllMocks());

  const viewer = { permissions: [CopyUrl, SavePrivateBookmarks] };
  // Differs from the viewer by exactly the rights to edit and to publish.
  const creator = { permissions: [EditBookmarks, PublishBookmarks, ...viewer.permissions] };

  function getActions(
    fields: Partial<Bookmark>,
    { url = "/view?id=1", hasTeam = true, isNarrow = false, role = creator } = {},
  ) {
    vi.spyOn(window, "matchMedia").mockReturnValue({ matches: isNarrow } as MediaQueryList);
    // Answers any selector other than `hasOrganization` with the role, so a service that reads
    // another part of the state would get the role there too.
    const selectSnapshot = (selector: unknown) => (selector === OrganizationsState.hasOrganization ? hasTeam : role);
    TestBed.configureTestingModule({
      providers: [
        { provide: Router, useValue: { url } },
        { provide: Store, useValue: { selectSnapshot } },
      ],
    });
    // Assigned onto a real Bookmark, so fields that a case leaves out keep the defaults of the
    // class.
    const model = Object.assign(new Bookmark(), fields);
    return TestBed.inject(BookmarkActionService).getBookmarkActions(role, model, hasTeam);
  }

  const own = { type: "bookmark", is_owner: true };
  // Compare rows with the first: a narrow screen loses Edit, Publish and Manage, while the viewer
  // role loses only Edit and Publish from an own model. The "tovrel" tag removes every action,
  // even for the owner.
  it.each([
    ["an own model in the viewer", own, {}, [SaveFromView, Edit, Publish, CopyURL, Manage, Duplicate, Delete]],
    ["the same on a narrow screen", own, { isNarrow: true }, [SaveFromView, CopyURL, Duplicate, Delete]],
    [
      "the platform's model for somebody without a team",
      { type: "module" },
      { url: "/explore", hasTeam: false },
      [AddToMyLibrary, Edit, Publish, Share],
    ],
    [
      "an own public model when a team has made its author a viewer",
      { ...own, tags: ["public"] },
      { role: viewer },
      [SaveFromView, CopyURL, Manage, Duplicate, Delete],
    ],
    ["a team's module", { type: "module", module_accessor_level: "group" }, {}, [Edit, Publish, Manage]],
    ["a model for the partner's display", { ...own, tags: ["tovrel"] }, {}, []],
  ])("offers for %s what may be done", (_name, fields, options, actions) => {
    // `toEqual` compares arrays in order, so the sequence of the actions is part of the
    // expectation.
    expect(getActions(fields, options)).toEqual(actions);
  });

  // A tour wins over a quiz when a module has both. The quiz view mode alone, without `quiz`,
  // gives plain "View", and the Import mode overrides the quiz label.
  it.each([
    [{ tour: true, quiz: true, viewMode: BookmarkViewMode.Content }, GalleryActionMode.Explore, "View Tour"],
    [{ quiz: true, viewMode: BookmarkViewMode.Quiz }, GalleryActionMode.Explore, "Take Quiz"],
    [{ type: "module", quiz: true }, GalleryActionMode.Explore, "Take Quiz"],
    [{ type: "module", quiz: true, tour: true }, GalleryActionMode.Explore, "View Tour"],
    [{ viewMode: BookmarkViewMode.Quiz }, GalleryActionMode.Explore, "View"],
    [{ tags: ["tovrel"] }, GalleryActionMode.Explore, "View in XR"],
    [{ quiz: true, viewMode: BookmarkViewMode.Quiz }, GalleryActionMode.Import, "Import"],
  ])("labels the primary button of %o in the mode %s %s", (fields, mode, label) => {
    getActions({});
    const service = TestBed.inject(BookmarkActionService);
    // True for every row, which also shows that such a device changes nothing for models without
    // the tag.
    vi.spyOn(service, "isTovrelDevice").mockReturnValue(true);
    expect(service.getBookmarkPrimaryActionLabel(Object.assign(new Bookmark(), fields), mode)).toBe(label);
  });

  // The second column is what `window.open` returns: null stands for a tab that didn't open, an
  // empty object for one that did. The unavailable model needs its own message although its tab is
  // null too.
  it.each([
    [{ unavailable: true }, null, 'Error opening "Heart", it is unavailable.'],
    [{ embed_url_path: "/widgets/lab/" }, {}, '"Heart" loaded in a new tab.'],
    [{ embed_url_path: "/widgets/lab/" }, null, 'Error launching "Heart" in a new tab.'],
  ])("says what became of viewing %o", (fields, tab, message) => {
    getActions({});
    vi.spyOn(window, "open").mockReturnValue(tab as Window | null);
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    TestBed.inject(BookmarkActionService).view(Object.assign(new Bookmark(), { title: "Heart" }, fields));
    expect(show).toHaveBeenCalledExactlyOnceWith(message);
  });

  // The bookmark has no `is_owner`, which makes the quiz foreign. These four actions must end in
  // the message and never reach the save dialog.
  it.each([Edit, SaveFromView, AddToMyLibrary, Duplicate])(
    "gives a foreign quiz's chapters away by no %s",
    (action) => {
      getActions({});
      const service = TestBed.inject(BookmarkActionService);
      const openDialog = vi.spyOn(service, "openSaveDialog").mockResolvedValue(undefined);
      const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
      // Not awaited, so the message has to be shown before the service first waits for anything.
      service.handleBookmarkAction(action, Object.assign(new Bookmark(), { viewMode: BookmarkViewMode.Quiz }));
      expect(show).toHaveBeenCalledExactlyOnceWith(hiddenChaptersText);
      expect(openDialog).not.toHaveBeenCalled();
    },
  );

  // Three runs share the same spies, so the call counts add up: the dialog opens in the first run
  // only, and the message appears in the second only.
  it("manages a model as it is now, not as an old list shows it", async () => {
    getActions({});
    const service = TestBed.inject(BookmarkActionService);
    const openDialog = vi.spyOn(service, "openSaveDialog").mockResolvedValue(undefined);
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const current = Object.assign(new Bookmark(), own, { id: "b1", title: "Renamed" });
    const read = vi.spyOn(TestBed.inject(BookmarksService), "getBookmarkModel").mockReturnValueOnce(of(current));
    // Same id as `current`, but with an older title and group access that the fresh copy lacks.
    // The dialog must receive `current`.
    const listed = Object.assign(new Bookmark(), own, { id: "b1", group_access: [{ group_id: 7, visible: true }] });
    await service.handleBookmarkAction(Manage, listed);
    expect(openDialog).toHaveBeenCalledExactlyOnceWith({ bookmark: current, action: Manage });
    // `EMPTY` completes without a value, as if the model couldn't be read: a message is shown and
    // no dialog opens.
    read.mockReturnValue(EMPTY);
    await service.handleBookmarkAction(Manage, listed);
    expect(openDialog).toHaveBeenCalledOnce();
    expect(show).toHaveBeenCalledOnce();
    read.mockReturnValue(of(current));
    const late = service.handleBookmarkAction(Manage, listed);
    // The injected router is the very object the service holds, so this changes its URL while the
    // call is still pending. A user who has moved on must get no dialog, and the count stays at
    // one.
    Object.assign(TestBed.inject(Router), { url: "/elsewhere" });
    await late;
    expect(openDialog).toHaveBeenCalledOnce();
  });
});
