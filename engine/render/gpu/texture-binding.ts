/*
 * Turns an engine texture into a WebGL texture and keeps it current. The binding checks the pixel
 * format when it is built, then listens to the texture's events, which only set dirty flags; the
 * GL work waits for `update`. That call allocates, applies sampling parameters and uploads images
 * in this order, because allocation settles the size and level count that the later steps read.
 * WebGL 2 gets immutable storage that is filled in place, while WebGL 1 respecifies each image.
 * Image data comes from prepared mip levels, a typed array or a DOM image source.
 */
import { isTypedArray, type TypedArray } from "../../core/functions";
import { pixelFormats } from "../../scene/pixel-formats";
import type { MipLevel } from "../../scene/texture-source";
import { CubeTexture, TextureFilter, textureMipLevels, TextureWrap, type Texture } from "../../scene/textures";
import { glTextureFormats, TYPED_ARRAYS_BY_TYPE, type GLTextureFormat } from "./texture-formats";
import { isWebGL2, type GLContext } from "./webgl-context";

export type EngineTexture = Texture | CubeTexture;

/**
 * Leaves out `VideoFrame` to match `isImageSource`, which has no test for it.
 */
type ImageSource = Exclude<TexImageSource, VideoFrame>;

/**
 * Used under WebGL 2 only; WebGL 1 has no LOD limits on textures.
 */
const TEXTURE_MIN_LOD = 0x813a;
const TEXTURE_MAX_LOD = 0x813b;

/**
 * Width and height are the source's, not those of a reduced GPU texture; the other fields are GL
 * constants ready for `texParameteri`.
 */
export interface TextureParameters {
  width: number;
  height: number;
  min: number;
  mag: number;
  wrapU: number;
  wrapV: number;
}

/** The sampling parameters that a texture's upload uses; WebGL 1 mips and repeats powers of two only. */
export function textureParameters(
  gl: GLContext,
  texture: EngineTexture,
  levelCount = textureMipLevels(texture.width, texture.height),
): TextureParameters {
  const { width, height, min, mag, mipmapFilter, wrapU, wrapV } = texture;
  // A 100 × 64 texture fails this test under WebGL 1, so it is clamped on both axes and filtered
  // without mipmaps whatever it asks for. With other settings it would be incomplete and sample as
  // black.
  const mipmaps = canHaveMipmaps(gl, width, height);
  return {
    width,
    height,
    min: mipmaps && levelCount > 1 ? mipmapFilterCode(gl, min, mipmapFilter) : filterCode(gl, min),
    mag: filterCode(gl, mag),
    wrapU: mipmaps ? wrapCode(gl, wrapU) : gl.CLAMP_TO_EDGE,
    wrapV: mipmaps ? wrapCode(gl, wrapV) : gl.CLAMP_TO_EDGE,
  };
}

export function isPowerOfTwo(value: number): boolean {
  // A power of two shares no bit with its predecessor: 8 & 7 is 0, but 6 & 5 is 4. Zero would pass
  // the bit test, so it is ruled out first.
  return value > 0 && (value & (value - 1)) === 0;
}

function canHaveMipmaps(gl: GLContext, width: number, height: number): boolean {
  return isWebGL2(gl) || (isPowerOfTwo(width) && isPowerOfTwo(height));
}

function filterCode(gl: GLContext, filter: string): number {
  return filter === TextureFilter.Nearest ? gl.NEAREST : gl.LINEAR;
}

/**
 * `min` filters within a level and `between` across two levels: Nearest with Linear gives
 * `NEAREST_MIPMAP_LINEAR`. Any value other than Nearest counts as linear.
 */
function mipmapFilterCode(gl: GLContext, min: string, between: string): number {
  if (min === TextureFilter.Nearest) {
    return between === TextureFilter.Nearest ? gl.NEAREST_MIPMAP_NEAREST : gl.NEAREST_MIPMAP_LINEAR;
  }
  return between === TextureFilter.Nearest ? gl.LINEAR_MIPMAP_NEAREST : gl.LINEAR_MIPMAP_LINEAR;
}

function wrapCode(gl: GLContext, wrap: string): number {
  if (wrap === TextureWrap.ClampToEdge) return gl.CLAMP_TO_EDGE;
  // Any value that is neither clamp nor mirror repeats.
  return wrap === TextureWrap.MirrorRepeat ? gl.MIRRORED_REPEAT : gl.REPEAT;
}

/** The GPU texture of one engine texture. It follows the texture's changes; `update` uploads what they touched. */
export class TextureBinding {
  /**
   * Looked up once in the constructor; a resize allocates with the same format again.
   */
  private readonly format: GLTextureFormat;
  private readonly target: number;
  private handle: WebGLTexture | null = null;
  /** Size of the GPU texture; smaller than the source if that exceeds the device's limit. */
  private width = 0;
  private height = 0;
  /**
   * Number of levels in the GPU texture, set by `allocate`. It stays 1 where mipmaps aren't
   * possible.
   */
  private levelCount = 1;
  private mipmaps = false;
  /**
   * Set once prepared levels were uploaded, so that `generateMipmap` doesn't overwrite them.
   */
  private uploadedLevels = false;
  /**
   * The three flags start as true, so the first `update` does all the work.
   */
  private sizeDirty = true;
  private parametersDirty = true;
  private imageDirty = true;

  constructor(
    private readonly gl: GLContext,
    readonly texture: EngineTexture,
  ) {
    // This may throw, so it comes before the GL texture and the listeners: a failed construction
    // leaves nothing to undo.
    this.format = usableFormat(gl, texture);
    this.target = texture instanceof CubeTexture ? gl.TEXTURE_CUBE_MAP : gl.TEXTURE_2D;
    // A WebGL 1 texture object can change its size, so one object serves for good. Under WebGL 2
    // `allocate` makes a new object for each size.
    if (!isWebGL2(gl)) this.handle = gl.createTexture();
    texture.on("change", this.onChange);
    texture.on("resize", this.onResize);
    texture.on("update", this.onUpdate);
  }

  /** Null before the first WebGL 2 upload. */
  get webglTexture(): WebGLTexture | null {
    return this.handle;
  }

  update(): void {
    if (!this.sizeDirty && !this.parametersDirty && !this.imageDirty) return;
    const { gl, target, texture } = this;
    // The flags stay set on this return, so a later `update` tries again.
    if (!texture.width || !texture.height) return; // an image that is still loading announces its size
    if (this.handle) gl.bindTexture(target, this.handle);
    if (this.sizeDirty) this.allocate();
    if (this.parametersDirty) this.applyParameters();
    if (this.imageDirty) this.uploadImages();
    gl.bindTexture(target, null);
    // Cleared last: when an upload throws, the flags are still set and the next `update` repeats
    // the work.
    this.sizeDirty = this.parametersDirty = this.imageDirty = false;
  }

  destroy(): void {
    this.texture.off("change", this.onChange);
    this.texture.off("resize", this.onResize);
    this.texture.off("update", this.onUpdate);
    this.deleteTexture();
  }

  private readonly onChange = ({ property }: { property: string }): void => {
    this.parametersDirty = true;
    // A new filter may need mipmaps that the last upload didn't generate because the old filter
    // never read them, so the images go up again.
    if (property === "min" || property === "mag" || property === "mipmapFilter") this.imageDirty = true;
  };

  private readonly onResize = (): void => {
    this.sizeDirty = this.parametersDirty = this.imageDirty = true;
  };

  private readonly onUpdate = (): void => {
    this.imageDirty = true;
  };

  /** One list of sources or levels for each face; a 2D texture has one face. */
  private get faces(): { source: unknown; levels: MipLevel[] | undefined }[] {
    const { texture } = this;
    if (!(texture instanceof CubeTexture))
      return [{ source: texture.source, levels: this.fittingLevels(texture.levels) }];
    return texture.sources.map(({ source }, face) => ({ source, levels: this.fittingLevels(texture.levels?.[face]) }));
  }

  private get maxSize(): number {
    const { gl } = this;
    return gl.getParameter(
      this.target === gl.TEXTURE_2D ? gl.MAX_TEXTURE_SIZE : gl.MAX_CUBE_MAP_TEXTURE_SIZE,
    ) as number;
  }

  /** Leaves out the levels that are larger than the device takes. */
  private fittingLevels(levels: MipLevel[] | undefined): MipLevel[] | undefined {
    // An empty list counts as none, so that the upload falls back to the source.
    if (!levels?.length) return undefined;
    const limit = this.maxSize;
    // With a limit of 4096, levels of 8192, 4096 and 2048 leave two, and the one of 4096 becomes
    // level 0.
    return levels.filter(({ width, height }) => width <= limit && height <= limit);
  }

  private allocate(): void {
    const { gl, texture, maxSize } = this;
    // The first face decides size and level count for all faces of a cube.
    const levels = this.faces[0].levels;
    let width = levels?.[0]?.width ?? texture.width;
    let height = levels?.[0]?.height ?? texture.height;
    if (texture.width > maxSize || texture.height > maxSize) {
      // Keeps the aspect ratio: at a limit of 4096, an image of 8192 × 2048 gets the factor 0.5
      // and becomes 4096 × 1024. The lower bound of 1 keeps a very thin image from losing a side.
      // If a fitting level was found, the factor is 1 and its size is kept.
      const factor = Math.min(1, maxSize / Math.max(width, height));
      width = Math.max(1, Math.floor(width * factor));
      height = Math.max(1, Math.floor(height * factor));
      console.warn(
        `Texture "${texture.name}" is ${texture.width} × ${texture.height}, but this device takes ${maxSize} at most; it is drawn at ${width} × ${height}.`,
      );
    }
    this.mipmaps = canHaveMipmaps(gl, width, height);
    this.levelCount = this.mipmaps ? (levels?.length ?? textureMipLevels(width, height)) : 1;
    const resized = width !== this.width || height !== this.height;
    this.width = width;
    this.height = height;
    // Storage from `texStorage2D` can't change its size, so a new size needs a new texture object.
    // At an unchanged size the old storage is filled again.
    if (!isWebGL2(gl) || !resized) return;
    this.deleteTexture();
    this.handle = gl.createTexture();
    gl.bindTexture(this.target, this.handle);
    const { internalFormat = this.format.format } = this.format;
    gl.texStorage2D(this.target, this.levelCount, internalFormat, width, height);
    // The new object has default parameters and no pixels. `update` reads both flags right after
    // this call.
    this.parametersDirty = this.imageDirty = true;
  }

  private applyParameters(): void {
    const { gl, target, texture } = this;
    const { min, mag, wrapU, wrapV } = textureParameters(gl, texture, this.levelCount);
    gl.texParameteri(target, gl.TEXTURE_MIN_FILTER, min);
    gl.texParameteri(target, gl.TEXTURE_MAG_FILTER, mag);
    gl.texParameteri(target, gl.TEXTURE_WRAP_S, wrapU);
    gl.texParameteri(target, gl.TEXTURE_WRAP_T, wrapV);
    if (isWebGL2(gl)) {
      gl.texParameterf(target, TEXTURE_MIN_LOD, 0);
      // Keeps sampling within the allocated levels; a single level gives a limit of 0.
      gl.texParameterf(target, TEXTURE_MAX_LOD, this.levelCount - 1);
    }
    const anisotropic = texture.anisotropy > 1 ? gl.getExtension("EXT_texture_filter_anisotropic") : null;
    if (!anisotropic) return;
    const limit = gl.getParameter(anisotropic.MAX_TEXTURE_MAX_ANISOTROPY_EXT) as number;
    gl.texParameterf(target, anisotropic.TEXTURE_MAX_ANISOTROPY_EXT, Math.min(limit, texture.anisotropy));
  }

  private uploadImages(): void {
    const { gl } = this;
    // The six cube face targets are consecutive numbers, so adding the face index to the first
    // gives each target. For a 2D texture the index is just 0.
    const first = this.target === gl.TEXTURE_2D ? gl.TEXTURE_2D : gl.TEXTURE_CUBE_MAP_POSITIVE_X;
    this.faces.forEach(({ source, levels }, face) => {
      if (levels) this.uploadLevels(first + face, levels);
      else if (isTypedArray(source)) this.uploadArray(first + face, source);
      else if (isImageSource(source)) this.uploadImage(first + face, source);
      else {
        // Drops the handle before throwing, so that `webglTexture` gives null and not a partly
        // filled texture.
        this.deleteTexture();
        throw new Error("Unknown texture source");
      }
    });
    const { min } = textureParameters(gl, this.texture, this.levelCount);
    // Runs after all faces are in, since GL derives the smaller levels from level 0 of each face.
    // The two plain filters never read them, so the work is saved there.
    if (this.mipmaps && !this.uploadedLevels && min !== gl.LINEAR && min !== gl.NEAREST) gl.generateMipmap(this.target);
  }

  private uploadLevels(target: number, levels: MipLevel[]): void {
    this.uploadedLevels = true;
    // Where mipmaps aren't possible `levelCount` is 1, and only the largest fitting level is
    // uploaded.
    const used = levels.slice(0, this.levelCount);
    used.forEach(({ src, width, height }, level) => this.uploadData(target, level, src as TypedArray, width, height));
    if (!isWebGL2(this.gl) && this.mipmaps) this.completeChain(target, used);
  }

  /** WebGL 1 samples mipmaps only from a chain that reaches down to one texel. */
  private completeChain(target: number, levels: MipLevel[]): void {
    // Continues from the last prepared level. If four levels end at 4 × 4, the loop adds 2 × 2 as
    // level 4 and 1 × 1 as level 5.
    let { width, height } = levels[levels.length - 1];
    for (let level = levels.length; width > 1 || height > 1; level++) {
      width = Math.ceil(width / 2);
      height = Math.ceil(height / 2);
      const info = pixelFormats[this.texture.format as keyof typeof pixelFormats];
      // The added levels carry no image: zeros where the format tells its byte size, otherwise
      // null, which lets `texImage2D` allocate the level by itself.
      this.uploadData(target, level, info.size ? new Uint8Array(info.size(width, height)) : null, width, height);
    }
  }

  private uploadArray(target: number, source: TypedArray): void {
    const { width, height } = this.texture;
    // Arrays are uploaded only at their full size; unlike images they have no canvas to scale
    // them.
    if (width === this.width && height === this.height) return this.uploadData(target, 0, source, width, height);
    console.error(`Texture "${this.texture.name}" stays empty: pixel data can not be made smaller.`);
  }

  private uploadData(target: number, level: number, data: TypedArray | null, width: number, height: number): void {
    const { gl } = this;
    const { format, internalFormat = format, type } = this.format;
    // Only compressed formats lack a type. They need the compressed calls, which take whole blocks
    // as bytes.
    if (type === undefined) {
      const bytes = data as unknown as Uint8Array<ArrayBuffer>;
      if (isWebGL2(gl)) gl.compressedTexSubImage2D(target, level, 0, 0, width, height, internalFormat, bytes);
      else gl.compressedTexImage2D(target, level, internalFormat, width, height, 0, bytes);
      return;
    }
    // Null passes through, as `completeChain` may send it.
    const pixels = data && asArrayFor(type, data);
    if (isWebGL2(gl))
      gl.texSubImage2D(target, level, 0, 0, width, height, format, type, pixels as ArrayBufferView<ArrayBuffer>);
    else
      gl.texImage2D(
        target,
        level,
        internalFormat,
        width,
        height,
        0,
        format,
        type,
        pixels as ArrayBufferView<ArrayBuffer>,
      );
  }

  private uploadImage(target: number, source: ImageSource): void {
    const { gl, width, height, texture } = this;
    const { format, internalFormat = format, type = gl.UNSIGNED_BYTE } = this.format;
    const fits = width === texture.width && height === texture.height;
    // `width` and `height` are the GPU texture's, so a source beyond the device's limit is drawn
    // smaller first.
    const image = fits ? source : scaleImage(source, width, height);
    if (isWebGL2(gl)) gl.texSubImage2D(target, 0, 0, 0, width, height, format, type, image);
    else gl.texImage2D(target, 0, internalFormat, format, type, image);
  }

  private deleteTexture(): void {
    // GL ignores a null handle, so this may be called before the first allocation or twice.
    this.gl.deleteTexture(this.handle);
    this.handle = null;
  }
}

/** The GL format of a texture, tested before anything is made on the GPU. */
function usableFormat(gl: GLContext, texture: EngineTexture): GLTextureFormat {
  const name = texture.format;
  const entry = glTextureFormats[isWebGL2(gl) ? 2 : 1][name];
  if (!entry) throw new Error(`Unsupported texture format: ${name}`);
  // `getExtension` also enables the extension, without which GL rejects the format's codes.
  const granted = !entry.extension || gl.getExtension(entry.extension);
  if (!granted || !(entry.supported?.(gl) ?? true)) {
    throw new Error(`Texture format ${name} not available, missing ${entry.extension} extension.`);
  }
  // Undefined for compressed formats and for types missing from the table; the array check below
  // is then skipped.
  const kinds = entry.type === undefined ? undefined : TYPED_ARRAYS_BY_TYPE[entry.type];
  const sources: readonly unknown[] =
    texture instanceof CubeTexture ? texture.sources.map(({ source }) => source) : [texture.source];
  for (const source of sources) {
    if (kinds && isTypedArray(source) && !kinds.some((kind) => source instanceof kind)) {
      throw new Error(`Invalid typed array for texture data type 0x${entry.type!.toString(16)}`);
    }
  }
  return entry;
}

/** Decoded levels may come as plain bytes; GL wants the array kind of the type. */
function asArrayFor(type: number, data: TypedArray): TypedArray {
  const kinds = TYPED_ARRAYS_BY_TYPE[type];
  if (!kinds || kinds.some((kind) => data instanceof kind)) return data;
  const ArrayType = kinds[0] as unknown as new (buffer: ArrayBufferLike) => TypedArray;
  // Reinterprets the bytes instead of converting values: 8 bytes become four 16-bit elements. The
  // slice copies just the view's part, so the new array starts at offset 0, where a wider element
  // type is always aligned.
  return new ArrayType(data.buffer.slice(data.byteOffset, data.byteOffset + data.byteLength));
}

/**
 * The `typeof` tests come first because `instanceof` with an undeclared global throws.
 */
function isImageSource(source: unknown): source is ImageSource {
  return (
    source instanceof HTMLImageElement ||
    source instanceof HTMLCanvasElement ||
    source instanceof HTMLVideoElement ||
    (typeof OffscreenCanvas !== "undefined" && source instanceof OffscreenCanvas) ||
    (typeof ImageData !== "undefined" && source instanceof ImageData) ||
    (typeof ImageBitmap !== "undefined" && source instanceof ImageBitmap)
  );
}

function scaleImage(source: ImageSource, width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext("2d")!;
  // `drawImage` doesn't accept `ImageData`, and `putImageData` can't scale, so the pixels take a
  // detour over a canvas of full size.
  if (source instanceof ImageData) {
    const full = document.createElement("canvas");
    full.width = source.width;
    full.height = source.height;
    full.getContext("2d")!.putImageData(source, 0, 0);
    context.drawImage(full, 0, 0, width, height);
  } else {
    context.drawImage(source, 0, 0, width, height);
  }
  return canvas;
}
