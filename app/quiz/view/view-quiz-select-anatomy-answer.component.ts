/*
 * Shows which structures were picked and whether they were right. The verdict comes from the
 * shared scoring function, so it agrees with other places that score with it. After a wrong answer
 * outside a summary, the two buttons call highlight with the given or the correct ids. That method
 * clears the earlier selection and fading, moves the camera and then repaints the rest of the
 * model.
 */
import { Component, computed, inject, input } from "@angular/core";
import { UpdateNodesPaint } from "@app/engine/nodes/engine-nodes.actions";
import { FlyToObject } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { GraphService } from "@app/engine/nodes/graph.service";
import { GLASS_RECIPE } from "@app/core/color/recipe-presets";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store } from "@ngxs/store";
import type { SelectAnatomyQuestion } from "@app/story/quiz/quiz-question";
import { isAnswerCorrect } from "@app/story/quiz/quiz-score";
import { ViewQuizAnswerOptionComponent } from "./view-quiz-answer-option.component";
import { ViewQuizObjectTreeComponent } from "./view-quiz-object-tree.component";

/** The picked structures. After a wrong answer, buttons highlight them and the correct ones in the 3D view. */
@Component({
  selector: "app-view-quiz-select-anatomy-answer",
  imports: [ButtonComponent, ViewQuizAnswerOptionComponent, ViewQuizObjectTreeComponent],
  template: `
    <app-view-quiz-answer-option [correct]="correct()">
      <div class="font-bold">
        @if (correct()) {
          <ng-container i18n>Correct! You selected:</ng-container>
        } @else {
          <ng-container i18n>Incorrect! You selected:</ng-container>
        }
      </div>
      <app-view-quiz-object-tree class="mt-1" [objectIds]="answer()" />
    </app-view-quiz-answer-option>
    @if (!correct() && !summary()) {
      <button app-button type="button" buttonType="secondary" (click)="highlight(answer())">
        <ng-container i18n>Highlight My Answer</ng-container>
      </button>
      <button app-button type="button" buttonType="secondary" (click)="highlight(question().data.correctAnswer)">
        <ng-container i18n>Highlight Correct Answer</ng-container>
      </button>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class ViewQuizSelectAnatomyAnswerComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly graphService = inject(GraphService);

  readonly question = input.required<SelectAnatomyQuestion>();
  readonly answer = input.required<readonly string[]>();
  readonly summary = input(false);

  /**
   * Decides both the wording and the buttons, and is worked out again when the question or the
   * answer changes.
   */
  protected readonly correct = computed(() => isAnswerCorrect(this.question(), this.answer()));

  /** Makes all other structures transparent. */
  protected highlight(objectIds: readonly string[]): void {
    // Empty ids are dropped before counting: ["aorta", ""] leaves one id and the camera flies to
    // it, while two real ids reset the camera.
    const ids = objectIds.filter((id) => !!id);
    // Earlier selection and fading are removed first, so switching between the two buttons does
    // not mix their highlights.
    this.viewService.clearSelectedNodes();
    this.viewService.clearFadedNodes();
    // A flight needs a single target. With several structures, or none, the whole view is shown
    // instead.
    if (ids.length === 1) this.store.dispatch(new FlyToObject(ids[0], true));
    else this.viewService.resetCamera();
    // Taken at the click rather than held as a signal, because the graph is needed only for this
    // one repaint.
    const graph = this.store.selectSnapshot(EngineSelectors.getViewGraph);
    // The glass recipe goes to the inverse of the ids, so the highlighted structures stand out by
    // keeping their own paint.
    this.store.dispatch(new UpdateNodesPaint(GLASS_RECIPE, this.graphService.getInverseSelection(graph, ids)));
  }
}
