import type { DecodedGeometry, DecodingSwitches, GeometryRequest } from "../../workers/geometry/decoded";
import { memoizeLoads } from "../../core/functions";
import { KestrovaneGeometry, makeAttribute, MeshTopology, type GeometryInput, type MorphKey } from "../geometry";
import { MultiKeyMap } from "../../core/multi-key-map";
import { makeWorker, makeWorkerService } from "../../core/worker-service";
import { logLoadFailure, type AssetServer, type AssetType } from "./asset-server";

/** A loader of one type of asset that asks for each only once; one that failed is asked for again. */
export function makeAssetLoader<T, Rest extends unknown[] = [], R = T>(
  server: AssetServer,
  type: AssetType,
  transform?: (asset: T, id: string, ...rest: Rest) => R | Promise<R>,
): (id: string, ...rest: Rest) => Promise<R | undefined> {
  return memoizeLoads(async (id: string, ...rest: Rest) => {
    const asset = (await server.getAsset(type, id)) as T | null | undefined;
    if (asset === undefined || asset === null) return undefined;
    return transform ? transform(asset, id, ...rest) : (asset as unknown as R);
  });
}

/** Buffers that nobody else reads: they move to the worker, which spares the main thread a copy of each. */
const movable = new WeakSet<ArrayBuffer>();

const decodeInWorker = makeWorkerService<GeometryRequest, DecodedGeometry>(
  () => makeWorker("geometry"),
  ({ buffers }) => [buffers.geometry, buffers.morph].filter((buffer) => buffer && movable.has(buffer)) as ArrayBuffer[],
);

export type GeometryLoader = (geometryId: string, morphId: string) => Promise<KestrovaneGeometry | undefined>;

/**
 * A loader of geometries, each with the morph of the second id when that isn't empty. One load serves all who ask for
 * the same pair, until it fails or its geometry is destroyed; the downloaded buffers are not kept.
 */
export function makeGeometryLoader(server: AssetServer, options: DecodingSwitches): GeometryLoader {
  const loads = new MultiKeyMap<Promise<KestrovaneGeometry | undefined>, [string, string]>();
  return (geometryId, morphId) => {
    const known = loads.get(geometryId, morphId);
    if (known) return known;
    const load = loadGeometryAsset(server, geometryId, morphId, options);
    const forget = (): void => {
      if (loads.get(geometryId, morphId) === load) loads.delete(geometryId, morphId);
    };
    loads.set(geometryId, morphId, load);
    load.then((geometry) => (geometry ? geometry.on("destroy", forget) : forget()), forget);
    return load;
  };
}

async function loadGeometryAsset(
  server: AssetServer,
  geometryId: string,
  morphId: string,
  options: DecodingSwitches,
): Promise<KestrovaneGeometry | undefined> {
  const [geometry, morph] = await Promise.all([
    loadBuffer(server, "geometry", geometryId),
    morphId ? loadBuffer(server, "morph", morphId) : undefined,
  ]);
  if (!geometry) return undefined;
  const decoded = await decodeInWorker({ geometryId, morphId, buffers: { geometry, morph }, options });
  if (morphId && !decoded.morphKeys) console.warn(`Morph asset not found: ${morphId}`);
  return buildGeometry(geometryId, decoded);
}

/** A buffer that can't be had is logged and counts as absent, so that the rest of the object still loads. */
async function loadBuffer(
  server: AssetServer,
  type: "geometry" | "morph",
  id: string,
): Promise<ArrayBuffer | undefined> {
  try {
    const buffer = (await server.getAsset(type, id)) as ArrayBuffer | null | undefined;
    if (!buffer || !server.givesBuffersAway) return buffer ?? undefined;
    // Concurrent requests get the same buffer, and another object has moved it to the worker already.
    if (movable.has(buffer)) return await loadBuffer(server, type, id);
    movable.add(buffer);
    return buffer;
  } catch (error) {
    logLoadFailure(`Error loading ${type} ${id}`, error);
    return undefined;
  }
}

function buildGeometry(name: string, decoded: DecodedGeometry): KestrovaneGeometry {
  const { attributes, indices, boundary, morphKeys, primitive } = decoded;
  const geometry = new KestrovaneGeometry({ ...attributes, indices } as GeometryInput, boundary as never);
  geometry.name = name;
  geometry.topology = (primitive as MeshTopology | undefined) ?? MeshTopology.triangles;
  if (morphKeys) geometry.morphKeys = morphKeys.map(completeKey);
  return geometry;
}

/** Adds the defaults that the decoder leaves out and the renderer needs. */
function completeKey({ time, attributes }: NonNullable<DecodedGeometry["morphKeys"]>[number]): MorphKey {
  const complete = Object.entries(attributes).map(([name, input]) => [name, makeAttribute(name, input)]);
  return { time, attributes: Object.fromEntries(complete) as MorphKey["attributes"] };
}
