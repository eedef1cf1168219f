/*
 * Draws a message box from two lookup tables: `type` picks icon and tint, `size` picks padding and
 * text size. A danger box has the role `alert`, which screen readers announce at once, while the
 * others are a `status` that waits its turn.
 */
import { Component, booleanAttribute, computed, input } from "@angular/core";
import type { ControlSize } from "../forms/control-size";
import { IconComponent } from "../icon.component";

export type AlertType = "info" | "danger" | "warning" | "success";

/**
 * Class names are written out in full because Tailwind only generates those it finds in the source
 * text. Danger and warning share an icon and differ in colour.
 */
const looks: Record<AlertType, { icon: string; iconColor: string; box: string }> = {
  info: { icon: "circle-info", iconColor: "text-blue-600 dark:text-blue-400", box: "bg-blue-50 dark:bg-blue-500/15" },
  danger: {
    icon: "triangle-exclamation",
    iconColor: "text-red-600 dark:text-red-400",
    box: "bg-red-50 dark:bg-red-500/15",
  },
  warning: {
    icon: "triangle-exclamation",
    iconColor: "text-yellow-600 dark:text-yellow-400",
    box: "bg-yellow-50 dark:bg-yellow-500/15",
  },
  success: {
    icon: "circle-check",
    iconColor: "text-green-600 dark:text-green-400",
    box: "bg-green-50 dark:bg-green-500/15",
  },
};

/**
 * Neighbouring sizes may differ in one respect only: from `md` to `lg` the text grows while the
 * padding stays.
 */
const sizes: Record<ControlSize, string> = {
  xs: "p-2 text-2xs",
  sm: "p-3 text-xs",
  md: "p-4 text-xs",
  lg: "p-4 text-sm",
  xl: "p-6 text-base",
};

/** A tinted box with a message; elements marked `action` stand at its end. */
@Component({
  selector: "app-alert",
  imports: [IconComponent],
  template: `
    <div [class]="boxClass()" [attr.role]="type() === 'danger' ? 'alert' : 'status'">
      @if (showIcon()) {
        <app-icon [class]="look().iconColor" [icon]="look().icon" />
      }
      <div class="min-w-0 flex-1"><ng-content /></div>
      <div class="flex shrink-0 items-center gap-2 empty:hidden"><ng-content select="[action]" /></div>
    </div>
  `,
  host: { class: "block" },
})
export class AlertComponent {
  readonly size = input<ControlSize>("md");
  readonly type = input<AlertType>("info");
  readonly showIcon = input(true, { transform: booleanAttribute });

  protected readonly look = computed(() => looks[this.type()]);
  protected readonly boxClass = computed(
    () =>
      `flex w-full items-start gap-2.5 rounded leading-normal text-gray-900 dark:text-gray-100 ${this.look().box} ${sizes[this.size()]}`,
  );
}
