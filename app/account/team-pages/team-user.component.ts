/*
 * Renders one user as a row for lists of members and invitations. The parent supplies the user and
 * switches the optional parts on or off; the texts and colours are derived from these inputs. An
 * invitation status takes the place of the role, and an expired one turns red in either theme.
 */
import { Component, booleanAttribute, computed, input } from "@angular/core";
import { InviteStatus } from "@app/core/records/team.records";
import type { UserDisplayModel } from "@app/teams/users.records";
import { AvatarComponent } from "../ui/avatar.component";

/**
 * Typed as a full record, so a new member of `InviteStatus` fails to compile until it gets a
 * label. The texts are localized when the module is evaluated, so translations have to be loaded
 * before that.
 */
const statusLabels: Record<InviteStatus, string> = {
  [InviteStatus.Pending]: $localize`pending`,
  [InviteStatus.Accepted]: $localize`accepted`,
  [InviteStatus.Denied]: $localize`denied`,
  [InviteStatus.Expired]: $localize`expired`,
};

/** One user of a team: badge, name, e-mail address, and role or invitation status. */
@Component({
  selector: "app-team-user",
  imports: [AvatarComponent],
  template: `
    @let isDark = theme() === "dark";
    @let muted = isDark ? "text-gray-800" : "text-ink-muted";
    <app-avatar
      [class]="isDark ? 'bg-gray-800 text-white' : 'bg-gray-100 text-gray-800'"
      [initials]="user().initials"
    />
    <div class="min-w-0 flex-1">
      <div class="flex items-center gap-2">
        @if (user().name || showNameUnknown()) {
          <bdi class="truncate text-sm font-medium">{{ user().name || unknownName }}</bdi>
        }
        @if (user().activeDeveloper) {
          <span
            class="shrink-0 rounded-full bg-blue-600 px-1.5 text-2xs font-semibold text-white uppercase max-[374px]:px-1 max-[374px]:text-[8px]"
            i18n
          >
            Developer
          </span>
        }
      </div>
      @if (showEmail()) {
        <div class="truncate" [class]="user().name || showNameUnknown() ? 'text-xs ' + muted : 'text-sm'">
          {{ user().email }}
        </div>
      }
    </div>
    @if (showRole()) {
      <span
        class="shrink-0 text-2xs font-semibold tracking-wide uppercase"
        [class]="isExpired() ? 'text-red-700' : muted"
      >
        {{ roleText() }}
      </span>
    }
  `,
  host: { class: "flex min-w-0 items-center gap-3" },
})
export class TeamUserComponent {
  readonly user = input.required<UserDisplayModel>();
  /**
   * The transform lets a parent write the bare attribute: an empty string counts as true, the
   * string "false" as false.
   */
  readonly showEmail = input(false, { transform: booleanAttribute });
  /** Keeps the name line for a user without a name. */
  readonly showNameUnknown = input(false, { transform: booleanAttribute });
  /**
   * On unless switched off, unlike the two inputs above, so hiding the role needs an explicit
   * false.
   */
  readonly showRole = input(true, { transform: booleanAttribute });
  /** "dark" has the stronger colours that a highlighted row needs. */
  readonly theme = input<"light" | "dark">("light");

  /**
   * The angle brackets appear literally, because interpolation inserts text and does not parse it
   * as HTML.
   */
  protected readonly unknownName = $localize`<Name Unknown>`;
  protected readonly isExpired = computed(() => this.user().invitationStatus === InviteStatus.Expired);
  /**
   * Recomputed whenever the user input changes.
   */
  protected readonly roleText = computed(() => {
    const { invitationStatus: status, role } = this.user();
    // A pending invitee with a role reads "pending"; without a status the role's display name is
    // used, and with neither the text is empty. The inner fallback shows the raw status if the
    // data holds one that the table doesn't know.
    return status ? (statusLabels[status] ?? status) : role?.role_display_name;
  });
}
