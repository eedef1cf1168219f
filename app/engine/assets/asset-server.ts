import { type AssetServer, type AssetType, KestrovaneFileServer, KestrovaneWebSocketServer } from "@engine/assets";
import type { StoryDocument } from "@engine";
import { environment } from "@app/core/environment/environment";
import { Deploy } from "@app/core/environment/deploy";
import { getLocalBaseDirectory } from "../page-globals";
import { listFirstAssets, listFirstLights } from "./first-assets";
import { KestrovaneHybridServer } from "./hybrid-asset-server";

/** How long the asset service may stay silent before waiting requests fail, in milliseconds. */
const ASSET_TIMEOUT = 600_000;
/** How long assets that were requested early wait for the engine, in milliseconds. */
const EARLY_LIFE = 30_000;

/** Can request assets before there is an engine, which then gets each of them once. */
class EarlyAssetServer extends KestrovaneWebSocketServer {
  private readonly early = new Map<string, Promise<unknown>>();

  request(story: StoryDocument): void {
    for (const [type, id] of listFirstAssets(story)) this.keep(`${type} ${id}`, () => super.getAsset(type, id));
    for (const id of listFirstLights(story)) {
      this.keep(`lights ${id} outline`, () => super.getAssetLibrary(getLocalBaseDirectory(), "lights", id, "outline"));
    }
    setTimeout(() => this.early.clear(), EARLY_LIFE);
  }

  override getAsset(type: AssetType, id: string): Promise<unknown> {
    return this.take(`${type} ${id}`, () => super.getAsset(type, id));
  }

  override getAssetLibrary(baseUrl: string, kind: string, libraryId: string, file: string): Promise<unknown> {
    return this.take(`${kind} ${libraryId} ${file}`, () => super.getAssetLibrary(baseUrl, kind, libraryId, file));
  }

  private keep(key: string, request: () => Promise<unknown>): void {
    const answer = (async () => request())();
    // Whoever takes the answer reports a failure; until then it counts as handled.
    answer.catch(() => undefined);
    this.early.set(key, answer);
  }

  private take(key: string, request: () => Promise<unknown>): Promise<unknown> {
    const early = this.early.get(key);
    this.early.delete(key);
    return early ?? request();
  }
}

let spare: EarlyAssetServer | undefined;
let hadEngine = false;

/** Connects to the asset service; the page's first engine takes over the server with all that has come. */
export function connectEarly(): void {
  if (hadEngine || environment.offline || environment.native) return;
  const server = (spare = createSocketServer());
  setTimeout(() => {
    if (spare !== server) return;
    spare = undefined;
    server.destroy();
  }, EARLY_LIFE);
}

/** Requests what the story's first chapter shows, unless the engine came before the story. */
export function requestFirstAssets(story: StoryDocument): void {
  spare?.request(story);
}

/** The source of assets that fits the build: files, the phone app's shell or the asset service. */
export function createAssetServer(baseDirectory: string): AssetServer {
  const { assetDomain, native, offline } = environment;
  hadEngine = true;
  if (offline) return new KestrovaneFileServer(baseDirectory);
  if (native) return new KestrovaneHybridServer(baseDirectory, assetDomain, socketOptions());
  const server = spare ?? createSocketServer();
  spare = undefined;
  return server;
}

const createSocketServer = () => new EarlyAssetServer(environment.assetDomain, socketOptions());

const socketOptions = () => ({
  timeout: ASSET_TIMEOUT,
  socketProtocol: environment.deploy === Deploy.Local && location.protocol === "http:" ? "ws" : "wss",
});
