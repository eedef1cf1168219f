import { Component } from "@angular/core";
import type { LegendBlock } from "./content-block";
import { ContentBlockViewBase } from "./content-block-view-base";

/** Shows a legend block: colour swatches with their labels. */
@Component({
  selector: "app-legend-block-view",
  template: `
    <ul class="flex flex-col gap-2" i18n-aria-label aria-label="Legend">
      @for (item of contentBlock().items; track $index) {
        <li class="flex gap-2.5">
          <span
            class="mt-0.5 size-4 shrink-0 rounded-full border-2 border-white outline outline-gray-300 forced-color-adjust-none"
            [style.background-color]="item.color"
          ></span>
          <span class="min-w-0 wrap-anywhere">
            {{ item.label }}
            @if (item.description) {
              <span class="block text-xs text-ink-muted">{{ item.description }}</span>
            }
          </span>
        </li>
      }
    </ul>
  `,
  host: { class: "block" },
})
export class LegendBlockViewComponent extends ContentBlockViewBase<LegendBlock> {}
