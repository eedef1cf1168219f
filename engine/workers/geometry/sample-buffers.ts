/** Buffers for tests, written as the asset service writes them. */

export const TETRAHEDRON = {
  positions: [0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1],
  indices: [0, 2, 1, 0, 1, 3, 0, 3, 2, 1, 2, 3],
  texcoords: [0, 0, 1, 0, 0, 1, 1, 1],
};

/**
 * Counted in 32-bit words, so 44 bytes; the header in makeFloatGeometry spells out as many.
 */
const HEADER_WORDS = 11;

/**
 * The alignment applies to where the data starts, not to its length.
 */
interface Section {
  data: ArrayBufferView;
  align: number;
}

/** Appends sections, each at a multiple of its alignment, and returns where each begins. */
function assemble(headerLength: number, sections: Section[]): { bytes: Uint8Array<ArrayBuffer>; offsets: number[] } {
  let end = headerLength;
  const offsets = sections.map(({ data, align }) => {
    // Rounds up to the next multiple: after 37 bytes, a section aligned to 4 starts at 40.
    const start = Math.ceil(end / align) * align;
    end = start + data.byteLength;
    return start;
  });
  // Gaps between sections hold blanks (32), while the header stays zero until the caller writes
  // it.
  const bytes = new Uint8Array(end).fill(32, headerLength);
  sections.forEach(({ data }, i) =>
    bytes.set(new Uint8Array(data.buffer, data.byteOffset, data.byteLength), offsets[i]),
  );
  return { bytes, offsets };
}

/**
 * Characters beyond ASCII take several bytes, but padded counts characters, so its alignment holds
 * for ASCII text only.
 */
const encode = (text: string): Uint8Array => new TextEncoder().encode(text);

/** Pads with blanks so that what follows starts at a multiple of four. */
const padded = (text: string, before = 0): Uint8Array =>
  encode(text + " ".repeat((4 - ((before + text.length) % 4)) % 4));

export function makeFloatGeometry(
  { positions, indices, texcoords }: { positions: number[]; indices: number[]; texcoords: number[] },
  path = "demo/geometry/shape",
): ArrayBuffer {
  // The 19 characters of the default path grow to 20, so the floats after the 44-byte header and
  // the id start at 64.
  const id = padded(path);
  // The header takes its byte lengths from this list, so both keep the same order.
  const sections = [
    new Float32Array(positions),
    new Float32Array(positions),
    new Uint32Array(indices),
    new Float32Array(texcoords),
  ];
  const header = Uint32Array.of(17, id.length, 0, ...sections.map(({ byteLength }) => byteLength), 0, 0, 0, 0);
  // No alignment is needed here, since each piece is a multiple of four bytes long.
  return assemble(
    0,
    [header, id, ...sections].map((data) => ({ data, align: 1 })),
  ).bytes.buffer;
}

/**
 * Positions are the stored 16-bit integers; translation and scale are what turns them into real
 * ones.
 */
export interface QuantizedInput {
  positions: number[];
  translation?: number[];
  scale?: number[];
  indices: number[];
  indexWidth?: 1 | 2 | 4;
  texcoordSets?: number[][];
  normals?: number[];
}

export function makeQuantizedGeometry(input: QuantizedInput): ArrayBuffer {
  const {
    positions,
    translation = [0, 0, 0],
    scale = [1, 1, 1],
    indices,
    indexWidth = 2,
    texcoordSets = [],
    normals = [],
  } = input;
  const IndexType = { 1: Uint8Array, 2: Uint16Array, 4: Uint32Array }[indexWidth];
  // The fixed part takes 36 bytes and each texture coordinate set 6 more, so two sets put the id
  // at 48.
  const idOffset = 36 + 6 * texcoordSets.length;
  const id = padded("demo/geometry/shape", idOffset);
  const sets = texcoordSets.map((set) => new Uint16Array(set));
  const position = new Uint16Array(positions);
  const normal = new Int8Array(normals);
  const index = new IndexType(indices);
  // Two translations, then two scales for each set, so that a stored 65535 becomes 1.
  const decodes = sets.flatMap(() => [0, 0, 1 / 65535, 1 / 65535]);
  // Normals may end at any byte, so the indices are aligned to their own width. Absent normals
  // make a section of zero bytes.
  const { bytes, offsets } = assemble(idOffset, [
    { data: id, align: 1 },
    { data: new Float32Array([...translation, ...scale, ...decodes]), align: 4 },
    { data: position, align: 1 },
    ...sets.map((data) => ({ data, align: 1 })),
    { data: normal, align: 1 },
    { data: index, align: indexWidth },
  ]);
  const view = new DataView(bytes.buffer);
  // The last offset is where the indices begin. It is known only once the sections are laid out,
  // which is why the header is written afterwards.
  const words = [1, id.length, 0, idOffset, offsets.at(-1)!, position.byteLength, normal.byteLength, index.byteLength];
  words.forEach((word, i) => view.setUint32(4 * i, word, true));
  view.setUint16(32, 24, true);
  view.setUint8(34, indexWidth);
  view.setUint8(35, sets.length);
  // Only the first four bytes of each six-byte record are set; the other two stay zero.
  sets.forEach(({ byteLength }, set) => view.setUint32(36 + 6 * set, byteLength, true));
  return bytes.buffer;
}

export function makeFloatMorph(times: number[], keys: number[][]): ArrayBuffer {
  const id = padded("demo/morphs/beat");
  const text = padded(JSON.stringify(times));
  // One list of positions for each time, joined in the order of the times.
  const positions = new Float32Array(keys.flat());
  const header = new Uint32Array(HEADER_WORDS);
  header.set([17, id.length, text.length, positions.byteLength]);
  return assemble(
    0,
    [header, id, text, positions].map((data) => ({ data, align: 1 })),
  ).bytes.buffer;
}

export function makeQuantizedMorph(
  times: number[],
  keys: number[][],
  translation: number[],
  scale: number[],
): ArrayBuffer {
  const id = padded("demo/morphs/beat", 36);
  // Here the times sit under "keys" in an object, whereas makeFloatMorph writes a bare array.
  const text = padded(JSON.stringify({ keys: times }));
  // Each key gets its own copy of the same translation and scale, 24 bytes.
  const decode = new Float32Array(keys.flatMap(() => [...translation, ...scale]));
  const positions = new Uint16Array(keys.flat());
  const { bytes } = assemble(
    36,
    [id, text, decode, positions].map((data) => ({ data, align: 1 })),
  );
  const view = new DataView(bytes.buffer);
  const words = [1, id.length, text.length, 36, 0, positions.byteLength, 0, 0];
  words.forEach((word, i) => view.setUint32(4 * i, word, true));
  // The field has 16 bits, so it can count the bytes of at most 2730 keys.
  view.setUint16(32, decode.byteLength, true);
  return bytes.buffer;
}

/** Copies of a file with bytes changed, cut off or blown up, the same in every run. */
export function* damage(original: ArrayBuffer, count: number): Generator<ArrayBuffer> {
  // The fixed seed makes the sequence repeat. Adding or reordering calls of random changes all the
  // copies that follow.
  let state = 7;
  const random = (below: number): number => {
    state = (state * 48271) % 2147483647;
    return state % below;
  };
  for (let copy = 0; copy < count; copy++) {
    // Every fourth copy, starting with the first, is cut to a random length that may be 0.
    const length = copy % 4 === 0 ? random(original.byteLength) : original.byteLength;
    const bytes = new Uint8Array(original.slice(0, length));
    const view = new DataView(bytes.buffer);
    // Most faults go into the header, where lengths and counts stand.
    for (let fault = random(3); fault >= 0 && length > 64; fault--) {
      // Both ranges leave room for a write of four bytes: the first ends before length - 4, and
      // the second relies on the length being above 64.
      const at = random(copy % 3 === 0 ? length - 4 : 60);
      if (random(2) === 0) view.setUint32(at, [0, 1, 0xffffffff, 0x7fffffff, random(2 ** 31)][random(5)], true);
      else bytes[at] = random(256);
    }
    yield bytes.buffer;
  }
}
