import { DestroyRef, inject, signal } from "@angular/core";
import { MessageService } from "@app/core/events/message.service";

const HIDE_DELAY = 5000;

/**
 * The text of a banner that hides itself; each `show` starts the delay again. Whoever has left the screen meanwhile reads
 * it in the snack bar. Create it in an injection context.
 */
export class TimedMessage {
  readonly text = signal("");
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.destroyRef.onDestroy(() => clearTimeout(this.timer));
  }

  show(text: string): void {
    if (this.destroyRef.destroyed) return void this.messages.show(text);
    this.hide();
    this.text.set(text);
    this.timer = setTimeout(() => this.hide(), HIDE_DELAY);
  }

  hide(): void {
    clearTimeout(this.timer);
    this.text.set("");
  }
}
