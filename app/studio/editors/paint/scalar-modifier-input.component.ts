/*
 * Adapts the shared ModifierInputComponent to plain numbers. Recipes hold fractions while the form
 * works in percent, and the two scale methods convert between them. The min and max inputs are
 * percentages too.
 */
import { Component, computed, inject, input } from "@angular/core";
import { NonNullableFormBuilder } from "@angular/forms";
import { fromPercent, toPercent } from "@app/core/color/paint-recipe";
import { ModifierInputComponent, ModifierInputImports, type Range, clampToRange } from "./modifier-input.component";

/** Edits one of the current recipe's four effects, in percent. */
@Component({
  selector: "app-scalar-modifier-input",
  imports: [ModifierInputImports],
  templateUrl: "./modifier-input.component.html",
})
export class ScalarModifierInputComponent extends ModifierInputComponent<number> {
  readonly min = input.required<number>();
  readonly max = input.required<number>();

  private readonly builder = inject(NonNullableFormBuilder);

  protected readonly isColor = false;
  /**
   * Computed lazily, because required inputs can't be read yet while the class is constructed.
   */
  protected readonly range = computed<Range>(() => [this.min(), this.max()]);
  protected readonly form = this.builder.group({
    value: 0,
    fresnel: this.builder.group({ center: 100, edge: 0, centerBias: 100, edgeBias: 0, power: 1 }),
  });

  protected toDisplayScale(fraction: number): number {
    return toPercent(fraction);
  }

  protected toDataScale(percent: number): number {
    // Clamps before converting, since the range is in percent: with a range of 0 to 100, an entry
    // of 150 becomes 100 and then 1.
    return fromPercent(clampToRange(percent, this.range()));
  }
}
