import { Injectable, inject } from "@angular/core";
import type { CameraLocation, Point } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { EngineService } from "@app/engine/engine.service";
import { Store } from "@ngxs/store";
import {
  type Observable,
  debounceTime,
  defer,
  filter,
  fromEvent,
  map,
  merge,
  pairwise,
  skip,
  startWith,
  switchMap,
  take,
} from "rxjs";

/** What the user must do to finish a step of the tour. */
export enum TourTrigger {
  CameraZoom = "camera-zoom",
  CameraRotate = "camera-rotate",
  CameraPan = "camera-pan",
  NodeSelection = "node-selection",
}

export interface CameraSample {
  camera: CameraLocation;
  zoom: number;
}

const EPSILON = 0.001;
/** How much of its distance the camera may gain or lose while two fingers move it: they never stay equally far apart. */
const SPREAD_TOLERANCE = 0.15;

const subtract = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y, z: a.z - b.z });
const length = ({ x, y, z }: Point) => Math.hypot(x, y, z);
const isZero = ({ x, y, z }: Point) => x === 0 && y === 0 && z === 0;

/** Whether the camera moved sideways: its target changed, but not its direction or zoom; with fingers, hardly. */
export function isPanned(before: CameraSample, after: CameraSample, canTouch = false): boolean {
  const view = ({ camera: { eye, look } }: CameraSample) => subtract(eye, look);
  const turn = subtract(view(before), view(after));
  const hasMoved = !isZero(subtract(after.camera.look, before.camera.look));
  if (canTouch) return hasMoved && length(turn) < SPREAD_TOLERANCE * length(view(before));
  return hasMoved && Math.abs(turn.x + turn.y + turn.z) < 1 && Math.abs(after.zoom - before.zoom) < EPSILON;
}

/** Detects the actions that the tour asks users to perform. */
@Injectable({ providedIn: "root" })
export class TourTriggers {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly engineService = inject(EngineService);
  private readonly renderer = inject(EngineRendererService);

  private get rests(): Observable<unknown> {
    return this.engineService.getEvent(EngineEvent.CameraRested);
  }

  /** Emits each time the user performs the action. */
  watch(trigger: TourTrigger, canTouch: boolean): Observable<unknown> {
    switch (trigger) {
      case TourTrigger.CameraZoom:
        return canTouch ? this.watchZoom() : this.after(this.wheels(), this.touches(2), () => this.watchZoom());
      case TourTrigger.CameraRotate:
        return canTouch ? this.watchDirection(125) : this.watchDraggedRotation();
      case TourTrigger.CameraPan:
        return this.after(this.panDrags(), this.touches(2), () => this.watchPan(canTouch));
      case TourTrigger.NodeSelection:
        return this.store.select(EngineNodesState.getCheckedNodes).pipe(
          skip(1),
          filter((nodes) => nodes.length > 0),
        );
    }
  }

  private watchZoom(): Observable<unknown> {
    return this.watchChange(
      () => this.cameraService.getCameraZoom(),
      (before, after) => Math.abs(after - before) > EPSILON,
      1000,
    );
  }

  private watchDirection(pause: number): Observable<unknown> {
    return this.watchChange(
      () => [...this.cameraService.getLookDirection()],
      (before, after) => {
        const cosine = before.reduce((sum, value, axis) => sum + value * after[axis], 0);
        return Math.acos(Math.min(1, Math.max(-1, cosine))) > EPSILON;
      },
      pause,
    );
  }

  /** Ignores drags while the camera is set to pan. */
  private watchDraggedRotation(): Observable<unknown> {
    return this.after(this.drags(1), this.touches(1), () => this.watchDirection(1000)).pipe(
      filter(() => this.store.selectSnapshot(EngineCameraState.getPanMode) === "rotate"),
      debounceTime(125),
    );
  }

  private watchPan(canTouch: boolean): Observable<unknown> {
    const sample = (): CameraSample => ({
      camera: this.cameraService.getCamera(),
      zoom: this.cameraService.getCameraZoom(),
    });
    return defer(() => this.rests.pipe(map(sample), startWith(sample()))).pipe(
      debounceTime(125),
      pairwise(),
      filter(([before, after]) => isPanned(before, after, canTouch)),
    );
  }

  /** Each time the camera rests, compares the value with that of the previous rest. */
  private watchChange<T>(read: () => T, differs: (before: T, after: T) => boolean, pause: number): Observable<unknown> {
    return defer(() => {
      let before = read();
      return this.rests.pipe(
        filter(() => {
          const after = read();
          const isChanged = differs(before, after);
          before = after;
          return isChanged;
        }),
        debounceTime(pause),
      );
    });
  }

  /** Starts the watcher on the first matching input, and keeps it for all later ones. */
  private after(
    mouse: Observable<unknown>,
    touch: Observable<unknown>,
    watch: () => Observable<unknown>,
  ): Observable<unknown> {
    return merge(mouse, touch).pipe(take(1), switchMap(watch));
  }

  private wheels(): Observable<unknown> {
    return fromEvent(this.renderer.canvas, "wheel", { passive: true });
  }

  /** Pointer events: the 3D view may keep the browser from sending mouse events. */
  private drags(buttons: number): Observable<PointerEvent> {
    return fromEvent<PointerEvent>(this.renderer.canvas, "pointermove").pipe(
      filter((event) => event.pointerType !== "touch" && event.buttons === buttons),
    );
  }

  private panDrags(): Observable<unknown> {
    return merge(this.drags(1).pipe(filter(({ shiftKey }) => shiftKey)), this.drags(2), this.drags(4));
  }

  private touches(count: number): Observable<unknown> {
    return fromEvent<TouchEvent>(this.renderer.canvas, "touchmove", { passive: true }).pipe(
      filter(({ touches }) => touches.length === count),
    );
  }
}
