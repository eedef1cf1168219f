/*
 * Turns clicks in the 3D view into the answer of a question that asks for structures. The answer
 * is held as the checked nodes of the engine, not in a list of its own. The pick mode in the store
 * decides whether a click is ignored, replaces the selection or adds to it.
 */
import { UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { ClickNode } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { Tool } from "@app/core/records/tool";
import type { ViewService } from "@app/viewer/page/state/view.service";
import type { Store } from "@ngxs/store";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import type { QuizPickMode } from "@app/story/quiz/quiz-state.records";
import { QuizState } from "@app/story/quiz/quiz.state";

export function getPickMode(question: QuizQuestion | undefined): QuizPickMode {
  if (question?.type !== QuizQuestionType.SelectAnatomy) return "none";
  const { correctAnswer, selectType } = question.data;
  // Three correct structures with selectType "any" still give "single", since one of them is
  // enough.
  return correctAnswer.length > 1 && selectType !== "any" ? "multi" : "single";
}

export function isShiftHeld(event: Event | null): boolean {
  // The flag of a wrapped source event wins, even when it is false; the event's own flag counts
  // only if the wrapped one is missing. A null event counts as not held.
  const { srcEvent, shiftKey } = (event ?? {}) as { srcEvent?: { shiftKey?: boolean }; shiftKey?: boolean };
  return !!(srcEvent?.shiftKey ?? shiftKey);
}

/** Adds the clicked structure to the answer, or removes it. */
export function answerWithClick(store: Store, viewService: ViewService, { node, event, hit }: ClickNode): void {
  const pickMode = store.selectSnapshot(QuizState.getPickMode);
  const tool = store.selectSnapshot(EngineSelectors.getActiveTool);
  if (!node || tool !== Tool.Quiz || isShiftHeld(event) || pickMode === "none") return;
  // Happens before the id is checked, so in single mode a click without an object id still clears
  // the selection.
  if (pickMode === "single") viewService.clearSelectedNodes();
  const id = hit?.objectId;
  if (!id) return;
  // Read after the clearing above, so that the toggle starts from what is still checked.
  const isChecked = store.selectSnapshot(EngineNodesState.getCheckedNodeIds).includes(id);
  // As a patch, because the children of the clicked structure are not part of the answer.
  store.dispatch(new UpdateNodesChecked(false, null, { [id]: !isChecked }));
}
