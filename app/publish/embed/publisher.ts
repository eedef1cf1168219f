import { AuthState } from "@app/auth/auth.state";
import type { DeveloperApp } from "@app/core/records/auth.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import type { Store } from "@ngxs/store";

/** What a widget URL says of the user who publishes it, in the order of the publish service's last parameters. */
export function getPublisher(
  store: Store,
): [language: string, app: DeveloperApp | undefined, productAccountId: string] {
  return [
    store.selectSnapshot(AuthState.getUserLanguage),
    store.selectSnapshot(AuthState.getSelectedUserApp),
    store.selectSnapshot(OrganizationsState.getSelectedOrganizationProductAccountId),
  ];
}
