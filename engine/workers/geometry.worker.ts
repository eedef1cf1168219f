/*
 * Passes handleGeometry to serveWorker, which is all this worker's script does.
 */
import { handleGeometry } from "./geometry/handle-geometry";
import { serveWorker } from "./serve-worker";

serveWorker(handleGeometry);
