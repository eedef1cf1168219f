/*
 * Makes particle ids from a root and a new suffix, and recovers the root from such ids.
 */
import { getUuid } from "@app/core/util/ids";

/** "heart_particle-1f2e" and "heart-99" both come from "heart". */
function getParticleIdRoot(id: string): string {
  return id.split("-")[0].replace(/_particle$/, "");
}

/**
 * A copy of a copy doesn't grow: "heart-99" gives "heart-" and a new suffix.
 */
function generateParticleId(id: string, generateId: () => string = getUuid): string {
  return `${getParticleIdRoot(id)}-${generateId()}`;
}

export const ParticleId = { getParticleIdRoot, generateParticleId };
