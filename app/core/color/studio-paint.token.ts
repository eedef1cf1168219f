import { StateToken } from "@ngxs/store";
import type { PaintRecipe } from "./paint-recipe";

/** The part of the paint tool's state that other areas read without loading the studio. */
export interface CurrentPaint {
  currentRecipe: PaintRecipe;
}

export const STUDIO_PAINT = new StateToken<CurrentPaint>("studioPaint");

/** Asks the studio's paint tool to make the object's paint its current recipe. */
export class SampleNodePaint {
  static readonly type = "[Studio Paint] Sample Node Paint";
  constructor(readonly objectId: string) {}
}
