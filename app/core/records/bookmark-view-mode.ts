/** How a saved model opens: normally, as its quiz, or as its content without the quiz. */
export enum BookmarkViewMode {
  All = "",
  Quiz = "mode-quiz",
  Content = "mode-content",
}
