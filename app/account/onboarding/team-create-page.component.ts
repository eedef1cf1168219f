/*
 * Shows the form that creates a team and moves on to the questionnaire once there is a team. Two
 * signals can trigger the move: the form's own event and the store reporting an organization,
 * which may already be there or come with the profile requested here.
 */
import { Component, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { AuthRoutingService } from "@app/auth/auth-routing.service";
import { GetUserProfile } from "@app/auth/auth.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Store } from "@ngxs/store";
import { Subject, filter, merge, take } from "rxjs";
import { TeamCreateComponent } from "../team-pages/settings/team-create.component";

/** The step that creates a team. A user who has one goes straight on to the role question. */
@Component({
  selector: "app-team-create-page",
  imports: [TeamCreateComponent],
  template: `<app-team-create [purpose]="purpose" (organizationCreated)="created.next()" />`,
})
export class TeamCreatePageComponent {
  /**
   * Read once from the snapshot, so a later change of the parameter has no effect. `get` returns
   * null for an absent parameter, which becomes undefined here.
   */
  protected readonly purpose = inject(ActivatedRoute).snapshot.queryParamMap.get("purpose") ?? undefined;
  protected readonly created = new Subject<void>();

  constructor() {
    const store = inject(Store);
    const authRouting = inject(AuthRoutingService);
    store.dispatch(new GetUserProfile());
    // Creating a team can set off both sources; `take(1)` lets the first one navigate and ends the
    // subscription, so the user isn't sent on twice.
    merge(this.created, store.select(OrganizationsState.hasOrganization).pipe(filter(Boolean)))
      .pipe(take(1), takeUntilDestroyed())
      .subscribe(() => authRouting.navigateToQuestionnaire(true, false));
  }
}
