/*
 * Checks in both display modes that starting a name edit brings the node's row into sight, even
 * when the search text and the filter leave it out. The store gets forty nodes, a small panel
 * searches for one of them, and another is then set as the edited node.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { SetLabelEditNode } from "@app/engine/engine.actions";
import { buildGraph, defaultGraphAccessors } from "@app/engine/nodes/graph";
import { rootStates } from "@app/shell/start/root-states";
import { Store, provideStore } from "@ngxs/store";
import { expect, it } from "vitest";
import { TreeSearchComponent } from "./tree-search.component";
import { TreeDisplayMode } from "./tree.records";
import { TreeState } from "./tree.state";

it.each([TreeDisplayMode.Tree, TreeDisplayMode.List])(
  "shows the row whose name is edited, as %s",
  async (displayMode) => {
    TestBed.configureTestingModule({
      providers: [
        provideStore([...rootStates, TreeState], { developmentMode: false }),
        provideHttpClient(),
        provideRouter([]),
      ],
    });
    const store = TestBed.inject(Store);
    // Adding 10 gives each id two digits, bone-10 to bone-49, so that none is the beginning of
    // another.
    const bones = Array.from({ length: 40 }, (_, index) => ({ objectId: `bone-${index + 10}` }));
    const viewGraph = buildGraph(bones, { ...defaultGraphAccessors(), available: () => true, label: (id) => id });
    const { engine, tree, ...others } = store.snapshot();
    // None of these nodes has children, so the filter for groups stands in the way of the edited
    // row in the list as well as the query.
    store.reset({
      ...others,
      engine: { ...engine, viewGraph },
      tree: { ...tree, displayMode, treeFilter: "groupOnly" },
    });
    const fixture = TestBed.createComponent(TreeSearchComponent);
    const element = fixture.nativeElement as HTMLElement;
    // A low fixed box makes the forty rows overflow, so the edited one has to be scrolled to.
    Object.assign(element.style, { position: "fixed", inset: "0 auto auto 0", width: "300px", height: "300px" });
    fixture.componentInstance.query.set("bone-12");
    await fixture.whenStable();
    store.dispatch(new SetLabelEditNode(viewGraph.nodes.get("bone-45")!));
    // The focus arrives only after effects, rendering and scrolling, hence the polling.
    await expect.poll(() => document.activeElement?.closest("[data-id]")?.getAttribute("data-id")).toBe("bone-45");
    const list = element.querySelector(".results")!.getBoundingClientRect();
    const field = () => document.activeElement!.getBoundingClientRect();
    // Focus alone proves little: the field must also lie within the list's visible bounds, which a
    // smooth scroll reaches with a delay.
    await expect.poll(() => field().top >= list.top && field().bottom <= list.bottom).toBe(true);
  },
);
