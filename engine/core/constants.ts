/** Tolerance of the math helpers. */
export const EPSILON = 0.000001;

/** Bound for distances without a limit: 2^127, half of the range of single precision. */
export const MAX_FLOAT32 = 1.70141185e38;

/** From story units (centimetres) to engine units. */
export const KESTROVANE_SCENE_SCALE = 0.01;

/** Scale of particle point sizes. */
export const KESTROVANE_PARTICLE_SCALE = 0.001;

/** Whether particle systems are simulated in the "simulation" worker instead of the main thread. */
export const PARTICLE_WORKERS = false as boolean;

/** Largest particle simulation step in milliseconds. */
export const MAX_SIMULATION_TICK = 40;

/** Default for the largest step of the animation player in milliseconds. */
export const MAX_ANIMATION_TICK = 300;

/** Whether compressed texture files are tried before plain images. */
export const ENABLE_COMPRESSED_TEXTURES = true as boolean;

/** Tone mapping of a chapter whose light libraries name none. */
export const DEFAULT_TONE_MAP_MODE = "granTurismo";

export interface EngineSettings {
  highlightContrast: number;
  highlightBrightness: number;
  highlightSaturation: number;
  highlightTintColor: number[];
}

/** The look of selected objects; the engine's one mutable settings record. */
export const KESTROVANE_ENGINE_SETTINGS: EngineSettings = {
  highlightContrast: -0.5,
  highlightBrightness: 0.15,
  highlightSaturation: -1,
  highlightTintColor: [0, 0.8, 1],
};
