/*
 * Hands the block's markdown to the HTML component for rendering; the block input comes from the
 * base class, so the class body stays empty.
 */
import { Component } from "@angular/core";
import { HtmlComponent } from "@app/ui/html.component";
import type { RichTextBlock } from "./content-block";
import { ContentBlockViewBase } from "./content-block-view-base";

@Component({
  selector: "app-rich-text-block-view",
  imports: [HtmlComponent],
  template: `<app-html class="wrap-break-word" [markdownText]="contentBlock().markdown" />`,
  host: { class: "block" },
})
export class RichTextBlockViewComponent extends ContentBlockViewBase<RichTextBlock> {}
