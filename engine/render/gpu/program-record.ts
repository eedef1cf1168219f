import type { ItemLayout } from "../uniforms/item-layout";
import { ProgramUniforms } from "../uniforms/program-uniforms";
import type { GLContext } from "./webgl-context";

export interface ProgramAttribute {
  name: string;
  location: number;
}

/** A linked program with what drawing needs to know of it. */
export interface ProgramRecord {
  /** Groups items that share the program when they are sorted. */
  readonly id: number;
  readonly program: WebGLProgram;
  readonly uniforms: ProgramUniforms;
  readonly attributes: readonly ProgramAttribute[];
  /** Equal for programs that read the same attributes from the same locations: they can share vertex arrays. */
  readonly attributeKey: string;
  /** The block with the drawn item's values; null when they are loose uniforms. */
  readonly itemLayout: ItemLayout | null;
}

let count = 0;

export function makeProgramRecord(
  gl: GLContext,
  program: WebGLProgram,
  itemLayout: ItemLayout | null = null,
): ProgramRecord {
  const attributes = readAttributes(gl, program);
  return {
    id: ++count,
    program,
    uniforms: new ProgramUniforms(gl, program),
    attributes,
    attributeKey: attributes.map(({ name, location }) => `${location}:${name}`).join(),
    itemLayout,
  };
}

function readAttributes(gl: GLContext, program: WebGLProgram): ProgramAttribute[] {
  const active = gl.getProgramParameter(program, gl.ACTIVE_ATTRIBUTES) as number;
  return Array.from({ length: active }, (_, i) => gl.getActiveAttrib(program, i)!.name)
    .map((name) => ({ name, location: gl.getAttribLocation(program, name) }))
    .filter(({ location }) => location >= 0) // built-in ones, such as the vertex index, have none
    .sort((a, b) => a.location - b.location);
}
