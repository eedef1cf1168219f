import { emptyBox, type Box } from "../picking/aabb";
import { EventEmitter } from "../../core/event-emitter";
import type { ParticleAttribute } from "./particle-simulation";
import type { SimulationReply } from "./simulation-commands";

/** The main thread's copy of a simulation that runs in the worker. Emits "update" for each reply. */
export class SimulationProxy extends EventEmitter {
  /** At full capacity from the first reply on. */
  readonly arrays: Record<string, ParticleAttribute> = {};
  readonly bounds: Box = emptyBox();
  particles = 0;

  apply({ particles, arrays, bounds }: SimulationReply): void {
    this.particles = particles;
    for (let axis = 0; axis < 3; axis++) {
      this.bounds.min[axis] = bounds.min[axis];
      this.bounds.max[axis] = bounds.max[axis];
    }
    for (const [name, { data, numComponents = 3, drawType }] of Object.entries(arrays)) {
      const own = this.arrays[name];
      if (!own) this.arrays[name] = { data: data.slice(), numComponents, drawType };
      else if (particles > 0) own.data.set(data.subarray(0, particles * numComponents));
    }
    this.emit("update");
  }
}
