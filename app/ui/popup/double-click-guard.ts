/** What a click acts on. Overlays are among them, since their backdrops close them wherever they are hit. */
const CONTROLS =
  "a, button, input, select, textarea, summary, label, canvas, [role=button], [tabindex], .cdk-overlay-pane, .cdk-overlay-backdrop";

/** Backdrops of menus and popups, which show what lies below them. */
const TRANSPARENT = ".cdk-overlay-transparent-backdrop, .popup-scrim";

/** What the click before has put out of use: a disabled control, an entry of a menu that is closing. */
const SPENT = ":disabled, .mat-menu-panel-exit-animation *";

/** Milliseconds and pixels between the presses of a double click. Fingers hit less exactly. */
const DOUBLE_CLICK = { pause: 500, distance: 10, touchDistance: 24 };

interface Press {
  isMouse: boolean;
  time: number;
  x: number;
  y: number;
  control: Element | null;
  /** The click that this press may make a double click with. */
  first?: Press;
}

/** The page's latest press, and the latest one whose click was let through. */
let latest: Press | undefined;
let clicked: Press | undefined;

const findControl = (target: EventTarget | null) => (target instanceof Element ? target.closest(CONTROLS) : null);

/** Time and place tell a double click. In some browsers each tap counts as a first click. */
function notePress({ timeStamp: time, clientX: x, clientY: y, target, pointerType }: PointerEvent): void {
  const reach = DOUBLE_CLICK[pointerType === "touch" ? "touchDistance" : "distance"];
  const isRepeated =
    !!clicked && time - clicked.time < DOUBLE_CLICK.pause && Math.hypot(x - clicked.x, y - clicked.y) < reach;
  const first = isRepeated ? clicked : undefined;
  latest = { isMouse: pointerType === "mouse", time, x, y, control: findControl(target), first };
}

/**
 * Whether the latest press is the second one of a double click whose first one has changed what lies there, such as an
 * entry of a menu that covered the canvas. While the first one's control is in its place, its neighbours are, too.
 */
export function isAimedElsewhere(): boolean {
  const first = latest?.first;
  if (!first || latest?.control === first.control) return false;
  return findControl(document.elementFromPoint(first.x, first.y)) !== first.control;
}

/** Whether the click is the second one of a double click on its control. Keys never double-click. */
export function isSecondClick({ detail }: MouseEvent): boolean {
  return detail > 0 && !!latest?.first && latest.control === latest.first.control;
}

/**
 * Keeps the second click of a double click from what has just appeared under the pointer: it would close the dialog that
 * the first one has opened, or press a button that nobody has read. `render` brings the page up to date: on a slow
 * computer the next click, however late, comes before the effect of the first one is drawn.
 */
export function guardDoubleClicks(page: Document, render: () => void): void {
  const isSpent = (control: Element | null): boolean => {
    if (!control) return false;
    render();
    return !control.isConnected || control.matches(SPENT);
  };

  const handleClick = (event: MouseEvent) => {
    // Without a count the click comes from the keyboard or from code.
    if (event.detail === 0 || !latest) return;
    // The browser counts a mouse's clicks well.
    if (latest.isMouse && event.detail === 1) latest.first = undefined;
    // A label passes its click on to its control, which may lie elsewhere.
    const isPassedOn = latest === clicked;
    if ((!isPassedOn && isAimedElsewhere()) || isSpent(findControl(event.target))) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else {
      clicked = latest.control?.matches(TRANSPARENT) ? undefined : latest;
    }
  };
  const keepFocus = (event: MouseEvent) => {
    // A menu's entry may have opened a text field, in which people type at once.
    if (latest?.first?.control?.matches("[role^=menuitem]")) event.preventDefault();
  };
  page.addEventListener("pointerdown", notePress, { capture: true });
  page.addEventListener("mousedown", keepFocus, { capture: true });
  page.addEventListener("click", handleClick, { capture: true });
}
