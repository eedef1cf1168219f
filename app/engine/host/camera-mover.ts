/*
 * Subscribes to dispatched camera actions and turns them into calls on CameraService. Nothing
 * moves until bind() has run; the subscriptions then last until the injector that provided the
 * instance is destroyed. Pan, rotate and zoom are passed straight on. Setting a camera and flying
 * to an object first choose between flying and jumping, wait for the movement, and then announce
 * the arrival and dispatch SetCameraSuccess.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { DestroyRef, inject, Injectable } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Actions, type ActionType, ofActionDispatched, Store } from "@ngxs/store";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { CameraService } from "../camera.service";
import {
  PanCameraStatic,
  RotateCameraStatic,
  SetCamera,
  SetCameraSuccess,
  ZoomCameraStatic,
} from "../engine-camera.actions";
import { FlyToObject } from "../engine.actions";

/** Performs the camera actions that the store only announces. */
@Injectable()
export class CameraMover {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly cameraService = inject(CameraService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Call it once per instance: a second call would subscribe again, and one action would then move
   * the camera twice.
   */
  bind(): void {
    this.on(SetCamera, (action) => this.setCamera(action));
    this.on(FlyToObject, (action) => this.flyToObject(action));
    this.on(PanCameraStatic, ({ x, y, z }) => this.cameraService.panCameraStatic(x, y, z));
    this.on(RotateCameraStatic, ({ x, y }) => this.cameraService.rotateCameraStatic(x, y));
    this.on(ZoomCameraStatic, ({ value }) => this.cameraService.setAbsoluteZoom(value));
  }

  private on<Action>(type: ActionType & (new (...payload: never[]) => Action), act: (action: Action) => unknown): void {
    // The result of `act` is not awaited, so a new action can start a movement while an earlier
    // one is still under way.
    this.actions
      .pipe(ofActionDispatched(type), takeUntilDestroyed(this.destroyRef))
      .subscribe((action: Action) => act(action));
  }

  private shouldFly(animate: boolean): boolean {
    // The preference is read anew for each action, so a change applies from the next movement on.
    return animate && !this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
  }

  private async setCamera({ camera, animate, animationDuration, rotationCenter }: SetCamera): Promise<void> {
    if (!camera) return;
    if (this.shouldFly(animate)) await this.cameraService.flyToCamera(camera, animationDuration);
    else await this.cameraService.jumpToCamera(camera);
    this.announceArrival();
    if (rotationCenter) this.cameraService.setCameraRotationCenter(rotationCenter);
  }

  private async flyToObject({ objectId, animate, animationDuration }: FlyToObject): Promise<void> {
    // Without an id nothing moves, and no arrival is announced either.
    if (!objectId) return;
    if (this.shouldFly(animate)) await this.cameraService.flyToObject(objectId, animationDuration);
    else await this.cameraService.jumpToObject(objectId);
    this.announceArrival();
  }

  private announceArrival(): void {
    void this.announcer.announce($localize`Camera Position Updated`);
    this.store.dispatch(new SetCameraSuccess());
  }
}
