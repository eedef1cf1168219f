import { map, skip, switchMap, take } from "rxjs";
import { EngineEvent } from "../engine-event";
import type { EngineService } from "../engine.service";
import type { CameraUpdate } from "./camera.records";

/** Fires an event for each move of the camera, and one when it rests: when two ticks pass without a move. */
export function announceCamera(engineService: EngineService, getCamera: () => CameraUpdate): void {
  engineService.engineCreated$.subscribe(({ camera }) => {
    camera.on("updateWorldMatrix", () => {
      if (engineService.engine?.story) engineService.fireEvent(EngineEvent.CameraUpdated, getCamera());
    });
  });
  const ticks = engineService.getEvent(EngineEvent.Tick);
  engineService
    .getEvent(EngineEvent.CameraUpdated)
    .pipe(
      switchMap((update) =>
        ticks.pipe(
          skip(1),
          take(1),
          map(() => update),
        ),
      ),
    )
    .subscribe((update) => engineService.fireEvent(EngineEvent.CameraRested, update));
}
