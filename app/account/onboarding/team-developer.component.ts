/*
 * Greets the user and links to the developer site, with the name and the address both taken from
 * the profile in the store. The profile is requested when the component is created; until it holds
 * a sign-in address, the link stays out of the page.
 */
import { Component, inject } from "@angular/core";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { Store, select } from "@ngxs/store";

/** The last step for a user who came from the developer site: leads back there. */
@Component({
  selector: "app-team-developer",
  imports: [ButtonComponent],
  template: `
    <h1 class="text-2xl leading-tight font-semibold break-words" i18n>Welcome {{ profile()?.first_name }}!</h1>
    <p class="mt-2 text-ink-muted" i18n>
      Now that you've set up your account, navigate to the developer site to finish activating your developer access and
      begin building custom 3D experiences.
    </p>
    @if (profile()?.developer_portal_signin_url; as url) {
      <a class="mt-6 w-full" app-button buttonType="primary" buttonSize="lg" [href]="url" i18n
        >Take me to the developer site</a
      >
    }
  `,
})
export class TeamDeveloperComponent {
  /**
   * Empty until a profile is in the store, hence the optional access in the template.
   */
  protected readonly profile = select(AuthState.getUserProfile);

  constructor() {
    inject(Store).dispatch(new GetUserProfile());
  }
}
