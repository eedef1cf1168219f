/*
 * Shows a feature's image, icon and text from one shared template, which is wrapped in a link if
 * the feature has links and stands alone otherwise. A click on the link loads the dialog's code on
 * demand and opens the dialog with the feature's data.
 */
import { NgTemplateOutlet } from "@angular/common";
import { Component, inject, input } from "@angular/core";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { IconComponent } from "@app/ui/icon.component";
import type { StudioFeature } from "./studio-features";

/** One feature of the studio; a feature with links opens a dialog that tells more. */
@Component({
  selector: "app-studio-feature-card",
  imports: [IconComponent, NgTemplateOutlet],
  template: `
    @if (feature().links) {
      <a
        href="#"
        class="block h-full rounded-lg bg-gray-50 p-4 transition-colors hover:bg-blue-50"
        (click)="open($event)"
      >
        <ng-container [ngTemplateOutlet]="content" />
      </a>
    } @else {
      <ng-container [ngTemplateOutlet]="content" />
    }
    <ng-template #content>
      @if (feature().imgSrc; as src) {
        <img
          class="mb-4 aspect-[16/10] w-full rounded-md object-cover"
          loading="lazy"
          [src]="src"
          [alt]="feature().title"
        />
      }
      <div class="flex gap-4">
        @if (feature().icon; as icon) {
          <span class="flex size-10 shrink-0 items-center justify-center rounded-lg bg-blue-50 text-blue-700">
            <app-icon [icon]="icon" />
          </span>
        }
        <div>
          <h3 class="font-semibold">{{ feature().title }}</h3>
          <p class="mt-1 text-sm text-ink-muted">{{ feature().summary }}</p>
        </div>
      </div>
    </ng-template>
  `,
  host: { class: "block", "data-test": "studioFeatureCard", "[attr.data-test-feature]": "feature().dataTestFeature" },
})
export class StudioFeatureCardComponent {
  private readonly dialogLoader = inject(DialogLoader);

  readonly feature = input.required<StudioFeature>();

  protected async open(event: Event): Promise<void> {
    // Keeps the "#" link from changing the address. It has to come before the await, when the
    // event can still be cancelled.
    event.preventDefault();
    // The later properties win over the spread ones, so the dialog gets no summary and an empty
    // list of colors. The feature itself isn't changed, as this is a copy.
    const data = { ...this.feature(), summary: undefined, colors: [] };
    const loaded = await this.dialogLoader.load(import("@app/library/explore/content-source-dialog.component"));
    // If loading yields nothing, no dialog opens.
    loaded?.dialogs.openCustom(loaded.result.ContentSourceDialogComponent, { maxWidth: "90vw", data });
  }
}
