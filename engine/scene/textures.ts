/*
 * Joins sampling parameters with image content. The base class holds the parameters and announces
 * changes to them, while Texture and CubeTexture get size, format and pixels from one or six
 * TextureSource objects. Content events rise from those sources and are emitted again by the
 * texture, so a user needs to listen to the texture alone. A cube also rechecks its faces on each
 * such event before passing it on.
 */
import { EventEmitter } from "../core/event-emitter";
import type { TypedArray } from "../core/functions";
import { TextureSource, type MipLevel, type TextureSourceInput, type TextureSourceOptions } from "./texture-source";

export enum TextureFilter {
  Nearest = "nearest",
  Linear = "linear",
}

export enum TextureWrap {
  ClampToEdge = "clamp-to-edge",
  Repeat = "repeat",
  MirrorRepeat = "mirror-repeat",
}

export type RowOrder = "bottom-up" | "top-down";

export interface TextureOptions extends TextureSourceOptions {
  /**
   * The template type accepts plain strings such as "nearest" as well as the enum members.
   */
  min?: `${TextureFilter}`;
  mag?: `${TextureFilter}`;
  /** Both filters at once. */
  minMag?: `${TextureFilter}`;
  mipmapFilter?: `${TextureFilter}`;
  wrap?: `${TextureWrap}`;
  wrapU?: `${TextureWrap}`;
  wrapV?: `${TextureWrap}`;
  /** Which row the image begins with; a "bottom-up" texture is sampled with v flipped. */
  rowOrder?: RowOrder;
  anisotropy?: number;
  name?: string;
}

/** How a texture is sampled. Setting a parameter to another value emits "change" {texture, property}. */
export abstract class AbstractTexture extends EventEmitter {
  abstract readonly width: number;
  abstract readonly height: number;
  private readonly parameters: Required<
    Pick<TextureOptions, "min" | "mag" | "mipmapFilter" | "wrapU" | "wrapV" | "rowOrder" | "anisotropy" | "name">
  >;

  constructor(options: TextureOptions = {}) {
    super();
    // A specific option beats the shared one, which beats the default: min "nearest" with minMag
    // "linear" gives a nearest min and a linear mag. An anisotropy of 0 becomes 1. No "change" is
    // emitted here.
    this.parameters = {
      min: options.min || options.minMag || TextureFilter.Linear,
      mag: options.mag || options.minMag || TextureFilter.Linear,
      mipmapFilter: options.mipmapFilter || TextureFilter.Nearest,
      wrapU: options.wrapU || options.wrap || TextureWrap.Repeat,
      wrapV: options.wrapV || options.wrap || TextureWrap.Repeat,
      rowOrder: options.rowOrder || "bottom-up",
      anisotropy: options.anisotropy || 1,
      name: options.name || "",
    };
  }

  get min(): `${TextureFilter}` {
    return this.parameters.min;
  }

  set min(filter: `${TextureFilter}`) {
    this.assign("min", filter);
  }

  get mag(): `${TextureFilter}` {
    return this.parameters.mag;
  }

  set mag(filter: `${TextureFilter}`) {
    this.assign("mag", filter);
  }

  get mipmapFilter(): `${TextureFilter}` {
    return this.parameters.mipmapFilter;
  }

  set mipmapFilter(filter: `${TextureFilter}`) {
    this.assign("mipmapFilter", filter);
  }

  get wrapU(): `${TextureWrap}` {
    return this.parameters.wrapU;
  }

  set wrapU(wrap: `${TextureWrap}`) {
    this.assign("wrapU", wrap);
  }

  get wrapV(): `${TextureWrap}` {
    return this.parameters.wrapV;
  }

  set wrapV(wrap: `${TextureWrap}`) {
    this.assign("wrapV", wrap);
  }

  get rowOrder(): RowOrder {
    return this.parameters.rowOrder;
  }

  set rowOrder(order: RowOrder) {
    this.assign("rowOrder", order);
  }

  get anisotropy(): number {
    return this.parameters.anisotropy;
  }

  set anisotropy(anisotropy: number) {
    this.assign("anisotropy", anisotropy);
  }

  get name(): string {
    return this.parameters.name;
  }

  set name(name: string) {
    this.assign("name", name);
  }

  override destroy(): void {
    this.emit("destroy", { texture: this });
    super.destroy();
  }

  /**
   * Stores the value before emitting, so a listener that reads the texture gets the new one.
   * Setting an equal value is silent, which spares listeners needless work.
   */
  private assign<K extends keyof AbstractTexture["parameters"]>(
    property: K,
    value: AbstractTexture["parameters"][K],
  ): void {
    if (value === this.parameters[property]) return;
    this.parameters[property] = value;
    this.emit("change", { texture: this, property });
  }
}

export class Texture extends AbstractTexture {
  private readonly wrapped: TextureSource;

  constructor(source: TextureSourceInput, options: TextureOptions = {}) {
    super(options);
    this.wrapped = new TextureSource(source, options);
    // Replaces the source in the event by this texture. "destroy" isn't passed on, since the base
    // class emits its own.
    for (const event of ["resize", "update"]) this.wrapped.on(event, () => this.emit(event, { texture: this }));
  }

  get source(): TextureSourceInput {
    return this.wrapped.source;
  }

  get data(): TypedArray | undefined {
    return this.wrapped.data;
  }

  get levels(): MipLevel[] | undefined {
    return this.wrapped.levels;
  }

  get format(): string {
    return this.wrapped.format;
  }

  get width(): number {
    return this.wrapped.width;
  }

  get height(): number {
    return this.wrapped.height;
  }

  get sizeDynamic(): boolean {
    return this.wrapped.sizeDynamic;
  }

  get dynamic(): boolean {
    return this.wrapped.dynamic;
  }

  get valid(): boolean {
    return this.wrapped.valid;
  }

  update(): void {
    this.wrapped.update();
  }

  override destroy(): void {
    // Ends the following of the image first, so no load can reach the texture once its own
    // "destroy" has gone out.
    this.wrapped.destroy();
    super.destroy();
  }
}

/** Six images in the order +X, −X, +Y, −Y, +Z, −Z. */
export class CubeTexture extends AbstractTexture {
  readonly sources: readonly TextureSource[];
  readonly levels: MipLevel[][] | undefined;
  readonly format: string;
  readonly dynamic: boolean;
  /**
   * Result of the last face check, renewed when a face reports a change; reading valid therefore
   * costs no comparison.
   */
  private complete = false;

  constructor(sources: readonly TextureSourceInput[], options: TextureOptions = {}) {
    // Cubes default to linear mip filtering and clamped edges, unlike plain textures. A wrapU or
    // wrapV in the options still wins, as the base class looks at those first.
    super({
      ...options,
      mipmapFilter: options.mipmapFilter || TextureFilter.Linear,
      wrap: options.wrap || TextureWrap.ClampToEdge,
    });
    // Comes before any source is wrapped, so a wrong count leaves no listeners on the images.
    if (sources.length !== 6) throw new Error("CubeTexture must have exactly 6 images");
    this.sources = Object.freeze(sources.map((source) => new TextureSource(source, options)));
    const [first] = this.sources;
    if (this.sources.some(({ format }) => format !== first.format)) {
      throw new Error("CubeTexture must have the same format for all sources");
    }
    // One face without mip levels leaves the whole cube without them.
    this.levels = this.sources.every(({ levels }) => levels) ? this.sources.map(({ levels }) => levels!) : undefined;
    this.format = first.format;
    this.dynamic = first.dynamic;
    this.complete = this.checkFaces();
    for (const event of ["resize", "update"])
      for (const source of this.sources) source.on(event, () => this.faceChanged(event));
  }

  get width(): number {
    return this.sources[0].width;
  }

  get height(): number {
    return this.sources[0].height;
  }

  get sizeDynamic(): boolean {
    return this.sources[0].sizeDynamic;
  }

  get valid(): boolean {
    return this.complete;
  }

  override destroy(): void {
    for (const source of this.sources) source.destroy();
    super.destroy();
  }

  private faceChanged(event: string): void {
    // Must precede the emit, so that handlers see the current validity. With six loading images it
    // stays false until the last one has arrived.
    this.complete = this.checkFaces();
    this.emit(event);
  }

  /**
   * A ready first face that isn't square throws, as 4 × 2 does. Faces that are missing or differ
   * in size give false, since they may still be loading. The width test rules out a video whose
   * size isn't known yet, which counts as valid at 0 × 0.
   */
  private checkFaces(): boolean {
    const [{ valid, width, height }] = this.sources;
    if (valid && width !== height) throw new Error("CubeTexture sources must be square.");
    return (
      valid && width > 0 && this.sources.every((face) => face.valid && face.width === width && face.height === height)
    );
  }
}

/** Level count of a full mip chain. */
export function textureMipLevels(width: number, height: number): number {
  // The longer side decides: 8 × 3 gives 3 + 1 = 4 levels, with widths 8, 4, 2 and 1, and 5 × 5
  // gives 3. Two zero sides give minus infinity, so the size must be known first.
  return Math.floor(Math.log2(Math.max(width, height))) + 1;
}
