/*
 * Supplies texture coordinates for meshes and point sprites, and the pixel size of sprites. The
 * same chunk name means different things by stage: the vertex stage computes a value from
 * attributes, the fragment stage reads the varying that carries it. Sprites break this pattern for
 * coordinates, since theirs come from gl_PointCoord in the fragment stage.
 */
import { KESTROVANE_PARTICLE_SCALE, KESTROVANE_SCENE_SCALE } from "../../../core/constants";
import { attributeChunk, uniformChunks, varyingChunk } from "../chunk-factories";
import { floatString } from "../float-string";
import type { ShaderOptions } from "../shader-options";
import { type ChunkMaker, type ChunkResolver, type ChunkTable, ShaderStage } from "../shader-source";
import { pointSpriteTransform } from "../texture-layer-blends";
import { vertexTexCoord } from "./vertex-chunks";

/**
 * The name is a parameter because a program may need both the plain and the flipped coordinate;
 * each gets its own variable and its own copy of the transform.
 */
function spriteCoordinate(name: string, options: ShaderOptions, resolve: ChunkResolver): string {
  return `vec2 ${name} = gl_PointCoord;\n${pointSpriteTransform(options, resolve, name)}`;
}

const texCoord: ChunkMaker = (stage, _index, options, resolve) => {
  if (stage === ShaderStage.vert) return { main: `vec2 texCoord = ${vertexTexCoord(options.quantizedUVs, resolve)};` };
  // A mesh needs no statement here, only the name of the interpolated value.
  if (options.topology !== "points") return { symbol: resolve("vTexCoord") };
  return { symbol: "pointTexCoord", main: spriteCoordinate("pointTexCoord", options, resolve) };
};

const flippedTexCoord: ChunkMaker = (stage, _index, options, resolve) => {
  if (stage === ShaderStage.vert) {
    const coordinate = resolve("texCoord");
    // Turns v over for images stored bottom row first: 0.25 becomes 0.75.
    return { main: `vec2 flippedTexCoord = vec2(${coordinate}.x, 1.0 - ${coordinate}.y);` };
  }
  if (options.topology !== "points") return { symbol: resolve("vFlippedTexCoord") };
  const name = "flippedPointTexCoord";
  // The flip follows the sprite transform. Flipping first would make the transform act on mirrored
  // coordinates.
  return { symbol: name, main: [spriteCoordinate(name, options, resolve), `${name}.y = 1.0 - ${name}.y;`] };
};

/** A function of the sprite's rotation, worked out per vertex and carried to the fragment. */
export function pointRotationChunks(name: string, expression: (angle: string) => string): ChunkTable {
  // Builds the varying's name from the chunk's, so cosPointRotation travels as vCosPointRotation.
  const varying = `v${name.charAt(0).toUpperCase()}${name.slice(1)}`;
  return {
    [varying]: varyingChunk("float", name),
    // A point has a single vertex, so the varying reaches its fragments unchanged and the
    // trigonometry runs once per sprite rather than once per pixel.
    [name]: (stage, _index, _options, resolve) => ({
      symbol: stage === ShaderStage.frag ? resolve(varying) : expression(resolve("attr:uvRotate")),
    }),
  };
}

/** Texture coordinates, of sprites too. */
export const pointUVChunks: ChunkTable = {
  "attr:uvTranslate": attributeChunk("vec2", "uvTranslate"),
  "attr:uvRotate": attributeChunk("float", "uvRotate"),
  ...uniformChunks({ pointUVScale: "vec2" }),
  vUvTranslate: varyingChunk("vec2", "uvTranslate"),
  uvTranslate: (stage, _index, _options, resolve) => ({
    symbol: resolve(stage === ShaderStage.frag ? "vUvTranslate" : "attr:uvTranslate"),
  }),
  texCoord,
  vFlippedTexCoord: varyingChunk("vec2", "flippedTexCoord"),
  flippedTexCoord,
  ...pointRotationChunks("cosPointRotation", (angle) => `cos(${angle})`),
  ...pointRotationChunks("sinPointRotation", (angle) => `sin(${angle})`),
};

/** The size of a sprite in pixels. */
export const glPointSize: ChunkMaker = (_stage, _index, options, resolve) => {
  // With perspective the size falls with the distance from the camera: twice as far gives half the
  // size. Without it, distance plays no part.
  const size = resolve("pointSize");
  const distanceScale = floatString(20 * KESTROVANE_SCENE_SCALE);
  const main = [
    `float glPointSize = ${size}${options.perspectivePoints ? ` * ${distanceScale} / length(${resolve("viewPosition")})` : ""};`,
  ];
  if (options.scaleAttr) main.push(`glPointSize *= ${resolve("attr:scale")};`);
  // The size is relative to the screen's height until this product turns it into pixels. The clamp
  // has to come last, because it limits pixels; a maximum of 63.7 is floored to 63.
  main.push(
    `glPointSize *= ${floatString(KESTROVANE_PARTICLE_SCALE)} * ${resolve("screenResolution")}.y;`,
    `glPointSize = clamp(glPointSize, 0.0, ${floatString(Math.floor(options.maxPointSize))});`,
  );
  return { main };
};

export const pointSizeChunks: ChunkTable = {
  "attr:scale": attributeChunk("float", "scale"),
  ...uniformChunks({ pointSize: "float" }),
  glPointSize,
};
