/*
 * Gathers the airways, from nose and throat to the lungs, with the diaphragm in one group.
 */
import { diaphragm } from "../muscles/diaphragm.ts";
import { noseCartilage } from "../head-form.ts";
import { throat } from "./larynx.ts";
import { bronchi, lungs } from "./lungs.ts";
import { group, part, solid } from "../parts.ts";
import type { Group } from "../parts.ts";

export function airways(): Group {
  // Only the nasal cartilages are meshed here; the other members come from their own modules.
  return group(
    "respiratory-system",
    "Respiratory System",
    "Systema respiratorium",
    throat(),
    part("nose-cartilage", "Nasal cartilages", "Cartilagines nasi", "cartilage", solid(noseCartilage, 0.08)),
    bronchi(),
    lungs(),
    diaphragm(),
  );
}
