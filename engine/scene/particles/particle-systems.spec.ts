/*
 * Checks the particle simulation by itself, then the systems that run it locally or through a
 * worker, and finally the debug view. Simulation tests pass explicit times, so that births and
 * distances can be worked out by hand from steps of 40 ms. The worker tests replace the thread
 * with a loop in this one and drive it with fake timers. Random births occur in one test, which
 * therefore checks a range.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { SimulationLoop } from "../../workers/simulation/simulation-loop";
import type { ParticleMaterialContext } from "../assets/particle-material-loader";
import { SceneNode } from "../scene-node";
import type { KestrovaneChapter } from "../story/chapter";
import { registerWorker } from "../../core/worker-service";
import { LocalParticleSystem } from "./local-particle-system";
import { ParticleSimulation } from "./particle-simulation";
import type { ParticleSystemDefinition } from "./particle-system";
import { ParticleSystemDebugView } from "./particle-system-debug-view";
import type { SimulationReply } from "./simulation-commands";
import { SimulationWorkerManager } from "./simulation-worker-manager";
import { WorkerParticleSystem } from "./worker-particle-system";

/**
 * Empty, which is enough for definitions without a `materialId`.
 */
const context = {} as ParticleMaterialContext;

/** Births at the origin, moving right at one unit a second. */
function definitionOf(more: Partial<ParticleSystemDefinition> = {}): ParticleSystemDefinition {
  // `more` is spread last and replaces whole lists: passing `creators` drops both default ones.
  return {
    id: "spray",
    numParticles: 100,
    // 4 at each step of 40 ms.
    emissionAverage: 105,
    creators: [
      { type: "PointPosition", id: "origin", position: [0, 0, 0] },
      { type: "DirectionalVelocity", directionAverage: [1, 0, 0], forceAverage: 1 },
    ],
    ...more,
  };
}

const STEP = 0.04;

/**
 * The first update only sets the clock, so n ticks advance the simulation by n - 1 steps.
 */
function run(simulation: ParticleSimulation, ticks: number): void {
  for (let i = 0; i < ticks; i++) simulation.update(i * STEP);
}

// Runs after failed tests too, so that silenced consoles and fake timers don't leak into the next
// one.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe("ParticleSimulation", () => {
  it("emits at its rate, up to its capacity", () => {
    const simulation = new ParticleSimulation(definitionOf({ numParticles: 10 }));
    // There is no earlier time to measure from, so the tick is zero long and bears nothing.
    expect(simulation.update(5)).toBe(false);
    expect(simulation.update(5 + STEP)).toBe(true);
    expect(simulation.particles).toBe(4);
    // However long the pause, a tick is no longer than 40 ms.
    simulation.update(100);
    expect(simulation.particles).toBe(8);
    simulation.update(100 + STEP);
    // Another 4 births would make 12, but the capacity is 10.
    expect(simulation.particles).toBe(10);
    // The oldest particles were born at 5.04 s and moved in that tick and the two after it: 3 ×
    // 0.04 = 0.12.
    expect(simulation.bounds.max[0]).toBeCloseTo(2 * STEP + STEP);
    simulation.reset();
    expect(simulation.particles).toBe(0);
    // The clock survives the reset, so this is a full step with 4 births again.
    simulation.update(100 + 2 * STEP);
    expect(simulation.particles).toBe(4);
  });

  it("keeps its mean rate when births are rarer than ticks", () => {
    const simulation = new ParticleSimulation(definitionOf({ numParticles: 1000, emissionAverage: 10 }));
    // 3600 steps make 60 s, so about 600 births are expected, each step having a chance of 10 /
    // 60. The standard deviation is about 22, which makes a miss of 100 very unlikely, and the
    // capacity of 1000 stays out of reach.
    for (let tick = 0; tick <= 60 * 60; tick++) simulation.update(tick / 60);
    expect(simulation.particles).toBeGreaterThan(500);
    expect(simulation.particles).toBeLessThan(700);
  });

  it("removes the dead and parks the stopped without gaps", () => {
    const lifetime = (average: number) => ({ type: "Lifetime", average });
    const killing = new ParticleSimulation(
      definitionOf({ creators: [lifetime(0.1)], constraints: [{ type: "LifetimeKill" }] }),
    );
    run(killing, 50);
    expect(killing.particles).toBeGreaterThan(0);
    // Ages go 0.04, 0.08, 0.1, so a lifetime ends in the third tick. At 4 births a tick no more
    // than 12 can be alive, although 49 steps bear far more.
    expect(killing.particles).toBeLessThanOrEqual(12);

    const stopping = new ParticleSimulation(
      definitionOf({
        creators: [...definitionOf().creators!, lifetime(0.1)],
        constraints: [{ type: "LifetimeStop" }],
        numParticles: 20,
      }),
    );
    run(stopping, 50);
    // Stopped particles still count as live and fill the capacity.
    expect([stopping.particles, stopping.active]).toEqual([20, 0]);
    // With no room for births and nothing moving, even a long jump in time changes nothing.
    expect(stopping.update(100)).toBe(false);
    const { data } = stopping.arrays["position"];
    // By the third tick, when the age reaches 0.1, a particle has moved 0.12.
    for (let i = 0; i < 20; i++) expect(data[3 * i]).toBeGreaterThan(0.1);
  });

  it("leaves out components that it doesn't know", () => {
    const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
    // Every plain object inherits a `constructor`, so a careless lookup would take this for a
    // known kind.
    const unknown = { type: "constructor" };
    const shapeless = { type: "ShapeKill" };
    const simulation = new ParticleSimulation(
      definitionOf({ creators: [unknown], constraints: [shapeless, { type: "LifetimeKill", id: "end" }] }),
    );
    expect(error).toHaveBeenCalledWith("Undefined particle system creator: 'constructor'", unknown);
    expect(error).toHaveBeenCalledTimes(2);
    expect([...simulation.subSystemIds]).toEqual(["end"]);
    // Velocity has an array as well, but it isn't drawn and so isn't listed.
    expect(Object.keys(simulation.arrays)).toEqual(["position"]);
  });

  it("keeps to its greatest speed", () => {
    const simulation = new ParticleSimulation(definitionOf({ maxSpeed: 0.5 }));
    run(simulation, 3);
    // The velocity of 1 is halved, and three ticks make two steps: 2 × 0.04 × 0.5 = 0.04.
    expect(simulation.bounds.max[0]).toBeCloseTo(2 * STEP * 0.5);
  });
});

describe("LocalParticleSystem", () => {
  it("draws the simulation's own arrays", async () => {
    const system = new LocalParticleSystem(definitionOf(), context);
    const geometry = system.geometry!;
    const changed = vi.fn();
    geometry.on("change", changed);
    // Sets the clock without births, so the geometry has nothing to announce.
    system.update(0);
    expect(changed).not.toHaveBeenCalled();
    system.update(STEP);
    expect(changed).toHaveBeenCalledWith({ geometry, property: "attributes" });
    expect(geometry.count).toBe(4);
    system.set("origin", "position", 0, 7, 0);
    // 26 × 0.04 = 1.04, so there is one birth at each step from here on.
    system.emissionAverage = 26;
    system.update(2 * STEP);
    expect(geometry.count).toBe(5);
    // The fifth particle takes numbers 12 to 14. Its x is already one step along, as newborns move
    // at once.
    expect([...geometry.attributes["position"].data!.slice(12, 15)]).toEqual([expect.closeTo(STEP), 7, 0]);
    expect(system.get("origin", "position")).toEqual([0, 7, 0]);
    system.restoreParameters();
    system.update(3 * STEP);
    // One birth again, not four: restoring takes back component parameters but leaves the emission
    // rate.
    expect(geometry.count).toBe(6);
    // Index 16 is 3 × 5 + 1, the y of the sixth particle, which is born at the origin again.
    expect(geometry.attributes["position"].data![16]).toBe(0);
    expect(system.get("origin", "position")).toBeUndefined();
    system.pause();
    system.update(4 * STEP);
    expect(geometry.count).toBe(6);
    system.reset();
    expect(geometry.count).toBe(0);
  });

  it("ends its own material but not one of the library", async () => {
    const library = { destroy: vi.fn(), on: vi.fn(), off: vi.fn() };
    const loaders = { loadMaterial: vi.fn(async () => library) } as unknown as ParticleMaterialContext;
    const shared = new LocalParticleSystem(definitionOf({ materialId: "acme/blood" }), loaders);
    // Overlapping loads must share one request for the material.
    await Promise.all([shared.load(), shared.load()]);
    expect(loaders.loadMaterial).toHaveBeenCalledTimes(1);
    await shared.destroy();
    expect(library.destroy).not.toHaveBeenCalled();

    const own = new LocalParticleSystem(definitionOf({ material: { alpha: 0.5 } }), context);
    const loading = own.load();
    // Destruction is asked for while the load is still under way. The event must come even so, or
    // the material that arrives late would be left behind.
    const ended = own.destroy();
    await loading;
    const destroyed = vi.fn();
    own.material!.on("destroy", destroyed);
    await ended;
    expect(destroyed).toHaveBeenCalled();
  });

  it("loads its material again after a failed load", async () => {
    // Only the first call fails. The second load succeeds only if the failed attempt isn't kept
    // and returned again.
    const loadMaterial = vi.fn().mockRejectedValueOnce(new Error("offline"));
    loadMaterial.mockResolvedValue({ on: vi.fn(), off: vi.fn() });
    const system = new LocalParticleSystem(definitionOf({ materialId: "acme/blood" }), { ...context, loadMaterial });
    await expect(system.load()).rejects.toThrow("offline");
    await system.load();
    expect(system.loaded).toBe(true);
  });
});

/** Runs the worker's loop in this thread; messages are copied as between threads. */
class LoopWorker extends EventTarget {
  /**
   * Lets tests see how many workers were made and whether they have ended. It is emptied before
   * each test.
   */
  static readonly started: LoopWorker[] = [];
  ended = false;
  private readonly loop = new SimulationLoop((reply, transfer) => this.answer(structuredClone(reply, { transfer })));

  constructor() {
    super();
    LoopWorker.started.push(this);
  }

  postMessage(message: never, transfer: Transferable[]): void {
    // Copied at once, so later changes by the sender don't show, and transferred buffers become
    // unusable to it as with a real thread.
    const copy = structuredClone(message, { transfer });
    // Delivery waits for a microtask, and `ended` is read only then, so a message still under way
    // at `terminate` is dropped.
    queueMicrotask(() => !this.ended && this.loop.handle(copy));
  }

  terminate(): void {
    this.ended = true;
  }

  private answer(data: SimulationReply): void {
    this.dispatchEvent(new MessageEvent("message", { data }));
  }
}

describe("WorkerParticleSystem", () => {
  registerWorker("simulation", () => new LoopWorker() as unknown as Worker);
  beforeEach(() => {
    LoopWorker.started.length = 0;
    // Must precede the test body, so that timers started by the manager and the loop are fake
    // ones.
    vi.useFakeTimers();
  });

  it("shows what the worker simulates", async () => {
    const manager = new SimulationWorkerManager();
    const system = new WorkerParticleSystem(definitionOf(), manager, context);
    // Set before the start, so it has to reach the worker along with the system.
    system.set("origin", "position", 0, 7, 0);
    system.start();
    await system.load();
    // No fake time has passed yet, so nothing has been born.
    expect(system.geometry!.count).toBe(0);
    await vi.advanceTimersByTimeAsync(200);
    const { count, attributes, bounds } = system.geometry!;
    expect(count).toBeGreaterThan(0);
    // The array has its full length of 3 × 100 whatever the number of live particles.
    expect(attributes["position"].data).toHaveLength(300);
    // The velocity points along x, so y stays where the particles were born.
    expect(bounds.min[1]).toBe(7);

    system.reset();
    system.restoreParameters();
    await vi.advanceTimersByTimeAsync(200);
    // A maximum of 0 shows that the particles born at 7 are gone and the new ones start at the
    // origin.
    expect(system.geometry!.bounds.max[1]).toBe(0);

    system.pause();
    // Leaves time for results already under way before the count is noted.
    await vi.advanceTimersByTimeAsync(100);
    const held = system.geometry!.count;
    await vi.advanceTimersByTimeAsync(100);
    expect(system.geometry!.count).toBe(held);

    await system.destroy();
    await vi.advanceTimersByTimeAsync(4000);
    // The worker outlives its last system for a while: it still runs after 4 s and has ended after
    // 5 s.
    expect(LoopWorker.started.map(({ ended }) => ended)).toEqual([false]);
    await vi.advanceTimersByTimeAsync(1000);
    expect(LoopWorker.started.map(({ ended }) => ended)).toEqual([true]);
  });

  it("ends while it is still being created", async () => {
    const manager = new SimulationWorkerManager();
    const system = new WorkerParticleSystem(definitionOf(), manager, context);
    const loading = system.load();
    await system.destroy();
    // Destroying a system during its load is no error, so the promise resolves, but no geometry
    // appears.
    await expect(loading).resolves.toBeUndefined();
    expect(system.geometry).toBeUndefined();

    const waiting = new WorkerParticleSystem(definitionOf(), manager, context).load();
    // Here the manager goes away under a waiting system, which must fail rather than wait for
    // ever.
    manager.destroy();
    await expect(waiting).rejects.toThrow("Simulation worker manager terminated.");
  });

  it("warns of simulations that the manager doesn't know", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    new SimulationWorkerManager().start("nobody");
    expect(warn).toHaveBeenCalledWith("Simulation worker manager: Simulation not found: 'nobody'");
  });
});

describe("ParticleSystemDebugView", () => {
  it("outlines creators and follows them", () => {
    const creators = [
      { type: "CubePosition", id: "a", translate: [1, 0, 0], rotate: [0, 0, 90] },
      { type: "SpherePosition", id: "b", translate: [2, 0, 0] },
      { type: "SpherePosition", id: "nowhere" },
      { type: "Lifetime", id: "c", average: 1 },
    ];
    const system = new LocalParticleSystem(definitionOf({ creators }), context);
    const chapter = {
      story: { particleSystemDefs: new Map([["spray", definitionOf({ creators })]]) },
      particleSystemIds: new Set(["spray"]),
      particleSystems: new Map([["spray", system]]),
    } as unknown as KestrovaneChapter;
    const rootNode = new SceneNode();
    const view = new ParticleSystemDebugView({ rootNode });
    view.chapter = chapter;
    const gizmos = [...view.rootNode.children] as unknown as {
      material: { baseColor: Float32Array };
      position: number[];
      rotation: number[];
    }[];
    // "nowhere" has no placement and "c" has no shape, so two of the four creators get an outline.
    expect(view.size).toBe(2);
    // "b" comes later and decides the position, so "a" has the warning colour.
    expect(gizmos.map(({ material }) => [...material.baseColor])).toEqual([
      [1, 1, 0],
      [0, 1, 0],
    ]);
    expect(gizmos[0].rotation[2]).toBeCloseTo(Math.PI / 2);
    system.set("b", "translate", 5, 6, 7);
    view.update();
    expect([...gizmos[1].position]).toEqual([5, 6, 7]);
    // Only "b" was set, so the outline of "a" stays where its definition put it.
    expect([...gizmos[0].position]).toEqual([1, 0, 0]);
    view.enabled = false;
    expect(rootNode.children.size).toBe(0);
    view.destroy();
    expect(view.size).toBe(0);
  });
});
