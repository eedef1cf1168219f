import { prepareGeometryWorker } from "@app/engine/host/spare-geometry-worker";

/**
 * Fetches side by side what the viewer would ask for one after the other: its screen, the engine, and the services with
 * which a story opens. Prefetch only; the real import reports failures.
 */
export function fetchViewerCode(): void {
  void Promise.allSettled([
    import("./view.routes"),
    import("@engine"),
    import("@app/engine/host/asset-server"),
    import("@app/engine/host/engine-workers"),
    import("@app/story/open/story.service"),
    import("@app/story/open/story-workflow.service"),
    import("@app/engine/animation/animation.service"),
    import("@app/engine/scene/marker.service"),
    import("@app/story/chapters/chapter-list.service"),
  ]);
  prepareGeometryWorker();
}
