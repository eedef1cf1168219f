import { Component, input } from "@angular/core";
import { MarkdownDirective } from "./markdown.directive";

/** Shows Markdown text, formulas included. Its language may run the other way than the interface's. */
@Component({
  selector: "app-html",
  imports: [MarkdownDirective],
  template: `<div dir="auto" [appMarkdown]="markdownText()"></div>`,
  host: { class: "block" },
})
export class HtmlComponent {
  readonly markdownText = input.required<string | null | undefined>();
}
