/*
 * Shows the label of the hovered node and, under it, the labels of its ancestors in one line. The
 * node comes from the store at a limited rate, and the path is computed from it and the view
 * graph.
 */
import { Component, computed, inject, input } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { getAncestorNodes } from "@app/engine/nodes/graph";
import type { Theme } from "@app/ui/forms/control-size";
import { Store } from "@ngxs/store";
import { auditTime } from "rxjs";
import { EllipsisPipe } from "./ellipsis.pipe";

/** Milliseconds between two updates. */
const HOVER_INTERVAL = 50;

/** Names the object under the pointer and its ancestors; hidden while there is none. */
@Component({
  selector: "app-engine-breadcrumb",
  imports: [EllipsisPipe],
  template: `
    @if (node(); as hovered) {
      <p class="truncate text-xs font-semibold">{{ hovered.label }}</p>
      <p class="truncate text-2xs text-ink-muted">{{ path() | ellipsis: maxLength() }}</p>
    }
  `,
  host: {
    class: "pointer-events-none flex flex-col justify-center px-4 text-center",
    "[class]": "'theme-' + theme()",
    "[class.invisible]": "!node()",
  },
})
export class EngineBreadcrumbComponent {
  private readonly store = inject(Store);

  /**
   * The default is so large that the pipe leaves the path uncut.
   */
  readonly maxLength = input(Number.MAX_SAFE_INTEGER);
  readonly theme = input<Theme>("light");

  private readonly graph = this.store.selectSignal(EngineSelectors.getViewGraph);
  /**
   * auditTime passes on the latest node once 50 ms are over, so crossing ten nodes in that time
   * gives one update. Until the first one the signal is undefined and the host invisible.
   */
  protected readonly node = toSignal(this.store.select(EngineSelectors.getHoveredNode).pipe(auditTime(HOVER_INTERVAL)));

  /** From the top down, without the direct parent. */
  protected readonly path = computed(() => {
    const node = this.node();
    // Ancestors A, B and C give "A > B"; a single ancestor, or no node, gives an empty path.
    const ancestors = node ? getAncestorNodes(this.graph(), node.id, false, "descending") : [];
    return ancestors
      .slice(0, -1)
      .map(({ label }) => label)
      .join(" > ");
  });
}
