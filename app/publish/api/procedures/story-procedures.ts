/*
 * Opens a story, and captures or restores what is shown of it. load and restore both go through
 * openStory, which dispatches the load request and then follows the store's action stream: the new
 * document arrives, leaveStory clears the former one, the engine reports ready. capture writes
 * down nodes, camera, labels and backgrounds, and apply puts them back after the chapter shows.
 * The action stream doesn't replay, so listeners must be subscribed before the dispatch, and
 * afterOtherLoad ends a wait that another load or a failure has overtaken.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { ModelOpener } from "@app/bookmarks/model-opener.service";
import { defaultBackground } from "@app/core/color/background-gradient";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { WidgetActions } from "@app/core/view/widget.actions";
import { CameraService } from "@app/engine/camera/camera.service";
import { SetCamera, ZoomCameraStatic } from "@app/engine/camera/engine-camera.actions";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { ResetProgress } from "@app/engine/loading/engine-progress.actions";
import { UpdateNodeVariants, UpdateNodesChecked, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { SceneService } from "@app/engine/scene/scene.service";
import { MediaService } from "@app/media/media.service";
import { QuizService } from "@app/quiz/quiz.service";
import { SelectChapterByChapterId, SetChapterBackground } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { SetLabels } from "@app/story/labels/labels.actions";
import { LabelsState } from "@app/story/labels/labels.state";
import { CleanupService } from "@app/stage/cleanup.service";
import {
  LoadCurrentStory,
  LoadFail,
  ReorderLoadChunks,
  StoryLoadSuccess,
  XanduReadySDK,
} from "@app/story/open/story.actions";
import { StoryState, getContentTypeFromId } from "@app/story/open/story.state";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Actions, ofActionDispatched } from "@ngxs/store";
import { EMPTY, Observable, delay, filter, map, skipWhile, switchMap, take, takeUntil, tap } from "rxjs";
import type { ApiSceneCapture } from "../api.records";
import { isSafeBaseDirectory } from "../outside-input";
import { readText } from "../params";
import { type ProcedureDefinition, procedure } from "../procedure";
import { isLegacyCaptureFormat, readCapture } from "../scene-capture";
import { isCheckedOrBelowChecked } from "./scene-info-procedures";

/** Opens stories, and captures and restores what is shown of them. */
@Injectable({ providedIn: "root" })
export class StoryProcedures extends ProcedureFamily {
  private readonly actions = inject(Actions);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly cameraService = inject(CameraService);
  private readonly cleanupService = inject(CleanupService);
  private readonly engineService = inject(EngineService);
  private readonly mediaService = inject(MediaService);
  private readonly opener = inject(ModelOpener);
  private readonly quizService = inject(QuizService);
  private readonly sceneService = inject(SceneService);
  private readonly viewService = inject(ViewService);

  getProcedures(): ProcedureDefinition[] {
    return [
      procedure(Command.SceneLoad, (id) => this.afterModels(() => this.load(readText(id)))),
      procedure(Command.SceneReset, () => {
        this.viewService.resetChapter();
        return true;
      }),
      procedure(Command.SceneRestore, (capture) => this.afterModels(() => this.restore(capture))),
      procedure(Command.SceneCapture, () => this.afterChapters(() => this.capture())),
      procedure(Command.SceneSetBaseDirectory, (directory) => {
        // A refused directory shows up in the console alone: the answer is true either way.
        if (typeof directory === "string" && isSafeBaseDirectory(directory)) {
          this.applicationEvents.fireEvent(ApplicationEvent.NativeSetBaseDirectory, directory);
        } else {
          console.warn("API:", "The base directory must be a path on this device or on the viewer's own origin.");
        }
        return true;
      }),
      procedure(Command.NativeSetSdkOffline, (flag) => {
        // Anything but true itself, such as 1 or "true", counts as false.
        this.applicationEvents.fireEvent(ApplicationEvent.NativeSetSdkOffline, flag === true);
        return true;
      }),
    ];
  }

  /** Answers once the story shows: calls that act at once would do nothing before. */
  private load(id: string | undefined): Observable<unknown> {
    if (!id) return EMPTY;
    // SceneReady fires when the document arrives, before the engine is ready. The inner wait has
    // its own takeUntil because the guard inside openStory ends with the one value that openStory
    // gives.
    const started = this.openStory(id, () => this.engineService.fireEvent(EngineEvent.SceneReady)).pipe(
      switchMap(() => this.afterChapters(() => null).pipe(takeUntil(this.afterOtherLoad()))),
    );
    return new Observable((subscriber) => {
      started.subscribe(subscriber);
      this.store.dispatch(new WidgetActions.ResetFirstInteraction());
    });
  }

  /** Gives the payload of "started" once the story is built. Ends empty when the load fails or another one begins. */
  private openStory(id: string, onLoaded?: () => void): Observable<null> {
    const request = new LoadCurrentStory(id, getContentTypeFromId(id), this.read(ViewState.getViewLanguage));
    // The order of the operators matters. leaveStory runs before onLoaded, so SceneReady fires
    // after the old story is cleared. delay(0) lets the work around the ready action finish first.
    // takeUntil stands after the delay and before Started, so a load overtaken even in that gap
    // fires no Started.
    const started = this.actions.pipe(
      ofActionDispatched(StoryLoadSuccess),
      take(1),
      tap(() => this.leaveStory(request)),
      tap(() => onLoaded?.()),
      switchMap(() => this.actions.pipe(ofActionDispatched(XanduReadySDK), take(1), delay(0))),
      takeUntil(this.afterOtherLoad(request)),
      tap(() => this.engineService.fireEvent(EngineEvent.Started, null)),
      map(() => null),
    );
    return new Observable((subscriber) => {
      // Listening starts before the dispatch; the other way round, an action sent during the
      // dispatch would be missed. Handing on the subscriber itself lets an unsubscribe reach the
      // inner chain.
      started.subscribe(subscriber);
      this.store.dispatch(request);
    });
  }

  /**
   * Requests are compared by identity, so a second load of the same story counts as another one.
   * Example: A and B wait together and A is dispatched first. B's stream skips A, as its own
   * hasn't come yet; A's stream drops A, then emits on B and so ends A's wait. Without `own`, the
   * first load or failure counts.
   */
  private afterOtherLoad(own?: LoadCurrentStory): Observable<unknown> {
    return this.actions.pipe(
      ofActionDispatched(LoadCurrentStory, LoadFail),
      // Calls that waited together hear of each other's requests late: those before their own don't count.
      skipWhile((action) => !!own && action !== own),
      filter((action) => action !== own),
    );
  }

  /** Only once the new document is there: a load that fails leaves the open story alone. */
  private leaveStory(request: LoadCurrentStory): void {
    // Quiz, overlays and sound go first, then chapters and engine content; the opener takes up the
    // new request after that.
    this.quizService.exitQuiz();
    this.viewService.toggleTutorial(false);
    this.viewService.toggleWhiteboard(false);
    this.mediaService.stopAllAudio();
    this.mediaService.removeAllAudioPlayers();
    this.cleanupService.resetChapters();
    this.engineService.clearStory();
    this.act(new ResetProgress());
    this.opener.begin(request);
  }

  private capture(): ApiSceneCapture {
    // An object below a checked group is written as selected itself, so the record can be read
    // without the tree. For an id that the scene doesn't know, its own checked flag decides.
    const nodes = this.read(EngineNodesState.getNodes);
    return {
      storyId: this.read(StoryState.getStoryId) ?? "",
      // Restored without the glass, the view of a revealed structure would show what covers it.
      camera: this.read(EngineNodesState.getRevealedIds) ? {} : this.cameraService.captureCamera(),
      labels: this.read(LabelsState.getLabels),
      objects: Object.values(nodes).map(({ objectId, checked, shown, variant }) => ({
        objectId,
        selected: checked || isCheckedOrBelowChecked(this.sceneService.getObjectById(objectId), nodes),
        hidden: !shown,
        variant,
      })),
      background: this.read(StoryChaptersSelectors.getStoryChapters).map(({ id, background }) => ({
        chapterId: id,
        background: background ?? defaultBackground,
      })),
      activeChapterId: this.read(StoryChaptersSelectors.getSelectedChapterId) ?? undefined,
    };
  }

  /** The chapter comes first: entering it sets the camera, and what is hidden belongs to the chapter that shows. */
  private restore(given: unknown): Observable<unknown> {
    const capture = readCapture(given);
    if (!capture.storyId) return EMPTY;
    return this.openStory(capture.storyId).pipe(
      switchMap(() => {
        const ids = this.read(StoryChaptersSelectors.getStoryChapterIds);
        // A captured chapter that the story doesn't have falls back to the first: with ids a and
        // b, a captured c enters a.
        const chapterId = ids.find((id) => id === capture.activeChapterId) ?? ids[0];
        this.store.dispatch([new ReorderLoadChunks(chapterId), new SelectChapterByChapterId(chapterId)]);
        // The legacy test gets the input as given, because `capture` is already in the one shape
        // that apply reads.
        const applied = this.afterChapterShown(chapterId, () => this.apply(capture, isLegacyCaptureFormat(given)));
        // The guard in openStory has done its part by now, so the wait for the chapter needs
        // another.
        return applied.pipe(takeUntil(this.afterOtherLoad()));
      }),
    );
  }

  private apply({ camera, labels, objects, background }: ApiSceneCapture, isLegacy: boolean): true {
    // Objects that the scene doesn't have are dropped first, so selection, visibility and variants
    // below deal with known ids.
    const known = objects.filter(({ objectId }) => this.sceneService.getObjectById(objectId));
    // In a legacy capture, absence means hidden: with leaves a, b, c and just a listed, the patch
    // is b: false, c: false. Otherwise each known object gets the opposite of its `hidden` flag.
    const listed = new Set(known.map(({ objectId }) => objectId));
    const selectedIds = known.filter(({ selected }) => selected).map(({ objectId }) => objectId);
    // As a patch: a group that counts as hidden may hold parts that show, and a part may have been brought back.
    const shown = isLegacy
      ? this.sceneService.getLeafIds().flatMap((id) => (listed.has(id) ? [] : [[id, false] as const]))
      : known.map(({ objectId, hidden }) => [objectId, !hidden] as const);
    // A variant is passed on when the object has an entry for it; the check against undefined lets
    // 0 through.
    const variants = known.flatMap(({ objectId, variant }) =>
      variant !== undefined && this.sceneService.getObjectById(objectId)?.variants[variant]
        ? [[objectId, variant] as const]
        : [],
    );
    // The view is set before the zoom, and a capture without a zoom leaves that action out.
    // SceneRestored fires after all of it has been handed to act.
    this.act(
      new SetCamera(camera.lookAt, false),
      new SetLabels(labels),
      new UpdateNodesShown(false, [], Object.fromEntries(shown), true, false, true),
      new UpdateNodesChecked(true, selectedIds),
      new UpdateNodeVariants(Object.fromEntries(variants), false),
      ...(camera.zoom === undefined ? [] : [new ZoomCameraStatic(camera.zoom)]),
      ...background.map((entry) => new SetChapterBackground(entry.chapterId, entry.background)),
    );
    this.engineService.fireEvent(EngineEvent.SceneRestored);
    return true;
  }
}
