/*
 * Turns the camera calls into engine actions. Parameters are first reduced to plain numbers, flags
 * and vectors, so unreadable input becomes zero, off or the present value instead of reaching the
 * engine. Calls that move or read the camera go through afterChapters, while the mode, locks,
 * velocities and momentum are dispatched at once. Setting the camera either flies to an object or
 * fills the missing vectors from the current camera.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { CameraService } from "@app/engine/camera/camera.service";
import * as actions from "@app/engine/camera/engine-camera.actions";
import { FlyToObject } from "@app/engine/engine.actions";
import { map } from "rxjs";
import { toApiCamera } from "../api-forms";
import { type Fields, readNumber, readSettings, readText, readVector } from "../params";
import { type ProcedureDefinition, procedure, recordProcedure } from "../procedure";
import { isUsableCamera } from "../viewer-settings";

/**
 * Zero leaves an axis alone, so an orbit with only a yaw of 10 turns by pitch 0 and yaw 10.
 */
const amount = (value: unknown): number => readNumber(value) ?? 0;

/** The client script sends false as an empty record, which must not count as true. */
const isOn = (value: unknown): boolean => value === true;

/** Moves the camera, and says how the reader may move it. */
@Injectable({ providedIn: "root" })
export class CameraProcedures extends ProcedureFamily {
  private readonly cameraService = inject(CameraService);

  /**
   * Any mode other than "pan" means rotate. The velocity and momentum calls pass on just the flags
   * and usable numbers of their record, so one bad entry doesn't spoil the others.
   */
  getProcedures(): ProcedureDefinition[] {
    // The action is built at once from the call's values, but its dispatch is handed over as a
    // function for afterChapters to run. The reset differs: it maps the dispatch's own stream to
    // true, so that its answer follows the dispatch.
    const move = (action: object) => this.afterChapters(() => this.act(action));
    return [
      procedure(Command.CameraInfo, () => this.afterChapters(() => toApiCamera(this.cameraService.captureCamera()))),
      recordProcedure(Command.CameraOrbit, ({ pitch, yaw }) =>
        move(new actions.RotateCameraStatic(amount(pitch), amount(yaw))),
      ),
      recordProcedure(Command.CameraPan, ({ x, y, z }) =>
        move(new actions.PanCameraStatic(amount(x), amount(y), amount(z))),
      ),
      procedure(Command.CameraReset, () =>
        this.afterChapters(() => this.store.dispatch(new actions.ResetCamera()).pipe(map(() => true))),
      ),
      recordProcedure(Command.CameraSet, (fields) => this.afterChapters(() => this.setCamera(fields))),
      procedure(Command.CameraZoom, (zoom) => move(new actions.ZoomCameraStatic(amount(zoom)))),
      procedure(Command.setCameraMode, (mode) =>
        this.act(new actions.SetCameraMode(mode === "pan" ? "pan" : "rotate")),
      ),
      procedure(Command.CameraLockPitch, (lock) => this.act(new actions.LockPitch(isOn(lock)))),
      procedure(Command.CameraLockYaw, (lock) => this.act(new actions.LockYaw(isOn(lock)))),
      procedure(Command.CameraDisableChapterCamera, () => this.act(new actions.SetChapterCameraEnabled(false))),
      procedure(Command.CameraEnableChapterCamera, () => this.act(new actions.SetChapterCameraEnabled(true))),
      procedure(Command.CameraSetMouseVelocity, (value) => this.act(new actions.SetMouseVelocity(readSettings(value)))),
      procedure(Command.CameraSetTouchVelocity, (value) => this.act(new actions.SetTouchVelocity(readSettings(value)))),
      procedure(Command.CameraSetKeyboardVelocity, (value) =>
        this.act(new actions.SetKeyboardVelocity(readSettings(value))),
      ),
      procedure(Command.CameraSetMomentum, (value) => this.act(new actions.SetMomentum(readSettings(value)))),
    ];
  }

  /**
   * Answers true in every case, also when the camera stays where it is.
   */
  private setCamera({ objectId, position, target, up, animate, animationDuration }: Fields): true {
    const id = readText(objectId);
    // An object goes before all vectors: "position", "target" and "up" are then ignored. Only this
    // way uses "animationDuration"; the id isn't looked up here.
    if (id) return this.act(new FlyToObject(id, isOn(animate), readNumber(animationDuration)));
    // With only a "target" given, the eye and up vectors stay, so the camera turns on the spot.
    const current = this.cameraService.getCamera();
    const camera = {
      eye: readVector(position) ?? current.eye,
      look: readVector(target) ?? current.look,
      up: readVector(up) ?? current.up,
    };
    // The check comes after the mixing, because a readable new vector can still make an unusable
    // camera together with the current ones. Such a camera is dropped without a dispatch.
    return !isUsableCamera(camera) || this.act(new actions.SetCamera(camera, isOn(animate)));
  }
}
