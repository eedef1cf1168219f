import { CdkFixedSizeVirtualScroll, CdkVirtualForOf, CdkVirtualScrollViewport } from "@angular/cdk/scrolling";
import { Component, computed, input } from "@angular/core";
import type { UserDisplayModel } from "@app/teams/users.records";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { TeamUserComponent } from "../team-user.component";

const ROW_HEIGHT = 48;
/** The half row shows that the list goes on. */
const MAX_ROWS = 4.5;

/** The users whom a dialog affects, up to a whole team. */
@Component({
  selector: "app-affected-users",
  imports: [AlertComponent, CdkFixedSizeVirtualScroll, CdkVirtualForOf, CdkVirtualScrollViewport, TeamUserComponent],
  template: `
    @if (excluded()) {
      <app-alert class="mb-3 break-words" type="info" size="sm" i18n>
        <strong class="font-semibold">{{ excluded() }}</strong> is excluded as they are the current user
      </app-alert>
    }
    <cdk-virtual-scroll-viewport
      [itemSize]="rowHeight"
      [style.height.px]="height()"
      [attr.tabindex]="scrolls() ? 0 : null"
    >
      <app-team-user
        *cdkVirtualFor="let user of users()"
        class="h-12 contain-inline-size"
        showEmail
        showNameUnknown
        [user]="user"
      />
    </cdk-virtual-scroll-viewport>
  `,
  host: { class: "block" },
})
export class AffectedUsersComponent {
  readonly users = input.required<UserDisplayModel[]>();
  /** The signed-in user's e-mail address, when they were selected but are left out. */
  readonly excluded = input("");

  protected readonly rowHeight = ROW_HEIGHT;
  protected readonly scrolls = computed(() => this.users().length > MAX_ROWS);
  protected readonly height = computed(() => Math.min(this.users().length, MAX_ROWS) * ROW_HEIGHT);
}
