import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";

export interface EditPaintStateModel {
  /** Ids of the palettes shown expanded. */
  openPalettes: string[];
}

export class SetPaletteOpen {
  static readonly type = "[Edit Paint] Set Palette Open";
  constructor(
    readonly paletteId: string,
    readonly open: boolean,
  ) {}
}

/** Which palettes are expanded in the legacy editor. */
@State<EditPaintStateModel>({ name: "editPaint", defaults: { openPalettes: [] } })
@Injectable()
export class EditPaintState {
  @Selector()
  static getOpenPalettes({ openPalettes }: EditPaintStateModel): string[] {
    return openPalettes;
  }

  /** Acts as a toggle: opening a palette that is already open closes it. */
  @Action(SetPaletteOpen)
  togglePalette(context: StateContext<EditPaintStateModel>, { paletteId, open }: SetPaletteOpen): void {
    const ids = context.getState().openPalettes;
    const opens = open && !ids.includes(paletteId);
    context.patchState({ openPalettes: opens ? [...ids, paletteId] : ids.filter((id) => id !== paletteId) });
  }
}
