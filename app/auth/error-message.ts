/** The text for an error id of the web service; empty for an id without a text of its own. */
export function getErrorMessageForId(errorId: string, params: { limit?: number | string } = {}): string {
  if (errorId === "1003") {
    return $localize`Unsupported video length. Please upload a video ${params.limit}:limit: secs or less.`;
  }
  return "";
}
