/**
 * Whether the page may move the focus by itself. A framed page may only while the user is inside it: otherwise it
 * would take the keyboard from the embedding page, and scroll that page to the frame.
 */
export const mayTakeFocus = (): boolean => window.parent === window || document.hasFocus();
