/*
 * Opens the real menu in a browser and checks it from both sides: which entries a reader sees, and
 * which actions an author's choice sends to the store. The helpers find entries by role and
 * visible name, so a change of wording breaks these tests as surely as a change of behaviour.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { Router, provideRouter } from "@angular/router";
import { UpdateNodesPickable } from "@app/engine/nodes/engine-nodes.actions";
import { engineStates } from "@app/engine/engine-states";
import type { GraphNode } from "@app/engine/nodes/graph";
import { storyStates } from "@app/story/story-states";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { Store, provideStore } from "@ngxs/store";
import { of } from "rxjs";
import { describe, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { NodeActionsComponent } from "./node-actions.component";

/**
 * Entries of the outer menu and of an open inner one come back in one list, in document order.
 */
const readEntries = () => [...document.querySelectorAll("[role='menuitem']")].map((entry) => entry.textContent.trim());
/**
 * Without the exact match, a name would also fit longer entries that contain it.
 */
const choose = (name: string) => page.getByRole("menuitem", { name, exact: true }).click();

/**
 * The address has to be reached before the component exists, because it decides between the
 * reader's and the author's entries.
 */
async function openMenu(address: string): Promise<void> {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideRouter([{ path: "**", children: [] }]),
      provideStore([...engineStates, ...storyStates, BookmarksState]),
    ],
  });
  await TestBed.inject(Router).navigateByUrl(address);
  const fixture = TestBed.createComponent(NodeActionsComponent);
  // Both flags are off, so the entries offer to turn them on.
  const node: Partial<GraphNode> = { id: "s1-liver", label: "Liver", boolState: { shown: false, pickable: false } };
  fixture.componentRef.setInput("node", node);
  await page.getByRole("button", { name: "Liver menu" }).click();
}

describe("an object's menu", () => {
  it("offers a reader to look, and to show what is hidden", async () => {
    await openMenu("/view");
    await choose("Show / Hide");
    await expect.poll(readEntries).toEqual(["Zoom to", "Show / Hide", "Fade", "Show this", "Show only this"]);
  });

  it("lets an author make it the only one that can be selected", async () => {
    await openMenu("/studio/edit");
    // Put in place once the menu is open, so that only dispatches from the choices below are
    // recorded. The empty observable completes without changing any state.
    const dispatch = vi.spyOn(TestBed.inject(Store), "dispatch").mockReturnValue(of() as never);
    await choose("Selectability");
    await choose("Set everything else as unselectable");
    // Comparing the whole list also checks the order: all nodes off first, then this one on.
    expect(dispatch.mock.calls.flat()).toEqual([
      new UpdateNodesPickable(false),
      new UpdateNodesPickable(true, ["s1-liver"]),
    ]);
  });
});
