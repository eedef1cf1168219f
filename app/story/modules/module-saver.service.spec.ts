import { TestBed } from "@angular/core/testing";
import { Store } from "@ngxs/store";
import { firstValueFrom, of } from "rxjs";
import { expect, it, vi } from "vitest";
import { ImagesService } from "@app/core/http/images.service";
import type { Story } from "../open/story.records";
import { StoryService } from "../open/story.service";
import { SerializeModuleService } from "../save/serialize-module.service";
import { ModuleSaverService } from "./module-saver.service";
import { ModulesService } from "./modules.service";
import { ResultStatus } from "./result-status";

it("replaces the version that its author has agreed to replace, not one that was saved after that", async () => {
  const id = "demos/a.json";
  let revision = "opened";
  let isOtherOpen = false;
  const saveModule = vi.fn(() => of(ResultStatus.Success));
  TestBed.configureTestingModule({
    providers: [
      { provide: Store, useValue: { selectSnapshot: () => ({ storyId: id, story: { revision: "opened" } }) } },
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
  expect(await firstValueFrom(saver.hasNewerVersion(id))).toBe(false);
  revision = "a colleague's";
  await expect(store()).rejects.toThrow();
  expect(saveModule).not.toHaveBeenCalled();
  expect(await firstValueFrom(saver.hasNewerVersion(id))).toBe(true);
  expect(await store()).toBe(true);
  // Another module was opened, and is saved over this one.
  isOtherOpen = true;
  revision = "stored last";
  expect(await firstValueFrom(saver.hasNewerVersion(id))).toBe(false);
  expect(await store()).toBe(true);
});
