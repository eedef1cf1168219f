import { NgTemplateOutlet } from "@angular/common";
import { Component, inject } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import type { RecipeColor } from "@app/core/color/paint-recipe";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { EditEndDirective } from "@app/ui/forms/edit-end.directive";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { ModifierInputComponent } from "./modifier-input.component";

const green: RecipeColor = { r: 0.38, g: 0.843, b: 0.65 };
const red: RecipeColor = { r: 0.996, g: 0.25, b: 0.33 };

/** Edits the current recipe's tint. */
@Component({
  selector: "app-color-modifier-input",
  imports: [
    ColorPickerInputComponent,
    EditEndDirective,
    FormFieldComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SliderComponent,
    TabComponent,
    TabsComponent,
  ],
  templateUrl: "./color-modifier-input.component.html",
})
export class ColorModifierInputComponent extends ModifierInputComponent<RecipeColor> {
  private readonly builder = inject(NonNullableFormBuilder);

  protected readonly form = this.builder.group({
    value: [green],
    fresnel: this.builder.group({ center: [green], edge: [red], centerBias: 100, edgeBias: 0, power: 1 }),
  });

  protected toDisplayScale(color: RecipeColor): RecipeColor {
    return color;
  }

  protected toDataScale(color: RecipeColor): RecipeColor {
    return color;
  }
}
