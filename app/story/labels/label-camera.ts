import { Injectable, effect, inject, untracked } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { filter, pairwise, skip } from "rxjs";
import { copyRecord } from "@app/core/undo/state-patch";
import { injectFollow } from "@app/core/events/follow";
import { ErrandType } from "@app/engine/camera/camera.records";
import { SetCamera, SetZoomed } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { FlyToObject } from "@app/engine/engine.actions";
import { StoryChaptersState } from "../chapters/story-chapters.state";
import { type Label, type LabelErrand, getLabelActiveState } from "./label";
import { SelectLabel } from "./labels.actions";
import { LabelsState } from "./labels.state";

/** Whether two records of a label differ in more than where the tag stands and whether the label shows. */
function hasChanged(label: Label, previous?: Label): boolean {
  const same = { offset: [], shown: true };
  return previous?.id !== label.id || !deepEqual(copyRecord(label, same), copyRecord(previous, same));
}

/**
 * Moves the camera where a label says when it opens, and back to the chapter's view when it closes. The labels on the
 * model are created anew whenever they are shown again, which must not move the camera.
 */
@Injectable()
export class LabelCamera {
  private readonly store = inject(Store);
  private readonly follow = injectFollow();
  private readonly selectedLabel = this.store.selectSignal(LabelsState.getSelectedLabel);
  private readonly isModelReady = this.store.selectSignal(StoryChaptersState.getSelectedChapterModelReady);
  /** On entering and leaving AR another overlay takes over, and an open label has moved the camera already. */
  private lastSelected = this.store.selectSnapshot(EngineCameraState.getZoomed) ? this.selectedLabel() : undefined;

  /** Call it in an injection context. */
  bind(): void {
    effect(() => {
      const label = this.selectedLabel();
      if (this.isModelReady()) untracked(() => this.handleLabelSelected(label));
    });
    this.follow(
      this.store.select(LabelsState.getSelectedLabelId).pipe(
        pairwise(),
        filter(([before, now]) => !!before && !now),
      ),
      () => this.returnToChapter(),
    );
    // Each chapter brings a camera and labels of its own.
    this.follow(this.store.select(StoryChaptersState.getSelectedChapterId).pipe(skip(1)), () => {
      this.store.dispatch(new SetZoomed(false));
      if (this.store.selectSnapshot(LabelsState.getSelectedLabelId)) this.store.dispatch(new SelectLabel());
    });
  }

  /** Runs what the label does when it opens, and again when it has changed; a moved tag is no change. */
  private handleLabelSelected(label?: Label): void {
    const previous = this.lastSelected;
    this.lastSelected = label;
    if (!label || !hasChanged(label, previous) || this.store.selectSnapshot(EngineCameraState.getLockCamera)) return;
    for (const errand of getLabelActiveState(label)?.errands ?? []) {
      this.runErrand(errand);
      this.store.dispatch(new SetZoomed(true));
    }
  }

  private runErrand(errand: LabelErrand): void {
    if (errand.type === ErrandType.flyToObject) this.store.dispatch(new FlyToObject(errand.value, true));
    if (errand.type === ErrandType.flyToCamera) this.store.dispatch(new SetCamera(errand.value, true));
  }

  /** Once: labels that don't move the camera leave the reader's view alone. */
  private returnToChapter(): void {
    const { zoomed, lockCamera } = this.store.selectSnapshot(EngineCameraState.getState);
    if (!zoomed) return;
    this.store.dispatch(new SetZoomed(false));
    const camera = this.store.selectSnapshot(StoryChaptersState.getSelectedChapter)?.camera;
    if (lockCamera || !camera?.location) return;
    this.store.dispatch(new SetCamera(camera.location, true, undefined, camera.rotationCenter));
  }
}
