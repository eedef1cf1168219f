/*
 * Keeps particle simulations by id and advances the started ones. Commands arrive through handle;
 * a single timer, alive only while some id is running, updates them and posts a reply for each one
 * that changed. Replies carry copies of the arrays, so the simulations go on with their own.
 */
import { ParticleSimulation } from "../../scene/particles/particle-simulation";
import type { SimulationCommand, SimulationReply } from "../../scene/particles/simulation-commands";

/**
 * Milliseconds from the end of one tick to the next.
 */
const TICK = 8;

type Post = (reply: SimulationReply, transfer: Transferable[]) => void;

/** Runs the simulations of a worker on its own clock and posts what has changed. */
export class SimulationLoop {
  private readonly simulations = new Map<string, ParticleSimulation>();
  /**
   * May hold ids that have no simulation, since start doesn't check; tick passes over them.
   */
  private readonly running = new Set<string>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly post: Post) {}

  handle(message: SimulationCommand): void {
    // The optional access sends a message without content to the warning below instead of failing.
    switch (message?.command) {
      case "create":
        return this.create(message);
      case "destroy":
        return this.destroy(message.id);
      case "start":
        return this.start(message.id);
      case "pause":
        return this.pause(message.id);
      case "reset":
        return this.simulations.get(message.id)?.reset();
      case "restoreParameters":
        return this.simulations.get(message.id)?.restoreParameters();
      case "playBackRate":
      case "emissionAverage":
      case "emissionVariance": {
        const simulation = this.simulations.get(message.id);
        // The command's name is also the name of the property it sets.
        if (simulation) simulation[message.command] = message.value;
        return;
      }
      case "set": {
        const { id, componentId, key, x, y, z } = message;
        return this.simulations.get(id)?.set(componentId, key, x, y, z);
      }
      // Accepted without effect, so that it doesn't end in the warning for unknown commands.
      case "returnArrays":
        return;
      default: {
        const command = (message as { command?: string } | undefined)?.command ?? "";
        console.warn(`Simulation worker: Unrecognized command: '${command}'`);
      }
    }
  }

  private create({ id, def }: Extract<SimulationCommand, { command: "create" }>): void {
    // A second create with the same id keeps the running state of the first and posts no reply.
    if (this.simulations.has(id)) {
      console.warn(`Simulation worker: Simulation already exists: '${id}'`);
      return;
    }
    const simulation = new ParticleSimulation(def);
    this.simulations.set(id, simulation);
    this.reply("create", id, simulation);
  }

  private destroy(id: string): void {
    if (!this.simulations.delete(id)) console.warn(`Simulation worker: Simulation not found: '${id}'`);
    // Takes the id out of the running set too; otherwise the timer would go on for a simulation
    // that is gone.
    this.pause(id);
  }

  private start(id: string): void {
    this.running.add(id);
    // Starting a second simulation joins the pending timer instead of adding another.
    this.timer ??= setTimeout(this.tick, TICK);
  }

  private pause(id: string): void {
    this.running.delete(id);
    // The timer is shared, so it stops only with the last running id.
    if (this.running.size > 0) return;
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  /**
   * An arrow function, so that this still means the loop when setTimeout calls it.
   */
  private readonly tick = (): void => {
    const time = performance.now() / 1000;
    for (const id of this.running) {
      const simulation = this.simulations.get(id);
      if (simulation?.update(time)) this.reply("update", id, simulation);
    }
    // Set again only after all updates, so slow ticks delay the next one rather than pile up.
    this.timer = setTimeout(this.tick, TICK);
  };

  /** Copies move to the main thread: whole arrays at first, then the live part of each. */
  private reply(command: SimulationReply["command"], id: string, simulation: ParticleSimulation): void {
    const { particles, bounds } = simulation;
    const arrays: SimulationReply["arrays"] = {};
    const transfer: Transferable[] = [];
    for (const [name, { data, numComponents, drawType }] of Object.entries(simulation.arrays)) {
      // With 10 particles of 3 components, an update copies the first 30 elements.
      const copy = command === "create" ? data.slice() : data.slice(0, particles * numComponents);
      arrays[name] = { data: copy, numComponents, drawType };
      // Transferring detaches a buffer, which is why the copy's is listed and not the simulation's
      // own.
      transfer.push(copy.buffer as ArrayBuffer);
    }
    this.post({ command, id, particles, arrays, bounds: { min: [...bounds.min], max: [...bounds.max] } }, transfer);
  }
}
