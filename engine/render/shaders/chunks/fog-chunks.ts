/*
 * Builds a GLSL function that mixes a colour with the fog colour by the length of the view
 * position. The option picks one formula while the text is generated; a falsy option means "exp".
 */
import type { ChunkMaker, ChunkTable } from "../shader-source";

export const applyFog: ChunkMaker = (_stage, _index, options, resolve) => {
  const fog = resolve("fog");
  const amount = {
    linear: `beyond / (${fog}.end - ${fog}.start)`,
    exp: "1.0 - exp(-thickness)",
    exp2: "1.0 - exp(-thickness * thickness)",
  }[options.fog || "exp"];
  // In linear mode, start 10 and end 30 give a length of 20 the amount 10 / 20 = 0.5, before the
  // limits `min` and `max` apply.
  return `
vec3 applyFog(vec3 color) {
  float beyond = length(${resolve("viewPosition")}) - ${fog}.start;
  float thickness = ${fog}.density * max(beyond, 0.0);
  return mix(color, ${fog}.color, clamp(${amount}, ${fog}.min, ${fog}.max));
}`;
};

export const fogChunks: ChunkTable = {
  Fog: "struct Fog {\n  vec3 color;\n  float density;\n  float start;\n  float end;\n  float min;\n  float max;\n};",
  fog: { requires: "Fog", declare: "uniform Fog fog;" },
  applyFog,
};
