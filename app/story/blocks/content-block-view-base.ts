import { Directive, input } from "@angular/core";
import type { ContentBlock } from "./content-block";

/** What every view of a content block has in common. */
@Directive({ selector: "app-content-block-view-component" })
export class ContentBlockViewBase<Block = ContentBlock> {
  readonly contentBlock = input.required<Block>();
}
