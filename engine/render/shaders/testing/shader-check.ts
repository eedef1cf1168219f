import type { ShaderSources } from "../shader-source";
import type { MatrixProgram } from "./option-matrix";

/** Contexts of both versions with everything enabled that the shaders may ask for. */
export interface TestContexts {
  1: WebGLRenderingContext;
  2: WebGL2RenderingContext;
}

const EXTENSIONS = {
  1: ["OES_standard_derivatives", "EXT_shader_texture_lod"],
  2: ["OVR_multiview2", "WEBGL_clip_cull_distance"],
};

export function makeTestContexts(): TestContexts {
  const contexts = {
    1: document.createElement("canvas").getContext("webgl"),
    2: document.createElement("canvas").getContext("webgl2"),
  };
  for (const version of [1, 2] as const) {
    const gl = contexts[version];
    if (!gl) throw new Error(`This browser has no WebGL ${version}, which the shader tests need.`);
    const missing = EXTENSIONS[version].filter((name) => !gl.getExtension(name));
    if (missing.length > 0) throw new Error(`This browser's WebGL ${version} lacks ${missing.join(", ")}.`);
  }
  return contexts as TestContexts;
}

/** Compiles and links one program of the matrix; gives what went wrong, or nothing. */
export function checkMatrixProgram(contexts: TestContexts, { name, options, program }: MatrixProgram): string {
  const problem = checkShaders(contexts[options.webGlVersion === 1 ? 1 : 2], program.shader(options));
  return problem && `${name} program with ${JSON.stringify(options)}\n${problem}`;
}

export function checkShaders(gl: WebGLRenderingContext | WebGL2RenderingContext, sources: ShaderSources): string {
  const { program, problem } = linkShaders(gl, sources);
  gl.deleteProgram(program);
  return problem;
}

/** A linked program, or what kept it from linking. */
export function linkShaders(
  gl: WebGLRenderingContext | WebGL2RenderingContext,
  sources: ShaderSources,
): { program: WebGLProgram; problem: string } {
  const program = gl.createProgram();
  const shaders = [makeShader(gl, gl.VERTEX_SHADER, sources.vert), makeShader(gl, gl.FRAGMENT_SHADER, sources.frag)];
  for (const shader of shaders) gl.attachShader(program, shader);
  gl.linkProgram(program);
  const problems: string[] = [];
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
    shaders.forEach((shader, i) => {
      if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return;
      problems.push(failingLines(i === 0 ? sources.vert : sources.frag, gl.getShaderInfoLog(shader) ?? ""));
    });
    if (problems.length === 0) problems.push(`Linking failed: ${gl.getProgramInfoLog(program)}`);
  }
  for (const shader of shaders) gl.deleteShader(shader);
  return { program, problem: problems.join("\n") };
}

function makeShader(gl: WebGLRenderingContext | WebGL2RenderingContext, type: number, source: string): WebGLShader {
  const shader = gl.createShader(type)!;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  return shader;
}

/** Each error of a compiler's log with the line that it names and that line's neighbours. */
export function failingLines(source: string, log: string, neighbours = 3): string {
  const lines = source.split("\n");
  const errors = [...log.matchAll(/ERROR:\s*\d+:(\d+):.*/g)];
  if (errors.length === 0) return log;
  return errors
    .map(([message, number]) => {
      const failing = Number(number);
      const first = Math.max(1, failing - neighbours);
      const excerpt = lines.slice(first - 1, failing + neighbours).map((line, i) => {
        const mark = first + i === failing ? ">" : " ";
        return `${mark} ${String(first + i).padStart(4)}  ${line}`;
      });
      return `${message}\n${excerpt.join("\n")}`;
    })
    .join("\n\n");
}
