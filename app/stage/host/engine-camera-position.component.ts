/*
 * Shows the camera's eye point, distance and zoom, refreshed from the engine's camera events.
 */
import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { auditTime } from "rxjs";
import { NumberService } from "@app/core/util/number.service";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";

/** Debug overlay with the camera's position, for authors. */
@Component({
  selector: "app-engine-camera-position",
  host: { class: "absolute top-2 right-2 text-xs text-white [text-shadow:0_0_3px_#000]" },
  template: `
    @let position = camera();
    X:{{ position.x }} Y:{{ position.y }} Z:{{ position.z }} Dist:{{ position.dist }} Zoom:{{ position.zoom }}<br />
  `,
})
export class EngineCameraPositionComponent {
  private readonly cameraService = inject(CameraService);
  private readonly numberService = inject(NumberService);
  readonly camera = signal({ x: 0, y: 0, z: 0, zoom: 0, dist: 0 });

  /**
   * `takeUntilDestroyed` without an argument needs the injection context that a constructor has.
   * `auditTime` passes on the latest event of each 50 ms window, so the position where a movement
   * ends is shown as well.
   */
  constructor() {
    inject(EngineService)
      .getEvent(EngineEvent.CameraUpdated)
      .pipe(auditTime(50), takeUntilDestroyed())
      .subscribe(({ eye, dist }) => {
        // Zoom as a percentage, rounded down: 1.239 becomes 123.
        const zoom = Math.floor(100 * this.cameraService.getCameraZoom());
        this.camera.set(this.numberService.roundModel({ ...eye, dist, zoom }, 0));
      });
  }
}
