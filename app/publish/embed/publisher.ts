/*
 * Gathers from the store what getWidgetURL writes about the publisher.
 */
import { AuthState } from "@app/auth/auth.state";
import type { DeveloperApp } from "@app/core/records/auth.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import type { Store } from "@ngxs/store";

/** What a widget URL says of the user who publishes it. */
export interface Publisher {
  language?: string;
  /**
   * With an app the URL carries its key and no analytic id.
   */
  app?: Pick<DeveloperApp, "app_apikey"> | null;
  productAccountId?: string;
}

/**
 * Reads snapshots, so the result doesn't follow later changes of user, app or organization.
 */
export function getPublisher(store: Store): Publisher {
  return {
    language: store.selectSnapshot(AuthState.getUserLanguage),
    app: store.selectSnapshot(AuthState.getSelectedUserApp),
    productAccountId: store.selectSnapshot(OrganizationsState.getSelectedOrganizationProductAccountId),
  };
}
