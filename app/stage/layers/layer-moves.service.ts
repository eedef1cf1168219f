import { inject, Injectable } from "@angular/core";
import { Actions, ofActionDispatched, Store } from "@ngxs/store";
import { UndoActions } from "@app/core/undo/undo.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";

/**
 * Remembers what was shown at each position that a layers slider left. Undo puts the very same position record back
 * into the store, and with it the single objects that had been hidden or shown against their layer.
 */
@Injectable({ providedIn: "root" })
export class LayerMovesService {
  private readonly store = inject(Store);
  private readonly shownAt = new WeakMap<object, Record<string, boolean>>();
  /** Only a single undo returns to a position: undoing everything takes back what was done to single objects too. */
  private isUndo = false;

  constructor() {
    inject(Actions)
      .pipe(ofActionDispatched(UndoActions.Undo, UndoActions.UndoAll, UndoActions.Redo))
      .subscribe((step) => (this.isUndo = step instanceof UndoActions.Undo));
  }

  /** Call with the position records before and after a move. Returns the objects' shown flags if the move is an undo. */
  move(from: object, to: object, objectIds: readonly string[]): Record<string, boolean> | undefined {
    const nodes = this.store.selectSnapshot(EngineNodesState.getNodes);
    this.shownAt.set(from, Object.fromEntries(objectIds.map((id) => [id, !!nodes[id]?.shown])));
    return this.isUndo ? this.shownAt.get(to) : undefined;
  }
}
