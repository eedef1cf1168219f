// The catalogue of the shared components: `npm run debug:app`. Never part of a production build.
import { provideHttpClient } from "@angular/common/http";
import { provideBrowserGlobalErrorListeners, provideZonelessChangeDetection } from "@angular/core";
import { bootstrapApplication } from "@angular/platform-browser";
import { provideRouter } from "@angular/router";
import { provideStore } from "@ngxs/store";
import { CatalogueComponent } from "./catalogue.component";

bootstrapApplication(CatalogueComponent, {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideZonelessChangeDetection(),
    provideHttpClient(),
    provideRouter([]),
    provideStore([], { developmentMode: false }),
  ],
}).catch((error: unknown) => console.error(error));
