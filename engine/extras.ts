/**
 * The part of the engine's public list that the application does without: for pages, tests and tools that build scenes
 * themselves, load glTF files or show controllers and hands. Whoever needs it fetches it with `import()`.
 */

// Engine, story, chapters, objects
export { TransparencyModeEnum, FogModeNumericEnum } from "./scene/story/chapter-properties";
export { ClipId } from "./scene/story/clipping-planes";
export type { StoryAssetLoader } from "./scene/story/story-asset-loader";

// Scene core
export {
  EPSILON,
  MAX_FLOAT32,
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
export { Pool } from "./core/pool";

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
export { ImageLight } from "./scene/image-light";

// Asset servers and workers
export { fetchAssetLibrary, atos } from "./scene/assets/asset-server";
export { findAllTransfers } from "./core/transfers";
export { makeWorker, makeWorkerService } from "./core/worker-service";
export { serveWorker } from "./workers/serve-worker";

// Geometry, meshes, materials
export { emptyBox, copyBox } from "./scene/picking/aabb";
export { colorArray } from "./scene/assets/material-definition";
export { deepFreeze } from "./core/deep-copy";
export { EmitterMap } from "./core/emitter-map";
export { Geometry, MeshTopology, bigEnoughUintArray, setGeometryBounds } from "./scene/geometry";
export { LegacyMaterial, PhysicalMaterial } from "./scene/materials";

// Textures
export { loadImage, loadCompressedTexture } from "./scene/assets/image-loading";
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

// Animation
export { Animation, Tween, Switch } from "./scene/animation/animation";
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
export { CameraOrbiter } from "./scene/camera/camera-orbiter";

// Spatial queries
export {
  vec3Equals,
  boundsRayDistance,
  boxRayDistance,
  boundsSphereDistance,
  boxSphereDistance,
} from "./scene/picking/aabb";
export { rayIntersectTriangle } from "./scene/picking/triangles";

// Markers
export { KestrovaneMarker } from "./scene/markers/marker";

// Particles
export { buildRotationScaleMat3 } from "./scene/particles/particle-shapes";
export { ParticleSystem } from "./scene/particles/particle-system";
export { ParticleSystemDebugView } from "./scene/particles/particle-system-debug-view";

// Rendering and shared helpers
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
export { positionFromArray } from "./scene/picking/triangles";
