/*
 * Keeps particle system definitions by id, and for each chapter the assigned ids, the visibility
 * flags and a lookup from an id's root to a particle id. Action handlers replace the maps they
 * change with copies, because selectors recompute only when they get a new object. Selectors join
 * the maps again: a chapter's assigned ids are the starting point, and definitions or flags are
 * looked up for them. The selection holds one system id and three independent component indexes,
 * which make sense only together with that system.
 */
import { Injectable } from "@angular/core";
import { Action, createSelector, Selector, State, type StateContext } from "@ngxs/store";
import { applyPatches } from "immer";
import { EngineParticlesActions as actions } from "./engine-particles.actions";
import { ParticleId } from "./particle-id";
import type {
  EngineParticlesStateModel,
  ParticleComponent,
  ParticleSelection,
  ParticleSystemDefinition,
  TweenParticleLookup,
} from "./particle.records";
import { addEntryForChapter, updateChapterIds } from "./tween-particle-lookup";

type Context = StateContext<EngineParticlesStateModel>;
type Model = EngineParticlesStateModel;

/**
 * Copies the record without the key and leaves the original as it was. A key that isn't there
 * gives an equal copy.
 */
function omit<Value>(record: Readonly<Record<string, Value>>, key: string): Record<string, Value> {
  const { [key]: _, ...rest } = record;
  return rest;
}

/**
 * Null means that there is no system, undefined that the system has no component at the index. An
 * index of -1, which `ParticleSystemsService` sends after a removal, finds nothing in an array and
 * so stands for no selection.
 */
function selectedComponent(
  system: ParticleSystemDefinition | undefined,
  list: "constraints" | "creators" | "updaters",
  index: number | undefined,
): ParticleComponent | null | undefined {
  return system ? system[list]?.[index ?? -1] : null;
}

/** The open story's particle systems and where they show. */
@State<Model>({
  name: "engineParticles",
  defaults: {
    particleSystems: {},
    assignedParticles: {},
    visibleParticleSystems: {},
    tweenParticleLookup: {},
    particleSelection: {},
  },
})
@Injectable()
export class EngineParticlesState {
  @Selector()
  static getParticleSystems(state: Model): Record<string, ParticleSystemDefinition> {
    return state.particleSystems;
  }

  /**
   * The array is built anew only when the map of definitions is replaced. That includes assigning
   * and unassigning, since `patchAssignments` copies the map.
   */
  @Selector([EngineParticlesState.getParticleSystems])
  static getParticleSystemsList(systems: Record<string, ParticleSystemDefinition>): ParticleSystemDefinition[] {
    return Object.values(systems);
  }

  /**
   * These are the raw flags by chapter and system id. A missing flag doesn't mean hidden;
   * `getVisibleParticleSystemsForChapter` applies that rule.
   */
  @Selector()
  static getVisisbleParticleSystems(state: Model): Model["visibleParticleSystems"] {
    return state.visibleParticleSystems;
  }

  @Selector()
  static getAssignedParticleSystems(state: Model): Record<string, string[]> {
    return state.assignedParticles;
  }

  /**
   * Chapter id to root to particle id, for example { chapter1: { heart: "heart-99" } }.
   */
  @Selector()
  static getTweenParticleLookup(state: Model): TweenParticleLookup {
    return state.tweenParticleLookup;
  }

  @Selector()
  static getSelectedParticleSystemId(state: Model): string | undefined {
    return state.particleSelection.selectedParticle;
  }

  /**
   * Undefined also when the selected id has no definition any more, as deleting a system leaves
   * the selection alone.
   */
  @Selector()
  static getSelectedParticleSystem(state: Model): ParticleSystemDefinition | undefined {
    return state.particleSystems[state.particleSelection.selectedParticle ?? ""];
  }

  @Selector()
  static getSelectedParticleConstraintIndex(state: Model): number | undefined {
    return state.particleSelection.selectedConstraint;
  }

  @Selector()
  static getSelectedParticleCreatorIndex(state: Model): number | undefined {
    return state.particleSelection.selectedCreator;
  }

  @Selector()
  static getSelectedParticleUpdaterIndex(state: Model): number | undefined {
    return state.particleSelection.selectedUpdater;
  }

  @Selector([EngineParticlesState.getSelectedParticleSystem, EngineParticlesState.getSelectedParticleConstraintIndex])
  static getSelectedParticleConstraint(system?: ParticleSystemDefinition, index?: number) {
    return selectedComponent(system, "constraints", index);
  }

  @Selector([EngineParticlesState.getSelectedParticleSystem, EngineParticlesState.getSelectedParticleCreatorIndex])
  static getSelectedParticleCreator(system?: ParticleSystemDefinition, index?: number) {
    return selectedComponent(system, "creators", index);
  }

  @Selector([EngineParticlesState.getSelectedParticleSystem, EngineParticlesState.getSelectedParticleUpdaterIndex])
  static getSelectedParticleUpdater(system?: ParticleSystemDefinition, index?: number) {
    return selectedComponent(system, "updaters", index);
  }

  /**
   * `Object.hasOwn` keeps inherited names such as "toString" from counting as existing ids.
   */
  static particleSystemIdExists(id: string) {
    return createSelector([EngineParticlesState.getParticleSystems], (systems) => Object.hasOwn(systems, id));
  }

  /**
   * Follows the order of assignment. An id without a definition becomes an empty array, which
   * `flatMap` drops: with "a" and "b" assigned and only "b" defined, the result holds just the
   * system "b".
   */
  static particleSystemsForChapter(chapterId: string) {
    return createSelector(
      [EngineParticlesState.getParticleSystems, EngineParticlesState.getAssignedParticleSystems],
      (systems, assigned) => (assigned[chapterId] ?? []).flatMap((id) => systems[id] ?? []),
    );
  }

  /**
   * Returns ids, not definitions. Only an explicit false hides a system, so one that was never
   * toggled is shown, as is everything assigned right after `setParticleState` has emptied the
   * flags.
   */
  static getVisibleParticleSystemsForChapter(chapterId: string) {
    return createSelector(
      [EngineParticlesState.getAssignedParticleSystems, EngineParticlesState.getVisisbleParticleSystems],
      (assigned, visible) => (assigned[chapterId] ?? []).filter((id) => visible[chapterId]?.[id] !== false),
    );
  }

  /**
   * Replaces definitions, assignments and lookup together, so nothing of the former maps is left.
   * If two systems in the list have the same id, the later one wins. The selection isn't reset
   * here.
   */
  @Action(actions.SetParticleState)
  setParticleState(ctx: Context, action: actions.SetParticleState) {
    const { particleSystems, assignedParticles, tweenParticleLookup } = action;
    ctx.patchState({
      particleSystems: Object.fromEntries(particleSystems.map((system) => [system.id, system])),
      assignedParticles,
      tweenParticleLookup,
      visibleParticleSystems: {},
    });
  }

  @Action(actions.NewParticleSystem)
  newParticleSystem(ctx: Context, { particleSystem, chapterId }: actions.NewParticleSystem) {
    this.add(ctx, particleSystem, chapterId);
  }

  /**
   * The copy gets a new id with the same root and is assigned to the target chapter only. If that
   * chapter's lookup already has an entry for the root, the entry is set again with the copy's id;
   * otherwise the lookup stays as it is. An unknown id does nothing, not even dispatch the success
   * action. The clone is deep, so that editing nested values of one system can't change the other.
   */
  @Action(actions.DuplicateParticleSystem)
  duplicateParticleSystem(ctx: Context, { id, targetChapterId }: actions.DuplicateParticleSystem) {
    const original = ctx.getState().particleSystems[id];
    if (!original) return undefined;
    const copy = { ...structuredClone(original), id: ParticleId.generateParticleId(id) };
    this.add(ctx, copy, targetChapterId);
    const root = ParticleId.getParticleIdRoot(id);
    const { tweenParticleLookup } = ctx.getState();
    if (tweenParticleLookup[targetChapterId]?.[root] !== undefined) {
      const lookup = addEntryForChapter(targetChapterId, { [root]: copy.id }, tweenParticleLookup);
      ctx.patchState({ tweenParticleLookup: lookup });
    }
    return ctx.dispatch(new actions.DuplicateParticleSystemSuccess(copy.id, targetChapterId));
  }

  /**
   * Replaces the whole definition, without merging. The key is the action's id, and an id that
   * isn't there yet is added without being assigned to a chapter.
   */
  @Action(actions.UpdateParticleSystem)
  updateParticleSystem(ctx: Context, { id, particleSystem }: actions.UpdateParticleSystem) {
    ctx.patchState({ particleSystems: { ...ctx.getState().particleSystems, [id]: particleSystem } });
  }

  /**
   * Builds the chapter's flags afresh from its assigned ids, so flags of systems no longer
   * assigned to it are dropped.
   */
  @Action(actions.SetParticleSystemsVisible)
  setParticlesVisible(ctx: Context, { visible, chapterId }: actions.SetParticleSystemsVisible) {
    const { assignedParticles, visibleParticleSystems } = ctx.getState();
    const flags = Object.fromEntries((assignedParticles[chapterId] ?? []).map((id) => [id, visible]));
    ctx.patchState({ visibleParticleSystems: { ...visibleParticleSystems, [chapterId]: flags } });
  }

  /**
   * Changes one flag and keeps the chapter's others. A chapter without flags starts from an empty
   * set, since spreading undefined adds nothing.
   */
  @Action(actions.SetParticleSystemVisible)
  setParticleVisible(ctx: Context, { id, visible, chapterId }: actions.SetParticleSystemVisible) {
    const { visibleParticleSystems } = ctx.getState();
    const flags = { ...visibleParticleSystems[chapterId], [id]: visible };
    ctx.patchState({ visibleParticleSystems: { ...visibleParticleSystems, [chapterId]: flags } });
  }

  /**
   * Appends the id to the chapter and enters it in the lookup under its root, so "heart-99" is
   * found under "heart".
   */
  @Action(actions.AssignParticle)
  assignParticle(ctx: Context, { id, chapterId }: actions.AssignParticle) {
    const { assignedParticles, tweenParticleLookup } = ctx.getState();
    const entry = { [ParticleId.getParticleIdRoot(id)]: id };
    this.patchAssignments(ctx, {
      assignedParticles: { ...assignedParticles, [chapterId]: [...(assignedParticles[chapterId] ?? []), id] },
      tweenParticleLookup: addEntryForChapter(chapterId, entry, tweenParticleLookup),
    });
  }

  @Action(actions.UnassignParticle)
  unassignParticle(ctx: Context, { id, chapterId }: actions.UnassignParticle) {
    const { assignedParticles, tweenParticleLookup } = ctx.getState();
    const rest = (assignedParticles[chapterId] ?? []).filter((assigned) => assigned !== id);
    const lookup = tweenParticleLookup[chapterId];
    const root = ParticleId.getParticleIdRoot(id);
    // The lookup is patched only if the chapter has one. Otherwise the spread adds no key, and the
    // patch leaves the lookup as it is instead of creating an empty entry.
    this.patchAssignments(ctx, {
      assignedParticles: { ...assignedParticles, [chapterId]: rest },
      ...(lookup && { tweenParticleLookup: { ...tweenParticleLookup, [chapterId]: omit(lookup, root) } }),
    });
  }

  /**
   * Takes the id out of every chapter. Its visibility flags stay behind, but have no effect on
   * `getVisibleParticleSystemsForChapter`, which starts from the assigned ids.
   */
  @Action(actions.DeleteParticleSystem)
  deleteParticleSystem(ctx: Context, { id }: actions.DeleteParticleSystem) {
    const { particleSystems, assignedParticles, tweenParticleLookup } = ctx.getState();
    const root = ParticleId.getParticleIdRoot(id);
    ctx.patchState({
      particleSystems: omit(particleSystems, id),
      assignedParticles: mapValues(assignedParticles, (ids) => ids.filter((assigned) => assigned !== id)),
      tweenParticleLookup: mapValues(tweenParticleLookup, (lookup) => omit(lookup, root)),
    });
  }

  /**
   * Replaces the whole selection on purpose of scope: the component indexes belong to the system
   * selected before and would point at unrelated components of the new one.
   */
  @Action(actions.SelectParticleSystem)
  selectParticleSystem(ctx: Context, { id }: actions.SelectParticleSystem) {
    ctx.patchState({ particleSelection: { selectedParticle: id } });
  }

  @Action(actions.SelectParticleConstraint)
  selectParticleConstraint(ctx: Context, { index }: actions.SelectParticleConstraint) {
    this.patchSelection(ctx, { selectedConstraint: index });
  }

  @Action(actions.SelectParticleCreator)
  selectParticleCreator(ctx: Context, { index }: actions.SelectParticleCreator) {
    this.patchSelection(ctx, { selectedCreator: index });
  }

  @Action(actions.SelectParticleUpdater)
  selectParticleUpdater(ctx: Context, { index }: actions.SelectParticleUpdater) {
    this.patchSelection(ctx, { selectedUpdater: index });
  }

  @Action(actions.UpdateTweenParticleLookupChapters)
  updateTweenParticleLookupChapters(ctx: Context, { chapterMap }: actions.UpdateTweenParticleLookupChapters) {
    ctx.patchState({ tweenParticleLookup: updateChapterIds(ctx.getState().tweenParticleLookup, chapterMap) });
  }

  /**
   * Replaces the chapter's whole lookup; entries that the new one lacks are gone.
   */
  @Action(actions.SetLookupForChapter)
  setLookupForChapter(ctx: Context, { chapterId, lookup }: actions.SetLookupForChapter) {
    ctx.patchState({ tweenParticleLookup: { ...ctx.getState().tweenParticleLookup, [chapterId]: lookup } });
  }

  /**
   * Removes only the lookup. The chapter's assignments and flags stay.
   */
  @Action(actions.DeleteChapterLookup)
  deleteChapterLookup(ctx: Context, { chapterId }: actions.DeleteChapterLookup) {
    ctx.patchState({ tweenParticleLookup: omit(ctx.getState().tweenParticleLookup, chapterId) });
  }

  /**
   * Patch paths start at this state, not at the root of the store, for example at
   * "particleSystems". Immer returns a new state and leaves the current one unchanged, so the
   * result can be set as a whole.
   */
  @Action(actions.ApplyPatch)
  applyPatch(ctx: Context, { patches }: actions.ApplyPatch) {
    ctx.setState(applyPatches(ctx.getState(), patches));
  }

  /**
   * Stores definition and assignment in one patch, so no selector sees an assigned id whose
   * definition is still to come. Unlike `assignParticle` it doesn't touch the lookup.
   */
  private add(ctx: Context, system: ParticleSystemDefinition, chapterId: string): void {
    const { particleSystems, assignedParticles } = ctx.getState();
    ctx.patchState({
      particleSystems: { ...particleSystems, [system.id]: system },
      assignedParticles: { ...assignedParticles, [chapterId]: [...(assignedParticles[chapterId] ?? []), system.id] },
    });
  }

  /** Also copies the map of definitions: `ParticleStateListener` watches that, not the assignments. */
  private patchAssignments(ctx: Context, changes: Partial<Model>): void {
    // The copy comes after `changes` and would overwrite definitions passed in there, so callers
    // may hand over only assignments and lookups.
    ctx.patchState({ ...changes, particleSystems: { ...ctx.getState().particleSystems } });
  }

  /**
   * Merges, so that choosing a constraint keeps the selected system and the other two indexes.
   */
  private patchSelection(ctx: Context, selection: ParticleSelection): void {
    ctx.patchState({ particleSelection: { ...ctx.getState().particleSelection, ...selection } });
  }
}

/**
 * Keeps the keys and returns a new record, even if `change` hands back the same values.
 */
function mapValues<Value>(record: Record<string, Value>, change: (value: Value) => Value): Record<string, Value> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]));
}
