/**
 * Everything outside the engine counts in model units (centimetres), the engine in scene units of a metre. The
 * engine's own constant can't stand here: files that load with the first screen don't import its code.
 */
export const SCENE_SCALE = 0.01;

export const MODEL_SCALE = 1 / SCENE_SCALE;

export const DEGREE = Math.PI / 180;

/** One frame at 60 Hz, in milliseconds. */
export const FRAME_INTERVAL_MS = 1000 / 60;
