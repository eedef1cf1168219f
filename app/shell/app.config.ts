import { provideHttpClient, withInterceptors } from "@angular/common/http";
import {
  type ApplicationConfig,
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
} from "@angular/core";
import { UrlSerializer, provideRouter, withInMemoryScrolling } from "@angular/router";
import { watchSession } from "@app/auth/session-watch";
import { provideStore } from "@ngxs/store";
import { AppUrlSerializer } from "./app-url-serializer";
import { routes } from "./app.routes";
import { rootStates } from "./root-states";

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideZonelessChangeDetection(),
    provideHttpClient(withInterceptors([watchSession])),
    provideRouter(routes, withInMemoryScrolling({ scrollPositionRestoration: "enabled" })),
    { provide: UrlSerializer, useClass: AppUrlSerializer },
    // Development mode would freeze what the store holds, while the node graph and the open document change in place.
    provideStore(rootStates, { developmentMode: false }),
  ],
};
