import { StateToken } from "@ngxs/store";
import type { PaintRecipe } from "./paint-recipe";

/** What others read of the studio's paint tool, without loading it. */
export interface CurrentPaint {
  currentRecipe: PaintRecipe;
}

export const STUDIO_PAINT = new StateToken<CurrentPaint>("studioPaint");
