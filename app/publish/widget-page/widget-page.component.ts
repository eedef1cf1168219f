import { Component, inject } from "@angular/core";
import { ActivatedRoute, RouterOutlet } from "@angular/router";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { WidgetActions } from "@app/core/view/widget.actions";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { RotateCameraStatic, SetCamera, SetChapterCameraPosition } from "@app/engine/camera/engine-camera.actions";
import { SetZoomViaScrollAllowed } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { QuizService } from "@app/quiz/quiz.service";
import { SetAllChaptersBackground } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { XanduReadySDK } from "@app/story/open/story.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { injectFollow } from "@app/core/events/follow";
import { displayParamsToUIConfig } from "@app/viewer/page/state/view-ui-config";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { animationFrames, delay, filter, fromEvent, merge, pairwise, switchMap, take, takeUntil } from "rxjs";
import { isUsableCamera, setLoadingExperience, setTutorial, setUpQuiz } from "../api/viewer-settings";
import { type WidgetSettings, readWidgetSettings } from "./widget-settings";

/** A longer gap between two frames, in milliseconds, was a pause: the model doesn't make up for it. */
const LONGEST_FRAME = 250;

/** Stands in for the platform's widget page: applies the keys of a widget URL to the viewer below it. */
@Component({
  selector: "app-widget-page",
  imports: [RouterOutlet],
  template: `<router-outlet />`,
})
export class WidgetPageComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly quizService = inject(QuizService);
  private readonly follow = injectFollow();

  private readonly storyBuilt$ = inject(Actions).pipe(ofActionDispatched(XanduReadySDK));
  private readonly modelShown$ = this.store.select(EngineSelectors.getChapter).pipe(filter(Boolean), take(1), delay(0));

  constructor() {
    const query = inject(ActivatedRoute).snapshot.queryParamMap;
    const settings = readWidgetSettings(query);
    this.applyInterface(settings);
    if (settings.background) this.applyBackground(settings.background);
    if (settings.camera && isUsableCamera(settings.camera)) this.applyCamera(settings.camera);
    if (settings.rotation) this.rotate(settings.rotation);
    // The viewer reads the quiz keys of the studio's preview itself.
    if (query.get("id") !== "preview") this.applyQuiz(settings.quiz);
  }

  private applyInterface(settings: WidgetSettings): void {
    const { display, layout, fadeout, onDemand, loadingExperience, tutorial, scrollMode } = settings;
    // The layers' mode follows from the skin switch, which the embedding page may still change.
    const config = { ...displayParamsToUIConfig(display), visibilityLayersMode: null };
    this.store.dispatch([new WidgetActions.SetURLConfig(config), new SetZoomViaScrollAllowed(scrollMode)]);
    if (layout) this.store.dispatch(new ViewActions.SetLayout(layout));
    if (fadeout !== undefined) this.store.dispatch(new ViewActions.SetFadeout(fadeout));
    if (onDemand) this.viewService.toggleOnDemand(true);
    setLoadingExperience(this.store, loadingExperience);
    if (tutorial) setTutorial(this.store, true);
  }

  private applyBackground(color: number[]): void {
    const background = { colors: [...color, ...color], gradientType: "linear" as const, colorStops: [0, 100] };
    this.follow(this.storyBuilt$, () => this.store.dispatch(new SetAllChaptersBackground(background)));
  }

  /** The first chapter opens with this camera as if the reader had left it there. */
  private applyCamera(location: CameraLocation): void {
    this.follow(this.storyBuilt$.pipe(take(1)), () => {
      const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
      if (chapterId) this.store.dispatch(new SetChapterCameraPosition(chapterId, { location }));
    });
    // The tour opens over the chapter's own camera.
    const firstTour = this.store.select(ViewState.getOpenWindow).pipe(
      filter((window) => window === ViewWindow.Tutorial),
      take(1),
      delay(0),
    );
    this.follow(firstTour, () => this.store.dispatch(new SetCamera(location, false)));
  }

  /** Turns the model until the reader takes hold of it. */
  private rotate(degreesPerSecond: number): void {
    const touches = merge(...["pointerdown", "keydown"].map((name) => fromEvent(document, name, { capture: true })));
    const frames = this.modelShown$.pipe(
      switchMap(() => animationFrames()),
      pairwise(),
      filter(() => !this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion)),
      takeUntil(touches.pipe(filter(({ target }) => target instanceof Element && !!target.closest("app-engine")))),
    );
    this.follow(frames, ([previous, current]) => {
      const seconds = Math.min(current.elapsed - previous.elapsed, LONGEST_FRAME) / 1000;
      this.store.dispatch(new RotateCameraStatic(0, degreesPerSecond * seconds));
    });
  }

  private applyQuiz({ enabled, locked, startNumber, endNumber }: WidgetSettings["quiz"]): void {
    if (enabled && !locked && startNumber === undefined && endNumber === undefined) return;
    this.follow(this.modelShown$, () => {
      setUpQuiz(this.store, { settings: enabled ? undefined : { enabled }, startNumber, endNumber });
      // Without a question, a number beyond the last one would lead to the chapters, which may hold the answers.
      const isBeyond = !this.store.selectSnapshot(QuizState.hasQuiz);
      if (isBeyond) setUpQuiz(this.store, { startNumber: 1 });
      if (!locked || !this.store.selectSnapshot(QuizState.hasQuiz)) return;
      setUpQuiz(this.store, isBeyond ? { locked } : { startNumber, endNumber, locked });
      this.quizService.startQuiz();
    });
  }
}
