/*
 * Uploads the attributes and indices of geometries to the GPU and hands out the sets that draws
 * read. A request passes through the resource cache, which calls back to build a set or to free
 * it. Indices and unmorphed attributes are uploaded once per geometry, positions, normals and
 * tangents once per morph key, and a set only points at these buffers. A key's buffers may
 * therefore go only when no pair in use needs them, which the record of pairs decides. While a
 * geometry has buffers, its change events are followed and written into them.
 */
import { EventEmitter } from "../../core/event-emitter";
import type { TypedArray } from "../../core/functions";
import type { Attribute, ArrayAttribute, Geometry, KestrovaneGeometry } from "../../scene/geometry";
import { ResourceCache } from "../../core/resource-cache";
import { isWebGL2, type GLContext } from "./webgl-context";

export interface BufferAttribute {
  buffer: WebGLBuffer;
  numComponents: number;
  type: number;
  normalize: boolean;
  stride: number;
  offset: number;
}

/** The GPU buffers that one draw of a geometry reads, by attribute name. */
export interface BufferSet {
  /** Groups items that share the buffers when they are sorted. */
  readonly id: number;
  readonly attribs: Record<string, BufferAttribute>;
  /**
   * Null for a geometry without indices; `numElements` then counts vertices instead of indices.
   */
  readonly indices: WebGLBuffer | null;
  readonly elementType: number;
  readonly elementSize: number;
  readonly numElements: number;
}

type Attributes = Record<string, BufferAttribute>;

/** What all buffer sets of one geometry have in common. */
interface GeometryBuffers {
  indices: WebGLBuffer | null;
  elementType: number;
  elementSize: number;
  numElements: number;
  shared: Attributes;
  /** Positions, normals and tangents of each morph key; −1 stands for the geometry itself. */
  keys: Map<number, Attributes>;
  /** Pair k blends morph key k with key k + 1. */
  pairsInUse: Set<number>;
  stopFollowing: () => void;
}

interface SetKey {
  geometry: Geometry;
  morphIndex: number;
}

const MORPHED = ["position", "normal", "tangent"];

/**
 * Shared by all caches on the page, so ids don't repeat between them. It is raised before use,
 * which makes 1 the first id.
 */
let setCount = 0;

/** Shares the buffers of a geometry among all that draw it; neighbouring morph pairs share those of their common key. */
export class GeometryBufferCache extends EventEmitter {
  private readonly buffers = new Map<Geometry, GeometryBuffers>();
  private indicesReported = false;
  /**
   * Weak, so that a geometry that nothing else holds can be collected together with its keys.
   */
  private readonly setKeys = new WeakMap<Geometry, Map<number, SetKey>>();
  private readonly preloaded: [geometry: Geometry, morphIndex: number][] = [];
  private readonly cache = new ResourceCache<
    [owner: object, geometry: Geometry, morphIndex: number],
    BufferSet | null,
    SetKey
  >({
    key: (_owner, geometry, morphIndex) => this.setKey(geometry, morphIndex),
    create: (_owner, geometry, morphIndex) => this.create(geometry, morphIndex),
    release: (set: BufferSet | null, key: SetKey) => this.free(set, key),
  });

  constructor(private readonly gl: GLContext) {
    super();
  }

  get(owner: object, geometry: Geometry, morphIndex = -1): BufferSet | null {
    return this.cache.get(owner, geometry, morphIndex);
  }

  release(owner: object, geometry: Geometry, morphIndex = -1): void {
    this.cache.release(owner, geometry, morphIndex);
  }

  /** Whether a model is still coming. */
  get preloading(): boolean {
    return this.preloaded.length > 0;
  }

  /** Uploads a geometry that no mesh draws yet, and holds its buffers until `endPreloading`. */
  preload(geometry: KestrovaneGeometry): void {
    // Pair −1 is the unmorphed geometry. Three morph keys give the pairs −1, 0 and 1; with one key
    // or none the bound is 0 and only −1 is uploaded.
    for (let pair = -1; pair < Math.max(0, geometry.morphKeys.length - 1); pair++) {
      this.get(this, geometry, pair);
      this.preloaded.push([geometry, pair]);
    }
  }

  endPreloading(): void {
    // The list is emptied before the first release, so each hold is dropped once and a second call
    // finds nothing to do.
    for (const [geometry, pair] of this.preloaded.splice(0)) this.release(this, geometry, pair);
  }

  freeUnused(): void {
    this.cache.purge();
  }

  /** Frees every buffer at once; the cache stays in use. */
  override destroy(): void {
    // The holds end together with the cache's contents, so a later `endPreloading` must not
    // release them again.
    this.preloaded.length = 0;
    this.cache.destroy();
  }

  /**
   * Gives the same object each time for the same geometry and index, so that the pair can be
   * compared by identity.
   */
  private setKey(geometry: Geometry, morphIndex: number): SetKey {
    let keys = this.setKeys.get(geometry);
    if (!keys) this.setKeys.set(geometry, (keys = new Map()));
    let key = keys.get(morphIndex);
    if (!key) keys.set(morphIndex, (key = { geometry, morphIndex }));
    return key;
  }

  /**
   * Builds a set from buffers that are already there and uploads only what is lacking. A geometry
   * without attributes, or with indices that the device can't take, gives null before anything is
   * uploaded or followed.
   */
  private create(geometry: Geometry, morphIndex: number): BufferSet | null {
    if (Object.keys(geometry.attributes).length === 0 || !this.takesIndices(geometry)) return null;
    let buffers = this.buffers.get(geometry);
    if (!buffers) this.buffers.set(geometry, (buffers = this.open(geometry)));
    const { shared, indices, elementType, elementSize, numElements } = buffers;
    const attribs: Attributes = { ...shared, ...this.keyBuffers(geometry, buffers, morphIndex) };
    if (morphIndex >= 0) {
      buffers.pairsInUse.add(morphIndex);
      const next = this.keyBuffers(geometry, buffers, morphIndex + 1);
      // The second key's attributes get a prefix so that one draw can read both keys side by side.
      // Pair 0 has `position` from key 0 and `morphPosition` from key 1.
      for (const [name, attribute] of Object.entries(next))
        attribs[`morph${name[0].toUpperCase()}${name.slice(1)}`] = attribute;
    }
    this.emit("create", { geometry, morphIndex });
    return { id: ++setCount, attribs, indices, elementType, elementSize, numElements };
  }

  /**
   * WebGL 2 takes 32-bit indices as they are, while WebGL 1 needs an extension, which this request
   * also turns on. Geometries without indices pass. The error is logged once per cache, however
   * many geometries are refused.
   */
  private takesIndices({ indices }: Geometry): boolean {
    const { gl } = this;
    if (indices?.BYTES_PER_ELEMENT !== 4 || isWebGL2(gl) || gl.getExtension("OES_element_index_uint")) return true;
    if (!this.indicesReported)
      console.error("This device lacks OES_element_index_uint: meshes with 32-bit indices are left out.");
    this.indicesReported = true;
    return false;
  }

  /** Uploads what does not depend on a morph key, and follows the geometry. */
  private open(geometry: Geometry): GeometryBuffers {
    const { gl } = this;
    // Kept in a variable because `stopFollowing` has to pass the very listener that was added
    // here.
    const follow = (change: { property: string; morphIndex?: number }) => this.refresh(geometry, change);
    geometry.on("change", follow);
    const shared: Attributes = {};
    const count = vertexTotal(geometry);
    for (const [name, attribute] of Object.entries(geometry.attributes)) {
      if (!MORPHED.includes(name)) shared[name] = this.upload(attribute, count);
    }
    const { indices } = geometry;
    const elementSize = indices?.BYTES_PER_ELEMENT ?? 0;
    return {
      indices: indices ? this.uploadData(gl.ELEMENT_ARRAY_BUFFER, indices, gl.STATIC_DRAW) : null,
      elementType: elementSize === 1 ? gl.UNSIGNED_BYTE : elementSize === 2 ? gl.UNSIGNED_SHORT : gl.UNSIGNED_INT,
      elementSize,
      numElements: indices?.length ?? count,
      shared,
      keys: new Map(),
      pairsInUse: new Set(),
      stopFollowing: () => geometry.off("change", follow),
    };
  }

  /**
   * Uploads a key at its first use and returns the same record afterwards. A key is recorded even
   * when it has none of the three attributes, because `free` takes an empty key map as the sign
   * that no set of the geometry is left.
   */
  private keyBuffers(geometry: Geometry, buffers: GeometryBuffers, index: number): Attributes {
    let key = buffers.keys.get(index);
    if (key) return key;
    key = {};
    const source = keyAttributes(geometry, index);
    for (const name of MORPHED) if (source[name]) key[name] = this.upload(source[name], vertexTotal(geometry));
    buffers.keys.set(index, key);
    return key;
  }

  private upload(attribute: Attribute, vertexCount: number): BufferAttribute {
    const { gl } = this;
    // The attributes of decoded morph keys leave out members that have their default.
    const source: Partial<ArrayAttribute> = attribute.data ? attribute : spread(attribute.value, vertexCount);
    const { numComponents = 3, normalize = false, stride = 0, offset = 0, drawType = gl.STATIC_DRAW } = source;
    const data = source.data!;
    const buffer = this.uploadData(gl.ARRAY_BUFFER, data, drawType);
    return { buffer, numComponents, type: componentType(data), normalize, stride, offset };
  }

  private uploadData(
    target: number,
    data: TypedArray,
    usage: number,
    buffer: WebGLBuffer = this.gl.createBuffer(),
  ): WebGLBuffer {
    this.gl.bindBuffer(target, buffer);
    this.gl.bufferData(target, data as Float32Array<ArrayBuffer>, usage);
    return buffer;
  }

  /** Sends changed values into the buffers that are already there. */
  private refresh(geometry: Geometry, { property, morphIndex }: { property: string; morphIndex?: number }): void {
    const buffers = this.buffers.get(geometry);
    const index = property === "attributes" ? -1 : property === "morphKey" ? morphIndex : undefined;
    if (!buffers || index === undefined) return;
    this.refreshBuffers(buffers.shared, geometry.attributes);
    // A key that was never uploaded has no record, so nothing is written for it; `keyBuffers` will
    // read the current values when a set first needs it.
    this.refreshBuffers(buffers.keys.get(index) ?? {}, keyAttributes(geometry, index));
  }

  /**
   * Refills the existing buffer objects instead of creating new ones, so sets that were handed out
   * earlier stay valid and see the new data.
   */
  private refreshBuffers(attributes: Attributes, sources: Record<string, Attribute | undefined>): void {
    for (const [name, { buffer }] of Object.entries(attributes)) {
      const source = sources[name];
      if (source?.data)
        this.uploadData(this.gl.ARRAY_BUFFER, source.data, source.drawType ?? this.gl.STATIC_DRAW, buffer);
    }
  }

  /**
   * Deletes the keys that no other pair needs. Key k belongs to pairs k and k − 1: when pair 1
   * goes while pair 0 stays, key 1 is kept because pair 0 blends towards it, and key 2 is deleted.
   */
  private free(set: BufferSet | null, { geometry, morphIndex }: SetKey): void {
    const buffers = this.buffers.get(geometry);
    if (!set || !buffers) return;
    buffers.pairsInUse.delete(morphIndex);
    for (const index of [morphIndex, morphIndex + 1]) {
      if (buffers.pairsInUse.has(index) || buffers.pairsInUse.has(index - 1)) continue;
      this.deleteBuffers(buffers.keys.get(index));
      buffers.keys.delete(index);
    }
    // The unmorphed set counts here through its key −1, so an empty map means that no set is left.
    // Only then may the shared buffers and the listener go; the next request opens the geometry
    // afresh.
    if (buffers.keys.size === 0) {
      this.gl.deleteBuffer(buffers.indices);
      this.deleteBuffers(buffers.shared);
      buffers.stopFollowing();
      this.buffers.delete(geometry);
    }
    this.emit("release", { bufferInfo: set, geometry });
  }

  private deleteBuffers(attributes: Attributes = {}): void {
    for (const { buffer } of Object.values(attributes)) this.gl.deleteBuffer(buffer);
  }
}

function keyAttributes(geometry: Geometry, index: number): Record<string, Attribute | undefined> {
  if (index < 0) return geometry.attributes;
  // A morph may move the positions alone; without any normals its mesh would be black.
  return { normal: geometry.attributes["normal"], ...(geometry as KestrovaneGeometry).morphKeys[index]?.attributes };
}

/**
 * Counts vertices from the array's length: 12 numbers at 3 components are 4 vertices. Without
 * position data the count is 0, and constant attributes are then spread into empty arrays.
 */
function vertexTotal(geometry: Geometry): number {
  const position = geometry.attributes["position"];
  return position?.data ? position.data.length / position.numComponents : 0;
}

/** A value that is the same for every vertex, written out: vertex arrays keep no constants. */
function spread(value: ArrayLike<number>, vertexCount: number): ArrayAttribute {
  const data = new Float32Array(value.length * vertexCount);
  // The remainder repeats the value for each vertex: [1, 2, 3] for two vertices becomes [1, 2, 3,
  // 1, 2, 3].
  for (let i = 0; i < data.length; i++) data[i] = value[i % value.length];
  return { data, numComponents: value.length, normalize: false, stride: 0, offset: 0, drawType: 35044 };
}

/**
 * The array's class decides, not its element size, because signed and unsigned integers of the
 * same width need different types. Other classes, such as Float64Array, throw.
 */
function componentType(data: TypedArray): number {
  if (data instanceof Int8Array) return 0x1400;
  if (data instanceof Uint8Array || data instanceof Uint8ClampedArray) return 0x1401;
  if (data instanceof Int16Array) return 0x1402;
  if (data instanceof Uint16Array) return 0x1403;
  if (data instanceof Int32Array) return 0x1404;
  if (data instanceof Uint32Array) return 0x1405;
  if (data instanceof Float32Array) return 0x1406;
  throw new Error(`Vertex attributes can not be held in a ${data.constructor.name}; use 32-bit floats or integers.`);
}
