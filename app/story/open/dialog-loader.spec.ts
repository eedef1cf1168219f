/*
 * Checks when a pending load still yields its result. Each case starts a load, changes one thing
 * while the work is unfinished, then completes the work and looks at what comes back.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { Store } from "@ngxs/store";
import { expect, it } from "vitest";
import { DialogLoader } from "./dialog-loader.service";

@Component({ template: "" })
class OtherDialogComponent {}

it("opens no dialog for somebody who has gone on while its code was loading", async () => {
  // The loader compares `opening` by identity, so assigning another empty object counts as a newly
  // opened story.
  const story = { opening: {} };
  const router = { url: "/results?page=1" };
  TestBed.configureTestingModule({
    providers: [
      { provide: Store, useValue: { selectSnapshot: () => story } },
      { provide: Router, useValue: router },
    ],
  });
  const loader = TestBed.inject(DialogLoader);
  const loadDuring = async (goOn: () => unknown) => {
    const code = Promise.withResolvers<string>();
    const loading = loader.load(code.promise);
    // One timer turn lets the loader list the open dialogs before goOn runs; a dialog already
    // listed as known wouldn't cancel the load.
    await new Promise((resolve) => setTimeout(resolve));
    goOn();
    code.resolve("Dialog");
    return (await loading)?.result;
  };
  // Only the query differs, and the page is compared without it.
  expect(await loadDuring(() => (router.url = "/results?page=2"))).toBe("Dialog");
  expect(await loadDuring(() => (router.url = "/view?id=heart"))).toBeUndefined();
  expect(await loadDuring(() => (story.opening = {}))).toBeUndefined();
  expect(await loadDuring(() => TestBed.inject(DialogService).openCustom(OtherDialogComponent))).toBeUndefined();
  let newer: ReturnType<typeof loader.load<string>> | undefined;
  expect(await loadDuring(() => (newer = loader.load("Newer")))).toBeUndefined();
  expect((await newer)?.result).toBe("Newer");
});
