import type { AssetServer, AssetType } from "../scene/assets/asset-server";
import { registerWorker, type WorkerRequest } from "../core/worker-service";
import type { ChapterDefinition, StoryDocument } from "../scene/story/story-document";
import type { GeometryRequest } from "../workers/geometry/decoded";
import { handleGeometry } from "../workers/geometry/handle-geometry";

/** A worker that answers in the page, so that tests need neither files nor threads. */
class InlineWorker extends EventTarget {
  constructor(private readonly answer: (options: never) => unknown) {
    super();
  }

  postMessage({ requestId, options }: WorkerRequest): void {
    const reply = (result: object) =>
      this.dispatchEvent(new MessageEvent("message", { data: { requestId, ...result } }));
    queueMicrotask(() => {
      try {
        reply({ resource: this.answer(options as never) });
      } catch (reason) {
        reply({ error: { message: (reason as Error).message } });
      }
    });
  }

  terminate(): void {}
}

/** A triangle of one story unit in the plane z = 0, facing +z; with a morph it grows to twice its size. */
function decodeTriangle({ morphId }: { morphId: string }): unknown {
  const position = new Float32Array([0, 0, 0, 1, 0, 0, 0, 1, 0]);
  const attribute = (data: Float32Array) => ({ data, numComponents: 3 });
  const key = (time: number, scale: number) => ({
    time,
    attributes: { position: attribute(position.map((value) => value * scale)) },
  });
  return {
    attributes: { position: attribute(position), normal: attribute(new Float32Array([0, 0, 1, 0, 0, 1, 0, 0, 1])) },
    indices: new Uint8Array([0, 1, 2]),
    boundary: { min: [0, 0, 0], max: [1, 1, 0] },
    morphKeys: morphId ? [key(0, 1), key(1, 2), key(2, 1)] : undefined,
  };
}

/**
 * Decodes geometries, of which the fake server's are mere placeholders. The loaders keep a worker for a while,
 * so one that a test file has started may serve the next file too: all of them use this decoder.
 */
export function decodeGeometry(request: GeometryRequest): unknown {
  return request.buffers.geometry.byteLength === PLACEHOLDER ? decodeTriangle(request) : handleGeometry(request);
}

const PLACEHOLDER = 4;

/** Anew for each server, since another test file may have put the application's worker in its place. */
function registerDecoder(): void {
  const { warn } = console;
  console.warn = () => undefined;
  registerWorker("geometry", () => new InlineWorker(decodeGeometry) as unknown as Worker);
  console.warn = warn;
}

export interface FakeServer extends AssetServer {
  /** What was asked for, as "type id" or "kind id". */
  requests: string[];
  libraries: Record<string, unknown>;
  /** Requests that fail, as they stand in `requests`. */
  broken: Set<string>;
}

/** Has every material and geometry that it is asked for, and the given transforms and libraries. */
export function makeFakeServer(
  transforms: Record<string, unknown> = {},
  libraries: Record<string, unknown> = {},
): FakeServer {
  registerDecoder();
  const requests: string[] = [];
  const broken = new Set<string>();
  const ask = (request: string): void => {
    requests.push(request);
    if (broken.has(request)) throw new Error(`${request} is broken`);
  };
  const assets: Record<AssetType, (id: string) => unknown> = {
    material: (id) => ({ id, baseColor: { r: 1, g: 0, b: 0 } }),
    geometry: () => new ArrayBuffer(PLACEHOLDER),
    morph: () => new ArrayBuffer(PLACEHOLDER),
    transform: (id) => transforms[id],
  };
  return {
    requests,
    libraries,
    broken,
    async getAsset(type, id) {
      ask(`${type} ${id}`);
      return assets[type](id);
    },
    async getAssetLibrary(_baseUrl, kind, id) {
      ask(`${kind} ${id}`);
      if (!(id in libraries)) throw new Error(`No library ${id}`);
      return libraries[id];
    },
    async fetch() {
      throw new Error("This server has no files");
    },
    destroy() {},
  };
}

/** A body with a heart (of two chambers) and a lung; each chapter shows what it is told. */
export function makeStoryDocument(chapters: ChapterDefinition[], more: Partial<StoryDocument> = {}): StoryDocument {
  const part = (name: string) => ({
    objectId: `demo-${name}`,
    displayName: name,
    geometryId: `demo/${name}`,
    materialId: "demo/materials.skin",
  });
  return {
    moduleId: "demo",
    sceneGraph: [
      {
        objectId: "demo-body",
        displayName: "body",
        objects: [
          {
            objectId: "demo-heart",
            displayName: "heart",
            objects: [{ ...part("left"), morphId: "demo/beat" }, part("right")],
          },
          part("lung"),
        ],
      },
    ],
    chapters,
    ...more,
  };
}
