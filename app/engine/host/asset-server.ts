import { type AssetServer, KestrovaneFileServer, KestrovaneWebSocketServer } from "@engine";
import { environment } from "@app/core/environment/environment";
import { Deploy } from "@app/core/environment/deploy";
import { KestrovaneHybridServer } from "./hybrid-asset-server";

/** How long the asset service may stay silent before waiting requests fail, in milliseconds. */
const ASSET_TIMEOUT = 600_000;

/** The source of assets that fits the build: files, the phone app's shell or the asset service. */
export function createAssetServer(baseDirectory: string): AssetServer {
  const { assetDomain, deploy, native, offline } = environment;
  if (offline) return new KestrovaneFileServer(baseDirectory);
  const options = { timeout: ASSET_TIMEOUT, socketProtocol: deploy === Deploy.Local ? "ws" : "wss" };
  if (native) return new KestrovaneHybridServer(baseDirectory, assetDomain, options);
  return new KestrovaneWebSocketServer(assetDomain, options);
}
