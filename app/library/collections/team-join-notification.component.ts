/*
 * Shows a panel that hands its organizations to a compact, read-only team list and offers a way to
 * the account's team page. Both buttons go through setInteracted, which stores a flag in local
 * storage and then notifies the parent. The panel keeps no visibility state of its own, so it
 * stays on screen until the parent reacts to the output.
 */
import { Component, inject, input, output } from "@angular/core";
import { Router } from "@angular/router";
import type { OrganizationSummary } from "@app/core/records/team.records";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { TeamJoinComponent } from "@app/teams/join/team-join.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";

/** Tells a user about the teams that they may ask to join. */
@Component({
  selector: "app-team-join-notification",
  imports: [ButtonComponent, IconComponent, TeamJoinComponent],
  template: `
    <div class="flex items-center justify-between">
      <h2 class="font-semibold" i18n>Join a Team</h2>
      <button
        type="button"
        app-button
        buttonType="ghost"
        buttonSize="sm"
        square
        aria-label="Close"
        i18n-aria-label
        (click)="setInteracted()"
      >
        <app-icon icon="times" />
      </button>
    </div>
    <app-team-join readonly compact theme="light" [organizations]="organizations()" />
    <button type="button" app-button buttonType="primary" (click)="handleViewTeamsClick()" i18n>View Teams</button>
  `,
  host: { class: "flex flex-col gap-2 rounded-lg bg-blue-50 p-3" },
})
export class TeamJoinNotificationComponent {
  readonly organizations = input<readonly OrganizationSummary[]>([]);
  readonly interacted = output();

  private readonly storage = inject(StorageService);
  private readonly router = inject(Router);

  handleViewTeamsClick(): void {
    // The dismissal comes first, so it stands even if the navigation is then cancelled or fails.
    this.setInteracted();
    void this.router.navigate(["/account/team"]);
  }

  setInteracted(): void {
    // Stored before the output fires, so the parent's handlers run after the write has been
    // requested.
    this.storage.setLocalItem(LocalStorageKey.UserJoinNotificationInteracted, true);
    this.interacted.emit();
  }
}
