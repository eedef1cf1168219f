/*
 * Renders one link that starts or ends an XR session, or on iOS leads to a model file for the
 * system's viewer. The mode input and the XR state from the store decide whether it shows, what it
 * says and where it points. A click either follows the link or is cancelled and turned into store
 * actions. A message from the system's viewer comes back through the same element and leaves as an
 * output.
 */
import { Component, booleanAttribute, computed, inject, input, output } from "@angular/core";
import { XRActions } from "./xr.actions";
import { XrState } from "./xr.state";
import { buildHashUrl } from "@app/core/util/links";
import { IconComponent } from "@app/ui/icon.component";
import { NativePlatform } from "@app/ui/native-platform";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow, XRMode } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";

/** What the phone's own viewer sends when its banner's button is pressed. */
const BANNER_MESSAGE = "_apple_ar_quicklook_button_tapped";

/** Enters and leaves virtual or augmented reality. On iOS it is a link that the system opens in its own viewer. */
@Component({
  selector: "app-view-xr-button",
  imports: [IconComponent],
  template: `
    @if (isVisible()) {
      <a
        class="flex items-center justify-center gap-2 rounded px-3 text-sm font-medium whitespace-nowrap text-gray-900 hover:bg-gray-900/10 focus-visible:outline-2 focus-visible:-outline-offset-2 focus-visible:outline-blue-600"
        rel="ar noreferrer nofollow"
        [class]="compact() ? 'min-h-10 min-w-10' : 'min-h-12 min-w-12'"
        [class.bg-white]="!transparent()"
        [class.border]="bordered()"
        [class.border-gray-300]="bordered()"
        [href]="modelLink()"
        (click)="handleClick($event)"
        (message)="handleMessage($event)"
      >
        <!-- The system takes a link for a model only when its first child is a picture. -->
        @if (mode() === XRMode.AR) {
          <img src="assets/shared/images/ar_icon.svg" width="16" height="16" alt="View in AR" i18n-alt />
          @if (isActive()) {
            <ng-container i18n>Exit AR</ng-container>
          } @else {
            <ng-container i18n>View in AR</ng-container>
          }
        } @else if (mode() === XRMode.VR) {
          <app-icon icon="head-side-goggles" />
          @if (isActive()) {
            <ng-container i18n>Exit VR</ng-container>
          } @else {
            <ng-container i18n>View in VR</ng-container>
          }
        }
      </a>
    }
  `,
  host: { class: "block" },
})
export class ViewXrButtonComponent {
  private readonly store = inject(Store);

  readonly mode = input.required<`${XRMode}`>();
  /** Stands on the banner of the system's own viewer. */
  readonly title = input.required<string>();
  readonly transparent = input.required({ transform: booleanAttribute });
  readonly bordered = input.required({ transform: booleanAttribute });
  readonly compact = input(false, { transform: booleanAttribute });
  /** Address of a USDZ model. */
  readonly modelUrl = input<string>();

  /**
   * Emits the button's own mode, and only after the banner's button has been pressed.
   */
  readonly exitXT = output<`${XRMode}`>();

  protected readonly XRMode = XRMode;
  private readonly isVRActive = this.store.selectSignal(XrState.getVRActive);
  private readonly isARActive = this.store.selectSignal(XrState.getARActive);
  private readonly platform = this.store.selectSignal(XrState.getXRPlatform);

  protected readonly isActive = computed(() => {
    // The two modes have separate flags, so a running VR session doesn't make an AR button read as
    // active. Mode None is never active.
    if (this.mode() === XRMode.VR) return this.isVRActive();
    return this.mode() === XRMode.AR && this.isARActive();
  });
  protected readonly isVisible = computed(() => {
    if (this.mode() === XRMode.None) return false;
    // AR on iOS needs a model to link to, so without an address the button is hidden there. VR and
    // other platforms show it regardless.
    return this.mode() !== XRMode.AR || this.platform() !== NativePlatform.iOS || !!this.modelUrl();
  });
  protected readonly modelLink = computed(() => {
    const url = this.modelUrl();
    // The value "#" stands for "no model" and handleClick compares against it, so both places must
    // change together.
    if (this.mode() !== XRMode.AR || !url) return "#";
    return buildHashUrl(url, {
      checkoutTitle: this.title(),
      checkoutSubtitle: "Browse our documentation",
      callToAction: "Learn More",
    });
  });

  protected handleClick(event: Event): void {
    const isIOS = this.platform() === NativePlatform.iOS;
    // Read before anything is dispatched, so the choice between leaving and entering rests on the
    // state at the time of the click.
    const isActive = this.isActive();
    // Only iOS with a real model address lets the browser follow the link. Everywhere else the
    // default is cancelled, or the page would navigate to "#" or to the model file.
    if (!isIOS || this.modelLink() === "#") {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.XRLoader, false));
    // An active session is left on any platform. An inactive one is entered only off iOS, where VR
    // asks for "immersive-vr" and AR for "immersive-ar"; on iOS the link itself does the work.
    if (isActive) this.store.dispatch(new XRActions.ExitXR(false));
    else if (!isIOS && this.mode() !== XRMode.None) {
      this.store.dispatch(new XRActions.EnterXR(this.mode() === XRMode.VR ? "immersive-vr" : "immersive-ar"));
    }
  }

  protected handleMessage(event: Event): void {
    if ((event as MessageEvent).data === BANNER_MESSAGE) this.exitXT.emit(this.mode());
  }
}
