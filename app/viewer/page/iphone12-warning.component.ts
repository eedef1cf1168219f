/*
 * Measures the frame rate on a few matching devices and shows a dismissible warning when the
 * sampler reports a result. The constructor starts the check, which leads to a loop of animation
 * frames that ends with the warning or with the component's destruction. Dismissing stores a flag
 * that stops the check from running again.
 */
import { Component, DestroyRef, inject, signal } from "@angular/core";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { FrameRateSampler } from "./frame-rate-sampler";

/** Devices whose browsers of one year draw some models very slowly. */
const deviceQueries = [
  [390, 844, 3],
  [428, 926, 3],
  [820, 1180, 2],
].map(
  ([width, height, ratio]) =>
    `only screen and (device-width: ${width}px) and (device-height: ${height}px) and (-webkit-device-pixel-ratio: ${ratio})`,
);

/** One for all viewers of the page. */
const sampler = new FrameRateSampler();

/** Tells owners of a few devices, once, that another device shows the model better. */
@Component({
  selector: "app-view-iphone12-warning",
  imports: [MessageToggleComponent],
  template: `
    @if (shown()) {
      <app-message-toggle
        class="fixed inset-x-0 top-0 z-50"
        type="warning"
        toggleStyle="flat"
        icon="info-circle"
        [dismiss]="true"
        [hideDelay]="0"
        (handleDismiss)="handleDismiss()"
      >
        <ng-container i18n>
          This model appears to be performing slowly on your device. For an optimal experience, please switch to a
          different device or try another model.
        </ng-container>
      </app-message-toggle>
    }
  `,
})
export class Iphone12WarningComponent {
  private readonly storage = inject(StorageService);
  protected readonly shown = signal(false);
  /**
   * The loop's switch: a frame already requested still runs once after this turns false, but
   * returns without asking for another.
   */
  private sampling = false;

  constructor() {
    // Null means that the warning was never dismissed here. Seeing it without closing it stores
    // nothing, so the next instance tests again.
    if (this.storage.getLocalItem(LocalStorageKey.Iphone12Warning) === null) this.testDevices();
    inject(DestroyRef).onDestroy(() => (this.sampling = false));
  }

  testDevices(): void {
    const { userAgent } = navigator;
    // Screen size alone could fit other hardware, so the user agent must name the device too.
    const isDevice = deviceQueries.some((query) => matchMedia(query).matches) && /iPhone|iPad/.test(userAgent);
    if (isDevice && /OS\s14/.test(userAgent)) this.startFrameSampling();
  }

  startFrameSampling(): void {
    this.sampling = true;
    // The sampler outlives the component, so it is restarted before the first frame is counted.
    sampler.restart(performance.now());
    requestAnimationFrame(() => this.frame());
  }

  protected frame(): void {
    if (!this.sampling) return;
    if (sampler.count(performance.now())) {
      this.shown.set(true);
      this.sampling = false;
    } else requestAnimationFrame(() => this.frame());
  }

  protected handleDismiss(): void {
    this.shown.set(false);
    this.storage.setLocalItem(LocalStorageKey.Iphone12Warning, true);
  }
}
