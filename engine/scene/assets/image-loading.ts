import type { DecodedTexture, TextureContainerType, TextureRequest } from "../../workers/texture/container";
import { CubeTexture, Texture, type TextureOptions } from "../textures";
import { makeWorker, makeWorkerService } from "../../core/worker-service";
import type { AssetServer } from "./asset-server";

/** Some damaged files send the zstd decoder into an endless loop; a sound one takes it a fraction of a second. */
const DECODING_PATIENCE = 15_000;

/** Decodes a compressed texture file in the texture worker, which takes the bytes over. */
export const loadCompressedTexture = makeWorkerService<TextureRequest, DecodedTexture>(
  () => makeWorker("texture"),
  ({ blob }) => (blob instanceof ArrayBuffer ? [blob] : []),
  DECODING_PATIENCE,
);

/** Loads an image element. */
export function loadImage(url: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.crossOrigin = "anonymous";
    image.addEventListener("load", () => resolve(image));
    image.addEventListener("error", () => reject(new Error("Error loading image")));
    image.src = url;
  });
}

/** A texture of the image in these bytes, or undefined when they can't be decoded. */
export async function loadImageBlobTexture(
  bytes: ArrayBuffer | Blob,
  options: TextureOptions = {},
): Promise<Texture | undefined> {
  const blob = bytes instanceof Blob ? bytes : new Blob([bytes]);
  return (await decodeBitmap(blob, options)) ?? decodeElement(blob, options);
}

async function decodeBitmap(blob: Blob, options: TextureOptions): Promise<Texture | undefined> {
  const flipped = options.rowOrder !== "bottom-up";
  try {
    const bitmap = await createImageBitmap(blob, {
      imageOrientation: flipped ? "flipY" : "none",
      // Texture maps hold data: their values must arrive as they were stored.
      premultiplyAlpha: "none",
      colorSpaceConversion: "none",
    });
    const texture = new Texture(bitmap, { ...options, rowOrder: flipped ? "top-down" : "bottom-up" });
    texture.on("destroy", () => bitmap.close());
    return texture;
  } catch {
    return undefined;
  }
}

async function decodeElement(blob: Blob, options: TextureOptions): Promise<Texture | undefined> {
  const url = URL.createObjectURL(blob);
  try {
    const texture = new Texture(await loadImage(url), options);
    texture.on("destroy", () => URL.revokeObjectURL(url));
    return texture;
  } catch (error) {
    URL.revokeObjectURL(url);
    console.warn("Failed to load uncompressed texture", options.name, error);
    return undefined;
  }
}

/** Loads a cube texture from one container file. */
export async function loadCubeTexture(
  server: AssetServer,
  url: string,
  type = url.slice(url.lastIndexOf(".") + 1) as TextureContainerType,
): Promise<CubeTexture> {
  const response = await server.fetch(url, "image-light");
  const { faces = [], format } = await loadCompressedTexture({ blob: await response.arrayBuffer(), type });
  if (faces.length !== 6) throw new Error("Cube maps need exactly six faces.");
  return new CubeTexture(faces, { name: url, format });
}
