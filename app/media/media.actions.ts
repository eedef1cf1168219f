/**
 * Defines the store actions for audio settings. NGXS finds an action's handlers by its static
 * `type`, so these strings must stay distinct.
 */
export namespace MediaActions {
  export class SetAudioMuted {
    static readonly type = "[Media] Set Audio Muted";
    constructor(readonly mute: boolean) {}
  }

  /** Whether a chapter's narration starts by itself. */
  export class SetAutoplayAudio {
    static readonly type = "[Media] Set Autoplay Audio";
    constructor(readonly autoplay: boolean) {}
  }

  export class ResetAudio {
    static readonly type = "[Media] Reset Audio";
  }
}
