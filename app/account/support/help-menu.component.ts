/*
 * Sends the user to an external support page or help centre when the profile yields an address,
 * and to the help widget otherwise. The widget's service and the studio's service come through
 * dynamic imports, which keeps their code out of the menu's own bundle, so the methods that use
 * them are asynchronous.
 */
import { Component, computed, inject, input } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { AuthState } from "@app/auth/auth.state";
import { Application } from "@app/core/environment/application";
import type { ButtonType } from "@app/ui/buttons/button-looks";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { FlagApplicationDirective } from "@app/ui/flag-application.directive";
import { IconComponent } from "@app/ui/icon.component";
import { SupportLinkDirective } from "@app/ui/support-link.directive";
import { Store } from "@ngxs/store";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { injectLazy } from "@app/core/util/lazy-service";
import { getExternalSupportUrl, getHelpCenterUrl } from "@app/core/environment/support-links";

/** The help button and its menu. */
@Component({
  selector: "app-help-menu",
  imports: [
    ButtonComponent,
    FlagApplicationDirective,
    IconComponent,
    MatDivider,
    MatMenuModule,
    MatTooltip,
    SupportLinkDirective,
  ],
  templateUrl: "./help-menu.component.html",
})
export class HelpMenuComponent {
  readonly buttonType = input<ButtonType>("secondary");
  readonly buttonSize = input<ControlSize>("md");
  readonly buttonTheme = input<Theme>("dark");

  private readonly store = inject(Store);
  private readonly getHelpDesk = injectLazy(() => import("./zendesk.service").then((file) => file.ZendeskService));
  private readonly getStudioService = injectLazy(() =>
    import("@app/studio/workspace/state/studio.service").then((file) => file.StudioService),
  );
  private readonly profile = this.store.selectSignal(AuthState.getUserProfile);
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);

  protected readonly everyApplication = Application.All;
  protected readonly supportUrl = computed(() => getExternalSupportUrl(this.profile()));
  /**
   * An unknown breakpoint counts as Large, so the menu is not treated as narrow before the width
   * is known. Large itself is not narrow either, as the comparison is strict.
   */
  protected readonly isNarrow = computed(
    () => (this.breakpoint() ?? HorizontalBreakpoint.Large) < HorizontalBreakpoint.Large,
  );

  protected async searchHelp(): Promise<void> {
    // Without an argument, showWidget opens the help search rather than the contact form alone.
    (await this.getHelpDesk()).showWidget();
  }

  protected visitHelpCenter(): void {
    const url = getHelpCenterUrl(this.profile());
    // With noopener, the opened page gets no reference back to this window.
    if (url) window.open(url, "_blank", "noopener");
    else void this.searchHelp();
  }

  protected async contactSupport(): Promise<void> {
    // No await comes before window.open, so the tab still opens within the user's click, as popup
    // blockers expect.
    const url = this.supportUrl();
    if (url) window.open(url, "_blank", "noopener");
    else (await this.getHelpDesk()).showWidget("contact");
  }

  protected async openKeyboardShortcuts(): Promise<void> {
    (await this.getStudioService()).openKeyboardShortcuts();
  }
}
