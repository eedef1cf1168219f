/**
 * What the application uses of the engine: all of it is downloaded before the first picture. The rest of the public list
 * is in `extras.ts`. `assets.ts` repeats what requests assets. Besides these files the application imports only the workers.
 */

// Engine, story, chapters, objects
export { KestrovaneEngine } from "./kestrovane-engine";
export { KestrovaneAnatomyObject } from "./scene/story/anatomy-object";
export { KestrovaneAnatomySceneGraph } from "./scene/story/anatomy-scene-graph";
export { applyTransform } from "./scene/story/apply-transform";
export { KestrovaneChapter } from "./scene/story/chapter";
export { makeClippingPlanes } from "./scene/story/clipping-planes";
export { KestrovaneStory } from "./scene/story/story";

// Scene core
export { KESTROVANE_SCENE_SCALE } from "./core/constants";
export { vec3Pool } from "./core/pool";
export { SceneNode, traverseSceneNodes } from "./scene/scene-node";

// Asset servers and workers
export { get, ServerDestroyedError } from "./scene/assets/asset-server";
export { KestrovaneFileServer } from "./scene/assets/file-server";
export { joinPath } from "./scene/assets/paths";
export { KestrovaneWebSocketServer } from "./scene/assets/web-socket-server";
export { registerWorker } from "./core/worker-service";

// Geometry, meshes, materials
export { KestrovaneGeometry } from "./scene/geometry";
export { KestrovaneMeshNode } from "./scene/kestrovane-mesh-node";
export { Material, UnlitMaterial } from "./scene/materials";
export { MeshNode } from "./scene/mesh-node";

// Textures
export { loadImageBlobTexture } from "./scene/assets/image-loading";

// XR
export { XR } from "./xr/xr";

// Animation
export { KestrovaneAnimationPlayer } from "./scene/animation/animation-player";

// Camera control
export { CameraController } from "./scene/camera/camera-controller";
export { getObjectOutline, getStepBack } from "./scene/camera/step-back";

// Spatial queries
export { AABB } from "./scene/picking/aabb";
export { barycentricCoord, cartesianCoord, getTrianglePositions, triangleNormal } from "./scene/picking/triangles";

// Markers
export { KestrovaneScreenMarker } from "./screen-marker";

// Rendering and shared helpers
export { boxIntersectsPlaneBounds } from "./render/frustum";
export { KestrovaneRenderer } from "./render/renderer";
export type { ProgramRecipe } from "./render/gpu/program-rehearsal";

// Build identity
export { VERSION, COMMIT, TIMESTAMP } from "./build-identity";

// Records
export type { EngineOptions, EngineHit } from "./kestrovane-engine";
export type { FogMode } from "./render/environment";
export type { GPUCapabilities } from "./render/gpu/gpu-capabilities";
export type { RendererStats } from "./render/renderer-types";
export type { AssetServer, AssetType } from "./scene/assets/asset-server";
export type { WebSocketServerOptions } from "./scene/assets/web-socket-server";
export type { EngineSettings } from "./core/constants";
export type { AnatomyObjectChange } from "./scene/story/anatomy-object";
export type {
  StoryDocument,
  TimelineMap,
  TransformRecord,
  ClippingPlanesDefinition,
} from "./scene/story/story-document";
