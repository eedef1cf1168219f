import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { Tool } from "@app/core/records/tool";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { GraphNode } from "@app/engine/nodes/graph";
import type { PickHit, PickOptions } from "@app/engine/pick-hit";
import { SceneService } from "@app/engine/scene/scene.service";
import { getCorrectAnswerList } from "@app/story/quiz/quiz-score";
import { QuizState } from "@app/story/quiz/quiz.state";

export interface PickedNode {
  hit: PickHit;
  node: GraphNode | null;
}

/** Finds what lies under a point of the window. */
@Injectable()
export class CanvasPicker {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly rendererService = inject(EngineRendererService);
  private readonly sceneService = inject(SceneService);

  /** Readers select what they see behind a faint part. Tools and authors change the part in front. */
  forReaders = false;

  pick(clientX: number, clientY: number, options?: PickOptions): PickedNode {
    const { left = 0, top = 0 } = this.engineService.getElement()?.getBoundingClientRect() ?? {};
    const { scale } = this.store.selectSnapshot(EngineSelectors.getEnginePosition);
    const tool = this.store.selectSnapshot(EngineSelectors.getActiveTool);
    const revealedIds = this.store.selectSnapshot(EngineNodesState.getRevealedIds);
    const question = tool === Tool.Quiz && this.store.selectSnapshot(QuizState.getActiveQuestion);
    const [x, y] = [(clientX - left) / scale, (clientY - top) / scale];
    const hit = this.rendererService.pick(x, y, {
      ...options,
      seesThrough: tool === Tool.Quiz || (this.forReaders && (tool === Tool.Select || !!revealedIds)),
      // A faint part may be the right answer. Under a resting pointer it isn't given away.
      wanted: question && this.forReaders && options?.click ? getCorrectAnswerList(question) : [],
    });
    const graph = this.store.selectSnapshot(EngineSelectors.getViewGraph);
    // Around what was revealed everything is glass, which no click means.
    const isGlass = this.forReaders && !!revealedIds && !revealedIds.includes(hit.objectId ?? "");
    return { hit, node: hit.objectId && !isGlass ? this.sceneService.getViewNode(graph, hit.objectId) : null };
  }
}
