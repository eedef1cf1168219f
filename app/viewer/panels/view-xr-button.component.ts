/*
 * Serves two ways into XR with a single link. Off iOS the click is stopped and becomes actions
 * that enter or leave a session; on iOS the browser follows the link to the model file, and a tap
 * in the viewer's banner comes back as a message event that is emitted as exitXT. The XR state in
 * the store decides whether the link offers to enter or to exit.
 */
import { Component, computed, inject, input, output } from "@angular/core";
import { Store } from "@ngxs/store";
import { XRActions } from "@app/engine/xr.actions";
import { XrState } from "@app/engine/xr.state";
import { buildHashUrl, toSafeUrl } from "@app/shell/links";
import { IconComponent } from "@app/ui/icon.component";
import { ViewActions } from "../page/view.actions";
import { ViewWindow, XRMode } from "../page/view.records";

/** What the phone sends when somebody taps the button of its own viewer's banner. */
const BANNER_TAPPED = "_apple_ar_quicklook_button_tapped";

/** Enters or leaves virtual or augmented reality; on iOS a link that the phone opens in its own viewer. */
@Component({
  selector: "app-view-xr-button",
  imports: [IconComponent],
  template: `
    @if (visible()) {
      <a
        class="inline-flex items-center justify-center gap-2 rounded px-3 text-sm font-medium whitespace-nowrap text-gray-900"
        rel="ar noreferrer nofollow"
        [class]="look()"
        [href]="modelLink()"
        (click)="handleClick($event)"
        (message)="handleMessage($event)"
      >
        <!-- The phone takes a link into its viewer only when a picture comes first in it. -->
        @if (mode() === "ar") {
          <img src="assets/shared/images/ar_icon.svg" width="16" alt="View in AR" i18n-alt />
          @if (active()) {
            <span i18n>Exit AR</span>
          } @else {
            <span i18n>View in AR</span>
          }
        } @else if (mode() === "vr") {
          <app-icon icon="head-side-goggles" />
          @if (active()) {
            <span i18n>Exit VR</span>
          } @else {
            <span i18n>View in VR</span>
          }
        }
      </a>
    }
  `,
  host: { class: "inline-block" },
})
export class ViewXrButtonComponent {
  /**
   * The template literal type accepts the enum's plain string values, so a parent can write
   * mode="ar" without importing XRMode.
   */
  readonly mode = input.required<`${XRMode}`>();
  /** Stands in the banner of the phone's own viewer. */
  readonly title = input.required<string>();
  readonly transparent = input.required<boolean>();
  readonly bordered = input.required<boolean>();
  readonly compact = input(false);
  /** A model in the phone's own format. */
  readonly modelUrl = input<string>();
  readonly exitXT = output<`${XRMode}`>();

  private readonly store = inject(Store);
  private readonly vrActive = this.store.selectSignal(XrState.getVRActive);
  private readonly arActive = this.store.selectSignal(XrState.getARActive);
  private readonly platform = this.store.selectSignal(XrState.getXRPlatform);

  /**
   * Compares the session with this button's own mode: during a VR session a button for "ar" stays
   * inactive and still offers to enter.
   */
  protected readonly active = computed(
    () => (this.mode() === "vr" && this.vrActive()) || (this.mode() === "ar" && this.arActive()),
  );
  /**
   * Missing in one case only, "ar" on iOS without a model URL, since the link would then have no
   * model to open.
   */
  protected readonly visible = computed(() => this.mode() !== "ar" || this.platform() !== "ios" || !!this.modelUrl());
  protected readonly modelLink = computed(() => {
    // This is false for "vr", and together with a URL that toSafeUrl gives no result for, it ends
    // at "#".
    const url = this.mode() === "ar" && toSafeUrl(this.modelUrl());
    if (!url) return "#";
    // The iOS viewer reads its banner from the part of the URL after the hash. callToAction labels
    // the button there whose tap is reported to handleMessage.
    return buildHashUrl(url, {
      checkoutTitle: this.title(),
      checkoutSubtitle: "Browse our documentation",
      callToAction: "Learn More",
    });
  });
  protected readonly look = computed(() =>
    [
      this.compact() ? "min-h-10 min-w-10" : "min-h-12 min-w-12",
      this.transparent() ? "bg-transparent" : "bg-white",
      this.bordered() ? "border border-solid border-gray-300" : "",
    ].join(" "),
  );

  protected handleClick(event: Event): void {
    const isPhone = this.platform() === "ios";
    // On iOS the default action has to go ahead, because following the link is what opens the
    // viewer. Elsewhere it would move the page to the link's address.
    if (!isPhone) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
    const mode = this.mode();
    // Taken before the dispatches, so that a change of the XR state they cause cannot turn an exit
    // into an entry.
    const isActive = this.active();
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.XRLoader, false));
    // Leaving works on every platform, while entering by action is kept from iOS, where the link
    // does it. The mode "ar" becomes "immersive-ar", a session mode of WebXR.
    if (isActive) this.store.dispatch(new XRActions.ExitXR());
    else if (!isPhone && mode !== XRMode.None) this.store.dispatch(new XRActions.EnterXR(`immersive-${mode}`));
  }

  protected handleMessage(event: Event): void {
    // Other messages that arrive at the link are ignored.
    if ((event as MessageEvent).data === BANNER_TAPPED) this.exitXT.emit(this.mode());
  }
}
