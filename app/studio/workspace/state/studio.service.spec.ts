import { TestBed } from "@angular/core/testing";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import { rootStates } from "@app/shell/start/root-states";
import { Bookmark } from "@app/story/open/bookmark";
import { provideHttpClient } from "@angular/common/http";
import { provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { StudioService } from "./studio.service";

it.each([Application.Studio, Application.Viewer])("saves a new model in the edition %s", async (application) => {
  const openSaveDialog = vi.fn(async () => ({ bookmark: new Bookmark() }));
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootStates, { developmentMode: false }),
      provideHttpClient(),
      { provide: BookmarkActionService, useValue: { openSaveDialog } },
    ],
  });
  const own = environment.application;
  environment.application = application;
  try {
    expect(await TestBed.inject(StudioService).saveContent(new Bookmark())).toBeInstanceOf(Bookmark);
  } finally {
    environment.application = own;
  }
});
