/*
 * Checks the settings in a store that holds nothing but the tree state, the presets without any
 * store, and the shortening of ids for display.
 */
import { TestBed } from "@angular/core/testing";
import { Application } from "@app/core/environment/application";
import { Store, provideStore } from "@ngxs/store";
import { describe, expect, it } from "vitest";
import { getReadableId } from "./tree-nested-node.component";
import { SetTreeFilter, TreeReset } from "./tree.actions";
import { TreeDisplayMode } from "./tree.records";
import { TreeState, getTreePreset } from "./tree.state";

describe("anatomy tree settings", () => {
  it("are reset for each page", () => {
    TestBed.configureTestingModule({ providers: [provideStore([TreeState], { developmentMode: false })] });
    const store = TestBed.inject(Store);
    const read = () => store.snapshot().tree;
    expect(read()).toEqual(getTreePreset("edit", Application.Studio));
    // The filter is changed first, so that the reset has something to overwrite: "leafOnly" must
    // be "all" again afterwards.
    store.dispatch([new SetTreeFilter("leafOnly"), new TreeReset("view")]);
    expect(read()).toMatchObject({
      displayMode: TreeDisplayMode.List,
      treeFilter: "all",
      showLatinLabel: true,
      showPopupButton: false,
    });
  });

  it("show more to authors of the partner edition", () => {
    // Both calls use the "edit" mode, because the application makes no difference for "view".
    const shown = [Application.Vond, Application.Studio].map((kind) => getTreePreset("edit", kind).showTreeActions);
    expect(shown).toEqual([true, false]);
  });

  it("can be read before a page with a tree was opened", () => {
    TestBed.configureTestingModule({ providers: [provideStore([], { developmentMode: false })] });
    // No state is registered here, so the reader has to answer from its fallback, the edit preset.
    expect(TestBed.inject(Store).selectSnapshot(TreeState.getDisplayMode)).toBe(TreeDisplayMode.Tree);
  });
});

it("removes the shared prefix from ids", () => {
  // The last id has no prefix; just its underscore becomes a blank.
  const ids = ["s1-left_lung", "s1-left-lung_lobe", "left_lung"];
  expect(ids.map(getReadableId)).toEqual(["left lung", "s1", "left lung"]);
});
