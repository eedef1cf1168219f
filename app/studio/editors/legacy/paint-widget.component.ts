/*
 * Shows the current recipe of the studio as a form of plain values and writes changes back to the
 * store. Data runs in a circle: an effect copies the recipe into the form without emitting, and a
 * user's change emits, waits out a delay and dispatches a new recipe. Scalars are fractions in the
 * recipe and percentages in the form. Fresnel tints and opacities have no field; they are left out
 * of the write and so survive it.
 */
import { Component, computed, effect, inject, input } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import {
  DEFAULT_RECIPE_PARAMETERS,
  type PaintRecipe,
  type RecipeColor,
  type RecipeParameter,
  type UniformParameter,
  isFresnelParameter,
} from "@app/core/color/paint-recipe";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { Store } from "@ngxs/store";
import { debounceTime } from "rxjs";
import { SetColorRecipe } from "../paint/studio-paint.actions";
import { StudioPaintState } from "../paint/studio-paint.state";

/** Milliseconds after the last change at which the recipe is written. */
const WRITE_DELAY = 300;

type Scalar = "opacity" | "saturation" | "contrast" | "brightness";

/**
 * The first check covers a parameter the recipe doesn't set, which counts as not fresnel.
 */
const isFresnel = <Value>(parameter: RecipeParameter<Value>) => !!parameter && isFresnelParameter(parameter);

/**
 * Unset and fresnel parameters both yield the fallback. For a fresnel one that is just a filler
 * for the form.
 */
function readValue<Value>(parameter: RecipeParameter<Value>, fallback: UniformParameter<Value>): Value {
  return parameter && !isFresnelParameter(parameter) ? parameter.value : fallback.value;
}

function toFormValue(recipe: PaintRecipe) {
  // Rounds to two decimals of a percent, which hides floating-point noise: 0.12346 becomes 1234.6,
  // then 1235, then 12.35.
  const percent = (name: Scalar) =>
    Math.round(readValue<number>(recipe[name], DEFAULT_RECIPE_PARAMETERS[name]) * 10_000) / 100;
  return {
    tintColor: readValue<RecipeColor>(recipe.tintColor, DEFAULT_RECIPE_PARAMETERS.tintColor),
    opacity: percent("opacity"),
    saturation: percent("saturation"),
    contrast: percent("contrast"),
    brightness: percent("brightness"),
  };
}

/** Edits the studio's current recipe with plain values; a fresnel tint or opacity stays as it is. */
@Component({
  selector: "app-paint-widget",
  imports: [ColorPickerInputComponent, FormFieldComponent, ReactiveFormsModule, SliderComponent],
  template: `
    <form [formGroup]="form" [attr.aria-label]="label()">
      @if (hasFresnelTint() || hasFresnelOpacity()) {
        <p class="mb-4 text-xs" i18n>
          <strong>Note:</strong> The preset you have selected contains some settings that cannot be customized.
        </p>
      }
      @if (!hasFresnelTint()) {
        <app-form-field theme="dark" label="Color" i18n-label [labelElement]="false">
          <app-color-picker-input type="rgbColor" formControlName="tintColor" label="Color" i18n-label />
        </app-form-field>
      }
      @for (slider of sliders; track slider.name) {
        @if (slider.name !== "opacity" || !hasFresnelOpacity()) {
          <app-form-field theme="dark" [label]="slider.label" [labelElement]="false">
            <app-slider theme="dark" [formControlName]="slider.name" [label]="slider.label" [min]="slider.min" />
          </app-form-field>
        }
      }
    </form>
  `,
  host: { class: "theme-dark block" },
})
export class PaintWidgetComponent {
  private readonly store = inject(Store);
  private readonly recipe = this.store.selectSignal(StudioPaintState.getCurrentRecipe);

  readonly label = input<string>();

  /**
   * An empty recipe gives the defaults, which also fix the names and types of the controls. The
   * effect in the constructor replaces them with the current recipe.
   */
  protected readonly form = inject(NonNullableFormBuilder).group(toFormValue({}));
  protected readonly hasFresnelTint = computed(() => isFresnel(this.recipe().tintColor));
  protected readonly hasFresnelOpacity = computed(() => isFresnel(this.recipe().opacity));
  /**
   * These names double as form control names and recipe keys, and `write` loops over the same
   * list.
   */
  protected readonly sliders: { name: Scalar; label: string; min: number }[] = [
    { name: "opacity", label: $localize`Opacity`, min: 0 },
    { name: "saturation", label: $localize`Saturation`, min: -100 },
    { name: "contrast", label: $localize`Contrast`, min: -100 },
    { name: "brightness", label: $localize`Brightness`, min: -100 },
  ];

  constructor() {
    // `setValue` needs a value for each control, which `toFormValue` supplies. Without `emitEvent:
    // false`, a recipe that was just stored would come back as a change and be dispatched again.
    effect(() => this.form.setValue(toFormValue(this.recipe()), { emitEvent: false }));
    // `takeUntilDestroyed` without an argument works in an injection context only, so this
    // subscription belongs in the constructor.
    this.form.valueChanges.pipe(debounceTime(WRITE_DELAY), takeUntilDestroyed()).subscribe(() => this.write());
  }

  private write(): void {
    // A shallow copy is enough, because parameters below are replaced and never changed in place;
    // the store's object stays untouched.
    const recipe = { ...this.recipe() };
    const values = this.form.getRawValue();
    if (!this.hasFresnelTint() && values.tintColor) {
      // The form has no field for the priority, so it is carried over from the recipe, or from the
      // default when no tint is set.
      const { priority } = recipe.tintColor || DEFAULT_RECIPE_PARAMETERS.tintColor;
      recipe.tintColor = { priority, value: values.tintColor };
    }
    for (const { name } of this.sliders) {
      if (name === "opacity" && this.hasFresnelOpacity()) continue;
      const held = recipe[name] || DEFAULT_RECIPE_PARAMETERS[name];
      // An emptied number field holds null; the held parameter then stays instead of becoming 0. A
      // parameter that was unset is written out with its default.
      recipe[name] = typeof values[name] === "number" ? { priority: held.priority, value: values[name] / 100 } : held;
    }
    this.store.dispatch(new SetColorRecipe(recipe));
  }
}
