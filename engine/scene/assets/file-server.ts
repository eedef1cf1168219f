/*
 * Serves a story's assets from the folders of an offline build. A request for an asset picks the
 * loader of its type: materials and morphs have a file each, while geometries are cut from shared
 * blocks and transforms are picked from one table for the module. Loads are remembered on two
 * levels, for the asset and for the shared file beneath it, and failed ones are tried again.
 * Ending the server aborts the requests that carry its signal.
 */
import { memoizeLoads } from "../../core/functions";
import {
  fetchAssetLibrary,
  get,
  ServerDestroyedError,
  type AssetServer,
  type AssetType,
  type FetchType,
} from "./asset-server";
import { assetFilePath, checkAssetId, hasFileExtension, joinPath } from "./paths";

interface GeometryBlock {
  /** File name, beside the index. */
  block: string;
  /** Offset and length in bytes. */
  offlen: [number, number];
}

type BlockIndex = Record<string, GeometryBlock>;
type TransformTable = Record<string, { asset?: unknown }>;

/** Files that many assets share, each read once. */
interface SharedFiles {
  readJson(url: string): Promise<unknown>;
  readBytes(url: string): Promise<ArrayBuffer>;
}

/**
 * Gets the signal for requests of its own; what it reads through `files` already carries it.
 */
type FileLoader = (
  signal: AbortSignal,
  baseUrl: string,
  id: string,
  moduleId: string,
  files: SharedFiles,
) => Promise<unknown>;

/** How each type of asset lies in the folders of an offline build. */
export const FILE_SERVER_LOADERS: Partial<Record<string, FileLoader>> = {
  async material(signal, baseUrl, id) {
    const response = await get(assetFilePath(baseUrl, id), { signal });
    return ((await response.json()) as { asset?: unknown }).asset;
  },

  async morph(signal, baseUrl, id) {
    return (await get(assetFilePath(baseUrl, id), { signal })).arrayBuffer();
  },

  // Goes from the index to the block to the bytes: an entry with offlen [4, 6] gives the bytes 4
  // to 9 of its block.
  async geometry(_signal, baseUrl, id, moduleId, files) {
    const folder = joinPath(baseUrl, "blocks/geometry/modules", checkAssetId(moduleId));
    const index = (await files.readJson(joinPath(folder, "index.json"))) as BlockIndex;
    // Only own entries count, so an id such as "constructor" doesn't find an inherited member.
    const entry = Object.hasOwn(index, id) ? index[id] : undefined;
    if (!entry) throw new Error(`Geometry ${id} is not in the block index of ${moduleId}.`);
    const { block, offlen } = entry;
    const bytes = await files.readBytes(joinPath(folder, checkAssetId(block)));
    const [offset, length] = offlen;
    // Slicing past the end would quietly give fewer bytes. Written as a negation so that NaN fails
    // as well.
    if (!(offset >= 0 && length >= 0 && offset + length <= bytes.byteLength)) {
      throw new Error(
        `Geometry ${id} should be ${length} bytes at ${offset} of block ${block}, which has ${bytes.byteLength}.`,
      );
    }
    // A copy, so whoever receives it can't change or detach the block that other geometries share.
    return bytes.slice(offset, offset + length);
  },

  async transform(_signal, baseUrl, id, moduleId, files) {
    const url = joinPath(baseUrl, "transforms/modules", `${checkAssetId(moduleId)}.json`);
    const table = (await files.readJson(url)) as TransformTable;
    // A missing entry is no error here, unlike in the geometry loader.
    return Object.hasOwn(table, id) ? table[id]?.asset : undefined;
  },
};

/** The asset server of offline builds, which carry their assets as files. */
export class KestrovaneFileServer implements AssetServer {
  /** Whether library files without an extension are stored with ".json". */
  requiresFileExtensions = false;
  /**
   * Can end only once: after that, new requests with this signal fail at once.
   */
  private readonly end = new AbortController();
  /**
   * Keyed by address, so assets that are loaded at the same time wait for one read.
   */
  private readonly files: SharedFiles = {
    readJson: memoizeLoads(async (url: string) => (await this.fetch(url)).json() as Promise<unknown>),
    readBytes: memoizeLoads(async (url: string) => (await this.fetch(url)).arrayBuffer()),
  };

  constructor(
    readonly baseUrl: string,
    /** The module whose geometry and transforms are read; set anew for each story. */
    public moduleId = "",
  ) {}

  readonly getAsset = memoizeLoads((type: AssetType, id: string): Promise<unknown> => {
    // Without the check for own members, a type named like an inherited one would find a function
    // that is no loader.
    const load = Object.hasOwn(FILE_SERVER_LOADERS, type) ? FILE_SERVER_LOADERS[type] : undefined;
    if (!load) throw new Error(`KestrovaneFileServer: Unsupported type '${type}'`);
    // The module is read at the time of the call, so it must be set before its assets are asked
    // for.
    return load(this.end.signal, this.baseUrl, id, this.moduleId, this.files);
  });

  readonly getAssetLibrary = memoizeLoads(
    (baseUrl: string, kind: string, libraryId: string, file: string): Promise<unknown> => {
      // "outline" becomes "outline.json" if extensions are required; "outline.json" stays.
      const name = this.requiresFileExtensions && !hasFileExtension(file) ? `${file}.json` : file;
      return fetchAssetLibrary(baseUrl, kind, libraryId, name);
    },
  );

  fetch(url: string, _type?: FetchType): Promise<Response> {
    return get(url, { signal: this.end.signal });
  }

  destroy(): void {
    // The reason given here is what the open requests reject with, and logLoadFailure keeps quiet
    // about this class.
    this.end.abort(new ServerDestroyedError());
  }
}
