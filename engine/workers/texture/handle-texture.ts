/*
 * Picks the reader that matches a request's container type and hands it the whole file as one
 * ArrayBuffer, loading a blob into memory first.
 */
import type { DecodedTexture, TextureContainerType, TextureRequest } from "./container";
import { readDDS } from "./read-dds";
import { readKTX2 } from "./read-ktx2";
import { readPVR } from "./read-pvr";

const READERS: Record<TextureContainerType, (file: ArrayBuffer) => DecodedTexture> = {
  dds: readDDS,
  pvr: readPVR,
  ktx2: readKTX2,
};

export async function handleTexture({ blob, type }: TextureRequest): Promise<DecodedTexture> {
  // The own-property check keeps a type such as "toString" from finding a function on the
  // prototype.
  const read = Object.hasOwn(READERS, type) ? READERS[type] : undefined;
  if (!read) throw new Error(`Unknown texture type: ${type}`);
  return read(blob instanceof ArrayBuffer ? blob : await blob.arrayBuffer());
}
