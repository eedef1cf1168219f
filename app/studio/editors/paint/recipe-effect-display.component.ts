/*
 * Draws an effect as an icon with a short text beside it, both computed from the two required
 * inputs. When toDisplayScale returns an empty text, the template leaves the icon alone.
 */
import { Component, computed, input } from "@angular/core";
import { type SetParameter, isFresnelParameter, isScalarParameter, toPercent } from "@app/core/color/paint-recipe";
import { IconComponent } from "@app/ui/icon.component";
import type { EffectName } from "./recipe-texts";

/**
 * The Record type demands an entry for each EffectName, so a new effect without an icon doesn't
 * compile.
 */
const icons: Record<EffectName, { name: string; custom: boolean }> = {
  opacity: { name: "opacity", custom: true },
  saturation: { name: "saturation", custom: true },
  brightness: { name: "brightness", custom: false },
  contrast: { name: "circle-half-stroke", custom: false },
};

/**
 * A value of 0.5 becomes "50". Zero becomes the string "0", which is truthy, so the template still
 * shows it.
 */
export function toDisplayScale(parameter: SetParameter): string {
  if (!isScalarParameter(parameter)) return "";
  // A Fresnel parameter has separate center and edge values, which a single percentage can't
  // express.
  return isFresnelParameter(parameter) ? $localize`Multi` : String(toPercent(parameter.value));
}

/** One effect of a recipe: its icon and its value in percent. */
@Component({
  selector: "app-recipe-effect-display",
  imports: [IconComponent],
  template: `
    <app-icon [icon]="icon().name" [custom]="icon().custom" />
    @if (text()) {
      <span class="truncate tabular-nums" dir="ltr">{{ text() }}</span>
    }
  `,
  host: { class: "inline-flex min-w-0 items-center gap-1 text-xs" },
})
export class RecipeEffectDisplayComponent {
  readonly modifierName = input.required<EffectName>();
  readonly modifier = input.required<SetParameter>();

  protected readonly icon = computed(() => icons[this.modifierName()]);
  protected readonly text = computed(() => toDisplayScale(this.modifier()));
}
