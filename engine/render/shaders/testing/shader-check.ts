/*
 * Compiles and links shader sources in real WebGL contexts and turns failures into readable text.
 * Linking is split in two: starting it issues the GL calls without asking for a result, and
 * finish() asks for the link status, which waits for the compiler. Logs are read just for programs
 * that failed, and their errors are shown with the source lines around them.
 */
import type { ShaderSources } from "../shader-source";
import type { MatrixProgram } from "./option-matrix";

type GLContext = WebGLRenderingContext | WebGL2RenderingContext;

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
    // getExtension also enables what it finds, so this check is what turns the extensions on for
    // later compiles.
    const missing = EXTENSIONS[version].filter((name) => !gl.getExtension(name));
    if (missing.length > 0) throw new Error(`This browser's WebGL ${version} lacks ${missing.join(", ")}.`);
  }
  return contexts as TestContexts;
}

/** Compiles and links programs of the matrix; gives what went wrong with each that failed. */
export function checkMatrixPrograms(contexts: TestContexts, programs: readonly MatrixProgram[]): string[] {
  // All are started before the first is asked for its result, so that the browser can compile them side by side.
  const started = programs.map(({ options, program }) =>
    startLinking(contexts[options.webGlVersion === 1 ? 1 : 2], program.shader(options)),
  );
  return started.flatMap(({ finish }, i) => {
    const { program, problem } = finish();
    // A program belongs to the context that made it, so the version must select the same context
    // as at the start.
    contexts[programs[i].options.webGlVersion === 1 ? 1 : 2].deleteProgram(program);
    return problem ? [`${programs[i].name} program with ${JSON.stringify(programs[i].options)}\n${problem}`] : [];
  });
}

interface LinkResult {
  program: WebGLProgram;
  /** What kept it from linking; empty when nothing did. */
  problem: string;
}

export function linkShaders(gl: GLContext, sources: ShaderSources): LinkResult {
  return startLinking(gl, sources).finish();
}

function startLinking(gl: GLContext, sources: ShaderSources): { finish: () => LinkResult } {
  const program = gl.createProgram();
  const shaders = [makeShader(gl, gl.VERTEX_SHADER, sources.vert), makeShader(gl, gl.FRAGMENT_SHADER, sources.frag)];
  for (const shader of shaders) gl.attachShader(program, shader);
  gl.linkProgram(program);
  return {
    finish() {
      // The link status covers compile errors too, because a program with a shader that didn't
      // compile can't link.
      const problem = gl.getProgramParameter(program, gl.LINK_STATUS)
        ? ""
        : describeFailure(gl, program, shaders, sources);
      // Comes after describeFailure, which still needs the shaders' status and logs. An attached
      // shader is merely marked here and goes away with its program.
      for (const shader of shaders) gl.deleteShader(shader);
      return { program, problem };
    },
  };
}

function describeFailure(gl: GLContext, program: WebGLProgram, shaders: WebGLShader[], sources: ShaderSources): string {
  const problems = shaders.flatMap((shader, i) =>
    gl.getShaderParameter(shader, gl.COMPILE_STATUS)
      ? []
      : [failingLines(i === 0 ? sources.vert : sources.frag, gl.getShaderInfoLog(shader) ?? "")],
  );
  // When both shaders compiled, the fault lies between the stages, such as mismatched varyings,
  // and the program's own log tells it.
  return problems.join("\n") || `Linking failed: ${gl.getProgramInfoLog(program)}`;
}

function makeShader(gl: GLContext, type: number, source: string): WebGLShader {
  const shader = gl.createShader(type)!;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  return shader;
}

/** Each error of a compiler's log with the line that it names and that line's neighbours. */
export function failingLines(source: string, log: string, neighbours = 3): string {
  const lines = source.split("\n");
  // In "ERROR: 0:3: ..." the first number is the source string and the second the line, counted
  // from 1.
  const errors = [...log.matchAll(/ERROR:\s*\d+:(\d+):.*/g)];
  // Logs in another format are returned whole, so their message isn't lost.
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
