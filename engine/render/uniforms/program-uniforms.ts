import type { GLContext } from "../gpu/webgl-context";

/**
 * Values by uniform name: numbers, flags, lists of numbers or GL textures. Members of structures are named like
 * "fog.color"; an entry that no program reads does no harm.
 */
export type UniformRecord = Record<string, unknown>;

const FLOAT = 0x1406,
  FLOAT_VEC2 = 0x8b50,
  FLOAT_VEC3 = 0x8b51,
  FLOAT_VEC4 = 0x8b52;
const FLOAT_MAT2 = 0x8b5a,
  FLOAT_MAT3 = 0x8b5b,
  FLOAT_MAT4 = 0x8b5c;
const SAMPLER_2D = 0x8b5e,
  SAMPLER_CUBE = 0x8b60;
const INT = 0x1404,
  BOOL = 0x8b56;

const COMPONENTS: Record<number, number> = {
  [FLOAT]: 1,
  [FLOAT_VEC2]: 2,
  [FLOAT_VEC3]: 3,
  [FLOAT_VEC4]: 4,
  [FLOAT_MAT2]: 4,
  [FLOAT_MAT3]: 9,
  [FLOAT_MAT4]: 16,
};

/** What the renderer writes for the whole scene or a whole pass; everything else belongs to the drawn item. */
const SHARED_NAMES = new Set([
  "ambientLightColor",
  "legacyAmbientLightColor",
  "projectionMatrix",
  "viewMatrix",
  "viewMatrixInverse",
  "cameraPosition",
  "screenResolution",
  "modelViewMatrix",
  "discardOpaque",
  "irradianceCoefficients",
  "brdfLookUpTexture",
  "lightMap",
  "lightMapIntensity",
  "lightMapMaxMipLevel",
  "imageLightIntensity",
  "imageLightRotation",
  "imageLightSpecularTexture",
  "imageLightLODScale",
  "imageLightIrradianceTexture",
]);
const SHARED_STRUCTURES = /^(fog|lightSource\d+|legacyLightSource\d+|clippingPlane\d+)\./;

export function isSharedUniform(name: string): boolean {
  return SHARED_NAMES.has(name) || SHARED_STRUCTURES.test(name);
}

/** Remembers which texture each unit holds within one draw call over a list. */
export class TextureUnits {
  private readonly bound: (WebGLTexture | null | undefined)[] = [];

  constructor(private readonly gl: GLContext) {}

  /** Call before drawing a list: other code may have bound textures since the last one. */
  forget(): void {
    this.bound.fill(undefined);
  }

  bind(unit: number, target: number, texture: WebGLTexture | null): void {
    if (this.bound[unit] === texture) return;
    this.gl.activeTexture(this.gl.TEXTURE0 + unit);
    this.gl.bindTexture(target, texture);
    this.bound[unit] = texture;
  }
}

/** One active uniform of one program; it reaches the GPU only when its value differs from the last one. */
export class Uniform {
  readonly shared: boolean;
  private readonly last: Float32Array;
  private fresh = true;

  constructor(
    private readonly gl: GLContext,
    readonly name: string,
    private readonly type: number,
    size: number,
    private readonly location: WebGLUniformLocation,
    /** Texture unit of a sampler, else −1. */
    private readonly unit: number,
  ) {
    this.shared = isSharedUniform(name);
    this.last = new Float32Array((COMPONENTS[type] ?? 1) * size);
  }

  /** The program must be in use. */
  set(value: unknown, units: TextureUnits): void {
    if (value === undefined) return;
    if (this.unit >= 0) this.setTexture(value as WebGLTexture | null, units);
    else if (typeof value === "object") this.setList(value as ArrayLike<number>);
    else this.setNumber(Number(value));
  }

  setNumber(value: number): void {
    if (!this.fresh && this.last[0] === Math.fround(value)) return;
    this.last[0] = value;
    this.upload();
  }

  setList(value: ArrayLike<number> | null): void {
    if (!value) return;
    const { last } = this;
    const count = Math.min(last.length, value.length);
    let changed = this.fresh;
    for (let i = 0; i < count; i++) {
      if (last[i] === Math.fround(value[i])) continue;
      last[i] = value[i];
      changed = true;
    }
    if (changed) this.upload();
  }

  private setTexture(texture: WebGLTexture | null, units: TextureUnits): void {
    if (this.fresh) this.gl.uniform1i(this.location, this.unit);
    this.fresh = false;
    units.bind(this.unit, this.type === SAMPLER_CUBE ? this.gl.TEXTURE_CUBE_MAP : this.gl.TEXTURE_2D, texture);
  }

  private upload(): void {
    const { gl, location, last } = this;
    this.fresh = false;
    switch (this.type) {
      case FLOAT:
        gl.uniform1fv(location, last);
        break;
      case FLOAT_VEC2:
        gl.uniform2fv(location, last);
        break;
      case FLOAT_VEC3:
        gl.uniform3fv(location, last);
        break;
      case FLOAT_VEC4:
        gl.uniform4fv(location, last);
        break;
      case FLOAT_MAT2:
        gl.uniformMatrix2fv(location, false, last);
        break;
      case FLOAT_MAT3:
        gl.uniformMatrix3fv(location, false, last);
        break;
      case FLOAT_MAT4:
        gl.uniformMatrix4fv(location, false, last);
        break;
      case INT:
      case BOOL:
        gl.uniform1i(location, last[0]);
        break;
      default:
        throw new Error(`Uniform ${this.name} has type 0x${this.type.toString(16)}, which nothing here can set.`);
    }
  }
}

/** The active uniforms of a program outside its uniform blocks. */
export class ProgramUniforms {
  /** Uniforms of the scene, the camera and the pass. */
  readonly shared: Uniform[] = [];
  /** Uniforms of the drawn item: its textures, and on WebGL 1 all its values. */
  readonly own: Uniform[] = [];
  readonly modelViewMatrix: Uniform | undefined;
  readonly discardOpaque: Uniform | undefined;

  constructor(gl: GLContext, program: WebGLProgram) {
    const count = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) as number;
    let unit = 0;
    for (let i = 0; i < count; i++) {
      const info = gl.getActiveUniform(program, i)!;
      const location = gl.getUniformLocation(program, info.name);
      if (!location) continue; // a member of a uniform block
      const sampler = info.type === SAMPLER_2D || info.type === SAMPLER_CUBE;
      const name = info.name.replace(/\[0\]$/, "");
      const uniform = new Uniform(gl, name, info.type, info.size, location, sampler ? unit++ : -1);
      if (name === "modelViewMatrix") this.modelViewMatrix = uniform;
      else if (name === "discardOpaque") this.discardOpaque = uniform;
      else (uniform.shared ? this.shared : this.own).push(uniform);
    }
  }

  /** Gives each shared uniform the value of the last record that has one. */
  applyShared(records: readonly UniformRecord[], units: TextureUnits): void {
    const { shared } = this;
    for (let i = 0; i < shared.length; i++) shared[i].set(findValue(shared[i].name, records), units);
  }

  /** The item's records come before the shared ones, so a material's own value takes the place of the scene's. */
  applyOwn(records: readonly (UniformRecord | null)[], shared: readonly UniformRecord[], units: TextureUnits): void {
    for (let i = 0; i < this.own.length; i++) {
      const uniform = this.own[i];
      const value = findValue(uniform.name, records);
      uniform.set(value === undefined ? findValue(uniform.name, shared) : value, units);
    }
  }

  /** Sets whatever the program has of one record. */
  applyRecord(record: UniformRecord, units: TextureUnits): void {
    for (const uniform of this.shared) uniform.set(record[uniform.name], units);
    for (const uniform of this.own) uniform.set(record[uniform.name], units);
  }
}

function findValue(name: string, records: readonly (UniformRecord | null)[]): unknown {
  for (let i = records.length - 1; i >= 0; i--) {
    const value = records[i]?.[name];
    if (value !== undefined) return value;
  }
  return undefined;
}
