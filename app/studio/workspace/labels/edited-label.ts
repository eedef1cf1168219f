import { effect, inject, untracked } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import type { Label } from "@app/story/labels/label";
import { LabelsState } from "@app/story/labels/labels.state";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";

/**
 * Ties a tab of the label editor to the selected label. Edits go to the label that the tab shows, even when another
 * one has been selected since. Create it in the tab's injection context.
 */
export class EditedLabel {
  private readonly store = inject(Store);
  private readonly studioLabelsService = inject(StudioLabelsService);
  private id?: string;

  readonly selected = this.store.selectSignal(LabelsState.getSelectedLabel);

  /** `fill` shows a label in the tab's form. */
  constructor(fill: (label: Label, isOtherLabel: boolean) => void) {
    const pendingEdits = inject(PendingEditsService);
    effect(() => {
      const label = this.selected();
      untracked(() => {
        const isOtherLabel = label?.id !== this.id;
        if (isOtherLabel) pendingEdits.flush();
        if (!label) return;
        this.id = label.id;
        fill(label, isOtherLabel);
      });
    });
  }

  /** The label as the store has it now. */
  read(): Label | undefined {
    return this.store.selectSnapshot(LabelsState.getLabels).find(({ id }) => id === this.id);
  }

  /** One undo step, unless the label has these values already. */
  update(changes: Partial<Label>): void {
    const label = this.read();
    if (!label) return;
    const isChanged = Object.entries(changes).some(([name, value]) => !deepEqual(label[name as keyof Label], value));
    if (isChanged) this.studioLabelsService.updateLabel(label, changes);
  }
}
