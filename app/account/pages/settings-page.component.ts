/*
 * Shows the language choice, the deletion of downloaded data on native devices, the marketing
 * e-mail switch and the legal links. The switch has two sources: the value stored in the profile
 * and a local signal that the template displays. A click changes the local signal at once and then
 * sends the update; success keeps it, while failure returns it to the stored value. Both outcomes
 * show a message and reload the profile, and an effect carries later changes of the stored value
 * into the local one.
 */
import { Component, computed, effect, inject, signal, untracked } from "@angular/core";
import { FormsModule } from "@angular/forms";
import * as Auth from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { LocalesComponent } from "@app/auth/locales.component";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { injectRequest } from "@app/core/events/inject-request";
import { mergeObjects } from "@app/core/util/records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { Store, select } from "@ngxs/store";
import { AccountPanelComponent } from "../ui/account-panel.component";
import { OutsideLinkDirective } from "../ui/outside-link.directive";
import { TimedMessage } from "../ui/timed-message";
import { ToggleComponent } from "../ui/toggle.component";

/** Language, downloaded content, marketing e-mail and legal links. */
@Component({
  selector: "app-settings-page",
  imports: [
    AccountPanelComponent,
    ButtonComponent,
    FormsModule,
    LocalesComponent,
    MessageToggleComponent,
    OutsideLinkDirective,
    ToggleComponent,
  ],
  template: `
    <app-account-panel label="Language" i18n-label>
      <p class="mb-3" i18n>Select the language you'd like to use for our 3D models:</p>
      <app-locales buttonType="secondary" buttonTheme="light" localeFormat="full" [showFlag]="false" />
      <p class="mt-3 text-xs text-ink-muted" i18n>
        This setting translates the contents of the 3D models (i.e., titles, descriptions, and anatomical structures)
        found in Explore. The models stored in your Library will not be translated.
      </p>
    </app-account-panel>

    @if (isNative) {
      <app-account-panel label="Delete Stored Data" i18n-label>
        <p class="mb-3" i18n>This will clear your downloaded content from this device.</p>
        <button type="button" app-button buttonType="primary" (click)="handleDeleteDataClick()" i18n>
          Delete Data
        </button>
      </app-account-panel>
    }

    <app-account-panel label="Email Preferences" i18n-label>
      <div class="flex items-start gap-4">
        <app-toggle
          id="email-preference"
          checkedIcon=""
          uncheckedIcon=""
          [disabled]="profileUpdating()"
          [ngModel]="emailPreference()"
          (ngModelChange)="handleToggleEmail($event)"
        />
        <div class="pt-0.5">
          <label for="email-preference" class="cursor-pointer" i18n
            >Receive emails for newsletters, product tips, and more.</label
          >
          <p class="mt-1 text-xs text-ink-muted" i18n>
            You will always receive important transactional and billing-related updates.
          </p>
        </div>
      </div>
      @if (updateEmailMessage(); as text) {
        <app-message-toggle class="mt-4" type="message" icon="check-circle">{{ text }}</app-message-toggle>
      }
      @if (emailError.text(); as text) {
        <app-message-toggle class="mt-4" type="error" icon="exclamation-circle">{{ text }}</app-message-toggle>
      }
    </app-account-panel>

    <app-account-panel label="Legal" i18n-label>
      <ul class="flex flex-col gap-2">
        <li><a [appOutsideLink]="addresses.termsOfService" i18n>Terms of Service</a></li>
        <li><a [appOutsideLink]="addresses.privacyPolicy" i18n>Privacy Policy</a></li>
      </ul>
    </app-account-panel>
  `,
  host: { class: "flex flex-col gap-8 *:border-line *:not-first:border-t *:not-first:pt-8" },
})
export class SettingsPageComponent {
  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly userAccountSettings = select(AuthState.getUserAccountSettings);
  /**
   * Merges the settings list into one object and turns the stored value into a boolean, so 1 gives
   * true, while 0 or a missing entry gives false. Being computed, it notifies the effect below
   * only when that boolean changes, not on every profile reload.
   */
  private readonly storedPreference = computed(
    () =>
      !!mergeObjects<{ email_marketing_optin?: { value?: unknown } }>(this.userAccountSettings()).email_marketing_optin
        ?.value,
  );

  protected readonly isNative = environment.native;
  protected readonly addresses = outsideAddresses;
  protected readonly profileUpdating = select(AuthState.getProfileUpdating);
  /**
   * What the switch shows. It starts as false and takes the stored value when the effect first
   * runs.
   */
  protected readonly emailPreference = signal(false);
  private readonly emailMessage = new TimedMessage();
  protected readonly updateEmailMessage = this.emailMessage.text;
  protected readonly emailError = new TimedMessage();

  constructor() {
    this.initEmailPreferenceObservers();
  }

  protected async handleToggleEmail(value: boolean): Promise<void> {
    // The toggle also reports the values that the page writes into it.
    if (value === this.emailPreference()) return;
    // Changed before the request so that the switch responds immediately. It also makes the check
    // above stop a repeated report of the same value.
    this.emailPreference.set(value);
    // Sends just this one setting, in the list form that storedPreference reads back, with 1 for
    // on and 0 for off.
    const { succeeded, failure } = await this.request(
      new Auth.UpdateUserProfile({ account_settings: [{ email_marketing_optin: { value: value ? 1 : 0 } }] }),
      Auth.UpdateUserProfileSuccess,
      Auth.UpdateUserProfileFailure,
    );
    if (succeeded) {
      // Each outcome hides the other's message first, so a success and an error are never shown
      // side by side by this method.
      this.emailError.hide();
      this.emailMessage.show(
        value ? $localize`You have successfully subscribed` : $localize`You have successfully unsubscribed`,
      );
    } else if (failure) {
      this.emailMessage.hide();
      this.emailError.show($localize`There was a problem updating your email preferences. Please try again later.`);
      // The stored value is still the one from before the click, because the profile hasn't been
      // reloaded. If it was off and turning it on failed, the switch goes back to off.
      this.emailPreference.set(this.storedPreference());
    } else {
      // With neither success nor failure, the switch keeps the chosen value, and no message or
      // reload follows.
      return;
    }
    // Reached after success and failure alike, so that the store catches up with what the service
    // holds.
    this.store.dispatch(new Auth.GetUserProfile());
  }

  protected handleDeleteDataClick(): void {
    // Dispatched without waiting for a result, so the page gives no feedback of its own. The
    // button for it is rendered only when isNative is true.
    this.store.dispatch(new Auth.DeleteStoredData());
  }

  private initEmailPreferenceObservers(): void {
    // Only the stored value is tracked. If the updating flag were tracked too, its return to false
    // would run this before the reload: with off stored and on just saved, the switch would jump
    // back to off until the new profile arrived.
    effect(() => {
      const stored = this.storedPreference();
      // While a change is on its way, the profile still holds the value before it.
      if (!untracked(this.profileUpdating)) this.emailPreference.set(stored);
    });
  }
}
