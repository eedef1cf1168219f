import type { BufferSet } from "./gpu/geometry-buffer-cache";
import type { GLStateTracker } from "./gpu/gl-state-tracker";
import type { ProgramRecord } from "./gpu/program-record";
import { TextureUnits, type UniformRecord } from "./uniforms/program-uniforms";
import { bindBuffers, unbindBuffers, vertexArraysOf, type VertexArrayRecord } from "./gpu/vertex-array-cache";
import type { GLContext } from "./gpu/webgl-context";

/** What the draw function needs of a member of its list. */
export interface DrawableItem {
  programInfo: ProgramRecord | null;
  bufferInfo: BufferSet | null;
  vertexArrayInfo: VertexArrayRecord | null;
  /** A value in a later record overrides the same one in an earlier record. */
  uniforms: readonly (UniformRecord | null)[];
  clockwise: boolean;
  /** Element range; without one everything is drawn. */
  drawCount?: number;
  drawOffset?: number;
  drawMode: number;
  /** Offset of the item's values in the item uniform buffer, for programs that read from it. */
  uniformOffset?: number;
}

export type ItemDraw<T, A, B> = (item: T, program: ProgramRecord, buffers: BufferSet, first: A, second: B) => void;

type Overrides<T> = {
  [K in "programInfo" | "bufferInfo" | "vertexArrayInfo" | "uniforms" | "clockwise"]?:
    DrawableItem[K] | ((item: T) => DrawableItem[K]);
};

export interface DrawOptions<T, A, B> extends Overrides<T> {
  /** Runs before each draw, with the item's program and buffers in place. */
  beforeRender?: ItemDraw<T, A, B>;
  glState?: GLStateTracker | GLContext;
  /** Binds the range of the item uniform buffer that belongs to an item. */
  itemUniforms?: { bind(offset: number, size: number): void } | null;
}

/** Draws a list with uniform records for all items. `first` and `second` are passed to each item's callbacks. */
export type DrawFunction<T, A = undefined, B = undefined> = (
  list: readonly T[],
  records?: readonly UniformRecord[],
  first?: A,
  second?: B,
) => void;

const OVERRIDABLE = ["programInfo", "bufferInfo", "vertexArrayInfo", "uniforms", "clockwise"] as const;
const NO_RECORDS: readonly UniformRecord[] = [];

/** Draws a list with as few state changes as its order allows. */
export function makeDrawFunction<T extends DrawableItem, A = undefined, B = undefined>(
  gl: GLContext,
  drawItem: ItemDraw<T, A, B>,
  options: DrawOptions<T, A, B> = {},
): DrawFunction<T, A, B> {
  const { beforeRender, glState = gl, itemUniforms } = options;
  const arrays = vertexArraysOf(gl);
  const units = new TextureUnits(gl);
  const resolve = makeResolver(options);

  return (list, records = NO_RECORDS, first, second) => {
    let program: ProgramRecord | null = null;
    let buffers: BufferSet | null = null;
    let array: VertexArrayRecord | null = null;
    /** The program whose attributes are bound outside any vertex array. */
    let fed: ProgramRecord | null = null;
    let clockwise = false;
    glState.frontFace(gl.CCW);
    units.forget();

    for (let i = 0; i < list.length; i++) {
      const item = list[i];
      const drawn = resolve ? resolve(item) : item;
      const nextProgram = drawn.programInfo;
      const nextBuffers = drawn.bufferInfo;
      if (!nextProgram || !nextBuffers) continue;
      const programChanged = nextProgram !== program;
      if (programChanged) {
        program = nextProgram;
        glState.useProgram(program.program);
        program.uniforms.applyShared(records, units);
      }
      if (drawn.clockwise !== clockwise) {
        clockwise = drawn.clockwise;
        glState.frontFace(clockwise ? gl.CW : gl.CCW);
      }
      const nextArray = drawn.vertexArrayInfo;
      if (nextArray && arrays && nextProgram === item.programInfo) {
        if (nextArray !== array) arrays.bind(nextArray.vertexArrayObject);
        array = nextArray;
        buffers = null;
      } else if (programChanged || nextBuffers !== buffers) {
        if (array) arrays!.bind(null);
        array = null;
        if (fed && fed !== nextProgram) unbindBuffers(gl, fed);
        bindBuffers(gl, nextProgram, nextBuffers);
        fed = nextProgram;
        buffers = nextBuffers;
      }
      beforeRender?.(item, nextProgram, nextBuffers, first as A, second as B);
      if (nextProgram.itemLayout) itemUniforms?.bind(drawn.uniformOffset!, nextProgram.itemLayout.size);
      if (nextProgram.uniforms.own.length > 0) nextProgram.uniforms.applyOwn(drawn.uniforms, records, units);
      drawItem(item, nextProgram, nextBuffers, first as A, second as B);
    }
    if (array) arrays!.bind(null);
    if (fed) unbindBuffers(gl, fed);
  };
}

/** Returns a function that applies the overrides to a reused copy of an item, or null if there are no overrides. */
function makeResolver<T extends DrawableItem, A, B>(options: DrawOptions<T, A, B>): ((item: T) => DrawableItem) | null {
  const names = OVERRIDABLE.filter((name) => options[name] !== undefined);
  if (names.length === 0) return null;
  const scratch = {} as Record<string, unknown>;
  return (item) => {
    for (const name of OVERRIDABLE) scratch[name] = item[name];
    for (const name of names) {
      const value = options[name];
      scratch[name] = typeof value === "function" ? value(item) : value;
    }
    scratch["uniformOffset"] = item.uniformOffset;
    return scratch as unknown as DrawableItem;
  };
}

/** Draws the item's range of its buffers, or all of them when it names none. */
export function drawItemRange(gl: GLContext, item: DrawableItem, buffers: BufferSet): void {
  const { drawCount = buffers.numElements, drawOffset = 0 } = item;
  if (drawCount === 0) return;
  if (buffers.indices) gl.drawElements(item.drawMode, drawCount, buffers.elementType, drawOffset * buffers.elementSize);
  else gl.drawArrays(item.drawMode, drawOffset, drawCount);
}

/** A draw function that draws each item's range. */
export function makeBufferDrawFunction<T extends DrawableItem, A = undefined, B = undefined>(
  gl: GLContext,
  options: DrawOptions<T, A, B> = {},
): DrawFunction<T, A, B> {
  return makeDrawFunction<T, A, B>(gl, (item, _program, buffers) => drawItemRange(gl, item, buffers), options);
}
