/*
 * Holds one flag in the store, on by default, which an action sets and a selector reads. The value
 * is taken over as it comes, so setting it twice changes nothing more; no key is listened to here.
 */
import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { ViewActions } from "@app/core/view/view.actions";

export interface KeyboardShortcutsStateModel {
  enabled: boolean;
}

/** Whether keys move the camera and run the viewer's commands. */
@State<KeyboardShortcutsStateModel>({ name: "keyboardShortcuts", defaults: { enabled: true } })
@Injectable()
export class KeyboardShortcutsState {
  @Selector()
  static getKeyboardShortcutsEnabled(state: KeyboardShortcutsStateModel): boolean {
    return state.enabled;
  }

  @Action(ViewActions.SetKeyboardShortcutsEnabled)
  setKeyboardShortcutsEnabled(
    ctx: StateContext<KeyboardShortcutsStateModel>,
    action: ViewActions.SetKeyboardShortcutsEnabled,
  ) {
    ctx.patchState({ enabled: action.enabled });
  }
}
