/*
 * Ties messages from legacy pages to what the application does about them: refreshing the profile,
 * leaving for the sign-in page, opening or closing dialogs and selecting a developer app. Each
 * reaction is registered once by message name, and the dialog code is loaded only when a reaction
 * needs it.
 */
import { inject } from "@angular/core";
import { Router } from "@angular/router";
import { GetUserApps, GetUserProfile, SetSelectedUserApp } from "@app/auth/auth.actions";
import { injectFollow } from "@app/core/events/follow";
import type { DialogService } from "@app/ui/dialog/dialog.service";
import { Store } from "@ngxs/store";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { LegacyMessage, LegacyService } from "./legacy.service";

/** Offers a page reload after the user has joined a team. */
export function openUpgradeDialog(dialogService: DialogService): void {
  dialogService.closeAll();
  const dialog = dialogService.openConfirmDialog({
    data: {
      titleText: $localize`Account Upgraded`,
      bodyText: $localize`You have successfully joined a group. Reload to reflect changes?`,
      confirmText: $localize`Reload`,
      confirmColor: "warn",
      cancelEnabled: false,
    },
  });
  // Reloads only on confirmation. Closing the dialog in another way leaves the page as it is.
  dialog.closed.subscribe((confirmed) => confirmed && location.reload());
}

function openDeletedDialog(dialogService: DialogService): void {
  dialogService.closeAll();
  const dialog = dialogService.openConfirmDialog({
    data: {
      titleText: $localize`Account Deleted`,
      bodyText: $localize`Your account has been successfully deleted.`,
      confirmText: $localize`Logout`,
      confirmColor: "warn",
      cancelEnabled: false,
    },
  });
  // Reloads however the dialog was closed, since the account is gone in either case.
  dialog.closed.subscribe(() => location.reload());
}

/** Handles legacy window messages until the injection context is destroyed. */
export function reactToLegacyMessages(): void {
  // Everything is injected up front, because the reactions run later, when there is no injection
  // context any more.
  const legacyService = inject(LegacyService);
  const getDialogs = injectDialogs();
  const router = inject(Router);
  const store = inject(Store);
  const follow = injectFollow();
  const on = (name: LegacyMessage, react: (data?: string) => void) =>
    follow(legacyService.onEvent(name), ({ eventData }) => react(eventData));

  on(LegacyMessage.ProfileUpdated, () => store.dispatch(new GetUserProfile()));
  on(LegacyMessage.ProfileDeleted, () => {
    void router.navigateByUrl("/login");
    void getDialogs().then(openDeletedDialog);
  });
  on(LegacyMessage.UserIsActiveEnterprise, () => void getDialogs().then(openUpgradeDialog));
  on(LegacyMessage.CloseDialogBoxMessage, () => void getDialogs().then((dialogs) => dialogs.closeAll()));
  on(LegacyMessage.DeveloperAppSelected, (data) => {
    // The id arrives as text, so "42" becomes 42. Missing or empty data gives undefined.
    const id = data ? Number.parseInt(data, 10) : undefined;
    // The selection waits until the apps have been fetched, so that it is made against the new
    // list.
    store.dispatch(new GetUserApps()).subscribe(() => store.dispatch(new SetSelectedUserApp(id)));
  });
}
