/*
 * Keeps whether narration is muted and whether it starts by itself. Actions write the two flags,
 * and the static selectors read them, also while the store has no media state yet.
 */
import { Injectable } from "@angular/core";
import { Action, State, type StateContext, createSelector } from "@ngxs/store";
import { MediaActions } from "./media.actions";

export interface MediaStateModel {
  audioMuted: boolean;
  /** Narration starts by itself when a chapter is entered. */
  autoplayAudio: boolean;
}

/** Browsers allow sound only after the person did something, so narration waits for that. */
const defaults: MediaStateModel = { audioMuted: true, autoplayAudio: false };

type Context = StateContext<MediaStateModel>;

/**
 * Undefined as long as the media state isn't registered in the store.
 */
const readState = (root: { media?: MediaStateModel }) => root.media;

/**
 * Builds a selector that falls back to the defaults, so asking early gives "muted, no autoplay"
 * instead of failing on undefined. The cast only hides the root's shape from callers.
 */
const read = <T>(pick: (state: MediaStateModel) => T): ((root: object) => T) =>
  createSelector([readState], (state: MediaStateModel | undefined) => pick(state ?? defaults)) as (root: object) => T;

@State<MediaStateModel>({ name: "media", defaults })
@Injectable()
export class MediaState {
  static getAudioMuted = read((state) => state.audioMuted);
  static getAutoplayAudio = read((state) => state.autoplayAudio);

  @Action(MediaActions.SetAudioMuted)
  setAudioMuted({ patchState }: Context, { mute }: MediaActions.SetAudioMuted) {
    patchState({ audioMuted: mute });
  }

  @Action(MediaActions.SetAutoplayAudio)
  setAutoplayAudio({ patchState }: Context, { autoplay }: MediaActions.SetAutoplayAudio) {
    patchState({ autoplayAudio: autoplay });
  }

  @Action(MediaActions.ResetAudio)
  resetAudio({ setState }: Context) {
    // Replaces the whole state, where the other actions patch one flag.
    setState(defaults);
  }
}
