import type { ParticleAttribute } from "./particle-simulation";
import type { ParticleSystemDefinition } from "./particle-system";

export type SimulationParameter = "playBackRate" | "emissionAverage" | "emissionVariance";

/** What the main thread asks of the simulation worker. */
export type SimulationCommand =
  | { command: "create"; id: string; def: ParticleSystemDefinition }
  | { command: "destroy" | "start" | "pause" | "reset" | "restoreParameters"; id: string }
  | { command: SimulationParameter; id: string; value: number }
  | { command: "set"; id: string; componentId: string; key: string; x: number; y?: number; z?: number }
  /** Gives back the memory of the arrays that came with a reply. */
  | { command: "returnArrays"; arrays: ParticleAttribute["data"][] };

/** The state of a simulation: whole arrays when it was made, the live particles after that. */
export interface SimulationReply {
  command: "create" | "update";
  id: string;
  particles: number;
  arrays: Record<string, ParticleAttribute>;
  bounds: { min: number[]; max: number[] };
}
