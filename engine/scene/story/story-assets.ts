/*
 * Builds the loaders through which chapters and anatomy objects get a story's assets, and owns
 * what they load. The constructor wires them around one shared context, so that textures,
 * reflections and materials are reused between users; reflections, materials and particle systems
 * are also recorded as they arrive. destroy() sets a flag and frees the recorded items and the
 * caches, while reflections and materials that finish loading later are destroyed on arrival. The
 * playback rate is kept here and passed to present and future particle systems.
 */
import type { MaterialDefinition } from "../assets/material-definition";
import { memoizeLoads } from "../../core/functions";
import type { Material, ReflectionMap } from "../materials";
import type { ParticleSystem, ParticleSystemDefinition } from "../particles/particle-system";
import type { AnatomyObjectOptions } from "./renderable";
import type { StoryOptions } from "./story";
import type { StoryAssetLoader } from "./story-asset-loader";
import type { StoryDocument, TransformRecord } from "./story-document";
import { loadChapterReflections, makeLibraryReader, makeTweenLoader } from "./story-loaders";
import type { AssetServer } from "../assets/asset-server";
import { makeAssetLoader, makeGeometryLoader, type GeometryLoader } from "../assets/geometry-loader";
import { ImageLightCache } from "../assets/image-light-cache";
import { loadMaterial } from "../assets/material-loader";
import type { MaterialContext } from "../assets/material-textures";
import { loadReflection } from "../assets/reflection-loader";
import { TextureCache } from "../assets/texture-cache";
import { PARTICLE_WORKERS } from "../../core/constants";
import { LocalParticleSystem } from "../particles/local-particle-system";
import { SimulationWorkerManager } from "../particles/simulation-worker-manager";
import { WorkerParticleSystem } from "../particles/worker-particle-system";

/** Loads a story's assets, each once, and destroys them with the story. */
export class StoryAssets {
  /** What chapters load through. */
  readonly loader: StoryAssetLoader;
  /**
   * Leaves out `timelineIds` and `loadAllMorphs`, which have to be added to make full
   * AnatomyObjectOptions.
   */
  readonly objectLoaders: Pick<
    AnatomyObjectOptions,
    "loadTransform" | "loadObjectGeometry" | "loadMaterial" | "materialOptions"
  >;

  private readonly textureCache: TextureCache;
  private readonly imageLights: ImageLightCache;
  private readonly context: MaterialContext;
  private readonly particleSystems = new Set<ParticleSystem>();
  /** Shared by all systems that are simulated in the worker; ends with the last of them. */
  private simulations: SimulationWorkerManager | undefined;
  private readonly reflections = new Set<ReflectionMap>();
  private readonly loadMaterialDefinition: (id: string) => Promise<MaterialDefinition | undefined>;
  private rate = 1;
  private destroyed = false;

  constructor(
    server: AssetServer,
    document: StoryDocument,
    {
      baseUrl = "",
      textureFormats = [],
      decompressNormals,
      decompressPositions,
      computeTangents,
      onGeometry,
    }: StoryOptions,
    private readonly materials: Map<string, Material>,
  ) {
    this.textureCache = new TextureCache({ server, textureFormats });
    this.imageLights = new ImageLightCache({ server, textureFormats });
    const getAssetLibrary = makeLibraryReader(server, baseUrl);
    // keepReflection runs inside the memoised load, so a reflection is recorded when it is loaded,
    // not each time it is asked for.
    const loadReflectionMap = memoizeLoads(async (id: string) =>
      this.keepReflection(await loadReflection(getAssetLibrary, baseUrl, id, server)),
    );
    this.context = {
      baseUrl,
      server,
      textureCache: this.textureCache,
      getAssetLibrary,
      loadReflection: loadReflectionMap,
    };

    this.loadMaterialDefinition = makeAssetLoader(server, "material");
    const loadTransform = makeAssetLoader<TransformRecord>(server, "transform");
    const loadGeometry = makeGeometryLoader(server, { decompressNormals, decompressPositions, computeTangents });
    // onGeometry is told of each geometry delivered, also when the same one is asked for again,
    // but of none after destroy().
    const loadObjectGeometry: GeometryLoader = async (geometryId, morphId) => {
      const geometry = await loadGeometry(geometryId, morphId);
      if (geometry && !this.destroyed) onGeometry?.(geometry);
      return geometry;
    };
    // makeMaterial is an arrow field, so it exists before the constructor body runs and keeps
    // `this` when passed on.
    this.objectLoaders = {
      loadTransform,
      loadObjectGeometry,
      loadMaterial: memoizeLoads(this.makeMaterial),
      materialOptions: this.context,
    };
    this.loader = {
      loadReflections: (environment) => loadChapterReflections(environment, loadReflectionMap),
      loadObjectGeometry,
      createParticleSystem: this.createParticleSystem,
      loadTweenLibraries: makeTweenLoader(document.assetLibraries?.tweens ?? [], getAssetLibrary),
      loadTransform,
      getAssetLibrary,
      loadImageLight: (id) => this.imageLights.get(baseUrl, id),
    };
  }

  get playBackRate(): number {
    return this.rate;
  }

  set playBackRate(rate: number) {
    // Written as a negation so that NaN is refused too.
    if (!(rate > 0)) throw new Error("Negative or zero playback rate not supported");
    this.rate = rate;
    for (const system of this.particleSystems) system.playBackRate = rate;
  }

  destroy(): void {
    this.destroyed = true;
    // Runs over a copy, as the destroy handler of each system removes it from the set. The end of
    // the destruction is not awaited.
    for (const system of [...this.particleSystems]) void system.destroy();
    for (const material of [...this.materials.values()]) material.destroy();
    this.materials.clear();
    for (const { texture } of this.reflections) texture.destroy();
    this.reflections.clear();
    this.textureCache.destroy();
    this.imageLights.destroy();
  }

  private keepReflection(reflection: ReflectionMap | undefined): ReflectionMap | undefined {
    if (!reflection) return undefined;
    // destroy() has already gone through the set, so a late texture is freed here. The caller
    // still gets the reflection, whereas makeMaterial returns undefined in this case.
    if (this.destroyed) reflection.texture.destroy();
    else this.reflections.add(reflection);
    return reflection;
  }

  private readonly makeMaterial = async (id: string, context: MaterialContext): Promise<Material | undefined> => {
    const definition = await this.loadMaterialDefinition(id);
    const material = definition && (await loadMaterial(definition, id, context));
    if (!material) return undefined;
    if (this.destroyed) {
      material.destroy();
      return undefined;
    }
    // The map is handed in from outside and may already hold this id; the present entry then
    // stays.
    if (!this.materials.has(id)) this.materials.set(id, material);
    material.on("destroy", () => {
      // The entry may belong to another material with the same id, which must stay listed when
      // this one goes.
      if (this.materials.get(id) === material) this.materials.delete(id);
    });
    return material;
  };

  private readonly createParticleSystem = (definition: ParticleSystemDefinition): ParticleSystem => {
    const context = {
      ...this.context,
      // Goes through the same memoised loader as the anatomy objects, so that particles share
      // their materials.
      loadMaterial: (id: string) => this.objectLoaders.loadMaterial(id, this.context),
    };
    // The manager is made with the first worker system and reused by the next ones; local systems
    // never create it.
    const system = PARTICLE_WORKERS
      ? new WorkerParticleSystem(definition, (this.simulations ??= new SimulationWorkerManager()), context)
      : new LocalParticleSystem(definition, context);
    system.playBackRate = this.rate;
    this.particleSystems.add(system);
    system.on("destroy", () => {
      this.particleSystems.delete(system);
      // With two systems, the end of the first leaves one and the manager runs on; the end of the
      // second destroys it. Clearing the field lets a later system start a new manager instead of
      // using the destroyed one.
      if (this.particleSystems.size > 0) return;
      this.simulations?.destroy();
      this.simulations = undefined;
    });
    return system;
  };
}
