/*
 * Holds the two audio flags of the viewer, muted and autoplay, in the media slice. Actions change
 * them, and the selectors come from a shared lazy reader that is given the slice's name and
 * defaults.
 */
import { Injectable } from "@angular/core";
import { Action, State, type StateContext } from "@ngxs/store";
import { MediaActions } from "@app/media/media.actions";
import { lazyStateReader } from "@app/core/util/lazy-state";

export interface MediaStateModel {
  audioMuted: boolean;
  /** Narration starts by itself when a chapter is entered. */
  autoplayAudio: boolean;
}

/** Browsers allow sound only after the person did something, so narration waits for that. */
const defaults: MediaStateModel = { audioMuted: true, autoplayAudio: false };

type Context = StateContext<MediaStateModel>;

/**
 * Name and defaults must match those in the State decorator below, or the selectors would look at
 * another slice or start from other values.
 */
const read = lazyStateReader<MediaStateModel>("media", defaults);

@State<MediaStateModel>({ name: "media", defaults })
@Injectable()
export class MediaState {
  static getAudioMuted = read((state) => state.audioMuted);
  static getAutoplayAudio = read((state) => state.autoplayAudio);

  @Action(MediaActions.SetAudioMuted)
  setAudioMuted({ patchState }: Context, { mute }: MediaActions.SetAudioMuted) {
    // Patches one flag, so autoplay stays as it was.
    patchState({ audioMuted: mute });
  }

  @Action(MediaActions.SetAutoplayAudio)
  setAutoplayAudio({ patchState }: Context, { autoplay }: MediaActions.SetAutoplayAudio) {
    patchState({ autoplayAudio: autoplay });
  }

  @Action(MediaActions.ResetAudio)
  resetAudio({ setState }: Context) {
    // Goes back to muted and no autoplay together.
    setState(defaults);
  }
}
