/*
 * Swaps a short explanation for a warning panel, and from there requests a new invite code for the
 * given team. A tick in the confirm box enables the request button, and the store's generating
 * flag disables it while a request runs. Success reports a message and folds the panel away;
 * failure reports a message and leaves the panel open with its tick, so the user can try again at
 * once.
 */
import { Component, inject, input, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { FormControl } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import { GenerateGroupCode, GenerateGroupCodeFail, GenerateGroupCodeSuccess } from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { select } from "@ngxs/store";
import { ConfirmBoxComponent } from "../../ui/confirm-box.component";

/** Replaces the team's invite code after a confirmation. */
@Component({
  selector: "app-team-new-code",
  imports: [ButtonComponent, ConfirmBoxComponent, SpinnerComponent],
  template: `
    @if (showGenerateGroupCode()) {
      <div class="rounded-md bg-surface-sunken p-4">
        <p class="font-medium" i18n>Are you sure you want to generate a new team invite code?</p>
        <ul class="mt-2 list-disc ps-5">
          <li i18n>This action <strong class="font-semibold">cannot be undone.</strong></li>
          <li i18n>Previously shared team invite codes and links will be invalid.</li>
        </ul>
        <app-confirm-box [control]="confirmGenerateCode" i18n
          >I confirm that I want to generate a new team invite code and link.</app-confirm-box
        >
        <div class="mt-4 flex justify-end gap-2">
          <button type="button" app-button buttonType="ghost" uppercase (click)="setShowGenerateCode(false)" i18n>
            Cancel
          </button>
          <button
            type="button"
            app-button
            buttonType="primary"
            uppercase
            [disabled]="!confirmed() || generating()"
            (click)="handleGenerateCodeClick()"
          >
            @if (generating()) {
              <app-spinner size="sm" color="white" />
            }
            <ng-container i18n>Yes, Generate</ng-container>
          </button>
        </div>
      </div>
    } @else {
      <p class="mb-3" i18n>
        You can generate a new team invite code and link if you no longer wish to use the old one.
      </p>
      <button type="button" app-button buttonType="secondary" (click)="setShowGenerateCode(true)" i18n>
        Generate New Team Code and Link
      </button>
    }
  `,
  host: { class: "block" },
})
export class TeamNewCodeComponent {
  readonly organizationId = input.required<number>();

  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  /**
   * Comes from the store, not from this instance, so the button also stays disabled while a
   * generation started elsewhere is running.
   */
  protected readonly generating = select(OrganizationsState.getGeneratingGroupCode);
  protected readonly showGenerateGroupCode = signal(false);
  protected readonly confirmGenerateCode = new FormControl(false, { nonNullable: true });
  /**
   * Has no initial value, so it is undefined until the control first emits; the template's
   * `!confirmed()` treats that like false.
   */
  protected readonly confirmed = toSignal(this.confirmGenerateCode.valueChanges);

  protected setShowGenerateCode(shown: boolean): void {
    // Runs on opening and on closing. The non-nullable control goes back to false and emits it, so
    // `confirmed` turns false too and a tick from an earlier round can't enable the button.
    this.confirmGenerateCode.reset();
    this.showGenerateGroupCode.set(shown);
  }

  protected async handleGenerateCodeClick(): Promise<void> {
    // Repeats the button's disabled condition, because a second click can arrive before the view
    // has been rendered again.
    if (this.generating()) return;
    const { succeeded, failure } = await this.request(
      new GenerateGroupCode(this.organizationId()),
      GenerateGroupCodeSuccess,
      GenerateGroupCodeFail,
    );
    if (succeeded) {
      void this.messages.show($localize`New team invite code and link generated.`);
      // Goes through the setter instead of the signal, so the tick is cleared together with the
      // panel.
      this.setShowGenerateCode(false);
    } else if (failure) {
      void this.messages.show($localize`There was an error generating the new team invite code and link.`);
    }
  }
}
