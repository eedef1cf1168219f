import { TestBed } from "@angular/core/testing";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { KeyboardShortcutsState } from "@app/engine/keyboard-shortcuts.state";
import { NodeService } from "@app/engine/nodes/node.service";
import { AnimationService } from "@app/story/chapters/animation.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import { Store, provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { ViewUIService } from "../state/view-ui.service";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { ViewerKeys } from "./viewer-keys";

it("hides the selected structures and opens the search, but not while somebody draws", () => {
  const view = { hideSelectedStructures: vi.fn(), toggleSearch: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideStore([KeyboardShortcutsState, QuizState, ViewState], { developmentMode: false }),
      ViewerKeys,
      { provide: ViewService, useValue: view },
      { provide: ViewUIService, useValue: { isUIEnabled: () => true } },
      ...[AnimationService, NodeService].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const store = TestBed.inject(Store);
  TestBed.inject(ViewerKeys);
  TestBed.tick();
  const press = () => {
    for (const key of ["Backspace", "/"]) {
      document.body.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
    }
  };
  store.dispatch(new ViewActions.SetWindows([ViewWindow.Whiteboard]));
  press();
  expect(view.hideSelectedStructures).not.toHaveBeenCalled();
  expect(view.toggleSearch).not.toHaveBeenCalled();
  store.dispatch(new ViewActions.SetWindows([]));
  press();
  expect(view.hideSelectedStructures).toHaveBeenCalledOnce();
  expect(view.toggleSearch).toHaveBeenCalledOnce();
});
