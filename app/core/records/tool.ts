/** What a click on the model does. */
export enum Tool {
  Select = "Select",
  Hide = "Hide",
  Paint = "Paint",
  Eyedropper = "Eyedropper",
  Label = "Label",
  Isolate = "Isolate",
  Fade = "Fade",
  Positions = "Positions",
  Quiz = "Quiz",
  Image = "Image",
  Dimensions = "Dimensions",
  Background = "Background",
}
