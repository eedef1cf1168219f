/*
 * Defines which engine and application events reach an embedding page, under which names and with
 * which payloads. Each definition joins a public name to its source events and, where needed, a
 * function that shapes the payload. Nothing is subscribed here: whoever calls `getEvents` listens
 * to the sources and runs the functions. Some functions ignore the payload and read the store or
 * the camera, so they report the state at the moment they run.
 */
import { Injectable, inject } from "@angular/core";
import { ApplicationEvent as App } from "@app/core/events/application-event";
import type { ApplicationEventPayloads } from "@app/core/events/application-event-payloads";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineEvent as Engine } from "@app/engine/engine-event";
import type { EngineEventPayloads } from "@app/engine/engine-event-payloads";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { LabelKey } from "@app/story/labels/label";
import { scoreQuiz } from "@app/story/quiz/quiz-score";
import { QuizState } from "@app/story/quiz/quiz.state";
import { uiToDisplayParams } from "@app/viewer/page/state/view-ui-config";
import { Store } from "@ngxs/store";
import { toApiCamera, toApiPick, toWindowName } from "./api-forms";
import { HotspotIdMap } from "./hotspot-id-map";
import { LabelFormsService } from "./label-forms.service";
import { findQuestion, getCorrectAnswerIds, getQuizInfo, toApiSubmission } from "./quiz-forms";

export interface EventDefinition {
  eventName: string;
  /** The engine or application events that it listens to. */
  aliasEvents: string[];
  /**
   * Left out where the definition doesn't reshape the payload.
   */
  mapFn?: (payload: unknown) => unknown;
}

/**
 * Maps each source name to its payload type, so that `event` can check a mapping function against
 * the event it is for.
 */
type Payloads = EngineEventPayloads & ApplicationEventPayloads;

/** An API event with the name of its source, unless it is given another. */
function event<Source extends keyof Payloads>(
  source: Source,
  mapFn?: (payload: Payloads[Source]) => unknown,
  eventName: string = source,
): EventDefinition {
  // The cast drops the payload's type, which holds as long as the function gets payloads of this
  // one source only.
  return { eventName, aliasEvents: [source], mapFn: mapFn as EventDefinition["mapFn"] };
}

/**
 * For events whose payload is of no use to the page: it learns only that they occurred.
 */
const happened = () => true;

/** JSON writes an error as an empty record. */
const toErrorRecord = (error: unknown) =>
  error instanceof Error ? { name: error.name, message: error.message } : error;

/** The events that an embedding page can subscribe to. A payload is built only when there is a subscriber. */
@Injectable({ providedIn: "root" })
export class ApiEventsService {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly forms = inject(LabelFormsService);
  private readonly hotspots = inject(HotspotIdMap);

  /**
   * Builds new definitions on each call. One source may serve several of them: a created label is
   * reported both as an annotation and as a label.
   */
  getEvents(): EventDefinition[] {
    return [
      ...this.getViewerEvents(),
      ...this.getAnnotationEvents(),
      ...this.getHotspotEvents(),
      ...this.getLabelEvents(),
      ...this.getQuizEvents(),
      event(App.WhiteboardDrawingStarted, happened),
      event(App.WhiteboardDrawingFinished, happened),
      event(App.WhiteboardModeUpdated, (mode) => ({ mode })),
    ];
  }

  private getViewerEvents(): EventDefinition[] {
    // A resized canvas is reported with the engine's position from the store, read when the
    // payload is built, not with the event's own payload.
    const getPosition = () => this.store.selectSnapshot(EngineSelectors.getEnginePosition);
    // A third argument gives a public name that differs from the source's. "scene.ready" is
    // written out because `event` takes a single source and this one has two; `Engine.Started`
    // therefore leads to both "xandu.ready" and "scene.ready".
    return [
      event(Engine.XanduProgress),
      event(Engine.Started, undefined, "xandu.ready"),
      event(Engine.XanduError, toErrorRecord, "error"),
      event(Engine.CanvasResized, getPosition, "xandu.canvasResized"),
      event(Engine.SceneLoaded, happened),
      event(Engine.PickPicked, toApiPick, "scene.picked"),
      event(Engine.SceneObjectsSelected, ({ selectedObjectsUpdate }) => selectedObjectsUpdate),
      event(Engine.SceneObjectsShown, ({ enabledObjectsUpdate }) => enabledObjectsUpdate),
      { eventName: "scene.ready", aliasEvents: [Engine.Started, Engine.SceneReady] },
      event(Engine.SceneRestored, happened),
      event(Engine.SceneXrayEnabled, happened),
      event(Engine.SceneXrayDisabled, happened),
      event(App.NativeShare),
      event(App.NativeDebugMessage),
      event(Engine.CameraRested, () => toApiCamera(this.cameraService.captureCamera()), "camera.updated"),
      event(Engine.TimelinePlaying),
      event(Engine.TimelineCompleted, happened),
      event(Engine.TimelineChapterTransition, ({ oldChapterIndex, newChapterIndex, time }) => ({
        previousChapter: oldChapterIndex,
        currentChapter: newChapterIndex,
        time,
      })),
      event(App.UIUpdated, uiToDisplayParams),
      event(App.UIWindowUpdated, toWindowName),
    ];
  }

  /**
   * Annotations are labels under another name and in another form. The same destroyed label "a" is
   * reported here as annotationId "a" and by `getLabelEvents` as labelId "a".
   */
  private getAnnotationEvents(): EventDefinition[] {
    return [
      event(App.LabelsCreated, (label) => this.forms.toApiAnnotation(label), App.AnnotationsCreated),
      event(App.LabelsDestroyed, ({ id }) => ({ annotationId: id }), App.AnnotationsDestroyed),
      event(App.LabelsEnabled, happened, App.AnnotationsShown),
      event(App.LabelsDisabled, happened, App.AnnotationsHidden),
    ];
  }

  private getHotspotEvents(): EventDefinition[] {
    // Pages know a hotspot by an id of its own. The label's id and chapter together find it; the
    // chapter is then dropped, the id replaced, and the rest of the payload passes through.
    const numbered = ({ id, chapterId, ...payload }: LabelKey) => ({
      ...payload,
      id: this.hotspots.getHotspotIdByLabel(this.store, { id, chapterId }, true),
    });
    // The position event lists its fields one by one, so nothing else of its payload goes out. A
    // position of x 10 and y 20 becomes { x: 10, y: 20, 0: 10, 1: 20 }, which can be read by name
    // or by index.
    return [
      event(App.HotspotsEntered, numbered),
      event(App.HotspotsLeft, numbered),
      event(App.HotspotsPicked, numbered),
      event(App.HotspotsDisplayUpdated, numbered),
      event(App.HotspotsPositionUpdated, ({ id, chapterId, canvasPos: { x, y }, occluded }) => ({
        ...numbered({ id, chapterId }),
        // Older pages read the position as a list.
        canvasPosition: { x, y, 0: x, 1: y },
        occluded,
      })),
    ];
  }

  /**
   * Created and updated labels go out in full API form, a destroyed one only as its id. Entries
   * without a function keep the payload of their source.
   */
  private getLabelEvents(): EventDefinition[] {
    return [
      event(App.LabelsChapterInfo, (labels) => this.forms.toApiLabels(labels)),
      event(App.LabelsCreated, (label) => this.forms.toApiLabel(label)),
      event(App.LabelsUpdated, (label) => this.forms.toApiLabel(label)),
      event(App.LabelsDestroyed, ({ id }) => ({ labelId: id })),
      event(App.LabelsEntered),
      event(App.LabelsLeft),
      event(App.LabelsPicked),
      event(App.LabelsMoved),
      event(App.LabelsEnabled, happened),
      event(App.LabelsDisabled, happened),
      event(App.LabelsShown),
      event(App.LabelsHidden),
      event(App.LabelsSelected),
    ];
  }

  private getQuizEvents(): EventDefinition[] {
    const { store } = this;
    // A selected answer is sent together with the correct ones, looked up by the question's id.
    // For a submission, `answerIds` follows the spread, so it would win over a field of the same
    // name.
    return [
      event(App.QuizEntered, () => getQuizInfo(store)),
      event(App.QuizExited, happened),
      event(App.QuizQuestionLoaded),
      event(App.QuizAnswerSelected, (selection) => ({
        ...selection,
        correctAnswerIds: getCorrectAnswerIds(findQuestion(store, selection.questionId)),
      })),
      event(App.QuizAnswerSubmitted, (submission) => ({
        ...toApiSubmission(store, submission),
        answerIds: submission.answer,
      })),
      event(App.QuizCompleted, () => this.getScore()),
    ];
  }

  /** JSON writes a map as an empty record, so the score's two maps become records. */
  private getScore(): object {
    // The score is computed anew from the store's questions and submissions, not taken from the
    // completion event.
    const questions = this.store.selectSnapshot(QuizState.getAllQuestions);
    const score = scoreQuiz(questions, this.store.selectSnapshot(QuizState.getAllSubmissions));
    // The records must follow the spread, which also copies the maps, to take their place. A map
    // from "q1" to "a" goes out as { "q1": "a" }.
    return {
      ...score,
      questionAnswers: Object.fromEntries(score.questionAnswers),
      correctQuestionAnswers: Object.fromEntries(score.correctQuestionAnswers),
    };
  }
}
