import { copyBox, type Box } from "../picking/aabb";
import { KestrovaneGeometry, MeshTopology } from "../geometry";
import type { ParticleAttribute } from "./particle-simulation";

/** What a geometry shows of a simulation. */
export interface ParticleState {
  readonly arrays: Record<string, ParticleAttribute>;
  readonly bounds: Box;
  readonly particles: number;
}

/** A cloud of points on the simulation's own arrays. */
export function makeParticleGeometry(name: string, state: ParticleState): KestrovaneGeometry {
  const geometry = new KestrovaneGeometry({ ...state.arrays }, state.bounds);
  geometry.name = name;
  geometry.topology = MeshTopology.points;
  geometry.count = state.particles;
  return geometry;
}

/** Copies the simulation's count and bounds to the geometry, and announces the new attributes. */
export function updateParticleGeometry(geometry: KestrovaneGeometry, { particles, bounds }: ParticleState): void {
  geometry.count = particles;
  copyBox(geometry.bounds, bounds);
  geometry.emit("change", { geometry, property: "attributes" });
}
