import { Component, computed, input, output } from "@angular/core";
import { GetCollections } from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { dispatch, select } from "@ngxs/store";

/** Says that the team's collections couldn't be read, and reads them again. A team without any is another matter. */
@Component({
  selector: "app-collections-missing",
  imports: [LoadFailedComponent],
  template: `
    @if (isListMissing() || incomplete()) {
      <app-load-failed size="sm" (retry)="retry()">
        <ng-container i18n>The collections could not be loaded.</ng-container>
      </app-load-failed>
    }
  `,
  host: { class: "block empty:hidden" },
})
export class CollectionsMissingComponent {
  /** What the parent itself reads of them is missing. */
  readonly incomplete = input(false);
  readonly retried = output();

  private readonly getCollections = dispatch(GetCollections);
  private readonly organization = select(OrganizationsState.getOrganization);
  private readonly collections = select(OrganizationsState.getCollections);
  private readonly loading = select(OrganizationsState.getCollectionsLoading);

  protected readonly isListMissing = computed(() => !!this.organization() && !this.collections() && !this.loading());

  protected retry(): void {
    if (this.isListMissing()) this.getCollections(this.organization()!.id);
    this.retried.emit();
  }
}
