/*
 * Offers one button at most, chosen by what the platform can do: a fullscreen toggle where
 * fullscreen is available, otherwise a button for a new tab, and nothing in a native app without
 * fullscreen. A click on the toggle only makes the request; icon and tooltip follow the change
 * events that come back through a signal.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { MatTooltipModule } from "@angular/material/tooltip";
import { environment } from "@app/shell/environment";
import { ButtonComponent } from "@app/ui/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Fullscreen } from "./fullscreen";
import { ViewService } from "./view.service";

/** Gives the page the whole screen, or a tab of its own where the browser doesn't allow that. */
@Component({
  selector: "app-view-fullscreen",
  imports: [ButtonComponent, IconComponent, MatTooltipModule],
  template: `
    @if (canFullscreen) {
      <button
        app-button
        type="button"
        buttonType="ghost"
        buttonSize="lg"
        square
        [rounded]="false"
        data-test="viewFullscreenButton"
        [matTooltip]="fullscreenToggleTooltip()"
        matTooltipPosition="left"
        (click)="toggleFullscreen()"
      >
        <app-icon [icon]="isFullscreen() ? 'compress' : 'expand'" size="lg" />
        <span class="cdk-visually-hidden">{{ fullscreenToggleTooltip() }}</span>
      </button>
    } @else if (!isNative) {
      <button
        app-button
        type="button"
        buttonType="ghost"
        buttonSize="lg"
        square
        [rounded]="false"
        data-test="viewNewTab"
        aria-label="Open in New Tab"
        i18n-aria-label
        matTooltip="Open in New Tab"
        i18n-matTooltip
        matTooltipPosition="left"
        (click)="viewService.openInNewTab()"
      >
        <app-icon icon="arrow-up-right-from-square" size="lg" />
      </button>
    }
  `,
  host: { class: "flex" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewFullscreenComponent {
  protected readonly viewService = inject(ViewService);
  /**
   * A plain value read once at creation, so the choice between the two buttons doesn't change
   * during the component's life.
   */
  protected readonly canFullscreen = Fullscreen.canFullscreen();
  protected readonly isNative = environment.native;
  /**
   * False until the first event arrives. It isn't set by the click, so a refused request leaves
   * the button as it was.
   */
  protected readonly isFullscreen = toSignal(Fullscreen.onFullscreenChange(), { initialValue: false });
  /**
   * Names the action that a click would take, not the present state; it also serves as the
   * button's hidden text for screen readers.
   */
  protected readonly fullscreenToggleTooltip = computed(() =>
    this.isFullscreen() ? $localize`Exit Fullscreen` : $localize`Enter Fullscreen`,
  );

  protected toggleFullscreen(): void {
    Fullscreen.toggleFullscreen();
  }
}
