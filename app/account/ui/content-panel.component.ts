/*
 * Puts a heading row above free content; whatever isn't marked for the two header slots falls into
 * the body, and `AccountPanelComponent` fills all three.
 */
import { Component, input } from "@angular/core";

/** A titled section; elements marked `content-panel-tags` and `content-panel-actions` stand in its header. */
@Component({
  selector: "app-content-panel",
  template: `
    <div class="mb-5 flex min-h-9 items-center justify-between gap-4">
      <div class="flex min-w-0 flex-wrap items-center gap-2">
        <h2 class="text-xl font-semibold">{{ label() }}</h2>
        <ng-content select="[content-panel-tags]" />
      </div>
      <div class="flex shrink-0 items-center gap-2"><ng-content select="[content-panel-actions]" /></div>
    </div>
    <ng-content />
  `,
  host: { class: "block" },
})
export class ContentPanelComponent {
  readonly label = input("");
}
