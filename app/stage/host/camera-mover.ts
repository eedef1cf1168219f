/*
 * Carries out camera actions on the camera service and answers those that set the camera or seek
 * an object once the move has ended. `bind` subscribes to the actions: pan, rotate and zoom go
 * straight through, while `setCamera` and `flyToObject` wait for a flight or jump and then check
 * that the story is still the one they started with. Both raise the same counter, by which an
 * earlier `setCamera` learns that a later move has begun.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { injectFollow } from "@app/core/events/follow";
import { answer } from "@app/core/events/outcome";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineService } from "@app/engine/engine.service";
import {
  PanCameraStatic,
  RotateCameraStatic,
  SetCamera,
  SetCameraSuccess,
  ZoomCameraStatic,
} from "@app/engine/camera/engine-camera.actions";
import { FlyToObject } from "@app/engine/engine.actions";

/** Moves the camera for the camera actions, which have no handler in a state. */
@Injectable()
export class CameraMover {
  private readonly store = inject(Store);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly cameraService = inject(CameraService);
  private readonly engineService = inject(EngineService);
  private readonly follow = injectFollow();

  /** The story whose first view has been set. */
  private placedStory?: object;
  /**
   * Raised by each move to a camera or object. If a SetCamera takes number 3 and a FlyToObject
   * makes it 4 meanwhile, the former no longer sets its rotation centre.
   */
  private moves = 0;

  bind(): void {
    this.follow(SetCamera, (action) => void this.setCamera(action));
    this.follow(FlyToObject, (action) => void this.flyToObject(action));
    this.follow(PanCameraStatic, ({ x, y, z }) => this.cameraService.panCameraStatic(x, y, z));
    this.follow(RotateCameraStatic, ({ x, y }) => this.cameraService.rotateCameraStatic(x, y));
    this.follow(ZoomCameraStatic, ({ value }) => this.cameraService.setAbsoluteZoom(value));
  }

  private get story(): object | undefined {
    return this.engineService.engine?.story;
  }

  /**
   * With reduced motion preferred the camera still gets there, but by a jump, and the action's
   * duration goes unused.
   */
  private shouldFly(animate: boolean): boolean {
    return animate && !this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
  }

  private async setCamera(action: SetCamera): Promise<void> {
    const { camera, animate, animationDuration, rotationCenter } = action;
    if (!camera) return;
    const move = ++this.moves;
    const { story } = this;
    this.placeFirst(camera);
    if (this.shouldFly(animate)) await this.cameraService.flyToCamera(camera, animationDuration);
    else await this.cameraService.jumpToCamera(camera);
    // A flight also ends when the model is gone, or another one has taken over: its centre no longer counts then.
    if (story !== this.story) return;
    this.announceArrival(action);
    if (rotationCenter && move === this.moves) this.cameraService.setCameraRotationCenter(rotationCenter);
  }

  /** A flight to a story's first view begins there: from elsewhere, its first frames would show parts of the model. */
  private placeFirst(camera: CameraLocation): void {
    const { story } = this;
    // Compares by identity, so a story is placed once. Without a story nothing is noted, and the
    // next camera set with one still counts as its first.
    if (!story || story === this.placedStory) return;
    this.placedStory = story;
    void this.cameraService.jumpToCamera(camera);
  }

  private async flyToObject(action: FlyToObject): Promise<void> {
    const { objectId, animate, animationDuration } = action;
    if (!objectId) return;
    const { story } = this;
    // No number is kept, since there is no rotation centre to set afterwards.
    this.moves++;
    if (this.shouldFly(animate)) await this.cameraService.flyToObject(objectId, animationDuration);
    else await this.cameraService.jumpToObject(objectId);
    if (story === this.story) this.announceArrival(action);
  }

  private announceArrival(flight: SetCamera | FlyToObject): void {
    // `moves` plays no part here: an overtaken move is still answered once its wait is over,
    // provided the story is the same.
    void this.announcer.announce($localize`Camera Position Updated`);
    this.store.dispatch(answer(flight, new SetCameraSuccess()));
  }
}
