import { bootstrapApplication } from "@angular/platform-browser";
import { enableMapSet, enablePatches, setAutoFreeze } from "immer";
import { appConfig } from "./shell/start/app.config";
import { RootComponent } from "./shell/start/root.component";

/** Starts the application: recorded changes for undo, and no freezing, since graph and document change in place. */
export function bootstrap() {
  enableMapSet();
  enablePatches();
  setAutoFreeze(false);
  return bootstrapApplication(RootComponent, appConfig);
}
