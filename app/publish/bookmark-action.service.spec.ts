import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { TeamPermission } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { Bookmark } from "@app/story/open/bookmark";
import { Store } from "@ngxs/store";
import { afterEach, describe, expect, it, vi } from "vitest";
import { BookmarkActionService } from "./bookmark-action.service";

const { EditBookmarks, PublishBookmarks, CopyUrl } = TeamPermission;
const { AddToMyLibrary, CopyURL, Delete, Duplicate, Edit, Manage, Publish, SaveFromView, Share } = BookmarkAction;

describe("BookmarkActionService", () => {
  afterEach(() => vi.restoreAllMocks());

  const role = { permissions: [EditBookmarks, PublishBookmarks, CopyUrl] };

  function getActions(fields: Partial<Bookmark>, { url = "/view?id=1", hasTeam = true, isNarrow = false } = {}) {
    vi.spyOn(window, "matchMedia").mockReturnValue({ matches: isNarrow } as MediaQueryList);
    const selectSnapshot = (selector: unknown) => (selector === OrganizationsState.hasOrganization ? hasTeam : role);
    TestBed.configureTestingModule({
      providers: [
        { provide: Router, useValue: { url } },
        { provide: Store, useValue: { selectSnapshot } },
      ],
    });
    const model = Object.assign(new Bookmark(), fields);
    return TestBed.inject(BookmarkActionService).getBookmarkActions(role, model, hasTeam);
  }

  const own = { type: "bookmark", is_owner: true };
  it.each([
    ["an own model in the viewer", own, {}, [SaveFromView, Edit, Publish, CopyURL, Manage, Duplicate, Delete]],
    ["the same on a narrow screen", own, { isNarrow: true }, [SaveFromView, CopyURL, Duplicate, Delete]],
    [
      "the platform's model for somebody without a team",
      { type: "module" },
      { url: "/explore", hasTeam: false },
      [AddToMyLibrary, Edit, Publish, Share],
    ],
    ["a team's module", { type: "module", module_accessor_level: "group" }, {}, [Edit, Publish, Manage]],
    ["a model for the partner's display", { ...own, tags: ["tovrel"] }, {}, []],
  ])("offers for %s what may be done", (_name, fields, options, actions) => {
    expect(getActions(fields, options)).toEqual(actions);
  });
});
