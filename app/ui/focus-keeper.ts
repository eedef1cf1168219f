import { FocusTrapFactory, InteractivityChecker } from "@angular/cdk/a11y";
import { Injectable, inject } from "@angular/core";
import { mayTakeFocus } from "@app/core/util/may-take-focus";

/** An ancestor of an element, and which of its children holds the element. */
interface Level {
  parent: Element;
  index: number;
}

/** Children of these are separate pages and overlays: no neighbours. */
const BORDERS = ":has(> router-outlet), .cdk-overlay-container, body";

/**
 * Dialogs give the focus back to the button that opened them. Where what they confirm removes that button, the focus
 * goes to its nearest neighbour instead of the top of the page.
 */
@Injectable({ providedIn: "root" })
export class FocusKeeper {
  private readonly focusTraps = inject(FocusTrapFactory);
  private readonly checker = inject(InteractivityChecker);

  /**
   * Returns a function to call once the element should have the focus. It also covers a later removal, such as after the
   * answer to a request, until the focus moves on.
   */
  prepare(element: HTMLElement): () => void {
    const levels = getLevels(element);
    return () => {
      const check = () => {
        const focused = document.activeElement;
        if (focused === element) return;
        observer.disconnect();
        const isLost = focused === document.body && !this.checker.isFocusable(element);
        if (isLost && mayTakeFocus()) this.focusNeighbour(levels);
      };
      const observer = new MutationObserver(check);
      observer.observe(document.body, { childList: true, subtree: true });
      check();
    };
  }

  /** What follows comes first: a list's next entry moves up to the place of the removed one. */
  private focusNeighbour(levels: Level[]): void {
    for (const { parent, index } of levels.filter(({ parent }) => parent.isConnected)) {
      if (parent.matches(BORDERS)) return;
      const children = [...parent.children] as HTMLElement[];
      const nearest = [...children.slice(index), ...children.slice(0, index).reverse()];
      if (nearest.some((child) => this.focusTraps.create(child, true).focusFirstTabbableElement())) {
        // A list that is loaded anew removes the neighbour, too.
        this.prepare(document.activeElement as HTMLElement)();
        return;
      }
    }
  }
}

function getLevels(element: Element): Level[] {
  const parent = element.parentElement;
  return parent ? [{ parent, index: [...parent.children].indexOf(element) }, ...getLevels(parent)] : [];
}
