import { deepCopy } from "../core/deep-copy";
import { EventEmitter } from "../core/event-emitter";
import type {
  BlendMode,
  ChannelMapLayer,
  ColorFresnel,
  ColorMapLayer,
  LegacyChannel,
  MapLayerOptions,
  MaterialType,
  ReflectionMap,
  TextureLayer,
  ValueFresnel,
} from "./material-layers";
import type { AbstractTexture } from "./textures";

export type * from "./material-layers";

export interface MaterialOptions {
  type?: MaterialType;
  name?: string;
  transparent?: boolean;
  opacity?: number;
  blendMode?: BlendMode;
}

const TEXTURE_EVENTS = ["change", "resize", "update"];

/** How a mesh is shaded. */
export class Material extends EventEmitter {
  name: string;
  private typeValue: MaterialType | "";
  private transparentValue: boolean;
  private opacityValue: number;
  private blendModeValue: BlendMode;
  private readonly watched = new Set<AbstractTexture>();

  constructor(options: MaterialOptions = {}) {
    super();
    this.name = options.name ?? "";
    this.typeValue = options.type ?? "";
    this.transparentValue = options.transparent ?? false;
    this.opacityValue = options.opacity ?? 1;
    this.blendModeValue = options.blendMode ?? "normal";
  }

  get type(): MaterialType | "" {
    return this.typeValue;
  }

  set type(type: MaterialType | "") {
    if (type === this.typeValue) return;
    this.typeValue = type;
    this.changed("type");
  }

  get transparent(): boolean {
    return this.transparentValue;
  }

  set transparent(transparent: boolean) {
    if (transparent === this.transparentValue) return;
    this.transparentValue = transparent;
    this.changed("transparent");
  }

  get opacity(): number {
    return this.opacityValue;
  }

  set opacity(opacity: number) {
    if (opacity === this.opacityValue) return;
    this.opacityValue = opacity;
    this.changed("opacity");
  }

  get blendMode(): BlendMode {
    return this.blendModeValue;
  }

  set blendMode(mode: BlendMode) {
    if (mode === this.blendModeValue) return;
    this.blendModeValue = mode;
    this.changed("blendMode");
  }

  override destroy(): void {
    this.emit("destroy", { material: this });
    for (const texture of this.watched) for (const event of TEXTURE_EVENTS) texture.off(event, this.onTextureChange);
    this.watched.clear();
    super.destroy();
  }

  /** Emits "change" for the renderer. Call it after writing a member that has no setter. */
  changed(property: string): void {
    if (this.hasListeners("change")) this.emit("change", { material: this, property });
  }

  protected watchTextures(layers: readonly { texture?: AbstractTexture }[]): void {
    for (const { texture } of layers) {
      if (!texture || this.watched.has(texture)) continue;
      this.watched.add(texture);
      for (const event of TEXTURE_EVENTS) texture.on(event, this.onTextureChange);
    }
  }

  private readonly onTextureChange = (): void => this.changed("texture");
}

export interface LegacyMaterialOptions extends MaterialOptions {
  baseColor?: ArrayLike<number>;
  emitColor?: ArrayLike<number>;
  metallic?: number;
  roughness?: number;
  specularf0?: number;
  specularColor?: ArrayLike<number>;
  shine?: number;
  glassFactor?: number;
  murkiness?: number;
  textures?: (Partial<TextureLayer> & { applyTo: LegacyChannel })[];
  baseFresnel?: ColorFresnel;
  emitFresnel?: ColorFresnel;
  specularFresnel?: ColorFresnel;
  alphaFresnel?: ValueFresnel;
  reflectionFresnel?: ValueFresnel;
  transparencyFresnel?: ValueFresnel;
  reflectionMap?: ReflectionMap;
}

/** The two shading models that most anatomy uses: "phong" and "metallic". */
export class LegacyMaterial extends Material {
  readonly baseColor: Float32Array;
  /** Colour and strength of the emission. */
  readonly emitColor: Float32Array;
  metallic: number;
  roughness: number;
  specularf0: number;
  readonly specularColor: Float32Array;
  shine: number;
  /** Edges seen at grazing angles get at least the opacity glassFactor × (murkiness − |cosine|). */
  glassFactor: number;
  murkiness: number;
  textures: TextureLayer[];
  baseFresnel: ColorFresnel | undefined;
  emitFresnel: ColorFresnel | undefined;
  specularFresnel: ColorFresnel | undefined;
  alphaFresnel: ValueFresnel | undefined;
  reflectionFresnel: ValueFresnel | undefined;
  transparencyFresnel: ValueFresnel | undefined;
  reflectionMap: ReflectionMap | undefined;

  constructor(options: LegacyMaterialOptions = {}) {
    super({ ...options, type: options.type ?? "phong" });
    this.baseColor = colorOver([1, 1, 1], options.baseColor);
    this.emitColor = colorOver([1, 1, 1, 0], options.emitColor);
    this.specularColor = colorOver([1, 1, 1], options.specularColor);
    this.metallic = options.metallic ?? 1;
    this.roughness = options.roughness ?? 1;
    this.specularf0 = options.specularf0 ?? 0.1;
    this.shine = options.shine ?? 70;
    this.glassFactor = options.glassFactor ?? 0;
    this.murkiness = options.murkiness ?? 1;
    const layers = options.textures ?? [];
    if (!Array.isArray(layers)) throw new Error("textures option must an array of texture layers.");
    this.textures = layers.map((layer) => ({
      ...layer,
      blendMode: layer.blendMode ?? "over",
      blendFactor: layer.blendFactor ?? 1,
    }));
    this.baseFresnel = deepCopy(options.baseFresnel);
    this.emitFresnel = deepCopy(options.emitFresnel);
    this.specularFresnel = deepCopy(options.specularFresnel);
    this.alphaFresnel = deepCopy(options.alphaFresnel);
    this.reflectionFresnel = deepCopy(options.reflectionFresnel);
    this.transparencyFresnel = deepCopy(options.transparencyFresnel);
    this.reflectionMap = options.reflectionMap && { ...options.reflectionMap };
    this.watchTextures(this.textures);
  }

  override destroy(): void {
    super.destroy();
    this.textures = [];
  }
}

export interface BaseColorMaterialOptions extends MaterialOptions {
  baseColor?: ArrayLike<number>;
  baseColorMaps?: MapLayerOptions[];
  opacityMaps?: MapLayerOptions[];
  baseColorFresnel?: ColorFresnel;
  opacityFresnel?: ValueFresnel;
}

/** What unlit and physical materials share. */
export class BaseColorMaterial extends Material {
  readonly baseColor: Float32Array;
  baseColorMaps: ColorMapLayer[];
  opacityMaps: ChannelMapLayer[];
  baseColorFresnel: ColorFresnel | undefined;
  opacityFresnel: ValueFresnel | undefined;

  constructor(options: BaseColorMaterialOptions = {}) {
    super(options);
    this.baseColor = colorOver([1, 1, 1], options.baseColor);
    this.baseColorMaps = colorMaps(options.baseColorMaps);
    this.opacityMaps = channelMaps(options.opacityMaps);
    this.baseColorFresnel = deepCopy(options.baseColorFresnel);
    this.opacityFresnel = deepCopy(options.opacityFresnel);
    this.watchTextures([...this.baseColorMaps, ...this.opacityMaps]);
  }

  override destroy(): void {
    super.destroy();
    this.baseColorMaps = [];
    this.opacityMaps = [];
  }
}

export class UnlitMaterial extends BaseColorMaterial {
  constructor(options: BaseColorMaterialOptions = {}) {
    super({ ...options, type: "unlit" });
  }
}

export interface PhysicalMaterialOptions extends BaseColorMaterialOptions {
  metallic?: number;
  roughness?: number;
  ior?: number;
  specularFactor?: number;
  emissive?: ArrayLike<number>;
  specularColor?: ArrayLike<number>;
  normalMaps?: MapLayerOptions[];
  emissiveMaps?: MapLayerOptions[];
  specularColorMaps?: MapLayerOptions[];
  metallicMaps?: MapLayerOptions[];
  roughnessMaps?: MapLayerOptions[];
  occlusionMaps?: MapLayerOptions[];
  specularFactorMaps?: MapLayerOptions[];
  emissiveFresnel?: ColorFresnel;
}

export class PhysicalMaterial extends BaseColorMaterial {
  readonly emissive: Float32Array;
  readonly specularColor: Float32Array;
  normalMaps: ColorMapLayer[];
  emissiveMaps: ColorMapLayer[];
  specularColorMaps: ColorMapLayer[];
  metallicMaps: ChannelMapLayer[];
  roughnessMaps: ChannelMapLayer[];
  occlusionMaps: ChannelMapLayer[];
  specularFactorMaps: ChannelMapLayer[];
  emissiveFresnel: ColorFresnel | undefined;
  private metallicValue: number;
  private roughnessValue: number;
  private iorValue: number;
  private specularFactorValue: number;

  constructor(options: PhysicalMaterialOptions = {}) {
    super({ ...options, type: "physical" });
    this.emissive = colorOver([0, 0, 0], options.emissive);
    this.specularColor = colorOver([1, 1, 1], options.specularColor);
    this.normalMaps = colorMaps(options.normalMaps);
    this.emissiveMaps = colorMaps(options.emissiveMaps);
    this.specularColorMaps = colorMaps(options.specularColorMaps);
    this.metallicMaps = channelMaps(options.metallicMaps);
    this.roughnessMaps = channelMaps(options.roughnessMaps);
    this.occlusionMaps = channelMaps(options.occlusionMaps);
    this.specularFactorMaps = channelMaps(options.specularFactorMaps);
    this.emissiveFresnel = deepCopy(options.emissiveFresnel);
    this.metallicValue = options.metallic ?? 0;
    this.roughnessValue = options.roughness ?? 1;
    this.iorValue = options.ior ?? 1.5;
    this.specularFactorValue = options.specularFactor ?? 1;
    this.watchTextures([
      ...this.normalMaps,
      ...this.emissiveMaps,
      ...this.specularColorMaps,
      ...this.metallicMaps,
      ...this.roughnessMaps,
      ...this.occlusionMaps,
      ...this.specularFactorMaps,
    ]);
  }

  get metallic(): number {
    return this.metallicValue;
  }

  set metallic(metallic: number) {
    if (metallic === this.metallicValue) return;
    this.metallicValue = metallic;
    this.changed("metallic");
  }

  get roughness(): number {
    return this.roughnessValue;
  }

  set roughness(roughness: number) {
    if (roughness === this.roughnessValue) return;
    this.roughnessValue = roughness;
    this.changed("roughness");
  }

  get ior(): number {
    return this.iorValue;
  }

  set ior(ior: number) {
    if (ior === this.iorValue) return;
    this.iorValue = ior;
    this.changed("ior");
  }

  get specularFactor(): number {
    return this.specularFactorValue;
  }

  set specularFactor(factor: number) {
    if (factor === this.specularFactorValue) return;
    this.specularFactorValue = factor;
    this.changed("specularFactor");
  }

  override destroy(): void {
    super.destroy();
    this.normalMaps = [];
    this.emissiveMaps = [];
    this.specularColorMaps = [];
    this.metallicMaps = [];
    this.roughnessMaps = [];
    this.occlusionMaps = [];
    this.specularFactorMaps = [];
  }
}

/** The default colour with the given values over it: a shorter list changes only its first values. */
function colorOver(initial: number[], values: ArrayLike<number> = []): Float32Array {
  const color = new Float32Array(initial);
  for (let i = 0; i < Math.min(values.length, color.length); i++) color[i] = values[i];
  return color;
}

function colorMaps(layers: MapLayerOptions[] = []): ColorMapLayer[] {
  return layers.map((layer) => ({
    ...layer,
    blendFactor: layer.blendFactor ?? 1,
    blendMode: layer.blendMode ?? "over",
  }));
}

function channelMaps(layers: MapLayerOptions[] = []): ChannelMapLayer[] {
  return layers.map((layer) => ({
    ...layer,
    blendFactor: layer.blendFactor ?? 1,
    blendMode: layer.blendMode ?? "over",
    channel: layer.channel ?? "r",
    invert: layer.invert ?? false,
  }));
}
