import { inject, Injectable } from "@angular/core";
import { Router } from "@angular/router";
import { environment } from "@app/core/environment/environment";
import type { ErrorType } from "@app/core/environment/shared-enums";
import { Application } from "@app/core/environment/application";

/** Error code of a model that failed to load because the service didn't answer. */
export const UNREACHABLE = "unreachable";

/** Redirects to the error page after a fatal error of the 3D view. */
@Injectable({ providedIn: "root" })
export class ErrorRedirectService {
  private readonly router = inject(Router);

  redirectToErrorPage(errorType: ErrorType, errorCode?: string | number | null, error?: unknown): void {
    const errorUrl = this.router.url;
    if (errorUrl.includes("/error")) return;
    const page = environment.application === Application.Viewer ? "/error" : "/view/error";
    void this.router.navigate([page], {
      skipLocationChange: true,
      state: { errorType, errorCode, error, errorUrl },
    });
  }
}
