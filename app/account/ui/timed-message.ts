import { DestroyRef, inject, signal } from "@angular/core";

const HIDE_DELAY = 5000;

/** The text of a banner that hides itself; each `show` starts the delay again. Create it in an injection context. */
export class TimedMessage {
  readonly text = signal("");
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  show(text: string): void {
    this.hide();
    this.text.set(text);
    this.timer = setTimeout(() => this.hide(), HIDE_DELAY);
  }

  hide(): void {
    clearTimeout(this.timer);
    this.text.set("");
  }
}
