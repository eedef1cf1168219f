/*
 * Assembles the providers with which the application starts: error handling, HTTP, routing,
 * languages and the store. Several entries replace a default of Angular or the CDK with a class of
 * this application, so code that injects the usual token gets the replacement. The routes and the
 * root states come from their own lists and are only plugged in here.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { LocationStrategy } from "@angular/common";
import { provideHttpClient, withInterceptors } from "@angular/common/http";
import {
  type ApplicationConfig,
  ErrorHandler,
  inject,
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
} from "@angular/core";
import {
  type NavigationError,
  type RedirectCommand,
  RouteReuseStrategy,
  Router,
  UrlSerializer,
  provideRouter,
  withInMemoryScrolling,
  withNavigationErrorHandler,
  withRouterConfig,
} from "@angular/router";
import { toUnavailable } from "@app/auth/auth.guard";
import { nameUser, watchSession } from "@app/auth/session-watch";
import { BOOKMARK_EXPORTER } from "@app/bookmarks/bookmark-exporter";
import { injectPublishService } from "@app/publish/embed/inject-publish-service";
import { useEarlyAnswers } from "@app/core/http/use-early-answers";
import { CoverHistory } from "@app/core/view/cover-history";
import { JoiningAnnouncer } from "@app/ui/joining-announcer";
import { provideStore } from "@ngxs/store";
import { AppUrlSerializer } from "./app-url-serializer";
import { routes } from "./app.routes";
import { MissingCodeWatcher, isMissingCode } from "@app/core/util/missing-code";
import { localeProviders } from "./locale.providers";
import { PageReuseStrategy } from "./page-reuse.strategy";
import { rootStates } from "./root-states";
import { signOutResets } from "./sign-out-resets";

/** Redirects to the error page when a route's chunk fails to load. */
function showMissingCode({ error }: NavigationError): RedirectCommand | undefined {
  // The router calls this in an injection context, which is why inject() works here. Undefined
  // leaves any other error to the router's normal handling.
  return isMissingCode(error) ? toUnavailable(inject(Router)) : undefined;
}

/**
 * Entries with useExisting hand out the same instance that other code gets by injecting the class
 * itself; useClass there would create a second one with its own state. The interceptors run in the
 * order listed, so nameUser sees a request first and its response last, while useEarlyAnswers
 * stands next to the network. Change detection is zoneless: a view updates through signals, the
 * async pipe, listeners or an explicit mark, not because a timer or promise has finished.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    { provide: ErrorHandler, useExisting: MissingCodeWatcher },
    provideZonelessChangeDetection(),
    provideHttpClient(withInterceptors([nameUser, watchSession, useEarlyAnswers])),
    provideRouter(
      routes,
      withInMemoryScrolling({ scrollPositionRestoration: "enabled" }),
      withNavigationErrorHandler(showMissingCode),
      // Otherwise each "Back" that a leave guard refuses loses an entry of the history, until one leaves the site.
      withRouterConfig({ canceledNavigationResolution: "computed" }),
    ),
    { provide: LocationStrategy, useExisting: CoverHistory },
    { provide: LiveAnnouncer, useClass: JoiningAnnouncer },
    localeProviders,
    signOutResets,
    { provide: BOOKMARK_EXPORTER, useFactory: injectPublishService },
    { provide: UrlSerializer, useClass: AppUrlSerializer },
    { provide: RouteReuseStrategy, useExisting: PageReuseStrategy },
    // Development mode would freeze what the store holds, while the node graph and the open document change in place.
    provideStore(rootStates, {
      developmentMode: false,
      compatibility: { strictContentSecurityPolicy: true },
    }),
  ],
};
