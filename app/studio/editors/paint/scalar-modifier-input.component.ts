import { NgTemplateOutlet } from "@angular/common";
import { Component, inject, input } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { fromPercent, toPercent } from "@app/core/color/paint-recipe";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { EditEndDirective } from "@app/ui/forms/edit-end.directive";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { ModifierInputComponent, clampToRange } from "./modifier-input.component";

/** Edits one of the current recipe's four effects, in percent. */
@Component({
  selector: "app-scalar-modifier-input",
  imports: [
    EditEndDirective,
    FormFieldComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SliderComponent,
    TabComponent,
    TabsComponent,
  ],
  templateUrl: "./scalar-modifier-input.component.html",
})
export class ScalarModifierInputComponent extends ModifierInputComponent<number> {
  readonly min = input.required<number>();
  readonly max = input.required<number>();

  private readonly builder = inject(NonNullableFormBuilder);

  protected readonly form = this.builder.group({
    value: 0,
    fresnel: this.builder.group({ center: 100, edge: 0, centerBias: 100, edgeBias: 0, power: 1 }),
  });

  protected toDisplayScale(fraction: number): number {
    return toPercent(fraction);
  }

  protected toDataScale(percent: number): number {
    return fromPercent(clampToRange(percent, [this.min(), this.max()]));
  }
}
