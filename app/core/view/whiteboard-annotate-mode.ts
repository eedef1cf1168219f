/** What the pointer does on the whiteboard. */
export enum WhiteboardAnnotateMode {
  Paint = "paint",
  Text = "text",
  Erase = "erase",
}
