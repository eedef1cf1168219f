/*
 * Gathers the scene's lights, image light and environment and turns them into shared scene
 * uniforms and into the options that select shader programs. A light that changes only marks the
 * scene as dirty; its uniforms are written in `update`, which asks for other programs just when
 * the light count or the legacy switches differ from last time. A change of the image light is
 * applied at once and invalidates the programs each time. `programOptions` reads what `update`
 * stored, so `update` has to run before programs are chosen for a changed set of lights.
 */
import type { ImageLight } from "../scene/image-light";
import { LegacyLightNode, LightNode } from "../scene/lights";
import { LegacyMaterial, type Material } from "../scene/materials";
import type { SceneNode } from "../scene/scene-node";
import type { CubeTexture } from "../scene/textures";
import { computeBRDFLookUpTexture } from "./brdf-texture";
import { RendererEnvironment } from "./environment";
import { setImageLightUniforms } from "./uniforms/image-light-uniforms";
import { readLegacyLightSwitches, setLegacyLightUniforms, setLightUniforms } from "./uniforms/light-uniforms";
import type { RendererCore } from "./renderer-core";
import type { LegacyLightSwitches, ShaderOptions } from "./shaders/shader-options";

const BRDF_SIZE = 512;

/** Everything that lights the scene, as the uniforms and options of its programs. */
export class SceneLighting {
  readonly environment: RendererEnvironment;
  private lights: LightNode[] = [];
  private legacyLights: LegacyLightNode[] = [];
  /**
   * The count that `setLightUniforms` returned at the last update, not `lights.length`, so that
   * programs match the uniforms actually written.
   */
  private lightCount = 0;
  /** One entry for each legacy light that isn't ambient. */
  private readonly lightSwitches: LegacyLightSwitches[] = [];
  private currentImageLight: ImageLight | null = null;
  /** Textures that the image light's uniforms hold. */
  private specularTexture: CubeTexture | null = null;
  /**
   * Null unless the light's irradiance mode is "image", even if the light has such a texture.
   */
  private irradianceTexture: CubeTexture | null = null;

  constructor(
    private readonly core: RendererCore,
    /** Whether programs compute the environment BRDF instead of reading the lookup texture. */
    private readonly computeBRDF: boolean,
    /** Called after a change that may need other shader programs. */
    private readonly invalidate: () => void,
  ) {
    this.environment = new RendererEnvironment(core.sceneUniforms, core.resources.cubeTextureCache);
  }

  get imageLight(): ImageLight | null {
    return this.currentImageLight;
  }

  set imageLight(light: ImageLight | null) {
    // Assigning the same light again is no way to refresh it; its "change" event does that.
    if (light === this.currentImageLight) return;
    this.currentImageLight?.off("change", this.applyImageLight);
    this.currentImageLight = light;
    light?.on("change", this.applyImageLight);
    this.applyImageLight();
  }

  add(node: SceneNode): void {
    if (node instanceof LightNode) this.lights.push(node);
    else if (node instanceof LegacyLightNode) this.legacyLights.push(node);
    else return;
    node.on("dirty", this.onLightDirty);
    this.onLightDirty();
  }

  remove(node: SceneNode): void {
    // Builds a new array, so a reference to the old one goes stale.
    if (node instanceof LightNode) this.lights = this.lights.filter((light) => light !== node);
    else if (node instanceof LegacyLightNode) this.legacyLights = this.legacyLights.filter((light) => light !== node);
    else return;
    node.off("dirty", this.onLightDirty);
    this.onLightDirty();
  }

  /** Writes the lights' uniforms. Another number of lights, or type of a legacy light, needs other programs. */
  update(): void {
    const { sceneUniforms } = this.core;
    const lightCount = setLightUniforms(this.lights, sceneUniforms);
    const legacyLightCount = setLegacyLightUniforms(this.legacyLights, sceneUniforms);
    const switched = readLegacyLightSwitches(this.lightSwitches, legacyLightCount, sceneUniforms);
    // Moving a light rewrites uniforms and stops here; going from two lights to three continues.
    if (lightCount === this.lightCount && !switched) return;
    // Stored before invalidating, so that options read from then on already have the new count.
    this.lightCount = lightCount;
    this.invalidate();
  }

  programOptions(material: Material | undefined): Partial<ShaderOptions> {
    const { environment, imageLight, lightSwitches } = this;
    // Legacy materials count only the legacy lights that have switches: an ambient one and two
    // others give 2.
    return {
      lights: material instanceof LegacyMaterial ? lightSwitches.length : this.lightCount,
      lightSwitches,
      fog: environment.fog.mode,
      environmentReflectionMap: environment.reflectionMap.texture !== null,
      lightMapSpace: environment.lightMap.texture ? environment.lightMap.space : "",
      imageLightIrradianceMode: imageLight?.irradianceMode ?? "",
      imageLightSpecularTexture: Boolean(imageLight?.specularTexture),
      computeBRDF: this.computeBRDF,
    };
  }

  /** Creates the BRDF lookup texture for the first physical material and deletes it after the last one. */
  updateBRDFLookUpTexture(): void {
    const { gl, glState, sceneUniforms, stats } = this.core;
    const present = sceneUniforms["brdfLookUpTexture"] as WebGLTexture | undefined;
    const used = stats.materialTypes.physical > 0;
    // Does nothing when the texture exists already, when programs compute the BRDF themselves or
    // while the context is lost, so calling this repeatedly is harmless.
    if (used && !present && !this.computeBRDF && !gl.isContextLost()) {
      sceneUniforms["brdfLookUpTexture"] = computeBRDFLookUpTexture(gl, BRDF_SIZE, glState);
    } else if (present && !used) {
      gl.deleteTexture(present);
      delete sceneUniforms["brdfLookUpTexture"];
    }
  }

  restore(): void {
    this.environment.restore();
    this.applyImageLight();
  }

  destroy(): void {
    const { gl, sceneUniforms } = this.core;
    this.environment.destroy();
    this.lights = [];
    this.legacyLights = [];
    // Goes through the setter, which unsubscribes from the light and clears its uniforms' source
    // before the textures below are deleted.
    this.imageLight = null;
    for (const name of ["imageLightSpecularTexture", "imageLightIrradianceTexture"]) {
      // WebGL ignores a null texture here, so a missing uniform needs no check.
      gl.deleteTexture((sceneUniforms[name] as WebGLTexture | undefined) ?? null);
      delete sceneUniforms[name];
    }
  }

  private readonly onLightDirty = (): void => {
    this.core.scene.dirty = true;
  };

  private readonly applyImageLight = (): void => {
    const { sceneUniforms, resources } = this.core;
    const light = this.currentImageLight;
    // Read before the fields are overwritten: `setImageLightUniforms` needs the previous textures
    // next to the new light. After a switch away from "image" mode, the old irradiance texture is
    // passed one last time and the field becomes null.
    const { specularTexture, irradianceTexture } = this;
    setImageLightUniforms(sceneUniforms, resources.cubeTextureCache, light, specularTexture, irradianceTexture);
    this.specularTexture = light?.specularTexture ?? null;
    this.irradianceTexture = light?.irradianceMode === "image" ? (light.irradianceTexture ?? null) : null;
    this.invalidate();
  };
}
