/** What a click acts on. Overlays are among them, since their backdrops close them wherever they are hit. */
const CONTROLS = "a, button, input, select, textarea, summary, label, [tabindex], .cdk-overlay-container > *";

/** What the click before has put out of use: a disabled control, an entry of a menu that is closing. */
const SPENT = ":disabled, .mat-menu-panel-exit-animation *";

/** Milliseconds for which a control counts as new to somebody who goes on clicking. */
const NOVELTY = 300;

/** The longest series of clicks that is looked at. */
const SERIES = 9;

interface Press {
  time: number;
  /** What lay under the pointer. */
  elements: WeakSet<EventTarget>;
}

/**
 * Keeps the second click of a double click from what has just appeared under the pointer: it would close the dialog that
 * the first one has opened, or press a button that nobody has read. A control that was there from the first click on
 * takes them all, until one has put it out of use. `render` brings the page up to date: on a slow computer the second
 * click comes before the effect of the first one is drawn.
 */
export function guardDoubleClicks(page: Document, render: () => void): void {
  const presses: Press[] = [];

  const isMeant = ({ target, detail: clickCount, timeStamp }: MouseEvent): boolean => {
    const control = target instanceof Element ? target.closest(CONTROLS) : null;
    if (!control) return true;
    const series = presses.slice(-clickCount);
    const first = series.find(({ elements }) => elements.has(control));
    if (!first || (first !== series[0] && timeStamp - first.time < NOVELTY)) return false;
    render();
    return control.isConnected && !control.matches(SPENT);
  };

  const handlePress = (event: PointerEvent) => {
    presses.push({ time: event.timeStamp, elements: new WeakSet(event.composedPath()) });
    if (presses.length > SERIES) presses.shift();
  };
  const handleClick = (event: MouseEvent) => {
    // A label passes its click on to its control, which may lie elsewhere.
    for (const element of event.composedPath()) presses.at(-1)?.elements.add(element);
    if (event.detail <= 1 || isMeant(event)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  page.addEventListener("pointerdown", handlePress, { capture: true });
  page.addEventListener("click", handleClick, { capture: true });
}
