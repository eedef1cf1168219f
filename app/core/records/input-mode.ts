/** The user's pointing device. */
export enum InputMode {
  Mouse = "mouse",
  Touch = "touch",
}
