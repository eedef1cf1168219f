/*
 * Shows one notice as a dismissible message, worded by its notice type, and tells the store when
 * the user dismisses it. Dismissing dims the host at once, dispatches the mark-as-seen action and
 * waits for the outcome, and a failure lifts the dimming again. The name and date in the text are
 * computed from the input, so they follow when another notice is passed in.
 */
import { Component, computed, input, signal } from "@angular/core";
import { MarkUserNoticeAsSeen, MarkUserNoticeAsSeenFail, MarkUserNoticeAsSeenSuccess } from "@app/auth/auth.actions";
import { injectRequest } from "@app/core/events/inject-request";
import type { UserNotice } from "@app/core/records/auth.records";
import type { OrganizationUser } from "@app/core/records/team.records";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { formatDay } from "../../ui/format-day";

/**
 * The values are compared with `notice_type` in the template, so they must match the strings in
 * the records.
 */
export enum UserNoticeType {
  TeamAccountClosed = "team_account_closed",
  ContentOwnershipTransfer = "content_ownership_transfer",
}

/** One notice about the user's team. It stays, dimmed, until the web service has marked it as seen. */
@Component({
  selector: "app-user-notice",
  imports: [MessageToggleComponent],
  template: `
    <app-message-toggle
      type="notification"
      theme="dark"
      icon="info-circle"
      [dismiss]="true"
      (handleDismiss)="handleDismiss()"
    >
      @switch (userNotice().notice_type) {
        @case (UserNoticeTypes.ContentOwnershipTransfer) {
          <ng-container i18n
            ><strong>{{ name() }}</strong> left the team on {{ date() }} and their content was transferred to
            you.</ng-container
          >
        }
        @case (UserNoticeTypes.TeamAccountClosed) {
          <ng-container i18n><strong>Your team was closed</strong> on {{ date() }}.</ng-container>
        }
      }
    </app-message-toggle>
  `,
  host: { class: "block break-words [&_strong]:font-semibold", "[class.opacity-50]": "dismissing()" },
})
export class UserNoticeComponent {
  readonly userNotice = input.required<UserNotice>();

  private readonly request = injectRequest();
  protected readonly UserNoticeTypes = UserNoticeType;
  protected readonly dismissing = signal(false);
  protected readonly date = computed(() => formatDay(this.userNotice().notice_created_date, "long"));
  protected readonly name = computed(() => {
    // A notice without details or without this user yields an empty name instead of an error.
    const user = this.userNotice().notice_details?.["transfer_user"] as OrganizationUser | undefined;
    // Dropping absent parts before joining avoids stray spaces: "Ada" without a last name gives
    // "Ada", not "Ada ".
    return [user?.user_first_name, user?.user_last_name].filter(Boolean).join(" ");
  });

  protected async handleDismiss(): Promise<void> {
    this.dismissing.set(true);
    const dismiss = new MarkUserNoticeAsSeen(this.userNotice().notice_id);
    const { failure } = await this.request(dismiss, MarkUserNoticeAsSeenSuccess, MarkUserNoticeAsSeenFail);
    // After a success the signal stays true, so the notice doesn't light up again while it is
    // still in the list.
    if (failure) this.dismissing.set(false);
  }
}
