import { Directive, type Signal, computed, inject, input } from "@angular/core";
import { Store } from "@ngxs/store";
import { EngineSelectors } from "@app/engine/engine.selectors";

/** Display names of scene objects; an object that is not in the view graph has an empty name. */
export function injectObjectLabels(objectIds: Signal<readonly string[] | undefined>): Signal<string[]> {
  const graph = inject(Store).selectSignal(EngineSelectors.getViewGraph);
  return computed(() => (objectIds() ?? []).map((id) => String(graph().nodes.get(id)?.label ?? "")));
}

@Directive({ selector: "[appObjectList]", exportAs: "objectList" })
export class ObjectListDirective {
  readonly appObjectList = input<readonly string[]>();
  readonly objectLabels = injectObjectLabels(this.appObjectList);
}
