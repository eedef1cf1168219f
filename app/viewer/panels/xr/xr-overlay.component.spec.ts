/*
 * Opens a sample story, mounts the AR overlay, then checks one node and clicks it through the
 * store, and waits until an "Isolate" button and the node's label are visible. The provider
 * override stands first because TestBed accepts no overrides once something has been injected from
 * it.
 */
import { TestBed } from "@angular/core/testing";
import { Store } from "@ngxs/store";
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { ClickNode } from "@app/engine/engine.actions";
import { UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import type { GraphNode } from "@app/engine/nodes/graph";
import { MarkerService } from "@app/engine/scene/marker.service";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";
import { XrOverlayComponent } from "./xr-overlay.component";

it("names a tapped structure, though AR shows no labels", async () => {
  // The bench's engine draws nothing, so labels have no markers to follow.
  TestBed.overrideProvider(MarkerService, { useValue: { createMarker: () => undefined } });
  const bench = await createStoryBench();
  await bench.open(createStory());
  const store = TestBed.inject(Store);
  const heart = { id: "demo-heart", label: "The heart" } as GraphNode;
  await TestBed.createComponent(XrOverlayComponent).whenStable();
  store.dispatch(new UpdateNodesChecked(true, [heart.id]));
  // The node goes straight into the action, so the test needs neither a real tap nor the overlay's
  // pause before it reads a hit.
  store.dispatch(new ClickNode(heart, null, { objectId: heart.id, worldPos: [0, 0, 0] }));
  await expect.element(page.getByRole("button", { name: "Isolate" })).toBeVisible();
  await expect.element(page.getByText(heart.label!).first()).toBeVisible();
});
