import { registerWorker } from "../../engine/scene/worker-service";
import type { AssetServer } from "../../engine/scene/assets/asset-server";
import { makeGeometryLoader } from "../../engine/scene/assets/geometry-loader";
import { figure, type Figure } from "./figures";
import { encodeShape, makeShape } from "./structures";

const STRUCTURES = 250;
const TRIANGLES = 3600;

/** Loads a whole body's geometry and watches what that leaves of the main thread. */
export async function benchLoading(): Promise<Figure[]> {
  registerWorker(
    "geometry",
    () => new Worker(new URL("../../engine/workers/geometry.worker.ts", import.meta.url), { type: "module" }),
  );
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
  const time = performance.now() - start;
  const longest = await tasks();
  const triangles = geometries.reduce((sum, geometry) => sum + geometry!.count / 3, 0);
  for (const geometry of geometries) geometry!.destroy();
  return [
    figure(`decode ${STRUCTURES} geometries, ${Math.round(triangles / 1000)}k triangles`, time, "ms"),
    figure("longest task of the main thread meanwhile (0: none above 50 ms)", longest, "ms"),
  ];
}

/** Returns the length of the longest task above 50 ms since the call. */
function watchLongTasks(): () => Promise<number> {
  let longest = 0;
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
  });
  observer.observe({ type: "longtask" });
  return async () => {
    // The browser reports a task some time after its end.
    await new Promise((resolve) => setTimeout(resolve, 200));
    observer.disconnect();
    return longest;
  };
}
