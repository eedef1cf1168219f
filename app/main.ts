import { bootstrapApplication } from "@angular/platform-browser";
import { enablePatches, enableMapSet, setAutoFreeze } from "immer";
import { appConfig } from "./shell/app.config";
import { RootComponent } from "./shell/root.component";

enableMapSet();
enablePatches();
setAutoFreeze(false);

bootstrapApplication(RootComponent, appConfig).catch((error: unknown) => console.error(error));
