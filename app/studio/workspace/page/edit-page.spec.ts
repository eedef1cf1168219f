/*
 * Checks the edit page's pure calculations and its click handling, mostly through tables of cases.
 * The layout is created by Angular's injector because it calls inject, with the analytics vendor
 * stubbed. The click handler gets a bare object as its store, which records the actions in the
 * order they are sent.
 */
import { TestBed } from "@angular/core/testing";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { Tool } from "@app/core/records/tool";
import { ClickNode } from "@app/engine/engine.actions";
import { createGraphNode } from "@app/engine/nodes/graph";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import { type Store, provideStore } from "@ngxs/store";
import { describe, expect, it } from "vitest";
import { getLocalPreviewUrl, getPreviewQuery } from "../preview/preview-url";
import { prependPrefix, replacePrefix } from "../save/save-module-form";
import { VIEWPORT_SIZE, computeEnginePosition } from "../state/canvas-size";
import { EDIT_SPLIT_PRESETS, EditSplitLayout, MOVING_GUTTERS, snapSize } from "./edit-split-layout";
import { handleNodeClick } from "./node-clicks";

describe("the edit page's panes", () => {
  // Columns are the split, the size before the drag, the size at the drop and the resting size.
  // Center from 280 to 200 falls below its trigger of 256 and shuts to 8; from 8 to 100 it grows
  // past its trigger of 0 and opens to 280. The container has no expand trigger, so 150 stays 150.
  it.each([
    ["center", 280, 200, 8],
    ["center", 8, 100, 280],
    ["center", 280, 400, 400],
    ["viewer", 360, 300, 0],
    ["viewer", 0, 50, 360],
    ["container", 380, 150, 48],
    ["container", 48, 150, 150],
  ] as const)("%s: a drag from %i to %i rests at %i", (split, size, dropped, expected) => {
    expect(snapSize({ ...EDIT_SPLIT_PRESETS[split][MOVING_GUTTERS[split].index], size }, dropped)).toBe(expected);
  });

  it("folds by gutter and button, but never a locked area", () => {
    TestBed.configureTestingModule({
      providers: [
        EditSplitLayout,
        provideStore([]),
        { provide: VendorAnalyticsService, useValue: { track: () => undefined } },
      ],
    });
    const layout = TestBed.inject(EditSplitLayout);
    const sizes = () => (["viewer", "center", "container"] as const).map((split) => layout.getSize(split));
    // The drawer is locked outside Vond, so this click changes nothing and the size stays 48.
    layout.handleGutterClick({ gutterNum: 2, sizes: [48, "*", 48] }, "container");
    // 500 exceeds the expand size of 360, so the click brings the column back to 360 instead of
    // folding it.
    layout.handleGutterClick({ gutterNum: 2, sizes: [112, 500, "*"] }, "viewer");
    layout.handleGutterClick({ gutterNum: 1, sizes: ["*", 280] }, "center");
    expect(sizes()).toEqual([360, 8, 48]);
    // One open column is enough for the button to fold both; it opens them only when both are
    // folded.
    layout.handleToggleColumns();
    expect(sizes()).toEqual([0, 8, 48]);
    layout.handleToggleColumns();
    expect(sizes()).toEqual([360, 280, 48]);
  });

  // 1280 by 720 in 1000 by 600 scales by 1000 / 1280 = 0.78125, and left is (1000 - 1280) / 2 =
  // -140. The smaller canvas is centred but not enlarged.
  it.each([
    [
      { label: "", width: 1280, height: 720 },
      { position: "absolute", left: -140, top: -60, scale: 0.78125 },
    ],
    [
      { label: "", width: 360, height: 400 },
      { position: "absolute", left: 320, top: 100, scale: 1 },
    ],
    [VIEWPORT_SIZE, { position: "static", left: 0, width: 1000, height: 600, scale: 1 }],
  ])("places a canvas of %o", (size, expected) => {
    expect(computeEnginePosition({ width: 1000, height: 600 }, size)).toMatchObject(expected);
  });
});

describe("a click on the model", () => {
  // The id "checked" has a checked state; "plain" has no entry and counts as unchecked.
  const nodes = { checked: { checked: true } } as unknown as ChapterNodeStates;

  it.each([
    [Tool.Select, "plain", false, ["checked false", "checked true", "selected", "Node"]],
    [Tool.Select, "checked", false, ["checked false", "Node"]],
    [Tool.Hide, "plain", false, ["shown"]],
    [Tool.Hide, "checked", true, ["checked false", "selected"]],
    [Tool.Paint, "plain", false, []],
    [Tool.Paint, null, false, ["checked false"]],
    [Tool.Select, null, true, []],
  ])("with %s on %s, Shift %s", (tool, id, shiftKey, expected) => {
    const sent: { checked?: boolean }[] = [];
    // The handler dispatches single actions as well as arrays; flattening puts both into one list.
    const store = { dispatch: (actions: object) => sent.push(...[actions].flat()) } as unknown as Store;
    const click = new ClickNode(id ? createGraphNode(id) : null, new MouseEvent("click", { shiftKey }), null);
    handleNodeClick(store, click, nodes, tool);
    const lastWord = (action: object) => (action.constructor as unknown as { type: string }).type.split(" ").pop();
    expect(sent.map((action) => `${lastWord(action)} ${action.checked ?? ""}`.trim())).toEqual(expected);
  });
});

it("previews one question locked, also in the application's own viewer", () => {
  const query = getPreviewQuery({
    theme: "light",
    lang: "en",
    quizLocked: true,
    questionNumber: 2,
    productAccountId: "7",
  });
  // The account id is in the query but not in the local address. Question index 2 becomes 3 as
  // both start and end.
  expect(query.get("paid")).toBe("7");
  expect(getLocalPreviewUrl(query)).toBe("/view?id=preview&lang=en&ui-quiz-locked=true&ui-quiz-start=3&ui-quiz-end=3");
});

it("renames content states by prefix", () => {
  // A name without an underscore is replaced whole, and one that starts with an underscore gains
  // the prefix.
  expect(["abc_def", "abc", "_abc"].map((name) => replacePrefix(name, "P"))).toEqual(["P_def", "P", "P_abc"]);
  expect(prependPrefix("heart_v2", "P")).toBe("P_heart_v2");
});
