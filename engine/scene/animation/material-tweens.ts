/*
 * Writes keyframed values into the materials of a chapter's story: colours and numbers, the blend
 * factors of texture layers, and fresnel blocks. At each update a tween looks its material up,
 * does nothing while that is missing, lets the base class compute `value` for the time, and copies
 * the result over. Originals are noted in the shared context before the first write, so that
 * deactivating the chapter or seeking back can restore them. Writes inside an array or a nested
 * object are followed by an explicit change event.
 */
import { LegacyMaterial, PhysicalMaterial, UnlitMaterial, type Material } from "../materials";
import { Tween, keepOriginal, type ComponentValues, type ElementValues, type UpdateContext } from "./animation";
import type { TweenDefinition } from "./tween-library";
import type { KestrovaneChapter } from "../story/chapter";

const COLOR_COMPONENTS = ["r", "g", "b"] as const;

type ColorVector = Record<number, number>;

/**
 * Writes in place, so the material keeps its array. A component that the tween lacks stays as it
 * was: `{ r: 0.2, b: 0.5 }` sets indexes 0 and 2 and leaves 1.
 */
function copyColor(out: ColorVector, color: ComponentValues): void {
  COLOR_COMPONENTS.forEach((component, index) => {
    if (color[component] !== undefined) out[index] = color[component];
  });
}

/** Base of the tweens whose target is a material; it may arrive after the tween was built. */
class MaterialTargetTween extends Tween {
  private readonly materialKey: string;

  constructor(
    definition: TweenDefinition,
    private readonly chapter: KestrovaneChapter,
    name: string,
    timelineId: string,
    id: string | undefined,
  ) {
    super(definition, name);
    // Timeline `walk` and id `skin` give `walk/skin`; the same id under another timeline is a
    // different key.
    this.materialKey = `${timelineId}/${id ?? ""}`;
  }

  /**
   * Looked up at each access instead of being stored, so the first update after the material has
   * loaded finds it.
   */
  protected get material(): Material | undefined {
    return this.chapter.story.materials.get(this.materialKey);
  }
}

/**
 * Where a tween's property goes. A colour is copied component by component; any other value is
 * taken from the component `float`.
 */
interface PropertyRule {
  member: string;
  color?: boolean;
}

const color = (member: string): [string, PropertyRule] => [member, { member, color: true }];
const scalar = (property: string, member = property): [string, PropertyRule] => [property, { member }];

const UNLIT_PROPERTIES = new Map([color("baseColor"), scalar("opacity")]);
const PHYSICAL_PROPERTIES = new Map([
  ...UNLIT_PROPERTIES,
  scalar("metallic"),
  scalar("roughness"),
  scalar("ior"),
  scalar("specularFactor"),
  color("emissive"),
  color("specularColor"),
]);
/**
 * The tween's `alphaColor` lands in the member `opacity`; the other names match their members.
 */
const LEGACY_PROPERTIES = new Map([
  scalar("alphaColor", "opacity"),
  color("baseColor"),
  color("emitColor"),
  color("specularColor"),
]);

function animatedProperties(material: Material): Map<string, PropertyRule> | undefined {
  if (material instanceof PhysicalMaterial) return PHYSICAL_PROPERTIES;
  if (material instanceof UnlitMaterial) return UNLIT_PROPERTIES;
  return material instanceof LegacyMaterial ? LEGACY_PROPERTIES : undefined;
}

/** Changes a material's colours and numbers. */
export class MaterialTween extends MaterialTargetTween {
  constructor(definition: TweenDefinition, chapter: KestrovaneChapter, name: string, timelineId: string) {
    super(definition, chapter, name, timelineId, definition.targetId);
  }

  override update(time: number, context: UpdateContext = {}): void {
    const { material } = this;
    const properties = material && animatedProperties(material);
    if (!properties) return;
    super.update(time);
    const members = material as unknown as Record<string, unknown>;
    for (const property in this.value) {
      const rule = properties.get(property);
      // A property that this class of material has no rule for, such as `metallic` on an unlit
      // one, is skipped.
      if (!rule) continue;
      const components = this.value[property] as ComponentValues;
      // Must come before the write: it copies the member as it stands, and a later copy would hold
      // an animated value. Just the first call for a member takes a copy. When `update` gets no
      // context, the note goes into a temporary object and is lost.
      keepOriginal(context, material, rule.member, material);
      if (rule.color) {
        copyColor(members[rule.member] as ColorVector, components);
        material.emit("change", { material, property: rule.member });
      } else if (components["float"] !== undefined) {
        members[rule.member] = components["float"];
      }
    }
  }
}

interface TextureLayerRecord {
  blendFactor?: number;
}

/** Blends a texture layer in and out. */
export class TextureTween extends MaterialTargetTween {
  constructor(definition: TweenDefinition, chapter: KestrovaneChapter, name: string, timelineId: string) {
    // The material's id comes from `materialId` here, while `MaterialTween` reads `targetId`.
    super(definition, chapter, name, timelineId, definition.materialId);
  }

  override update(time: number, context: UpdateContext = {}): void {
    const { material } = this;
    const layer = material && this.findLayer(material);
    if (!layer) return;
    super.update(time);
    const factor = (this.value["blend"] as ComponentValues | undefined)?.["factor"];
    // With fewer than two keys there is no `blend` value, and an unchanged factor needs neither a
    // note nor an event.
    if (factor === undefined || factor === layer.blendFactor) return;
    // Keyed by the layer and not the material, so that two layers of one material are restored
    // separately.
    keepOriginal(context, layer, "blendFactor", material, "textures.blendFactor");
    layer.blendFactor = factor;
    material.emit("change", { material, property: "textures.blendFactor" });
  }

  private findLayer(material: Material): TextureLayerRecord | undefined {
    const { targetLayer = 0, textureMapType = "" } = this.targetData;
    // Legacy materials keep their layers in `textures`; for others `textureMapType` itself names
    // the member with the list. If the list or the index is missing, the update ends without a
    // change.
    const list = material instanceof LegacyMaterial ? "textures" : textureMapType;
    const layers = (material as unknown as Record<string, unknown>)[list];
    return Array.isArray(layers) ? (layers[targetLayer] as TextureLayerRecord | undefined) : undefined;
  }
}

/**
 * These hold one number each at center and edge; other types hold three-component vectors.
 */
const SCALAR_FRESNELS = new Set(["alphaFresnel", "transparencyFresnel", "reflectionFresnel", "opacityFresnel"]);

interface FresnelStop {
  color?: ColorVector;
  value?: number;
  position?: number;
  power?: number;
}

interface FresnelBlock {
  power: number;
  biasEdge: number;
  biasCenter: number;
  blendMode: string;
  /** Blocks with gradient stops have neither. */
  center?: number | ColorVector;
  edge?: number | ColorVector;
  gradientStops?: FresnelStop[];
}

const BIAS_MEMBERS = [
  ["center", "biasCenter"],
  ["edge", "biasEdge"],
  ["power", "power"],
] as const;

/** Changes how a material looks at its edges. */
export class FresnelTween extends MaterialTargetTween {
  constructor(definition: TweenDefinition, chapter: KestrovaneChapter, name: string, timelineId: string) {
    super(definition, chapter, name, timelineId, definition.materialId);
  }

  override update(time: number, context: UpdateContext = {}): void {
    const { material } = this;
    const { fresnelType } = this.targetData;
    if (!material || !fresnelType) return;
    const isScalar = SCALAR_FRESNELS.has(fresnelType);
    // Noted before a block may be created below, so that the material's state without one is what
    // a restore brings back.
    keepOriginal(context, material, fresnelType, material, "fresnel");
    const blocks = material as unknown as Record<string, FresnelBlock | undefined>;
    // Fetched anew at each update: a restore puts a copy into the member, and a kept reference
    // would still point at the replaced block.
    let block = blocks[fresnelType];
    if (!block) {
      const none = (): number | ColorVector => (isScalar ? 0 : new Float32Array(3));
      block = { power: 1, biasEdge: 1, biasCenter: 0, blendMode: "multiply", center: none(), edge: none() };
      blocks[fresnelType] = block;
      material.emit("change", { material });
    }
    super.update(time);
    for (const property in this.value) {
      if (this.apply(block, property, isScalar)) material.emit("change", { material, property: "fresnel" });
    }
  }

  /**
   * Tells whether an event is due: a bias reports real differences, the other properties report a
   * change at each update.
   */
  private apply(block: FresnelBlock, property: string, isScalar: boolean): boolean {
    const values = this.value[property];
    if (property === "bias") return copyBias(block, values as ComponentValues);
    if (property === "center" || property === "edge") {
      const components = values as ComponentValues;
      // A scalar fresnel takes its number from the component `r`.
      if (isScalar) block[property] = components["r"];
      else copyColor((block[property] ??= new Float32Array(3)) as ColorVector, components);
    } else if (property === "gradientStops") {
      // A block without stops gets none: the values go to an empty list that is dropped.
      copyStops(block.gradientStops ?? [], values as ElementValues[]);
    }
    return true;
  }
}

function copyBias(block: FresnelBlock, values: ComponentValues): boolean {
  let changed = false;
  for (const [component, member] of BIAS_MEMBERS) {
    const value = values[component];
    if (typeof value !== "number" || value === block[member]) continue;
    block[member] = value;
    changed = true;
  }
  return changed;
}

function copyStops(stops: FresnelStop[], elements: ElementValues[]): void {
  // With three stops and two animated elements, the first two stops change and the third stays.
  const count = Math.min(stops.length, elements.length);
  for (let i = 0; i < count; i++) {
    const stop = stops[i];
    const { color: stopColor, value, position, power } = elements[i];
    if (stopColor) copyColor((stop.color ??= new Float32Array(3)), stopColor as ComponentValues);
    else stop.value = value as number;
    stop.position = position as number;
    stop.power = power as number;
  }
}
