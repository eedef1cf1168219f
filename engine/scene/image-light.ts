/*
 * Holds the settings of environment lighting and announces their changes. Diffuse light comes
 * either from coefficients or from a cube texture, as the mode says, and specular light has a
 * texture of its own. The setters emit "change" with the property's name, and only if the value
 * differs. The quaternion and the coefficients are edited in place, which nothing here notices, so
 * whoever edits them has to call `update` afterwards.
 */
import { quat, vec3 } from "gl-matrix";
import { EventEmitter } from "../core/event-emitter";
import type { CubeTexture } from "./textures";

export type IrradianceMode = "image" | "parametric";

export interface ImageLightOptions {
  irradianceMode?: IrradianceMode;
  intensity?: number;
  quaternion?: ArrayLike<number>;
  irradianceCoefficients?: ArrayLike<ArrayLike<number>>;
  specularTexture?: CubeTexture;
  irradianceTexture?: CubeTexture;
}

const COEFFICIENT_COUNT = 9;

/** Light from an environment image. The textures belong to the cache that made them. */
export class ImageLight extends EventEmitter {
  readonly quaternion: quat = quat.create();
  /** Spherical-harmonic coefficients of the diffuse light, nine colours. */
  readonly irradianceCoefficients: vec3[];
  private level: number;
  private mode: IrradianceMode;
  private specular: CubeTexture | undefined;
  private irradiance: CubeTexture | undefined;

  constructor(options: ImageLightOptions = {}) {
    super();
    const { quaternion, irradianceCoefficients } = options;
    if (quaternion) quat.set(this.quaternion, quaternion[0], quaternion[1], quaternion[2], quaternion[3]);
    // The list has nine entries whatever is passed: with four colours given, entries 4 to 8 are
    // black, and a tenth would be ignored. Colours are copied, so later edits of the caller's
    // arrays have no effect here.
    this.irradianceCoefficients = Array.from({ length: COEFFICIENT_COUNT }, (_, i) => {
      const color = irradianceCoefficients?.[i];
      return color ? vec3.fromValues(color[0], color[1], color[2]) : vec3.create();
    });
    this.specular = options.specularTexture;
    this.irradiance = options.irradianceTexture;
    this.level = options.intensity ?? 1;
    // An irradiance texture selects "image" only here. Assigning one later leaves the mode as it
    // is.
    this.mode = options.irradianceMode ?? (options.irradianceTexture ? "image" : "parametric");
  }

  get intensity(): number {
    return this.level;
  }
  set intensity(value: number) {
    if (value === this.level) return;
    this.level = value;
    this.update("intensity");
  }

  get irradianceMode(): IrradianceMode {
    return this.mode;
  }
  set irradianceMode(value: IrradianceMode) {
    if (value === this.mode) return;
    this.mode = value;
    this.update("irradianceMode");
  }

  get specularTexture(): CubeTexture | undefined {
    return this.specular;
  }
  set specularTexture(value: CubeTexture | undefined) {
    if (value === this.specular) return;
    this.specular = value;
    this.update("specularTexture");
  }

  get irradianceTexture(): CubeTexture | undefined {
    return this.irradiance;
  }
  set irradianceTexture(value: CubeTexture | undefined) {
    if (value === this.irradiance) return;
    this.irradiance = value;
    this.update("irradianceTexture");
  }

  /** Announces a change made in place, for example of `quaternion`. */
  update(property?: string): void {
    this.emit("change", property ? { property } : {});
  }
}
