import { TestBed } from "@angular/core/testing";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { KeyboardShortcutsState } from "@app/engine/keyboard-shortcuts.state";
import { NodeService } from "@app/engine/nodes/node.service";
import { AnimationService } from "@app/story/chapters/animation.service";
import { Store, provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { ViewUIService } from "../state/view-ui.service";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { ViewerKeys } from "./viewer-keys";

it("hides the selected structures with Backspace, but not while somebody draws", () => {
  const hideSelectedStructures = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideStore([KeyboardShortcutsState, ViewState], { developmentMode: false }),
      ViewerKeys,
      { provide: ViewService, useValue: { hideSelectedStructures } },
      ...[AnimationService, NodeService, ViewUIService].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const store = TestBed.inject(Store);
  TestBed.inject(ViewerKeys);
  TestBed.tick();
  const press = () => document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "Backspace", bubbles: true }));
  store.dispatch(new ViewActions.SetWindows([ViewWindow.Whiteboard]));
  press();
  expect(hideSelectedStructures).not.toHaveBeenCalled();
  store.dispatch(new ViewActions.SetWindows([]));
  press();
  expect(hideSelectedStructures).toHaveBeenCalledOnce();
});
