import { Injectable, inject } from "@angular/core";
import type { GuardResult } from "@angular/router";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthGuard } from "@app/auth/auth.guard";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { MessageService } from "@app/core/events/message.service";
import { TeamPermission, type UserRole } from "@app/core/records/team.records";
import { type Observable, delay, filter, map, merge, switchMap, take } from "rxjs";

/** Milliseconds: the model may still be loading for most of them. */
const WARNING_DURATION = 60_000;

/** Admits users whose role may edit models; waits until the role is known. */
@Injectable({ providedIn: "root" })
export class StudioEditGuard extends AuthGuard {
  private readonly messages = inject(MessageService);

  override canActivate(): Observable<GuardResult> {
    return this.whenReachable(
      this.getRole().pipe(
        delay(0),
        map((role) => {
          if (hasPermission(role, TeamPermission.EditBookmarks)) {
            this.warnOfRefusedSaves(role);
            return true;
          }
          void this.messages.show($localize`You do not have access to edit this bookmark.`);
          void this.router.navigate(["/results/bookmarks"]);
          return false;
        }),
      ),
    );
  }

  /** The partner edition saves platform content only, which the service refuses from everybody but administrators. */
  private warnOfRefusedSaves(role: UserRole): void {
    const isRefused =
      environment.application === Application.Vond && !hasPermission(role, TeamPermission.EditAllTeamBookmarks);
    if (!isRefused) return;
    void this.messages.show($localize`Only the platform's own administrators save platform content.`, {
      label: $localize`Close`,
      run: () => undefined,
      duration: WARNING_DURATION,
    });
  }

  /** Errors when the profile, which names the role, can't be loaded. */
  private getRole(): Observable<UserRole> {
    const role = this.store.select(AuthState.getUserRole).pipe(filter((known) => !!known));
    const isIdle = this.store.select(AuthState.getLoading).pipe(filter((isLoading) => !isLoading));
    // An earlier request has failed, or none was sent.
    const requested = isIdle.pipe(
      take(1),
      switchMap(() => this.store.dispatch(new GetUserProfile())),
      map(() => {
        const loaded = this.store.selectSnapshot(AuthState.getUserRole);
        if (!loaded) throw new Error("The profile could not be loaded.");
        return loaded;
      }),
    );
    return merge(role, requested).pipe(take(1));
  }
}

/** Asks the page whether it may be left. */
@Injectable({ providedIn: "root" })
export class StudioEditLeaveGuard {
  canDeactivate(component: { canDeactivate?: () => boolean | Promise<boolean> }): boolean | Promise<boolean> {
    return component.canDeactivate?.() ?? false;
  }
}
