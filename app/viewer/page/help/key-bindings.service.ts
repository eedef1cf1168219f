import { Injectable } from "@angular/core";
import { isInTextField } from "@app/core/util/text-field";

type KeyHandler = (event: KeyboardEvent) => void;

const namedKeys: Record<string, string> = {
  enter: "Enter",
  space: " ",
  del: "Delete",
  backspace: "Backspace",
  pageup: "PageUp",
  pagedown: "PageDown",
};

const PRESSABLE = "button, input, a[href], summary, [role='button'], [role^='menuitem'], [role='tab'], [role='option']";
const SLIDING = "[role='slider']";
/** Dialogs and menus keep all keys: these scroll them or choose an item. */
const COVERING = "cdk-dialog-container, [role='menu']";

/** Whether the key belongs to the control that has the focus. */
function isForControl({ key, target, ctrlKey, metaKey }: KeyboardEvent, whileTyping: boolean): boolean {
  const element = target instanceof Element ? target : null;
  if (!element) return false;
  if (element.closest(COVERING)) return true;
  if (whileTyping) return false;
  if (isInTextField(element)) return (element.closest("input")?.type ?? "text") !== "range" || key.length > 1;
  if (ctrlKey || metaKey) return key === "Enter" && !!element.closest("a[href]");
  if ([" ", "Enter"].includes(key) && element.closest(PRESSABLE)) return true;
  return key.startsWith("Page") && !!element.closest(SLIDING);
}

/** "ctrl+shift+z": modifiers, then a named key or a character; a capital letter is that letter with Shift. */
function compile(combination: string): (event: KeyboardEvent) => boolean {
  const parts = combination.split("+");
  const last = parts.pop() ?? "";
  const isLetter = /^[a-z]$/i.test(last);
  const key = namedKeys[last] ?? last.toLowerCase();
  const needsMeta = parts.includes("command") || parts.includes("meta");
  const needsCtrl = parts.includes("ctrl");
  const needsShift = parts.includes("shift") || (isLetter && last !== last.toLowerCase());
  return (event) =>
    (event.key.length === 1 ? event.key.toLowerCase() : event.key) === key &&
    event.metaKey === needsMeta &&
    event.ctrlKey === needsCtrl &&
    !event.altKey &&
    // Signs are named as they are typed, with or without Shift.
    (!isLetter || event.shiftKey === needsShift);
}

/** Keys that work anywhere on the page, except where somebody types. */
@Injectable({ providedIn: "root" })
export class KeyBindingsService {
  private bindings: { matches: (event: KeyboardEvent) => boolean; handle: KeyHandler; whileTyping: boolean }[] = [];

  /** `whileTyping` is for keys that mean nothing to a text field, such as the one that saves. */
  bind(combinations: readonly string[], handle: KeyHandler, { whileTyping = false } = {}): void {
    if (this.bindings.length === 0) document.addEventListener("keydown", this.onKeydown);
    this.bindings.push(...combinations.map((combination) => ({ matches: compile(combination), handle, whileTyping })));
  }

  unbindAll(): void {
    this.bindings = [];
    document.removeEventListener("keydown", this.onKeydown);
  }

  private readonly onKeydown = (event: KeyboardEvent): void => {
    if (event.defaultPrevented) return;
    for (const { matches, handle, whileTyping } of this.bindings) {
      if (!matches(event)) continue;
      if (!isForControl(event, whileTyping)) handle(event);
      // In a dialog, the browser would offer to save the web page.
      else if (whileTyping) event.preventDefault();
    }
  };
}
