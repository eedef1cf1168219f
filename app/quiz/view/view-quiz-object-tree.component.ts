/*
 * Looks up structures by id in the current view graph and lists their labels, or renders no list
 * at all when nothing is found.
 */
import { Component, computed, inject, input } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { GraphService } from "@app/engine/nodes/graph.service";
import { ListComponent, ListItemComponent } from "@app/ui/containers/list.component";
import { Store } from "@ngxs/store";

/** Lists the names of structures; ids that are missing from the model are left out. */
@Component({
  selector: "app-view-quiz-object-tree",
  imports: [ListComponent, ListItemComponent],
  template: `
    @if (nodes().length) {
      <app-list dense>
        @for (node of nodes(); track node.id) {
          <app-list-item class="text-xs" [attr.data-id]="node.id">{{ node.label }}</app-list-item>
        }
      </app-list>
    }
  `,
  host: { class: "block" },
})
export class ViewQuizObjectTreeComponent {
  private readonly graphService = inject(GraphService);
  private readonly graph = inject(Store).selectSignal(EngineSelectors.getViewGraph);

  readonly objectIds = input.required<readonly string[]>();

  /**
   * Runs again when either the graph or the ids change, so names follow a model that is replaced.
   * The Set removes repeated ids before the lookup.
   */
  protected readonly nodes = computed(() => this.graphService.getNodes(this.graph(), new Set(this.objectIds())));
}
