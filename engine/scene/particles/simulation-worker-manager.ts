/*
 * Keeps a table of simulations by id and talks to the worker that runs them. Adding one starts the
 * worker if need be, posts a "create" and returns a promise, which the first "create" reply
 * settles. Each reply is copied into the simulation's proxy, and its arrays are then handed back
 * to the worker. Calls for an unknown id only warn. A timer runs as long as the worker does and
 * ends it once the table is found empty.
 */
import { createDeferred } from "../../core/deferred";
import { makeWorker } from "../../core/worker-service";
import type { ParticleSystemDefinition } from "./particle-system";
import type { SimulationCommand, SimulationParameter, SimulationReply } from "./simulation-commands";
import { SimulationProxy } from "./simulation-proxy";

/**
 * In milliseconds, as it goes straight to setTimeout.
 */
const IDLE_END = 5000;

interface Registration {
  proxy: SimulationProxy;
  created: Promise<SimulationProxy>;
  resolve: (proxy: SimulationProxy) => void;
  reject: (error: Error) => void;
  /**
   * True once the promise is settled, be it by success or by failure, so that neither path settles
   * it again.
   */
  resolved: boolean;
}

/** Runs simulations in one worker, which starts with the first of them and ends a while after the last. */
export class SimulationWorkerManager {
  private worker: Worker | undefined;
  private idleTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly simulations = new Map<string, Registration>();

  /** Completes when the simulation exists; its proxy follows it from then on. */
  add(definition: ParticleSystemDefinition): Promise<SimulationProxy> {
    const { id } = definition;
    const existing = this.simulations.get(id);
    if (existing) {
      console.warn(`Simulation worker manager: Simulation already exists: '${id}'`);
      // A second call for the same id shares the first promise, and its own definition is ignored.
      return existing.created;
    }
    try {
      this.worker ??= this.startWorker();
    } catch (error) {
      // Nothing has been registered yet, so has() stays false after a failed start and the id can
      // be added again.
      return Promise.reject(error as Error);
    }
    this.send({ command: "create", id, def: definition });
    const { promise, resolve, reject } = createDeferred<SimulationProxy>();
    // Registering after the post is soon enough: a reply arrives as a later event, never within
    // this call.
    this.simulations.set(id, { proxy: new SimulationProxy(), created: promise, resolve, reject, resolved: false });
    return promise;
  }

  has(id: string): boolean {
    return this.simulations.has(id);
  }

  remove(id: string): void {
    const registration = this.find(id);
    if (!registration) return;
    this.simulations.delete(id);
    // Its "create" reply will be dropped, so the pending creation is settled here.
    if (!registration.resolved) registration.resolve(registration.proxy);
    this.send({ command: "destroy", id });
    // Restarting the timer gives the worker the full delay from the last removal. A simulation
    // added meanwhile reuses it.
    if (this.simulations.size === 0) this.armIdleTimer();
  }

  start(id: string): void {
    if (this.find(id)) this.send({ command: "start", id });
  }

  pause(id: string): void {
    if (this.find(id)) this.send({ command: "pause", id });
  }

  reset(id: string): void {
    if (this.find(id)) this.send({ command: "reset", id });
  }

  setPlayBackRate(id: string, value: number): void {
    this.setParameter("playBackRate", id, value);
  }

  setEmissionAverage(id: string, value: number): void {
    this.setParameter("emissionAverage", id, value);
  }

  setEmissionVariance(id: string, value: number): void {
    this.setParameter("emissionVariance", id, value);
  }

  set(id: string, componentId: string, key: string, x: number, y?: number, z?: number): void {
    if (this.find(id)) this.send({ command: "set", id, componentId, key, x, y, z });
  }

  restoreParameters(id: string): void {
    if (this.find(id)) this.send({ command: "restoreParameters", id });
  }

  destroy(): void {
    // The order matters: the pending creations are found through the table, so they must fail
    // before it is cleared, and only an empty table lets the worker end at once.
    this.failPending(new Error("Simulation worker manager terminated."));
    this.simulations.clear();
    this.endWhenIdle();
  }

  private setParameter(command: SimulationParameter, id: string, value: number): void {
    if (this.find(id)) this.send({ command, id, value });
  }

  private find(id: string): Registration | undefined {
    const registration = this.simulations.get(id);
    if (!registration) console.warn(`Simulation worker manager: Simulation not found: '${id}'`);
    return registration;
  }

  private send(command: SimulationCommand, transfer: Transferable[] = []): void {
    this.worker?.postMessage(command, transfer);
  }

  private startWorker(): Worker {
    const worker = makeWorker("simulation");
    worker.addEventListener("message", this.receive);
    worker.addEventListener("error", this.fail);
    // The table is still empty here, but the timer only looks at it when it fires, by which time
    // the first simulation is registered.
    this.armIdleTimer();
    return worker;
  }

  private readonly receive = ({ data }: MessageEvent<SimulationReply | undefined>): void => {
    if (data?.command !== "create" && data?.command !== "update") return;
    const registration = this.simulations.get(data.id);
    // A reply may still be under way when its simulation is removed.
    if (!registration) return;
    // The values must be copied before the send below, since transferring a buffer leaves its
    // arrays empty on this side.
    registration.proxy.apply(data);
    const arrays = Object.values(data.arrays).map((attribute) => attribute.data);
    this.send(
      { command: "returnArrays", arrays },
      arrays.map(({ buffer }) => buffer as ArrayBuffer),
    );
    if (data.command === "update" || registration.resolved) return;
    registration.resolved = true;
    // The proxy is already filled at this point, so whoever waits for it finds the full arrays.
    registration.resolve(registration.proxy);
  };

  /** Rejects the pending creations when the worker's script fails. */
  private readonly fail = ({ message }: ErrorEvent): void => {
    this.failPending(new Error(`The simulation worker failed: ${message || "its script could not be loaded"}`));
  };

  private failPending(error: Error): void {
    for (const registration of this.simulations.values()) {
      if (registration.resolved) continue;
      registration.resolved = true;
      registration.reject(error);
    }
  }

  /**
   * Clears the earlier timer first, so at most one is ever pending.
   */
  private armIdleTimer(): void {
    clearTimeout(this.idleTimer);
    this.idleTimer = setTimeout(this.endWhenIdle, IDLE_END);
  }

  /**
   * An arrow field, because setTimeout calls it without its object. The same goes for the two
   * listeners, which also need one lasting identity to be removed again.
   */
  private readonly endWhenIdle = (): void => {
    clearTimeout(this.idleTimer);
    if (!this.worker) return;
    if (this.simulations.size > 0) {
      // Still in use: look again after another delay.
      this.armIdleTimer();
      return;
    }
    this.worker.removeEventListener("message", this.receive);
    this.worker.removeEventListener("error", this.fail);
    this.worker.terminate();
    // Lets the next add() start a new worker; until then send() drops what it is given.
    this.worker = undefined;
  };
}
