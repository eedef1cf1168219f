/*
 * Shows a team's invite code and a sign-up link built from it, each in a read-only field beside a
 * button that copies it. The code is a signal from the store and the link is computed from it, so
 * the fields and the buttons follow when the code changes.
 */
import { Component, computed } from "@angular/core";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { select } from "@ngxs/store";
import { injectCopy } from "../../ui/inject-copy";

/** Shows and copies the team's invite code and the sign-up link that carries it. */
@Component({
  selector: "app-team-group-code",
  imports: [ButtonComponent, InputDirective],
  template: `
    <p class="mb-3" i18n>Share this code or invite link so people can join your team directly.</p>
    <div class="grid grid-cols-[minmax(0,1fr)_auto] gap-2">
      <input
        appInput
        readonly
        class="font-semibold tracking-widest opacity-100!"
        aria-label="Team Invite Code"
        i18n-aria-label
        [value]="groupCode()"
      />
      <button type="button" app-button buttonType="primary" buttonSize="lg" (click)="copyCode()" i18n>Copy Code</button>
      <input
        appInput
        readonly
        dir="ltr"
        class="truncate underline opacity-100!"
        aria-label="Team Invite Link"
        i18n-aria-label
        [value]="signupLink()"
      />
      <button type="button" app-button buttonType="primary" buttonSize="lg" (click)="copyLink()" i18n>Copy Link</button>
    </div>
  `,
  host: { class: "block" },
})
export class TeamGroupCodeComponent {
  private readonly copy = injectCopy();
  protected readonly groupCode = select(OrganizationsState.getOrganizationGroupCode);
  /**
   * Both schemes end in a colon, so only the slashes are added below. The host is that of the
   * current page, so the link leads to the platform on which it was copied.
   */
  protected readonly signupLink = computed(() => {
    // The local platform has no certificate.
    const scheme = environment.deploy === Deploy.Local ? location.protocol : "https:";
    // Encoding keeps the code in one piece inside the query: "A&B" becomes "A%26B" and does not
    // start a second parameter.
    return `${scheme}//${location.host}/login/create?code=${encodeURIComponent(this.groupCode())}`;
  });

  protected copyCode(): void {
    this.copy(this.groupCode(), "text", $localize`Team invite code copied to your clipboard.`);
  }

  /**
   * Copies the whole link, even where the narrow field cuts off its end.
   */
  protected copyLink(): void {
    this.copy(this.signupLink(), "url", $localize`Team invite link copied to your clipboard.`);
  }
}
