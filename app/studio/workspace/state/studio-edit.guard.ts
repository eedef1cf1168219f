import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import { MessageService } from "@app/story/modules/message.service";
import { TeamPermission } from "@app/core/records/team.records";
import { Store } from "@ngxs/store";
import { type Observable, delay, filter, map, take } from "rxjs";

/** Admits users whose role may edit models; waits until the role is known. */
@Injectable({ providedIn: "root" })
export class StudioEditGuard {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly messages = inject(MessageService);

  canActivate(): Observable<boolean> {
    return this.store.select(AuthState.getUserRole).pipe(
      filter(Boolean),
      take(1),
      delay(0),
      map((role) => {
        if (hasPermission(role, TeamPermission.EditBookmarks)) return true;
        void this.messages.show($localize`You do not have access to edit this bookmark.`);
        void this.router.navigate(["/results/bookmarks"]);
        return false;
      }),
    );
  }
}

/** Asks the page whether it may be left. */
@Injectable({ providedIn: "root" })
export class StudioEditLeaveGuard {
  canDeactivate(component: { canDeactivate?: () => boolean | Promise<boolean> }): boolean | Promise<boolean> {
    return component.canDeactivate?.() ?? false;
  }
}
