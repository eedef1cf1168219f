/*
 * Keeps the id of the playing video player in the NGXS store: the action carries an id, its
 * handler replaces the whole state with it, and the selector reads it, undefined when none is set.
 */
import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { SetCurrentVideo } from "./video.actions";

export interface StoryVideoStateModel {
  /** Id of the player that is playing. */
  currentVideo?: string;
}

@State<StoryVideoStateModel>({ name: "storyVideo", defaults: {} })
@Injectable()
export class StoryVideoState {
  @Selector()
  static getCurrentVideo({ currentVideo }: StoryVideoStateModel): string | undefined {
    return currentVideo;
  }

  @Action(SetCurrentVideo)
  setCurrentVideo({ setState }: StateContext<StoryVideoStateModel>, { currentVideo }: SetCurrentVideo): void {
    setState({ currentVideo });
  }
}
