import { Component, booleanAttribute, input } from "@angular/core";

/**
 * One component of the catalogue with its name. Components with a `theme` input stand on a light ground in both
 * themes of the page; with `followsPage` the ground is the page's, for components that follow the region around them.
 */
@Component({
  selector: "app-specimen",
  template: `
    <h3 class="mb-3 text-sm font-semibold">{{ name() }}</h3>
    <div class="rounded-lg border border-line bg-surface p-4 sm:p-5" [class.theme-light]="!followsPage()">
      <ng-content />
    </div>
  `,
  host: { class: "mb-8 block min-w-0" },
})
export class SpecimenComponent {
  readonly name = input.required<string>();
  readonly followsPage = input(false, { transform: booleanAttribute });
}
