/** An action class that applies a list of patches to the state that recorded them. */
export interface PatchAction {
  readonly type: string;
  // Each state has its own form of patch.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  new (patches: any[]): object;
}

/** One recorded change of one state. */
export interface UndoPatch {
  patchAction: PatchAction;
  forward: readonly unknown[];
  inverse: readonly unknown[];
}

export namespace UndoActions {
  /** Forgets the steps of the chapter, or of all chapters. */
  export class Reset {
    static readonly type = "[Undo] Reset";
    constructor(public chapterId?: string) {}
  }

  export class Undo {
    static readonly type = "[Undo] Undo";
    constructor(public chapterId: string) {}
  }

  export class UndoAll {
    static readonly type = "[Undo] Undo All";
    constructor(public chapterId: string) {}
  }

  /** Gives the chapter's objects back as they were opened, as a step of its own. Texts, labels and settings stay. */
  export class ResetObjects {
    static readonly type = "[Undo] Reset Objects";
    constructor(public chapterId: string) {}
  }

  export class Redo {
    static readonly type = "[Undo] Redo";
    constructor(public chapterId: string) {}
  }

  /** Stores the patches as one step of the chapter, or of the selected one. */
  export class SavePatches {
    static readonly type = "[Undo] Store Patches";
    constructor(
      public patches: UndoPatch[],
      public chapterId?: string | null,
    ) {}
  }
}
