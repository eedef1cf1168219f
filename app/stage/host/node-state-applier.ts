/*
 * Carries changes of the node states from the store to the scene and the object tree. `bind` opens
 * the subscriptions: patches are grouped by field and go to one handler per field, while x-ray
 * mode and revealed ids repaint through `applyXrayMode`. The patches tell which objects changed,
 * and the store's snapshots supply the complete state where a handler needs more than that.
 * Selection, reveal and x-ray mode all work on the same paint and highlight, so each of them
 * checks the x-ray flag or restores what another has covered.
 */
import { DestroyRef, inject, Injectable } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Store } from "@ngxs/store";
import { skip } from "rxjs";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import { FAINT_GLASS_RECIPE, GLASS_RECIPE, ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import {
  SynchronizeAvailableStateOfNodesOnTree,
  SynchronizePickableStateOfNodesOnTree,
  SynchronizeVisibleNodesOnTree,
} from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import type { ChapterNodeStates, NodeState, NodeStatePatch } from "@app/engine/nodes/node-state";
import { groupIds, PaintService } from "@app/engine/paint/paint.service";
import { SceneService } from "@app/engine/scene/scene.service";

type Changes<Value> = Record<string, Value>;
/**
 * `never` fits every value type, so each field's record can be passed to a handler that expects
 * booleans, recipes or numbers.
 */
type PatchedFields = Partial<Record<keyof NodeState, Changes<never>>>;

/** Field → object id → value; a later patch of the same object wins. */
function groupPatches(patches: readonly NodeStatePatch[]): PatchedFields {
  const fields: PatchedFields = {};
  for (const { path, value } of patches) {
    // The object id is the third part of a path and the field the fourth. A patch with the path
    // ["a", "b", "x1", "shown"] and the value false becomes { shown: { x1: false } }.
    const [, , objectId, field] = path as [string, string, string, keyof NodeState];
    (fields[field] ??= {})[objectId] = value as never;
  }
  return fields;
}

function pickField<Field extends keyof NodeState>(nodes: ChapterNodeStates, field: Field): Changes<NodeState[Field]> {
  const values: Changes<NodeState[Field]> = {};
  for (const id in nodes) values[id] = nodes[id][field];
  return values;
}

/** Applies changes of the node states to the scene. */
@Injectable()
export class NodeStateApplier {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly sceneService = inject(SceneService);
  private readonly paintService = inject(PaintService);
  private readonly destroyRef = inject(DestroyRef);

  bind(): void {
    this.store
      .select(EngineNodesState.getPatches)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((patches) => this.apply(patches));
    this.store
      .select(EngineSelectors.getXrayModeEnabled)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((enabled) => this.applyXrayMode(enabled));
    // `select` emits the current value at once. Skipping it leaves the first painting to the x-ray
    // subscription above, and `applyReveal` runs for later changes only.
    this.store
      .select(EngineNodesState.getRevealedIds)
      .pipe(skip(1), takeUntilDestroyed(this.destroyRef))
      .subscribe((ids) => this.applyReveal(ids));
  }

  /** `updateScene` is false for changes that an animation has already made to the scene. */
  applyShown(changes: Changes<boolean>, updateScene = true): void {
    // Only leaves go into the event. The scene and the tree are updated afterwards from the whole
    // visible state in `showObjects`, not from these changes.
    const leaves: Changes<boolean> = {};
    for (const [id, object] of this.sceneService.getObjectsById(Object.keys(changes))) {
      if (this.sceneService.isLeaf(object)) leaves[id] = changes[id];
    }
    this.engineService.fireEvent(EngineEvent.SceneObjectsShown, { enabledObjectsUpdate: leaves });
    this.showObjects(updateScene);
  }

  /**
   * Read from the store on each access, so a method that needs one consistent state over several
   * steps keeps it in a local.
   */
  private get nodes(): ChapterNodeStates {
    return this.store.selectSnapshot(EngineNodesState.getNodes);
  }

  private get viewGraph() {
    return this.store.selectSnapshot(EngineSelectors.getViewGraph);
  }

  private apply(patches: readonly NodeStatePatch[]): void {
    if (patches.length === 0) return;
    const { available, shown, checked, paint, pickable, variant } = groupPatches(patches);
    if (available) this.store.dispatch(new SynchronizeAvailableStateOfNodesOnTree(available, this.nodes));
    if (shown) this.applyShown(shown);
    if (checked) this.applyChecked(checked);
    if (paint) this.applyPaint(paint);
    if (pickable) this.applyPickable();
    if (variant) this.applyVariants(variant);
  }

  /**
   * In x-ray mode paint marks the selection: a checked object gets `ORIGINAL_RECIPE` and an
   * unchecked one turns back to glass. Otherwise the highlight marks it, and the paint stays as it
   * is.
   */
  private applyChecked(changes: Changes<boolean>): void {
    this.engineService.fireEvent(EngineEvent.SceneObjectsSelected, { selectedObjectsUpdate: changes });
    const { viewGraph } = this;
    const isXray = this.store.selectSnapshot(EngineSelectors.getXrayModeEnabled);
    for (const id in changes) {
      if (isXray) this.paintService.paint(viewGraph, id, changes[id] ? ORIGINAL_RECIPE : GLASS_RECIPE);
      else this.paintService.highlight(viewGraph, id, changes[id]);
    }
  }

  /**
   * Objects that share a recipe are painted in one call.
   */
  private applyPaint(changes: Changes<PaintRecipe>): void {
    for (const [recipe, ids] of groupIds(Object.keys(changes), (id) => changes[id])) {
      this.paintService.paintLeafObjects(ids, recipe);
    }
  }

  /**
   * Takes no changes, because it writes the flag of every node and hands the tree the full state,
   * not just the patched objects.
   */
  private applyPickable(): void {
    const { nodes } = this;
    this.sceneService.setNodesProperty(pickField(nodes, "pickable"), "pickable");
    this.store.dispatch(new SynchronizePickableStateOfNodesOnTree(nodes, nodes));
  }

  private applyVariants(changes: Changes<number>): void {
    const objects = this.sceneService.getObjects();
    for (const id in changes) this.sceneService.setObjectVariant(objects, id, changes[id]);
  }

  /**
   * Without `ids` the reveal is over, and `applyXrayMode(false)` brings the paints back. An empty
   * list still counts as a reveal, since `!![]` is true. In x-ray mode the rest is glass already
   * and isn't painted again.
   */
  private applyReveal(ids?: readonly string[]): void {
    this.showObjects();
    if (!this.store.selectSnapshot(EngineSelectors.getXrayModeEnabled)) this.applyXrayMode(!!ids, FAINT_GLASS_RECIPE);
    // In its own colours it stands out enough.
    for (const id of ids ?? []) this.paintService.highlight(this.viewGraph, id, false);
  }

  /** Revealed objects stay out of the chapter's node states, which undo and saving would take for the reader's wish. */
  private showObjects(updateScene = true): void {
    // An object without an entry in this record gives undefined in the callback below, neither
    // true nor false.
    const nodes = this.store.selectSnapshot(EngineNodesState.getVisibleNodes);
    if (updateScene) this.sceneService.setObjectsShown(this.sceneService.getRootObjects(), (id) => nodes[id]?.shown);
    this.store.dispatch(new SynchronizeVisibleNodesOnTree(nodes, nodes));
  }

  /** Paints everything but the selection as glass, or restores every object's own paint. */
  private applyXrayMode(enabled: boolean, glass = GLASS_RECIPE): void {
    const { viewGraph, nodes } = this;
    const checked = this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds);
    if (enabled) {
      // The glass must come first: in the other order it would cover the selection as well.
      this.paintService.paintAll(viewGraph, Object.keys(nodes), glass);
      this.paintService.paintAll(viewGraph, checked, ORIGINAL_RECIPE);
    } else {
      // Each object's paint comes from its node state. The highlight then has to be set again for
      // the checked nodes, which x-ray mode marks by paint instead.
      for (const id in nodes) this.paintService.paint(viewGraph, id, nodes[id].paint);
      this.paintService.highlightAll(viewGraph, checked, true);
    }
  }
}
