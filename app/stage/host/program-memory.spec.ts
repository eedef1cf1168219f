/*
 * Checks that stored programs reach the renderer only under the commit that they were stored with.
 */
import { TestBed } from "@angular/core/testing";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import type { KestrovaneRenderer } from "@engine";
import { expect, it, vi } from "vitest";
import { loadEngineLibrary } from "@app/engine/engine-library";
import { ProgramMemory } from "./program-memory";

it("rehearses the programs that a page of the same build has drawn with", async () => {
  // `ProgramMemory` reads `COMMIT` from the engine library, so that has to be loaded first.
  await loadEngineLibrary();
  const memory = TestBed.inject(ProgramMemory);
  const storage = TestBed.inject(StorageService);
  const programs = [{ sources: ["vertex", "fragment"], attributes: [], blended: false }];
  const rehearse = vi.fn();
  const renderer = { describePrograms: () => programs, rehearse } as unknown as KestrovaneRenderer;

  memory.remember(renderer);
  memory.rehearse(renderer);
  // The outer array lists the calls, the inner one a call's arguments: one call, with the programs
  // as its only argument.
  expect(rehearse.mock.calls).toEqual([[programs]]);
  // Another commit, a list without a commit, and a plain string.
  for (const stored of [{ commit: "another", programs }, programs, "damaged"]) {
    storage.setLocalItem(LocalStorageKey.ShaderPrograms, stored);
    memory.rehearse(renderer);
  }
  expect(rehearse).toHaveBeenCalledOnce();
});
