import { TestBed } from "@angular/core/testing";
import { Store } from "@ngxs/store";
import { firstValueFrom, of } from "rxjs";
import { expect, it, vi } from "vitest";
import { ImagesService } from "@app/core/http/images.service";
import type { Story } from "../open/story.records";
import { StoryService } from "../open/story.service";
import { NewerRevisionError } from "../save/revisions";
import { SerializeModuleService } from "../save/serialize-module.service";
import { ModuleSaverService } from "./module-saver.service";
import { ModulesService } from "./modules.service";
import { ResultStatus } from "./result-status";

it("replaces the version that its author has agreed to replace, not one that was saved after that", async () => {
  const id = "demos/a.json";
  let revision = "opened";
  const open = { revision };
  let isOtherOpen = false;
  const saveModule = vi.fn(() => of(ResultStatus.Success));
  TestBed.configureTestingModule({
    providers: [
      { provide: Store, useValue: { selectSnapshot: () => ({ storyId: id, story: open }) } },
      {
        provide: StoryService,
        useValue: { checkStoryIdChange: () => isOtherOpen, getContent: () => of({ revision }) },
      },
      { provide: ModulesService, useValue: { saveModule } },
      { provide: SerializeModuleService, useValue: {} },
      { provide: ImagesService, useValue: {} },
    ],
  });
  const saver = TestBed.inject(ModuleSaverService);
  const store = () => firstValueFrom(saver.store(id, {} as Story));
  expect(await store()).toBe(true);
  revision = "a colleague's";
  await expect(store()).rejects.toEqual(new NewerRevisionError(revision));
  expect(saveModule).toHaveBeenCalledOnce();
  open.revision = revision;
  expect(await store()).toBe(true);
  revision = "a colleague's next";
  await expect(store()).rejects.toMatchObject({ revision });
  // Another module was opened, and is saved over this one.
  isOtherOpen = true;
  expect(await store()).toBe(true);
});
