/*
 * Offers one of two buttons, or none: the full screen toggle where the browser allows it,
 * otherwise a new tab, and in the native app without full screen nothing. The choice is made once,
 * when the component is created. The toggle's icon and label follow the document's change events
 * and not the click, so leaving with Escape updates them too.
 */
import { Component, computed, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { environment } from "@app/core/environment/environment";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { Fullscreen } from "./fullscreen";
import { ViewService } from "../state/view.service";

/** Gives the page the whole screen, or a tab of its own where the browser doesn't allow that. */
@Component({
  selector: "app-view-fullscreen",
  imports: [PillboxButtonComponent],
  template: `
    @if (canFullscreen) {
      <button
        app-pillbox-button
        data-test="viewFullscreenButton"
        iconSize="lg"
        tooltipPosition="left"
        [label]="fullscreenToggleTooltip()"
        [icon]="isFullscreen() ? 'compress' : 'expand'"
        (click)="toggleFullscreen()"
      ></button>
    } @else if (!isNative) {
      <button
        app-pillbox-button
        data-test="viewNewTab"
        label="Open in New Tab"
        i18n-label
        icon="arrow-up-right-from-square"
        iconSize="lg"
        tooltipPosition="left"
        (click)="viewService.openInNewTab()"
      ></button>
    }
  `,
  host: { class: "flex" },
})
export class ViewFullscreenComponent {
  protected readonly viewService = inject(ViewService);
  protected readonly canFullscreen = Fullscreen.canFullscreen();
  protected readonly isNative = environment.native;
  /**
   * The stream emits as soon as it is subscribed to, so a component created during full screen
   * shows the right state at once.
   */
  protected readonly isFullscreen = toSignal(Fullscreen.onFullscreenChange(), { initialValue: false });
  protected readonly fullscreenToggleTooltip = computed(() =>
    this.isFullscreen() ? $localize`Exit Fullscreen` : $localize`Enter Fullscreen`,
  );

  protected toggleFullscreen(): void {
    // No element is passed, so the whole body goes full screen and not just the viewer.
    void Fullscreen.toggleFullscreen();
  }
}
