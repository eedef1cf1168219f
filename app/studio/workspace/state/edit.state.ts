/*
 * Stores which view the editor shows, which parts of its layout are open and how large the canvas
 * is. Components read single fields through the selectors and change them through the actions,
 * whose handlers mostly patch one field. A reset replaces the whole state and also reaches the
 * paint editor's state.
 */
import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { ResetPaint } from "../../editors/paint/studio-paint.actions";
import { VIEWPORT_SIZE } from "./canvas-size";
import * as actions from "./edit.actions";
import { type CanvasSize, type EditStateModel, EditView } from "./edit.records";

type Context = StateContext<EditStateModel>;

/**
 * String enums list their values in the order of declaration, so moving a member of `EditView`
 * changes the order of stepping.
 */
const views = Object.values(EditView);

/**
 * The canvas size has to be the shared record itself, because `computeEnginePosition` recognises
 * it by identity.
 */
const defaults: EditStateModel = {
  view: EditView.Chapter,
  leftColumnCollapsed: false,
  outlineLeftViewArea: false,
  showTimelineEditor: false,
  record: true,
  canvasSize: VIEWPORT_SIZE,
};

/** Layout and mode flags of the edit page. */
@State<EditStateModel>({ name: "edit", defaults })
@Injectable()
export class EditState {
  @Selector()
  static getView({ view }: EditStateModel): EditView {
    return view;
  }

  @Selector()
  static getLeftColumnCollapsed({ leftColumnCollapsed }: EditStateModel): boolean {
    return leftColumnCollapsed;
  }

  @Selector()
  static getOutlineLeftViewArea({ outlineLeftViewArea }: EditStateModel): boolean {
    return outlineLeftViewArea;
  }

  @Selector()
  static getShowTimelineEditor({ showTimelineEditor }: EditStateModel): boolean {
    return showTimelineEditor;
  }

  @Selector()
  static getRecord({ record }: EditStateModel): boolean {
    return record;
  }

  @Selector()
  static getCanvasSize({ canvasSize }: EditStateModel): CanvasSize {
    return canvasSize;
  }

  @Action(actions.SetView)
  setView({ patchState }: Context, { view }: actions.SetView): void {
    patchState({ view });
  }

  @Action(actions.NextView)
  nextView({ getState, patchState }: Context): void {
    // Wraps from the last view to the first: Image has index 5, index 6 is undefined, and the
    // fallback is Chapter.
    patchState({ view: views[views.indexOf(getState().view) + 1] ?? EditView.Chapter });
  }

  @Action(actions.PreviousView)
  previousView({ getState, patchState }: Context): void {
    // Wraps the other way: Chapter has index 0, index -1 is undefined, and the fallback is Image.
    // The fallback names the last member, so a view added after Image has to replace it here.
    patchState({ view: views[views.indexOf(getState().view) - 1] ?? EditView.Image });
  }

  @Action(actions.SetLeftColumnCollapsed)
  setLeftColumnCollapsed({ patchState }: Context, { collapsed }: actions.SetLeftColumnCollapsed): void {
    patchState({ leftColumnCollapsed: collapsed });
  }

  @Action(actions.SetOutlineLeftViewArea)
  setOutlineLeftViewArea({ patchState }: Context, { outline }: actions.SetOutlineLeftViewArea): void {
    patchState({ outlineLeftViewArea: outline });
  }

  @Action(actions.ShowTimelineEditor)
  showTimelineEditor({ patchState }: Context, { show }: actions.ShowTimelineEditor): void {
    patchState({ showTimelineEditor: show });
  }

  @Action(actions.EditReset)
  resetEditPage({ setState, dispatch }: Context): void {
    // `setState` replaces all fields, where `patchState` would keep those not named. The
    // dispatched reset isn't returned, so `EditReset` completes without waiting for it.
    setState(defaults);
    dispatch(new ResetPaint());
  }

  @Action(actions.SetCanvasSize)
  setCanvasSize({ patchState }: Context, { size }: actions.SetCanvasSize): void {
    // Stores the record as passed, not a copy, which keeps `VIEWPORT_SIZE` recognisable.
    patchState({ canvasSize: size });
  }
}
