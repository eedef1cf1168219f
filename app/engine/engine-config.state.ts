import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { SetShowUnavailableNodes } from "./engine-config.actions";

export interface EngineConfigStateModel {
  showUnavailableNodes: boolean;
  /** objects belong to single chapters, not to the story alone */
  perChapterTreeEnabled: boolean;
}

/** Which of the story's objects the anatomy tree and search list. */
@State<EngineConfigStateModel>({
  name: "engineConfig",
  defaults: { showUnavailableNodes: false, perChapterTreeEnabled: true },
})
@Injectable()
export class EngineConfigState {
  @Selector()
  static getShowUnavailableNodes(state: EngineConfigStateModel): boolean {
    return state.showUnavailableNodes;
  }

  @Selector()
  static getPerChapterTreeEnabled(state: EngineConfigStateModel): boolean {
    return state.perChapterTreeEnabled;
  }

  @Action(SetShowUnavailableNodes)
  setShowUnavailableNodes(ctx: StateContext<EngineConfigStateModel>, action: SetShowUnavailableNodes) {
    ctx.patchState({ showUnavailableNodes: action.showUnavailableNodes });
  }
}
