/*
 * Computes GLSL expressions on the GPU so that tests can compare plain numbers. The expression
 * becomes the fragment stage's closing statement, one point is drawn over a 1x1 float target, and
 * that pixel is read back. The context is made on the first call and shared by later ones, which
 * rely on its framebuffer and viewport staying set.
 */
import { DEFAULT_COMMON_OPTIONS, type ShaderOptions } from "../shader-options";
import { buildShaderSources, type ChunkResolver, type ChunkTable } from "../shader-source";
import { linkShaders } from "./shader-check";

let context: WebGL2RenderingContext | undefined;

/** Draws into a single pixel that keeps full floats. */
function onePixelContext(): WebGL2RenderingContext {
  const gl = document.createElement("canvas").getContext("webgl2");
  // WebGL 2 can't render to RGBA32F without this extension.
  if (!gl?.getExtension("EXT_color_buffer_float")) throw new Error("This browser can't draw into float textures.");
  const texture = gl.createTexture();
  gl.bindTexture(gl.TEXTURE_2D, texture);
  gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA32F, 1, 1);
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
  gl.viewport(0, 0, 1, 1);
  return gl;
}

/** Runs a vec4 expression over a chunk table on the GPU and gives its four numbers. */
export function evaluateShader(
  chunks: ChunkTable,
  expression: (resolve: ChunkResolver) => string,
  options: Partial<ShaderOptions> = {},
): number[] {
  const gl = (context ??= onePixelContext());
  const sources = buildShaderSources(
    { ...chunks, result: "out vec4 result;" },
    {
      // A point of size 1 at the clip-space centre covers the single pixel and needs no vertex
      // attributes.
      vert: () => "gl_PointSize = 1.0;\ngl_Position = vec4(0.0, 0.0, 0.0, 1.0);",
      frag: (resolve) => `${resolve("result")} = ${expression(resolve)};`,
    },
    { ...DEFAULT_COMMON_OPTIONS, ...options } as ShaderOptions,
  );
  const { program, problem } = linkShaders(gl, sources);
  if (problem) throw new Error(problem);
  gl.useProgram(program);
  gl.drawArrays(gl.POINTS, 0, 1);
  const pixel = new Float32Array(4);
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.FLOAT, pixel);
  gl.deleteProgram(program);
  return [...pixel];
}
