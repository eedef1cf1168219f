import { Component, input } from "@angular/core";
import { MarkdownDirective } from "./markdown.directive";

/** Shows Markdown text, formulas included. */
@Component({
  selector: "app-html",
  imports: [MarkdownDirective],
  template: `<div [appMarkdown]="markdownText()"></div>`,
  host: { class: "block" },
})
export class HtmlComponent {
  readonly markdownText = input.required<string | null | undefined>();
}
