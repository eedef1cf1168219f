/*
 * Tests the camera from the arithmetic of a flight up to mouse, wheel, touch and key input, with
 * the app's own services and states running on a fake engine. The tests share one fake controller
 * in scene units, where 1 is 100 model units: CameraService writes to it, and the tests read the
 * pose back through the service or add up the recorded orbit, pan and dolly calls. Ticks are
 * called by hand, in many tests under a mocked performance.now. Before each test the pose, the
 * canvas and the recorded calls are put back.
 */
import { TestBed } from "@angular/core/testing";
import { provideStore, State, Store } from "@ngxs/store";
import { Subject } from "rxjs";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { KESTROVANE_SCENE_SCALE } from "@engine";
import { CameraFlight, frameBoundary } from "./camera-flight";
import { CameraMotion, type CameraLocation } from "./camera.records";
import { CameraService } from "./camera.service";
import { ChapterViewFitter } from "./chapter-view-fitter";
import { MoveCamera, SetCamera, SetMomentum, SetMouseVelocity } from "./engine-camera.actions";
import { EngineCameraState } from "./engine-camera.state";
import { loadEngineLibrary } from "../engine-library";
import { engineStates } from "../engine-states";
import { EngineService } from "../engine.service";
import { OPEN_CHAPTERS } from "../selected-chapter";
import { CameraDrive, decay } from "@app/stage/host/camera-drive";
import { CameraMover } from "@app/stage/host/camera-mover";
import { CanvasGestures, nextPinchMode } from "@app/stage/host/canvas-gestures";
import { CanvasPicker } from "@app/stage/host/canvas-picker";
import { createKeyRecord, toMotion } from "@app/stage/host/motion-keys";
import { MouseInput } from "@app/stage/host/mouse-input";
import { WheelInput } from "@app/stage/host/wheel-input";
import { SCENE_SCALE } from "../units";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";

/**
 * Both views share look and up, so a flight between them moves the eye alone, by 400 units.
 */
const home: CameraLocation = { eye: { x: 0, y: 0, z: 100 }, look: { x: 0, y: 0, z: 0 }, up: { x: 0, y: 1, z: 0 } };
const away: CameraLocation = { ...home, eye: { x: 400, y: 0, z: 100 } };

/**
 * Gives the store a selected chapter whose location is the very object `home`; tests that pass a
 * copy of it rely on that identity.
 */
@State({
  name: OPEN_CHAPTERS,
  defaults: { chapters: [{ id: "chapter", camera: { location: home } }], selectedChapter: "chapter" },
})
class OpenChapters {}

describe("camera flight", () => {
  it("takes a second and its way's time, slows down towards the end and lands exactly", () => {
    const onComplete = vi.fn();
    const flight = new CameraFlight(home, { targetCamera: away, onComplete });
    // The eye has 400 units to go at 200 a second, which makes 2 s, plus the fixed second.
    expect(flight.duration).toBe(3000);
    const path: CameraLocation[] = [];
    // The first update sets the start to 1000. At 2500 half the time is over and the eased share
    // is 0.9375, so x is 375. 4001 is just past the end and lands on 400; 5000 comes after landing
    // and must neither move the camera nor complete again.
    for (const now of [1000, 2500, 4001, 5000]) flight.update(now, (camera) => path.push(camera));
    expect(path.map(({ eye }) => eye.x)).toEqual([0, 375, 400]);
    expect(onComplete).toHaveBeenCalledOnce();
  });

  it("frames a boundary from the side on which the camera stands", () => {
    const boundary = { xmin: 10, ymin: 0, zmin: 0, xmax: 30, ymax: 20, zmax: 20 };
    const near = frameBoundary(home, boundary);
    expect(near.look).toEqual({ x: 20, y: 10, z: 10 });
    expect([near.eye.x, near.eye.y]).toEqual([20, 10]);
    expect(near.eye.z).toBeGreaterThan(20);
    // With backOff 1 the box's diagonal is divided by 1 instead of 1.8, so the camera stands 1.8
    // times as far from the centre.
    expect(frameBoundary(home, boundary, { backOff: 1 }).eye.z).toBeGreaterThan(near.eye.z);
  });
});

describe("camera", () => {
  let service: CameraService;
  let store: Store;
  const destroyed = new Subject<void>();
  const controller = {
    position: [0, 0, 1],
    target: [0, 0, 0],
    up: [0, 1, 0],
    center: [0, 0, 0],
    distance: 1,
    orbit: vi.fn(),
    pan: vi.fn(),
    dolly: vi.fn(),
    setCamera: vi.fn((position: number[], target: number[]) => Object.assign(controller, { position, target })),
  };

  const canvas = { width: 1, height: 1 };
  /** A line through the middle of the view, whose ends are at ±`reach`. */
  const line = { shown: true, reach: 0 };
  // A getter, because tests change `line.reach` after the engine has been built, and the vertices
  // have to follow.
  const meshNode = {
    get geometry() {
      return { attributes: { position: { data: [-line.reach, 0, 0, line.reach, 0, 0] } } };
    },
    worldMatrix: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1],
    updateWorldMatrix: vi.fn(),
  };
  // Object.assign returns `line` itself, so setting `line.shown` later changes the object in the
  // map too.
  const anatomyObjects = new Map([["line", Object.assign(line, { renderables: [{ meshNode }] })]]);

  beforeEach(() => {
    // The controller outlives each test. This call has to come before clearAllMocks, or it would
    // count in tests that expect no setCamera. The rotation centre is not put back here.
    controller.setCamera([0, 0, 1], [0, 0, 0]);
    Object.assign(canvas, { width: 1, height: 1 });
    vi.clearAllMocks();
    // A field of view of 90 degrees makes half the canvas's height 1 at a distance of 1, so with a
    // canvas height of 1 half the width equals `canvas.width`. The numbers expected of narrow
    // canvases rest on this.
    const engine = {
      engine: {
        camera: { fov: Math.PI / 2 },
        renderer: { canvas },
        story: { cameraController: controller, anatomySceneGraph: { anatomyObjects } },
      },
      engineCreated$: new Subject(),
      engineDestroyed$: destroyed,
      // Nothing is ever emitted here, so no tick reaches the camera through the engine's events.
      getEvent: () => new Subject(),
      fireEvent: vi.fn(),
    };
    TestBed.configureTestingModule({
      providers: [
        provideStore([...engineStates, OpenChapters, ReducedMotionState], { developmentMode: false }),
        CameraDrive,
        CameraMover,
        CanvasGestures,
        { provide: CanvasPicker, useValue: { pick: () => ({ hit: {}, node: null }) } },
        MouseInput,
        WheelInput,
        { provide: EngineService, useValue: engine },
      ],
    });
    service = TestBed.inject(CameraService);
    store = TestBed.inject(Store);
  });

  it("counts in model units, of which the engine has its own idea", () => {
    expect(SCENE_SCALE).toBe(KESTROVANE_SCENE_SCALE);
    expect(service.getCamera().eye).toEqual({ x: 0, y: 0, z: 100 });
  });

  it("lets everybody who waits go on when a new flight has landed or the engine is gone", async () => {
    // The duration is in seconds: 100 is far longer than the test runs, so neither flight lands by
    // itself. Both promises resolve because the jump finishes the animation; if one callback were
    // dropped, the await would hang.
    const flights = [service.flyToCamera(away, 100), service.flyToCamera(home, 100)];
    await service.jumpToCamera(away);
    await Promise.all(flights);
    expect(service.getCamera()).toEqual(away);
    const flight = service.flyToCamera(home, 100);
    destroyed.next();
    await flight;
    // The flight home had only its first tick, with a share of 0, so the camera is still at `away`
    // when the engine goes.
    expect(service.getCamera()).toEqual(away);
  });

  it("hands no pending velocity on to the next engine", () => {
    service.setCameraRotation(1, 1);
    service.setCameraPan(1, 1);
    service.setCameraZoom(1);
    service.setCameraZoomWithVelocity(2);
    destroyed.next();
    // Had one of the four velocities survived the engine's end, this tick would pass it to the
    // controller.
    TestBed.inject(CameraDrive).tick(0, true);
    for (const move of [controller.orbit, controller.pan, controller.dolly]) expect(move).not.toHaveBeenCalled();
  });

  it.each([120, 60, 15, 8])("zooms as far with a turn of the wheel at %i frames a second", (rate) => {
    const clock = vi.spyOn(performance, "now").mockReturnValue(0);
    const drive = TestBed.inject(CameraDrive);
    const frame = (count: number) => {
      clock.mockReturnValue((count * 1000) / rate);
      drive.tick(0, true);
    };
    // This tick at time 0 precedes the velocity, so that each counted tick follows another by
    // exactly one frame.
    frame(0);
    service.setCameraZoomWithVelocity(2.5);
    for (let count = 1; count <= rate; count++) frame(count);
    clock.mockRestore();
    const steps = vi.mocked(controller.dolly).mock.calls.map(([amount]) => amount);
    const distance = steps.reduce((sum, step) => sum + step, 0);
    // At 60 Hz the glide runs 2.5, 2.125, 1.81, 1.54, 1.31, 1.11 and ends when it falls to 1 or
    // below. The sum of 10.38 times ZOOM_RATE is 0.31, within the tolerance of 0.05. The mouse's
    // zoom factor is divided out, so that its default doesn't matter.
    expect(distance / store.selectSnapshot(EngineCameraState.getMouseVelocity).zoom).toBeCloseTo(0.3, 1);
    // The glide must be over within a quarter of a second, as with 6 steps out of 60.
    expect(steps.length).toBeLessThan(rate / 4);
  });

  it.each([120, 60, 15])("turns, pans and zooms as far as the hand moves at %i frames a second", (rate) => {
    const clock = vi.spyOn(performance, "now").mockReturnValue(0);
    const [drive, mouse, wheel] = [TestBed.inject(CameraDrive), TestBed.inject(MouseInput), TestBed.inject(WheelInput)];
    const canvas = document.createElement("canvas");
    TestBed.inject(CanvasGestures).bindXanduInteractions(canvas);
    const drag = (type: string, clientX: number) =>
      canvas.dispatchEvent(new PointerEvent(type, { pointerType: "touch", clientX }));
    const pan = (type: string, clientX: number) => new MouseEvent(type, { buttons: 2, clientX });
    drag("pointerdown", 0);
    mouse.onMouseDown(pan("mousedown", 0));
    wheel.onWheel(new WheelEvent("wheel", { deltaY: 1 }));
    // Whatever the rate, the hand covers 600 px by touch and 960 px with the right button, and the
    // wheel 480, all within one second. At 60 frames that is 10, 16 and 8 for each, at 15 it is
    // 40, 64 and 32. The input comes before the tick that is to use it.
    for (let count = 1; count <= rate; count++) {
      drag("pointermove", (count * 600) / rate);
      mouse.onMouseMove(pan("mousemove", (count * 960) / rate));
      wheel.onWheel(new WheelEvent("wheel", { deltaY: 480 / rate }));
      clock.mockReturnValue((count * 1000) / rate);
      drive.tick(0, true);
    }
    clock.mockRestore();
    const sum = (move: typeof controller.pan, index: number) =>
      move.mock.calls.reduce((total, distances: number[]) => total + distances[index], 0);
    // Index 1 is the yaw of orbit, index 0 the sideways part of pan. The totals are the same for
    // all rates, which fails as soon as a velocity is applied per tick without regard to the time
    // passed.
    expect(sum(controller.orbit, 1)).toBeCloseTo(-5.65, 1);
    expect(sum(controller.pan, 0)).toBeCloseTo(1.31, 1);
    expect(sum(controller.dolly, 0)).toBeCloseTo(18, 0);
  });

  it.each([
    [2, 1],
    [40, 0],
  ])("opens the menu after a right click, wherever the system asks for it, not after a drag: %i px", (way, menus) => {
    const mouse = TestBed.inject(MouseInput);
    const pick = vi.spyOn(TestBed.inject(CanvasPicker), "pick");
    // `buttons` is a bit mask in which 2 is the right button; `button` on release is an index,
    // where 2 also means the right one.
    const pressed = new MouseEvent("mousedown", { buttons: 2 });
    const held = new MouseEvent("mousemove", { buttons: 2, clientX: way });
    const released = new MouseEvent("mouseup", { button: 2 });
    mouse.onMouseDown(pressed);
    mouse.onMouseMove(held);
    mouse.onMouseUp(released);
    // Some systems ask for the menu after the release, as here, others already at the press, as in
    // the second round below. A call of `pick` shows that the menu was opened.
    mouse.onContextMenu(released);
    expect(pick).toHaveBeenCalledTimes(menus);
    mouse.onMouseDown(pressed);
    mouse.onContextMenu(held);
    mouse.onMouseMove(held);
    // While the button is down it is still open whether this becomes a drag, so the count may not
    // rise before the release.
    expect(pick).toHaveBeenCalledTimes(menus);
    mouse.onMouseUp(released);
    expect(pick).toHaveBeenCalledTimes(2 * menus);
  });

  it("leaves the camera alone on a flight to where it stands, so that nothing is drawn", () => {
    void service.flyToCamera(home, 100);
    // The flight has already ticked once when it began, so this is its second update; neither may
    // write to the controller.
    service.tickCamera();
    expect(controller.setCamera).not.toHaveBeenCalled();
  });

  it("shows a chapter's view from farther away in a canvas too narrow for what a square one holds", async () => {
    await loadEngineLibrary();
    const look = async (view: CameraLocation, width: number, reach: number, shown = true) => {
      // The engine's end makes the fitter forget its views, so each call starts without what an
      // earlier one measured.
      destroyed.next();
      Object.assign(canvas, { width });
      Object.assign(line, { reach, shown });
      await service.jumpToCamera(view);
      return Math.round(service.getCamera().eye.z);
    };
    // Before `enable` the view stays as it is, although the line's ends at 80 units lie outside
    // the 50 that half the canvas shows at a distance of 100.
    expect(await look(home, 0.5, 0.8)).toBe(100);
    TestBed.inject(ChapterViewFitter).enable(TestBed.inject(EngineService).engine!);
    expect(await look(home, 1, 0.8)).toBe(100);
    // 80 / 0.5 would put the ends right on the edge at 160; the 167 expected leaves a margin of
    // about 4 %.
    expect(await look(home, 0.5, 0.8)).toBe(167);
    // The chapter's own object comes back, not the camera that was moved away for the narrow
    // canvas.
    expect(service.getViewedCamera()).toBe(home);
    // A joint may have moved since the chapter opened.
    line.reach = 0.2;
    // With the new reach of 20 units the line would fit at 100. The expected 208 is 167 * 0.5 /
    // 0.4, so the reach measured at opening still counts, also for the jump that follows.
    canvas.width = 0.4;
    service.tickCamera();
    expect(service.getCamera().eye.z).toBeCloseTo(208, 0);
    await service.jumpToCamera(home);
    expect(service.getCamera().eye.z).toBeCloseTo(208, 0);
    // Four views stay at 100: the line fits already, it is cut off even in a square canvas, it is
    // hidden, or the view is a mere copy of the chapter's.
    expect(await look(home, 0.5, 0.4)).toBe(100);
    expect(await look(home, 0.5, 1.2)).toBe(100);
    expect(await look(home, 0.5, 0.8, false)).toBe(100);
    expect(await look({ ...home }, 0.5, 0.8)).toBe(100);
  });

  it("frames a structure whole in a narrow canvas, also when that changes its shape, and else as ever", async () => {
    const boundary = { xmin: -40, ymin: -10, zmin: -10, xmax: 40, ymax: 10, zmax: 10 };
    // 1 when the side of the box's front face lies exactly on the canvas's edge, more when it is
    // cut off.
    const getSide = () => {
      const { eye, look } = service.getCamera();
      return (boundary.xmax - look.x) / (eye.z - boundary.zmax) / canvas.width;
    };
    const wide = frameBoundary(home, boundary);
    Object.assign(canvas, { width: 0.25 });
    expect(service.getCameraAfterFlyTo(boundary)).toEqual(wide);
    TestBed.inject(ChapterViewFitter).enable(TestBed.inject(EngineService).engine!);
    // An isolated structure's camera passes through the undo record, which copies it.
    await service.jumpToCamera(structuredClone(service.getCameraAfterFlyTo(boundary)));
    // At a width of 0.25 the eye has to stand 40 / 0.25 = 160 units before the front face, at z =
    // 170; the usual framing gives about 120. At 0.2 it is 210.
    expect(getSide()).toBeCloseTo(1);
    canvas.width = 0.2;
    service.tickCamera();
    expect(getSide()).toBeCloseTo(1);
    const { eye } = service.getCamera();
    // A framed structure isn't the chapter's view, so the camera's real place is reported.
    expect(service.getViewedCamera().eye).toEqual(eye);
    canvas.width = 1;
    service.tickCamera();
    // At full width 50 would be enough, but the camera returns to the usual framing and comes no
    // nearer.
    expect(service.getCamera().eye.z).toBeCloseTo(wide.eye.z);
  });

  it("begins at a story's first view and flies to those that follow", () => {
    TestBed.inject(CameraMover).bind();
    store.dispatch(new SetCamera(away, true));
    expect(service.getCamera()).toEqual(away);
    store.dispatch(new SetCamera(home, true));
    // The flight has begun but had no further tick, so the camera hasn't left `away`.
    expect(service.getCamera()).toEqual(away);
  });

  it("turns around the centre of the view that was asked for last", async () => {
    TestBed.inject(CameraMover).bind();
    store.dispatch(new SetCamera(away, true, 100, { x: 1, y: 0, z: 0 }));
    store.dispatch(new SetCamera(home, true, 100, { x: 200, y: 0, z: 0 }));
    service.finishAnimation();
    // Lets the promise callbacks of both views run before the centre is read; a late one from the
    // first view would leave 1 instead of 200.
    await new Promise((resolve) => setTimeout(resolve));
    expect(service.getCameraRotationCenter().x).toBe(200);
  });

  it("turns around the chapter's centre after each way back to the chapter's view, but not after a later flight", async () => {
    const center = { x: 20, y: 0, z: 0 };
    const chapters = [{ id: "chapter", camera: { location: home, rotationCenter: center } }];
    store.reset({ ...store.snapshot(), storyChapters: { chapters, selectedChapter: "chapter" } });
    // Starts the flights one after another at time 0 and ticks once at 10 s, past the 1 to 3 s
    // that any of them takes. Only the last can land, because each new flight replaces the one
    // before.
    const land = async (...views: CameraLocation[]) => {
      const clock = vi.spyOn(performance, "now").mockReturnValue(0);
      for (const view of views) void service.flyToCamera(view);
      clock.mockReturnValue(10_000);
      service.tickCamera();
      clock.mockRestore();
      return service.getCameraRotationCenter().x;
    };
    // Landing first turns the camera about its look point, x = 0, and then about the chapter's
    // centre, x = 20, if the target is the chapter's view. The flight home that `away` replaces
    // must not set its centre any more.
    expect([await land(home), await land(home, away), await land(away, home)]).toEqual([20, 0, 20]);
    await service.jumpToCamera(away);
    expect(service.getCameraRotationCenter().x).toBe(0);
    await service.jumpToCamera(home);
    expect(service.getCameraRotationCenter().x).toBe(20);
  });

  it("takes only settings of the right kind", () => {
    // `as never` gets the wrong types past the compiler. Each field is judged by itself: the pan
    // of 3 is taken while orbit keeps its default of 6.
    store.dispatch(new SetMouseVelocity({ orbit: "fast", pan: 3 } as never));
    store.dispatch(new SetMomentum({ enabled: 0, friction: 0.5 } as never));
    const { mouseVelocity, momentum } = store.selectSnapshot(EngineCameraState.getState);
    expect(mouseVelocity).toMatchObject({ orbit: 6, pan: 3 });
    expect(momentum).toMatchObject({ enabled: true, friction: 0.5 });
  });

  it("glides to a stop after a motion with friction, and stands at once without momentum", () => {
    let now = 0;
    // Each reading of the clock is 5 ms later than the last, so time passes between ticks.
    const clock = vi.spyOn(performance, "now").mockImplementation(() => (now += 5));
    const drive = TestBed.inject(CameraDrive);
    const motion = () => store.selectSnapshot(EngineCameraState.getCameraMotion);
    store.dispatch(new MoveCamera(new CameraMotion(0, 0, 0, 1, 0, true)));
    drive.tick(0, true);
    expect(motion().rotateX).toBeGreaterThan(0);
    expect(motion().rotateX).toBeLessThan(1);
    for (let tick = 0; tick < 200; tick++) drive.tick(tick, true);
    expect(motion()).toMatchObject({ rotateX: 0, applyFriction: false });
    expect(controller.orbit).toHaveBeenCalled();

    // Without momentum a single tick has to end the motion that took many ticks above.
    store.dispatch(new SetMomentum({ enabled: false }));
    store.dispatch(new MoveCamera(new CameraMotion(0, 0, 0, 1, 0, true)));
    drive.tick(0, true);
    expect(motion().rotateX).toBe(0);
    clock.mockRestore();
  });

  // The values lie on a straight line, 0.95 - 0.1 * frames, not on 0.85 ** frames, which would
  // give 0.72 for two frames. For -9 frames the line would reach 1.85 and speed the motion up;
  // 0.99 is the limit.
  it.each([
    [1, 0.85],
    [2, 0.75],
    [0.5, 0.9],
    [-9, 0.99],
  ])("slows a velocity after %f frames to %f of it", (frames, rest) => {
    expect(decay(1, frames, { enabled: true, friction: 0.85, frictionThreshold: 0.002 })).toBeCloseTo(rest);
  });

  it("adds up the keys that are down, slower with Shift", () => {
    const velocity = { pan: 0.4, zoom: 5, orbit: 0.3, slowModifier: 0.1 };
    const keys = Object.assign(createKeyRecord(), { w: true, arrowright: true, "=": true });
    expect(toMotion(keys, velocity, false)).toMatchObject({ panY: 0.4, rotateX: -0.3, zoom: -5 });
    // `s` cancels `w`, and Shift multiplies the zoom of -5 by the slowModifier of 0.1.
    expect(toMotion({ ...keys, s: true, shiftKey: true } as typeof keys, velocity, false)).toMatchObject({
      panY: 0,
      zoom: -0.5,
    });
  });

  it("tells two fingers that push from two that zoom", () => {
    const gesture = (deltaX: number, scale: number) => ({ deltaX, deltaY: 0, scale }) as never;
    expect(nextPinchMode("", gesture(0, 1))).toBe("pan");
    expect(nextPinchMode("pan", gesture(10, 1.5))).toBe("pinch");
    // The same spread of 1.5 starts a zoom after 10 px but not after 90 px, where the push
    // outweighs it; the next case shows that a long push also ends a zoom.
    expect(nextPinchMode("pan", gesture(90, 1.5))).toBe("pan");
    expect(nextPinchMode("pinch", gesture(90, 1.1))).toBe("pan");
  });
});
