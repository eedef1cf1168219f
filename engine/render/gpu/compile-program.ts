import type { ItemLayout } from "../uniforms/item-layout";
import { makeProgramRecord, type ProgramRecord } from "./program-record";
import type { GLContext } from "./webgl-context";

const STAGES = ["VERTEX_SHADER", "FRAGMENT_SHADER"] as const;

/** Texts of the vertex and the fragment shader. */
export type ProgramSources = readonly [vertex: string, fragment: string];

export interface ProgramBuild {
  program: WebGLProgram;
  shaders: WebGLShader[];
}

/** Starts compiling; nothing waits for it yet, so that the driver can work on several programs at once. */
export function startProgram(gl: GLContext, sources: ProgramSources): ProgramBuild {
  const program = gl.createProgram()!;
  const shaders = sources.map((source, index) => {
    const shader = gl.createShader(gl[STAGES[index]])!;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
    return shader;
  });
  gl.linkProgram(program);
  return { program, shaders };
}

/** Waits for a program. One that failed gives null after `report` got a text for each error. */
export function finishProgram(
  gl: GLContext,
  { program, shaders }: ProgramBuild,
  report: (message: string) => void,
  itemLayout: ItemLayout | null = null,
): ProgramRecord | null {
  const linked = Boolean(gl.getProgramParameter(program, gl.LINK_STATUS));
  if (!linked && !gl.isContextLost()) reportFailure(gl, program, shaders, report);
  for (const shader of shaders) gl.deleteShader(shader);
  if (linked) return makeProgramRecord(gl, program, itemLayout);
  gl.deleteProgram(program);
  return null;
}

/**
 * Links a program of a vertex and a fragment source. Bad shader text gives null and a report
 * in which each error stands under its source line.
 */
export function compileProgram(gl: GLContext, sources: ProgramSources): ProgramRecord | null {
  return finishProgram(gl, startProgram(gl, sources), (message) => console.error(message));
}

function reportFailure(
  gl: GLContext,
  program: WebGLProgram,
  shaders: WebGLShader[],
  report: (message: string) => void,
): void {
  let compiled = true;
  shaders.forEach((shader, index) => {
    if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return;
    compiled = false;
    const log = gl.getShaderInfoLog(shader) ?? "";
    report(`Error compiling: ${STAGES[index]}:\n${log}\n${annotateSource(gl.getShaderSource(shader) ?? "", log)}`);
  });
  if (compiled) report(`Error in program linking: ${gl.getProgramInfoLog(program)}`);
}

/** The numbered source, with each entry of the compiler's log under the line that it names. */
function annotateSource(source: string, log: string): string {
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

/** Writes the report of a material program that failed, and its errors once more in colour. */
export function logShaderError(message: string): void {
  console.info(message);
  const errors = message.split("\n").filter((line) => line.toLowerCase().includes("error"));
  console.info(`%c${errors.map((line, i) => `${i + 1}. ${line}`).join("\n\n")}`, "color: #ff474c; font-weight: bold;");
}
