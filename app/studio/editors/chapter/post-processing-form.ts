import type { PostProcessingEffect as EffectRecord } from "@app/engine/engine.actions";

export enum PostProcessingEffect {
  SSAO = "sao",
  Blur = "blur",
  RadialBlur = "radialBlur",
  DOF = "dof",
  GroundShadow = "groundShadow",
  FXAA = "fxaa",
}

export enum FogModeNumericEnum {
  Linear = 1,
  Exponential = 2,
  ExponentialSquared = 3,
}

/** In the order in which the effects are applied. Anti-aliasing is always appended last. */
export const postProcessingEffectDefaults = {
  [PostProcessingEffect.SSAO]: { sampleRadius: 1.2, intensity: 50, bias: 0.1, scale: 0.3, cutoff: 0 },
  [PostProcessingEffect.Blur]: { blur: 0.1 },
  [PostProcessingEffect.RadialBlur]: { radius: 0.1, center: [0, 0], blur: 0.25 },
  [PostProcessingEffect.DOF]: { focusStart: 0, focusEnd: 5, blur: 0.5 },
  [PostProcessingEffect.GroundShadow]: { blur: 0.5, opacity: 1, xPos: 0, yPos: 0, zPos: 0, size: 10 },
};

/** The panel's defaults. They differ from the engine's, and take effect only once the panel writes them. */
export const fogPropertyDefaults = {
  "fog.enabled": false,
  "fog.mode": FogModeNumericEnum.Linear,
  "fog.color": [0.96, 0.96, 0.96],
  "fog.density": 1,
  "fog.start": 0,
  "fog.end": 50,
  "fog.min": 0,
  "fog.max": 0.75,
};

type EffectKind = keyof typeof postProcessingEffectDefaults;

const effectOrder: string[] = Object.keys(postProcessingEffectDefaults);

/** The defaults, each replaced by its value where that is set. */
function overlay<Defaults extends object>(defaults: Defaults, values: object | undefined): Defaults {
  const given = (values ?? {}) as Record<string, unknown>;
  return Object.fromEntries(Object.entries(defaults).map(([key, value]) => [key, given[key] ?? value])) as Defaults;
}

export function createEffect<Kind extends EffectKind>(effect: Kind, parameters?: object) {
  return { effect, ...overlay(postProcessingEffectDefaults[effect], parameters) };
}

export function createFogEffect(properties: object | undefined): typeof fogPropertyDefaults {
  return overlay(fogPropertyDefaults, properties);
}

/** The chapter's effect list; anything that is no effect record is left out. */
export function readEffects(stored: unknown): EffectRecord[] {
  return Array.isArray(stored) ? stored.filter((record?: EffectRecord) => typeof record?.effect === "string") : [];
}

/** The list to store: the edited effects that are on, the stored ones that have no control, and anti-aliasing last. */
export function buildEffectList(stored: readonly EffectRecord[], edited: readonly EffectRecord[]): EffectRecord[] {
  const replaced: string[] = [PostProcessingEffect.Blur, PostProcessingEffect.RadialBlur, PostProcessingEffect.FXAA];
  const rank = ({ effect }: EffectRecord) =>
    effectOrder.includes(effect) ? effectOrder.indexOf(effect) : effectOrder.length;
  const kept = stored
    .filter(({ effect }) => !replaced.includes(effect))
    .map((record) =>
      effectOrder.includes(record.effect)
        ? { ...record, ...createEffect(record.effect as EffectKind, record) }
        : record,
    );
  const effects = [...kept, ...edited].sort((a, b) => rank(a) - rank(b));
  return effects.length ? [...effects, { effect: PostProcessingEffect.FXAA }] : [];
}
