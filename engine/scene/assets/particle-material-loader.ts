/*
 * Settles which material a particle system gets, trying a shared one by id, then a definition with
 * a workflow, then a plain transparent one. Only the plain one is assembled here: its layers are
 * planned, their textures load side by side, and the material is made once all have settled. A
 * MaterialTextures holds those textures and gives them back when the material is destroyed.
 */
import { LegacyMaterial, type Material } from "../materials";
import type { ParticleSystemDefinition } from "../particles/particle-system";
import { colorArray, type MaterialDefinition } from "./material-definition";
import { loadMaterial } from "./material-loader";
import { MaterialTextures, type MaterialContext } from "./material-textures";
import type { TextureKind } from "./texture-variants";

export interface ParticleMaterialContext extends MaterialContext {
  /** The story's own loader, which shares materials by their id. */
  loadMaterial: (id: string) => Promise<Material | undefined>;
}

type ParticleChannel = "baseColor" | "alpha";

const CHANNEL_KINDS: Record<ParticleChannel, TextureKind> = { baseColor: "color-phong", alpha: "gradient" };

/** The material of a particle system: a shared one by its id, one of its own, or a plain one made of its textures. */
export async function loadParticleMaterial(
  definition: ParticleSystemDefinition,
  context: ParticleMaterialContext,
): Promise<Material | undefined> {
  if (definition.materialId) return context.loadMaterial(definition.materialId);
  const own = (definition.material ?? {}) as MaterialDefinition;
  if (own.workflow) return loadMaterial(own, own.id ?? "", context);

  // Planning runs before any loading, so a layer with an unknown channel rejects the call before a
  // texture is requested.
  const planned = (definition.textures ?? []).map((texture) => planLayer(texture));
  const textures = new MaterialTextures(context);
  const layers = await Promise.all(
    planned.map(async ({ path, kind, applyTo }) => ({ applyTo, texture: await textures.load(path, kind) })),
  );
  // A texture that failed to load is undefined and its layer drops out; the others keep the
  // definition's order. An alpha of 0 stays 0, because `??` replaces only null and undefined.
  const material = new LegacyMaterial({
    name: definition.id,
    transparent: true,
    opacity: own.alpha ?? 1,
    baseColor: colorArray(own.baseColor),
    textures: layers.filter(({ texture }) => texture),
  });
  return textures.attachTo(material);
}

/**
 * For example, src "demo/smoke.png" with applyTo "color" gives channel "baseColor", kind
 * "color-phong" and path "/content/states/demo/smoke.png".
 */
function planLayer({ src, applyTo: channel = "baseColor" }: { src: string; applyTo?: string }) {
  const applyTo = (channel === "color" ? "baseColor" : channel) as ParticleChannel;
  // Looks at own keys only, so a name like "constructor" isn't found through the prototype.
  const kind = Object.hasOwn(CHANNEL_KINDS, applyTo) ? CHANNEL_KINDS[applyTo] : undefined;
  if (!kind) throw new Error(`Particle textures can't be applied to "${channel}", only to "baseColor" and "alpha".`);
  return { applyTo, kind, path: src.startsWith("/") ? src : `/content/states/${src}` };
}
