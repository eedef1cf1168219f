/** Views of the editor, in the order in which one steps through them. */
export enum EditView {
  Chapter = "chapter",
  Label = "label",
  Paint = "paint",
  Positions = "positions",
  Quiz = "quiz",
  Image = "image",
}

/** Size of the drawing canvas in pixels; -1 by -1 fills the whole 3D view. */
export interface CanvasSize {
  label: string;
  width: number;
  height: number;
}

/** State `edit`. */
export interface EditStateModel {
  view: EditView;
  leftColumnCollapsed: boolean;
  outlineLeftViewArea: boolean;
  showTimelineEditor: boolean;
  record: boolean;
  canvasSize: CanvasSize;
}

/** `info` of a navigation that only gives the open model's new id to the URL. */
export const SAME_MODEL = "same-model";
