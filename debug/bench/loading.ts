import type { AssetServer } from "../../engine/scene/assets/asset-server";
import { makeGeometryLoader } from "../../engine/scene/assets/geometry-loader";
import { figure, type Figure } from "./figures";
import { watchLongTasks } from "./long-tasks";
import { encodeShape, makeShape } from "./structures";

const STRUCTURES = 250;
const TRIANGLES = 3600;

/** Loads a whole body's geometry and watches what that leaves of the main thread. */
export async function benchLoading(): Promise<Figure[]> {
  // One shape more than is measured: number 250 serves the first request, and 0 to 249 are still
  // unused when the clock starts.
  const buffers = Array.from({ length: STRUCTURES + 1 }, (_, i) =>
    encodeShape(makeShape(TRIANGLES, i), `bench/geometry/${i}`),
  );
  const server = {
    getAsset: (_: string, id: string) => Promise.resolve(buffers[Number(id)]),
    givesBuffersAway: true,
  } as unknown as AssetServer;
  const load = makeGeometryLoader(server, { computeTangents: true });
  // The first request starts the worker.
  await load(String(STRUCTURES), "");

  const tasks = watchLongTasks();
  const start = performance.now();
  const geometries = await Promise.all(Array.from({ length: STRUCTURES }, (_, i) => load(String(i), "")));
  // Taken before asking for the longest task, because that waits 200 ms more.
  const time = performance.now() - start;
  const longest = await tasks();
  // Three entries of count make one triangle.
  const triangles = geometries.reduce((sum, geometry) => sum + geometry!.count / 3, 0);
  for (const geometry of geometries) geometry!.destroy();
  return [
    figure(`decode ${STRUCTURES} geometries, ${Math.round(triangles / 1000)}k triangles`, time, "ms"),
    figure("longest task of the main thread meanwhile (0: none above 50 ms)", longest, "ms"),
  ];
}
