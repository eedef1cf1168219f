/*
 * Turns the engine's events into a stream of statistics. Work starts on subscription: listeners
 * are added to the engine, its renderer and the story's objects, and unsubscribing or completion
 * removes them. Object changes just mark the counts as old, and the next frame counts again before
 * it emits.
 */
import { Observable } from "rxjs";
import type { AnatomyObjectChange, KestrovaneAnatomyObject, KestrovaneEngine } from "@engine";
import { type EngineStats, readMemory, toMegabytes } from "./engine-stats.records";

/** Over how long frames are counted for the frame rate. */
const RATE_TIME = 1000;

function countObjects({ story }: KestrovaneEngine) {
  // Without a story the list is empty and the three counts are 0.
  const objects = [...(story?.anatomySceneGraph.anatomyObjects.values() ?? [])];
  const leaves = objects.filter(({ children }) => children.length === 0);
  return {
    totalObjects: objects.length,
    totalLeafObjects: leaves.length,
    totalVisibleLeafObjects: leaves.filter(({ shown }) => shown).length,
  };
}

/** One record for each frame of the engine, and a last one when it ends. */
export function collectStats(engine: KestrovaneEngine): Observable<EngineStats> {
  return new Observable((subscriber) => {
    const { renderer } = engine;
    let counts = countObjects(engine);
    let countsAreOld = false;
    let lastFrame = performance.now();
    let rateStart = lastFrame;
    let frames = 0;
    let frameRate = 0;
    let watched: KestrovaneAnatomyObject[] = [];

    // Many objects change in one go, so they are counted once, on the next frame.
    const onChange = ({ property }: AnatomyObjectChange): void => void (countsAreOld ||= property === "shown");
    const unwatch = (): void => watched.forEach((object) => object.off("change", onChange));
    const watch = (): void => {
      // Must run before the list is replaced, since unwatch finds the former story's objects
      // through it.
      unwatch();
      watched = [...(engine.story?.anatomySceneGraph.anatomyObjects.values() ?? [])];
      for (const object of watched) object.on("change", onChange);
      countsAreOld = true;
    };
    const emit = (): void => {
      const now = performance.now();
      const frameTime = now - lastFrame;
      lastFrame = now;
      frames++;
      // The rate is renewed about once a second and repeated in between: 61 frames in 1016 ms give
      // 1000 * 61 / 1016, about 60. It stays 0 until the first such period is over.
      if (now - rateStart >= RATE_TIME) {
        frameRate = (1000 * frames) / (now - rateStart);
        rateStart = now;
        frames = 0;
      }
      if (countsAreOld) {
        counts = countObjects(engine);
        countsAreOld = false;
      }
      // Sizes that are undefined become 0 through the default of toMegabytes.
      const { dataSize } = engine.server;
      subscriber.next({
        ...renderer.stats,
        ...counts,
        frameRate,
        frameTime,
        memoryUsage: readMemory(),
        downloadMaterial: toMegabytes(dataSize?.material),
        downloadMorph: toMegabytes(dataSize?.morph),
        downloadGeometry: toMegabytes(dataSize?.geometry),
        downloadTransform: toMegabytes(dataSize?.transform),
      });
    };
    const end = (): void => {
      // The last record has to go out before complete, after which the subscriber takes no more.
      emit();
      subscriber.complete();
    };

    watch();
    engine.on("changestory", watch);
    engine.on("destroy", end);
    renderer.on("end", emit);
    return () => {
      unwatch();
      engine.off("changestory", watch);
      engine.off("destroy", end);
      renderer.off("end", emit);
    };
  });
}
