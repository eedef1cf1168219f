import { Directive, ElementRef, booleanAttribute, effect, inject, input } from "@angular/core";
import { MarkdownService } from "@app/core/text/markdown.service";

/** Fills its element with the rendered Markdown text: the one place that writes HTML into a screen. */
@Directive({ selector: "[appMarkdown]", host: { class: "html" } })
export class MarkdownDirective {
  readonly appMarkdown = input.required<string | null | undefined>();
  /** Keeps "mailto:" links; for messages of our own service only. */
  readonly mailLinks = input(false, { transform: booleanAttribute });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const markdownService = inject(MarkdownService);
    effect((onCleanup) => {
      const text = this.appMarkdown();
      let isCurrent = true;
      onCleanup(() => (isCurrent = false));
      void markdownService.parse(text, this.mailLinks()).then((html) => {
        if (isCurrent) {
          element.innerHTML = html;
        }
      });
    });
  }
}
