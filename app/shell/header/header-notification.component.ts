/*
 * Draws a colored banner around whatever content the parent projects into it. The type input picks
 * the colors, and the dismiss button only emits an event: the banner keeps no state of its own, so
 * it stays until the parent removes it.
 */
import { Component, computed, input, output } from "@angular/core";
import { AnimationPresets } from "@app/ui/animation-presets";

export type NotificationType = "message" | "error" | "notification" | "warning";

/**
 * The Record type demands an entry for each notification type, so a new type doesn't compile until
 * it has colors here. The icon and the cross draw in currentColor and so follow the text color of
 * the entry.
 */
const colors: Record<NotificationType, string> = {
  message: "bg-green-700 text-white",
  error: "bg-red-600 text-white",
  notification: "bg-blue-600 text-white",
  warning: "bg-yellow-400 text-gray-950",
};

/** One banner at the top of the window, with a button to dismiss it. */
@Component({
  selector: "app-header-notification",
  template: `
    <div
      class="flex min-h-12 items-center gap-3 px-4 py-1 text-sm font-medium shadow-popup [--duration:250ms] [--from:-100]"
      role="status"
      [class]="color()"
      [animate.enter]="enter"
    >
      <!-- Inline SVG, since the icon font may not have loaded before the connection was lost. -->
      <svg class="size-5 shrink-0" viewBox="0 0 20 20" aria-hidden="true">
        <path fill="currentColor" fill-rule="evenodd" [attr.d]="triangle" />
      </svg>
      <div class="flex-1 py-1.5"><ng-content /></div>
      <button
        type="button"
        class="-me-2 flex size-10 shrink-0 items-center justify-center rounded outline-current hover:bg-black/10 focus-visible:-outline-offset-4"
        title="Dismiss"
        i18n-title
        aria-label="Dismiss"
        i18n-aria-label
        (click)="dismissClick.emit()"
      >
        <svg class="size-4" viewBox="0 0 16 16" aria-hidden="true">
          <path fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" d="m3 3 10 10M13 3 3 13" />
        </svg>
      </button>
    </div>
  `,
})
export class HeaderNotificationComponent {
  readonly type = input<NotificationType>("message");
  readonly dismissClick = output<void>();

  /**
   * One path with three closed shapes. Under the even-odd fill rule, the bar and the dot of the
   * exclamation mark are holes in the triangle, through which the banner's background shows.
   */
  protected readonly triangle =
    "M8.300 2.900a2 2 0 0 1 3.400 0l6.500 11.200a2 2 0 0 1-1.700 3h-13a2 2 0 0 1-1.700-3zM9 6.500v5h2v-5zm0 6.500v2h2v-2z";
  protected readonly enter = AnimationPresets.slideTransition;
  protected readonly color = computed(() => colors[this.type()]);
}
