const OVERLAYS = ".cdk-overlay-container > *";

/**
 * Ignores the second click of a double click if it hits a dialog, popup or menu that the first click has opened. It would
 * close the overlay at once, or press the button that has just appeared under the pointer.
 */
export function guardDoubleClicks(page: Document): void {
  let openBefore: Element[] = [];
  const guard = (event: MouseEvent) => {
    if (event.detail <= 1) {
      openBefore = [...page.querySelectorAll(OVERLAYS)];
      return;
    }
    const overlay = event.target instanceof Element ? event.target.closest(OVERLAYS) : null;
    if (!overlay || openBefore.includes(overlay)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  page.addEventListener("click", guard, { capture: true });
}
