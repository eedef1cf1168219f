import type { EnginePosition, ViewGraphRank } from "../engine.records";
import { CanvasHeightBreakpoint } from "../engine.records";
import { getDepthFirstRank, type Graph, type GraphNode } from "./graph";

/** A shallow copy: nodes change in place, and selectors only notice a new object. */
export function republish(graph: Graph): Graph {
  return { ...graph };
}

/** The ids of a map for which the graph has a node. */
export function stateMapToNodeIds({ nodes }: Graph, map: object): string[] {
  return Object.keys(map).filter((id) => nodes.has(id));
}

const byLabel = new Intl.Collator();

export function rankViewGraph(graph: Graph): ViewGraphRank {
  const shownFirst = [...graph.nodes.values()].sort(
    (a, b) => Number(isShown(b)) - Number(isShown(a)) || byLabel.compare(a.label ?? "", b.label ?? ""),
  );
  return {
    depthFirstRank: getDepthFirstRank(graph),
    initiallyShownRank: new Map(shownFirst.map(({ id }, rank) => [id, rank])),
  };
}

function isShown({ boolState }: GraphNode): boolean {
  return boolState["shown"] === true;
}

const SMALL_HEIGHT = 375;
const STANDARD_HEIGHT = 480;

export function getHeightBreakpoint(height: number | undefined): CanvasHeightBreakpoint {
  if (height === undefined || height >= STANDARD_HEIGHT) return CanvasHeightBreakpoint.Standard;
  return height < SMALL_HEIGHT ? CanvasHeightBreakpoint.Tiny : CanvasHeightBreakpoint.Small;
}

export function completePosition(position: EnginePosition): EnginePosition {
  const { left, top, width, height } = position;
  return { ...position, right: position.right ?? left + width, bottom: position.bottom ?? top + height };
}

/** Draw-order layers, 20 apart, so that what lies deeper in the body is drawn earlier. */
export function sortIntoLayers(groups: ReadonlyMap<number, readonly { nodeId: string; value: number }[]>) {
  const layers = [...groups.keys()].sort((a, b) => a - b);
  const ids = layers.flatMap((layer) =>
    groups
      .get(layer)!
      .toSorted((a, b) => b.value - a.value)
      .map(({ nodeId }) => nodeId),
  );
  return ids.map((id, index) => ({ id, layer: 20 * index }));
}
