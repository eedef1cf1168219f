/*
 * Turns the set of held keys into one camera motion. A key record starts with every key up, and
 * `toMotion` reads it by name, cancels opposite directions and scales the rest by the keyboard
 * velocities.
 */
import { CameraMotion, type KeyboardVelocity } from "@app/engine/camera/camera.records";

export const MOTION_KEYS = [
  "w",
  "a",
  "s",
  "d",
  "e",
  "c",
  "=",
  "-",
  "+",
  "_",
  "arrowleft",
  "arrowright",
  "arrowup",
  "arrowdown",
  "shiftKey",
] as const;

/** Which keys are down. With `hasMomentum` the view goes on gliding from a key that was let go. */
export type KeyRecord = Record<string, boolean> & { hasMomentum: boolean };

export function createKeyRecord(): KeyRecord {
  return Object.assign(Object.fromEntries(MOTION_KEYS.map((key) => [key, false])), { hasMomentum: false });
}

/**
 * Takes `hasMomentum` out before counting, so a view that only glides counts as 0 keys.
 */
export function countKeys({ hasMomentum: _, ...keys }: KeyRecord): number {
  return Object.values(keys).filter(Boolean).length;
}

/** The camera's motion while these keys are down. */
export function toMotion(keys: KeyRecord, velocity: KeyboardVelocity, applyFriction: boolean): CameraMotion {
  const factor = keys["shiftKey"] ? velocity.slowModifier : 1;
  // Two keys for one direction count once: "c" together with "-" zooms no faster than "c" alone.
  const either = (...names: string[]): number => (names.some((name) => keys[name]) ? 1 : 0);
  // With "w" and "s" both down this gives (1 - 1) * speed * factor = 0.
  const between = (more: number, less: number, speed: number): number => (more - less) * speed * factor;
  return new CameraMotion(
    between(either("c", "-", "_"), either("e", "=", "+"), velocity.zoom),
    between(either("a"), either("d"), velocity.pan),
    between(either("w"), either("s"), velocity.pan),
    between(either("arrowleft"), either("arrowright"), velocity.orbit),
    between(either("arrowup"), either("arrowdown"), velocity.orbit),
    applyFriction,
  );
}
