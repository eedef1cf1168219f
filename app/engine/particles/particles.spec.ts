/*
 * Runs the particle state and its service against a real store and a hand-made story with one
 * chapter. Edits enter through the service or through dispatched actions, and results are read
 * back from the store or from the story's own collections. The store is built anew for each test,
 * but the story and its chapter are shared, so they have to be emptied first.
 */
import { TestBed } from "@angular/core/testing";
import { provideStore, Store } from "@ngxs/store";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { EngineParticlesActions as actions } from "./engine-particles.actions";
import { EngineParticlesState } from "./engine-particles.state";
import { EngineService } from "../engine.service";
import { ParticleId } from "./particle-id";
import { ParticleSystemsService } from "./particle-systems.service";

const definition = (id: string) => ({ id, name: id, numParticles: 1 }) as never;

describe("particle systems", () => {
  const chapter = { id: "one", particleSystemIds: new Set<string>() };
  const story = { particleSystemDefs: new Map<string, unknown>(), chapters: [chapter] };
  let store: Store;
  let service: ParticleSystemsService;
  const state = () => store.snapshot().engineParticles;

  beforeEach(() => {
    // Both collections outlive a test; ids left in them would show up in the next one's
    // expectations.
    chapter.particleSystemIds.clear();
    story.particleSystemDefs.clear();
    TestBed.configureTestingModule({
      providers: [
        provideStore([EngineParticlesState], { developmentMode: false }),
        { provide: EngineService, useValue: { engine: { story } } },
      ],
    });
    store = TestBed.inject(Store);
    service = TestBed.inject(ParticleSystemsService);
  });

  // The root ends before `_particle` or the dash, and an id with neither is its own root.
  it.each([
    ["blood_particle-abc-def", "blood"],
    ["system-1234", "system"],
    ["spark", "spark"],
    ["spark_particle", "spark"],
  ])("knows where %s comes from", (id, root) => {
    expect(ParticleId.getParticleIdRoot(id)).toBe(root);
  });

  // Both chapters start with the same system, so the copy made for `two` must change that
  // chapter's entry and leave `one` as it was.
  it("lets animations of a chapter drive the copy that it got", () => {
    const lookup = { one: { blood: "blood_particle-1" }, two: { blood: "blood_particle-1" } };
    store.dispatch(new actions.SetParticleState([definition("blood_particle-1")], { one: [] }, lookup));
    service.duplicateParticleSystem("blood_particle-1", "two");
    const [copy] = state().assignedParticles.two;
    // The copy's id is built from the root, so `_particle` is gone and a dash with a non-empty
    // suffix follows.
    expect(copy).toMatch(/^blood-.+/);
    expect(state().tweenParticleLookup).toEqual({ one: lookup.one, two: { blood: copy } });
    store.dispatch(new actions.DeleteParticleSystem(copy));
    expect(state()).toMatchObject({ assignedParticles: { two: [] }, tweenParticleLookup: { one: {}, two: {} } });
  });

  it("edits components and keeps one of them selected", () => {
    service.createParticleSystem("one");
    // A function, so that every expectation reads the system as it stands after the latest edit.
    const system = () => Object.values(store.selectSnapshot(EngineParticlesState.getParticleSystems))[0];
    store.dispatch(new actions.SelectParticleSystem(system().id));
    service.duplicateConstraint(system(), system().constraints![0]);
    const [first, second] = system().constraints!;
    expect(second).toEqual({ ...first, id: second.id });
    expect(second.id).not.toBe(first.id);
    // `toBe` asks for the very object in the system's list, not an equal one.
    expect(store.selectSnapshot(EngineParticlesState.getSelectedParticleConstraint)).toBe(second);
    // Index 1 is the selected copy, so its removal has to leave nothing selected.
    service.removeConstraint(system(), 1);
    expect(system().constraints).toEqual([first]);
    expect(store.selectSnapshot(EngineParticlesState.getSelectedParticleConstraint)).toBeUndefined();
  });

  it("gives the engine what shows, and leaves alone what stays the same", () => {
    const set = vi.spyOn(story.particleSystemDefs, "set");
    const definitions = { a: definition("a"), b: definition("b") };
    service.setEngineParticles(definitions, "one", ["a", "b", "ghost"]);
    // `ghost` has no definition and must not reach the chapter.
    expect([...chapter.particleSystemIds]).toEqual(["a", "b"]);
    service.setEngineParticles({ a: structuredClone(definitions.a) }, "one", ["a"]);
    expect([...chapter.particleSystemIds]).toEqual(["a"]);
    expect([...story.particleSystemDefs.keys()]).toEqual(["a"]);
    // The two calls are those for `a` and `b` in the first round; the clone of `a` is equal in
    // content, so it isn't set again.
    expect(set).toHaveBeenCalledTimes(2);
  });
});
