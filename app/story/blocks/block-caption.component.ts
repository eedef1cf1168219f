/*
 * Renders the caption as Markdown in small italics, and leaves its element without content when
 * the caption is missing or empty.
 */
import { Component, input } from "@angular/core";
import { HtmlComponent } from "@app/ui/html.component";

/** The caption of an image or a video. */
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
