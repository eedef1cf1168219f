/*
 * Shows a message box whose visibility is a signal of its own, apart from the `shown` input. An
 * effect hands each change of `shown` to `update`, which copies it into that signal and starts or
 * cancels the hiding timer. When the timer fires, the input still says true, so the host has to
 * turn it off and on again to show the message once more. The dismiss button only emits; hiding is
 * then up to the host.
 */
import { Component, DestroyRef, effect, inject, input, output, signal, untracked } from "@angular/core";
import { AnimationPresets } from "../animation-presets";
import { IconComponent } from "../icon.component";

export type MessageKind = "message" | "notification" | "warning" | "error" | "danger";

interface Look {
  light: string;
  dark: string;
  icon: string;
}

const error: Look = { light: "bg-[#fef2f2]", dark: "bg-[#fee2e2]", icon: "text-red-600" };
const looks: Record<MessageKind, Look> = {
  message: { light: "bg-[#f0fdf4]", dark: "bg-[#dcfce7]", icon: "text-green-500" },
  notification: { light: "bg-[#eff6ff]", dark: "bg-[#dbe9fe]", icon: "text-blue-600" },
  warning: { light: "bg-[#fefce8]", dark: "bg-[#fef9c3]", icon: "text-yellow-500" },
  error,
  danger: error,
};

const iconPlaces = { top: "self-start", center: "self-center", bottom: "self-end" };

/** A coloured message inside a screen. After `shown` turns true it hides itself when `hideDelay` has passed. */
@Component({
  selector: "app-message-toggle",
  imports: [IconComponent],
  template: `
    @if (visible()) {
      <div
        class="flex gap-3 px-4 py-3 text-sm text-[#142136] [--duration:300ms]"
        [class]="looks[type()][theme()]"
        [class.rounded]="toggleStyle() === 'rounded'"
        [attr.role]="type() === 'error' || type() === 'danger' ? 'alert' : 'status'"
        [animate.enter]="presets.fadeIn"
        [animate.leave]="presets.fadeOut"
      >
        @if (icon(); as name) {
          <app-icon [class]="looks[type()].icon + ' ' + iconPlaces[alignIcon()]" [icon]="name" />
        }
        <div [class]="toggleAlign() === 'center' ? 'mx-auto text-center' : 'min-w-0 flex-1'">
          @if (title(); as text) {
            <h2 class="font-semibold">{{ text }}</h2>
          }
          <ng-content />
        </div>
        @if (dismiss()) {
          <button
            type="button"
            class="-my-1 -me-2 flex size-7 shrink-0 items-center justify-center rounded hover:bg-black/5"
            aria-label="Dismiss"
            i18n-aria-label
            (click)="handleDismiss.emit()"
          >
            <app-icon icon="times" />
          </button>
        }
      </div>
    }
  `,
  host: { class: "block" },
})
export class MessageToggleComponent {
  readonly type = input<MessageKind>("message");
  readonly theme = input<"light" | "dark">("light");
  readonly toggleAlign = input<"left" | "center">("left");
  readonly icon = input<string>();
  readonly alignIcon = input<"top" | "center" | "bottom">("top");
  readonly title = input<string>();
  /** Milliseconds; 0 keeps the notice until the screen hides it. The value at the start counts. */
  readonly hideDelay = input(5000);
  readonly dismiss = input(false);
  readonly toggleStyle = input<"rounded" | "flat">("rounded");
  readonly shown = input(true);
  readonly handleDismiss = output<void>();

  protected readonly looks = looks;
  protected readonly iconPlaces = iconPlaces;
  protected readonly presets = AnimationPresets;
  /**
   * Begins as true, so a message that is shown from the start is no change for `update` and gets
   * no timer.
   */
  protected readonly visible = signal(true);

  private delay?: number;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => {
      const shown = this.shown();
      // Untracked because `update` reads `visible`. If that were tracked, the timer's hiding would
      // run the effect again with `shown` still true, and the message would come straight back.
      untracked(() => this.update(shown));
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  private update(shown: boolean): void {
    // Read on the first effect run, when the inputs are bound. `??=` keeps a stored 0, which `||=`
    // would replace.
    this.delay ??= this.hideDelay();
    if (shown === this.visible()) return;
    this.visible.set(shown);
    // Needed when hiding, too: after off and on again at 4 s, the old timer would end the new
    // showing at 5 s.
    clearTimeout(this.timer);
    if (shown && this.delay > 0) this.timer = setTimeout(() => this.visible.set(false), this.delay);
  }
}
