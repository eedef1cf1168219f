/*
 * Supplies the form and the conversions with which the shared base class edits a tint. The base
 * class fills the form from the current recipe and turns it back into a parameter, calling the two
 * conversions on the way. Both return the colour unchanged, since pickers and recipe use the same
 * channel scale.
 */
import { Component, inject, signal } from "@angular/core";
import { NonNullableFormBuilder } from "@angular/forms";
import type { RecipeColor } from "@app/core/color/paint-recipe";
import { BIAS_RANGE, ModifierInputComponent, ModifierInputImports } from "./modifier-input.component";

const green: RecipeColor = { r: 0.38, g: 0.843, b: 0.65 };
const red: RecipeColor = { r: 0.996, g: 0.25, b: 0.33 };

/** Edits the current recipe's tint. */
@Component({
  selector: "app-color-modifier-input",
  imports: [ModifierInputImports],
  templateUrl: "./modifier-input.component.html",
})
export class ColorModifierInputComponent extends ModifierInputComponent<RecipeColor> {
  private readonly builder = inject(NonNullableFormBuilder);

  protected readonly isColor = true;
  /**
   * The base class requires a range, but the conversions below don't read it, so it limits no
   * colour.
   */
  protected readonly range = signal(BIAS_RANGE);
  /**
   * For a uniform tint the base class patches just `value`. These fresnel values are therefore
   * what a first switch to the fresnel tab applies: green centre, red edge, biases of 100 and 0,
   * power 1.
   */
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
