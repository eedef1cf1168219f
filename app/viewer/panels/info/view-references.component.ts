import { Component, input } from "@angular/core";
import type { SourceReference } from "@app/story/open/story.records";
import { HtmlComponent } from "@app/ui/html.component";

/** The numbered references of a model. */
@Component({
  selector: "app-view-references",
  imports: [HtmlComponent],
  template: `
    <h2 class="mb-2 font-bold" i18n>References</h2>
    <ol class="flex flex-col gap-2">
      @for (reference of references(); track reference.id) {
        <li class="flex gap-2">
          <span class="w-5 shrink-0 text-end text-ink-muted tabular-nums" aria-hidden="true">{{ $index + 1 }}.</span>
          <app-html class="min-w-0 flex-1" [markdownText]="reference.label" />
        </li>
      }
    </ol>
  `,
  host: { class: "block" },
})
export class ViewReferencesComponent {
  readonly references = input.required<readonly SourceReference[]>();
}
