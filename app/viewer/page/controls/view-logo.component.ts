/*
 * Shows a logo as the background picture of a link or, without a link, of a plain box. The logo is
 * looked up from the store's configuration together with the size and colour inputs, and the
 * configuration also tells whether it is a custom one. That decides the title, the spoken name and
 * the link's rel attribute.
 */
import { Component, computed, inject, input } from "@angular/core";
import { AppConfigState } from "@app/core/environment/app-config.state";
import { getViewerLogo } from "@app/core/environment/logo-config";
import { Store } from "@ngxs/store";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";

/** The brand logo, or the logo of the team whose model is open. */
@Component({
  selector: "app-view-logo",
  template: `
    @if (isLink()) {
      <a
        data-test="viewLogo"
        target="_blank"
        [class]="boxClass()"
        [href]="logo()?.logo_linkout_url"
        [attr.rel]="isCustom() ? 'noreferrer nofollow' : 'noopener'"
        [attr.title]="titleText() || null"
        [attr.aria-label]="linkName()"
        [style.background-image]="picture()"
      ></a>
    } @else {
      <div
        data-test="viewLogo"
        [attr.role]="titleText() ? 'img' : null"
        [class]="boxClass()"
        [attr.title]="titleText() || null"
        [attr.aria-label]="titleText() || null"
        [style.background-image]="picture()"
      ></div>
    }
  `,
  styles: `
    .view-logo {
      display: block;
      border-radius: 4px;
      background: center / contain no-repeat;
      pointer-events: auto;
    }

    .view-logo--full-color,
    .view-logo--full-white {
      width: 128px;
      height: 40px;
    }

    .view-logo--small-color,
    .view-logo--small-white {
      width: 40px;
      height: 40px;
    }
  `,
})
export class ViewLogoComponent {
  readonly logoSize = input<"full" | "small">("full");
  readonly logoColor = input("color");

  private readonly store = inject(Store);
  private readonly config = this.store.selectSignal(AppConfigState.getViewLogoConfig);
  private readonly entry = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.Logo));

  protected readonly logo = computed(() => getViewerLogo(this.config(), this.logoSize(), this.logoColor()));
  /**
   * CSS.escape puts a backslash before a quote, so that a quote in the address can't end the url()
   * string early.
   */
  protected readonly picture = computed(() => `url("${CSS.escape(this.logo()?.logo_url ?? "")}")`);
  /**
   * Has to match the stylesheet: "full" and "color" give view-logo--full-color, a box of 128 by 40
   * pixels. Only color and white have sizes there; the box has no content that could give it one.
   */
  protected readonly boxClass = computed(() => `view-logo view-logo--${this.logoSize()}-${this.logoColor()}`);
  protected readonly isCustom = computed(() => this.config().viewer?.viewer_logo_setting === "logo_swap");
  /**
   * A missing entry or flag counts as permission to link, but without an address the plain box is
   * shown.
   */
  protected readonly isLink = computed(() => (this.entry()?.isHyperLink ?? true) && !!this.logo()?.logo_linkout_url);
  /**
   * Empty for a custom logo, which makes the template drop the title, and in the plain box also
   * the role and the label.
   */
  protected readonly titleText = computed(() => (this.isCustom() ? "" : $localize`Powered by Kestrovane`));
  /**
   * The link contains no text, only a background, so this is the name a screen reader reads out.
   */
  protected readonly linkName = computed(() =>
    this.isCustom() ? $localize`link opens in a new tab` : $localize`Powered by Kestrovane (opens in a new tab)`,
  );
}
