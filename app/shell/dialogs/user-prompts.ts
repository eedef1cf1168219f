/*
 * Chains the prompts that may greet a signed-in user. On the explore page the welcome tour, the
 * team invitation and the offer of eligible teams follow one another, each waiting until the
 * dialog before it has closed. Started on another page, only the invitation is checked, and the
 * full sequence waits for the first visit to explore. Each check reads the profile from the store,
 * and a separate branch reacts to joined teams. Everything hangs on the subscription to run().
 */
import { Injectable, inject } from "@angular/core";
import { NavigationEnd, Router } from "@angular/router";
import { GetEligibleJoinOrganizations, JoinOrganizationSuccess } from "@app/teams/users.actions";
import { UsersState } from "@app/teams/users.state";
import type { Organization } from "@app/core/records/team.records";
import { SetMessageViewed } from "@app/auth/auth.actions";
import { UserAlert } from "@app/core/records/auth.records";
import { AuthState } from "@app/auth/auth.state";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import {
  EMPTY,
  type Observable,
  catchError,
  combineLatest,
  defer,
  delay,
  filter,
  first,
  from,
  ignoreElements,
  merge,
  of,
  startWith,
  switchMap,
  tap,
} from "rxjs";
import { injectLazy } from "@app/core/util/lazy-service";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { openUpgradeDialog } from "../integrations/legacy-reactions";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import type { UserMessageAnswer } from "@app/core/records/user-message-answer";
import { UserMessageService } from "@app/core/http/user-message.service";
import { WelcomeTourUserType, welcomeTourDialogConfig } from "./welcome-tour";

/**
 * Checked after the delay and before the message is marked as viewed, so in an 800px window
 * nothing opens and nothing is marked.
 */
const WIDE = "(min-width: 960px)";
/** Milliseconds; lets the page render before a dialog opens over it. */
const DELAY = 1000;

/** Offers the welcome tour and team invitations, each once after signing in. */
@Injectable()
export class UserPrompts {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageService);
  private readonly getDialogs = injectDialogs();
  private readonly userMessageService = inject(UserMessageService);
  private readonly getOrganizationDialogs = injectLazy(() =>
    import("@app/account/team-pages/organization-dialogs.service").then((file) => file.OrganizationDialogsService),
  );

  /** Runs the prompts while subscribed; never emits. */
  run(): Observable<never> {
    const isExplore = () => this.router.url.includes("/explore");
    // No NavigationEnd follows when explore is already open, so startWith makes the first test at
    // once. Afterwards first() ends the listening, and later visits don't repeat the sequence.
    const onExplore = this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      startWith(null),
      first(isExplore),
      switchMap(() => this.runSequence()),
    );
    // Stays active as long as run() is subscribed and answers each successful join, wherever it
    // was started.
    const onJoined = this.actions.pipe(
      ofActionDispatched(JoinOrganizationSuccess),
      tap(() => void this.getDialogs().then(openUpgradeDialog)),
    );
    // On explore the sequence makes this check itself, and a second one would ask twice. Without
    // toEnd a failed request would end the whole merge, including the branch for joined teams.
    const elsewhere = isExplore() ? EMPTY : toEnd(this.checkMessage(UserAlert.DomainAlert));
    return merge(elsewhere, onExplore, onJoined).pipe(ignoreElements());
  }

  /** Runs the checks in order; one that completes without emitting cancels the rest. */
  private runSequence(): Observable<unknown> {
    // Each step starts when the one before emits, which for a dialog means after it has closed.
    return toEnd(
      this.checkMessage(UserAlert.WelcomeTour, "v2").pipe(
        switchMap(() => this.checkMessage(UserAlert.DomainAlert)),
        switchMap(() => this.checkTeams()),
      ),
    );
  }

  /** Emits once, when the check and its dialog have finished. */
  private checkMessage(type: UserAlert, mode = ""): Observable<unknown> {
    // Waits for a profile and takes only the first, so later profile updates don't start the check
    // again.
    return this.store.select(AuthState.getUserProfile).pipe(
      first((profile) => !!profile),
      // An invitation may have come since this tab last asked for one.
      switchMap(() => this.userMessageService.getUserMessage(type, mode, type !== UserAlert.DomainAlert)),
      delay(DELAY),
      filter(() => window.matchMedia(WIDE).matches),
      switchMap((answer) => this.showMessage(answer)),
    );
  }

  private showMessage({ showUserAlert, messageData, messageSeenId, messageType }: UserMessageAnswer) {
    // Emits null rather than completing empty, because an empty step would stop the checks after
    // it.
    if (!showUserAlert || !messageData) return of(null);
    // Marked before the dialog's code is loaded, whichever branch follows, so even a tour message
    // other than "first_tour" counts as viewed.
    this.store.dispatch(new SetMessageViewed(messageSeenId));
    if (messageType === UserAlert.DomainAlert) return from(this.openDomainJoin(messageData as Organization));
    return messageData === "first_tour" ? from(this.openTour()) : of(null);
  }

  private async openTour(): Promise<void> {
    // Fetched only when the tour is due. A failed import rejects the promise, and toEnd turns that
    // into a quiet end.
    const { WelcomeTourDialogComponent } = await import("./welcome-tour-dialog.component");
    const config = welcomeTourDialogConfig(WelcomeTourUserType.NewUser, { width: "640px" });
    await untilClosed((await this.getDialogs()).openCustom(WelcomeTourDialogComponent, config));
  }

  private async openDomainJoin(organization: Organization): Promise<void> {
    const { DomainJoinDialogComponent } = await import("./domain-join-dialog.component");
    // Must match the id of the heading in the join dialog's template, which gives the dialog its
    // accessible name.
    const ariaLabelledBy = "domain-join-title";
    const config = { id: DialogId.JoinDomainDialog, width: "600px", data: { organization }, ariaLabelledBy };
    await untilClosed((await this.getDialogs()).openCustom(DomainJoinDialogComponent, config));
  }

  private checkTeams(): Observable<unknown> {
    if (this.storage.getLocalItem(LocalStorageKey.UserJoinPromptSeen) === "true") return of(null);
    // Asks only when the store has no list yet; the answer arrives through the selection below.
    if (!this.store.selectSnapshot(UsersState.getEligibleOrganizations)) {
      this.store.dispatch(new GetEligibleJoinOrganizations());
    }
    // An empty list does not count, so this keeps waiting until there is a profile and at least
    // one team. For somebody who already has a team it then completes without a dialog.
    return combineLatest([
      this.store.select(AuthState.getUserProfile),
      this.store.select(UsersState.getEligibleOrganizations),
    ]).pipe(
      first(([profile, teams]) => !!profile && !!teams?.length),
      // Founders may find a team at their address, too, but have one already.
      filter(([profile]) => !profile!.organizations?.length),
      switchMap(([profile, teams]) =>
        defer(async () => {
          // The service's code is asked for only once there is a team to offer.
          const dialogs = await this.getOrganizationDialogs();
          await untilClosed(dialogs.openUserJoinDialog(profile!.email, teams!));
        }),
      ),
    );
  }
}

/** Skips a prompt silently when its request fails; the next start asks again. */
const toEnd = <T>(check: Observable<T>): Observable<T> => check.pipe(catchError(() => EMPTY));

/**
 * Waits for completion, whatever result the dialog closes with. It needs nothing but a closed
 * stream, so references from both dialog services fit.
 */
const untilClosed = ({ closed }: { closed: Observable<unknown> }): Promise<void> =>
  new Promise((resolve) => closed.subscribe({ complete: resolve }));
