/*
 * Turns pointer and wheel events on an element into moves of the story's camera. The controller is
 * looked up at each event, so a story may be set or replaced later, and input before that does
 * nothing.
 */
import type { CameraController, KestrovaneEngine } from "@engine";

const TURN = 0.005;
const PAN = 0.001;
const WHEEL = 0.001;

/** Drag to turn, drag with another button or shift to move, wheel to come closer. */
export function controlCamera(engine: KestrovaneEngine, element: HTMLElement): void {
  const withController = (use: (controller: CameraController) => void): void => {
    if (engine.story) use(engine.story.cameraController);
  };
  // Capture keeps a drag going when the pointer leaves the element.
  element.addEventListener("pointerdown", (event) => element.setPointerCapture(event.pointerId));
  element.addEventListener("contextmenu", (event) => event.preventDefault());
  element.addEventListener("pointermove", ({ buttons, shiftKey, movementX, movementY }) => {
    if (buttons === 0) return;
    withController((controller) => {
      // The buttons are a bit mask: 1 is the left one alone, so left and right together (3) pan.
      if (buttons === 1 && !shiftKey) {
        controller.orbit(movementY * TURN, -movementX * TURN);
      } else {
        // Panning grows with distance, so that a drag feels alike near and far.
        const scale = PAN * controller.distance;
        controller.pan(movementX * scale, movementY * scale);
      }
    });
  });
  element.addEventListener(
    "wheel",
    (event) => {
      event.preventDefault();
      // A wheel step of 100 multiplies the distance by 1.1.
      withController((controller) => (controller.distance *= 1 + event.deltaY * WHEEL));
    },
    { passive: false },
  );
}
