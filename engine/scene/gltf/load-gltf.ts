import type { SceneNode } from "../scene-node";
import type { GLTFDocument } from "./gltf-document";
import { processGLTF, type GLTFOptions } from "./process-gltf";

/**
 * The decoder of compressed meshes. No screen loads glTF files, so the application doesn't ship it: a page that needs it
 * serves these two files of `@loaders.gl/draco/dist/libs`.
 */
const DRACO_FILES = {
  "draco_wasm_wrapper.js": "assets/draco/draco_wasm_wrapper.js",
  "draco_decoder.wasm": "assets/draco/draco_decoder.wasm",
};

/** Parses a glTF file, JSON or binary, and resolves its references. The loader's code comes with the first file. */
export async function parseGLTF(source: string | ArrayBuffer): Promise<GLTFDocument> {
  const [{ load, parse }, { GLTFLoader, postProcessGLTF }] = await Promise.all([
    import("@loaders.gl/core"),
    import("@loaders.gl/gltf"),
  ]);
  const files = Object.entries(DRACO_FILES).map(([name, path]) => [name, new URL(path, document.baseURI).href]);
  const options = {
    core: { worker: false },
    modules: Object.fromEntries(files) as Record<string, string>,
    // As browsers decode images by default, blending would apply their alpha a second time.
    imagebitmap: { premultiplyAlpha: "none" } as const,
  };
  const file = await (typeof source === "string"
    ? load(source, GLTFLoader, options)
    : parse(source, GLTFLoader, options));
  return postProcessGLTF(file) as unknown as GLTFDocument;
}

export async function loadGLTF(url: string, options: GLTFOptions): Promise<{ node: SceneNode; gltf: GLTFDocument }> {
  const gltf = await parseGLTF(url);
  return { node: processGLTF(gltf, options), gltf };
}
