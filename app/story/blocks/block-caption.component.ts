import { Component, input } from "@angular/core";
import { HtmlComponent } from "@app/ui/html.component";

/** The words under a picture or a film. */
@Component({
  selector: "app-block-caption",
  imports: [HtmlComponent],
  template: `
    @if (caption()) {
      <app-html class="mt-1.5 text-xs text-ink-muted italic" [markdownText]="caption()" />
    }
  `,
  host: { class: "block" },
})
export class BlockCaptionComponent {
  readonly caption = input<string>();
}
