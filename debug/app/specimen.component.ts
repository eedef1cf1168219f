import { Component, input } from "@angular/core";

/** One component of the catalogue with its name, in the light and the dark theme side by side where it has both. */
@Component({
  selector: "app-specimen",
  template: `
    <h3 class="mb-3 text-sm font-semibold">{{ name() }}</h3>
    <div class="rounded-lg border border-line p-4 sm:p-5"><ng-content /></div>
  `,
  host: { class: "mb-8 block min-w-0" },
})
export class SpecimenComponent {
  readonly name = input.required<string>();
}
