/*
 * Keeps an undo and a redo stack for each chapter, filled by SavePatches and dropped by Reset. A
 * step holds patches for both directions together with the action class that applies them, so undo
 * and redo move it between the stacks and dispatch its inverse or forward patches to the states
 * that recorded them. Text changes that the chapters state is still collecting go onto the stack
 * ahead of a new step. ResetObjects saves its result through SavePatches, so it can be undone like
 * other steps.
 */
import { Injectable, inject } from "@angular/core";
import { Action, Selector, State, type StateContext, Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import type { Observable } from "rxjs";
import { PatchNodes } from "@app/engine/nodes/engine-nodes.actions";
import type { NodeStatePatch } from "@app/engine/nodes/node-state";
import { getLatestPatches } from "@app/engine/nodes/node-state-updates";
import type { StatePatch } from "@app/core/undo/state-patch";
import { ApplyPatch } from "../chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import { STORY_CHAPTERS } from "../state-tokens";
import { type PatchAction, UndoActions, type UndoPatch } from "@app/core/undo/undo.actions";

/** Changes that were recorded together and are undone together. */
type UndoStep = UndoPatch[];

export interface UndoStacks {
  /** The newest last, in both. */
  undoStack: UndoStep[];
  redoStack: UndoStep[];
}

export interface UndoStateModel {
  stacksForChapter: Map<string, UndoStacks>;
}

const createStacks = (): UndoStacks => ({ undoStack: [], redoStack: [] });

interface NodesUndoPatch extends UndoPatch {
  forward: readonly NodeStatePatch[];
  inverse: readonly NodeStatePatch[];
}

/** Whether a step changes nothing in one of the two directions. */
function isEmptyStep(step: UndoStep): boolean {
  return !step.length || (step.some(({ forward }) => !forward.length) && step.some(({ inverse }) => !inverse.length));
}

/** The entries' inverse patches, joined for each state that recorded them. */
function joinInverses(entries: readonly UndoPatch[]): Map<PatchAction, unknown[]> {
  // Grouping by type gives one dispatch per action class. Patches keep the order of the entries: A
  // with [3], B with [2], then A with [1] gives A [3, 1] and B [2]. Callers must pass the newest
  // step first, or a newer value would be applied over an older one.
  const byType = new Map<string, [PatchAction, unknown[]]>();
  for (const { patchAction, inverse } of entries) {
    const [, patches] = byType.get(patchAction.type) ?? [patchAction, []];
    byType.set(patchAction.type, [patchAction, [...patches, ...inverse]]);
  }
  return new Map(byType.values());
}

/** Gives each field of the objects the value from before all these steps. */
function createObjectsReset(steps: readonly UndoStep[]) {
  const entries = steps.flat().filter(({ patchAction }) => patchAction === PatchNodes) as NodesUndoPatch[];
  // The inverses run from newest to oldest, so the last one for a field holds its oldest value. If
  // x went from 1 to 5 and then to 9, first has 1 and last has 9, and the reset patches 1 forward
  // and 9 back.
  const first = getLatestPatches(entries.toReversed().flatMap(({ inverse }) => inverse));
  const last = getLatestPatches(entries.flatMap(({ forward }) => forward));
  // A field that returned to its starting value, such as 1 to 5 to 1, is left out. The lookup in
  // last relies on each field with an inverse patch having a forward one too.
  const changed = [...first.keys()].filter((field) => !deepEqual(first.get(field)!.value, last.get(field)!.value));
  const pick = (patches: typeof first) => changed.map((field) => patches.get(field)!);
  return { patchAction: PatchNodes, forward: pick(first), inverse: pick(last) };
}

@State<UndoStateModel>({ name: "undo", defaults: { stacksForChapter: new Map() } })
@Injectable()
export class UndoState {
  private readonly store = inject(Store);

  @Selector()
  static getStacksForChapter(state: UndoStateModel): Map<string, UndoStacks> {
    return state.stacksForChapter ?? new Map();
  }

  @Selector([UndoState.getStacksForChapter, StoryChaptersSelectors.getSelectedChapterId])
  static getUndoStack(stacks: Map<string, UndoStacks>, chapterId: string | null): UndoStep[] {
    return stacks.get(chapterId ?? "")?.undoStack ?? [];
  }

  @Selector([UndoState.getStacksForChapter, StoryChaptersSelectors.getSelectedChapterId])
  static getRedoStack(stacks: Map<string, UndoStacks>, chapterId: string | null): UndoStep[] {
    return stacks.get(chapterId ?? "")?.redoStack ?? [];
  }

  @Selector([UndoState.getUndoStack])
  static canUndo(stack: UndoStep[]): boolean {
    return stack.length > 0;
  }

  @Selector([UndoState.getRedoStack])
  static canRedo(stack: UndoStep[]): boolean {
    return stack.length > 0;
  }

  @Selector([UndoState.getUndoStack])
  static getUndoCount(stack: UndoStep[]): number {
    return stack.length;
  }

  @Action(UndoActions.Reset)
  reset({ getState, setState }: StateContext<UndoStateModel>, { chapterId }: UndoActions.Reset): void {
    // Without a chapterId the filter keeps nothing, so the stacks of all chapters go.
    const others = [...getState().stacksForChapter].filter(([id]) => chapterId !== undefined && id !== chapterId);
    setState({ stacksForChapter: new Map(others) });
  }

  @Action(UndoActions.SavePatches)
  preserveState(context: StateContext<UndoStateModel>, action: UndoActions.SavePatches): void {
    const { patches } = action;
    const chapterId = action.chapterId ?? this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    if (!chapterId || isEmptyStep(patches)) return;
    const { undoStack } = context.getState().stacksForChapter.get(chapterId) ?? createStacks();
    // The text was written before the new patches, so it must be undone after them: a stack [a]
    // with open text t and patches p becomes [a, t, p]. The redo stack is cleared, since its
    // patches were made for a state that the new step has changed.
    const steps = [...this.takeWrittenText(context, chapterId), patches];
    this.setStacks(context, chapterId, { undoStack: [...undoStack, ...steps], redoStack: [] });
  }

  @Action(UndoActions.Undo)
  undo(context: StateContext<UndoStateModel>, { chapterId }: UndoActions.Undo): Observable<unknown> | void {
    const { undoStack, redoStack } = context.getState().stacksForChapter.get(chapterId) ?? createStacks();
    const step = undoStack.at(-1);
    if (!step) return;
    // The stacks change before the patches are dispatched, so whatever runs during the dispatch
    // sees them as they are after the undo.
    this.setStacks(context, chapterId, { undoStack: undoStack.slice(0, -1), redoStack: [...redoStack, step] });
    return this.replay(
      context,
      step.map(({ patchAction, inverse }) => [patchAction, inverse]),
    );
  }

  @Action(UndoActions.Redo)
  redo(context: StateContext<UndoStateModel>, { chapterId }: UndoActions.Redo): Observable<unknown> | void {
    const { undoStack, redoStack } = context.getState().stacksForChapter.get(chapterId) ?? createStacks();
    const step = redoStack.at(-1);
    if (!step) return;
    this.setStacks(context, chapterId, { undoStack: [...undoStack, step], redoStack: redoStack.slice(0, -1) });
    return this.replay(
      context,
      step.map(({ patchAction, forward }) => [patchAction, forward]),
    );
  }

  @Action(UndoActions.UndoAll)
  undoAll(context: StateContext<UndoStateModel>, { chapterId }: UndoActions.UndoAll): Observable<unknown> | void {
    const stacks = context.getState().stacksForChapter.get(chapterId);
    if (!stacks) return;
    // Steps a, b, c become c, b, a, which serves both uses below: the inverses apply from the
    // newest back, and redo takes a from the end. The copy is needed because reverse works in
    // place.
    const newestFirst = [...stacks.undoStack].reverse();
    // Redo begins with the oldest step.
    this.setStacks(context, chapterId, { undoStack: [], redoStack: newestFirst });
    return this.replay(context, [...joinInverses(newestFirst.flat())]);
  }

  @Action(UndoActions.ResetObjects)
  resetObjects({ getState, dispatch }: StateContext<UndoStateModel>, { chapterId }: UndoActions.ResetObjects) {
    const reset = createObjectsReset(getState().stacksForChapter.get(chapterId)?.undoStack ?? []);
    if (!reset.forward.length) return undefined;
    // The inverse of this one step brings back the values from before the reset.
    return dispatch([new UndoActions.SavePatches([reset], chapterId), new PatchNodes(reset.forward)]);
  }

  /** What was written in an open block before another step becomes a step before it. */
  private takeWrittenText({ dispatch }: StateContext<UndoStateModel>, chapterId: string): UndoStep[] {
    // Read before the dispatch below, which makes the chapters state forget them.
    const { patches, inversePatches } = this.store.selectSnapshot(STORY_CHAPTERS);
    const isText = ({ path }: StatePatch) => path[1] === chapterId && path[2] === "contentBlocks";
    const [forward, inverse] = [patches.filter(isText), inversePatches.filter(isText)];
    if (!forward.length) return [];
    // Forgets the collected changes.
    dispatch(new ApplyPatch([]));
    return [[{ patchAction: ApplyPatch, forward, inverse }]];
  }

  private setStacks(
    { getState, patchState }: StateContext<UndoStateModel>,
    chapterId: string,
    stacks: UndoStacks,
  ): void {
    // The selectors compare by reference, so a Map changed in place would leave their old results
    // standing. Reading the state again here keeps what a dispatch has changed for other chapters
    // since the caller's first read.
    patchState({ stacksForChapter: new Map(getState().stacksForChapter).set(chapterId, stacks) });
  }

  /** Dispatches each `patchAction`: the state that recorded a patch applies it. */
  private replay(
    { dispatch }: StateContext<UndoStateModel>,
    entries: [PatchAction, readonly unknown[]][],
  ): Observable<unknown> | void {
    if (entries.length) return dispatch(entries.map(([PatchAction, patches]) => new PatchAction([...patches])));
  }
}
