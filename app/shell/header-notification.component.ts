import { ChangeDetectionStrategy, Component, computed, input, output } from "@angular/core";
import { AnimationPresets } from "@app/ui/animation-presets";
import { IconComponent } from "@app/ui/icon.component";

export type NotificationType = "message" | "error" | "notification" | "warning";

/**
 * A record over the whole union, so a new type doesn't compile until it has colours. The class
 * names are written out in full because Tailwind finds them by scanning the source text.
 */
const colors: Record<NotificationType, string> = {
  message: "bg-green-700 text-white",
  error: "bg-red-600 text-white",
  notification: "bg-blue-600 text-white",
  warning: "bg-yellow-400 text-gray-950",
};

/** A bar over the top of the whole window. */
@Component({
  selector: "app-header-notification",
  imports: [IconComponent],
  template: `
    <div
      class="fixed inset-x-0 top-0 z-[1100] flex min-h-12 items-center gap-3 px-4 py-1 text-sm font-medium shadow-popup [--duration:250ms] [--from:-100]"
      role="status"
      [class]="color()"
      [animate.enter]="enter"
    >
      <app-icon icon="triangle-exclamation" />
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
        <app-icon icon="times" />
      </button>
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderNotificationComponent {
  readonly type = input<NotificationType>("message");
  readonly dismissClick = output<void>();

  protected readonly enter = AnimationPresets.slideTransition;
  protected readonly color = computed(() => colors[this.type()]);
}
