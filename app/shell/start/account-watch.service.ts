/*
 * Compares the user in this tab's store with the one the server reports whenever the tab gets the
 * focus or becomes visible. A difference leads to startAfresh(), which moves the tab to a new
 * address; the same user, a guest session or a failed request changes nothing.
 */
import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { SessionType, type UserProfile } from "@app/core/records/auth.records";
import { injectLazy } from "@app/core/util/lazy-service";
import { isStudioUrl } from "@app/core/util/studio-url";
import { Store } from "@ngxs/store";
import { EMPTY, catchError, exhaustMap, filter, fromEvent, merge, switchMap } from "rxjs";

/**
 * Reloads a tab that comes back to the front after another one has signed in somebody else: whatever it saved would go
 * into that account.
 */
@Injectable({ providedIn: "root" })
export class AccountWatchService {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  /**
   * Imported on demand, so a tab outside the studio never fetches this code.
   */
  private readonly getStudio = injectLazy(async () => {
    const file = await import("@app/studio/workspace/state/studio.service");
    return file.StudioService;
  });

  start(): void {
    merge(fromEvent(window, "focus"), fromEvent(document, "visibilitychange"))
      .pipe(
        filter(() => !document.hidden && !!this.userId),
        exhaustMap(() => this.findOtherUser().pipe(switchMap((user) => this.startAfresh(user)))),
      )
      .subscribe();
  }

  private get userId(): string | undefined {
    return this.store.selectSnapshot(AuthState.getUserProfile)?.eid;
  }

  private findOtherUser() {
    return this.auth.isLoggedIn().pipe(
      filter(({ signed_in, session_type: type }) => signed_in && type === SessionType.User),
      switchMap(() => this.auth.getUserProfile()),
      filter(({ eid }) => !!this.userId && eid !== this.userId),
      catchError(() => EMPTY),
    );
  }

  private async startAfresh(user: UserProfile): Promise<void> {
    const isInStudio = isStudioUrl(this.router.url);
    const address = isInStudio ? await (await this.getStudio()).leaveToOtherUser(user) : location.href;
    // An empty answer from the studio keeps the tab where it is.
    if (address) location.assign(address);
  }
}
