/*
 * Turns drags and wheel steps into moves of a camera on a sphere around a target. The handlers
 * pass changes of angle and distance to panZoom, which works out the present angles from the
 * camera's place, limits the sums and writes the result through placeNode. No angle is stored
 * between calls, so moves made by other code are taken up. One pointer is followed at a time,
 * named by pointerId.
 */
import { vec3, type ReadonlyVec3 } from "gl-matrix";
import type { CameraNode } from "../cameras";
import { clamp, getTranslation } from "../../core/math";
import { placeNode } from "./camera-controller";

/**
 * Bits of PointerEvent.buttons: 1 is the primary button, 6 joins the secondary (2) and the middle
 * one (4).
 */
const PRIMARY_BUTTON = 1;
const OTHER_BUTTONS = 6;
const NO_POINTER = -1;

const offset = vec3.create();

/** A pointer and wheel control around a fixed target, for pages without camera controls of their own. */
export class CameraOrbiter {
  readonly target: vec3;
  /**
   * Measured from the horizontal plane through the target, not from the pole: 0 is level, π/2
   * straight above.
   */
  minPolarAngle = -Math.PI / 2;
  maxPolarAngle = Math.PI / 2;
  minAzimuthAngle = -Infinity;
  maxAzimuthAngle = Infinity;
  minDistance = 0.1;
  maxDistance = Infinity;
  /** Radians per pixel. */
  azimuthRate = 0.005;
  polarRate = 0.01;
  /** Share of the distance per wheel unit. */
  zoomRate = 0.002;

  private element: HTMLElement | undefined;
  private pointerId = NO_POINTER;
  private primaryHeld = false;
  private secondaryHeld = false;
  private pageX = 0;
  private pageY = 0;

  constructor(
    public camera: CameraNode,
    target: ReadonlyVec3 = [0, 0, 0],
  ) {
    this.target = vec3.clone(target);
  }

  attach(element: HTMLElement): void {
    this.detach();
    this.element = element;
    element.addEventListener("pointerdown", this.onPointerDown);
    // Moves and releases are heard on the window, so a drag goes on outside the element. The wheel
    // is too, so it zooms wherever the pointer is on the page.
    addEventListener("pointermove", this.onPointerMove);
    addEventListener("pointerup", this.onPointerEnd);
    addEventListener("pointercancel", this.onPointerEnd);
    addEventListener("wheel", this.onWheel, { passive: true });
  }

  detach(): void {
    this.element?.removeEventListener("pointerdown", this.onPointerDown);
    this.element = undefined;
    removeEventListener("pointermove", this.onPointerMove);
    removeEventListener("pointerup", this.onPointerEnd);
    removeEventListener("pointercancel", this.onPointerEnd);
    removeEventListener("wheel", this.onWheel);
  }

  /** Applies the limits again and looks at the target. */
  update(): void {
    this.panZoom();
  }

  panZoom(azimuthChange = 0, polarChange = 0, zoomChange = 0): void {
    const { camera, target } = this;
    if (camera.parent) {
      camera.updateWorldMatrix();
      getTranslation(offset, camera.worldMatrix);
    } else {
      vec3.copy(offset, camera.position);
    }
    vec3.subtract(offset, offset, target);
    const distance = vec3.length(offset);
    // Rounding can push the quotient just past 1, where asin gives NaN. A camera on the target
    // counts as level with azimuth 0, and is moved out along x to minDistance.
    const elevation = distance === 0 ? 0 : Math.asin(clamp(offset[1] / distance, -1, 1));
    const azimuth = Math.atan2(offset[2], offset[0]);
    // A wheel step of 100 makes zoomChange 0.2, so a distance of 2 becomes 2.4. A change below −1
    // gives a negative product, which ends at minDistance.
    const nextDistance = clamp(distance * (1 + zoomChange), this.minDistance, this.maxDistance);
    const nextElevation = clamp(elevation + polarChange, this.minPolarAngle, this.maxPolarAngle);
    const nextAzimuth = this.limitAzimuth(azimuth + azimuthChange);
    // Spares a camera that stands right the way through sine and cosine, whose rounding would
    // shift it.
    if (nextDistance !== distance || nextElevation !== elevation || nextAzimuth !== azimuth) {
      const flat = Math.cos(nextElevation) * nextDistance;
      vec3.set(
        offset,
        Math.cos(nextAzimuth) * flat,
        Math.sin(nextElevation) * nextDistance,
        Math.sin(nextAzimuth) * flat,
      );
      placeNode(camera, vec3.add(offset, offset, target));
    }
    camera.lookAt(target);
  }

  private limitAzimuth(azimuth: number): number {
    const { minAzimuthAngle: min, maxAzimuthAngle: max } = this;
    return min <= max ? clamp(azimuth, min, max) : clamp(azimuth, min - Math.PI, 2 * min - max);
  }

  private readButtons({ buttons }: PointerEvent): void {
    this.primaryHeld = (buttons & PRIMARY_BUTTON) !== 0;
    this.secondaryHeld = !this.primaryHeld && (buttons & OTHER_BUTTONS) !== 0;
  }

  private readonly onPointerDown = (event: PointerEvent): void => {
    if (!event.isPrimary || this.pointerId !== NO_POINTER) return;
    if ((event.buttons & (PRIMARY_BUTTON | OTHER_BUTTONS)) === 0) return;
    this.pointerId = event.pointerId;
    this.readButtons(event);
    this.pageX = event.pageX;
    this.pageY = event.pageY;
  };

  private readonly onPointerMove = (event: PointerEvent): void => {
    if (!event.isPrimary || event.pointerId !== this.pointerId) return;
    // Another button pressed or released during a drag arrives as a move, not as a new
    // pointerdown, so the buttons are read each time.
    this.readButtons(event);
    if (!this.primaryHeld) return;
    const dx = event.pageX - this.pageX;
    const dy = event.pageY - this.pageY;
    this.pageX = event.pageX;
    this.pageY = event.pageY;
    this.panZoom(this.azimuthRate * dx, this.polarRate * dy);
  };

  private readonly onPointerEnd = (event: PointerEvent): void => {
    if (event.pointerId !== this.pointerId) return;
    this.readButtons(event);
    // The pointer stays claimed while a button is down; once it is free, the next pointerdown can
    // claim its own.
    if (!this.primaryHeld && !this.secondaryHeld) this.pointerId = NO_POINTER;
  };

  private readonly onWheel = (event: WheelEvent): void => this.panZoom(0, 0, event.deltaY * this.zoomRate);
}
