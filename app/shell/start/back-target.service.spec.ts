/*
 * Runs each row of the table through the real BackTargetService and expects one exact URL. The
 * stubbed store answers the row's story to whatever selector it is asked for, so a row decides
 * alone whether a story is loaded.
 */
import { TestBed } from "@angular/core/testing";
import { ExploreService } from "@app/bookmarks/search/explore.service";
import { Store } from "@ngxs/store";
import { describe, expect, it } from "vitest";
import { BackTargetService } from "./back-target.service";

describe("BackTargetService", () => {
  const module = "production/maleAdult/heart";

  it.each([
    ["of nothing", null, undefined, "/explore"],
    ["of a saved model", "3D7", { tags: ["Cardiology"] }, "/results/bookmarks"],
    ["of a customer's module", "client/acme/heart", undefined, "/results/bookmarks"],
    [
      "of a module with a category",
      module,
      { tags: ["live", "Cardiology"] },
      "/results/modules?categoryId=Cardiology&type=Category",
    ],
    ["of a module without one", module, { tags: ["live"] }, "/results/modules"],
    ["of a module that isn't loaded yet", module, undefined, "/results/modules"],
  ])("finds the way back %s", (_name, id, story, target) => {
    // Borrowed from the real class without constructing it, so that its dependencies need no
    // providers. The service calls it on the stub, which has nothing but this method.
    const getStoryCategory = ExploreService.prototype.getStoryCategory;
    TestBed.configureTestingModule({
      providers: [
        { provide: Store, useValue: { selectSnapshot: () => story } },
        { provide: ExploreService, useValue: { getStoryCategory } },
      ],
    });
    expect(TestBed.inject(BackTargetService).getTarget(id)).toBe(target);
  });
});
