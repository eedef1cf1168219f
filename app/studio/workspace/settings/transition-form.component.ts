/*
 * Shows one transition of the selected chapter and writes each change to the store at once. The
 * shown values are derived from the store, and the form keeps no copy of its own: the inputs are
 * bound one way, and their change events lead to `write`. That method merges the change into the
 * current record and dispatches the whole record, after which the store's new value comes back
 * through `transition`. Previewing is the exception, as it moves the engine's camera and stores
 * nothing.
 */
import { Component, computed, inject, input } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { Store, select } from "@ngxs/store";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { injectChapterShown } from "@app/stage/chapter-shown";
import { SetChapterTransitions } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MessageService } from "@app/core/events/message.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";

interface Transition {
  camera: CameraLocation | null;
  fadeColor: string;
  /** Seconds; null while the field is empty. The viewer plays only a duration above 0. */
  duration: number | null;
}

/**
 * Stands in for whatever a stored transition lacks, so the template can read each field without
 * checking that it is there.
 */
const defaults: Transition = { camera: null, fadeColor: "", duration: 0 };

/** Edits one transition of the selected chapter: a camera move, a fade to a colour, or both. */
@Component({
  selector: "app-transition-form",
  imports: [ButtonComponent, ColorPickerInputComponent, FormFieldComponent, FormsModule, InputDirective],
  template: `
    <app-form-field label="Transition Color" i18n-label isCompact>
      <app-color-picker-input
        size="md"
        [ngModel]="transition().fadeColor"
        (ngModelChange)="write({ fadeColor: $event })"
      />
    </app-form-field>

    <div class="flex items-end gap-1">
      <app-form-field label="Duration (sec)" i18n-label isCompact>
        <input
          appInput
          size="md"
          type="number"
          min="0"
          step="0.1"
          required
          [ngModel]="transition().duration"
          (ngModelChange)="setDuration($event)"
        />
      </app-form-field>
      @for (seconds of [1, 2, 3]; track seconds) {
        <button type="button" app-button buttonType="secondary" square (click)="setDuration(seconds)">
          {{ seconds }}s
        </button>
      }
    </div>

    <app-form-field label="Camera Position" i18n-label isCompact [labelElement]="false">
      <button type="button" app-button buttonType="secondary" class="w-full" (click)="captureCamera()" i18n>
        Capture
      </button>
      @if (transition().camera) {
        <div class="mt-2 grid grid-cols-2 gap-2">
          <button type="button" app-button buttonType="secondary" (click)="previewCamera()" i18n>Preview</button>
          <button type="button" app-button buttonType="secondary" (click)="removeCamera()" i18n>Remove</button>
        </div>
      }
    </app-form-field>
  `,
  host: { class: "flex flex-col gap-2" },
})
export class TransitionFormComponent {
  /**
   * Picks the record when reading in `transition` and again when writing in `write`, so both
   * address the same one.
   */
  readonly type = input.required<"pre" | "post">();

  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly messages = inject(MessageService);
  private readonly isChapterShown = injectChapterShown();
  private readonly chapter = select(StoryChaptersSelectors.getSelectedChapter);

  /**
   * Stored fields win because they are spread last. A stored `{ duration: 2 }` gives no camera, an
   * empty colour and 2 seconds. With no chapter or no stored transition, spreading undefined adds
   * nothing and the defaults remain. A stored null, as after emptying the duration field, is kept
   * and doesn't fall back to 0.
   */
  protected readonly transition = computed<Transition>(() => ({
    ...defaults,
    ...(this.chapter()?.transitions?.[this.type()] as Partial<Transition> | undefined),
  }));

  protected setDuration(duration: number | null): void {
    this.write({ duration });
  }

  protected captureCamera(): void {
    // Until the chapter is shown, the camera isn't read and the stored transition stays as it was.
    if (!this.isChapterShown()) {
      void this.messages.show($localize`Unable to capture the view. Please try again.`);
      return;
    }
    this.write({ camera: this.cameraService.getCamera() });
    void this.messages.show($localize`Position captured`);
  }

  protected previewCamera(): void {
    // The template offers this button only while a camera is stored, so null isn't sent from
    // there. The second argument is the one that `EditService.applyChapterCamera` sets for
    // "flyTo".
    this.store.dispatch(new SetCamera(this.transition().camera, true));
  }

  protected removeCamera(): void {
    // An explicit null is needed: it overrides the old camera in the merge, whereas an empty
    // change would keep it.
    this.write({ camera: null });
    void this.messages.show($localize`Position removed`);
  }

  protected write(change: Partial<Transition>): void {
    const id = this.chapter()?.id;
    // Sends the complete record, not just the change. With a stored colour and 2 seconds, `{
    // duration: 3 }` keeps the colour and the camera and replaces only the duration. Without a
    // selected chapter nothing is dispatched.
    if (id) this.store.dispatch(new SetChapterTransitions(id, { ...this.transition(), ...change }, this.type()));
  }
}
