import type { Store } from "@ngxs/store";
import { EngineEvent } from "../engine-event";
import { SetXrayMode } from "../engine.actions";
import type { EngineService } from "../engine.service";

/** Makes everything but the selection look like glass. */
export function enterXrayMode(store: Store, engineService: EngineService): void {
  store.dispatch(new SetXrayMode(true));
  engineService.fireEvent(EngineEvent.SceneXrayEnabled);
}

/** Switches x-ray mode off. Runs at every chapter change, so it fires its event only if the mode was on. */
export function exitXrayMode(store: Store, engineService: EngineService): void {
  const wasEnabled = store.selectSnapshot((state: { engine?: { xrayModeEnabled: boolean } }) => {
    return state.engine?.xrayModeEnabled === true;
  });
  store.dispatch(new SetXrayMode(false));
  if (wasEnabled) engineService.fireEvent(EngineEvent.SceneXrayDisabled);
}
