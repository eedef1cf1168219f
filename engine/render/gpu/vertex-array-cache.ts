import { EventEmitter } from "../../core/event-emitter";
import { ResourceCache } from "../../core/resource-cache";
import type { BufferSet } from "./geometry-buffer-cache";
import type { ProgramRecord } from "./program-record";
import { isWebGL2, type GLContext } from "./webgl-context";

export interface VertexArrayRecord {
  /** Groups items that share the vertex array when they are sorted. */
  readonly id: number;
  readonly vertexArrayObject: WebGLVertexArrayObject;
}

/** Vertex array calls of either WebGL version; null where WebGL 1 lacks the extension. */
export interface VertexArrays {
  create(): WebGLVertexArrayObject;
  bind(array: WebGLVertexArrayObject | null): void;
  delete(array: WebGLVertexArrayObject): void;
}

export function vertexArraysOf(gl: GLContext): VertexArrays | null {
  if (isWebGL2(gl)) {
    return {
      create: () => gl.createVertexArray(),
      bind: (array) => gl.bindVertexArray(array),
      delete: (array) => gl.deleteVertexArray(array),
    };
  }
  const extension = gl.getExtension("OES_vertex_array_object");
  return (
    extension && {
      create: () => extension.createVertexArrayOES()!,
      bind: (array) => extension.bindVertexArrayOES(array),
      delete: (array) => extension.deleteVertexArrayOES(array),
    }
  );
}

/** Feeds each of the program's attributes from the buffer of the same name. */
export function bindBuffers(gl: GLContext, program: ProgramRecord, set: BufferSet): void {
  for (const { name, location } of program.attributes) {
    const attribute = set.attribs[name];
    if (!attribute) {
      gl.disableVertexAttribArray(location);
      continue;
    }
    gl.bindBuffer(gl.ARRAY_BUFFER, attribute.buffer);
    gl.enableVertexAttribArray(location);
    gl.vertexAttribPointer(
      location,
      attribute.numComponents,
      attribute.type,
      attribute.normalize,
      attribute.stride,
      attribute.offset,
    );
  }
  gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, set.indices);
}

/** Undoes `bindBuffers`. An attribute that stays enabled fails every later draw once its buffer is deleted. */
export function unbindBuffers(gl: GLContext, program: ProgramRecord): void {
  for (const { location } of program.attributes) gl.disableVertexAttribArray(location);
}

let arrayCount = 0;

/** Vertex arrays by buffer set and attribute places, so that programs with the same attributes share them. */
export class VertexArrayCache extends EventEmitter {
  private readonly arrays: VertexArrays;
  private keys = new WeakMap<BufferSet, Map<string, object>>();
  private readonly cache = new ResourceCache<
    [owner: object, program: ProgramRecord | null, set: BufferSet | null],
    VertexArrayRecord | null
  >({
    key: (_owner, program, set) => this.keyOf(program, set),
    create: (owner, program, set) => (owner && program && set ? this.create(program, set) : null),
    release: (array: VertexArrayRecord | null) => this.free(array),
  });

  constructor(private readonly gl: GLContext) {
    super();
    this.arrays = vertexArraysOf(gl)!;
  }

  get(owner: object, program: ProgramRecord | null, set: BufferSet | null): VertexArrayRecord | null {
    return this.cache.get(owner, program, set);
  }

  release(owner: object, program: ProgramRecord | null, set: BufferSet | null): void {
    this.cache.release(owner, program, set);
  }

  freeUnused(): void {
    this.cache.purge();
  }

  /** Frees every vertex array at once; the cache stays in use. */
  override destroy(): void {
    this.cache.destroy();
    this.keys = new WeakMap();
  }

  private keyOf(program: ProgramRecord | null, set: BufferSet | null): unknown {
    if (!program || !set) return null;
    let keys = this.keys.get(set);
    if (!keys) this.keys.set(set, (keys = new Map()));
    let key = keys.get(program.attributeKey);
    if (!key) keys.set(program.attributeKey, (key = {}));
    return key;
  }

  private create(programInfo: ProgramRecord, bufferInfo: BufferSet): VertexArrayRecord {
    this.emit("create", { programInfo, bufferInfo });
    const vertexArrayObject = this.arrays.create();
    this.arrays.bind(vertexArrayObject);
    bindBuffers(this.gl, programInfo, bufferInfo);
    this.arrays.bind(null);
    return { id: ++arrayCount, vertexArrayObject };
  }

  private free(vertexArrayInfo: VertexArrayRecord | null): void {
    if (!vertexArrayInfo) return;
    this.arrays.delete(vertexArrayInfo.vertexArrayObject);
    this.emit("release", { vertexArrayInfo });
  }
}
