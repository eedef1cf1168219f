/*
 * Checks the camera controls, the automatic near and far planes and the node constraints by moving
 * nodes and reading back their matrices. The controller cases put the camera under a shifted
 * parent, so they also cover the change from world to local coordinates. One case renders and
 * reads pixels, since a surface lost at the near plane doesn't show in the matrices.
 */
import { describe, expect, it } from "vitest";
import { PerspectiveCameraNode } from "../cameras";
import { SceneNode } from "../scene-node";
import { RED, RenderStage } from "../../testing/render-stage";
import { autoCameraRange } from "./auto-camera-range";
import { CameraController } from "./camera-controller";
import { ConstraintsUpdater } from "./constraints-updater";

/**
 * The parent stands at x = 5, so the world point [0, 0, 1] must become the local point [-5, 0, 1];
 * a mix-up of the two spaces shows as an error of 5.
 */
function makeController(position = [0, 0, 1], up = [0, 1, 0]) {
  const parent = new SceneNode({ position: [5, 0, 0] });
  const camera = new PerspectiveCameraNode();
  parent.add(camera);
  const controller = new CameraController(camera, {
    position,
    target: [0, 0, 0],
    up,
    minDistance: 0.0001,
    maxDistance: 3,
  });
  return { camera, controller };
}

/**
 * Adding 0 turns −0 into 0, which toEqual tells apart; rounding to five decimals hides the noise
 * of the matrix arithmetic.
 */
const rounded = (values: Iterable<number>) => [...values].map((value) => Math.round(value * 1e5) / 1e5 + 0);

function worldPosition(camera: PerspectiveCameraNode): number[] {
  camera.updateWorldMatrix();
  return rounded([...camera.worldMatrix].slice(12, 15));
}

describe("CameraController", () => {
  it.each([
    [
      [0, 1, 0],
      [1, 0, 0],
    ],
    [
      [0, -1, 0],
      [-1, 0, 0],
    ],
  ])("turns about the vertical, with up %j to %j", (up, expected) => {
    const { camera, controller } = makeController([0, 0, 1], up);
    // A quarter turn about y takes [0, 0, 1] to [1, 0, 0]; with up pointing down the controller
    // flips the sign, which gives [-1, 0, 0].
    controller.orbit(0, Math.PI / 2);
    expect(worldPosition(camera)).toEqual(expected);
    // Looks at the target: the z axis points from it to the camera.
    expect(rounded([...camera.worldMatrix].slice(8, 11))).toEqual(expected);
  });

  it("keeps the camera within its distances", () => {
    const { camera, controller } = makeController();
    controller.setPosition(0, 5, 0);
    expect(worldPosition(camera)).toEqual([0, 3, 0]);
    controller.maxDistance = 1.5;
    expect(worldPosition(camera)).toEqual([0, 1.5, 0]);
    controller.dolly(1);
    expect(controller.distance).toBe(1.5);
    controller.zoom = 1;
    expect(controller.distance).toBeCloseTo(0.0001);
    controller.distance = (0.0001 + 1.5) / 2;
    expect(controller.zoom).toBeCloseTo(0.5);
  });

  it("pans along the picture's axes", () => {
    const { camera, controller } = makeController();
    // Sideways runs along the cross product of [0, 0, 1] and up, which is [-1, 0, 0], so a
    // positive first amount goes to −x. Forward goes to −z, from 1 to 0.7.
    controller.pan(0.1, 0.2, 0.3);
    expect(worldPosition(camera)).toEqual([-0.1, 0.2, 0.7]);
    expect(rounded(controller.target)).toEqual([-0.1, 0.2, -0.3]);
  });

  it("keeps a usable picture when it looks along its up vector or stands on its target", () => {
    const { camera, controller } = makeController();
    controller.setPosition(0, 1, 0);
    controller.setPosition(0, 0, 0);
    expect([...camera.worldMatrix].every(Number.isFinite)).toBe(true);
  });
});

describe("autoCameraRange", () => {
  it("fits the planes to the box, and marks the projection only for a change", () => {
    const camera = new PerspectiveCameraNode({ position: [0.5, 0.5, 3] });
    camera.updateWorldMatrix();
    const box = { min: [0, 0, 0] as [number, number, number], max: [1, 1, 1] as [number, number, number] };
    autoCameraRange(camera, box);
    // The near plane sits 1e-5 of the farthest depth before the surface: 2 − 3.73 · 0.00001, about
    // 1.99996.
    expect(camera.near).toBeLessThan(2);
    expect(camera.near).toBeCloseTo(2, 4);
    expect(camera.far).toBe(2 + Math.sqrt(3));
    camera.updateProjectionMatrix();
    // The same box gives the same planes, so the call ends before it marks the projection. The
    // empty box after it gives depths that aren't finite and must change nothing either.
    autoCameraRange(camera, box);
    autoCameraRange(camera, { min: [Infinity, Infinity, Infinity], max: [-Infinity, -Infinity, -Infinity] });
    expect(camera.projectionDirty).toBe(false);
  });
});

it("keeps a flat surface that faces the camera from any distance", () => {
  const stage = new RenderStage();
  const { camera } = stage;
  // About a body's size, standing off the origin as its parts do.
  const mesh = stage.add(RED, { position: [0.4, 1.7, 0.1], scale: [0.8, 0.8, 1] });
  mesh.updateWorldMatrix();
  const missing: number[] = [];
  // Steps of 3 percent give about 250 distances, and so many different roundings of the depth. The
  // least near plane, 0.001, lies below the first distance and can't clip the surface itself.
  for (let distance = 0.002; distance < 3; distance *= 1.03) {
    camera.position[0] = 0.4;
    camera.position[1] = 1.7;
    camera.position[2] = 0.1 + distance;
    camera.dirtyMatrix();
    camera.updateWorldMatrix();
    autoCameraRange(camera, mesh.worldBounds, 0.001);
    if (stage.pixel()[0] < 255) missing.push(distance);
  }
  stage.destroy();
  expect(missing).toEqual([]);
});

describe("ConstraintsUpdater", () => {
  it("moves constrained nodes with the viewer and leaves them clean when nothing moved", () => {
    const root = new SceneNode();
    const follower = new SceneNode({ scale: [2, 2, 2], constraints: [{ type: "copyPosition" }] });
    const turning = new SceneNode({ position: [0, 1, 0] });
    root.add(follower);
    root.add(turning);
    const updater = new ConstraintsUpdater(root);
    // Added after the updater was built, so this works only if the edit of the list is noticed.
    turning.constraints.push({ type: "copyRotation" });
    const viewer = new SceneNode({ position: [1, 2, 3], rotation: [0, 0.5, 0] });
    viewer.updateWorldMatrix();
    updater.update(viewer.worldMatrix);
    expect(rounded(follower.position)).toEqual([1, 2, 3]);
    expect(rounded(follower.scale)).toEqual([2, 2, 2]);
    expect(rounded(turning.position)).toEqual([0, 1, 0]);
    expect(rounded(turning.rotation)).toEqual([0, 0.5, 0]);
    // Brings both nodes up to date, so that a dirty mark afterwards can only come from the second
    // update.
    follower.updateWorldMatrix();
    turning.updateWorldMatrix();
    updater.update(viewer.worldMatrix);
    expect(follower.dirty || turning.dirty).toBe(false);
  });
});
