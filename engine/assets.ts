/**
 * The part of the engine that requests assets: small, so that the first ones can be requested while the engine itself is
 * still loading.
 */

export {
  get,
  ServerDestroyedError,
  type AssetServer,
  type AssetType,
  type FetchType,
} from "./scene/assets/asset-server";
export { KestrovaneFileServer } from "./scene/assets/file-server";
export { joinPath } from "./scene/assets/paths";
export { KestrovaneWebSocketServer, type WebSocketServerOptions } from "./scene/assets/web-socket-server";
