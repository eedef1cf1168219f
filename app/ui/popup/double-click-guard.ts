/** What a click acts on. Overlays are among them, since their backdrops close them wherever they are hit. */
const CONTROLS = "a, button, input, select, textarea, summary, label, [tabindex], .cdk-overlay-container > *";

/** What the click before has put out of use: a disabled control, an entry of a menu that is closing. */
const SPENT = ":disabled, .mat-menu-panel-exit-animation *";

/** Milliseconds for which a control counts as new to somebody who goes on clicking. */
const NOVELTY = 300;

/** The longest series of clicks that is looked at. */
const SERIES = 9;

/** Milliseconds and pixels between the presses of a double click. */
const DOUBLE_CLICK = { pause: 500, distance: 10 };

interface Press {
  time: number;
  x: number;
  y: number;
  /** What lay under the pointer. */
  elements: WeakSet<EventTarget>;
}

/** The page's latest presses, the newest last. */
const presses: Press[] = [];

function notePress(event: PointerEvent): void {
  const { timeStamp: time, clientX: x, clientY: y } = event;
  presses.push({ time, x, y, elements: new WeakSet(event.composedPath()) });
  if (presses.length > SERIES) presses.shift();
}

/**
 * Keeps the second click of a double click from what has just appeared under the pointer: it would close the dialog that
 * the first one has opened, or press a button that nobody has read. A control that was there from the first click on
 * takes them all, until one has put it out of use. `render` brings the page up to date: on a slow computer the next
 * click, however late, comes before the effect of the first one is drawn.
 */
export function guardDoubleClicks(page: Document, render: () => void): void {
  const isMeant = ({ target, detail: clickCount, timeStamp }: MouseEvent): boolean => {
    const control = target instanceof Element ? target.closest(CONTROLS) : null;
    if (!control) return true;
    if (clickCount > 1) {
      const series = presses.slice(-clickCount);
      const first = series.find(({ elements }) => elements.has(control));
      if (!first || (first !== series[0] && timeStamp - first.time < NOVELTY)) return false;
    }
    render();
    return control.isConnected && !control.matches(SPENT);
  };

  const handleClick = (event: MouseEvent) => {
    // A label passes its click on to its control, which may lie elsewhere.
    for (const element of event.composedPath()) presses.at(-1)?.elements.add(element);
    // Without a count the click comes from the keyboard or from code.
    if (event.detail === 0 || isMeant(event)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  page.addEventListener("pointerdown", notePress, { capture: true });
  page.addEventListener("click", handleClick, { capture: true });
}

/**
 * Whether the press is the second one of a double click whose first one lay on something else, such as an entry of a menu
 * that covered the element.
 */
export function isAimedElsewhere({ timeStamp, clientX, clientY }: PointerEvent, element: Element): boolean {
  const first = presses.at(-2);
  return (
    !!first &&
    timeStamp - first.time < DOUBLE_CLICK.pause &&
    Math.hypot(clientX - first.x, clientY - first.y) < DOUBLE_CLICK.distance &&
    !first.elements.has(element)
  );
}
