const BUTTONS = "a, button, input, select, textarea, summary, label, [role=button]";

/** What a click acts on. Overlays are among them, since their backdrops close them wherever they are hit. */
const CONTROLS = `${BUTTONS}, [tabindex], .cdk-overlay-container > *`;

/** What the click before has put out of use: a disabled control, an entry of a menu that is closing. */
const SPENT = ":disabled, .mat-menu-panel-exit-animation *";

/** Milliseconds for which a control counts as new to somebody who goes on clicking. */
const NOVELTY = 300;

/** The longest series of clicks that is looked at. */
const SERIES = 9;

/** Milliseconds and pixels between the presses of a double click. Fingers hit less exactly. */
const DOUBLE_CLICK = { pause: 500, distance: 10, touchDistance: 24 };

interface Press {
  isMouse: boolean;
  time: number;
  x: number;
  y: number;
  /** What lay under the pointer. */
  elements: WeakSet<EventTarget>;
  button: Element | null;
  /** Whether it may be the second press of a double click. */
  isRepeated: boolean;
  /** Whether it has scrolled the page or dragged something. */
  isDrag?: boolean;
}

/** The page's latest presses, the newest last. */
const presses: Press[] = [];

const findButton = (target: EventTarget | null) => (target instanceof Element ? target.closest(BUTTONS) : null);

const isNear = ({ x, y }: Press, { clientX, clientY, pointerType }: PointerEvent) =>
  Math.hypot(clientX - x, clientY - y) < DOUBLE_CLICK[pointerType === "touch" ? "touchDistance" : "distance"];

/** Time and place tell a double click. In some browsers each tap counts as a first click; a mouse's are counted well. */
function notePress(event: PointerEvent): void {
  const { timeStamp: time, clientX: x, clientY: y, target, pointerType } = event;
  // A context menu opens under the pointer, for the next click.
  if (event.button !== 0) return;
  const former = presses.at(-1);
  const isRepeated = !!former && !former.isDrag && time - former.time < DOUBLE_CLICK.pause && isNear(former, event);
  const elements = new WeakSet(event.composedPath());
  presses.push({ time, x, y, elements, button: findButton(target), isRepeated, isMouse: pointerType === "mouse" });
  if (presses.length > SERIES) presses.shift();
}

/** A drag is no first click. Browsers cancel the pointer that scrolls the page. */
function noteDrag(event: PointerEvent): void {
  const press = presses.at(-1);
  if (press && (event.type === "pointercancel" || !isNear(press, event))) press.isDrag = true;
}

/** The latest press after those that it makes a double click with, or a longer series. */
const getSeries = () => presses.slice(presses.findLastIndex(({ isRepeated }, index) => !isRepeated || index === 0));

/**
 * Keeps the second click of a double click from what has just appeared under the pointer: it would close the dialog that
 * the first one has opened, or press a button that nobody has read. A control that was there from the first click on
 * takes them all, until one has put it out of use. So does the neighbour of a button that is still in its place, such as
 * the next key of a keypad. `render` brings the page up to date: on a slow computer the next click, however late, comes
 * before the effect of the first one is drawn.
 */
export function guardDoubleClicks(page: Document, render: () => void): void {
  const isInPlace = ({ x, y, button }: Press) => !!button && findButton(page.elementFromPoint(x, y)) === button;
  const isMeant = ({ target, timeStamp }: MouseEvent): boolean => {
    const control = target instanceof Element ? target.closest(CONTROLS) : null;
    if (!control) return true;
    const series = getSeries();
    const first = series.findIndex(({ elements }) => elements.has(control));
    if (first > 0 && timeStamp - series[first].time < NOVELTY && !isInPlace(series[first - 1])) return false;
    render();
    return control.isConnected && !control.matches(SPENT);
  };

  const handleClick = (event: MouseEvent) => {
    const press = presses.at(-1);
    // A label passes its click on to its control, which may lie elsewhere.
    for (const element of event.composedPath()) press?.elements.add(element);
    // Another entry may have been scrolled under the pointer.
    if (press?.isMouse && event.detail === 1) press.isRepeated = false;
    // Without a count the click comes from the keyboard or from code.
    if (event.detail === 0 || isMeant(event)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  page.addEventListener("pointerdown", notePress, { capture: true });
  page.addEventListener("pointerup", noteDrag, { capture: true });
  page.addEventListener("pointercancel", noteDrag, { capture: true });
  page.addEventListener("click", handleClick, { capture: true });
}

/**
 * Whether the press is the second one of a double click whose first one lay on something else, such as an entry of a menu
 * that covered the element.
 */
export function isAimedElsewhere(element: Element): boolean {
  return getSeries().at(-2)?.elements.has(element) === false;
}

/** Whether the click is the second one of a double click on its element. Keys never double-click. */
export function isSecondClick({ detail, currentTarget }: MouseEvent): boolean {
  return detail > 0 && !!getSeries().at(-2)?.elements.has(currentTarget!);
}
