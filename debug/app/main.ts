// The catalogue of the shared components, and at /model the bench of the 3D view: `npm run debug:app`. Never part of
// a production build.
import { provideHttpClient } from "@angular/common/http";
import {
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
  reflectComponentType,
} from "@angular/core";
import { bootstrapApplication } from "@angular/platform-browser";
import { provideRouter } from "@angular/router";
import { provideStore } from "@ngxs/store";
import { enableMapSet, enablePatches, setAutoFreeze } from "immer";
import { rootStates } from "@app/shell/root-states";
import { CatalogueComponent } from "./catalogue.component";

enableMapSet();
enablePatches();
setAutoFreeze(false);

const isBench = location.pathname.startsWith("/model");
const page = isBench ? (await import("./model-bench.component")).ModelBenchComponent : CatalogueComponent;
document.body.replaceChildren(document.createElement(reflectComponentType<unknown>(page)!.selector));

bootstrapApplication(page, {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideZonelessChangeDetection(),
    provideHttpClient(),
    provideRouter([{ path: "**", children: [] }]),
    provideStore(isBench ? rootStates : [], { developmentMode: false }),
  ],
}).catch((error: unknown) => console.error(error));
