/*
 * Places an invisible menu trigger at the picked point and opens its menu as soon as it is
 * rendered. Closing the menu clears the entry in the store.
 */
import { Component, afterNextRender, inject, input, viewChild } from "@angular/core";
import { Store } from "@ngxs/store";
import { SetContextmenu } from "@app/engine/engine.actions";
import type { GraphNode } from "@app/engine/nodes/graph";
import type { PickHit } from "@app/engine/pick-hit";
import { NodeActionsComponent } from "./node-actions.component";

/** The context menu of a picked object, opened at the picked point. */
@Component({
  selector: "app-engine-contextmenu",
  imports: [NodeActionsComponent],
  template: `
    <!-- Without a size, so that the menu begins or ends at the point and no item lies under the pointer. -->
    <app-node-actions
      class="absolute origin-top-left scale-0"
      theme="light"
      eventCategory="Context Node"
      [node]="node()"
      [style.left.px]="hit()?.canvasPos?.x ?? 0"
      [style.top.px]="hit()?.canvasPos?.y ?? 0"
      (nodeActionsClosed)="close()"
    />
  `,
  host: { class: "absolute inset-0 z-3" },
})
export class EngineContextmenuComponent {
  readonly node = input.required<GraphNode>();
  /**
   * Without a hit, or without a canvas position in it, the menu opens at the top left corner, 0,
   * 0.
   */
  readonly hit = input<PickHit | null>();

  private readonly store = inject(Store);
  private readonly menu = viewChild.required(NodeActionsComponent);

  constructor() {
    // The trigger belongs to the child's view, so it can be reached only after rendering. This
    // runs once per component, not again for a new node.
    afterNextRender(() => this.menu().nodeActionsTrigger().openMenu());
  }

  protected close(): void {
    this.store.dispatch(new SetContextmenu(null, null));
  }
}
