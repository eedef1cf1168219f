import { checkAssetId, joinPath } from "./paths";

export type AssetType = "material" | "geometry" | "morph" | "transform";
export type FetchType = "texture" | "image-light" | "environment";
export type DecodedImage = HTMLImageElement | ImageBitmap;

/** Loads a story's assets, libraries and files. */
export interface AssetServer {
  /** Parsed JSON for "material" and "transform", an `ArrayBuffer` for the others; undefined when there is no such asset. */
  getAsset(type: AssetType, id: string): Promise<unknown>;
  getAssetLibrary(baseUrl: string, kind: string, libraryId: string, file: string): Promise<unknown>;
  /** The response, its body unread. */
  fetch(url: string, type: FetchType): Promise<Response>;
  destroy(): void;
  /** Whether the server keeps no buffer that it gave: it may then be moved to a worker instead of copied. */
  readonly givesBuffersAway?: boolean;
  /** Bytes received for each type. */
  dataSize?: Record<AssetType | FetchType, number>;
  /** May offer an image that is ready; asked before `fetch`. */
  loadImage?(url: string): Promise<DecodedImage | undefined>;
}

/** Why requests fail that were open when their server ended. */
export class ServerDestroyedError extends Error {
  constructor() {
    super("Asset server connection destroyed");
  }
}

/** Logs a failed load; one that ended with its server is no failure. */
export function logLoadFailure(message: string, error: unknown): void {
  if (!(error instanceof ServerDestroyedError)) console.error(message, error);
}

/** A request that fails for an error status; files read without a server have none. */
export async function get(url: string | URL | Request, options?: RequestInit): Promise<Response> {
  const response = await fetch(url, options);
  if (response.ok || response.url.startsWith("file://")) return response;
  const { status, statusText } = response;
  throw new Error(
    statusText ? `Fetch [code ${status}]: '${statusText}'` : `Fetch request failed: '${status || "unknown status"}'`,
  );
}

/** Reads one file of an asset library, such as the "outline" of the lights "demo/soft". */
export async function fetchAssetLibrary(
  baseUrl: string,
  kind: string,
  libraryId: string,
  file: string,
): Promise<unknown> {
  const [owner, name = ""] = checkAssetId(libraryId).split("/");
  let response: Response;
  try {
    response = await get(joinPath(baseUrl, "content/states", owner, kind, name, file));
  } catch (cause) {
    throw new Error(`Error loading asset library: ${cause instanceof Error ? cause.message : String(cause)}`, {
      cause,
    });
  }
  return response.json();
}

/** Decodes the text that lies in a binary buffer. */
export function atos(buffer: ArrayBuffer, offset = 0, length = buffer.byteLength - offset, encoding = "utf-8"): string {
  return new TextDecoder(encoding).decode(new Uint8Array(buffer, offset, length));
}
