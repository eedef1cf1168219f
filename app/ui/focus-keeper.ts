import { InputModalityDetector, InteractivityChecker } from "@angular/cdk/a11y";
import { Injectable, inject } from "@angular/core";
import { mayTakeFocus } from "@app/core/util/may-take-focus";
import { isInTextField } from "@app/core/util/text-field";

/** An ancestor of an element, and which of its children holds the element. */
interface Level {
  parent: Element;
  index: number;
}

/** Children of these are separate pages and overlays: no neighbours. */
const BORDERS = ":has(> router-outlet), .cdk-overlay-container, body";

/**
 * Dialogs give the focus back to the button that opened them. Where what they confirm removes that button, the focus
 * goes to its nearest neighbour instead of the top of the page. Only keyboards and screen readers need it there: after a
 * click or a tap it is left alone.
 */
@Injectable({ providedIn: "root" })
export class FocusKeeper {
  private readonly checker = inject(InteractivityChecker);
  private readonly input = inject(InputModalityDetector);

  /**
   * Returns a function to call once the element should have the focus. It also covers a later removal, such as after the
   * answer to a request, until the focus moves on.
   */
  prepare(element: HTMLElement): () => void {
    const levels = getLevels(element);
    return () => {
      // Screen readers count as keyboards.
      const { mostRecentModality } = this.input;
      if (mostRecentModality === "mouse" || mostRecentModality === "touch") return;
      const check = () => {
        const focused = document.activeElement;
        if (focused === element) return;
        // A disabled button loses the focus, too, but is still there: its neighbour may do the opposite.
        const isLost = focused === document.body && !this.checker.isVisible(element);
        if (isLost && isLoading(levels)) return;
        observer.disconnect();
        if (isLost && mayTakeFocus()) this.focusNeighbour(findAgain(levels));
      };
      const observer = new MutationObserver(check);
      observer.observe(document.body, { childList: true, subtree: true });
      check();
    };
  }

  /** What follows comes first: a list's next entry moves up to the place of the removed one. */
  private focusNeighbour(levels: Level[]): void {
    for (const { parent, index } of levels) {
      if (parent.matches(BORDERS)) return;
      const children = [...parent.children];
      const nearest = [...children.slice(index), ...children.slice(0, index).reverse()];
      const neighbour = nearest
        .flatMap((child) => [child, ...child.querySelectorAll("*")] as HTMLElement[])
        .find((candidate) => this.isNeighbour(candidate));
      if (neighbour) {
        neighbour.focus();
        // A list that is loaded anew removes the neighbour, too.
        this.prepare(neighbour)();
        return;
      }
    }
  }

  /** A text field would take the next keys for typed. */
  private isNeighbour(element: HTMLElement): boolean {
    return this.checker.isFocusable(element) && this.checker.isTabbable(element) && !isInTextField(element);
  }
}

/** From the inside out. */
function getLevels(element: Element): Level[] {
  const parent = element.parentElement;
  return parent ? [{ parent, index: [...parent.children].indexOf(element) }, ...getLevels(parent)] : [];
}

/** Whether the neighbours are still to come. */
const isLoading = (levels: Level[]) =>
  !!levels.find(({ parent }) => parent.isConnected)?.parent.closest("[aria-busy=true]");

/** The levels that are left. A list that was loaded anew stands for the former one at the same place. */
function findAgain(levels: Level[]): Level[] {
  const found = levels.filter(({ parent }) => parent.isConnected);
  const entry = levels.findLastIndex(({ parent }) => !parent.isConnected && parent.matches("li"));
  if (entry < 0) return found;
  for (const { index } of levels.slice(entry + 1, -found.length).reverse()) {
    const parent = found[0].parent.children[found[0].index];
    if (!parent) break;
    found.unshift({ parent, index });
  }
  return found;
}
