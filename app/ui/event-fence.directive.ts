import { Directive, booleanAttribute, input } from "@angular/core";

function isCheckbox(target: EventTarget | null): boolean {
  return target instanceof HTMLInputElement && target.type === "checkbox";
}

/** Stops clicks and Enter on its element from reaching the elements around it, such as a clickable row. */
@Directive({
  selector: "[appEventFence]",
  host: {
    "(click)": "fenceClick($event)",
    "(keydown)": "fenceEnter($event)",
    "(keyup)": "fenceEnter($event)",
    "(pointerdown)": "$event.stopPropagation()",
    "(mousedown)": "$event.stopPropagation()",
    "(mouseup)": "fence($event)",
  },
})
export class EventFenceDirective {
  readonly allowEnterKey = input(false, { transform: booleanAttribute });

  protected fenceClick(event: Event): void {
    event.stopPropagation();
    // A checkbox whose click is cancelled would not toggle.
    if (!isCheckbox(event.target)) {
      event.preventDefault();
    }
  }

  protected fenceEnter(event: KeyboardEvent): void {
    if (event.key !== "Enter" || this.allowEnterKey()) {
      return;
    }
    event.stopPropagation();
    // On a button Enter is its click: cancelled, the button could not be used by keyboard.
    if (!(event.target instanceof HTMLElement && event.target.closest("button, a[href], [role=button]"))) {
      event.preventDefault();
    }
  }

  protected fence(event: Event): void {
    event.stopPropagation();
    event.preventDefault();
  }
}
