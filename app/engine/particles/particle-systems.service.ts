/*
 * Connects particle systems with the store and the running engine. `setEngineParticles` writes
 * straight into the engine's story, while the other operations dispatch actions or read a snapshot
 * of the store. Edits to components go through the private `create`, `duplicate`, `reset` and
 * `remove`, which get a `ComponentKind` that says which list, presets and selection action to use.
 * Each builds a changed copy of the system passed in and saves it whole, so callers must pass the
 * current definition or they overwrite newer edits.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { idWithPrefix } from "@app/core/util/ids";
import { EngineParticlesActions as actions } from "./engine-particles.actions";
import { EngineParticlesState } from "./engine-particles.state";
import { EngineService } from "../engine.service";
import {
  type ComponentPrefix,
  copyConstraint,
  copyCreator,
  copyUpdater,
  createDefaultParticleSystem,
  getConstraintPreset,
  getCreatorPreset,
  getUpdaterPreset,
  withNewId,
} from "./particle-presets";
import type {
  ParticleComponent,
  ParticleConstraintType,
  ParticleCreatorType,
  ParticleSystemDefinition,
  ParticleUpdaterType,
} from "./particle.records";

type System = ParticleSystemDefinition;
type Component = ParticleComponent;

/** What differs between constraints, creators and updaters, so that the edits can share their code. */
interface ComponentKind {
  /**
   * The property of the system that holds components of this kind.
   */
  list: "constraints" | "creators" | "updaters";
  prefix: ComponentPrefix;
  /**
   * The parameter is `never` because the three functions accept different type unions, and a
   * function that takes any of them can be assigned here. Calls therefore need a cast.
   */
  getPreset: (type: never) => Component;
  copy: (type: never, component: Component) => Partial<Component>;
  /**
   * The action class that selects a component of this kind by its index; -1 selects none.
   */
  select: new (index: number) => object;
}

const constraints: ComponentKind = {
  list: "constraints",
  prefix: "constraint",
  getPreset: getConstraintPreset,
  copy: copyConstraint,
  select: actions.SelectParticleConstraint,
};

const creators: ComponentKind = {
  list: "creators",
  prefix: "creator",
  getPreset: getCreatorPreset,
  copy: copyCreator,
  select: actions.SelectParticleCreator,
};

const updaters: ComponentKind = {
  list: "updaters",
  prefix: "updater",
  getPreset: getUpdaterPreset,
  copy: copyUpdater,
  select: actions.SelectParticleUpdater,
};

/** Makes and edits particle systems, and brings them into the running engine. */
@Injectable({ providedIn: "root" })
export class ParticleSystemsService {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);

  /** Sets only definitions that have changed, since the engine rebuilds the particles of each one that is set. */
  setEngineParticles(definitions: Record<string, System>, chapterId: string, visibleIds: readonly string[]): void {
    // Without an engine, or if its story lacks the chapter, nothing is changed.
    const story = this.engineService.engine?.story;
    const chapter = story?.chapters.find(({ id }) => id === chapterId);
    if (!story || !chapter) return;
    const { particleSystemDefs } = story;
    const { particleSystemIds } = chapter;
    // Definitions are brought up to date before the chapter's ids, because the last loop adds only
    // ids that already have one. The keys are copied first, so that deleting doesn't disturb the
    // iteration.
    for (const id of [...particleSystemDefs.keys()]) if (!definitions[id]) particleSystemDefs.delete(id);
    for (const [id, definition] of Object.entries(definitions)) {
      // Compares contents, not references, so a copied map or an equal definition causes no
      // rebuild.
      if (!deepEqual(particleSystemDefs.get(id), definition)) particleSystemDefs.set(id, definition as never);
    }
    // Takes out hidden and unassigned systems, and leaves ids that stay visible untouched.
    for (const id of [...particleSystemIds]) if (!visibleIds.includes(id)) particleSystemIds.delete(id);
    for (const id of visibleIds) {
      // With "a" and "b" visible, "a" already in the chapter and "b" undefined, nothing is added.
      if (!particleSystemIds.has(id) && particleSystemDefs.has(id)) particleSystemIds.add(id);
    }
  }

  // The operations from here on have no caller in the application.

  createParticleSystem(chapterId: string): void {
    const system = { ...createDefaultParticleSystem(), id: idWithPrefix("system") };
    this.store.dispatch(new actions.NewParticleSystem(system, chapterId));
  }

  duplicateParticleSystem(id: string, chapterId: string): void {
    this.store.dispatch(new actions.DuplicateParticleSystem(id, chapterId));
  }

  /**
   * Keeps only the id, so assignments and lookup entries still fit; name, parameters and
   * components go back to the default.
   */
  resetParticleSystem(id: string): void {
    this.save({ ...createDefaultParticleSystem(), id });
  }

  /**
   * False also for a system that isn't assigned to the chapter, and true for an assigned one
   * without a flag.
   */
  isParticleSystemVisible(id: string, chapterId: string): boolean {
    return this.store.selectSnapshot(EngineParticlesState.getVisibleParticleSystemsForChapter(chapterId)).includes(id);
  }

  /**
   * For a system that isn't assigned, this sets the flag to true, which shows nothing until it is
   * assigned.
   */
  toggleParticleSystemVisible(id: string, chapterId: string): void {
    const visible = !this.isParticleSystemVisible(id, chapterId);
    this.store.dispatch(new actions.SetParticleSystemVisible(id, visible, chapterId));
  }

  addChapterParticleSystem(id: string, chapterId: string): void {
    this.store.dispatch(new actions.AssignParticle(id, chapterId));
  }

  removeChapterParticleSystem(id: string, chapterId: string): void {
    this.store.dispatch(new actions.UnassignParticle(id, chapterId));
  }

  removeAllChapterParticleSystem(chapterId: string): void {
    // The snapshot is taken before the loop, so the removals don't change the list being walked.
    // It holds only assigned systems that have a definition.
    const systems = this.store.selectSnapshot(EngineParticlesState.particleSystemsForChapter(chapterId));
    for (const { id } of systems) this.removeChapterParticleSystem(id, chapterId);
  }

  createNewConstraint(system: System, type: ParticleConstraintType): void {
    this.create(system, constraints, type);
  }

  duplicateConstraint(system: System, constraint: Component): void {
    this.duplicate(system, constraints, constraint);
  }

  resetConstraint(system: System, index: number): void {
    this.reset(system, constraints, index);
  }

  resetConstraints(system: System): void {
    this.reset(system, constraints);
  }

  removeConstraint(system: System, index: number): void {
    this.remove(system, constraints, index);
  }

  createNewCreator(system: System, type: ParticleCreatorType): void {
    this.create(system, creators, type);
  }

  duplicateCreator(system: System, creator: Component): void {
    this.duplicate(system, creators, creator);
  }

  resetCreator(system: System, index: number): void {
    this.reset(system, creators, index);
  }

  resetCreators(system: System): void {
    this.reset(system, creators);
  }

  removeCreator(system: System, index: number): void {
    this.remove(system, creators, index);
  }

  createNewUpdater(system: System, type: ParticleUpdaterType): void {
    this.create(system, updaters, type);
  }

  duplicateUpdater(system: System, updater: Component): void {
    this.duplicate(system, updaters, updater);
  }

  resetUpdater(system: System, index: number): void {
    this.reset(system, updaters, index);
  }

  resetUpdaters(system: System): void {
    this.reset(system, updaters);
  }

  removeUpdater(system: System, index: number): void {
    this.remove(system, updaters, index);
  }

  /**
   * Replaces the stored definition under the system's own id, so edits must never change that id.
   */
  private save(system: System): void {
    this.store.dispatch(new actions.UpdateParticleSystem(system.id, system));
  }

  /**
   * Appends to the list, or starts one if the system has none. The selection stays as it is,
   * unlike after `duplicate`.
   */
  private create(system: System, { list, prefix, getPreset }: ComponentKind, type: string): void {
    const component = withNewId(prefix, getPreset(type as never));
    this.save({ ...system, [list]: [...(system[list] ?? []), component] });
  }

  /**
   * Puts the copy at the end, not beside the original, and selects it: with two components before,
   * the new one has index 2. Saving comes first, so that the index already exists when it is
   * selected.
   */
  private duplicate(system: System, { list, prefix, copy, select: Select }: ComponentKind, original: Component): void {
    const component = withNewId(prefix, copy(original.type as never, original) as Component);
    const components = [...(system[list] ?? []), component];
    this.save({ ...system, [list]: components });
    this.store.dispatch(new Select(components.length - 1));
  }

  /** Resets one component to its preset, or all of its kind when no index is given. */
  private reset(system: System, { list, getPreset }: ComponentKind, only?: number): void {
    // The id is kept, so the component stays the same one to whoever refers to it by id.
    // Everything else comes from the preset, which has no name, so a name is lost. An index
    // outside the list resets nothing.
    const components = (system[list] ?? []).map((component, index) =>
      only === undefined || index === only ? { ...getPreset(component.type as never), id: component.id } : component,
    );
    this.save({ ...system, [list]: components });
  }

  /**
   * The index must not be negative, since `toSpliced` would count it from the end: -1 removes the
   * last component. The selection is cleared afterwards, because later components move down by one
   * and the old index could then mean another component.
   */
  private remove(system: System, { list, select: Select }: ComponentKind, index: number): void {
    this.save({ ...system, [list]: (system[list] ?? []).toSpliced(index, 1) });
    this.store.dispatch(new Select(-1));
  }
}
