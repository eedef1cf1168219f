import { Component, computed, inject, input } from "@angular/core";
import { GetUserNotices } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { Store, select } from "@ngxs/store";
import { UserNoticeComponent, type UserNoticeType } from "./user-notice.component";

/** The user's notices of one type. Those that can't be read show nothing, and are asked for again by the next page. */
@Component({
  selector: "app-user-notices",
  imports: [UserNoticeComponent],
  template: `
    @for (notice of notices(); track notice.notice_id) {
      <app-user-notice class="mb-4" [userNotice]="notice" />
    }
  `,
  host: { class: "block" },
})
export class UserNoticesComponent {
  readonly noticeType = input.required<UserNoticeType>();

  private readonly stored = select(AuthState.getUserNotices);
  protected readonly notices = computed(() =>
    this.stored()?.filter(({ notice_type }) => notice_type === this.noticeType()),
  );

  constructor() {
    if (!this.stored()) inject(Store).dispatch(new GetUserNotices());
  }
}
