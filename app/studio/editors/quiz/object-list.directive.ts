import { Directive, type Signal, computed, inject, input } from "@angular/core";
import { Store } from "@ngxs/store";
import { EngineSelectors } from "@app/engine/engine.selectors";

/** The display names of scene objects; the empty text for one that the view graph lacks. */
export function injectObjectLabels(objectIds: Signal<readonly string[] | undefined>): Signal<string[]> {
  const graph = inject(Store).selectSignal(EngineSelectors.getViewGraph);
  return computed(() => (objectIds() ?? []).map((id) => String(graph().nodes.get(id)?.label ?? "")));
}

@Directive({ selector: "[appObjectList]", exportAs: "objectList" })
export class ObjectListDirective {
  readonly appObjectList = input<readonly string[]>();
  readonly objectLabels = injectObjectLabels(this.appObjectList);
}
