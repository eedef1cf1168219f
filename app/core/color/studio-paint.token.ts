import { StateToken } from "@ngxs/store";
import type { PaintRecipe } from "./paint-recipe";

/** What others read of the studio's paint tool, without loading it. */
export interface CurrentPaint {
  currentRecipe: PaintRecipe;
}

export const STUDIO_PAINT = new StateToken<CurrentPaint>("studioPaint");

/** Asks the studio's paint tool to make the object's paint its current recipe. */
export class SampleNodePaint {
  static readonly type = "[Studio Paint] Sample Node Paint";
  constructor(readonly objectId: string) {}
}
