/*
 * Builds a cube texture and its lighting values from one entry of a reflection library. The id is
 * split into library and key, the library's outline gives the entry, and the entry's files are
 * loaded as faces. Each face travels with a `free` function, so whoever holds the faces can
 * release them: the loader when a face fails, the cube texture once it exists. A malformed id
 * throws, while an unknown key or a failed face load is logged and gives undefined.
 */
import type { ReflectionMap } from "../materials";
import { CubeTexture, textureMipLevels } from "../textures";
import type { AssetServer, DecodedImage } from "./asset-server";
import { loadImage } from "./image-loading";
import { checkAssetId, joinPath } from "./paths";

export type AssetLibraryReader = (kind: string, libraryId: string, file: string) => Promise<unknown>;

/** One reflection of a library's "outline". */
interface ReflectionEntry {
  /** Six image files in the order of a cube texture's faces. */
  src: string[];
  intensity: number;
  space: string;
}

export interface LoadedReflection extends ReflectionMap {
  /** "world", or else the view's space. */
  space: string;
}

interface FaceImage {
  image: DecodedImage;
  free: () => void;
}

/** Loads the reflection that an id names: a library's id, a dot and the reflection's key. */
export async function loadReflection(
  readLibrary: AssetLibraryReader,
  baseUrl: string,
  reflectionId: string,
  server: AssetServer,
): Promise<LoadedReflection | undefined> {
  // The last dot separates the two, so a library id may hold dots itself: "demo/soft.v2.warm"
  // gives library "demo/soft.v2" and key "warm".
  const dot = reflectionId.lastIndexOf(".");
  if (dot < 0) throw new Error(`Invalid asset id: '${reflectionId}'`);
  const libraryId = checkAssetId(reflectionId.slice(0, dot));
  const key = reflectionId.slice(dot + 1);
  const outline = (await readLibrary("reflections", libraryId, "outline")) as Record<string, ReflectionEntry>;
  const entry = Object.hasOwn(outline, key) ? outline[key] : undefined;
  if (!entry) {
    console.error(`Reflection not found: ${libraryId}[${key}]`);
    return undefined;
  }
  const [owner, name = ""] = libraryId.split("/");
  // With an empty base, "demo/soft" gives "/content/states/demo/reflections/soft/". The closing
  // slash is needed because file names are appended directly.
  const folder = `${joinPath(baseUrl, "content/states", owner, "reflections", name)}/`;
  const faces = await loadFaces(server, folder, entry.src, reflectionId);
  if (!faces) return undefined;
  const texture = makeCube(faces);
  const { width, height } = texture;
  return { space: entry.space, texture, intensity: entry.intensity, mipLevels: textureMipLevels(width, height) };
}

/**
 * Takes over the faces: they are freed when the texture is destroyed, or at once if it can't be
 * made.
 */
function makeCube(faces: FaceImage[]): CubeTexture {
  const free = (): void => faces.forEach((face) => face.free());
  try {
    const images = faces.map(({ image }) => image);
    const texture = new CubeTexture(images, { wrap: "clamp-to-edge", minMag: "linear" });
    texture.on("destroy", free);
    return texture;
  } catch (error) {
    free();
    throw error;
  }
}

async function loadFaces(
  server: AssetServer,
  folder: string,
  files: string[],
  reflectionId: string,
): Promise<FaceImage[] | undefined> {
  // Waits for all faces even after one fails. With Promise.all, faces that finish later would be
  // out of reach and never freed.
  const results = await Promise.allSettled(files.map((file) => loadFace(server, folder + checkAssetId(file))));
  const faces = results.flatMap((result) => (result.status === "fulfilled" ? [result.value] : []));
  const failure = results.find((result) => result.status === "rejected");
  if (!failure) return faces;
  for (const face of faces) face.free();
  console.warn(`Error loading environment asset: ${reflectionId}`, failure.reason);
  return undefined;
}

async function loadFace(server: AssetServer, url: string): Promise<FaceImage> {
  const ready = await server.loadImage?.(url);
  // This image was not created here, so there is nothing to free.
  if (ready) return { image: ready, free: () => undefined };
  const blob = await (await server.fetch(url, "environment")).blob();
  if (typeof createImageBitmap === "function") {
    // Keeps the pixel values as the file stores them, without multiplying by alpha or converting
    // colours.
    const bitmap = await createImageBitmap(blob, { premultiplyAlpha: "none", colorSpaceConversion: "none" });
    return { image: bitmap, free: () => bitmap.close() };
  }
  // Without createImageBitmap the image is read through an object URL, which holds the blob until
  // it is revoked.
  const objectUrl = URL.createObjectURL(blob);
  const free = (): void => URL.revokeObjectURL(objectUrl);
  try {
    return { image: await loadImage(objectUrl), free };
  } catch (error) {
    free();
    throw error;
  }
}
