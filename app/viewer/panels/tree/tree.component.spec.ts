/*
 * Renders the tree with real states but a replaced `dispatch`, then drives it through DOM events
 * and checks either the focused row or the dispatched actions. Since no action reaches a state,
 * the tree keeps its initial expansion and selection throughout a test. Each test gets a new
 * component and a new spy.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { ExpandViewTreeNode, FlyToObject } from "@app/engine/engine.actions";
import { buildGraph, defaultGraphAccessors, getDepthFirstRank } from "@app/engine/nodes/graph";
import { rootStates } from "@app/shell/start/root-states";
import { Store, provideStore } from "@ngxs/store";
import { of } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { TreeComponent } from "./tree.component";

const objects = [
  { objectId: "muscles", children: [{ objectId: "biceps" }, { objectId: "triceps" }] },
  { objectId: "bones", children: [{ objectId: "femur" }] },
];

describe("anatomy tree", () => {
  let element: HTMLElement;
  let dispatch: ReturnType<typeof vi.fn>;

  beforeEach(async () => {
    TestBed.configureTestingModule({
      providers: [provideStore(rootStates, { developmentMode: false }), provideHttpClient(), provideRouter([])],
    });
    dispatch = vi.fn(() => of(undefined));
    // The spy returns an observable that completes, as callers of the real method may expect one.
    TestBed.inject(Store).dispatch = dispatch as never;
    const shown = () => true;
    // Only "muscles" is open, so the rows are muscles, biceps, triceps and bones; the femur has
    // none.
    const expanded = (id: string) => id === "muscles";
    const graph = buildGraph(objects, { ...defaultGraphAccessors(), shown, expanded, label: (id) => id });
    const fixture = TestBed.createComponent(TreeComponent);
    fixture.componentRef.setInput("graph", graph);
    // The tree sorts its rows by this rank, so it must come from the same graph as the one passed
    // in.
    fixture.componentRef.setInput("graphRanking", {
      depthFirstRank: getDepthFirstRank(graph),
      initiallyShownRank: new Map(),
    });
    fixture.componentRef.setInput("layerOrderMode", false);
    fixture.componentRef.setInput("showTreeNodeIds", false);
    element = fixture.nativeElement;
    // Elements can take the focus only while they are in the document. For the same reason
    // `afterEach` has to remove this one again.
    document.body.append(element);
    await fixture.whenStable();
    // Drops whatever was dispatched during the first rendering, so that the tests see just their
    // own actions.
    dispatch.mockClear();
  });

  afterEach(() => element.remove());

  // The tree listens on its host element, so the event has to bubble up from the focused element.
  const press = (key: string) =>
    document.activeElement!.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true }));
  const focusRow = (id: string) => element.querySelector<HTMLElement>(`[data-id="${id}"] [role="button"]`)!.focus();
  const focusedRow = () => document.activeElement?.closest("[data-id]")?.getAttribute("data-id");

  it("moves the focus in display order", () => {
    focusRow("muscles");
    // Three steps down end on "bones", which skips the collapsed femur; one step up returns to
    // "triceps", before Home and End jump to the outer rows.
    const visited = ["ArrowDown", "ArrowDown", "ArrowDown", "ArrowUp", "Home", "End"].map((key) => {
      press(key);
      return focusedRow();
    });
    expect(visited).toEqual(["biceps", "triceps", "bones", "triceps", "muscles", "bones"]);
  });

  it("expands the focused group, and selects only the focused structure", () => {
    focusRow("bones");
    press("ArrowRight");
    // Compares just the class of the action, not its arguments.
    expect(dispatch.mock.calls.map(([action]) => action.constructor)).toEqual([ExpandViewTreeNode]);
    dispatch.mockClear();
    press("Enter");
    // The order matters: the deselection without ids comes first, or it would undo the new
    // selection.
    expect(dispatch.mock.calls.map(([action]) => action)).toEqual([
      new UpdateNodesChecked(false),
      new UpdateNodesChecked(true, ["bones"]),
      new FlyToObject("bones"),
    ]);
  });

  it("leaves the focus on a row's own button, and continues from that row", () => {
    focusRow("muscles");
    const eye = element.querySelector<HTMLElement>('[data-id="triceps"] [data-test="treeNodeVisible"]')!;
    eye.focus();
    // Registering the row with the key manager must not pull the focus away from the button inside
    // it.
    expect(document.activeElement).toBe(eye);
    press("ArrowDown");
    expect(focusedRow()).toBe("bones");
  });

  it("adds to the selection with Shift", () => {
    const row = element.querySelector<HTMLElement>('[data-id="biceps"]')!;
    row.dispatchEvent(new MouseEvent("click", { shiftKey: true, bubbles: true }));
    // A single action is expected: with Shift, no deselection precedes it.
    expect(dispatch.mock.calls.map(([action]) => action)).toEqual([new UpdateNodesChecked(true, ["biceps"])]);
  });
});
