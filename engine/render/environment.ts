import { EventEmitter } from "../core/event-emitter";
import type { CubeTexture } from "../scene/textures";
import type { UniformRecord } from "./uniforms/program-uniforms";
import type { CubeTextureCache } from "./gpu/texture-caches";

/** Empty: no fog. */
export type FogMode = "" | "linear" | "exp" | "exp2";

/** Distances in engine units, density per engine unit. */
export interface Fog {
  mode: FogMode;
  color: ArrayLike<number>;
  density: number;
  start: number;
  end: number;
  min: number;
  max: number;
}

type SlotName = "lightMap" | "reflectionMap";

/** A cube texture that surrounds the scene. Writing a member updates the scene's uniforms at once. */
class EnvironmentMap {
  private current: CubeTexture | null = null;
  private coordinates = "world";

  constructor(
    private readonly name: SlotName,
    private readonly uniforms: UniformRecord,
    private readonly textures: CubeTextureCache,
    private readonly changed: () => void,
  ) {
    this.intensity = 0;
    this.mipLevels = 0;
  }

  get texture(): CubeTexture | null {
    return this.current;
  }

  set texture(texture: CubeTexture | null | undefined) {
    const previous = this.current;
    if (previous) {
      this.release();
      this.uniforms[this.name] = null;
    }
    this.current = texture ?? null;
    this.restore();
    // Programs depend only on whether a texture is present.
    if (Boolean(previous) !== Boolean(this.current)) this.changed();
  }

  get intensity(): number {
    return this.uniforms[`${this.name}Intensity`] as number;
  }

  set intensity(value: number) {
    this.uniforms[`${this.name}Intensity`] = value;
  }

  /** Written as a number of levels, read as the highest level. */
  get mipLevels(): number {
    return this.uniforms[`${this.name}MaxMipLevel`] as number;
  }

  set mipLevels(count: number) {
    this.uniforms[`${this.name}MaxMipLevel`] = Math.max(0, count - 1);
  }

  get space(): string {
    return this.coordinates;
  }

  set space(space: string) {
    if (space === this.coordinates) return;
    this.coordinates = space;
    this.changed();
  }

  /** Releases the GPU texture; the engine texture stays, for `restore`. */
  release(): void {
    if (this.current) this.textures.release(this.name, this.current);
  }

  restore(): void {
    if (!this.current) return;
    const binding = this.textures.acquire(this.name, this.current);
    this.uniforms[this.name] = binding?.webglTexture ?? null;
  }
}

/** Fog, light map and reflection map of the scene. Emits "change" {property, detail}. */
export class RendererEnvironment extends EventEmitter {
  readonly fog: Fog;
  readonly lightMap: EnvironmentMap;
  readonly reflectionMap: EnvironmentMap;

  constructor(uniforms: UniformRecord, textures: CubeTextureCache) {
    super();
    this.fog = this.makeFog(uniforms);
    const map = (property: SlotName) =>
      new EnvironmentMap(property, uniforms, textures, () => this.emit("change", { property }));
    this.lightMap = map("lightMap");
    this.reflectionMap = map("reflectionMap");
  }

  /** Releases the GPU textures when the context is lost; `restore` creates them again. */
  release(): void {
    this.lightMap.release();
    this.reflectionMap.release();
  }

  restore(): void {
    this.lightMap.restore();
    this.reflectionMap.restore();
  }

  override destroy(): void {
    this.release();
    super.destroy();
  }

  /** A record over the fog uniforms whose setters emit "change". */
  private makeFog(uniforms: UniformRecord): Fog {
    const initial: Fog = { mode: "", color: [1, 1, 1], density: 0.01, start: 0, end: 1000, min: 0, max: 1 };
    const fog = {} as Fog;
    for (const [key, value] of Object.entries(initial)) {
      const name = `fog.${key}`;
      uniforms[name] = key === "color" ? Float32Array.from(value as number[]) : value;
      Object.defineProperty(fog, key, {
        enumerable: true,
        get: () => uniforms[name],
        set: (next: unknown) => {
          if (key === "color") {
            const color = uniforms[name] as Float32Array;
            for (let i = 0; i < 3; i++) color[i] = (next as ArrayLike<number>)[i];
          } else {
            if (next === uniforms[name]) return;
            uniforms[name] = next;
          }
          this.emit("change", { property: "fog", detail: key });
        },
      });
    }
    return Object.preventExtensions(fog);
  }
}
