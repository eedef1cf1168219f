import { makeProgramRecord, type ProgramRecord } from "./program-record";
import type { GLContext } from "./webgl-context";

const STAGES = ["VERTEX_SHADER", "FRAGMENT_SHADER"] as const;

/**
 * Links a program of a vertex and a fragment source. Bad shader text gives null and a report
 * in which each error stands under its source line.
 */
export function compileProgram(gl: GLContext, sources: readonly [string, string]): ProgramRecord | null {
  const shaders = sources.map((source, index) => {
    const shader = gl.createShader(gl[STAGES[index]])!;
    gl.shaderSource(shader, source);
    gl.compileShader(shader); // the status is read after linking, so that the driver can work on both stages at once
    return shader;
  });
  const program = gl.createProgram()!;
  for (const shader of shaders) gl.attachShader(program, shader);
  gl.linkProgram(program);
  if (gl.getProgramParameter(program, gl.LINK_STATUS)) return makeProgramRecord(gl, program);
  if (!gl.isContextLost()) reportFailure(gl, program, shaders);
  for (const shader of shaders) gl.deleteShader(shader);
  gl.deleteProgram(program);
  return null;
}

function reportFailure(gl: GLContext, program: WebGLProgram, shaders: WebGLShader[]): void {
  let compiled = true;
  shaders.forEach((shader, index) => {
    if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return;
    compiled = false;
    const log = gl.getShaderInfoLog(shader) ?? "";
    console.error(
      `Error compiling: ${STAGES[index]}:\n${log}\n${annotateSource(gl.getShaderSource(shader) ?? "", log)}`,
    );
  });
  if (compiled) console.error(`Error in program linking: ${gl.getProgramInfoLog(program)}`);
}

/** The numbered source, with each entry of the compiler's log under the line that it names. */
export function annotateSource(source: string, log: string): string {
  const matches = [...log.matchAll(/ERROR:\s*\d+:(\d+)/gi)];
  const errors = new Map<number, string>();
  matches.forEach((match, i) => errors.set(Number(match[1]), log.slice(match.index, matches[i + 1]?.index)));
  return source
    .split("\n")
    .map((line, i) => {
      const error = errors.get(i + 1);
      return `${i + 1}: ${line}${error === undefined ? "" : `\n\n^^^ ${error}`}`;
    })
    .join("\n");
}

/** Writes what the WebGL helper reports for a material program that failed to build. */
export function logShaderError(message: string): void {
  console.info(message);
  const errors = message.split("\n").filter((line) => line.toLowerCase().includes("error"));
  console.info(`%c${errors.map((line, i) => `${i + 1}. ${line}`).join("\n\n")}`, "color: #ff474c; font-weight: bold;");
}
