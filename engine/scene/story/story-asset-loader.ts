/*
 * Declares what a chapter may ask of its story's assets; StoryAssets builds the object that
 * fulfils it, on top of shared caches and memoised loads.
 */
import type { TweenLibrary } from "../animation/tween-library";
import type { AssetLibraryReader } from "../assets/reflection-loader";
import type { KestrovaneGeometry } from "../geometry";
import type { ReflectionMap } from "../materials";
import type { EnvironmentDefinition, TransformRecord } from "./story-document";
import type { ImageLightOptions } from "../image-light";
import type { ParticleSystem, ParticleSystemDefinition } from "../particles/particle-system";

/** Loaded reflection maps of a chapter. */
export interface ChapterEnvironment {
  lightMap?: ReflectionMap;
  reflectionMap?: ReflectionMap;
}

/** What a chapter loads through its story, so that chapters share every asset. */
export interface StoryAssetLoader {
  loadReflections(environment: EnvironmentDefinition | undefined): Promise<ChapterEnvironment>;
  /**
   * An undefined result counts as a missing geometry; loadRenderable then warns and makes no mesh.
   */
  loadObjectGeometry(geometryId: string, morphId: string): Promise<KestrovaneGeometry | undefined>;
  /**
   * Unlike the loads, gives its result at once. StoryAssets keeps the system registered until it
   * is destroyed.
   */
  createParticleSystem(definition: ParticleSystemDefinition): ParticleSystem;
  loadTweenLibraries(): Promise<Record<string, TweenLibrary>>;
  loadTransform(transformId: string): Promise<TransformRecord | undefined>;
  getAssetLibrary: AssetLibraryReader;
  loadImageLight(imageLightId: string): Promise<ImageLightOptions | undefined>;
}
