/** Selector of the controls that take typed keys. */
export const TEXT_FIELD =
  "input:not([type='checkbox'], [type='radio']), textarea, select, [contenteditable]:not([contenteditable='false'])";

export const isInTextField = (element: Element | null): boolean => !!element?.closest(TEXT_FIELD);
