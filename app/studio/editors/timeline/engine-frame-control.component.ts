/*
 * Renders an icon button whose direction input decides the icon, the accessible name and the
 * argument that a click passes to the animation service. The component keeps no position of its
 * own.
 */
import { Component, computed, inject, input } from "@angular/core";
import { AnimationService } from "@app/story/chapters/animation.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";

/** Steps the chapter's animation by one frame. */
@Component({
  selector: "app-engine-frame-control",
  imports: [ButtonComponent, IconComponent],
  template: `
    <button
      type="button"
      app-button
      buttonType="ghost"
      buttonSize="xs"
      square
      [attr.aria-label]="label()"
      (click)="animationService.scrubFrame(direction())"
    >
      <app-icon [icon]="direction() === 'next' ? 'step-forward' : 'step-backward'" />
    </button>
  `,
  host: { class: "flex", "[class]": "'theme-' + theme()" },
})
export class EngineFrameControlComponent {
  readonly direction = input.required<"previous" | "next">();
  /**
   * Becomes a class on the host element: the default gives "theme-light".
   */
  readonly theme = input<Theme>("light");

  protected readonly animationService = inject(AnimationService);
  /**
   * The button contains nothing but an icon, so this text is its only name for screen readers.
   */
  protected readonly label = computed(() =>
    this.direction() === "next" ? $localize`Next frame` : $localize`Previous frame`,
  );
}
