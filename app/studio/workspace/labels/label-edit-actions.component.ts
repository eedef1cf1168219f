/*
 * Edits the flags and the camera flight of the selected label, and lets the author mark, remove
 * and preview the flight's camera position. EditedLabel fills the form from the store, and a
 * change of the form goes back through `save`. The flight is not taken from the label's fields
 * directly: StudioLabelsService translates between the label and the two flight controls in both
 * directions. The buttons bypass the form and act on the label as the store has it at that moment.
 */
import { Component, computed, inject } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import { Store } from "@ngxs/store";
import { ErrandType } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { injectChapterShown } from "@app/stage/chapter-shown";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelFlyToTarget, getLabelErrand } from "@app/story/labels/label";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { MessageService } from "@app/core/events/message.service";
import { copyRecord } from "@app/core/undo/state-patch";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { patchChanged } from "../../editors/blocks/record-forms";
import { EditedLabel } from "./edited-label";

/** What the selected label does when its chapter loads and when it is clicked. */
@Component({
  selector: "app-label-edit-actions",
  imports: [ButtonComponent, FormFieldComponent, InputDirective, MatCheckbox, ReactiveFormsModule],
  templateUrl: "./label-edit-actions.component.html",
  host: { class: "small-choices flex flex-col gap-3" },
})
export class LabelEditActionsComponent {
  private readonly store = inject(Store);
  private readonly studioLabelsService = inject(StudioLabelsService);
  private readonly cameraService = inject(CameraService);
  private readonly messages = inject(MessageService);
  private readonly isChapterShown = injectChapterShown();

  protected readonly LabelFlyToTarget = LabelFlyToTarget;
  protected readonly form = inject(NonNullableFormBuilder).group({
    hideTag: false,
    collapseDescription: false,
    expandTag: true,
    showDescription: true,
    flyTo: false,
    flyToTarget: LabelFlyToTarget.Object as LabelFlyToTarget,
  });
  /**
   * The callback runs in an effect, after the fields below are set, so it may use `flight`
   * although that is declared later. An undefined flight spreads to nothing and leaves its two
   * controls out of the patch.
   */
  protected readonly label = new EditedLabel(({ hideTag, collapseDescription, expandTag, showDescription }) =>
    patchChanged(this.form, { hideTag, collapseDescription, expandTag, showDescription, ...this.flight() }),
  );

  protected readonly flight = computed((): ReturnType<StudioLabelsService["labelStatesToFlyTo"]> | undefined => {
    const label = this.label.selected();
    return label && this.studioLabelsService.labelStatesToFlyTo(label);
  });
  /**
   * Has a value just when the label's errand is a flight to a camera. For other errands, or
   * without a selected label, it is undefined and `preview` turns to the label's object.
   */
  protected readonly markedCamera = computed(() => {
    const label = this.label.selected();
    const errand = label && getLabelErrand(label);
    return errand?.type === ErrandType.flyToCamera ? errand.value : undefined;
  });

  constructor() {
    this.form.valueChanges.subscribe(() => this.save());
  }

  protected capturePosition(): void {
    const label = this.label.read();
    if (!label) return;
    // The view is captured only while the chapter is shown. Otherwise the author gets a message
    // and the label stays as it is.
    if (!this.isChapterShown()) {
      void this.messages.show($localize`Unable to capture the view. Please try again.`);
      return;
    }
    this.studioLabelsService.setLabelStateCameraPosition(label);
    void this.messages.show($localize`Successfully marked zoom position.`);
  }

  protected removePosition(): void {
    const label = this.label.read();
    if (!label) return;
    // A label that was loaded knows its target only by the errand that is being removed.
    const flight = this.studioLabelsService.labelStatesToFlyTo(label);
    // The flight was worked out before the errand goes and is merged into the record handed over,
    // so that the target outlives the removal.
    this.studioLabelsService.clearLabelStateCameraPosition(copyRecord(label, flight));
    void this.messages.show($localize`Marked zoom position removed.`);
  }

  protected async preview(): Promise<void> {
    // Both are read before the first await, so selecting another label during the jump does not
    // change where this preview flies.
    const [label, camera] = [this.label.read(), this.markedCamera()];
    const start = this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera);
    // The jump is awaited so that the flight starts from the chapter's own camera. If the chapter
    // has none, it starts from wherever the camera is.
    if (start) await this.cameraService.jumpToCamera(start);
    if (camera) await this.cameraService.flyToCamera(camera);
    else if (label) await this.cameraService.flyToObject(label.objectId);
  }

  private save(): void {
    const label = this.label.read();
    if (!label) return;
    const { flyToTarget, ...flags } = this.form.getRawValue();
    // The flight states are worked out from the stored label overlaid with the form's two flight
    // values, since the store does not have those values yet.
    const states = this.studioLabelsService.labelFlyToToStates(copyRecord(label, { flyTo: flags.flyTo, flyToTarget }));
    // With `flyTo` off, the middle spread is of `false` and adds nothing, so the form's target is
    // not written by it. The states come last and win over a form value of the same name. It all
    // goes into one `update`, hence at most one undo step.
    this.label.update({ ...flags, ...(flags.flyTo && { flyToTarget }), ...states });
  }
}
