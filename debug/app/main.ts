// The catalogue of the shared components, at /model the bench of the 3D view, at /blocks every kind of content block:
// `npm run debug:app`. Never part of a production build.
import { provideHttpClient } from "@angular/common/http";
import {
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
  reflectComponentType,
  type Type,
} from "@angular/core";
import { bootstrapApplication } from "@angular/platform-browser";
import { provideRouter } from "@angular/router";
import { provideStore } from "@ngxs/store";
import { enableMapSet, enablePatches, setAutoFreeze } from "immer";
import { rootStates } from "@app/shell/start/root-states";
import { CatalogueComponent } from "./catalogue.component";

enableMapSet();
enablePatches();
setAutoFreeze(false);

const pages: Record<string, () => Promise<Type<unknown>>> = {
  "/model": async () => (await import("./model-bench.component")).ModelBenchComponent,
  "/blocks": async () => (await import("./blocks-page.component")).BlocksPageComponent,
};
const page = (await pages[location.pathname]?.()) ?? CatalogueComponent;
document.body.replaceChildren(document.createElement(reflectComponentType<unknown>(page)!.selector));

bootstrapApplication(page, {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideZonelessChangeDetection(),
    provideHttpClient(),
    provideRouter([{ path: "**", children: [] }]),
    provideStore(page === CatalogueComponent ? [] : rootStates, { developmentMode: false }),
  ],
}).catch((error: unknown) => console.error(error));
