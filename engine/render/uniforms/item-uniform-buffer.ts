import type { ItemLayout } from "./item-layout";
import type { UniformRecord } from "./program-uniforms";

const FIRST_CAPACITY = 1 << 16;
/** Up to this many unchanged units are uploaded with changed ones around them: cheaper than another call. */
const GAP = 8;

/** Gives each drawn item a range of one uniform buffer, and sends the changed ranges once per frame. */
export class ItemUniformBuffer {
  private buffer: WebGLBuffer | null = null;
  private values: Float32Array;
  /** Alignment of a range's start, in floats. */
  private readonly unit: number;
  private changed: Uint8Array;
  private firstChanged = Infinity;
  private lastChanged = -1;
  private end = 0;
  /** Free ranges by their length in units. */
  private readonly free: number[][] = [];
  private grown = true;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.unit = Math.max(4, (gl.getParameter(gl.UNIFORM_BUFFER_OFFSET_ALIGNMENT) as number) / 4);
    this.values = new Float32Array(FIRST_CAPACITY);
    this.changed = new Uint8Array(FIRST_CAPACITY / this.unit);
  }

  /** Returns the first float of a range that holds `size` floats. */
  allocate(size: number): number {
    const units = Math.ceil(size / this.unit);
    const reused = this.free[units]?.pop();
    if (reused !== undefined) return reused;
    const offset = this.end;
    this.end += units * this.unit;
    if (this.end > this.values.length) this.grow();
    return offset;
  }

  release(offset: number, size: number): void {
    const units = Math.ceil(size / this.unit);
    (this.free[units] ??= []).push(offset);
  }

  /** Fills the range from the item's records; a later record wins. */
  write(offset: number, layout: ItemLayout, records: readonly (UniformRecord | null)[]): void {
    const { fields } = layout;
    for (let f = 0; f < fields.length; f++) {
      const field = fields[f];
      let value: unknown;
      for (let i = records.length - 1; i >= 0 && value === undefined; i--) value = records[i]?.[field.name];
      const start = offset + field.offset;
      if (value === undefined || value === null)
        this.values.fill(0, start, start + (field.columns - 1) * 4 + field.rows);
      else if (typeof value === "number") this.values[start] = value;
      else this.copy(start, value as ArrayLike<number>, field.columns, field.rows);
    }
    this.touch(offset, layout.size);
  }

  /** Writes one 4×4 matrix, for an item that only moved. */
  writeMatrix(offset: number, matrix: ArrayLike<number>): void {
    this.copy(offset, matrix, 4, 4);
    this.touch(offset, 16);
  }

  /** Sends what changed since the last call. */
  upload(): void {
    const { gl } = this;
    if (!this.grown && this.lastChanged < 0) return;
    gl.bindBuffer(gl.UNIFORM_BUFFER, (this.buffer ??= gl.createBuffer()));
    if (this.grown) gl.bufferData(gl.UNIFORM_BUFFER, this.values, gl.DYNAMIC_DRAW);
    else this.uploadRanges();
    this.changed.fill(0, Math.min(this.firstChanged, this.lastChanged + 1), this.lastChanged + 1);
    this.grown = false;
    this.firstChanged = Infinity;
    this.lastChanged = -1;
  }

  /** Makes an item's range the block that the program in use reads. */
  bind(offset: number, size: number): void {
    this.gl.bindBufferRange(this.gl.UNIFORM_BUFFER, 0, this.buffer, offset * 4, size * 4);
  }

  /** Deletes the GPU buffer and forgets all ranges, for a lost context or at the end. */
  destroy(): void {
    this.gl.deleteBuffer(this.buffer);
    this.buffer = null;
    this.grown = true;
    this.end = 0;
    this.free.length = 0;
  }

  private copy(start: number, value: ArrayLike<number>, columns: number, rows: number): void {
    const { values } = this;
    if (columns === 1 || rows === 4) {
      const count = Math.min(columns * rows, value.length);
      for (let i = 0; i < count; i++) values[start + i] = value[i];
      return;
    }
    for (let i = 0; i < columns * rows; i++) values[start + Math.floor(i / rows) * 4 + (i % rows)] = value[i];
  }

  private touch(offset: number, size: number): void {
    const first = Math.floor(offset / this.unit);
    const last = Math.floor((offset + size - 1) / this.unit);
    for (let unit = first; unit <= last; unit++) this.changed[unit] = 1;
    if (first < this.firstChanged) this.firstChanged = first;
    if (last > this.lastChanged) this.lastChanged = last;
  }

  private uploadRanges(): void {
    const { changed, lastChanged } = this;
    let start = this.firstChanged;
    let end = start;
    for (let unit = start + 1; unit <= lastChanged; unit++) {
      if (!changed[unit]) continue;
      if (unit - end > GAP) {
        this.uploadRange(start, end);
        start = unit;
      }
      end = unit;
    }
    this.uploadRange(start, end);
  }

  private uploadRange(first: number, last: number): void {
    const { gl, unit } = this;
    gl.bufferSubData(gl.UNIFORM_BUFFER, first * unit * 4, this.values, first * unit, (last - first + 1) * unit);
  }

  private grow(): void {
    const values = new Float32Array(Math.max(this.values.length * 2, this.end));
    values.set(this.values);
    this.values = values;
    const changed = new Uint8Array(Math.ceil(values.length / this.unit));
    changed.set(this.changed);
    this.changed = changed;
    this.grown = true;
  }
}
