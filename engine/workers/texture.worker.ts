/*
 * Answers each request to this worker with handleTexture's result.
 */
import { serveWorker } from "./serve-worker";
import { handleTexture } from "./texture/handle-texture";

serveWorker(handleTexture);
