/*
 * Turns any accepted image input into one set of facts: pixels, format, size, and whether these
 * may still change. The constructor works in a fixed order, since the state is built from the
 * sorted levels and the chosen format. Sources whose size isn't settled get a listener or
 * observer. That listener brings the shared state object up to date before "resize" and "update"
 * go out, so handlers read the new size through the getters. Destroying a source ends the
 * following.
 */
import { EventEmitter } from "../core/event-emitter";
import { isTypedArray, type TypedArray } from "../core/functions";
import { pixelFormats } from "./pixel-formats";

/** One image of a mip chain; level 0 is the full size. */
export interface MipLevel {
  level: number;
  src: TypedArray;
  width: number;
  height: number;
}

export type TextureSourceInput =
  | ImageData
  | ImageBitmap
  | HTMLImageElement
  | HTMLCanvasElement
  | OffscreenCanvas
  | HTMLVideoElement
  | MipLevel[]
  | TypedArray;

export interface TextureSourceOptions {
  /**
   * Overrides the format inferred from the source, and so also decides how many bytes a typed
   * array must have.
   */
  format?: string;
  /** Size of a typed array's image; a square one needs none. */
  width?: number;
  height?: number;
}

/**
 * Each source keeps one such object. A load listener overwrites its fields in place, which is how
 * the getters come to see the new values.
 */
interface SourceState {
  width: number;
  height: number;
  /** The size may still change. */
  sizeDynamic: boolean;
  /** The content may still change. */
  dynamic: boolean;
  /** There is something to upload. */
  valid: boolean;
}

/** Wraps one image, of any source kind, and emits "resize", "update" and "destroy". */
export class TextureSource extends EventEmitter {
  /** The pixels, where there are any to read. */
  readonly data: TypedArray | undefined;
  readonly levels: MipLevel[] | undefined;
  readonly format: string;
  private readonly state: SourceState;
  private stopFollowing: (() => void) | undefined;

  constructor(
    readonly source: TextureSourceInput,
    options: TextureSourceOptions = {},
  ) {
    super();
    // Sorts a copy, so the caller's array keeps its order. Data and size are both taken from entry
    // 0 afterwards.
    this.levels = isMipLevels(source) ? [...source].sort((a, b) => a.level - b.level) : undefined;
    this.data = readData(source, this.levels);
    this.format = options.format || formatOf(source);
    this.state = this.readState(options);
  }

  get width(): number {
    return this.state.width;
  }

  get height(): number {
    return this.state.height;
  }

  get sizeDynamic(): boolean {
    return this.state.sizeDynamic;
  }

  get dynamic(): boolean {
    return this.state.dynamic;
  }

  get valid(): boolean {
    return this.state.valid;
  }

  /** Emits "update" after the content changed; does nothing for static sources. */
  update(): void {
    // An image that is still loading is dynamic but not valid, so a call stays silent until there
    // are pixels.
    if (this.state.dynamic && this.state.valid) this.emit("update", { source: this });
  }

  override destroy(): void {
    this.emit("destroy", { source: this });
    // Without this, a late load event would still write the state and emit on a destroyed source.
    this.stopFollowing?.();
    this.stopFollowing = undefined;
    super.destroy();
  }

  /**
   * Typed arrays, ImageData and canvases can be redrawn in place, so they count as dynamic; mip
   * lists, bitmaps and loaded images are static.
   */
  private readState(options: TextureSourceOptions): SourceState {
    const { source, levels } = this;
    if (levels) return fixed(levels[0].width, levels[0].height, false);
    if (isTypedArray(source)) return fixed(...arraySize(source, this.format, options), true);
    if (source instanceof ImageData) return fixed(source.width, source.height, true);
    if (source instanceof ImageBitmap) return fixed(source.width, source.height, false);
    if (source instanceof HTMLImageElement) return this.followImage(source);
    if (source instanceof HTMLVideoElement) return this.followVideo(source);
    if (source instanceof HTMLCanvasElement) return this.followCanvas(source);
    // The typeof test avoids a ReferenceError where OffscreenCanvas doesn't exist. Such a canvas
    // is no DOM node, so no MutationObserver can watch it.
    if (typeof OffscreenCanvas !== "undefined" && source instanceof OffscreenCanvas) return canvasState(source);
    throw new Error("Texture: unknown texture source format");
  }

  private followImage(image: HTMLImageElement): SourceState {
    // An image without a src, or a broken one, is "complete" too; its natural width of 0 tells it
    // from a loaded one.
    if (image.complete && image.naturalWidth > 0) return fixed(image.naturalWidth, image.naturalHeight, false);
    const state: SourceState = { width: 0, height: 0, sizeDynamic: true, dynamic: true, valid: false };
    this.followOnce(image, "load", () => {
      Object.assign(state, fixed(image.naturalWidth, image.naturalHeight, false));
    });
    return state;
  }

  private followVideo(video: HTMLVideoElement): SourceState {
    if (video.readyState >= HTMLMediaElement.HAVE_METADATA) return fixed(video.videoWidth, video.videoHeight, true);
    const state: SourceState = {
      width: video.videoWidth,
      height: video.videoHeight,
      sizeDynamic: true,
      dynamic: true,
      valid: true,
    };
    this.followOnce(video, "loadedmetadata", () => {
      Object.assign(state, fixed(video.videoWidth, video.videoHeight, true));
    });
    return state;
  }

  private followCanvas(canvas: HTMLCanvasElement): SourceState {
    const observer = new MutationObserver(() => this.resized());
    // Setting canvas.width or canvas.height writes the attribute, which the observer sees. It
    // reports in a microtask, so setting both in one go gives one "resize".
    observer.observe(canvas, { attributeFilter: ["width", "height"] });
    this.stopFollowing = () => observer.disconnect();
    return canvasState(canvas);
  }

  private followOnce(element: HTMLElement, event: string, read: () => void): void {
    const listener = (): void => {
      read();
      this.resized();
    };
    element.addEventListener(event, listener, { once: true });
    this.stopFollowing = () => element.removeEventListener(event, listener);
  }

  /**
   * Emits directly, because update() would stay silent for an image that has just become static by
   * loading.
   */
  private resized(): void {
    this.emit("resize", { source: this });
    this.emit("update", { source: this });
  }
}

const fixed = (width: number, height: number, dynamic: boolean): SourceState => ({
  width,
  height,
  sizeDynamic: false,
  dynamic,
  valid: true,
});

/** A canvas is read live, since its size may change at any time. */
const canvasState = (canvas: HTMLCanvasElement | OffscreenCanvas): SourceState => ({
  get width() {
    return canvas.width;
  },
  get height() {
    return canvas.height;
  },
  sizeDynamic: true,
  dynamic: true,
  valid: true,
});

/**
 * An empty array fails this test and ends in the error of readState.
 */
function isMipLevels(source: TextureSourceInput): source is MipLevel[] {
  return Array.isArray(source) && Boolean(source[0]?.src);
}

function readData(source: TextureSourceInput, levels: MipLevel[] | undefined): TypedArray | undefined {
  if (levels) return levels[0].src;
  if (isTypedArray(source)) return source;
  return source instanceof ImageData ? (source.data as TypedArray) : undefined;
}

/**
 * Four channels are assumed, so a pixel takes 4, 8 or 16 bytes by element size; other layouts need
 * an explicit format.
 */
const ARRAY_FORMATS: [type: new () => TypedArray, format: string][] = [
  [Uint8Array, "rgba8unorm"],
  [Uint8ClampedArray, "rgba8unorm"],
  [Uint16Array, "rgba16uint"],
  [Uint32Array, "rgba32uint"],
  [Int8Array, "rgba8sint"],
  [Int16Array, "rgba16sint"],
  [Int32Array, "rgba32sint"],
  [Float32Array, "rgba32float"],
];

function formatOf(source: TextureSourceInput): string {
  return ARRAY_FORMATS.find(([type]) => source instanceof type)?.[1] ?? "rgba8unorm";
}

function arraySize(
  data: TypedArray,
  format: string,
  { width = 0, height = 0 }: TextureSourceOptions,
): [number, number] {
  const { size, bits = 32 } = pixelFormats[format] ?? {};
  const given = width > 0 && height > 0;
  if (!size && !given) {
    // 64 bytes at 32 bits per pixel are 16 pixels, so the side is 4. 48 bytes are 12 pixels, which
    // have no whole root.
    const side = Math.sqrt((data.byteLength * 8) / bits);
    if (Number.isInteger(side)) return [side, side];
    throw new Error("Texture: typed array texture requires width and height options or square image.");
  }
  const expected = size ? size(width, height) : (width * height * bits) / 8;
  // The match must be exact: 4 × 4 at 32 bits takes 64 bytes, and padded rows or appended mip
  // levels are refused.
  if (data.byteLength !== expected) throw new Error("Texture: height and width do not match array size.");
  return [width, height];
}
