/**
 * Reads little-endian numbers, text and typed sections from one binary buffer, comparing each
 * range with the buffer's length first. Sections are views that share the buffer's memory, so a
 * write through one shows in the buffer. For sections that lie back to back a cursor keeps the
 * running offset, so they must be taken in the order in which they are stored.
 */
export type SectionArray = Int8Array | Uint8Array | Uint16Array | Uint32Array | Float32Array;

interface SectionType<T extends SectionArray> {
  new (buffer: ArrayBuffer, offset: number, length: number): T;
  readonly BYTES_PER_ELEMENT: number;
}

/** Reads a binary asset; whatever its header claims is checked before anything is made from it. */
export class AssetReader {
  private readonly view: DataView;

  constructor(
    private readonly buffer: ArrayBuffer,
    /** How errors begin: the kind of asset and its id. */
    readonly subject: string,
  ) {
    // This comes before the DataView, whose own TypeError wouldn't name the asset.
    if (!(buffer instanceof ArrayBuffer)) throw new Error(`${subject}: there is no binary data.`);
    this.view = new DataView(buffer);
  }

  u32(offset: number): number {
    this.check("header", offset, 4);
    return this.view.getUint32(offset, true);
  }

  u16(offset: number): number {
    this.check("header", offset, 2);
    return this.view.getUint16(offset, true);
  }

  u8(offset: number): number {
    this.check("header", offset, 1);
    return this.view.getUint8(offset);
  }

  text(name: string, offset: number, length: number): string {
    return new TextDecoder().decode(this.bytes(name, offset, length));
  }

  bytes(name: string, offset: number, length: number): Uint8Array<ArrayBuffer> {
    this.check(name, offset, length);
    return new Uint8Array(this.buffer, offset, length);
  }

  /** A view on a section, not a copy. */
  section<T extends SectionArray>(Type: SectionType<T>, name: string, offset: number, byteLength: number): T {
    this.check(name, offset, byteLength);
    const width = Type.BYTES_PER_ELEMENT;
    // An empty section may begin anywhere.
    if (byteLength === 0) return new Type(this.buffer, 0, 0);
    // Typed arrays demand this alignment themselves, but their error lacks the subject. For 2-byte
    // elements, 6 bytes at offset 2 give 3 elements, while offset 3 is refused.
    if (offset % width !== 0 || byteLength % width !== 0) {
      throw new RangeError(
        `${this.subject}: the ${name} section (${byteLength} bytes at ${offset}) doesn't fit elements of ${width} bytes.`,
      );
    }
    return new Type(this.buffer, offset, byteLength / width);
  }

  fail(reason: string): never {
    throw new Error(`${this.subject}: ${reason}`);
  }

  private check(name: string, offset: number, length: number): void {
    // Two unsigned 32-bit header values add up exactly in a JavaScript number, so a huge length
    // can't wrap round and pass.
    if (offset + length <= this.buffer.byteLength) return;
    throw new RangeError(
      `${this.subject}: the ${name} section (${length} bytes at ${offset}) reaches past the end of the data (${this.buffer.byteLength} bytes).`,
    );
  }
}

/** Steps through sections that follow one another. */
export class SectionCursor {
  constructor(
    private readonly reader: AssetReader,
    public offset: number,
  ) {}

  take<T extends SectionArray>(Type: SectionType<T>, name: string, byteLength: number): T {
    const section = this.reader.section(Type, name, this.offset, byteLength);
    // Counted in bytes, not elements, and reached only if the section could be read.
    this.offset += byteLength;
    return section;
  }
}
