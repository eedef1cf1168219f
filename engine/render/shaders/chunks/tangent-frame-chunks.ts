/*
 * Produces the matrix whose columns are tangent, bitangent and normal, by the cheapest route the
 * geometry allows. Sprites take the camera's axes; meshes with tangents and normals build the
 * frame per vertex and interpolate it; the rest derive it per fragment from screen-space
 * derivatives. The vertex stage serves only the second route, so it demands tangents.
 */
import { varyingChunk } from "../chunk-factories";
import { pointRotationChunks } from "./point-chunks";
import { type ChunkMaker, type ChunkRecord, type ChunkResolver, type ChunkTable, ShaderStage } from "../shader-source";

/** A sprite's frame is the camera's, with y pointing down like its image rows, rotated about the world's z axis. */
function spriteFrame(uvRotate: boolean, resolve: ChunkResolver): ChunkRecord {
  const view = resolve("viewMatrixInverse");
  // The first three columns of the inverse view matrix are the camera's axes in world space; its z
  // axis points from the scene back to the viewer and becomes the normal.
  const main = [`mat3 TBN = mat3(${view}[0].xyz, ${view}[1].xyz, ${view}[2].xyz);`];
  if (uvRotate) {
    const cos = resolve("cosPointNegRotation");
    const sin = resolve("sinPointNegRotation");
    // GLSL fills matrices by column, and multiplying from the left turns each axis of the frame.
    // The sine and cosine are of the negated angle: at 90 degrees they are -1 and 0, and the x
    // axis turns to -y.
    main.push(`TBN = mat3(${cos}, ${sin}, 0.0, -${sin}, ${cos}, 0.0, 0.0, 0.0, 1.0) * TBN;`);
  }
  main.push("TBN[1] = -TBN[1];");
  return { main };
}

/** Without tangents the frame follows from how position and texture coordinate change between neighbouring pixels. */
function derivedFrame(normals: boolean, resolve: ChunkResolver): ChunkRecord {
  const position = resolve("worldPosition");
  const uv = resolve("texCoord");
  // With uvDx (0.01, 0) and uvDy (0, 0.01) the area is 0.0001 and the tangent runs along
  // positionDx. The sign keeps it right where the texture is mirrored. A zero area would make the
  // tangent zero, which can't be normalised, hence the substitute coordinates. Subtracting the
  // normal's share makes the tangent perpendicular to it.
  return {
    requires: "extStandardDerivatives",
    main: `
vec3 positionDx = dFdx(${position});
vec3 positionDy = dFdy(${position});
vec2 uvDx = dFdx(${uv});
vec2 uvDy = dFdy(${uv});
float uvArea = uvDx.x * uvDy.y - uvDy.x * uvDx.y;
if (abs(uvArea) < 1e-16) {
  // No usable texture coordinate here: let it follow the screen.
  uvDx = vec2(1.0, 0.0);
  uvDy = vec2(0.0, 1.0);
  uvArea = 1.0;
}
vec3 frameNormal = ${normals ? resolve("normal") : "normalize(cross(positionDx, positionDy))"};
vec3 frameTangent = (uvDy.y * positionDx - uvDx.y * positionDy) * sign(uvArea);
frameTangent = normalize(frameTangent - frameNormal * dot(frameNormal, frameTangent));
mat3 TBN = mat3(frameTangent, cross(frameNormal, frameTangent), frameNormal);`,
  };
}

/** Tangent, bitangent and normal in world space. */
export const TBN: ChunkMaker = (stage, _index, options, resolve) => {
  if (stage === ShaderStage.vert) {
    // Derivatives exist only in the fragment stage, so there is nothing to fall back on. The error
    // comes while the source is written, before compilation.
    if (!options.tangents) {
      throw new Error("Unable to compute TBN matrix in vertex shader without geometry tangents.");
    }
    const normal = resolve("normal");
    // The tangent chunk is still in model space, so it is moved to world space here; w is 0.0 to
    // leave translation out.
    const tangent = `(${resolve("modelMatrix")} * vec4(${resolve("tangent")}, 0.0)).xyz`;
    return {
      main: [
        `vec3 worldTangent = normalize(${tangent});`,
        `mat3 TBN = mat3(worldTangent, cross(${normal}, worldTangent), ${normal});`,
      ],
    };
  }
  if (options.topology === "points") return spriteFrame(options.uvRotate, resolve);
  // Checking tangents before asking for vTBN also keeps the vertex stage from reaching its error.
  if (options.tangents && options.normals) {
    const frame = resolve("vTBN");
    // Interpolation shortens the columns, so each is normalised by itself; they are not made
    // perpendicular again.
    return { main: `mat3 TBN = mat3(normalize(${frame}[0]), normalize(${frame}[1]), normalize(${frame}[2]));` };
  }
  return derivedFrame(options.normals, resolve);
};

export const tangentFrameChunks: ChunkTable = {
  ...pointRotationChunks("cosPointNegRotation", (angle) => `cos(-${angle})`),
  ...pointRotationChunks("sinPointNegRotation", (angle) => `sin(-${angle})`),
  vTBN: varyingChunk("mat3", "TBN"),
  TBN,
};
