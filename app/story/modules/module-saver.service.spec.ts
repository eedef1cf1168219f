/*
 * Checks when `ModuleSaverService.store` may replace a stored module and which revision it sends
 * along. A single test walks through a series of saves against stubbed services. The steps share
 * `revision`, the stored module's, and `open`, the story as the author opened it, so each step
 * depends on those before it and their order matters.
 */
import { HttpErrorResponse } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { Store } from "@ngxs/store";
import { firstValueFrom, of, throwError } from "rxjs";
import { expect, it, vi } from "vitest";
import { ImagesService } from "@app/core/http/images.service";
import type { Story } from "../open/story.records";
import { StoryService } from "../open/story.service";
import { NewerRevisionError, forgetRevisions, renewRevision } from "../save/revisions";
import { SerializeModuleService } from "../save/serialize-module.service";
import { ModuleSaverService } from "./module-saver.service";
import { ModulesService } from "./modules.service";
import { ResultStatus } from "./result-status";

it("replaces the version that its author has agreed to replace, not one that was saved after that", async () => {
  const id = "demos/a.json";
  // The stubs read this variable when they are called, so assigning to it plays a save by somebody
  // else.
  let revision = "opened";
  const open = { revision } as Story;
  let isOtherOpen = false;
  const saveModule = vi.fn((_story: Story, _id: string, _replaced?: string) => of(ResultStatus.Success));
  TestBed.configureTestingModule({
    providers: [
      { provide: Store, useValue: { selectSnapshot: () => ({ storyId: id }) } },
      {
        provide: StoryService,
        useValue: { checkStoryIdChange: () => isOtherOpen, getContent: () => of({ revision }) },
      },
      { provide: ModulesService, useValue: { saveModule, listContents: () => of([{ name: id }]) } },
      { provide: SerializeModuleService, useValue: {} },
      { provide: ImagesService, useValue: {} },
    ],
  });
  const saver = TestBed.inject(ModuleSaverService);
  // Saves a fresh copy each time, so `open.revision` changes only where the test assigns it.
  const store = () => {
    const story = { ...open };
    renewRevision(story);
    return firstValueFrom(saver.store(id, story, id));
  };
  expect(await store()).toBe(true);
  revision = "a colleague's";
  await expect(store()).rejects.toEqual(new NewerRevisionError(revision));
  // Still the one call of the first save: the refused one ended before it reached `saveModule`.
  expect(saveModule).toHaveBeenCalledOnce();
  open.revision = revision;
  expect(await store()).toBe(true);
  revision = "a colleague's next";
  await expect(store()).rejects.toMatchObject({ revision });
  // The older of two saves was held up on its way.
  const [older, newer] = [{ ...open }, { ...open }];
  for (const story of [older, newer]) renewRevision(story);
  // As if the newer copy had arrived first: the older one is now refused, while the newer one
  // matches what is stored.
  revision = newer.revision!;
  await expect(firstValueFrom(saver.store(id, older, id))).rejects.toMatchObject({ revision });
  expect(await firstValueFrom(saver.store(id, newer, id))).toBe(true);
  // The author gave that work up, and opened the module again before it was stored.
  forgetRevisions();
  await expect(store()).rejects.toMatchObject({ revision });
  // Another module was opened, and is saved over this one.
  isOtherOpen = true;
  expect(await store()).toBe(true);
  // With another module open the comparison is skipped, yet the stored revision is still passed on
  // as the third argument.
  expect(saveModule.mock.lastCall?.[2]).toBe(revision);
  // A colleague was faster.
  const refusal = throwError(() => new HttpErrorResponse({ status: 412 }));
  // Only the first attempt gets the 412, and the stored revision changes with it. The save can
  // succeed with the new revision only if the retry reads the stored module again.
  saveModule.mockImplementationOnce(() => ((revision = "a colleague's last"), refusal));
  expect(await store()).toBe(true);
  expect(saveModule.mock.lastCall?.[2]).toBe(revision);
});
