import { Injectable } from "@angular/core";
import { Action, State, type StateContext } from "@ngxs/store";
import { ViewUIActions } from "./view-ui.actions";
import {
  ViewUIElement,
  type ViewUIEntries,
  type ViewUIEntry,
  ViewUIStatus,
  defaultViewUI,
  flaggedElements,
} from "./view-ui.elements";
import { lazyStateReader } from "../util/lazy-state";

type VisibleFlags = Partial<Record<ViewUIElement, boolean>>;

export interface ViewUIStateModel {
  ui: ViewUIEntries;
  initialUI: ViewUIEntries;
  /** Whether each element is visible now. Computed by the viewer page from all the other settings. */
  visible: VisibleFlags;
}

const defaults: ViewUIStateModel = {
  ui: structuredClone(defaultViewUI),
  initialUI: structuredClone(defaultViewUI),
  visible: Object.fromEntries(flaggedElements.map((element) => [element, false])),
};

type Context = StateContext<ViewUIStateModel>;

const read = lazyStateReader<ViewUIStateModel>("viewUI", defaults);

/** One memoised selector for each element, shared by all screens. */
function readEach<T>(pick: (state: ViewUIStateModel, element: ViewUIElement) => T) {
  const known = new Map<ViewUIElement, (root: object) => T>();
  return (element: ViewUIElement): ((root: object) => T) => {
    const selector = known.get(element) ?? read((state) => pick(state, element));
    known.set(element, selector);
    return selector;
  };
}

/** For every part of the viewer's interface: whether it is offered, how it is shown, and whether it is visible now. */
@State<ViewUIStateModel>({ name: "viewUI", defaults })
@Injectable()
export class ViewUIState {
  static getUI = read((state) => state.ui);
  static getInitialUI = read((state) => state.initialUI);
  static getSearchStatus = read((state) => state.ui[ViewUIElement.Search]?.status ?? ViewUIStatus.Hide);
  static getUIEntry = readEach((state, element): ViewUIEntry | undefined => state.ui[element]);
  static getVisible = readEach((state, element): boolean | undefined => state.visible[element]);

  @Action(ViewUIActions.ToggleVisible)
  toggleVisible({ getState, patchState }: Context, { settings }: ViewUIActions.ToggleVisible) {
    patchState({ visible: { ...getState().visible, ...settings } });
  }

  @Action(ViewUIActions.SetUI)
  setUI({ getState, patchState }: Context, { ui }: ViewUIActions.SetUI) {
    patchState({ ui: structuredClone({ ...getState().ui, ...ui }) });
  }

  @Action(ViewUIActions.SetInitialUI)
  setInitialUI({ getState, patchState }: Context, { ui }: ViewUIActions.SetInitialUI) {
    patchState({ initialUI: structuredClone({ ...getState().ui, ...ui }) });
  }
}
