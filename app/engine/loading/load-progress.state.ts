/*
 * Keeps the load progress of the story and of its chapters in the store. SetProgress replaces the
 * story's number and one chapter's entry in the same step, so that readers don't see one without
 * the other; ResetProgress clears both. Numbers are stored as they come, without a check of their
 * range or that they grow.
 */
import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { ResetProgress, SetProgress } from "./engine-progress.actions";

export interface LoadProgressStateModel {
  /** 0 to 1 */
  storyLoadProgress: number;
  /** chapter id → 0 to 1 */
  chaptersLoadProgress: Record<string, number>;
}

@State<LoadProgressStateModel>({
  name: "loadProgress",
  defaults: { storyLoadProgress: 0, chaptersLoadProgress: {} },
})
@Injectable()
export class LoadProgressState {
  @Selector()
  static getStoryLoadProgress(state: LoadProgressStateModel): number {
    return state.storyLoadProgress;
  }

  @Selector()
  static getChaptersLoadProgress(state: LoadProgressStateModel): Record<string, number> {
    return state.chaptersLoadProgress;
  }

  /** Runs for every loaded object, so it avoids the spread, which the build turns into a slow helper. */
  @Action(SetProgress)
  setProgress(ctx: StateContext<LoadProgressStateModel>, action: SetProgress) {
    // The entries are copied into a new object, not changed in place: { a: 1 } with chapter b at
    // 0.5 becomes { a: 1, b: 0.5 } under a new reference.
    const { chaptersLoadProgress } = ctx.getState();
    ctx.setState({
      storyLoadProgress: action.storyLoadProgress,
      chaptersLoadProgress: Object.assign({}, chaptersLoadProgress, { [action.chapterId]: action.chapterProgress }),
    });
  }

  @Action(ResetProgress)
  resetProgress(ctx: StateContext<LoadProgressStateModel>) {
    ctx.setState({ storyLoadProgress: 0, chaptersLoadProgress: {} });
  }
}
