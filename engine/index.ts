/** The engine's public exports. The application imports no other file of the engine. */

// Engine, story, chapters, objects
export { KestrovaneEngine } from "./kestrovane-engine";
export { KestrovaneAnatomyObject } from "./scene/story/anatomy-object";
export { KestrovaneAnatomySceneGraph } from "./scene/story/anatomy-scene-graph";
export { applyTransform } from "./scene/story/apply-transform";
export { KestrovaneChapter } from "./scene/story/chapter";
export { TransparencyModeEnum, FogModeNumericEnum } from "./scene/story/chapter-properties";
export { makeClippingPlanes, ClipId } from "./scene/story/clipping-planes";
export { KestrovaneStory } from "./scene/story/story";
export type { StoryAssetLoader } from "./scene/story/story-asset-loader";

// Scene core
export {
  EPSILON,
  MAX_FLOAT32,
  KESTROVANE_SCENE_SCALE,
  KESTROVANE_PARTICLE_SCALE,
  PARTICLE_WORKERS,
  MAX_SIMULATION_TICK,
  MAX_ANIMATION_TICK,
  KESTROVANE_ENGINE_SETTINGS,
  ENABLE_COMPRESSED_TEXTURES,
  DEFAULT_TONE_MAP_MODE,
} from "./core/constants";
export { EventEmitter } from "./core/event-emitter";
export { isTypedArray, fill, partial, memoize } from "./core/functions";
export {
  eulerZYXFromMatrix,
  quatFromEulerZYX,
  getTranslation,
  setVectorOption,
  clamp,
  planeDistanceToPoint,
  normalizePlane,
} from "./core/math";
export { Pool, vec3Pool } from "./core/pool";
export { SceneNode, traverseSceneNodes } from "./scene/scene-node";

// Lights and cameras
export { CameraNode, PerspectiveCameraNode, OrthographicCameraNode, objectLookAt, lookAtObject } from "./scene/cameras";
export {
  LegacyLightNode,
  LightNode,
  AmbientLightNode,
  DirectionalLightNode,
  PointLightNode,
  SpotLightNode,
} from "./scene/lights";

// Asset servers and workers
export { get, fetchAssetLibrary, atos } from "./scene/assets/asset-server";
export { KestrovaneFileServer } from "./scene/assets/file-server";
export { joinPath } from "./scene/assets/paths";
export { KestrovaneWebSocketServer } from "./scene/assets/web-socket-server";
export { findAllTransfers } from "./core/transfers";
export { registerWorker, makeWorker, makeWorkerService } from "./core/worker-service";
export { serveWorker } from "./workers/serve-worker";

// Geometry, meshes, materials
export { emptyBox, copyBox } from "./scene/picking/aabb";
export { colorArray } from "./scene/assets/material-definition";
export { deepFreeze } from "./core/deep-copy";
export { EmitterMap } from "./core/emitter-map";
export { Geometry, KestrovaneGeometry, MeshTopology, bigEnoughUintArray, setGeometryBounds } from "./scene/geometry";
export { KestrovaneMeshNode } from "./scene/kestrovane-mesh-node";
export { Material, LegacyMaterial, PhysicalMaterial, UnlitMaterial } from "./scene/materials";
export { MeshNode } from "./scene/mesh-node";

// Textures
export { loadImage, loadImageBlobTexture, loadCompressedTexture } from "./scene/assets/image-loading";
export { MultiKeyMap } from "./core/multi-key-map";
export { pixelFormats } from "./scene/pixel-formats";
export { ResourceCache } from "./core/resource-cache";
export { AbstractTexture, Texture, CubeTexture, TextureFilter, TextureWrap, textureMipLevels } from "./scene/textures";

// glTF and XR
export { gltfGeometry } from "./scene/gltf/gltf-geometry";
export {
  gltfBuildLegacyMaterial,
  gltfBuildUnlitMaterial,
  gltfBuildPhysicalMaterial,
} from "./scene/gltf/gltf-materials";
export { loadGLTF } from "./scene/gltf/load-gltf";
export { processGLTF } from "./scene/gltf/process-gltf";
export { XRGrabber } from "./xr/grabber";
export { XRInputCollection } from "./xr/input-collection";
export { KestrovaneXR } from "./xr/kestrovane-xr";
export { XRTrackedInput } from "./xr/tracked-input";
export { XR } from "./xr/xr";

// Animation
export { Animation, Tween, Switch } from "./scene/animation/animation";
export { KestrovaneAnimationPlayer } from "./scene/animation/animation-player";
export { AnimationSystem } from "./scene/animation/animation-system";
export { TextureTween, MaterialTween, FresnelTween } from "./scene/animation/material-tweens";
export { ParticleSystemTween, ParticleComponentTween } from "./scene/animation/particle-tweens";
export {
  TransformTween,
  ObjectAttributeTween,
  ObjectAttributeSwitch,
  CameraTween,
} from "./scene/animation/scene-tweens";

// Camera control
export { autoCameraRange } from "./scene/camera/auto-camera-range";
export { CameraController } from "./scene/camera/camera-controller";
export { CameraOrbiter } from "./scene/camera/camera-orbiter";

// Spatial queries
export {
  AABB,
  vec3Equals,
  boundsRayDistance,
  boxRayDistance,
  boundsSphereDistance,
  boxSphereDistance,
} from "./scene/picking/aabb";
export { rayIntersectTriangle, getTrianglePositions } from "./scene/picking/triangles";

// Markers
export { KestrovaneMarker } from "./scene/markers/marker";
export { barycentricCoord } from "./scene/picking/triangles";
export { KestrovaneScreenMarker } from "./screen-marker";

// Particles
export { buildRotationScaleMat3 } from "./scene/particles/particle-shapes";
export { ParticleSystem } from "./scene/particles/particle-system";
export { ParticleSystemDebugView } from "./scene/particles/particle-system-debug-view";

// Rendering and shared helpers
export { boxIntersectsPlaneBounds } from "./render/frustum";
export { KestrovaneRenderer } from "./render/renderer";
export type { ProgramRecipe } from "./render/gpu/program-rehearsal";
export { floatString } from "./render/shaders/float-string";
export { setFrustumPlanesFromMatrix } from "./render/shaders/frustum-planes";
export { meshAlphaMode } from "./render/shaders/mesh-alpha-mode";
export { shaderOptionsKey, objectKey } from "./render/shaders/object-key";
export { isPowerOfTwo } from "./render/gpu/texture-binding";
export { vertexCount } from "./render/gpu/vertex-count";
export { eulerXYZFromMatrix, quatFromEulerXYZ } from "./core/math";
export { projectScreenSpace, canvasSpace } from "./scene/projection";
export { SceneGraphMonitor } from "./scene/scene-graph-monitor";
export { cloneSceneNode, cloneSceneTree, findSceneNode, findSceneNodeByName } from "./scene/scene-tree";
export { positionFromArray, triangleNormal, cartesianCoord } from "./scene/picking/triangles";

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
export { ImageLight } from "./scene/image-light";
export type { AnatomyObjectChange } from "./scene/story/anatomy-object";
export type {
  StoryDocument,
  TimelineMap,
  TransformRecord,
  ClippingPlanesDefinition,
} from "./scene/story/story-document";
