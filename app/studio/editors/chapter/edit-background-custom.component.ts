/*
 * Lets the user edit a background field by field and stores each complete result. Data runs both
 * ways: a background from the store fills the form silently, and a change in the form is converted
 * and dispatched. Filling without events is what keeps the two from triggering each other in a
 * loop. A separate signal holds the background type, which decides the fields on display, so both
 * directions have to update it.
 */
import { Component, booleanAttribute, inject, input, signal } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { Store, select } from "@ngxs/store";
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import { injectFollow } from "@app/core/events/follow";
import { SetSelectedChapterBackground } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SliderComponent } from "@app/ui/forms/slider.component";
import {
  type BackgroundFormValue,
  type BackgroundType,
  backgroundToForm,
  formToBackgroundColor,
} from "./background-form";
import { onChapterShown } from "./on-chapter-shown";

/** Sets the selected chapter's background to any colour or gradient. */
@Component({
  selector: "app-edit-background-custom",
  imports: [
    AlertComponent,
    ColorPickerInputComponent,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
    SliderComponent,
  ],
  template: `
    <div class="flex flex-col gap-2" [formGroup]="form">
      <app-form-field label="Type" i18n-label isCompact>
        <select appInput size="md" formControlName="type">
          <option value="solid" i18n>Solid color</option>
          <option value="radial" i18n>Radial gradient</option>
          <option value="linear" i18n>Linear gradient</option>
          <option value="transparent" i18n>Transparent</option>
        </select>
      </app-form-field>
      @for (field of fields[type()]; track field.name) {
        <app-form-field [label]="field.label" isCompact>
          @if (field.name.startsWith("color")) {
            <app-color-picker-input size="md" [formControlName]="field.name" [useRootContainer]="useRootContainer()" />
          } @else {
            <app-slider
              size="sm"
              [digitSize]="3"
              [label]="field.label"
              [formControlName]="field.name"
              (blurred)="restoreStops()"
            />
          }
        </app-form-field>
      } @empty {
        <app-alert size="sm" i18n>The background of your application will appear behind the 3D model.</app-alert>
      }
    </div>
  `,
  host: { class: "block" },
})
export class EditBackgroundCustomComponent {
  readonly useRootContainer = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly background = select(StoryChaptersSelectors.getSelectedChapterBackground);

  /**
   * The empty colours mark a form that has not been filled yet: formToBackgroundColor gives
   * undefined for them, so they can't reach the store as a background.
   */
  protected readonly form = inject(NonNullableFormBuilder).group<BackgroundFormValue>({
    type: "solid",
    color1: "",
    stop1: 0,
    color2: "",
    stop2: 100,
  });
  /**
   * Mirrors the form's type control for the template. A silent setValue emits no valueChanges, so
   * the signal has to be set beside it.
   */
  protected readonly type = signal<BackgroundType>("solid");
  /**
   * The template shows a colour picker for names that start with "color" and a slider for the
   * others, so a new field has to follow that naming. Fields missing from a type's list keep their
   * values in the form and are still checked on conversion. The empty list of "transparent" brings
   * up the alert instead.
   */
  protected readonly fields: Record<BackgroundType, { name: keyof BackgroundFormValue; label: string }[]> = {
    solid: [{ name: "color1", label: $localize`Color` }],
    radial: [
      { name: "color1", label: $localize`Inner Color` },
      { name: "stop1", label: $localize`Inner Radius` },
      { name: "color2", label: $localize`Outer Color` },
      { name: "stop2", label: $localize`Outer Radius` },
    ],
    linear: [
      { name: "color1", label: $localize`Starting Color` },
      { name: "stop1", label: $localize`Starting Color Stop` },
      { name: "color2", label: $localize`Ending Color` },
      { name: "stop2", label: $localize`Ending Color Stop` },
    ],
    transparent: [],
  };

  constructor() {
    onChapterShown(() => this.setCustomColorForm(this.background()));
    const follow = injectFollow();
    // Choosing a preset dispatches this action with applyToCustom set to true, which copies the
    // preset into these fields.
    follow(
      SetSelectedChapterBackground,
      ({ background, applyToCustom }) => applyToCustom && this.setCustomColorForm(background),
    );
    follow(this.form.valueChanges, () => this.applyFromCustom());
  }

  /** An invalid colour stop would block every further change, even after its field is hidden. */
  protected restoreStops(): void {
    // With stops 10 and 90 stored, typing 150 as the second one makes the conversion fail, and
    // leaving the slider brings back 10 and 90. The colours stay as entered. No event is emitted,
    // so the restoring itself dispatches nothing.
    if (formToBackgroundColor(this.form.getRawValue())) return;
    const [stop1, stop2] = this.background().colorStops;
    this.form.patchValue({ stop1, stop2 }, { emitEvent: false });
  }

  /**
   * A stored gradient with two equal colours arrives here as "solid", since backgroundToForm goes
   * by the colours first. A background with one colour fills both colour fields with it.
   */
  private setCustomColorForm(background: BackgroundGradient): void {
    const value = backgroundToForm(background);
    this.form.setValue(value, { emitEvent: false });
    this.type.set(value.type);
  }

  /**
   * The type is set before the conversion, so the visible fields switch even when the values are
   * refused. Going from a red and blue gradient to "solid" stores red twice, but blue stays in the
   * form and is used again on switching back.
   */
  private applyFromCustom(): void {
    const value = this.form.getRawValue();
    this.type.set(value.type);
    const background = formToBackgroundColor(value);
    // An incomplete form dispatches nothing, and the chapter keeps its last complete background.
    if (background) this.store.dispatch(new SetSelectedChapterBackground(background));
  }
}
