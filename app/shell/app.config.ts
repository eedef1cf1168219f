import { LiveAnnouncer } from "@angular/cdk/a11y";
import { provideHttpClient, withInterceptors } from "@angular/common/http";
import {
  type ApplicationConfig,
  inject,
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
} from "@angular/core";
import {
  type NavigationError,
  RedirectCommand,
  Router,
  UrlSerializer,
  provideRouter,
  withInMemoryScrolling,
  withNavigationErrorHandler,
} from "@angular/router";
import { watchSession } from "@app/auth/session-watch";
import { JoiningAnnouncer } from "@app/ui/joining-announcer";
import { provideStore } from "@ngxs/store";
import { AppUrlSerializer } from "./app-url-serializer";
import { routes } from "./app.routes";
import { rootStates } from "./root-states";

/** A screen whose code can't be fetched: the connection is gone, or a newer version has taken its place. */
function showMissingCode({ error }: NavigationError): RedirectCommand | undefined {
  // Every browser has its own words for it, and all speak of importing.
  if (!(error instanceof TypeError && /import/i.test(error.message))) return undefined;
  return new RedirectCommand(inject(Router).parseUrl("/service-unavailable"), { skipLocationChange: true });
}

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideZonelessChangeDetection(),
    provideHttpClient(withInterceptors([watchSession])),
    provideRouter(
      routes,
      withInMemoryScrolling({ scrollPositionRestoration: "enabled" }),
      withNavigationErrorHandler(showMissingCode),
    ),
    { provide: LiveAnnouncer, useClass: JoiningAnnouncer },
    { provide: UrlSerializer, useClass: AppUrlSerializer },
    // Development mode would freeze what the store holds, while the node graph and the open document change in place.
    provideStore(rootStates, { developmentMode: false }),
  ],
};
