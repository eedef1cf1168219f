/*
 * Keeps the camera's settings and motion values, which other code reads through the selectors and
 * changes by dispatching actions. Most handlers only patch the state. Two also move the camera:
 * resetting flies there through `CameraService`, while undo and redo of an isolate dispatch
 * `SetCamera`, whose flight is carried out elsewhere. The chapter positions are the exception to
 * patching, as their Map is changed in place.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { inject, Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext, Store } from "@ngxs/store";
import { applyPatches } from "immer";
import { CameraMotion } from "./camera.records";
import type {
  CameraLocation,
  CameraMode,
  CameraPosition,
  KeyboardVelocity,
  Momentum,
  MouseVelocity,
  TouchVelocity,
} from "./camera.records";
import { CameraService } from "./camera.service";
import {
  ClearChapterCameraPositions,
  LockCamera,
  LockPitch,
  LockYaw,
  MoveCamera,
  PanCameraX,
  PanCameraY,
  PatchCameraState,
  ResetCamera,
  RotateCameraX,
  RotateCameraY,
  SetCamera,
  SetCameraFlyTo,
  SetCameraMode,
  SetChapterCameraEnabled,
  SetChapterCameraPosition,
  SetKeyboardVelocity,
  SetMomentum,
  SetMouseVelocity,
  SetTouchVelocity,
  SetZoomed,
  ZoomCamera,
} from "./engine-camera.actions";
import { FlyToObject } from "../engine.actions";
import { EngineService } from "../engine.service";
import { SelectedChapterSelectors } from "../selected-chapter";

export interface EngineCameraStateModel {
  /**
   * Either a `CameraMotion` instance or a plain copy of one, since `moveCamera` and `patchMotion`
   * spread it; don't test it with `instanceof`.
   */
  cameraMotion: CameraMotion;
  panMode: CameraMode;
  /** the camera followed a label and returns when the label is deselected */
  zoomed: boolean;
  /** labels must not move the camera */
  lockCamera: boolean;
  lockPitch: boolean;
  lockYaw: boolean;
  /** what the last isolate framed */
  cameraFlyTo?: CameraLocation;
  /** selecting a chapter moves the camera to the chapter's */
  chapterCameraEnabled: boolean;
  /** by chapter id; changed in place */
  chapterCameraPositions: Map<string, CameraPosition>;
  momentum: Momentum;
  mouseVelocity: MouseVelocity;
  keyboardVelocity: KeyboardVelocity;
  touchVelocity: TouchVelocity;
}

type Context = StateContext<EngineCameraStateModel>;

/** Seconds in which the camera follows an undo or redo. */
const PATCH_FLIGHT = 1;

/** Merges the given fields into the record, except those that it doesn't have or whose type differs. */
function mergeFitting<Values extends object>(current: Values, given: Partial<Values>): Values {
  // The copy keeps the stored record untouched, so selectors see a new object.
  const merged = { ...current };
  // Walking the current fields drops unknown ones, and comparing types instead of truthiness lets
  // 0 and false through. With `{ enabled: true, friction: 0.85 }` stored, `{ enabled: "no",
  // friction: 0 }` gives `{ enabled: true, friction: 0 }`. A field given as undefined keeps its
  // old value for the same reason.
  for (const field in current) if (typeof given[field] === typeof current[field]) merged[field] = given[field]!;
  return merged;
}

/**
 * The types of the momentum and velocity defaults also decide what later changes may contain,
 * because `mergeFitting` compares against them.
 */
@State<EngineCameraStateModel>({
  name: "engineCamera",
  defaults: {
    cameraMotion: new CameraMotion(),
    panMode: "rotate",
    zoomed: false,
    lockCamera: false,
    lockPitch: false,
    lockYaw: false,
    cameraFlyTo: undefined,
    chapterCameraEnabled: true,
    chapterCameraPositions: new Map(),
    momentum: { enabled: true, friction: 0.85, frictionThreshold: 0.002 },
    mouseVelocity: { orbit: 6, pan: 1.75, zoom: 2.5, pinchZoom: 0.5 },
    keyboardVelocity: { pan: 0.4, zoom: 5, orbit: 0.3, slowModifier: 0.1 },
    touchVelocity: { orbit: 1.5, pan: 1.25, zoom: -6 },
  },
})
@Injectable()
export class EngineCameraState {
  private readonly store = inject(Store);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly engineService = inject(EngineService);
  private readonly cameraService = inject(CameraService);

  /**
   * Returns the whole slice, so whoever selects it is notified after every patch; the narrower
   * selectors below notify only when their own value changes.
   */
  @Selector()
  static getState(state: EngineCameraStateModel): EngineCameraStateModel {
    return state;
  }

  @Selector()
  static getCameraMotion(state: EngineCameraStateModel): CameraMotion {
    return state.cameraMotion;
  }

  @Selector()
  static getPanMode(state: EngineCameraStateModel): CameraMode {
    return state.panMode;
  }

  @Selector()
  static getZoomed(state: EngineCameraStateModel): boolean {
    return state.zoomed;
  }

  @Selector()
  static getLockCamera(state: EngineCameraStateModel): boolean {
    return state.lockCamera;
  }

  @Selector()
  static getLockPitch(state: EngineCameraStateModel): boolean {
    return state.lockPitch;
  }

  @Selector()
  static getLockYaw(state: EngineCameraStateModel): boolean {
    return state.lockYaw;
  }

  @Selector()
  static getChapterCameraEnabled(state: EngineCameraStateModel): boolean {
    return state.chapterCameraEnabled;
  }

  /**
   * Hands out the live Map. Its reference stays the same when positions are set or cleared, so a
   * subscription isn't told of that; read a snapshot when the positions are needed.
   */
  @Selector()
  static getChapterCameraPositions(state: EngineCameraStateModel): Map<string, CameraPosition> {
    return state.chapterCameraPositions;
  }

  @Selector()
  static getMouseVelocity(state: EngineCameraStateModel): MouseVelocity {
    return state.mouseVelocity;
  }

  @Selector()
  static getKeyboardVelocity(state: EngineCameraStateModel): KeyboardVelocity {
    return state.keyboardVelocity;
  }

  @Selector()
  static getTouchVelocity(state: EngineCameraStateModel): TouchVelocity {
    return state.touchVelocity;
  }

  @Selector()
  static getMomentum(state: EngineCameraStateModel): Momentum {
    return state.momentum;
  }

  @Action(SetChapterCameraEnabled)
  setChapterCameraEnabled(ctx: Context, { enabled }: SetChapterCameraEnabled) {
    ctx.patchState({ chapterCameraEnabled: enabled });
  }

  @Action(SetChapterCameraPosition)
  setChapterCameraPosition(ctx: Context, { chapterId, position }: SetChapterCameraPosition) {
    ctx.getState().chapterCameraPositions.set(chapterId, position);
  }

  @Action(ClearChapterCameraPositions)
  clearChapterCameraPositions(ctx: Context) {
    ctx.getState().chapterCameraPositions.clear();
  }

  /**
   * Stores a shallow copy, so a sender that goes on changing its own motion object doesn't change
   * the state.
   */
  @Action(MoveCamera)
  moveCamera(ctx: Context, { cameraMotion }: MoveCamera) {
    ctx.patchState({ cameraMotion: { ...cameraMotion } });
  }

  @Action(ResetCamera)
  async resetCamera(ctx: Context) {
    const camera = this.store.selectSnapshot(SelectedChapterSelectors.getChapterCamera);
    // The flight is awaited before the motion is reset, so motion values that arrive during it are
    // discarded as well. Without an active chapter or a chapter camera there is no flight, and
    // only the motion is reset. If the flight fails, the motion stays as it was.
    if (this.engineService.engine?.story?.activeChapter && camera) await this.cameraService.flyToCamera(camera);
    ctx.patchState({ cameraMotion: new CameraMotion() });
  }

  @Action(ZoomCamera)
  zoomCamera(ctx: Context, { value: zoom }: ZoomCamera) {
    this.patchMotion(ctx, { zoom });
  }

  @Action(PanCameraX)
  panCameraX(ctx: Context, { value: panX }: PanCameraX) {
    this.patchMotion(ctx, { panX });
  }

  @Action(PanCameraY)
  panCameraY(ctx: Context, { value: panY }: PanCameraY) {
    this.patchMotion(ctx, { panY });
  }

  @Action(RotateCameraX)
  rotateCameraX(ctx: Context, { value: rotateX }: RotateCameraX) {
    this.patchMotion(ctx, { rotateX });
  }

  @Action(RotateCameraY)
  rotateCameraY(ctx: Context, { value: rotateY }: RotateCameraY) {
    this.patchMotion(ctx, { rotateY });
  }

  @Action(SetCameraMode)
  setCameraMode(ctx: Context, { mode: panMode }: SetCameraMode) {
    ctx.patchState({ panMode });
    // Spoken by screen readers; the handler doesn't wait for it.
    void this.announcer.announce(
      panMode === "pan" ? $localize`Switched to pan mode` : $localize`Switched to rotate mode`,
    );
  }

  @Action(SetZoomed)
  setZoomed(ctx: Context, { zoomed }: SetZoomed) {
    ctx.patchState({ zoomed });
  }

  /** Where the reader goes next is a view of their own, which closing the label must not take away. */
  @Action([SetCamera, FlyToObject, ResetCamera])
  leaveLabelView(ctx: Context) {
    // The `SetCamera` that `patchCameraState` dispatches passes here too, so undo and redo also
    // clear the flag. Code that moves the camera to a label with `SetCamera` must therefore set
    // `zoomed` after it, not before.
    ctx.patchState({ zoomed: false });
  }

  @Action(LockCamera)
  lockCamera(ctx: Context, { lock: lockCamera }: LockCamera) {
    ctx.patchState({ lockCamera });
  }

  @Action(SetCameraFlyTo)
  setCameraFlyTo(ctx: Context, { camera: cameraFlyTo }: SetCameraFlyTo) {
    ctx.patchState({ cameraFlyTo });
  }

  /** Used by undo and redo of an isolate: flies to the patched camera, or to the chapter's. */
  @Action(PatchCameraState)
  patchCameraState(ctx: Context, { patches }: PatchCameraState) {
    // Only this field is exposed to the patches, so they can't touch the rest of the slice.
    // `applyPatches` returns a new object and leaves the state alone until the next line.
    const { cameraFlyTo } = applyPatches({ cameraFlyTo: ctx.getState().cameraFlyTo }, patches);
    ctx.patchState({ cameraFlyTo });
    // Undoing the first isolate leaves no remembered camera, and the chapter's own view takes its
    // place.
    const camera = cameraFlyTo ?? this.store.selectSnapshot(SelectedChapterSelectors.getChapterCamera);
    // Returned so that the undo or redo counts as finished only when `SetCamera` has been handled.
    return ctx.dispatch(new SetCamera(camera, true, PATCH_FLIGHT));
  }

  @Action(LockPitch)
  setLockPitch(ctx: Context, { lock: lockPitch }: LockPitch) {
    ctx.patchState({ lockPitch });
  }

  @Action(LockYaw)
  setLockYaw(ctx: Context, { lock: lockYaw }: LockYaw) {
    ctx.patchState({ lockYaw });
  }

  @Action(SetMomentum)
  setMomentum(ctx: Context, { momentum }: SetMomentum) {
    ctx.patchState({ momentum: mergeFitting(ctx.getState().momentum, momentum) });
  }

  /**
   * Only types are compared, so the sign is kept as given: touch zoom starts at -6, and sending 6
   * reverses it.
   */
  @Action(SetTouchVelocity)
  setTouchVelocity(ctx: Context, { velocity }: SetTouchVelocity) {
    ctx.patchState({ touchVelocity: mergeFitting(ctx.getState().touchVelocity, velocity) });
  }

  @Action(SetMouseVelocity)
  setMouseVelocity(ctx: Context, { velocity }: SetMouseVelocity) {
    ctx.patchState({ mouseVelocity: mergeFitting(ctx.getState().mouseVelocity, velocity) });
  }

  @Action(SetKeyboardVelocity)
  setKeyboardVelocity(ctx: Context, { velocity }: SetKeyboardVelocity) {
    ctx.patchState({ keyboardVelocity: mergeFitting(ctx.getState().keyboardVelocity, velocity) });
  }

  /**
   * Overwrites the given fields and keeps the others: zoom 2 followed by panX 1 leaves both set.
   * The new object makes the motion selector notify even if the value is the same as before.
   */
  private patchMotion(ctx: Context, motion: Partial<CameraMotion>): void {
    ctx.patchState({ cameraMotion: { ...ctx.getState().cameraMotion, ...motion } });
  }
}
