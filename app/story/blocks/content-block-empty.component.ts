/*
 * Draws a dotted frame with the display name of a block's kind, in place of a block that has
 * nothing to show.
 */
import { Component, computed } from "@angular/core";
import { contentBlockDisplayNames } from "./content-blocks";
import { ContentBlockViewBase } from "./content-block-view-base";

/** Placeholder for an empty block, showing the name of its kind. */
@Component({
  selector: "app-content-block-empty",
  template: `{{ name() }}`,
  host: {
    class:
      "flex h-16 items-center justify-center rounded border border-dotted border-ink-muted text-xs font-semibold " +
      "text-ink-muted",
  },
})
export class ContentBlockEmptyComponent extends ContentBlockViewBase {
  /**
   * A kind without a display name leaves the frame empty.
   */
  protected readonly name = computed(() => contentBlockDisplayNames[this.contentBlock().type] ?? "");
}
